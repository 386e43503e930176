import { expect, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const CREATE = 'CasesClient.createNewCase';

test('a ticket about a mosque is sent, and read again from the list', async ({ office, page }) => {
  await office.open(page, '/dashboard', { as: 'individual', language: 'en' });
  await page.getByRole('link', { name: 'Contact Us Request' }).click();
  const form = new Form(page);
  await form.pick('Request Type', 'Complaint');
  await form.pick('Case Category', 'Service');
  await form.pick('Service Name', 'Request Personal Fatwa');
  await form.pick('Case Category', 'Mosque');
  await form.turn('Region', 'Al Marsa');
  await form.pick('Mosque Name', 'Al Noor Mosque - Al Marsa');
  await form.pick('Problem', 'Cleanliness');
  await form.type({ 'Request Subject': 'Carpets', 'Request Details': 'They are wet.' });
  // the key closes the keyboard of a phone
  await form.field('Request Details').press('Enter');
  await expect(form.field('Request Details')).not.toBeFocused();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ text }] = await office.calls(CREATE);
  const body = JSON.parse(text);
  expect(body).toMatchObject({ caseType: '1', caseCategory: '2', caseSubject: 'Carpets' });
  expect(typeof body.mosqueName).toBe('string');
  expect(body).not.toHaveProperty('service');

  const number = (await dialog(page).locator('bdi').textContent())!;
  await office.move(number, 'progress', 'Somebody is on the way.');
  await office.open(page, '/auth/dashboard/tickets', { as: 'individual', language: 'en' });
  await page.getByRole('button', { name: number.replaceAll('-', '') }).click();
  await expect(page).toHaveURL(new RegExp(`#/case-managment/${number}/preview$`));
  await expect(page.getByText('Somebody is on the way.')).toBeVisible();
  await expect(form.field('Request Details')).toHaveValue('They are wet.');
  await expect(form.field('Request Details')).toBeDisabled();
  await expect(form.form.getByText('Al Noor Mosque - Al Marsa')).toBeVisible();
});

test('the department asks back, and hears the answer', async ({ office, page }) => {
  const number = await office.request('CasesClient', { account: 'individual' });
  await office.move(number, 'returned', 'Which day was it?');
  await office.open(page, `/case-managment/${number}/update`, { as: 'individual', language: 'en' });
  await expect(page.getByText('Which day was it?')).toBeVisible();
  const form = new Form(page);
  await form.type({ 'Request Details': 'It was on Friday.' });
  await office.fault('CasesClient.reviewRequest', 'refused');
  await form.submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [, { path, body }] = await office.calls('CasesClient.reviewRequest');
  expect(path).toContain(number);
  expect(body).toMatchObject({ caseType: expect.any(String), caseDetails: 'It was on Friday.' });
  expect(body, 'what only the department says').not.toHaveProperty('reviewComment');
});

test('a person asks for the end of his account', async ({ office, page }) => {
  // the locked choices come with their lists, though these could not be read at first
  await office.fault('LookupsClient.getAllTranslatedOptionSetByEntityName', 'failed');
  await office.open(page, '/case-management?typeOfRequest=deleteAccount', { as: 'individual', language: 'en' });
  await closeDialog(page);
  const form = new Form(page);
  await expect(form.field('Request Subject')).toHaveValue('Delete account');
  await expect(form.form.getByText('Request Type')).toHaveCount(0);
  await form.type({ 'Request Details': 'I have moved away.' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  expect((await office.calls(CREATE))[0].body).toMatchObject({
    requestorName: expect.stringContaining(' '),
    caseType: '2',
    caseCategory: '3',
    caseSubject: 'Delete account',
    caseDetails: 'I have moved away.',
  });
});

test('a visitor writes to the department, and begins before the choices are there', async ({ office, page }) => {
  const choices = await office.hold('LookupsClient.getAllTranslatedOptionSetByEntityName');
  await office.open(page, '/global-case-mangment', { language: 'en' });
  const form = new Form(page);
  await form.type({ 'Requestor Name': 'Sara', 'Tel No': '0501234567', 'Email Address': 'sara@example.com' });
  await choices();
  await form.pick('Case Type', 'Enquiry');
  await form.pick('Case Category', 'Other');
  await form.type({ 'Case Subject': 'Hours', 'Case Details': 'When do you open?' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(CREATE);
  expect(body).toMatchObject({ requestorName: 'Sara', mobileNumber: '0501234567', email: 'sara@example.com' });
});
