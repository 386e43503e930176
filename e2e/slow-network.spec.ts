/*
 * Playwright tests that drive the app's forms while the mocked back office fails, delays or loses
 * responses, then check what the user sees and what the back office received. Each test opens a
 * page through the `backOffice` fixture, fills it in with the `Form` helper and reads the recorded
 * API calls. Mocks, delays and routes are set up just before the step that triggers the request,
 * because they only affect requests that come afterwards. A submit counts as complete when the
 * dialog with the request number appears, and only then is the recorded request body read.
 */
import type { Page, Route } from '@playwright/test';
import { expect, test, type BackOffice } from './fixtures';
import { closeDialog, dialog, fillWorkerDetails, Form } from './form';

const institute = { as: 'institute', language: 'en' } as const;
const donor = { as: 'donor', language: 'en' } as const;
const overlay = (page: Page) => page.locator('#loader-overlay');

// At the top level of the file this triples the timeout of all tests below.
test.slow();

/** Returns a function that lists the API operations that the app has called since `recordOperations()`. */
const recordOperations = async (backOffice: BackOffice) => {
  // The calls so far are only counted, and the returned function skips that many. With 12 earlier
  // calls, `slice(12)` starts at the 13th. The client name before the dot is dropped, so
  // `LookupsClient.getMosquesById` is listed as `getMosquesById`.
  const previousCount = (await backOffice.getCalls()).length;
  return async () => (await backOffice.getCalls()).slice(previousCount).map(({ operation }) => operation.split('.')[1]);
};

/**
 * Waits for the confirmation dialog first, because the submit is asynchronous and its call might
 * not be recorded yet. If the operation was called several times, the body of the last call is
 * returned. If it was never called, the access to `body` throws and the test fails.
 */
const getSubmittedValues = async (page: Page, backOffice: BackOffice, operation: string) => {
  await expect(dialog(page)).toContainText('Request Number');
  return (await backOffice.getCalls(operation)).at(-1)!.body as Record<string, unknown>;
};

/** Submits the form and looks for a toast at the same time, because the toast closes after a few seconds. */
const submitAndExpectToast = (form: Form, text: string) =>
  Promise.all([expect(form.page.locator('ion-toast').last()).toContainText(text), form.submit()]);

test('a contract contains the type of the mosque even if the type loads only at the second attempt', async ({
  backOffice,
  page,
}) => {
  const create = 'NewMasjidWorkerContractClient.createOrModifyOrRenewRequest';
  const type = 'LookupsClient.getMosquesById';
  await backOffice.openApp(page, '/services/forms/7/21/new-contract', donor);
  const form = new Form(page);
  await form.selectInPicker('Region', 'Al Marsa');
  // The failure must be in place before the mosque is selected, because the selection triggers the
  // lookup. The test does not click anything to retry, so the value expected two lines below has
  // to come from a repetition by the app itself.
  await backOffice.mockResponse(type, 'serverError');
  await form.selectInDropdown('Mosque', 'Al Noor Mosque - Al Marsa');
  await expect(form.field('Mosque Type')).toHaveValue('Friday mosque');
  await fillWorkerDetails(form);
  await form.selectInPicker('Residence Renewal For', 'New contract');
  await form.attachFiles('Mosque Sponsorship Document', 'sponsor.pdf');
  await form.attachFiles('Test Result', 'test.pdf');
  await form.attachFiles('Administrative Interviews Form', 'interview.pdf');
  const uploads = await backOffice.getCalls('DocumentsClient.upload');
  const documentTypes = uploads.map(({ body }) => (body as Record<string, object>)['configuration']);
  // The configurations are compared as JSON strings, because a `Set` compares objects by identity
  // and would count three equal objects as three. The size 3 proves that each of the three fields
  // sends its own document type.
  expect(new Set(documentTypes.map((documentType) => JSON.stringify(documentType))).size).toBe(3);
  // The pattern needs at least one word character, so an empty description or identifier fails as
  // well as a missing one.
  for (const { body } of uploads)
    expect(body).toMatchObject({
      description: expect.stringMatching(/\w/),
      configuration: { documentConfigurationId: expect.stringMatching(/\w/) },
    });

  await form.submit();
  expect(await getSubmittedValues(page, backOffice, create)).toMatchObject({ mosqueType: 'Friday mosque' });

  // The user can continue if the survey does not load.
  await backOffice.delayResponse('HappinessMeterClient.createOrModifyOrRenewRequest');
  // The returned release function is not kept, so the test never lets the survey response through.
  // The form must nevertheless accept input again and the loading overlay must be gone.
  await dialog(page).getByRole('button').last().click();
  await expect(dialog(page)).toHaveCount(0);
  await form.fill({ 'Plot Number': '1' });
  await expect(overlay(page)).toHaveCount(0);
});

