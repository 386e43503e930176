/*
 * Tests the requests that concern mosques, from the form to the body that reaches the API:
 * contracts with mosque workers, their termination, substitutes, residence visas for families and
 * plots of land. A test fills in and submits a form, waits for the dialog with the request number,
 * and only then reads the recorded calls, because they contain just what has been sent so far.
 * Corrections start from a request that the back office has put into the state `returned`. The
 * donor tests share `worker`, the expected result of `fillWorkerDetails`, so these two have to
 * change together.
 */
import type { Page } from '@playwright/test';
import { createStableId } from '../backoffice/text';
import { expect, navigate, test } from './fixtures';
import { anyDate, dialog, fillWorkerDetails, Form, swipeToClose } from './form';

/**
 * What the API should receive after `fillWorkerDetails`. Typed values arrive unchanged, even the
 * income as a string, while options arrive as IDs, of which only the type is checked. The joining
 * date may be any day of 2024 but must be 08:00 UTC: `2024-05-02T08:00:00.000Z` matches, and the
 * same time without milliseconds does not.
 */
const worker = {
  plotNumber: '214-7',
  emailOfSecondParty: 'worker@example.com',
  secondParty: 'Bilal Khan',
  passportNumberForSecondParty: 'N7654321',
  addressOfSecondParty: 'Al Marsa, 12th street',
  mobileNumberOfSecondParty: '0507654321',
  jobTitleOfSecondParty: 'Imam',
  monthlyIncome: '4200',
  region: expect.any(String),
  mosque: expect.any(String),
  nationalityOfSecondParty: expect.any(String),
  mosqueJoiningDate: expect.stringMatching(/^2024-\d\d-\d\dT08:00:00\.000Z$/),
};

