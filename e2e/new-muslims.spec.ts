/*
 * Drives the certificate and introduction forms for converts to Islam in a browser and compares
 * the bodies that reach the back office. A test opens a route with openApp, fills the form by its
 * labels through Form, submits it, and waits for a dialog with the request number. After that wait
 * it reads the recorded body with getCalls, so the order of these steps matters. New requests are
 * looked up under a create method and corrections of returned requests under reviewRequest, and
 * the two bodies differ in which keys they contain.
 */
import type { Page } from '@playwright/test';
import { expect, navigate, test, useForeignTimeZone } from './fixtures';
import { closeDialog, dialog, Form } from './form';

/**
 * The language matters as much as the account, because the tests find fields by their English
 * labels. With "as const" the values keep their literal types instead of widening to string.
 */
const individual = { as: 'individual', language: 'en' } as const;
/** The value that the API receives when the user confirms the initial date of the picker. */
const today = `${new Date().toISOString().slice(0, 10)}T08:00:00.000Z`;

// Called at the top level rather than inside a test. Dates are expected at exactly 08:00 UTC, so a
// value built from local midnight in another time zone would fail the comparisons.
useForeignTimeZone();

test('an institute requests a certificate for a person who has converted to Islam', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/1/8/issuance-of-a-certificate-declaring-islam', {
    as: 'institute',
    language: 'en',
  });
  const form = new Form(page);
  await form.selectInDropdown('Nationality', 'Other');
  // The field must exist but take no input even while Other is selected, so the test goes on with
  // a listed country.
  await expect(form.field('Other Nationality')).toBeDisabled();
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInPicker('Gender', 'Female');
  // Just the year is given, so the expected body matches 1990 and the time 08:00 and leaves month
  // and day open.
  await form.setDate('Date of Birth', '1990');
  await form.selectInPicker('Marital Status', 'Single');
  await form.selectInPicker('Previous Religion', 'None');
  await form.selectInPicker('Language', 'Other');
  await form.selectInPicker('Requestor Type', 'Resident');
  await form.fill({
    'Full Name': 'Sara',
    'Name After Islam': 'Maryam',
    'Email Address': 'sara@example.com',
    'Tel.': '0501234567',
    'Passport No.': 'N7654321',
    'Specify Languages(Others)': 'Urdu',
    'ID Card No.': '784198512345671',
    'Address Inside UAE': 'Al Marsa',
    City: 'Karsa',
    'What is the Reason for Converting into Islam?': 'Peace',
  });
  await form.checkRadio('How did you know about Islam?', 'Other');
  await form.fill({ 'Specify how did you know about Islam (others)': 'A neighbour' });
  await form.checkRadio('Do you want the story', 'No');
  // One field takes two files here. With the photo and the ID card that makes 2 + 1 + 1 = 4, the
  // length of the documents array expected below.
  await form.attachFiles('Passport & Visa Copy', 'passport.pdf', 'visa.pdf');
  await form.attachFiles('Personal Photo', 'photo.png');
  await form.attachFiles('ID Card Copy', 'card.pdf');
  // The locator has no name, and Playwright refuses to act on several matches, so this line needs
  // the form to have exactly one checkbox.
  await form.root.getByRole('checkbox').check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(
    'IssuanceOfCertificateDeclaringIslamClient.createOrModifyOrRenewRequest',
  );
  // An exact comparison: an additional key with a value fails it, and enrollingInReligiousProgram
  // must be sent as null rather than left out. The ID card number is typed as 15 plain digits and
  // arrives grouped 3-4-7-1, so 784198512345671 becomes 784-1985-1234567-1.
  expect(body).toEqual({
    actionNeeded: '1',
    idCardNumber: '784-1985-1234567-1',
    passportNumber: 'N7654321',
    addressInUae: 'Al Marsa',
    previousReligion: 266990003,
    source: 266990005,
    otherSourceOfKnowingIslam: 'A neighbour',
    reasonOfIslamConversion: 'Peace',
    sharingYourIslamConversionInMedia: 266990001,
    enrollingInReligiousProgram: null,
    city: 'Karsa',
    requesterType: 266990000,
    documents: Array(4).fill(expect.any(String)),
    language: 266990002,
    otherLanguage: 'Urdu',
    gender: 266990001,
    dateOfBirth: expect.stringMatching(/^1990-.+T08:00:00/),
    maritalStatus: 266990000,
    nationality: expect.any(String),
    email: 'sara@example.com',
    fullName: 'Sara',
    tel: '0501234567',
  });
});

