/*
 * Drives the charity's event permit forms in the browser and checks both what the user sees and
 * what the app sends. A typical test opens a form through `backOffice.openApp`, works on it
 * through `Form`, waits for the dialog with the request number and then reads the recorded call
 * from `backOffice.getCalls`. That wait matters, because `getCalls` is read once and not retried
 * like the page assertions. Requests and mocked responses that a test depends on are set up before
 * the page that uses them is opened.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { anyDate, anyFileIds, closeDialog, dialog, Form, signIn } from './form';

/**
 * Joined with a method name, this selects the recorded calls to read or the response to mock.
 * `createRequest` takes it without a method.
 */
const API_CLIENT = 'RequestToIssueNewPermitHoldCharityEventClient';
const DASHBOARD_PATH = '/auth/dashboard/request-to-hold-a-charitable-event';
/**
 * `as const` keeps the literal types 'charity' and 'en', which would otherwise widen to `string`.
 */
const charity = { as: 'charity', language: 'en' } as const;

// Outside a test body this applies to all tests of the file and triples their timeout, which the
// long forms need.
test.slow();

/**
 * A locator is evaluated again at each use, so the same call works before and after cards are
 * added or removed.
 */
const sponsors = (page: Page) => page.locator('app-rows .velmo-card');

/**
 * Does not check that a card appears. A caller that depends on the new sponsor has to assert it.
 */
async function addSponsor(form: Form, name: string, type: string) {
  await form.fill({ Name: name });
  await form.selectInPicker('Type Select', type);
  await form.clickButton('Add Sponser');
}

test('a charity requests a permit for a charitable event and adds a sponsor', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/17/new-event', charity);
  const form = new Form(page);
  // `toHaveValue` retries, so typing starts only after the applicant's name has reached the form.
  await expect(form.field('Applicant')).toHaveValue('سالم الشامسي');
  // The account number contains spaces and a hyphen on purpose: '1012 3456-7890 1' has to arrive
  // in the request as '1012345678901'.
  await form.fill({
    'Account number which will be transferred from for the Beneficiary': '1012 3456-7890 1',
    'Bank Name': 'Harbour Bank',
    'The name of the company organizing the event': 'Events Ltd',
    'Rent Rate': '5',
    Beneficiary: 'The orphans',
    'Event Location': 'Al Marsa',
    'The name of the official in charge of the event': 'Salem',
    'The mobile phone number of the event official': '0501234567',
    'Event Name': 'Spring market',
    'Event details': 'Food and games',
  });
  // Several fields share the label Address. The first is read-only, so the test types into the
  // last one.
  await expect(form.field('Address').first()).toHaveAttribute('readonly');
  await form.field('P.O.Box').first().fill('1134');
  await form.field('Address').last().fill('Street 12');
  await form.field('Tel No').last().fill('0097142345678');
  for (const index of [0, 1, 2]) await form.field('Email Address').nth(index).fill(`person${index}@example.com`);
  for (const index of [1, 2]) await form.field('Mobile Number').nth(index).fill('0501234567');
  const documentTypes = [
    'Commercial license',
    'official letter',
    'Passport Copy',
    'Emirates ID card',
    'residence permit',
  ];
  // The seven files of this loop and the photo below make the eight ids that the request must
  // contain.
  for (const documentType of [...documentTypes, 'business license', 'Sample advertising'])
    await form.attachFiles(documentType, `${documentType}.pdf`);
  await form.attachFiles('Personal Photo', 'photo.png');
  await form.selectInDropdown('Type of Activity', 'Charity market');
  await form.selectInDropdown('Ad type', 'Social media', 'Leaflets');
  await form.setDate('The start date of the event');
  await form.setDate('The end date of the event');
  await form.setTime('Event time from', '9:30 AM');
  // 9:00 AM lies before the start at 9:30 AM, so the next submit has to be refused.
  await form.setTime('Event time to', '9:00 AM');
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(form.root.getByText('End time should be more then start time')).toBeVisible();
  // With a valid end time the form gets past the time check, and the missing sponsor becomes the
  // next obstacle.
  await form.setTime('Event time to', '8:00 PM');

  await form.submit();
  await expect(page.getByText('Please fill at least one Sponser').last()).toBeVisible();
  // Only the name is filled in. Without a type the sponsor must be refused.
  await form.fill({ Name: 'Harbour Bank' });
  await form.clickButton('Add Sponser');
  await expect(page.getByText('Please fill fields necessary to add sponsers')).toBeVisible();
  await addSponsor(form, 'Harbour Bank', 'Company');
  // A single pattern needs exactly one matching element, so this also proves that the refused
  // attempt left no card behind.
  await expect(sponsors(page)).toHaveText(/Harbour Bank.*Company/);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');

  // The first recorded call already has to contain the sponsor and the corrected end time, so a
  // request sent by one of the refused submits would make the comparison fail.
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  // The times change their format on the way: '9:30 AM' is sent as ' 9:30:00 AM', with a leading
  // space and with seconds.
  expect(body).toMatchObject({
    actionNeeded: '1',
    bankAccountNumber: '1012345678901',
    applicant: 'سالم الشامسي',
    associationName: 'جمعية الواحة الخيرية',
    homeNumber: '0097143210011',
    poBox: '1134',
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    eventType: 266990000,
    advertisingBy: [266990000, 266990001],
    eventTimeFrom: ' 9:30:00 AM',
    eventTimeTo: ' 8:00:00 PM',
    sponsors: [{ id: 0, name: 'Harbour Bank', type: 266990001, isNew: false }],
    documents: anyFileIds(8),
    previousDocuments: [],
    terms: true,
  });
  const { eventStartDate, eventEndDate } = body as Record<string, string>;
  expect([eventStartDate, eventEndDate]).toEqual([anyDate, anyDate]);
  // `toMatchObject` ignores additional properties, so the absence of this one needs its own
  // assertion.
  expect(body).not.toHaveProperty('mainRequestId');
});

