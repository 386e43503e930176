/*
 * Drives the registration form in the browser and compares what the visitor sees with the body
 * that reaches `AuthClient.register`. Field names, button names and messages come from the English
 * translation file, so the app must be opened with `language: 'en'`. Both tests start from
 * `person` and finish through `submitAndConfirm`. The first changes the email address to provoke a
 * refusal and then corrects it, and the second holds back an upload.
 */
import type { Page } from '@playwright/test';
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const { labels, buttons, notifications } = en.forms;
const password = 'Welcome#2026';

/** Submits the form, checks that a dialog shows `message`, and closes the dialog. */
async function submitAndConfirm(page: Page, message: string) {
  // The button that submits a registration carries the `login` label, so this lookup does not
  // concern the sign-in form here.
  await page.getByRole('button', { name: buttons.login.label }).click();
  await expect(dialog(page)).toContainText(message);
  await dialog(page).getByRole('button', { name: buttons.confirm.label }).click();
}

const person = {
  [labels.email]: 'noura@example.com',
  [labels.password]: password,
  [labels.confirmPassword]: password,
};

test('a visitor whose email address already has an account must enter another one to register', async ({
  page,
  backOffice,
}) => {
  const form = new Form(page);
  // The fake clock has to be in place before the app starts, because `fastForward` can only
  // trigger timers that were created on it.
  await page.clock.install();
  await backOffice.openApp(page, '/sign-in', { language: 'en' });
  await page.getByText(buttons.createNew.label).click();
  await expect(form.field(labels.confirmPassword)).toBeVisible();
  await form.fill({ ...person, [labels.email]: 'individual@example.com' });
  // The exact count fails both when the option sets were not loaded and when they were requested
  // more than once.
  expect(await backOffice.getCalls('LookupsClient.getAllTranslatedOptionSetByEntityName')).toHaveLength(1);
  await form.selectInPicker(labels.registrationType, 'Individual');
  await form.fill({
    [labels.registrationFirstName]: 'Noura',
    [labels.registrationLastName]: 'Saeed',
    [labels.mobileNumber]: '+971 50 111 2223',
    [labels.idNumber]: '784199512345678',
  });
  // The nationality is still empty when Enter is pressed, and the next step needs the form open
  // with no dialog over it.
  await form.field(labels.idNumber).press('Enter');
  await form.selectInDropdown(labels.nationality, 'Jordan');
  await submitAndConfirm(page, notifications.submit.emailAlreadyExist);

  // After 15 minutes without activity, the form clears the passwords, but nothing else.
  await page.clock.fastForward('15:00');
  await expect(form.field(labels.registrationFirstName)).toHaveValue('Noura');
  // Submitting now marks both cleared password fields as invalid, and the loop checks each one
  // before filling it again.
  await page.getByRole('button', { name: buttons.login.label }).click();
  for (const name of [labels.password, labels.confirmPassword]) {
    await expect(form.field(name)).toHaveAttribute('aria-invalid', 'true');
    await form.fill({ [name]: password });
  }
  // Only the email address is entered again, so the success message also depends on the other
  // values having survived the refusal and the timeout.
  await form.fill({ [labels.email]: person[labels.email] });
  await submitAndConfirm(page, notifications.submit.individualRegistrationSuccessMessageDetails);
  await expect(page).toHaveURL(/#\/sign-in$/);

  // The first call is the refused attempt. If the submit with empty passwords had also sent a
  // call, that call would come second and fail the `password` check below.
  const [, { body }] = await backOffice.getCalls('AuthClient.register');
  // The form normalises its input: `+971 50 111 2223` is sent as `00971501112223`, and the 15
  // digits of the ID number are grouped as 3-4-7-1.
  expect(body).toMatchObject({
    emailAddress: 'noura@example.com',
    password,
    contact: {
      firstName: 'Noura',
      mobileNumber: '00971501112223',
      idNumber: '784-1995-1234567-8',
      uaepassContact: false,
    },
  });
  expect(body).toHaveProperty('contact.nationality', expect.stringMatching(/^[\da-f-]{36}$/));
});

test('a visitor can register an organisation only after the upload of its authorisation document has finished', async ({
  page,
  backOffice,
}) => {
  const form = new Form(page);
  await backOffice.openApp(page, '/register', { language: 'en' });
  await form.fill(person);
  await form.selectInPicker(labels.registrationType, 'Organization');
  await form.selectInPicker(labels.company, 'Governmental entity');
  await form.fill({
    [labels.section]: 'Finance',
    [labels.companyName]: 'Alpha',
    [labels.companyAdministratorName]: 'Salem',
    [labels.companyAdministratorPhoneNumber]: '+971501112223',
    [labels.region]: 'Karsa',
    [labels.systemAdminNameRegister]: 'Mona',
    [labels.administratorEmailRegistration]: 'mona@example.com',
    [labels.mobileNumber]: '050 111 2224',
  });
  // The delay must be set before the upload starts. The promise of `attachFiles` is kept and
  // awaited only after `releaseUpload`, so that the test can act during the upload.
  const releaseUpload = await backOffice.delayResponse('DocumentsClient.upload');
  const attached = form.attachFiles('Entity Authorization', 'licence.pdf');
  await expect(page.locator('ion-spinner')).toBeVisible();
  await page.getByRole('button', { name: buttons.login.label }).click();
  await expect(page.locator('ion-toast')).toContainText(notifications.attachment.errorMessageTitle);
  expect(await backOffice.getCalls('AuthClient.register')).toEqual([]);

  await releaseUpload();
  await attached;
  await submitAndConfirm(page, notifications.submit.registrationSuccessMessageDetails);
  const [{ body }] = await backOffice.getCalls('AuthClient.register');
  // The department joins company name and section with a hyphen. A number that starts with `+971`
  // gets the prefix `00971`, whereas `050 111 2224` only loses its spaces.
  expect(body).toMatchObject({
    organization: {
      department: 'Alpha-Finance',
      authorMobileNumber: '00971501112223',
      administratorMobileNumber: '0501112224',
      documents: [expect.any(String)],
    },
  });
  // `toMatchObject` ignores additional keys, so a search through the whole serialised body is
  // needed to notice a `file` key at any depth.
  expect(JSON.stringify(body), 'the request does not contain the files themselves').not.toContain('"file"');
});