test('a convert to Islam corrects their name in the profile, and then their returned certificate request', async ({
  backOffice,
  page,
}) => {
  const requestPath = '/auth/dashboard/issuance-of-a-certificate-declaring-islam/ISLAM-RETURNED/update';
  await backOffice.openApp(page, requestPath, individual);
  const form = new Form(page);
  // The name cannot be edited in the request itself, which is why the test takes the way through
  // the profile.
  await expect(form.field('Full Name')).toBeDisabled();
  await expect(form.root.getByRole('checkbox')).toBeChecked();
  // City is typed before the detour to the profile and not typed again, yet the submitted body
  // must still contain it.
  await form.fill({ City: 'Karsa' });

  await navigate(page, '/profile');
  await page.getByRole('link', { name: 'Edit' }).click();
  await form.fill({ 'First Name': 'Hamad' });
  await page.getByRole('button', { name: 'Save' }).click();
  await closeDialog(page);
  // The app moves to the dashboard by itself after saving. Without this wait, that move could come
  // after the next navigation and leave the request page again.
  await expect(page).toHaveURL(/#\/dashboard$/);
  await navigate(page, requestPath);
  // Just the first name was edited, so the new Hamad is joined to the unchanged second part of the
  // name.
  await expect(form.field('Full Name')).toHaveValue('Hamad المنصوري');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls('IssuanceOfCertificateDeclaringIslamClient.reviewRequest');
  // The test attaches nothing, so the three documents come from the returned request.
  expect(body).toMatchObject({
    city: 'Karsa',
    fullName: 'Hamad المنصوري',
    source: 266990000,
    documents: Array(3).fill(expect.any(String)),
  });
  // toMatchObject ignores additional keys, so the absence of a key needs its own assertion. A new
  // request sends actionNeeded, this correction must not.
  expect(body).not.toHaveProperty('actionNeeded');
});

test('parents request an Islam certificate for their child', async ({ backOffice, page }) => {
  const client = 'CertificateToWhomItConcernClient';
  await backOffice.openApp(page, '/services/forms/1/9/to-whom-it-may-concern-for-muslim-children', individual);
  const form = new Form(page);
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInPicker('Gender', 'Female');
  // Without a second argument the initial date of the picker is confirmed, hence the comparison
  // with today below. The same holds for the conversion date.
  await form.setDate('Date of Birth');
  await form.selectInPicker('Marital Status', 'Single');
  await form.setDate('Embracing Islam Date');
  await form.fill({
    'Full Name': 'Sara',
    'Mobile Number': '0501234567',
    'Emirates Id No': '784198512345671',
    'Passport No.': 'N7654321',
    Address: 'Al Marsa',
  });
  await form.attachFiles('Personal Photo', 'photo.png');
  await form.attachFiles('Declaring Certificate', 'parents.pdf');
  await form.attachFiles('Passport Copy of the Child', 'child.pdf');
  // Submitted on purpose with three of the four files. The form must stay open with its message
  // and keep the entries, so that adding the missing file is enough for the second attempt.
  await form.submit();
  await expect(form.root.getByText('fill all the missing fields')).toBeVisible();
  await form.attachFiles("Father's Passport", 'father.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
  // Each file is reported twice: as a bare identifier in documents, and as an object with a guid
  // in a list under the key of its document type. Splitting the body lets the two be compared.
  const { documents, ...submittedValues } = body as Record<string, unknown>;
  // The order counts, because toEqual compares arrays position by position. It is not the order of
  // attaching: the photo is attached first but comes last here.
  const documentTypes = [
    'copyofthemotherorfatherspassportincludesresidency',
    'copyofthemotherandfathersislamdeclarationcertificateoriginal',
    'copyofthechildspassport',
    'personalphotoofthechild',
  ];
  expect(documents).toEqual(
    documentTypes.map((documentType) => (submittedValues[documentType] as { guid: string }[])[0].guid),
  );
  expect(submittedValues).toMatchObject({
    requestType: '2',
    actionNeeded: '1',
    fullName: 'Sara',
    dateOfBirth: today,
    islamConversionDate: today,
    nationality: expect.any(String),
  });
  expect(submittedValues).not.toHaveProperty('previousDocuments');

  await backOffice.openApp(page, '/auth/dashboard/individuals/certificate/NEW-MUSLIM-RETURNED/update', individual);
  await expect(form.root.getByRole('radio', { name: 'True copy' })).toBeChecked();
  await expect(form.field('Full Name')).toBeDisabled();
  await form.fill({ Address: 'Al Waha' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [correction] = await backOffice.getCalls(`${client}.reviewRequest`);
  // The certificate opened as a true copy has type 1 and one document, whereas the request for a
  // child above has type 2 and four.
  expect(correction.body).toMatchObject({ requestType: '1', address: 'Al Waha', documents: [expect.any(String)] });
});

test('a corrected certificate request for a child contains only the documents of the child', async ({
  backOffice,
  page,
}) => {
  const client = 'CertificateToWhomItConcernClient';
  // The type is stored as the number 2 but expected as the string '2' in the correction. No file
  // is attached later, so the four expected documents are those of the stored request.
  const number = await backOffice.createRequest(client, {
    account: 'individual',
    values: { requestType: 2 },
    state: 'returned',
  });
  await backOffice.openApp(page, `/auth/dashboard/individuals/certificate/${number}/update`, individual);
  const form = new Form(page);
  await form.fill({ 'Full Name': 'Omar' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${client}.reviewRequest`);
  expect(body).toMatchObject({ requestType: '2', fullName: 'Omar', documents: Array(4).fill(expect.any(String)) });
});

// Declares one test per pair of route and visible title.
for (const [path, title] of [
  ['true-copy-certificate', 'True Copy Certificate'],
  ['lost-of-replacement-request', 'Lost Of Replacement Request'],
])
  test(`the form "${path}" is prefilled with the name of the user and needs only one document`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, `/services/forms/1/9/${path}`, individual);
    const form = new Form(page);
    await expect(page.getByText(title)).toBeVisible();
    await expect(form.field('Full Name')).toHaveValue('أحمد المنصوري');
    await expect(form.root.locator('input[type=file]')).toHaveCount(1);
  });

test('a certificate request for a court does not contain a bank account', async ({ backOffice, page }) => {
  const client = 'CertificateForAnAuthorityClient';
  await backOffice.openApp(page, '/services/forms/1/9/certificate-for-an-authority', individual);
  const form = new Form(page);
  await form.fill({ 'Emirates Id No': '784198512345671' });
  await form.selectInPicker('Marital Status', 'Married');
  await form.setDate('Embracing Islam Date');
  // Bank is chosen first so that the account fields and the residency file can be filled, and then
  // Court replaces it. Four files are attached in total, but three may arrive, and the exact
  // comparison below also rejects the account number and the bank name.
  await form.selectInPicker('Authority', 'Bank');
  await form.fill({ 'Account Number': '12345', 'Bank Name': 'Al Marsa' });
  await form.attachFiles('Valid Residency', 'residency.pdf');
  await form.selectInPicker('Authority', 'Court');
  await form.attachFiles('Embracing Islam Certificate', 'certificate.pdf');
  await form.attachFiles('Valid Passport Copy', 'passport.pdf');
  await form.attachFiles('Emirates ID Card', 'card.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
  expect(body).toEqual({
    idNumber: '784-1985-1234567-1',
    islamConversionDate: expect.any(String),
    documents: Array(3).fill(expect.any(String)),
    previousDocuments: [],
    dateOfBirth: '1985-04-12T08:00:00.000Z',
    gender: 266990000,
    maritalStatus: 266990001,
    targetAuthority: 266990002,
  });

  await backOffice.openApp(
    page,
    '/auth/dashboard/individuals/certification-authority/AUTHORITY-RETURNED/update',
    individual,
  );
  // The pattern is anchored at the start because the accessible name of a picker button can go on
  // with the selected value after the label.
  await expect(form.root.getByRole('button', { name: /^Marital Status/ })).toBeDisabled();
  await form.fill({ Details: 'For my salary' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [correction] = await backOffice.getCalls(`${client}.reviewRequest`);
  expect(correction.body).toMatchObject({
    accountNumber: '1020304050',
    details: 'For my salary',
    documents: Array(5).fill(expect.any(String)),
    previousDocuments: [],
  });
  // The new request above contains the date of birth, the correction must leave it out.
  expect(correction.body).not.toHaveProperty('dateOfBirth');
});

/**
 * Both tests below look up their calls under this key, in which Renew stands twice, unlike in the
 * keys of the other clients here.
 */
const CREATE_INTRODUCTION = 'IntroduceIslamicCultureClient.createOrModifyOrRenewRenewRequest';
/**
 * Fills in what users and visitors have in common and returns the form without submitting it, so
 * that the caller can add fields or checks first and then call submit.
 */
const submitIntroduction = async (page: Page) => {
  const form = new Form(page);
  await form.selectInPicker('Language', 'Other');
  await form.selectInPicker('Region', 'Other');
  await form.fill({
    'Specify Languages(Others)': 'Urdu',
    'Specify Region(Others)': 'Waha',
    'About The Request': 'A visit',
  });
  return form;
};

test('a user requests an introduction to Islam', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/1/7/request-for-identification-of-the-muslim-faith', individual);
  const form = await submitIntroduction(page);
  await expect(form.root.getByRole('checkbox')).toHaveCount(0);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(CREATE_INTRODUCTION);
  // Date and time are not entered in the test but must be sent, as two strings such as 05/11/2024
  // and 09:30AM, without a space before AM. Name, email and gender are not entered either.
  expect(body).toEqual({
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    time: expect.stringMatching(/^\d\d:\d\d[AP]M$/),
    fullName: 'أحمد المنصوري',
    email: 'individual@example.com',
    gender: 266990000,
    mobileNumber: expect.any(String),
    nationality: expect.any(String),
    language: 266990002,
    otherLanguages: 'Urdu',
    region: 266990001,
    otherRegion: 'Waha',
    aboutTheRequest: 'A visit',
  });
});

test('the browser of a visitor solves a captcha to request an introduction to Islam', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/new-identification-of-the-muslim-faith', { language: 'en' });
  const form = await submitIntroduction(page);
  await form.fill({ Name: 'Sara', 'Mobile Number': '0501234567' });
  await form.selectInDropdown('Nationality', 'Jordan');
  // Aborts a single request for the captcha, so the first submit fails and the second one gets
  // through without the route being removed.
  await page.route('**/API/human-check', (route) => route.abort(), { times: 1 });
  await form.submit();
  await closeDialog(page);
  expect(await backOffice.getCalls(CREATE_INTRODUCTION), 'the captcha has failed to load').toEqual([]);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ path, body }] = await backOffice.getCalls(CREATE_INTRODUCTION);
  expect(body).toMatchObject({ fullName: 'Sara', otherLanguages: 'Urdu', humanCheck: expect.any(String) });
  // Sends the accepted body once more to the same path. The status 403 shows that one humanCheck
  // value does not serve for two requests.
  const again = await page.request.post(path, { data: body });
  expect(again.status()).toBe(403);
});
