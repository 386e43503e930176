/*
 * Exercises the request forms under the conditions that put a user's input at risk: failed
 * submits, slow or failed uploads, navigation, a missing account and changed account data. Most
 * tests open the personal fatwa form through `FATWA`, complete it with `fillForm`, and read the
 * recorded `CREATE` calls to see what was really sent. Faults and delays are set in the back
 * office before the action that meets them. Expected texts are written out in English, so the app
 * is opened in that language.
 */
import { expect, navigate, test, waitForAnimations } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const FATWA = '/services/forms/1/1/request-personal-fatwa';
const CREATE = 'PersonalFatwaClient.createOrModifyOrRenewRequest';

/**
 * Fills what a signed-in user has to enter, because the contact details come from the account. A
 * visitor's contact details must be entered separately.
 */
async function fillForm(form: Form, question: string) {
  await form.selectInPicker('Language', 'English');
  await form.selectInDropdown('Country', 'Jordan');
  await form.fill({ City: 'Karsa', Question: question });
}

test('a signed-in user submits a request, and can then start another request with an empty form', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await expect(form.field('Email Address')).toBeDisabled();
  // The form is still incomplete, so this submit must end in the validation message without any
  // call to the back office.
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  expect(await backOffice.getCalls(CREATE)).toHaveLength(0);

  await fillForm(form, 'May I pray in the office?');
  // Enter does not submit the form, so that the user can still attach a file.
  await form.field('City').press('Enter');
  await form.attachFiles('Other Document', 'letter.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText(/within \d+ working days/);
  // `more` collects any further calls, so the test fails if one submit, or Enter in the City
  // field, sent the request an additional time.
  const [{ body }, ...more] = await backOffice.getCalls(CREATE);
  expect(more).toEqual([]);
  expect(body).toMatchObject({
    questionerName: 'أحمد المنصوري',
    email: 'individual@example.com',
    city: 'Karsa',
    question: 'May I pray in the office?',
    documents: [expect.any(String)],
    previousDocuments: [],
  });
  expect(typeof (body as Record<string, unknown>)['country']).toBe('string');

  await form.startNextRequest();
  // The next form must lose the previous answers and show no validation errors yet, but still take
  // the name from the account.
  await expect(form.field('Question')).toHaveValue('');
  await expect(page.locator('.velmo-error')).toHaveCount(0);
  await expect(form.field("Questioner's name")).toHaveValue('أحمد المنصوري');
});

test('a second tap on "Submit" does not close the message with the request number', async ({ backOffice, page }) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'May I pray in the office?');
  // Stops the time in which a new dialog ignores taps, because the test may be slower than a user.
  await page.evaluate(() => {
    const style = document.createElement('style');
    style.id = 'paused';
    style.textContent = '.velmo-message { animation-play-state: paused !important }';
    document.head.append(style);
  });
  await form.submit();
  const okButton = dialog(page).getByRole('button', { name: 'Ok' });
  // `force` skips Playwright's checks that the button can receive the click. Without it, the click
  // would wait for the dialog to accept taps instead of landing too early.
  await okButton.click({ force: true });
  await page.evaluate(() => document.getElementById('paused')!.remove());
  // A trial click waits until the button can be clicked but does not click it. The dialog is
  // therefore checked after it has begun to accept taps, which shows that the early tap had no
  // effect.
  await okButton.click({ trial: true });
  await expect(dialog(page)).toContainText('Request Number');
});

test('a request form keeps its input and documents when the submit fails or the back office rejects the request', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'How much is zakat?');
  await form.attachFiles('Other Document', 'letter.pdf');
  // Each fault affects one response only, which is why the submit after the loop succeeds without
  // any reset.
  for (const fault of ['rejected', 'serverError', 'emptyBody'] as const) {
    await backOffice.mockResponse(CREATE, fault);
    await form.submit();
    await expect(dialog(page)).toContainText('An unexpected error has occurred');
    await dialog(page).getByRole('button', { name: 'Confirm' }).click();
    // The old dialog must be gone before the next round, or its text could satisfy the check for
    // the next fault.
    await expect(dialog(page)).toHaveCount(0);
  }
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // The set holds one entry only if the text of every recorded attempt is identical, including the
  // document ids. A changed answer or a file uploaded under a new id would add a second entry.
  const bodies = (await backOffice.getCalls(CREATE)).map(({ text }) => text);
  expect(new Set(bodies).size).toBe(1);
});