test.describe('Contract with a mosque worker', () => {
  const client = 'NewMasjidWorkerContractClient';
  const requestPath = '/auth/dashboard/masjid-worker-contracts-new-contract';

  test('a donor requests a contract with a mosque worker', async ({ backOffice, page }) => {
    await backOffice.openApp(page, '/services/forms/7/21/new-contract', { as: 'donor', language: 'en' });
    const form = new Form(page);
    await fillWorkerDetails(form);
    await expect(form.field('Mosque Type')).toHaveValue('Friday mosque');
    // The mosque type follows from the selected mosque. Another choice of region discards the
    // mosque, so its type has to become empty as well.
    await form.selectInPicker('Region', 'Al Waha');
    await expect(form.field('Mosque Type')).toHaveValue('');
    // A single letter is below the minimum of two, so the form must refuse to submit.
    await form.fill({ 'Second Party Passport No.': 'N' });
    await form.submit();
    await expect(form.root.getByText('Enter at least 2 letter')).toBeVisible();
    // The error message alone does not prove that nothing was sent, so the recorded calls are
    // checked too.
    expect(await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`)).toHaveLength(0);

    // Fills in everything again, because the mosque was cleared and the passport number is too
    // short.
    await fillWorkerDetails(form);
    await form.selectInPicker('Residence Renewal For', 'New contract');
    // Two files in this field and one in each of the next two make the four documents expected in
    // the body.
    await form.attachFiles('Mosque Sponsorship Document', 'sponsor.pdf', 'more.pdf');
    await form.attachFiles('Test Result', 'test.pdf');
    await form.attachFiles('Administrative Interviews Form', 'interview.pdf');
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
    expect(body).toMatchObject({
      ...worker,
      donor: 'فاطمة الهاشمي',
      nationalityOfRequester: expect.any(String),
      requestType: 266990000,
      documents: Array(4).fill(expect.any(String)),
    });
    // `toMatchObject` ignores additional properties, so the absence of this one needs its own
    // check.
    expect(body).not.toHaveProperty('previousDocuments');

    await form.startNextRequest();
    await expect(form.field('Second Party Name')).toHaveValue('');
    // The donor comes from the account and not from the user's input, so it survives the reset
    // that empties the other fields.
    await expect(form.field('Donor')).toHaveValue('فاطمة الهاشمي');
  });

  test('a returned contract with a mosque worker still contains the mosque and the documents', async ({
    backOffice,
    page,
  }) => {
    // The account has a request with this fixed number in the test data, so the test does not
    // create one.
    await backOffice.openApp(page, `${requestPath}/CONTRACT-RETURNED/update`, { as: 'donor', language: 'en' });
    const form = new Form(page);
    await expect(page.getByText('Please attach a clearer copy')).toBeVisible();
    // The accessible name of a picker joins its label and its value: `Mosque` is the field and `Al
    // Noor Mosque` the choice.
    await expect(form.root.getByRole('button', { name: 'Mosque Al Noor Mosque' })).toBeVisible();
    await expect(form.field('Mosque Type')).toHaveValue('Friday mosque');
    // The field for the signed contract belongs to a later state and must not appear in a
    // correction.
    await expect(form.root.getByText('Add New Contract')).toHaveCount(0);
    await form.fill({ 'Monthly Income': '5000' });
    // Only one file is attached here, but four documents are expected below. The others are the
    // ones that the request already had.
    await form.attachFiles('Test Result', 'test.pdf');
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body, path }] = await backOffice.getCalls(`${client}.reviewRequest`);
    expect(path).toMatch(/CONTRACT-RETURNED$/);
    // A correction must not send the donor again, unlike a new request, whose body contains it.
    expect(Object.keys(body as object)).not.toContain('donor');
    expect(body).toMatchObject({
      id: expect.any(String),
      mosque: expect.any(String),
      region: expect.any(String),
      monthlyIncome: '5000',
      idNumber: expect.any(String),
      documents: Array(4).fill(expect.any(String)),
    });
  });

  test('a donor uploads the signed contract with a mosque worker', async ({ backOffice, page }) => {
    // In the state `execution` the contract is ready to sign. The number is needed again below,
    // because the contract file is named after it.
    const number = await backOffice.createRequest(client, { account: 'donor', state: 'execution' });
    await backOffice.openApp(page, `${requestPath}/${number}/preview`, { as: 'donor', language: 'en' });
    const form = new Form(page);
    const signedContractField = form.root.locator('.velmo-field').filter({ hasText: 'Add New Contract' });
    await expect(dialog(page)).toContainText('download the new contract');
    await dialog(page).getByRole('button').first().click();
    // Once the hint is closed, the upload field, its size limit and the submit button have to be
    // visible together, without scrolling by the user.
    await expect(form.root.getByRole('button', { name: 'Submit' })).toBeInViewport({ ratio: 1 });
    await expect(form.root.getByText('Max size for each attachment').last()).toBeInViewport();
    await expect(signedContractField).toBeInViewport({ ratio: 1 });
    // Only the signed file can be added at this stage. The details of the contract are fixed.
    await expect(form.field('Second Party Name')).toBeDisabled();

    // Without a signed file, submitting shows the same hint again instead of sending anything.
    await form.submit();
    await expect(dialog(page)).toContainText('download the new contract');
    await dialog(page).getByRole('button').first().click();
    await form.attachFiles('Add New Contract', 'signed.pdf');
    // The list now holds the original contract and the signed one. Only one is allowed, so this
    // attempt ends with a message.
    await form.submit();
    await expect(page.locator('ion-toast')).toContainText('only one contract');
    await signedContractField.getByRole('button', { name: `Remove button ${number}.pdf` }).click();
    // Removing the file only changes the form at first. The document is deleted on the server when
    // the form is submitted, so a user who leaves before that loses nothing.
    expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toHaveLength(0);

    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await backOffice.getCalls(`${client}.updateAttachement`);
    // `toEqual` is strict here: the body may contain only the requester and exactly one document,
    // the signed contract.
    expect(body).toEqual({ requesterId: expect.any(String), documents: [expect.any(String)] });
    expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toHaveLength(1);
  });

  test('a donor cannot edit a contract with a mosque worker before the contract is ready to sign', async ({
    backOffice,
    page,
  }) => {
    // The counterpart to the test above: in the state `progress` the same page shows neither the
    // submit button nor the hint.
    await backOffice.openApp(page, `${requestPath}/CONTRACT-PROGRESS/preview`, { as: 'donor', language: 'en' });
    const form = new Form(page);
    await expect(form.field('Second Party Name')).toBeDisabled();
    await expect(form.root.getByRole('button', { name: 'Submit' })).toHaveCount(0);
    await expect(dialog(page)).toHaveCount(0);
  });
});

