/*
 * Browser tests for the zakat request form, from the first submission to the report on the money
 * spent. They fill in the form as the "special" account and then read the recorded API calls,
 * because the page alone does not show which values and documents were sent. The first test also
 * checks that a pending request blocks another one. The second test brings two requests into
 * different states and compares what the app sends for each.
 */
import { expect, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

/**
 * The test joins this prefix with a method name, both to read recorded calls and to replace a
 * response.
 */
const API_CLIENT = 'DisbursementOfZakatAndCharityFundsClient';
const dashboardPath = '/auth/dashboard/request-for-disbursement-of-zakat-and-charity-funds';
const path = '/services/forms/2/28/requesting-the-disbursement-zakat';
/**
 * With "as const" the values keep their literal types and are not widened to string.
 */
const special = { as: 'special', language: 'en' } as const;

// This triples the timeout of every test in this file.
test.slow();

test('a user cannot submit a second zakat request while the first one is pending', async ({ backOffice, page }) => {
  await backOffice.openApp(page, path, special);
  const form = new Form(page);
  await expect(form.field('Request Description')).toBeVisible();
  // The locator matches either name field, so its count tells how many of them are shown: none
  // before a choice, and two for a case within a project.
  const names = form.field('Beneficiary Case Name').or(form.field('Name of the initiative/project'));
  await expect(names).toHaveCount(0);
  await form.selectInPicker('Type of assistance', 'Case within a project');
  await expect(names).toHaveCount(2);
  await form.selectInPicker('Type of assistance', 'Initiative or project');
  await expect(form.field('Beneficiary Case Name')).toHaveCount(0);
  await form.selectInPicker('Type of assistance', 'Case');
  await form.selectInPicker('Gender', 'Female');
  await form.selectInDropdown('Purpose', 'Other');
  // The amounts and counts agree with each other: 0 + 1200.50 gives the total of 1200.50, and 0 +
  // 3 gives the 3 beneficiaries entered later. Change them together.
  await form.fill({
    Beneficiary: 'A family',
    'Beneficiary Case Name': 'Maryam',
    'Other purpose': 'School',
    'Request Description': 'School fees',
    'Total amount required': '1200.50',
    'Amount allocated to citizens': '0',
    'Number of citizen beneficiaries': '0',
    'Amount allocated to non-citizens': '1200.50',
    'Number of non-citizen beneficiaries': '3',
  });
  await form.attachFiles('Decree of incorporation', 'decree.pdf');
  await form.attachFiles('Tax registration', 'tax.pdf');
  await form.attachFiles('Bank account information', 'bank.pdf');
  // This submit is meant to fail. The three fields that are still empty are filled in right after
  // the check.
  await form.submit();
  // A request for a person has three more required fields than one for a project.
  await expect(form.root.locator('.velmo-error')).toHaveCount(3);
  await form.fill({ 'Emirates Id No': '784198512345671', 'Total number of beneficiaries': '3' });
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // This takes the first recorded call. If the failed submit had sent a request, that one would be
  // first and would lack the nationality.
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  expect(body).toMatchObject({
    typeOfAssistance: '0',
    purpose: 266990004,
    nationality: expect.any(String),
    documents: Array(3).fill(expect.any(String)),
  });
  expect(body).not.toHaveProperty('publicationDate');
  // The dashboard opens without a question, because the user may not submit another request now.
  await form.answerSurvey();
  await expect(page).toHaveURL(/#\/dashboard$/);
  await expect(dialog(page)).toHaveCount(0);

  await backOffice.openApp(page, path, special);
  await expect(dialog(page)).toContainText('already have a pending request');
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL(/\/services\/2\/28\/requesting-the-disbursement-zakat$/);
  // One step back must reach the home page, so the blocked form may not remain in the history.
  await page.goBack();
  await expect(page).toHaveURL(/#\/home$/);
});

test('a user reports how they have spent the zakat that they have received', async ({ backOffice, page }) => {
  // Approves both requests first, so that they have a permit.
  for (const [number, state] of [
    ['ZAKAT-EXECUTION', 'execution'],
    ['ZAKAT-RETURNED', 'returned'],
  ] as const) {
    await backOffice.setRequestState(number, 'approved');
    await backOffice.setRequestState(number, state);
  }
  await backOffice.openApp(page, `${dashboardPath}/ZAKAT-EXECUTION/preview`, special);
  const form = new Form(page);
  // In this state the request itself is locked, and only the report on the spending can be filled
  // in.
  await expect(form.field('Request Description')).toBeDisabled();
  await expect(form.field('Amount spent')).toHaveValue('');
  await form.fill({ 'Amount spent': '900' });
  await form.attachFiles('Disbursement report', 'report.pdf');
  await form.submit();
  await form.answerSurvey();
  await expect(dialog(page)).toContainText('submit another form');
  await closeDialog(page);
  await expect(form.field('Amount spent')).toHaveValue('900');
  await expect(form.field('Amount spent')).toBeDisabled();

  await backOffice.openApp(page, `${dashboardPath}/ZAKAT-RETURNED/update`, special);
  await form.fill({ 'Request Description': 'School fees' });
  await form.root.getByRole('button', { name: 'Publication Date' }).click();
  // The exact match excludes buttons whose name merely contains "Clear". The cleared date must
  // then be absent from the request body, as checked below.
  await page.getByRole('button', { name: 'Clear', exact: true }).click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Both submissions use the same API method, so they are told apart by their order: the report
  // came first.
  const [report, correction] = await backOffice.getCalls(`${API_CLIENT}.review`);
  // The report sends its one new file as a document and the six existing ones as previous
  // documents. The correction below sends all six as documents and leaves the other list empty.
  expect(report.body).toMatchObject({
    amountspent: '900',
    documents: [expect.any(String)],
    previousDocuments: Array(6).fill(expect.any(String)),
  });
  expect(correction.body).toMatchObject({
    description: 'School fees',
    totalAmountRequested: '2500.50',
    amountspent: '0',
    documents: Array(6).fill(expect.any(String)),
    previousDocuments: [],
  });
  for (const key of ['mainRequestId', 'permitNumber', 'publicationDate'])
    expect(correction.body).not.toHaveProperty(key);

  const documents = { amountdisbursementreport: [] };
  await backOffice.mockResponse(`${API_CLIENT}.getRequest`, { body: { isFound: true, documents } });
  await backOffice.openApp(page, `${dashboardPath}/ZAKAT-RETURNED/update`, special);
  // This wait comes first, because the check for a count of 0 would also pass on a page that has
  // not loaded yet.
  await expect(form.field('Request Description')).toBeVisible();
  await expect(form.root.getByText('Disbursement report')).toHaveCount(0);
});