test('a form does not reload the options of its dropdowns when the user opens it again', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await form.fill({ City: 'Karsa' });
  const previousCalls = await backOffice.getCalls();
  // This guards the comparison below: if the form had loaded hardly anything at first, the absence
  // of new calls would prove nothing.
  expect(previousCalls.length).toBeGreaterThan(5);
  // The app always loads the account again, because it may have changed.
  const getNewOperations = async () =>
    (await backOffice.getCalls())
      .slice(previousCalls.length)
      .map(({ operation }) => operation)
      .filter((operation) => operation !== 'AuthClient.getAccountOrContactInfo');
  await navigate(page, '/settings');
  // Without a path, `navigate` goes back to the previous page, here the form with its input.
  await navigate(page);
  await expect(form.field('City')).toHaveValue('Karsa');
  await form.selectInDropdown('Country', 'Jordan');
  expect(await getNewOperations()).toEqual([]);

  const number = await backOffice.createRequest('PersonalFatwaClient', { account: 'individual' });
  await navigate(page, `/auth/dashboard/fatwa-request-request-personal-fatwa/${number}/preview`);
  await expect(form.field('City')).toBeDisabled();
  // The second call loads the status of the request.
  expect(await getNewOperations()).toEqual(['PersonalFatwaClient.getRequest', 'AuthClient.getFilterSubmittedServices']);
});

test('a visitor enters their contact details and submits a request without an account', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, FATWA, { language: 'en' });
  const form = new Form(page);
  await form.fill({ "Questioner's name": 'Sara', 'Email Address': 'sara@example.com', 'Mobile Number': '0501234567' });
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInPicker('Gender', 'Female');
  await fillForm(form, 'When does Ramadan begin?');

  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body, headers }] = await backOffice.getCalls(CREATE);
  // The request must carry no credentials. `toBeFalsy` accepts both a missing and an empty header.
  expect(headers['authorization']).toBeFalsy();
  expect(body).toMatchObject({ questionerName: 'Sara', phoneNumber: '0501234567' });
  await form.answerSurvey();
  await closeDialog(page, 'Cancel');
  // Declining another request leads a visitor to the sign-in page. The pattern has no end anchor,
  // so a query string may follow.
  await expect(page).toHaveURL(/#\/sign-in/);
});

test('a visitor must sign in to submit a form that has no fields for contact details', async ({ backOffice, page }) => {
  const form = new Form(page);
  // The donation form must stay last, because the steps after the loop go back from the sign-in
  // page to the form that was opened most recently.
  const paths = [
    'cancel-license-registration',
    'new-licensing-charities',
    'new-holding-a-charitable-event',
    'new-donate-to-masjid',
  ];
  for (const path of paths) {
    await backOffice.openApp(page, `/${path}`, { language: 'en' });
    // This form first needs a permit number. Its first submit looks up the licence, and the
    // disabled bank name shows that the details have arrived. Only the second submit meets the
    // sign-in requirement.
    if (path.startsWith('cancel')) {
      await form.fill({ 'Permit Number': 'LICENCE-APPROVED' });
      await form.submit();
      await expect(form.field('Bank Name')).toBeDisabled();
    }
    await form.submit();
    await expect(dialog(page)).toContainText('You must log in to continue.');
    await closeDialog(page);
    // The form's path is kept in the address with its slash encoded, for example
    // `sign-in?Source=%2Fnew-donate-to-masjid`.
    await expect(page).toHaveURL(new RegExp(`sign-in\\?Source=%2F${path}$`));
  }

  // A visitor who donates on behalf of another donor enters all contact details, and so needs no account.
  await navigate(page);
  await expect(form.field('Other Notes')).toBeVisible();
  // The form was submitted empty before the sign-in dialog appeared, and that attempt must not
  // leave error messages behind.
  await expect(form.root.locator('.velmo-error')).toHaveCount(0);
  await form.root.getByRole('checkbox', { name: /on behalf of a donor/ }).check();
  await form.root.getByRole('checkbox', { name: /to any mosque/ }).check();
  await form.fill({ Donor: 'Sara', 'Mobile Number': '0501234567', 'Email Address': 'sara@example.com' });
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInPicker('Donation Type', 'Carpets');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
});