test('a submitted contract contains the type of the selected mosque, not of the previously selected one', async ({
  backOffice,
  page,
}) => {
  const type = 'LookupsClient.getMosquesById';
  await backOffice.openApp(page, '/services/forms/7/21/terminate-contract', donor);
  const form = new Form(page);
  // Prepares the answer for the first mosque, which `fillWorkerDetails` leads to. The later lookup
  // for Al Noor Mosque gets the usual answer, so the two types can be told apart.
  await backOffice.mockResponse(type, { body: { type: 'Of another mosque' } });
  await fillWorkerDetails(form);
  await expect(form.field('Mosque Type')).toHaveValue('Of another mosque');
  await form.selectInPicker('Region', 'Al Waha');
  // Changing the region must clear the type at once, or the value of the former mosque would stay
  // in the form while no mosque is selected.
  await expect(form.field('Mosque Type')).toHaveValue('');
  await form.selectInPicker('Region', 'Al Marsa');
  await form.selectInDropdown('Mosque', 'Al Noor Mosque - Al Marsa');
  await expect(form.field('Mosque Type')).toHaveValue('Friday mosque');
  await form.setDate('Termination Date');
  await form.fill({ 'Termination Reason': 'He moves away' });
  // Starts after the last field is filled, so that the lookups made while filling in the form are
  // not counted as calls of the submit.
  const getOperations = await recordOperations(backOffice);
  await form.submit();
  const body = await getSubmittedValues(
    page,
    backOffice,
    'TerminateMasjidWorkerContractClient.createOrModifyOrRenewRequest',
  );
  expect(body).toMatchObject({ mosqueType: 'Friday mosque' });
  // `toEqual` compares the whole list, so a repeated lookup or a second submit would fail here.
  expect(await getOperations(), 'submit makes no additional API calls').toEqual(['createOrModifyOrRenewRequest']);
});

test('a certificate request contains the licence of the institute even if the licence loads only at the second attempt', async ({
  backOffice,
  page,
}) => {
  const client = 'CertificateToWhomItMayConcernRequestClient';
  const create = `${client}.createOrModifyOrRenewRequest`;
  // Set before the app opens, because the page requests the certificate while it loads. The user
  // then has to press the button to repeat the request.
  await backOffice.mockResponse(`${client}.getCertificate`, 'serverError');
  await backOffice.openApp(page, '/services/forms/4/14/to-whom-it-may-concern-certificate', institute);
  await page.getByRole('button', { name: 'Try again' }).click();
  const form = new Form(page);
  await form.selectInDropdown('Request Type', 'Bank');
  await form.fill({ 'Bank Name': 'Harbour Bank' });
  await form.attachFiles('Message From The Head', 'letter.pdf');
  await form.submit();
  const licence = { licenseNumber: 'LICENCE-APPROVED', certificateId: expect.any(String) };
  expect(await getSubmittedValues(page, backOffice, create)).toMatchObject(licence);
});

