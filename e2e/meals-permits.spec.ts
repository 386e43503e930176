/*
 * Drives the forms for tent permits and meals distribution in a browser, then compares what the
 * back office received with what the user entered. Most tests open the app as a charity or an
 * individual, choose a request type so that the matching fields appear, and work through `Form`.
 * New requests are checked in the recorded `create` calls and corrected ones in the `review`
 * calls. Mocked responses have to be registered before the app opens, because the app may read
 * them while loading.
 */
import { expect, navigate, test } from './fixtures';
import { anyDate, anyFileIds, closeDialog, dialog, Form } from './form';

/**
 * Both permit types go through this client, so the tests tell their requests apart by
 * `requestTypes` in the body, not by the name of the call.
 */
const API_CLIENT = 'RequestForIssuingTentPermitClient';
const charity = { as: 'charity', language: 'en' } as const;

// Triples the timeout of the tests here, since they fill in long forms and some open the app more
// than once.
test.slow();

test('the details of lights in a Ramadan tent are required only if the tent needs electricity', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/6/17/fasting-breaking-tent', charity);
  const form = new Form(page);
  await form.selectInPicker('Request Type', 'Fasting-breaking tent');
  await expect(form.field('Applicant Name')).toBeDisabled();
  await expect(form.field('Emirates Id No')).toBeDisabled();
  // These two values test the form's own rules. The separator in '1,000' must be gone from the
  // request, which carries '1000', and the single letter 'A' has to be rejected later, although
  // the single digit '7' is accepted.
  await form.fill({ 'Number Of Daily Meals': '1,000', 'Land Number': 'A' });
  await form.setDate('Date Of Declaration');
  await form.setDate('Permit Expiration Date');
  await form.selectPlace('Al Barsha');
  const location = form.root.getByPlaceholder('Enter Location');
  // Until the field shows the selected address, `fill()` could add its text to the address.
  await expect(location).toHaveValue('Al Barsha, Dubai');
  await location.fill('Villa 12, Al Barsha, Dubai');
  await form.attachFiles('ID Card Copy', 'id.pdf');
  await form.attachFiles('Site Map', 'map.pdf');
  // The checkboxes are found by position: 0 is electricity and 1 is the pledge. Locators are
  // resolved again on each use, so the fields that appear after checking electricity must not add
  // a checkbox before either of them.
  const [electricity, pledge] = [0, 1].map((index) => form.root.getByRole('checkbox').nth(index));
  await pledge.check();
  await electricity.check();
  await form.fill({ 'Number of Lights': '12' });
  await form.submit();
  // 'Number of Lights' is already filled, so the four errors belong to other fields that are still
  // empty. They must stop blocking the form once electricity is unchecked.
  await expect(form.root.locator('.velmo-error', { hasText: 'Required field' })).toHaveCount(4);
  await electricity.uncheck();
  await form.submit();
  // With electricity off, the land number 'A' still blocks the form. Seeing its message proves
  // that this second submission was rejected too.
  await expect(form.root.getByText('Enter at least 2 letter')).toBeVisible();
  await form.fill({ 'Land Number': '7' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');

  // Takes the first recorded call. If one of the two rejected submissions had reached the back
  // office, its body would come first and fail the checks on the electricity flag or the meal
  // form's final values.
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.create`);
  expect(body).toMatchObject({
    actionNeeded: '4',
    requestTypes: 266990000,
    applicantName: 'سالم الشامسي',
    address: 'المرسى',
    idNumber: expect.any(String),
    customerEmail: 'charity@example.com',
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    numberOfDailyMeals: '1000',
    location: { lat: expect.any(Number), long: expect.any(Number), address: 'Villa 12, Al Barsha, Dubai' },
    doYouNeedElectricityService: false,
    documents: anyFileIds(2),
    previousDocuments: [],
    terms: true,
  });
  // `toMatchObject` ignores additional properties, so properties that must be absent need their
  // own checks. The 12 lights were typed before electricity was unchecked and must not be sent.
  expect(body).not.toHaveProperty('mainRequestId');
  expect(body).not.toHaveProperty('numberOfLights');
  expect(body).toHaveProperty('eventEndDate', anyDate);

  // The form for the next request keeps the request type.
  await form.startNextRequest();
  await expect(form.field('Land Number')).toHaveValue('');
  await expect(form.field('Applicant Name')).toHaveValue('سالم الشامسي');
  await expect(page.getByText('Fasting-breaking tent')).toBeInViewport();
});

test('a user can switch between a tent permit and a permit to distribute meals without losing their input', async ({
  backOffice,
  page,
}) => {
  const path = '/services/forms/1/17/fasting-breaking-tent';
  await backOffice.openApp(page, path, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await form.selectInPicker('Request Type', 'Fasting-breaking tent');
  await form.fill({ 'Land Number': '7' });
  await form.selectInPicker('Request Type', 'Meals distribution');
  // A count of zero means that the tent fields are removed from the page, not just disabled. Their
  // values therefore have to be kept somewhere other than in the inputs.
  await expect(form.field('Land Number')).toHaveCount(0);
  await expect(form.field('Address')).toHaveCount(0);
  await form.fill({ 'Event Name': 'Evening meals', 'Donor Name': 'Salem', 'Number Of Daily Meals': '80' });
  // Switching between the request types does not clear the fields.
  await form.selectInPicker('Request Type', 'Fasting-breaking tent');
  await expect(form.field('Land Number')).toHaveValue('7');
  await form.selectInPicker('Request Type', 'Meals distribution');
  // Changing the hash adds a history entry without reloading the document, so `goBack()` returns
  // to the same running app. A reload would test something else, because the app would start
  // again.
  await page.evaluate(() => (location.hash = '/settings'));
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  await page.goBack();
  await expect(form.field('Event Name')).toHaveValue('Evening meals');
  await form.setDate('Date Of Declaration');
  await form.setDate('Permit Expiration Date');
  await form.selectPlace('Al Barsha');
  await form.attachFiles('ID Card Copy', 'id.pdf');
  // This form has a single checkbox. The locator is strict, so the step would fail if the
  // electricity checkbox of the tent form were still present.
  await form.root.getByRole('checkbox').check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.create`);
  expect(body).toMatchObject({
    actionNeeded: '4',
    requestTypes: 266990001,
    applicantName: 'أحمد المنصوري',
    customerEmail: 'individual@example.com',
    eventName: 'Evening meals',
    donorName: 'Salem',
    documents: anyFileIds(1),
  });
  // The land number '7' was entered while the tent was selected. It survives switching in the
  // form, but must not leak into a request for meals distribution.
  expect(body).not.toHaveProperty('landNumber');
  expect(body).not.toHaveProperty('doYouNeedElectricityService');

  // The back button discards the input for both request types.
  await form.skipSurvey();
  await closeDialog(page);
  // Fills one field in each request type before going back, so that the checks below would notice
  // if just the visible type were cleared.
  await form.fill({ 'Event Name': 'Late meals' });
  await form.selectInPicker('Request Type', 'Fasting-breaking tent');
  await form.fill({ 'Land Number': '8' });
  await page.goBack();
  // Going back with unsaved input asks for confirmation, and 'Yes' discards the input.
  await closeDialog(page, 'Yes');
  await navigate(page, path);
  await form.selectInPicker('Request Type', 'Fasting-breaking tent');
  await expect(form.field('Land Number')).toHaveValue('');
  await form.selectInPicker('Request Type', 'Meals distribution');
  await expect(form.field('Event Name')).toHaveValue('');
});