test('if a returned request fails to load, it loads again when the user navigates back to it', async ({
  backOffice,
  page,
}) => {
  const values = { question: 'Old?' };
  const number = await backOffice.createRequest('PersonalFatwaClient', {
    account: 'individual',
    state: 'returned',
    values,
  });
  // The fault is set before the app opens and affects one response, so the first load fails and
  // the load after the navigation succeeds.
  await backOffice.mockResponse('PersonalFatwaClient.getRequest', 'serverError');
  await backOffice.openApp(page, `/auth/dashboard/fatwa-request-request-personal-fatwa/${number}/update`, {
    as: 'individual',
    language: 'en',
  });
  const form = new Form(page);
  await expect(page.locator('app-load-failure')).toBeVisible();
  // The fields must be absent after the failure, because an empty form could be mistaken for the
  // stored request and overwrite it.
  await expect(form.field('Question')).toHaveCount(0);
  await navigate(page, '/contact-us');
  await navigate(page);
  await expect(form.field('Question')).toHaveValue('Old?');
  await expect(form.root.getByRole('button', { name: 'Submit' })).toBeVisible();
});

test('the submit button does not move if the user taps it during an upload', async ({ backOffice, page }) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'What do I owe?');
  // The function that releases the upload is not kept, so the upload stays pending until the test
  // ends.
  await backOffice.delayResponse('DocumentsClient.upload');
  const file = { name: 'letter.pdf', mimeType: 'application/pdf', buffer: Buffer.from('letter') };
  await form.root.locator('input[type=file]').setInputFiles(file);
  await expect(form.root.getByText('letter.pdf')).toBeVisible();
  const submitButton = form.root.getByRole('button', { name: 'Submit' });
  // `boundingBox` is relative to the viewport, so scrolling also counts as movement. The button is
  // brought into view before it is measured, so that the tap itself has no reason to scroll.
  await submitButton.evaluate((button) => button.scrollIntoView({ block: 'end' }));
  const position = await submitButton.boundingBox();
  await submitButton.tap();
  await expect(page.locator('ion-toast')).toContainText('Please wait while uploading');
  // The position is compared only after the animations have ended, because a shift caused by the
  // toast could still be in progress before that.
  await waitForAnimations(page);
  expect(await submitButton.boundingBox()).toEqual(position);
});

test('a form cannot be submitted while it contains invalid files or failed uploads', async ({ backOffice, page }) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await fillForm(form, 'What do I owe?');
  await backOffice.mockResponse('DocumentsClient.upload', 'serverError');
  const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });
  // Of these four files, one has a type that is refused and one of the other three meets the
  // single upload fault. Two remain, which is the number of documents expected at the end.
  const files = ['first.pdf', 'second.docx', 'third.png', 'program.exe'].map(file);
  await form.root.locator('input[type=file]').setInputFiles(files);
  // Rows are found by their message because the test does not fix which upload fails. The locator
  // is evaluated on each use, so it follows rows that change or disappear.
  const fileRow = (text: string) => form.root.locator('.velmo-file').filter({ hasText: text });
  await expect(fileRow('Invalid file Type')).toContainText('program.exe');
  const failedUpload = fileRow('The file is taking long time');
  await expect(failedUpload).toHaveCount(1);
  // All first uploads must have ended here, or the delay set next could catch one of them instead
  // of the repeated upload.
  await expect(form.root.locator('ion-spinner')).toHaveCount(0);

  // The app repeats the failed upload on submit. If the upload fails again, the request is not submitted.
  const failUploadAgain = await backOffice.delayResponse('DocumentsClient.upload', { status: 500 });
  const message = page.locator('ion-toast');
  // The earlier toast has to disappear first, so that the next message is certain to come from
  // this submit.
  await expect(message).toHaveCount(0);
  await form.submit();
  await expect(message.last()).toContainText('Invalid file Type');
  await failUploadAgain();
  await expect(failedUpload).toHaveCount(1);
  // A single fault would be used up by one attempt. With `every`, each repetition fails, so the
  // upload cannot succeed before its row is removed.
  await backOffice.mockResponse('DocumentsClient.upload', 'serverError', { every: true });
  await fileRow('program.exe').getByRole('button').click();
  await form.submit();
  // The message has changed from the invalid type to the failed upload, because removing
  // `program.exe` leaves only the second obstacle.
  await expect(message.last()).toContainText('please upload again');
  await failedUpload.getByRole('button', { name: /^Remove/ }).click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(CREATE);
  expect((body as { documents: string[] }).documents).toHaveLength(2);
});