test('a list in a form that has failed to load can be loaded again', async ({ backOffice, page }) => {
  const plots = 'LocatingAPlotOfLandToBuildMasjidClient.getRequest2';
  // The page loads the list when the user enters it, and again when the form opens.
  for (let call = 1; call <= 2; call++) await backOffice.mockResponse(plots, 'serverError');
  await backOffice.openApp(page, '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid', donor);
  const form = new Form(page);
  await expect(page.locator('app-plot-list')).toContainText('Something went wrong');
  // The form is filled in while the list is still in its error state. The fax number is checked
  // again after the retry, which proves that loading the list does not reset the other fields.
  await form.fill({ 'Fax Number': '04123456' });
  await form.attachFiles('Emirates ID Copy', 'id.pdf');
  await form.root.getByRole('checkbox').click();
  // Without a list no plot can be chosen, so the submit must be refused with a message instead of
  // sending an incomplete request.
  await submitAndExpectToast(form, 'Please choose a plot of land.');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('button', { name: /^Land No/ }).first()).toBeVisible();
  await expect(form.field('Fax Number')).toHaveValue('04123456');

  // Here the request is aborted in the browser, so the app sees a network error and not an error
  // response. `times: 1` removes the route after one match, so the retry reaches the back office.
  await page.route(/qz_quransubentity/, (route) => route.abort(), { times: 1 });
  await backOffice.openApp(page, '/services/forms/2/4/request-for-quran', { as: 'individual', language: 'en' });
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(form.field('Large')).toBeVisible();
  await form.selectInDropdown('State', 'Jordan');
  await form.selectInDropdown('Distributor', 'Mosque');
  await form.fill({ City: 'Amman', 'Name Of Mosque': 'Al Noor' });
  // No quantity was entered, for example in the field "Large", so the form has to reject the
  // submit although the other fields are filled in.
  await submitAndExpectToast(form, 'at least one Quran');
});

test('the app uploads a report only after its document type has loaded', async ({ backOffice, page }) => {
  // Holds the response back until the returned function is called, which gives the test time to
  // select a file and submit while the document type is unknown.
  const releaseResponse = await backOffice.delayResponse('DocumentsClient.getDocumentConfiguration');
  const path = 'cooperating-with-external-charities-new-or-modify-cooperation/COOPERATION-REPORTS/preview';
  await backOffice.openApp(page, `/auth/dashboard/${path}`, { as: 'charity', language: 'en' });
  const form = new Form(page);
  const reports = form.root.locator('app-form-field').filter({ hasText: 'Reports' }).first();
  const file = { name: 'report.pdf', mimeType: 'application/pdf', buffer: Buffer.from('report') };
  await reports.locator('input[type=file]').setInputFiles(file);
  await expect(reports.locator('ion-spinner')).toBeVisible();
  await submitAndExpectToast(form, 'Please wait while uploading');
  // The file is waiting, but nothing may be sent yet, because the upload needs the identifier of
  // the document type.
  expect(await backOffice.getCalls('DocumentsClient.upload')).toEqual([]);
  await releaseResponse();
  // The spinner disappears when the upload has ended, so the call read on the next line is already
  // recorded.
  await expect(reports.locator('ion-spinner')).toHaveCount(0);
  const [{ body }] = await backOffice.getCalls('DocumentsClient.upload');
  expect(body).toMatchObject({ configuration: { documentConfigurationId: expect.stringMatching(/\w/) } });
  await form.submit();
  const submittedValues = await getSubmittedValues(
    page,
    backOffice,
    'NewModifyCooperationWithExternalCharitiesClient.reviewRequest',
  );
  // The submit that was refused earlier must not leave a second entry for the same file.
  expect(submittedValues['documents']).toHaveLength(1);
});