test('the form for a tent keeps its input when the user opens another page and returns, or selects another type of tent', async ({
  backOffice,
  page,
}) => {
  const path = '/services/forms/6/17/fasting-breaking-tent';
  // The index becomes the value: 'Small tent' gets 0 and 'Large tent' gets 1.
  const dropdownValues = ['Small tent', 'Large tent'].map((label, value) => ({ label, value }));
  const optionSets = { body: [{ fieldName: 'Request Types', dropdownValues }] };
  // With `every`, the mock keeps answering. Without it, a mock is used up by one call, and the
  // options could change when the form is opened a second time.
  await backOffice.mockResponse('LookupsClient.getAllTranslatedOptionSetByEntityName', optionSets, { every: true });
  await backOffice.openApp(page, path, charity);
  const form = new Form(page);
  await form.selectInPicker('Request Type', 'Large tent');
  await form.fill({ 'Land Number': '7' });
  await navigate(page, '/settings');
  await navigate(page, path);
  await expect(page.getByText('Large tent')).toBeVisible();
  await expect(form.field('Land Number')).toHaveValue('7');
  await form.selectInPicker('Request Type', 'Small tent');
  await expect(form.field('Land Number')).toHaveValue('7');
});

test.describe('Mouse and keyboard', () => {
  // Turns off touch emulation for this group, leaving the other tests with their usual device
  // settings.
  test.use({ hasTouch: false });

  test('after selecting a request type, the Tab key moves the focus into the form for this type', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/services/forms/6/17/fasting-breaking-tent', charity);
    await page.getByRole('combobox', { name: 'Request Type' }).press('ArrowDown');
    const mealCount = new Form(page).field('Number Of Daily Meals');
    // Pressing Tab before the form for the selected type exists would move the focus elsewhere, so
    // the test waits for the field first.
    await expect(mealCount).toBeVisible();
    await page.keyboard.press('Tab');
    // Types into whatever has the focus instead of a chosen field, so the value '80' proves where
    // Tab has moved it.
    await page.keyboard.type('80');
    await expect(mealCount).toHaveValue('80');
  });
});

