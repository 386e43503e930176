/*
 * Puts forms through failed, delayed and lost answers and checks what finally reaches the backend.
 * `office.fault` makes a request fail, while `office.hold` keeps an answer back until the function
 * it returns is called. Both must be set up before the step that sends the request. The tests then
 * press submit, watch the overlay, dialog or toast, and read the recorded calls through `bodyOf`,
 * `listen` or `office.calls`. Many of them submit the same form repeatedly, so the order of faults
 * and presses decides which attempt is being checked.
 */
import type { Page, Route } from '@playwright/test';
import { expect, test, type Office } from './fixtures';
import { closeDialog, describeWorker, dialog, Form } from './form';

/** A day on which answers come late, overtake one another, or are lost and come at the next try. */

const institute = { as: 'institute', language: 'en' } as const;
const donor = { as: 'donor', language: 'en' } as const;
const special = { as: 'special', language: 'en' } as const;
const overlay = (page: Page) => page.locator('#loader-overlay');

test.slow();

/** What the app has asked for since. */
const listen = async (office: Office) => {
  // Remembers how many calls there were, so it has to run before the action of interest. The
  // returned function lists the later ones without their client: `LookupsClient.getMosquesById`
  // becomes `getMosquesById`.
  const before = (await office.calls()).length;
  return async () => (await office.calls()).slice(before).map(({ operation }) => operation.split('.')[1]);
};

/**
 * Waits for the confirmation first, because before it the call may not have been recorded. Then it
 * takes the newest call, as earlier attempts may have left others.
 */
const bodyOf = async (page: Page, office: Office, operation: string) => {
  await expect(dialog(page)).toContainText('Request Number');
  return (await office.calls(operation)).at(-1)!.body as Record<string, unknown>;
};

test('a contract names the type of its mosque, and its papers say what they are', async ({ office, page }) => {
  const create = 'NewMasjidWorkerContractClient.createOrModifyOrRenewRequest';
  const type = 'LookupsClient.getMosquesById';
  await office.fault('DocumentsClient.getDocumentConfiguration', 'failed');
  await office.open(page, '/services/forms/7/21/new-contract', donor);
  const form = new Form(page);
  // Set before the worker is described, so the lookup of the mosque type fails while the form is
  // being filled in. The field therefore stays empty, as checked further down.
  await office.fault(type, 'failed');
  await describeWorker(form);
  await form.turn('Residence Renewal For', 'New contract');
  await form.attach('Mosque Sponsorship Document', 'sponsor.pdf');
  await form.attach('Test Result', 'test.pdf');
  await form.attach('Administrative Interviews Form', 'interview.pdf');
  const uploads = await office.calls('DocumentsClient.upload');
  const kinds = uploads.map(({ body }) => (body as Record<string, object>)['configuration']);
  // A set compares objects by identity, so three equal configurations would still count as three.
  // As JSON strings they count just once, and the size of 3 proves that the papers have different
  // ones.
  expect(new Set(kinds.map((kind) => JSON.stringify(kind))).size).toBe(3);
  for (const { body } of uploads)
    expect(body).toMatchObject({
      description: expect.stringMatching(/\w/),
      configuration: { documentConfigurationId: expect.stringMatching(/\w/) },
    });

  await expect(form.field('Mosque Type')).toHaveValue('');
  // The submit asks for the missing type again. With this second failure it must stop with an
  // error and create no request, which the empty list of calls confirms.
  await office.fault(type, 'failed');
  await form.submit();
  await expect(dialog(page)).toContainText('Something went wrong');
  await closeDialog(page);
  expect(await office.calls(create)).toEqual([]);

  // what is late is waited for
  const tell = await office.hold(type);
  await form.submit();
  await expect(overlay(page)).toBeVisible();
  // Releases the type while the submit is still waiting. The request may go out only after that,
  // because its body has to contain the type.
  await tell();
  expect(await bodyOf(page, office, create)).toMatchObject({ mosqueType: 'Friday mosque' });

  // the survey keeps nobody from going on
  await office.hold('HappinessMeterClient.createOrModifyOrRenewRequest');
  // The answer to the survey is held and never released, so the dialog has to close and the form
  // has to accept input without it.
  await dialog(page).getByRole('button').last().click();
  await expect(dialog(page)).toHaveCount(0);
  await form.type({ 'Plot Number': '1' });
  await expect(overlay(page)).toHaveCount(0);
});

