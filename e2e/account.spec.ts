import type { Page } from '@playwright/test';
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, leaveAndReturn, navigate, test, useForeignTimeZone } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const { labels, buttons, notifications } = en.forms;
const { submit } = notifications;
const uuid = expect.stringMatching(/^[\da-f-]{36}$/);

useForeignTimeZone();

/** Submits the form, checks that a dialog shows `message`, and closes the dialog. */
async function submitAndConfirm(page: Page, message: string, button = buttons.save.label) {
  await page.getByRole('button', { name: button, exact: true }).click();
  const dialog = page.locator('ion-modal').last();
  await expect(dialog).toContainText(message.split('<br>')[0].trim());
  await dialog.getByRole('button', { name: buttons.confirm.label }).click();
  await expect(dialog).toBeHidden();
}

test('the profile form keeps the changes of the user when saving fails, so that they can try again', async ({
  page,
  backOffice,
}) => {
  const form = new Form(page);
  await backOffice.openApp(page, '/profile', { as: 'individual', language: 'en' });
  await page.getByRole('link', { name: buttons.edit.label }).click();
  await expect(form.field(labels.email)).toBeDisabled();
  await form.fill({ [labels.registrationFirstName]: 'Hamad' });
  await form.selectInPicker(labels.maritalStatus, 'Single');

  await backOffice.mockResponse('AuthClient.updateContact', 'serverError');
  await submitAndConfirm(page, submit.errorMessageDetails);
  await backOffice.mockResponse('AuthClient.updateContact', 'rejected');
  await submitAndConfirm(page, submit.errorMessageDetails);
  await submitAndConfirm(page, submit.profileUpdatedSuccessfully);
  await expect(page).toHaveURL(/#\/dashboard$/);

  const bodies = (await backOffice.getCalls('AuthClient.updateContact')).map(({ body }) => body);
  expect(bodies[2]).toEqual(bodies[0]);
  expect(bodies[2]).toEqual({
    id: uuid,
    firstName: 'Hamad',
    lastName: expect.any(String),
    mobileNumber: expect.any(String),
    homeNumber: expect.any(String),
    nationality: uuid,
    gender: expect.anything(),
    maritalStatus: 266990000,
    preferredLanguage: expect.anything(),
    dateOfBirth: '1985-04-12T08:00:00.000Z',
    idNumber: expect.any(String),
    emiratesId: expect.any(String),
    postOfficeBox: expect.any(String),
    address: expect.any(String),
  });
});

test('a user who returns to their unsaved profile sees it only after it has loaded again, also in another language', async ({
  page,
  backOffice,
}) => {
  const changeLanguageAndReturn = async () => {
    await page.getByRole('button', { name: 'menu' }).click();
    await page.getByRole('button', { name: 'Settings' }).click();
    await page.getByRole('button', { name: 'Change Language Arabic' }).click();
    await expect(page.locator('html')).toHaveAttribute('lang', 'ar');
    await navigate(page);
  };
  await backOffice.openApp(page, '/profile/edit-profile', { as: 'individual', language: 'en' });
  const form = page.locator('app-edit-profile form');
  await new Form(page).fill({ [labels.registrationFirstName]: 'Hamad' });
  for (const returnToForm of [() => leaveAndReturn(page), changeLanguageAndReturn]) {
    // A change of the language loads the account twice: for the session and for the form.
    const releaseAccount = await backOffice.delayResponse('AuthClient.getAccountOrContactInfo', { every: true });
    await returnToForm();
    await expect(form.locator('app-skeleton-loader')).toBeVisible();
    await expect(form.getByRole('textbox'), 'the user could type into the old form').toHaveCount(0);
    await releaseAccount();
    await expect(form.getByRole('textbox', { name: /^(First Name|الاسم الأول)/ })).toHaveValue('Hamad');
  }
});

test('a user whose account has no date of birth must enter it before they can save their profile', async ({
  page,
  backOffice,
}) => {
  const form = new Form(page);
  await backOffice.openApp(page, '/profile/edit-profile', { as: 'undated', language: 'en' });
  await expect(form.field(labels.registrationFirstName)).toHaveValue('سعيد');
  await page.getByRole('button', { name: buttons.save.label, exact: true }).click();
  await expect(page.locator('.velmo-error').first()).toBeVisible();
  expect(await backOffice.getCalls('AuthClient.updateContact')).toEqual([]);
  await form.setDate(labels.dateOfBirth);
  await submitAndConfirm(page, submit.profileUpdatedSuccessfully);
  const [{ body }] = await backOffice.getCalls('AuthClient.updateContact');
  const latestBirthDate = new Date();
  latestBirthDate.setUTCFullYear(latestBirthDate.getUTCFullYear() - 18);
  expect(body).toHaveProperty('dateOfBirth', `${latestBirthDate.toISOString().slice(0, 10)}T08:00:00.000Z`);
});

test('an individual without an ID number can add it to their profile', async ({ page, backOffice }) => {
  const { tokenType, accessToken } = await backOffice.runCommand('signIn', { account: 'individual' });
  const headers = { Authorization: `${tokenType} ${accessToken}` };
  const account = await (await page.request.get('/API/auth/contactinfo', { headers })).json();
  const accountWithoutIdNumber = { ...account, contact: { ...account.contact, idNumber: null } };
  const mockedResponse = { body: accountWithoutIdNumber };
  await backOffice.mockResponse('AuthClient.getAccountOrContactInfo', mockedResponse, { every: true });
  await backOffice.openApp(page, '/profile/edit-profile', { as: 'individual', language: 'en' });
  await new Form(page).fill({ [labels.idNumber]: '784199512345678' });
  await submitAndConfirm(page, submit.profileUpdatedSuccessfully);
  const [{ body }] = await backOffice.getCalls('AuthClient.updateContact');
  expect(body).toMatchObject({ idNumber: '784-1995-1234567-8', emiratesId: '784-1995-1234567-8' });
});

test('a user can select their date of birth in the order day, month, year', async ({ page, backOffice }) => {
  // A date in the past, because the session expires soon after the start of the test.
  await page.clock.setFixedTime(new Date('2026-01-05T12:00:00+04:00'));
  await backOffice.openApp(page, '/profile/edit-profile', { as: 'undated', language: 'en' });
  await new Form(page).setDate(labels.dateOfBirth, '31', 'October', '1985');
  await expect(page.getByRole('button', { name: `${labels.dateOfBirth} 31/10/1985` })).toBeVisible();
});

test('an organisation can save its profile only with an authorisation document', async ({ page, backOffice }) => {
  const form = new Form(page);
  await backOffice.openApp(page, '/profile/edit-profile', { as: 'charity', language: 'en' });
  await form.fill({ [labels.companyName]: 'Al Waha', [labels.companyAdministratorName]: 'Mona  Bint Saeed' });
  await page.getByRole('button', { name: buttons.save.label, exact: true }).click();
  expect(await backOffice.getCalls('AuthClient.updateOrganization')).toEqual([]);

  await form.attachFiles('Entity Authorization', 'one.pdf', 'two.pdf');
  await submitAndConfirm(page, submit.profileUpdatedSuccessfully);
  const [{ body }] = await backOffice.getCalls('AuthClient.updateOrganization');
  expect(body).toMatchObject({
    name: 'Al Waha',
    administratorMobileNumber: '00971509876543',
    administratorFirstName: 'مريم',
    administratorLastName: 'الكعبي',
    authorFirstName: 'Mona',
    authorLastName: 'Bint Saeed',
    authorNationality: uuid,
    dateOfBirth: '1979-01-20T08:00:00.000Z',
    documents: [uuid, uuid],
  });

  await backOffice.openApp(page, '/profile/edit-profile', { as: 'charity', language: 'en' });
  // The document must be deleted when the user saves the form, not when they click Remove.
  const removeButton = page.getByRole('button', { name: /^Remove button one.pdf/ });
  await removeButton.click();
  await expect(removeButton).toHaveCount(0);
  expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toEqual([]);
  await submitAndConfirm(page, submit.profileUpdatedSuccessfully);
  expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toHaveLength(1);
});

test('an organisation adds a member to its account, and later edits the data of this member', async ({
  page,
  backOffice,
}) => {
  const form = new Form(page);
  await backOffice.openApp(page, '/dashboard', { as: 'charity', language: 'en' });
  await page.getByRole('link', { name: 'add link' }).click();
  await form.fill({
    [labels.email]: 'official@example.com',
    [labels.registrationFirstName]: 'Mona',
    [labels.registrationLastName]: 'Saeed',
    [labels.mobileNumber]: '050-111-2223',
    [labels.idNumber]: '784199512345678',
  });
  await form.selectInDropdown(labels.nationality, 'Jordan');
  await form.selectInPicker(labels.gender, 'Female');
  await form.selectInPicker(labels.maritalStatus, 'Single');
  await page.getByRole('button', { name: labels.dateOfBirth }).click();
  await page.getByRole('button', { name: buttons.select.label, exact: true }).click();
  await submitAndConfirm(page, submit.emailAlreadyExist);
  await form.fill({ [labels.email]: 'mona@example.com' });
  await submitAndConfirm(page, submit.contactWasSuccessfullyAdded);
  await expect(page).toHaveURL(/#\/dashboard$/);
  await page.goBack();
  await expect(page, 'the dashboard is only once in the history').toHaveURL(/#\/home$/);

  const [, { body }] = await backOffice.getCalls('AuthClient.addMemberToOrganization');
  expect(body).toMatchObject({
    emailAddress: 'mona@example.com',
    mobileNumber: '0501112223',
    registrationType: '266990001',
    role: '2',
  });
  const latestBirthYear = new Date().getFullYear() - 18;
  expect(body).toHaveProperty('dateOfBirth', expect.stringContaining(String(latestBirthYear)));

  const { tokenType, accessToken } = await backOffice.runCommand('signIn', { account: 'charity' });
  const headers = { Authorization: `${tokenType} ${accessToken}` };
  const members = await (await page.request.get('/API/auth/contacts/dashboard', { headers })).json();
  const { id } = members.find(({ emailAddress }: { emailAddress: string }) => emailAddress === 'mona@example.com');
  // The department corrects only one of the two properties that contain the ID number.
  await page.request.post('/API/auth/contact/update', { headers, data: { id, emiratesId: '784-1995-1234567-7' } });
  await page.goto(`/#/add-new-contact/${id}`);
  await expect(form.field(labels.email)).toBeDisabled();
  await expect(form.field(labels.idNumber)).toHaveValue('784-1995-1234567-7');
  await form.fill({ [labels.registrationFirstName]: 'Muna', [labels.idNumber]: '784199512345679' });
  await submitAndConfirm(page, submit.contactWasSuccessfullyUpdated);
  const [, update] = await backOffice.getCalls('AuthClient.updateContact');
  const idNumber = '784-1995-1234567-9';
  expect(update.body).toMatchObject({ id, firstName: 'Muna', lastName: 'Saeed', idNumber, emiratesId: idNumber });
});

for (const [missingData, operation] of [
  ['the account', 'AuthClient.getAccountOrContactInfo'],
  ['the options of a field', 'LookupsClient.getAllTranslatedOptionSetByEntityName'],
]) {
  test(`the profile form shows an error instead of the save button when ${missingData} cannot be loaded`, async ({
    page,
    backOffice,
  }) => {
    await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
    await backOffice.mockResponse(operation, 'serverError', { every: true });
    await page.evaluate(() => (location.hash = '/profile/edit-profile'));
    await expect(page.locator('app-edit-profile').getByRole('alert')).toContainText(en['generic-error'].text);
    await expect(page.getByRole('button', { name: buttons.save.label, exact: true })).toHaveCount(0);
  });
}

test('a signed-in user can change their password, and a visitor can reset a forgotten password', async ({
  page,
  backOffice,
}) => {
  const form = new Form(page);
  const userName = page.locator('[autocomplete=username]');
  const organisation = { emailAddress: 'office@example.com', loggedInUser: { emailAddress: 'mona@example.com' } };
  await backOffice.mockResponse('AuthClient.getAccountOrContactInfo', { body: organisation });
  await backOffice.openApp(page, '/change-password', { as: 'charity', language: 'en' });
  await expect(userName, 'an organisation signs in with the address of the person').toHaveValue('mona@example.com');

  await backOffice.openApp(page, '/change-password', { as: 'individual', language: 'en' });
  await expect(userName).toHaveValue('individual@example.com');
  const entries = { [labels.newPassword]: 'Another#2026', [labels.confirmNewPassword]: 'Another#2026' };
  await form.fill({ ...entries, [labels.currentPassword]: 'unknown' });
  await submitAndConfirm(page, submit.oldPasswordDoesntMatch);
  await form.fill({ [labels.currentPassword]: 'Velmo@2025' });
  await form.field(labels.confirmNewPassword).press('Enter');
  await expect(dialog(page)).toContainText(submit.passwordWasSuccessfullyChanged);
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/dashboard$/);

  await page.evaluate(() => localStorage.clear());
  await backOffice.openApp(page, '/sign-in', { language: 'en' });
  await page.getByRole('link', { name: buttons.forgotPassword.label }).click();
  await expect(page.getByRole('button', { name: buttons.reset.label })).toBeVisible();
  await form.fill({ [labels.email]: 'individual@example.com' });
  await submitAndConfirm(page, submit.forgotPasswordSuccessMessageDetails, buttons.reset.label);
  await expect(page).toHaveURL(/#\/sign-in$/);
});