test('a charity corrects returned requests for a tent permit and for a permit to distribute meals', async ({
  backOffice,
  page,
}) => {
  const requestPath = '/auth/dashboard/request-to-issue-a-tent-permit';
  await backOffice.openApp(page, `${requestPath}/TENT-APPROVED/preview`, charity);
  const form = new Form(page);
  await expect(form.field('Land Number')).toBeDisabled();
  await expect(page.getByRole('heading', { name: 'Certification' })).toBeVisible();
  // A preview is read-only: besides the disabled field, there must be no way to submit.
  await expect(form.root.getByRole('button', { name: 'Submit' })).toHaveCount(0);

  await backOffice.openApp(page, `${requestPath}/TENT-RETURNED/update`, charity);
  await expect(page.getByText('Please attach a clearer copy')).toBeVisible();
  await expect(form.field('Applicant Name')).toBeDisabled();
  await expect(form.field('Emirates Id No'), 'The account has another ID number.').toBeEditable();
  await form.fill({ 'Land Number': '118' });
  // The pledge is the last checkbox of the tent form, after the one for electricity.
  await form.root.getByRole('checkbox').last().check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');

  const number = await backOffice.createRequest(API_CLIENT, {
    account: 'charity',
    state: 'returned',
    values: { requestTypes: 266990001 },
  });
  // The user has entered their ID number in the request, because their account has none.
  const accountWithoutIdNumber = {
    role: { value: 266990000 },
    loggedInUser: { firstName: 'سالم', lastName: 'الشامسي', mobileNumber: '0501244668', emailAddress: 's@example.com' },
    organization: { addressInUae: 'Karsa' },
  };
  const account = { body: accountWithoutIdNumber };
  // Has to be in place before the app opens, so that the form is built from an account without an
  // ID number. `every` covers repeated reads of the account.
  await backOffice.mockResponse('AuthClient.getAccountOrContactInfo', account, { every: true });
  await backOffice.openApp(page, `/auth/dashboard/meals-distribution/${number}/update`, charity);
  await expect(form.field('Applicant Name')).toBeDisabled();
  // The digits are entered without separators and sent in groups of 3, 4, 7 and 1, so
  // 784199012345678 becomes 784-1990-1234567-8.
  await form.fill({ 'Donor Name': 'Salem', 'Emirates Id No': '784199012345678' });
  await form.root.getByRole('checkbox').check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');

  // The calls are listed in the order they were made, the tent first and the meals second.
  // Swapping the two corrections above would swap these names.
  const [tent, meals] = (await backOffice.getCalls(`${API_CLIENT}.review`)).map(({ body }) => body);
  // No file is attached in this test, so the expected file IDs have to come from the returned
  // request itself.
  expect(tent).toMatchObject({ requestTypes: 266990000, landNumber: '118', documents: anyFileIds(4) });
  expect(tent).not.toHaveProperty('actionNeeded');
  expect(meals).toMatchObject({
    requestTypes: 266990001,
    donorName: 'Salem',
    idNumber: '784-1990-1234567-8',
    documents: anyFileIds(3),
  });
});