test('the type of the newest mosque is sent, whichever answer comes last', async ({ office, page }) => {
  const type = 'LookupsClient.getMosquesById';
  await office.open(page, '/services/forms/7/21/terminate-contract', donor);
  const form = new Form(page);
  // Keeps back the first answer about a mosque type and gives it a different content. The mosque
  // picked later gets its answer at once, so the older one arrives last and must not overwrite
  // `Friday mosque`.
  const tell = await office.hold(type, { body: { type: 'Of another mosque' } });
  await describeWorker(form);
  await form.turn('Region', 'Al Waha');
  await form.turn('Region', 'Al Marsa');
  await form.pick('Mosque', 'Al Noor Mosque - Al Marsa');
  await expect(form.field('Mosque Type')).toHaveValue('Friday mosque');
  await tell();
  await form.setDate('Termination Date');
  await form.type({ 'Termination Reason': 'He moves away' });
  // Starts counting when the type is already known. The submit then needs two calls, and a
  // repeated `getMosquesById` would break the exact comparison below.
  const asked = await listen(office);
  await form.submit();
  const body = await bodyOf(page, office, 'TerminateMasjidWorkerContractClient.createOrModifyOrRenewRequest');
  expect(body).toMatchObject({ mosqueType: 'Friday mosque' });
  const questions = ['getAccountOrContactInfo', 'createOrModifyOrRenewRequest'];
  expect(await asked(), 'on a quick line a press asks nothing more').toEqual(questions);
});

test('a certificate names the licence of its institute', async ({ office, page }) => {
  const client = 'CertificateToWhomItMayConcernRequestClient';
  const create = `${client}.createOrModifyOrRenewRequest`;
  // The certificate fails on opening and once more at the first submit, which must therefore
  // create nothing. The second submit gets it and can send the licence number.
  await office.fault(`${client}.getCertificate`, 'failed');
  await office.open(page, '/services/forms/4/14/to-whom-it-may-concern-certificate', institute);
  await closeDialog(page);
  const form = new Form(page);
  await form.pick('Request Type', 'Bank');
  await form.type({ 'Bank Name': 'Harbour Bank' });
  await form.attach('Message From The Head', 'letter.pdf');
  await office.fault(`${client}.getCertificate`, 'failed');
  await form.submit();
  await expect(dialog(page)).toContainText('Something went wrong');
  await closeDialog(page);
  expect(await office.calls(create)).toEqual([]);
  const asked = await listen(office);
  await form.submit();
  const licence = { licenseNumber: 'LICENCE-APPROVED', certificateId: expect.any(String) };
  expect(await bodyOf(page, office, create)).toMatchObject(licence);
  // Leaves out the first call and compares the next two, so the certificate must be fetched
  // directly before the request is created.
  expect((await asked()).slice(1, 3)).toEqual(['getCertificate', 'createOrModifyOrRenewRequest']);
});

