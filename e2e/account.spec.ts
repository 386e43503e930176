import type { Page } from '@playwright/test';
import type { AccountName } from '../backoffice/data/people';
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { abroad, expect, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const { labels, buttons, notifications } = en.forms;
const { submit } = notifications;
const uuid = expect.stringMatching(/^[\da-f-]{36}$/);

abroad();

/** Sends the form and closes the answer, which says `message`. */
async function save(page: Page, message: string, button = buttons.save.label) {
  await page.getByRole('button', { name: button, exact: true }).click();
  const answer = page.locator('ion-modal').last();
  await expect(answer).toContainText(message.split('<br>')[0].trim());
  await answer.getByRole('button', { name: buttons.confirm.label }).click();
  await expect(answer).toBeHidden();
}

test('a person changes the profile, and loses nothing when it cannot be saved', async ({ page, office }) => {
  const form = new Form(page);
  await office.open(page, '/profile', { as: 'individual', language: 'en' });
  await office.fault('LookupsClient.getAllTranslatedOptionSetByEntityName', 'failed');
  await page.getByRole('link', { name: buttons.edit.label }).click();
  await expect(page.getByRole('button', { name: `${labels.gender} Male` }), 'the account names it').toBeVisible();
  await expect(form.field(labels.email)).toBeDisabled();
  await form.type({ [labels.registrationFirstName]: 'Hamad' });
  await form.turn(labels.maritalStatus, 'Single');

  await office.fault('AuthClient.updateContact', 'failed');
  await save(page, submit.errorMessageDetails);
  await office.fault('AuthClient.updateContact', 'refused');
  await save(page, submit.errorMessageDetails);
  await save(page, submit.profileUpdatedSuccessfully);
  await expect(page).toHaveURL(/#\/dashboard$/);

  const bodies = (await office.calls('AuthClient.updateContact')).map(({ body }) => body);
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

test('a save leaves alone what was changed elsewhere meanwhile, and what it cannot read again', async ({
  page,
  office,
}) => {
  const form = new Form(page);
  const saveButton = page.getByRole('button', { name: buttons.save.label, exact: true });
  const elsewhere = async (account: AccountName, path: string, change: object) => {
    const { tokenType, accessToken } = await office.do('signIn', { account });
    const headers = { Authorization: `${tokenType} ${accessToken}` };
    const { contact, organization, loggedInUser } = await (
      await page.request.get('/API/auth/contactinfo', { headers })
    ).json();
    const { id } = path === 'organization' ? organization : (contact ?? loggedInUser);
    await page.request.post(`/API/auth/${path}/update`, { headers, data: { id, ...change } });
  };

  await office.open(page, '/profile/edit-profile', { as: 'individual', language: 'en' });
  await form.turn(labels.preferredLanguage, 'English');
  await elsewhere('individual', 'contact', { firstName: 'Hamad' });
  await office.fault('AuthClient.getAccountOrContactInfo', 'failed');
  await save(page, submit.errorMessageDetails);
  expect(await office.calls('AuthClient.updateContact')).toHaveLength(1);
  await save(page, submit.profileUpdatedSuccessfully);
  const [, person] = await office.calls('AuthClient.updateContact');
  expect(person.body).toMatchObject({ firstName: 'Hamad', preferredLanguage: 266990001 });

  await office.open(page, '/profile/edit-profile', { as: 'charity', language: 'en' });
  await form.attach('Entity Authorization', 'one.pdf');
  await form.type({ [labels.companyAdministratorName]: 'Mona  Bint Saeed' });
  await elsewhere('charity', 'organization', { addressInUae: 'Karsa' });
  await saveButton.click();
  await expect(dialog(page)).toContainText(submit.profileUpdatedSuccessfully);
  const [, { body }] = await office.calls('AuthClient.updateOrganization');
  expect(body).toMatchObject({ addressInUae: 'Karsa', authorFirstName: 'Mona', authorLastName: 'Bint Saeed' });
  expect(body).toMatchObject({ administratorFirstName: 'مريم', administratorLastName: 'الكعبي' });
});

test('a person without a date of birth tells it before anything is saved', async ({ page, office }) => {
  const form = new Form(page);
  await office.open(page, '/profile/edit-profile', { as: 'undated', language: 'en' });
  await expect(form.field(labels.registrationFirstName)).toHaveValue('سعيد');
  await page.getByRole('button', { name: buttons.save.label, exact: true }).click();
  await expect(page.locator('.velmo-error').first()).toBeVisible();
  expect(await office.calls('AuthClient.updateContact')).toEqual([]);
  await form.setDate(labels.dateOfBirth);
  await save(page, submit.profileUpdatedSuccessfully);
  const [{ body }] = await office.calls('AuthClient.updateContact');
  const eighteen = new Date();
  eighteen.setUTCFullYear(eighteen.getUTCFullYear() - 18);
  expect(body).toHaveProperty('dateOfBirth', `${eighteen.toISOString().slice(0, 10)}T08:00:00.000Z`);
});

test('in January a date of birth is chosen from left to right', async ({ page, office }) => {
  await page.clock.setFixedTime(new Date(`${new Date().getFullYear()}-01-05T12:00:00+04:00`));
  await office.open(page, '/profile/edit-profile', { as: 'undated', language: 'en' });
  await new Form(page).setDate(labels.dateOfBirth, '31', 'October', '1985');
  await expect(page.getByRole('button', { name: `${labels.dateOfBirth} 31/10/1985` })).toBeVisible();
});

test('an organisation changes its details only with an authorisation', async ({ page, office }) => {
  const form = new Form(page);
  await office.open(page, '/profile/edit-profile', { as: 'charity', language: 'en' });
  await form.type({ [labels.companyName]: 'Al Waha' });
  await page.getByRole('button', { name: buttons.save.label, exact: true }).click();
  expect(await office.calls('AuthClient.updateOrganization')).toEqual([]);

  await form.attach('Entity Authorization', 'one.pdf', 'two.pdf');
  await save(page, submit.profileUpdatedSuccessfully);
  const [{ body }] = await office.calls('AuthClient.updateOrganization');
  expect(body).toMatchObject({
    name: 'Al Waha',
    administratorMobileNumber: '0509876543',
    authorNationality: uuid,
    dateOfBirth: '1979-01-20T08:00:00.000Z',
    documents: [uuid, uuid],
  });

  await office.open(page, '/profile/edit-profile', { as: 'charity', language: 'en' });
  // a paper goes when the rest is saved, not at a touch
  await page.getByRole('button', { name: /^Remove button one.pdf/ }).click();
  await expect(page.getByText('one.pdf')).toHaveCount(0);
  expect(await office.calls('DocumentsClient.deleteAttachment')).toEqual([]);
  await save(page, submit.profileUpdatedSuccessfully);
  expect(await office.calls('DocumentsClient.deleteAttachment')).toHaveLength(1);
});

test('an organisation adds a member and changes it', async ({ page, office }) => {
  const form = new Form(page);
  await office.open(page, '/add-new-contact', { as: 'charity', language: 'en' });
  await form.type({
    [labels.email]: 'official@example.com',
    [labels.registrationFirstName]: 'Mona',
    [labels.registrationLastName]: 'Saeed',
    [labels.mobileNumber]: '0501112223',
    [labels.idNumber]: '784199512345678',
  });
  await form.pick(labels.nationality, 'Jordan');
  await form.turn(labels.gender, 'Female');
  await form.turn(labels.maritalStatus, 'Single');
  await page.getByRole('button', { name: labels.dateOfBirth }).click();
  await page.getByRole('button', { name: buttons.select.label, exact: true }).click();
  await save(page, submit.emailAlreadyExist);
  await form.type({ [labels.email]: 'mona@example.com' });
  await save(page, submit.contactWasSuccessfullyAdded);
  await expect(page).toHaveURL(/#\/dashboard$/);

  const [, { body }] = await office.calls('AuthClient.addMemberToOrganization');
  expect(body).toMatchObject({ emailAddress: 'mona@example.com', registrationType: '266990001', role: '2' });
  const eighteen = new Date().getFullYear() - 18;
  expect(body).toHaveProperty('dateOfBirth', expect.stringContaining(String(eighteen)));

  const { tokenType, accessToken } = await office.do('signIn', { account: 'charity' });
  const headers = { Authorization: `${tokenType} ${accessToken}` };
  const members = await (await page.request.get('/API/auth/contacts/dashboard', { headers })).json();
  const { id } = members.find(({ emailAddress }: { emailAddress: string }) => emailAddress === 'mona@example.com');
  await page.goto(`/#/add-new-contact/${id}`);
  await expect(form.field(labels.email)).toBeDisabled();
  await expect(form.field(labels.idNumber)).toHaveValue('784-1995-1234567-8');
  await page.request.post('/API/auth/contact/update', { headers, data: { id, lastName: 'Salem' } });
  await form.type({ [labels.registrationFirstName]: 'Muna', [labels.idNumber]: '784199512345679' });
  await save(page, submit.contactWasSuccessfullyUpdated);
  const [, update] = await office.calls('AuthClient.updateContact');
  const idNumber = '784-1995-1234567-9';
  expect(update.body).toMatchObject({ id, firstName: 'Muna', lastName: 'Salem', idNumber, emiratesId: idNumber });
});

test('a member that cannot be read cannot be saved', async ({ page, office }) => {
  await office.open(page, '/add-new-contact/nobody', { as: 'charity', language: 'en' });
  await expect(page.locator('ion-modal')).toContainText(en['generic-error'].text);
  await expect(page.getByRole('button', { name: buttons.save.label, exact: true })).toHaveCount(0);
});

test('a password is changed by who knows it, and replaced by who forgot it', async ({ page, office }) => {
  const form = new Form(page);
  await office.open(page, '/change-password', { as: 'individual', language: 'en' });
  await expect(page.locator('[autocomplete=username]')).toHaveValue('individual@example.com');
  const entries = { [labels.newPassword]: 'Another#2026', [labels.confirmNewPassword]: 'Another#2026' };
  await form.type({ ...entries, [labels.currentPassword]: 'unknown' });
  await save(page, submit.oldPasswordDoesntMatch);
  await form.type({ [labels.currentPassword]: 'Velmo@2025' });
  await form.field(labels.currentPassword).press('Enter');
  await form.field(labels.confirmNewPassword).press('Enter');
  await expect(dialog(page)).toContainText(submit.passwordWasSuccessfullyChanged);
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/dashboard$/);
  expect(await office.calls('IdentityClient.changePassword'), 'not from the first box').toHaveLength(2);

  for (const [wanted, next] of [
    ['', '/home'],
    ['?Source=%2Ffaq', '/sign-in?Source=%2Ffaq'],
  ]) {
    await page.evaluate(() => localStorage.clear());
    await office.open(page, `/sign-in${wanted}`, { language: 'en' });
    await page.getByRole('link', { name: buttons.forgotPassword.label }).click();
    await expect(page.getByRole('button', { name: buttons.reset.label })).toBeVisible();
    await form.type({ [labels.email]: 'individual@example.com' });
    await save(page, submit.forgotPasswordSuccessMessageDetails, buttons.reset.label);
    await expect.poll(() => page.url()).toContain(`#${next}`);
  }
});