test.describe('Termination of a contract with a mosque worker', () => {
  const client = 'TerminateMasjidWorkerContractClient';

  test('a donor enters a date and a reason to terminate the contract with a mosque worker', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/services/forms/7/21/terminate-contract', { as: 'donor', language: 'en' });
    const form = new Form(page);
    await fillWorkerDetails(form);
    // No date is given, so the helper chooses one, and the body is compared with `anyDate` instead
    // of a fixed value.
    await form.setDate('Termination Date');
    await form.fill({ 'Termination Reason': 'He moves away' });
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
    expect(body).toMatchObject({
      ...worker,
      terminationDate: anyDate,
      terminationReason: 'He moves away',
    });
  });

  test('a contract with a mosque worker cannot end before the worker joined the mosque', async ({
    backOffice,
    page,
  }) => {
    // The termination lies exactly one day before the joining date, 1 May against 2 May. Both
    // dates are stored in the request itself, so the test only has to open and submit it.
    const values = { mosqueJoiningDate: '2024-05-02T08:00:00Z', terminationDate: '2024-05-01T08:00:00Z' };
    const number = await backOffice.createRequest(client, { account: 'donor', state: 'returned', values });
    await backOffice.openApp(page, `/auth/dashboard/masjid-worker-contracts-terminate-contract/${number}/update`, {
      as: 'donor',
      language: 'en',
    });
    await new Form(page).submit();
    await expect(page.getByText('Joining Date Cant Be Bigger Then Terminate Date')).toBeVisible();
    // The check has to happen in the app, before any call is made.
    expect(await backOffice.getCalls(`${client}.reviewRequest`)).toEqual([]);
  });
});

test('an official organisation requests a substitute for a mosque worker and corrects the request', async ({
  backOffice,
  page,
}) => {
  const client = 'ProvideAnAlternativeMasjidWorkerClient';
  const path = '/services/forms/7/22/request-to-provide-an-alternative-masjid-worker';
  await backOffice.openApp(page, path, { as: 'official', language: 'en' });
  const form = new Form(page);
  await form.selectInPicker('Request Type', 'Illness');
  await form.selectInPicker('Category', 'Imam');
  await form.setDate('Start Date');
  await form.setDate('End Date');
  await form.selectInPicker('Region', 'Al Waha');
  await form.selectInDropdown('Mosque Name / No.', 'Al Noor Mosque - Al Waha');
  await form.fill({
    'Employee Name': 'Bilal Khan',
    Job: 'Imam',
    'Employee Mobile Number': '0507654321',
    'Employee Email Address': 'worker@example.com',
  });
  await form.selectInPicker('Company Classification', 'Governmental entity');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Takes the request number, `V-` followed by digits, out of the dialog text. If there is none,
  // `exec` returns null and the destructuring throws, which fails the test at this point.
  const [number] = /V-\d+/.exec((await dialog(page).textContent())!)!;
  const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
  // Some property names begin with a capital letter here but with a small one in the correction
  // below. The two operations differ in this, so the names must not be unified.
  expect(body).toMatchObject({
    dateOfApplication: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    requesterName: expect.any(String),
    mosqueName: expect.any(String),
    useStartDate: anyDate,
    JobTitleEmployeeInMosque: 'Imam',
    MobileNumberOfEmployeeInMosque: '0507654321',
    EmailOfEmployeeInMosque: 'worker@example.com',
  });

  // The request has to be returned before its update page is opened, because only then can the
  // user correct it.
  await backOffice.setRequestState(number, 'returned');
  // No language is given, so the app opens in Arabic.
  await backOffice.openApp(page, `/auth/dashboard/provide-an-alternative-masjid-worker/${number}/update`, {
    as: 'official',
  });
  // The helper finds its buttons by their text, so it needs the Arabic labels for this part.
  const correction = new Form(page, { select: 'اختيار', confirm: 'تأكيد', submit: 'تقديم الطلب' });
  await correction.fill({ الوظيفة: 'مؤذن' });
  await correction.submit();
  await expect(dialog(page)).toContainText('رقم الطلب');
  // Only the job title was changed. The mosque and the email address are taken over from the
  // original request and must be sent along.
  expect((await backOffice.getCalls(`${client}.reviewRequest`))[0].body).toMatchObject({
    id: expect.any(String),
    customerId: expect.any(String),
    mosqueName: expect.any(String),
    jobTitleEmployeeInMosque: 'مؤذن',
    emailOfEmployeeInMosque: 'worker@example.com',
  });
});