test('one request for zakat can be under way, whichever window has sent it', async ({ office, page, context }) => {
  const client = 'DisbursementOfZakatAndCharityFundsClient';
  const path = '/services/forms/2/28/requesting-the-disbursement-zakat';
  const fill = async (form: Form) => {
    await form.turn('Type of assistance', 'Initiative or project');
    await form.pick('Purpose', 'Other');
    // The amounts add up: 0 for citizens and 1200.50 for non-citizens make the required total of
    // 1200.50.
    await form.type({
      Beneficiary: 'A family',
      'Name of the initiative/project': 'A school',
      'Other purpose': 'School',
      'Request Description': 'School fees',
      'Total amount required': '1200.50',
      'Amount allocated to citizens': '0',
      'Number of citizen beneficiaries': '0',
      'Amount allocated to non-citizens': '1200.50',
      'Number of non-citizen beneficiaries': '3',
    });
    await form.attach('Decree of incorporation', 'decree.pdf');
    await form.attach('Tax registration', 'tax.pdf');
    await form.attach('Bank account information', 'bank.pdf');
  };
  // A page of the same context shares cookies and storage with the first one, like a second window
  // of the same user.
  const other = await context.newPage();
  const forms: Form[] = [];
  // Both forms are filled in before either is submitted. The second window has thus been opened
  // while no request was pending, and has to find out at its own submit.
  for (const window of [page, other]) {
    await office.open(window, path, special);
    forms.push(new Form(window));
    await fill(forms.at(-1)!);
  }
  await forms[0].submit();
  await bodyOf(page, office, `${client}.createOrModifyOrRenewRequest`);
  await forms[1].submit();
  await expect(dialog(other)).toContainText('already have a pending request');
  await closeDialog(other);
  // The refusal must not cost the user what was typed, and no second request may have been
  // created.
  await expect(forms[1].field('Request Description')).toHaveValue('School fees');
  expect(await office.calls(`${client}.createOrModifyOrRenewRequest`)).toHaveLength(1);

  // nobody is asked for the next one
  await forms[0].closeAnswer();
  await expect(page).toHaveURL(/#\/dashboard$/);
  await expect(dialog(page)).toHaveCount(0);
});

test('a list inside a form is asked for again by the press', async ({ office, page }) => {
  // The plots fail to load when the form opens. The submit must load them again, so that the user
  // is asked to choose one and also sees some to choose from.
  await office.fault('LocatingAPlotOfLandToBuildMasjidClient.getRequest2', 'failed');
  await office.open(page, '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid', donor);
  const form = new Form(page);
  await expect(page.locator('app-plot-list')).toContainText('Something went wrong');
  await form.type({ 'Fax Number': '04123456' });
  await form.attach('Emirates ID Copy', 'id.pdf');
  await form.form.getByRole('checkbox').click();
  await form.submit();
  await expect(page.locator('ion-toast').last()).toContainText('Please choose a plot of land.');
  await expect(page.getByRole('button', { name: /^Land No/ }).first()).toBeVisible();

  // Aborts a single matching request, so the list fails on opening and can load when the form is
  // submitted.
  await page.route(/qz_quransubentity/, (route) => route.abort(), { times: 1 });
  // `form` can still be used after this, because its locators search the current page anew each
  // time.
  await office.open(page, '/services/forms/2/4/request-for-quran', { as: 'individual', language: 'en' });
  await expect(form.form).toContainText('Something went wrong');
  await form.pick('State', 'Jordan');
  await form.pick('Distributor', 'Mosque');
  await form.type({ City: 'Amman', 'Name Of Mosque': 'Al Noor' });
  await form.submit();
  await expect(page.locator('ion-toast').last()).toContainText('at least one Quran');
  await expect(form.field('Large')).toBeVisible();
});

test('a report waits for the name of its kind', async ({ office, page }) => {
  // Without this answer the kind of the document is unknown, so the chosen file has to wait. Until
  // `tell` runs, the spinner stays, the submit is refused and no upload is recorded.
  const tell = await office.hold('DocumentsClient.getDocumentConfiguration');
  const path = 'cooperating-with-external-charities-new-or-modify-cooperation/COOPERATION-REPORTS/preview';
  await office.open(page, `/auth/dashboard/${path}`, { as: 'charity', language: 'en' });
  const form = new Form(page);
  const reports = form.form.locator('app-form-field').filter({ hasText: 'Reports' }).first();
  const file = { name: 'report.pdf', mimeType: 'application/pdf', buffer: Buffer.from('report') };
  await reports.locator('input[type=file]').setInputFiles(file);
  await expect(reports.locator('ion-spinner')).toBeVisible();
  await form.submit();
  await expect(page.locator('ion-toast').last()).toContainText('Please wait while uploading');
  expect(await office.calls('DocumentsClient.upload')).toEqual([]);
  await tell();
  await expect(reports.locator('ion-spinner')).toHaveCount(0);
  const [{ body }] = await office.calls('DocumentsClient.upload');
  expect(body).toMatchObject({ configuration: { documentConfigurationId: expect.stringMatching(/\w/) } });
  await form.submit();
  const sent = await bodyOf(page, office, 'NewModifyCooperationWithExternalCharitiesClient.reviewRequest');
  // The file was chosen once and the form submitted twice, and the request still has to contain a
  // single document.
  expect(sent['documents']).toHaveLength(1);
});

test('a paper that has failed goes once more at the press, which leads to it', async ({ office, page }) => {
  await office.open(page, '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid', donor);
  const form = new Form(page);
  await expect(page.getByRole('button', { name: /^Land No/ }).first()).toBeVisible();
  await page
    .getByRole('button', { name: /^Land No/ })
    .first()
    .click();
  await form.type({ 'Fax Number': '04123456' });
  await form.form.getByRole('checkbox').click();
  // Fills a buffer of the given size by repeating the content. The name is the same for each file,
  // so the content is all that tells two of the same size apart.
  const choose = (content: string, size = 10) =>
    form.form
      .locator('input[type=file]')
      .first()
      .setInputFiles({ name: 'image.jpg', mimeType: 'image/jpeg', buffer: Buffer.alloc(size, content) });
  const rows = form.form.locator('.velmo-file');
  await office.fault('DocumentsClient.upload', 'failed');
  await choose('a');
  await expect(rows).toContainText('please upload again');
  // Waits until the toast of the failed upload is gone, so that the next check cannot pick it up
  // as the last one.
  await page.locator('ion-toast').last().waitFor({ state: 'detached' });
  // This submit repeats the failed upload instead of sending the form. It also has to scroll to
  // the file, which must be completely visible.
  await form.submit();
  await expect(page.locator('ion-toast').last()).toContainText('Please wait while uploading');
  await expect(rows).toBeInViewport({ ratio: 1 });
  await expect(rows.locator('ion-spinner')).toHaveCount(0);
  await expect(rows).not.toContainText('please upload again');

  // what was refused stops the form until it is taken away; two contents are two papers
  await choose('c', 5 * 1024 * 1024);
  await choose('b');
  // The uploaded `a`, the refused `c` with its 5 MiB and the new `b` make three rows. Once `c` is
  // removed, two documents are left for the request.
  await expect(rows).toHaveCount(3);
  await form.submit();
  await expect(page.locator('ion-toast').last()).toContainText('Invalid file size');
  const refused = rows.filter({ hasText: 'Invalid file size' });
  await expect(refused).toBeInViewport({ ratio: 1 });
  await refused.getByRole('button').click();
  await form.submit();
  const create = 'LocatingAPlotOfLandToBuildMasjidClient.createOrModifyOrRenewRequest';
  expect((await bodyOf(page, office, create))['documents']).toHaveLength(2);
});

test('a file that may have arrived without an answer is only left out', async ({ office, page }) => {
  await office.open(
    page,
    '/auth/dashboard/licensing-charities-new-license-registration/CHARITY-LICENCE-RETURNED/update',
    { as: 'charity', language: 'en' },
  );
  const form = new Form(page);
  const field = form.form.locator('app-form-field:has([type=file])').first();
  // Expects the field to be empty afterwards, so it must hold exactly one file when this is
  // called.
  const remove = async () => {
    await field.getByRole('button', { name: 'Remove' }).click();
    await expect(field.locator('.velmo-file')).toHaveCount(0);
  };
  const deleted = async () => (await office.calls('DocumentsClient.deleteAttachment')).length;
  await remove();
  await form.attach('Articles of Association', 'photo.pdf');
  for (const pledge of await form.form.getByRole('checkbox').all()) await pledge.check();
  // the answer is lost on its way back
  const lose = async (route: Route) => void (await route.fetch().then(() => route.abort()));
  // `route.fetch()` passes the submit on to the backend and the abort then drops the answer. The
  // backend may have saved the correction while the app sees an error. `times: 1` leaves later
  // submits alone.
  await page.route(/\/review\//, lose, { times: 1 });
  await form.submit();
  await expect(dialog(page)).toContainText('unexpected error');
  await closeDialog(page);
  await remove();
  // `photo.pdf` was part of the submit without an answer, so the saved request may refer to it.
  // Removing it adds no deletion, and the count stays at the one for the original file.
  expect(await deleted(), 'the one that he has taken out').toBe(1);
  await form.attach('Articles of Association', 'smaller.pdf');
  await remove();
  // `smaller.pdf` was attached after that submit and never sent with one, so its removal does
  // delete it: 1 + 1 = 2.
  expect(await deleted()).toBe(2);
});