test('a charity with three overdue event reports cannot request another event', async ({ backOffice, page }) => {
  for (let count = 0; count < 3; count++)
    await backOffice.createRequest(API_CLIENT, { account: 'charity', state: 'execution' });
  // A visitor can open the form, but must sign in to submit it.
  await backOffice.openApp(page, '/new-holding-a-charitable-event', { language: 'en' });
  // The form is submitted without any input. The visitor still gets a dialog and then the sign-in,
  // and the limit is reported only after the account is known.
  await new Form(page).submit();
  await closeDialog(page);
  await signIn(page, backOffice, 'charity@example.com');
  await expect(dialog(page)).toContainText('three requests');
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
});

// Creates one test for each response. The response is part of the title because titles must be
// unique within a file.
for (const response of ['serverError', 'noContent'] as const) {
  test(`a charity can request an event if the check of its reports fails (${response})`, async ({
    backOffice,
    page,
  }) => {
    // Must come before `openApp`, because the check already runs while the form opens.
    await backOffice.mockResponse(`${API_CLIENT}.canCreateHoldCharityEvent`, response, { every: true });
    await backOffice.openApp(page, '/services/forms/6/17/new-event', charity);
    await expect(dialog(page)).toContainText('Something went wrong');
    await closeDialog(page);
    await expect(new Form(page).field('Event Name')).toBeEditable();
  });
}

