/*
 * Follows tickets through the contact forms: a complaint about a mosque, an answer to the back
 * office, a request to delete an account and a message from a visitor. The tests fill the forms
 * through Form and compare the resulting calls of CasesClient. Some answers of the API are
 * replaced beforehand with mockResponse, to show that the forms recover from failures. One test
 * moves between two forms to check that their input stays apart.
 */
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const CREATE = 'CasesClient.createNewCase';

test('a user submits a complaint about a mosque and opens it later from the list of tickets', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  await page.getByRole('link', { name: 'Contact Us Request' }).click();
  const form = new Form(page);
  await form.selectInDropdown('Request Type', 'Complaint');
  await form.selectInDropdown('Case Category', 'Service');
  // A service is chosen first and the category is then switched to Mosque. The check for a missing
  // service property below shows that the abandoned choice is not sent.
  await form.selectInDropdown('Service Name', 'Request Personal Fatwa');
  await form.selectInDropdown('Case Category', 'Mosque');
  await form.selectInPicker('Region', 'Al Marsa');
  await form.selectInDropdown('Mosque Name', 'Al Noor Mosque - Al Marsa');
  await form.selectInDropdown('Problem', 'Cleanliness');
  await form.fill({ 'Request Subject': 'Carpets', 'Request Details': 'They are wet.' });
  // The Enter key closes the on-screen keyboard.
  await form.field('Request Details').press('Enter');
  await expect(form.field('Request Details')).not.toBeFocused();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ text }] = await backOffice.getCalls(CREATE);
  const body = JSON.parse(text);
  expect(body).toMatchObject({ caseType: '1', caseCategory: '2', caseSubject: 'Carpets' });
  expect(typeof body.mosqueName).toBe('string');
  expect(body).not.toHaveProperty('service');

  // The number is needed for the rest of the test and is shown in this dialog, so it is read
  // before returning to the dashboard.
  const number = (await dialog(page).locator('bdi').textContent())!;
  await form.returnToDashboard();
  await backOffice.setRequestState(number, 'progress', 'Somebody is on the way.');
  await backOffice.openApp(page, '/auth/dashboard/tickets', { as: 'individual', language: 'en' });
  // The list shows the number without hyphens, so AB-12-3 would appear as AB123. The address of
  // the page keeps them.
  await page.getByRole('button', { name: number.replaceAll('-', '') }).click();
  await expect(page).toHaveURL(new RegExp(`#/case-managment/${number}/preview$`));
  await expect(page.getByText('Somebody is on the way.')).toBeVisible();
  await expect(form.field('Request Details')).toHaveValue('They are wet.');
  await expect(form.field('Request Details')).toBeDisabled();
  await expect(form.root.getByText('Al Noor Mosque - Al Marsa')).toBeVisible();
});

test('a user answers a question that the back office has asked about their ticket', async ({ backOffice, page }) => {
  const number = await backOffice.createRequest('CasesClient', { account: 'individual' });
  await backOffice.setRequestState(number, 'returned', 'Which day was it?');
  await backOffice.openApp(page, `/case-managment/${number}/update`, { as: 'individual', language: 'en' });
  await expect(page.getByText('Which day was it?')).toBeVisible();
  const form = new Form(page);
  await form.fill({ 'Request Details': 'It was on Friday.' });
  // The first attempt is rejected. The user must be able to close the message and submit again
  // without typing the answer a second time.
  await backOffice.mockResponse('CasesClient.reviewRequest', 'rejected');
  await form.submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Both attempts are in the list, so the rejected one is skipped and the second is checked.
  const [, { path, body }] = await backOffice.getCalls('CasesClient.reviewRequest');
  expect(path).toContain(number);
  expect(body).toMatchObject({ caseType: expect.any(String), caseDetails: 'It was on Friday.' });
  expect(body, 'the answer does not contain the question of the back office').not.toHaveProperty('reviewComment');
});