test('the submit button repeats a failed upload and scrolls to the file', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid', donor);
  const form = new Form(page);
  await expect(page.getByRole('button', { name: /^Land No/ }).first()).toBeVisible();
  await page
    .getByRole('button', { name: /^Land No/ })
    .first()
    .click();
  await form.fill({ 'Fax Number': '04123456' });
  await form.root.getByRole('checkbox').click();
  // All files get the same name and type and differ only in content and size. `Buffer.alloc(10,
  // 'a')` gives ten bytes, each the letter a.
  const selectFile = (content: string, size = 10) =>
    form.root
      .locator('input[type=file]')
      .first()
      .setInputFiles({ name: 'image.jpg', mimeType: 'image/jpeg', buffer: Buffer.alloc(size, content) });
  const rows = form.root.locator('.velmo-file');
  await backOffice.mockResponse('DocumentsClient.upload', 'serverError');
  await selectFile('a');
  await expect(rows).toContainText('please upload again');
  // The toast of the failed upload must be gone first, or `last()` in the next step could find the
  // old one.
  await page.locator('ion-toast').last().waitFor({ state: 'detached' });
  await submitAndExpectToast(form, 'Please wait while uploading');
  // `ratio: 1` requires the whole row to be visible, so a partly scrolled row fails.
  await expect(rows).toBeInViewport({ ratio: 1 });
  await expect(rows.locator('ion-spinner')).toHaveCount(0);
  await expect(rows).not.toContainText('please upload again');

  // Selects a valid file with the same name as the first one, and a file that is too large, which the user must remove
  // before the submit.
  await selectFile('b');
  // 5 * 1024 * 1024 is 5,242,880 bytes, which the app must reject.
  await selectFile('c', 5 * 1024 * 1024);
  await expect(rows).toHaveCount(3);
  await submitAndExpectToast(form, 'Invalid file size');
  const rejectedFiles = rows.filter({ hasText: 'Invalid file size' });
  await expect(rejectedFiles).toBeInViewport({ ratio: 1 });
  await rejectedFiles.getByRole('button').click();
  await form.submit();
  const create = 'LocatingAPlotOfLandToBuildMasjidClient.createOrModifyOrRenewRequest';
  // Three rows minus the rejected one leaves two documents, so files with equal names must not
  // replace each other.
  expect((await getSubmittedValues(page, backOffice, create))['documents']).toHaveLength(2);
});

test('a document of a submitted request is not deleted even if the response to the submit was lost', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(
    page,
    '/auth/dashboard/licensing-charities-new-license-registration/CHARITY-LICENCE-RETURNED/update',
    { as: 'charity', language: 'en' },
  );
  const form = new Form(page);
  const field = form.root.locator('app-form-field:has([type=file])').first();
  // Waiting for zero rows ensures that the removal has finished before the next file is attached
  // or the deletions are counted.
  const remove = async () => {
    await field.getByRole('button', { name: 'Remove' }).click();
    await expect(field.locator('.velmo-file')).toHaveCount(0);
  };
  const countDeletedFiles = async () => (await backOffice.getCalls('DocumentsClient.deleteAttachment')).length;
  // Removes the document that the returned request already had, which accounts for the first of
  // the deletions counted below.
  await remove();
  await form.attachFiles('Articles of Association', 'photo.pdf');
  for (const pledge of await form.root.getByRole('checkbox').all()) await pledge.check();
  // The response is lost, but the back office has received the request.
  const dropResponse = async (route: Route) => void (await route.fetch().then(() => route.abort()));
  await page.route(/\/review\//, dropResponse, { times: 1 });
  await form.submit();
  await expect(dialog(page)).toContainText('unexpected error');
  await closeDialog(page);
  // From the app's view the submit failed, yet photo.pdf may now belong to a stored request.
  // Removing it must therefore only empty the field, and the count stays at 1.
  await remove();
  expect(await countDeletedFiles(), 'only the document that the user removed before the submit is deleted').toBe(1);
  await form.attachFiles('Articles of Association', 'smaller.pdf');
  await remove();
  // The file smaller.pdf was attached after the submit and belongs to no request, so its removal
  // does delete it and the count rises from 1 to 2.
  expect(await countDeletedFiles()).toBe(2);
});
