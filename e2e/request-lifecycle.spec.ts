/*
 * Follows requests from the service catalogue or the dashboard to the confirmation dialog, and
 * checks what the back office received. The loop over `languages` registers the same three tests
 * for Arabic and English, with interface texts from the translation files and the remaining words
 * from the table. Some tests create their request through the interface, while the correction test
 * first prepares a returned one in the back office. The last test runs in English only and covers
 * a session that expires during a submit.
 */
import type { Page } from '@playwright/test';
import ar from '../public/assets/i18n/ar.json' with { type: 'json' };
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, test } from './fixtures';
import { anyFileIds, closeDialog, dialog, Form, signIn } from './form';

/** The texts that the user and the back office enter in each language. */
const languages = {
  ar: {
    texts: ar,
    audience: 'الأفراد',
    group: 'طلب فتوى',
    official: 'طلب إصدار فتوى رسمية',
    personal: 'فتوى للاستخدام الشخصي',
    language: 'العربية',
    country: 'الأردن',
    question: 'هل تجب الزكاة على الراتب؟',
    comment: 'يرجى إرفاق كشف الراتب.',
  },
  en: {
    texts: en,
    audience: 'Individuals',
    group: 'Fatwa Request',
    official: 'Official',
    personal: 'Personal',
    language: 'English',
    country: 'Jordan',
    question: 'Is zakat due on a salary?',
    comment: 'Please attach your salary slip.',
  },
};

// The loop runs while the file loads, so the titles need the language to stay unique.
// `Object.entries` widens the keys to `string`, which is why the tests cast `language` when they
// open the app.
for (const [language, words] of Object.entries(languages)) {
  const { buttons, labels } = words.texts.forms;
  const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
  // `Form` receives the button names of the current language. The last test passes none and relies
  // on the defaults, which work for an English page.
  const createForm = (page: Page) =>
    new Form(page, {
      select: buttons.select.label,
      confirm: buttons.confirm.label,
      submit: buttons.submit.label,
    });
  // Covers only the fields that both catalogue services share. The country name also serves as the
  // city, which is a text field and accepts it.
  const fillForm = async (form: Form) => {
    await form.selectInPicker(labels.language, words.language);
    await form.selectInDropdown(labels.country, words.country);
    await form.fill({ [labels.city]: words.country, [labels.question]: words.question });
  };
  // The steps depend on each other: the audience leads to the group, and the group page offers the
  // segments. The service must be selected before the button is clicked, because the button
  // applies for the selected one.
  const applyForService = async (page: Page, service: string) => {
    await page.getByRole('link', { name: words.audience }).click();
    await page.getByRole('link', { name: words.group }).click();
    await page.locator('ion-segment-button', { hasText: service }).click();
    // The button also contains the name of the selected service.
    await page.getByRole('button', { name: words.texts.pages.services.buttons.applyForAService.label }).click();
  };

  test(`a visitor selects a service in the catalogue, signs in and submits a request (${language})`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/e-services', { language: language as 'ar' | 'en' });
    await applyForService(page, words.official);

    // The visitor must sign in, because only signed-in users can request this service.
    const email = 'individual@example.com';
    await page.getByRole('textbox', { name: labels.email }).fill(email);
    await page.getByRole('textbox', { name: labels.password, exact: true }).fill('Velmo@2025');
    await button(page, buttons.login.label).click();
    await expect(page.locator('app-opt-validation')).toBeVisible();
    // The code is requested only once the validation step is visible, which shows that the app has
    // accepted the password and now expects a code.
    await page
      .locator('app-opt-validation')
      .getByRole('textbox')
      .fill((await backOffice.getOneTimeCode(email))!);
    await page.locator('app-opt-validation').getByRole('button', { name: buttons.confirm.label }).click();

    const form = createForm(page);
    await fillForm(form);
    await form.attachFiles('doc, docx', 'letter.pdf');
    await form.submit();
    await expect(dialog(page)).toContainText(labels.orderNumber);
    // The number is read while the dialog still shows it, because the survey comes next and the
    // dashboard check at the end needs it.
    const number = (await dialog(page).locator('.velmo-number bdi').textContent())!;
    await form.answerSurvey();
    // The user does not want to submit another request, so the dashboard opens.
    await dialog(page).getByRole('button', { name: buttons.cancel.label }).click();
    await expect(page).toHaveURL(/#\/dashboard$/);
    await expect(page.getByText(number)).toBeVisible();
  });

  test(`a user opens a returned request from the dashboard, corrects it and submits it again (${language})`, async ({
    backOffice,
    page,
  }) => {
    // The request is created and returned before the app opens, so the dashboard already finds it
    // in that state when it first loads.
    const number = await backOffice.createRequest('PersonalFatwaClient', {
      account: 'individual',
      values: { question: words.question, city: words.country },
    });
    await backOffice.setRequestState(number, 'returned', words.comment);
    await backOffice.openApp(page, '/dashboard', { as: 'individual', language: language as 'ar' | 'en' });
    await page.getByText(number).click();
    await expect(page.getByText(words.comment)).toBeVisible();
    const form = createForm(page);
    // Waiting for the stored question ensures that the request has been loaded into the form
    // before a file is added and the form is submitted.
    await expect(form.field(labels.question)).toHaveValue(words.question);
    await form.attachFiles('doc, docx', 'salary.pdf');
    await form.submit();
    await form.answerSurvey();
    await expect(dialog(page)).toContainText(words.texts.forms.notifications.submit.resubmitSuccessMessage);
    await dialog(page).getByRole('button', { name: buttons.confirm.label }).click();
    await expect(page).toHaveURL(/#\/dashboard$/);
    // A corrected request is sent through `reviewRequest`. The `documents` check accepts
    // additional entries but requires at least one string.
    const [{ body }] = await backOffice.getCalls('PersonalFatwaClient.reviewRequest');
    expect(body).toMatchObject({ question: words.question, documents: expect.arrayContaining([expect.any(String)]) });
  });

  test(`a visitor submits a request for a service that needs no account (${language})`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/e-services', { language: language as 'ar' | 'en' });
    await applyForService(page, words.personal);
    const form = createForm(page);
    await form.fill({
      [labels.questionerName]: 'Sara',
      [labels.email]: 'sara@example.com',
      [labels.mobileNumber]: '0501234567',
    });
    // `trim` keeps the lookup independent of spaces around the translated label.
    await form.selectInDropdown(labels.nationality.trim(), words.country);
    await form.selectInPicker(labels.gender, language === 'ar' ? 'أنثى' : 'Female');
    await fillForm(form);
    await form.submit();
    await expect(dialog(page)).toContainText(labels.orderNumber);
  });
}