test('a donor requests a residence visa for the family of a mosque worker and corrects the request', async ({
  backOffice,
  page,
}) => {
  const client = 'RenewVisaResidenceMasjidWorkerClient';
  const path = '/services/forms/7/23/renew-visa-residence-for-masjid-worker-s-family';
  await backOffice.openApp(page, path, { as: 'donor', language: 'en' });
  const form = new Form(page);
  // The form sets this option itself and locks it, so the test never selects it but still expects
  // its value in the body.
  await expect(form.root.getByRole('button', { name: 'Residence Renewal For The worker’s family' })).toBeDisabled();
  await fillWorkerDetails(form);
  // A separate field from the job title of the worker that `fillWorkerDetails` enters, which is
  // why the body contains both.
  await form.field('Job Title').fill('Imam');
  await form.attachFiles('Copy Of The Mutual Agreement', 'agreement.png');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
  // A new request sends the option as a string, while the correction below sends it as a number.
  expect(body).toMatchObject({ ...worker, residenceRenewalfor: '266990001', jobTitle: 'Imam' });
  await form.startNextRequest();
  // Starting the next request goes through the survey, so its call can only be read afterwards.
  const [survey] = await backOffice.getCalls('HappinessMeterClient.createOrModifyOrRenewRequest');
  expect(survey.body).toMatchObject({ serviceCode: '6398' });
  // The reset must restore the preset option and its lock instead of leaving the field empty.
  await expect(form.root.getByRole('button', { name: 'Residence Renewal For The worker’s family' })).toBeDisabled();

  const values = { residenceRenewalfor: 266990001 };
  const number = await backOffice.createRequest(client, { account: 'donor', state: 'returned', values });
  await backOffice.openApp(page, `/auth/dashboard/renew-visa-residence-masjid-worker/${number}/update`, {
    as: 'donor',
    language: 'en',
  });
  await form.attachFiles('Copy Of The Mutual Agreement', 'newer.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [review] = await backOffice.getCalls(`${client}.reviewRequest`);
  // One document comes from the stored request and the other is the file attached just now.
  expect(review.body).toMatchObject({ residenceRenewalfor: 266990001, documents: Array(2).fill(expect.any(String)) });
  // The correction accepts fewer properties than a new request, and the job title is one of those
  // left out.
  expect(review.body).not.toHaveProperty('jobTitle');
});

test.describe('Plot of land for a mosque', () => {
  const client = 'LocatingAPlotOfLandToBuildMasjidClient';
  const requestPath = '/auth/dashboard/locating-a-plot-of-land-to-build-masjid';
  // Counts the cards on the current page of the list, not all the plots that exist.
  const plots = (page: Page) => page.locator('app-plot-list .velmo-card');
  // Finds a plot by its number wherever it stands in the list, because filters and the selection
  // change the order.
  const plot = (page: Page, number: string) => page.getByRole('button', { name: `Land No. ${number}` });

  test('a user filters the plots of land for a new mosque, selects one and submits the request', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid', {
      as: 'individual',
      language: 'en',
    });
    const form = new Form(page);
    await form.fill({ 'Fax Number': '04123456' });
    await form.attachFiles('Emirates ID Copy', 'id.png');
    await form.root.getByRole('checkbox').click();
    await form.submit();
    // Everything else is filled in, so the missing plot is the only reason why the form is not
    // sent.
    await expect(page.locator('ion-toast')).toContainText('Please choose a plot of land.');

    await page.getByRole('button', { name: 'last page' }).click();
    // The last page is only partly filled, with 3 plots instead of the 10 on a full page.
    await expect(plots(page)).toHaveCount(3);
    await form.selectInPicker('Mosque Type', 'Friday mosque');
    // The number of calls includes the list that was loaded at the start and the last page, so the
    // filter accounts for the third one.
    const filterOperation = `${client}.filterLocationOfPlotEntity`;
    // The filtered list is shorter and does not have this page, so the app loads its first page instead.
    await expect.poll(() => backOffice.getCalls(filterOperation)).toHaveLength(3);
    await form.selectInPicker('Region', 'Al Waha');
    // Both filters apply together: only one plot is meant for a Friday mosque and lies in this
    // region.
    await expect(plots(page)).toHaveCount(1);
    // Leaves the form and returns to it. The restored region must not only be displayed but also
    // limit the list again.
    await navigate(page, '/home');
    await navigate(page);
    await expect(form.root.getByRole('button', { name: 'Region Al Waha', exact: true })).toBeVisible();
    await expect(plots(page), 'the restored form applies its filter').toHaveCount(1);
    // Without `every`, the mock answers one call. The first click therefore fails, and the second
    // one on the same plot succeeds.
    await backOffice.mockResponse(`${client}.getLocationOfPlotEntityById`, 'serverError');
    await plot(page, '412-2010').click();
    await expect(page.locator('ion-toast').last()).toContainText('Something went wrong');
    const hint = page.getByText('Tap a plot to choose it.');
    // The hint is shown as long as no plot is selected, so it proves that the failed click
    // selected nothing.
    await expect(hint).toBeVisible();
    await plot(page, '412-2010').click();
    await expect(plot(page, '412-2010')).toHaveAttribute('aria-pressed', 'true');
    // Selecting a plot must not take the focus away from its button.
    await expect(plot(page, '412-2010')).toBeFocused();
    await expect(plots(page)).toHaveCount(1);
    // The selected plot stays visible, although it does not match the new filter.
    await form.selectInPicker('Mosque Type', 'Prayer room');
    await expect(plots(page).first()).toContainText('412-2010');
    await expect(hint).toHaveCount(0);
    // A plot that fails to load does not replace the selected one.
    await backOffice.mockResponse(`${client}.getLocationOfPlotEntityById`, 'serverError', { every: true });
    // The selected plot stands first, so the second card is a different one.
    await plots(page).nth(1).click();
    await expect(page.locator('ion-toast').last()).toContainText('Something went wrong');
    await expect(plot(page, '412-2010')).toHaveAttribute('aria-pressed', 'true');

    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
    // `landnumberId` is the ID of the selected plot, which the user never sees. The name and
    // nationality come from the account.
    expect(body).toMatchObject({
      fullName: 'أحمد المنصوري',
      nationality: expect.any(String),
      fax: '04123456',
      terms: true,
      landnumberId: expect.any(String),
      documents: [expect.any(String)],
    });
    await form.startNextRequest();
    await expect(page.locator('[aria-pressed=true]')).toHaveCount(0);
    // A full page of 10 plots shows that the filters were reset together with the form.
    await expect(plots(page), 'the next request starts without a filter').toHaveCount(10);
  });

  test('a user who corrects their request for a new mosque can select another plot of land', async ({
    backOffice,
    page,
  }) => {
    // Builds the same ID that the back office uses for this plot. The page below shows it as
    // number 415-2021.
    const values = { landnumberId: createStableId('plot', '20') };
    const number = await backOffice.createRequest(client, { account: 'donor', state: 'returned', values });
    // Without the options of its filters, the list shows all plots.
    const loadFilterOptions = 'LookupsClient.getAllTranslatedOptionSetByEntityName';
    await backOffice.mockResponse(loadFilterOptions, 'serverError', { every: true });
    await backOffice.openApp(page, `${requestPath}/${number}/update`, { as: 'donor', language: 'en' });
    const form = new Form(page);
    // The plot of the request comes first and is already selected, even though the user has not
    // touched the list yet.
    await expect(plots(page).first().getByRole('button', { pressed: true })).toHaveAccessibleName(/415-2021/);
    // The API does not accept a new fax number in a correction.
    await expect(form.field('Fax Number')).toBeDisabled();
    await form.attachFiles('Emirates ID Copy', 'id.png');
    await form.root.getByRole('checkbox').click();
    await plot(page, '413-2003').click();
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await backOffice.getCalls(`${client}.reviewRequest`);
    // Compares the complete list of keys in their order, so any additional property, such as the
    // fax number, would fail the test.
    expect(Object.keys(body as object)).toEqual(['id', 'requesterId', 'documents', 'landnumberId']);

    await backOffice.openApp(page, `${requestPath}/${number}/preview`, { as: 'donor', language: 'en' });
    // The preview lists only the plot of the request. It is the new one, so the correction was
    // stored.
    await expect(plots(page)).toHaveCount(1);
    await expect(plot(page, '413-2003')).toBeDisabled();
    // The button of the plot is disabled in the preview, but its details can still be opened.
    await page.getByRole('button', { name: 'Show Details' }).click();
    const details = page.locator('app-land-details');
    await expect(details).toContainText('Mosque Capacity');
    await expect(details.locator('app-map')).toBeVisible();
    await swipeToClose(details);

    // The preview loads no plot if the request does not contain a plot ID.
    const valuesWithoutPlot = { landnumberId: null };
    // The null replaces the plot that a created request would otherwise contain.
    const requestWithoutPlot = await backOffice.createRequest(client, {
      account: 'donor',
      state: 'progress',
      values: valuesWithoutPlot,
    });
    await backOffice.openApp(page, `${requestPath}/${requestWithoutPlot}/preview`, { as: 'donor', language: 'en' });
    await expect(page.locator('app-plot-list')).toHaveText('No items are available');

    // This ID belongs to no plot. The text differs from the one above, so the page tells a request
    // without a plot from one whose plot cannot be found.
    const valuesWithUnknownPlot = { landnumberId: { value: 'x' } };
    const requestWithUnknownPlot = await backOffice.createRequest(client, {
      account: 'donor',
      state: 'progress',
      values: valuesWithUnknownPlot,
    });
    await backOffice.openApp(page, `${requestPath}/${requestWithUnknownPlot}/preview`, { as: 'donor', language: 'en' });
    await expect(page.locator('app-plot-list')).toHaveText('No results were found');
  });
});