test('a charity submits the financial report about a modified event only once, and corrects it after its return', async ({
  backOffice,
  page,
}) => {
  // '4' is the same action code that the app sends when a charity modifies a permit, as a later
  // test shows.
  const modification = { account: 'charity', state: 'execution', values: { actionNeeded: '4' } } as const;
  const number = await backOffice.createRequest(API_CLIENT, modification);
  await backOffice.openApp(page, `${DASHBOARD_PATH}/${number}/preview`, charity);
  const form = new Form(page);
  await expect(form.field('Event Name')).toBeDisabled();
  // The report is the only input in this preview, so the page has to scroll to it and focus it.
  await expect(form.field('Revenues')).toBeInViewport();
  await expect(form.field('Revenues')).toBeFocused();
  await expect(sponsors(page).getByRole('button')).toHaveCount(0);
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  // Zero is a valid amount and must not be treated as a missing value. It is sent as the string
  // '0'.
  await form.fill({ Revenues: '0' });
  await form.attachFiles('Financial Report', 'report.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ path, body }] = await backOffice.getCalls(`${API_CLIENT}.review`);
  expect(path).toContain(number);
  expect(body).toMatchObject({ revenues: '0', documents: anyFileIds(1), previousDocuments: anyFileIds(9) });
  // Nobody types this number here, and the message says that the request lacks it. The first test
  // expects the same number without typing it either.
  expect(body, 'the request does not contain this phone number').toHaveProperty('homeNumber', '0097143210011');
  await form.returnToDashboard();

  await backOffice.openApp(page, `${DASHBOARD_PATH}/${number}/preview`, charity);
  await expect(form.field('Revenues')).toBeDisabled();
  await expect(form.root.getByRole('button', { name: 'Submit' })).toHaveCount(0);

  // Only the return by the back office opens the report for editing again. Before that, the
  // preview is locked.
  await backOffice.setRequestState(number, 'returned');
  await backOffice.openApp(page, `${DASHBOARD_PATH}/${number}/update`, charity);
  await form.fill({ Revenues: '500' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Skips the first report. The correction lists all ten files as documents: the nine earlier ones
  // and the report attached above.
  const [, correction] = await backOffice.getCalls(`${API_CLIENT}.review`);
  expect(correction.body).toMatchObject({ revenues: '500', documents: anyFileIds(10) });
});

test('a charity replaces the sponsor in an event request that was returned for correction', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, `${DASHBOARD_PATH}/CHARITY-EVENT-RETURNED/update`, charity);
  const form = new Form(page);
  await expect(page.getByText('Please attach a clearer copy')).toBeVisible();
  await expect(form.field('Revenues')).toHaveCount(0);
  // Neither the account nor the request has a P.O. box.
  await form.field('P.O.Box').first().fill('1234');
  await sponsors(page).first().getByRole('button').click();
  await closeDialog(page);
  await expect(sponsors(page)).toHaveCount(0);
  // The app asks for confirmation, because removing a sponsor is an unsaved change.
  await page.goBack();
  await expect(dialog(page)).toContainText('will be lost');
  // Answering No must keep the user on the form with the sponsor still removed, so the replacement
  // can be added next.
  await closeDialog(page, 'No');
  await addSponsor(form, 'Harbour Bank', 'Company');
  await form.root.getByRole('checkbox').click();
  // The removal stays in the browser until the form is submitted. If it were sent at once, a user
  // who leaves without submitting would already have changed the request.
  expect(await backOffice.getCalls(`${API_CLIENT}.deletBoardOfSponsor`)).toHaveLength(0);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  expect(await backOffice.getCalls(`${API_CLIENT}.deletBoardOfSponsor`)).toHaveLength(1);
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.review`);
  // The array must match in length, so the removed sponsor may not appear in it. The replacement
  // has `isNew: true`, whereas a sponsor in a first request has false.
  expect(body).toMatchObject({
    actionNeeded: '1',
    poBox: '1234',
    sponsors: [{ name: 'Harbour Bank', isNew: true }],
    documents: anyFileIds(9),
    previousDocuments: [],
  });
});

test('a charity that modifies an event permit cannot change the name and the sponsors of the event', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/6/17/modify-event-information', charity);
  const form = new Form(page);
  // The numbers in the map must be rejected with the given text before the last number is
  // accepted.
  await form.searchPermit('Permit Number', { 'CHARITY-EVENT-EXPIRED': 'expired' }, 'CHARITY-EVENT-APPROVED');
  await expect(form.field('Event Name')).toBeDisabled();
  await expect(form.root.getByRole('button', { name: 'Add Sponser' })).toHaveCount(0);
  await form.fill({ 'Event Location': 'Al Nakheel' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  // The id is not known beforehand, so `mainRequestId` is compared with the `id` in the same body.
  // The location is sent as `beneficiaryAddress`.
  expect(body).toMatchObject({
    actionNeeded: '4',
    mainRequestId: (body as { id: string }).id,
    beneficiaryAddress: 'Al Nakheel',
    documents: [],
    previousDocuments: anyFileIds(9),
  });
});

test('a charity cancels an event permit and corrects the cancellation request', async ({ backOffice, page }) => {
  const create = 'RequestToCancelAPermitToHoldACharitableClient.createOrModifyOrRenewRequest';
  await backOffice.openApp(page, '/services/forms/6/17/cancel-event', charity);
  const form = new Form(page);
  for (const [number, reason] of [
    ['NOWHERE', 'Invalid permit or request number'],
    ['CHARITY-EVENT-EXPIRED', 'expired'],
    ['CHARITY-EVENT-END-PROGRESS', 'not approved yet'],
    ['CHARITY-EVENT-APPROVED', ''],
  ]) {
    await form.fill({ 'Permit Number': number });
    await form.root.getByRole('button', { name: 'Search' }).click();
    // A number without a reason is an accepted one: no dialog follows, and the loop ends with its
    // permit in the form.
    if (!reason) break;
    await expect(dialog(page)).toContainText(reason);
    await closeDialog(page);
  }
  await expect(form.field('Event Name')).toBeDisabled();
  // A reason that consists only of a space has to count as missing.
  await form.fill({ 'Reason for cancellation': ' ' });
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  await form.fill({ 'Reason for cancellation': 'The hall is closed.' });
  await form.submit();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog(page)).toContainText('Request Number');
  await form.startNextRequest();
  await expect(form.field('Permit Number')).toHaveValue('');

  // The correction needs no options, because the user only changes the reason.
  await backOffice.mockResponse('LookupsClient.getAllTranslatedOptionSetByEntityName', 'serverError', { every: true });
  await backOffice.openApp(
    page,
    '/auth/dashboard/request-to-cancel-a-permit-to-hold-a-charitable/CHARITY-EVENT-END-RETURNED/update',
    charity,
  );
  await expect(page.getByText('Please attach a clearer copy')).toBeVisible();
  // The page shows no status, because the status in this record belongs to the permit, not to the cancellation request.
  await expect(page.getByText('Completed - Approved')).toHaveCount(0);
  await form.submit();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog(page)).toContainText('Request Number');

  // The new cancellation and its correction both go through the create method, so the list holds
  // them in this order.
  const [first, second] = (await backOffice.getCalls(create)).map(({ body }) => body);
  // The action code is a number here, while the other event requests send a string, and
  // `toMatchObject` does not convert between them. The documents are grouped by field name instead
  // of forming one flat list.
  expect(first).toMatchObject({
    actionNeeded: 3,
    mainRequestId: (first as { id: string }).id,
    reasonForCancellation: 'The hall is closed.',
    permitNumber: 'CHARITY-EVENT-APPROVED',
    applicant: 'سالم الشامسي',
    emiratesid: [{ uploaded: false }],
    documents: { emiratesid: [{ id: expect.any(String) }] },
  });
  expect(second).toMatchObject({ actionNeeded: 3, reasonForCancellation: expect.any(String) });
});