test('a correction keeps its stored documents and rows when the session expires on submit', async ({
  backOffice,
  page,
}) => {
  const client = 'RequestToIssueNewPermitHoldCharityEventClient';
  await backOffice.openApp(page, '/auth/dashboard/request-to-hold-a-charitable-event/CHARITY-EVENT-RETURNED/update', {
    as: 'charity',
    language: 'en',
  });
  const form = new Form(page);
  const sponsors = form.root.locator('app-rows .velmo-card');
  // The stored sponsor must be on the page before a second one is added. Otherwise the later count
  // of two would not show that both the stored and the new row survived.
  await expect(sponsors).toHaveCount(1);
  await form.field('P.O.Box').first().fill('1234');
  await form.fill({ Name: 'Harbour Bank' });
  await form.selectInPicker('Type Select', 'Company');
  await form.clickButton('Add Sponser');
  await form.root.getByRole('checkbox').click();
  // The expiry is tied to the `review` call, so the session is still valid while the form loads
  // and is filled, and fails only at the submit.
  await backOffice.expireSessionAtCall(`${client}.review`);
  await form.submit();
  await expect(dialog(page)).toContainText('has been kept');
  await closeDialog(page);
  await signIn(page, backOffice, 'charity@example.com');

  // Nothing is entered again after the sign-in, so two rows here mean that the unsaved sponsor
  // came back together with the stored one.
  await expect(sponsors).toHaveCount(2);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // The last call is the one to inspect, because the submit that met the expired session may have
  // been recorded before it.
  const { body } = (await backOffice.getCalls(`${client}.review`)).at(-1)!;
  // Arrays in `toMatchObject` must have the same length, so there are exactly two sponsors: the
  // stored one with its `id`, then the new one marked `isNew`.
  expect(body).toMatchObject({
    sponsors: [{ id: expect.any(String) }, { name: 'Harbour Bank', isNew: true }],
    documents: anyFileIds(9),
  });
  // The operations of the whole test are examined, because a deletion at any moment, even before
  // the session expired, would lose stored data.
  const operations = (await backOffice.getCalls()).map(({ operation }) => operation);
  expect(operations).not.toContain(`${client}.deletBoardOfSponsor`);
  expect(operations).not.toContain('DocumentsClient.deleteAttachment');
});