test('the browser does not open a file that the user drops on a text field', async ({ backOffice, page }) => {
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  // The inner function runs in the browser and cannot see variables of the test, so
  // `draggedContent` is passed as an argument.
  const isPrevented = (draggedContent: string) =>
    new Form(page).field('Question').evaluate((box, draggedContent) => {
      const dataTransfer = new DataTransfer();
      if (draggedContent === 'word') dataTransfer.setData('text/plain', draggedContent);
      else dataTransfer.items.add(new File([draggedContent], 'scan.pdf'));
      // `preventDefault` works only on a cancelable event, and bubbling lets a handler on a parent
      // element receive it too.
      const drag = (type: string) => new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer });
      // `dispatchEvent` returns `false` when a handler has prevented the default action, so the
      // negation yields `true` for a prevented event.
      return ['dragover', 'drop'].map((type) => !box.dispatchEvent(drag(type)));
    }, draggedContent);
  expect(await isPrevented('file')).toEqual([true, true]);
  // Dragged text must keep its default behaviour, so that the user can still drop a word into the
  // field.
  expect(await isPrevented('word')).toEqual([false, false]);
});

test('a request form shows the current name of the applicant, even if their account has changed since the sign-in', async ({
  backOffice,
  page,
}) => {
  const renamed = { firstName: 'Renamed', lastName: 'Since' };
  // Changes the real response rather than replacing it, and only while a page under `/services/`
  // is open. The app therefore starts on `/home` with the old name and receives the new one when
  // it opens a form.
  await page.route('**/auth/contactinfo', async (route) => {
    const response = await route.fetch();
    const { contact, loggedInUser, ...account } = await response.json();
    const person = page.url().includes('/services/') ? renamed : {};
    // `contact &&` leaves a missing or null contact as it is instead of turning it into an object
    // that has only a name.
    const json = { ...account, contact: contact && { ...contact, ...person } };
    await route.fulfill({
      response,
      json: loggedInUser ? { ...json, loggedInUser: { ...loggedInUser, ...person } } : json,
    });
  });
  const pages = {
    donor: [
      '7/21/new-contract',
      '7/21/terminate-contract',
      '7/23/renew-visa-residence-masjid-worker',
      '1/11/request-for-locating-a-plot-to-build-masjid',
    ],
    official: ['2/3/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials'],
    individual: ['1/3/new-request-issuance-of-permit-for-publication-or-printing-of-islamic-materials'],
    charity: ['6/17/new-event'],
  } as const;
  for (const [as, paths] of Object.entries(pages)) {
    await backOffice.openApp(page, '/home', { as: as as keyof typeof pages, language: 'en' });
    for (const path of paths) {
      await navigate(page, `/services/forms/${path}`);
      const inputs = new Form(page).root.getByRole('textbox');
      // The name may arrive after the form is shown, so the values are read repeatedly until one
      // equals the full name. `path` serves as the failure message and tells which form lacks it.
      await expect
        .poll(() => inputs.evaluateAll((all) => all.map((box) => (box as HTMLInputElement).value)), path)
        .toContain('Renamed Since');
    }
  }
});