test('a user requests the deletion of their account', async ({ backOffice, page }) => {
  // The options of the prefilled fields fail to load at first, and then do not exist.
  const loadOptions = 'LookupsClient.getAllTranslatedOptionSetByEntityName';
  // The two replacements are used in order: the first load gets the error, and the load after the
  // click on Try again gets an empty list, as does each later one. They must be set before the
  // page opens.
  await backOffice.mockResponse(loadOptions, 'serverError');
  await backOffice.mockResponse(loadOptions, { body: [] }, { every: true });
  // The lists of regions, services and problems always fail. Only other tickets need them.
  for (const operation of ['getLookups', 'getEntityNameAndId'])
    await backOffice.mockResponse(`LookupsClient.${operation}`, 'serverError', { every: true });
  await backOffice.openApp(page, '/case-management?typeOfRequest=deleteAccount', { as: 'individual', language: 'en' });
  await page.getByRole('button', { name: 'Try again' }).click();
  const form = new Form(page);
  await expect(form.field('Request Subject')).toHaveValue('Delete account');
  // The type is fixed for this request, so the form does not offer it.
  await expect(form.root.getByText('Request Type')).toHaveCount(0);
  await form.fill({ 'Request Details': 'I have moved away.' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // The option lists were empty, so the type 2 and the category 3 must be set without them. The
  // space requires a name of more than one word.
  expect((await backOffice.getCalls(CREATE))[0].body).toMatchObject({
    requestorName: expect.stringContaining(' '),
    caseType: '2',
    caseCategory: '3',
    caseSubject: 'Delete account',
    caseDetails: 'I have moved away.',
  });
});

test('an ordinary ticket and the request to delete the account are separate forms that keep their own input', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/profile', { as: 'individual', language: 'en' });
  const form = new Form(page);
  // A locator is evaluated anew at each use, so this one finds the subject of whichever form is
  // open.
  const subject = form.field('Request Subject');
  const createTicket = async () => {
    await page.getByRole('tab', { name: 'My Account' }).click();
    await page.getByRole('link', { name: 'Contact Us Request' }).click();
  };
  await page.getByRole('link', { name: 'Request to delete my account' }).click();
  await expect(subject).toHaveValue('Delete account');
  await expect(form.root.getByRole('button', { name: 'Case Category Other' })).toBeDisabled();
  await createTicket();
  // The subject of the deletion request must not carry over into the ordinary ticket.
  await expect(subject).toHaveValue('');
  await form.selectInDropdown('Request Type', 'Enquiry');
  await form.fill({ 'Request Subject': 'Opening hours' });

  await navigate(page, '/profile');
  await page.getByRole('link', { name: 'Request to delete my account' }).click();
  await expect(subject).toHaveValue('Delete account');
  await expect(form.root.getByText('Request Type')).toHaveCount(0);
  await createTicket();
  // The deletion request was opened in between with its own subject, yet the ticket must still
  // hold the unsent text.
  await expect(subject).toHaveValue('Opening hours');
  // Going back would leave a ticket that has input but was not submitted, so the user must be
  // warned.
  await page.goBack();
  await expect(dialog(page)).toContainText('will be lost');
});

test('a visitor submits a contact request', async ({ backOffice, page }) => {
  // No account is given, so the visitor has to enter the name, phone number and email that the
  // body is checked for.
  await backOffice.openApp(page, '/global-case-mangment', { language: 'en' });
  const form = new Form(page);
  await form.fill({ 'Requestor Name': 'Sara', 'Tel No': '0501234567', 'Email Address': 'sara@example.com' });
  await form.selectInDropdown('Case Type', 'Enquiry');
  await form.selectInDropdown('Case Category', 'Other');
  await form.fill({ 'Case Subject': 'Hours', 'Case Details': 'When do you open?' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(CREATE);
  expect(body).toMatchObject({ requestorName: 'Sara', mobileNumber: '0501234567', email: 'sara@example.com' });
  // The next request must start empty instead of repeating the subject just sent.
  await form.startNextRequest();
  await expect(form.field('Case Subject')).toHaveValue('');
});
