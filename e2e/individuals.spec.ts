/*
 * Drives the request forms in a browser and compares what the app sends with the expected bodies.
 * A typical test opens a route through `backOffice`, signed in with a role or as a visitor, and
 * fills in the fields through `Form`. It then waits for the dialog with the request number before
 * it reads the recorded calls, so that the submission is complete by then. Where a second round
 * matters, `startNextRequest` leads back to an empty form. At the end, a table of stored requests
 * generates one read-only preview test per row.
 */
import { expect, getAccessibilityViolations, test } from './fixtures';
import { dialog, Form } from './form';

/**
 * Checks only the shape of the day, so 99/99/0000 would match too. This keeps the tests
 * independent of the day on which they run.
 */
const day = expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/);

test('an individual requests family counselling', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/1/5/request-for-family-religious-counseling', {
    as: 'individual',
    language: 'en',
  });
  const form = new Form(page);
  // Passes through a first status to see that it doesn't ask for the marriage duration, then
  // settles on another one. The body must carry only the second choice.
  await form.selectInPicker('Marital Status', 'Widowed');
  await expect(form.field('Marriage Duration')).toHaveCount(0);
  await form.selectInPicker('Marital Status', 'Divorced');
  await form.selectInPicker('Language', 'English');
  await form.selectInPicker('Person Concerned In Counseling', 'A child');
  // Choosing two options needs the list with a confirm button. If `selectInDropdown` found a
  // native select, it would pass on only the first option, and the two codes expected for
  // `counselingType` would not arrive.
  await form.selectInDropdown('Counseling Type', 'By telephone', 'By video');
  await form.selectInPicker('Counseling Priority', 'Urgent');
  await form.selectInDropdown('Problem Classification', 'Upbringing', 'Other');
  await form.selectInDropdown('Problem Causing', 'Travel');
  await form.fill({
    Address: 'Karsa',
    Age: '41',
    'Educational Level': 'School',
    'Divorce Duration': 'a year',
    'Number Of Times Of Marriage': '1',
    'Number of Family Members': '4',
    'Family Arrangement': 'Father',
    'Other Classification': 'School',
    'Requester Inquiry': 'How do we agree?',
  });
  await form.submit();
  // Waiting for the confirmation keeps the next line from reading the calls while the submission
  // is still under way.
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls('FamilyReligiousCounselingClient.createOrModifyOrRenewRequest');
  // The name, email and nationality were not entered above; the form takes them from the signed-in
  // user. Lists must match in full, so an additional counselling type would fail here, although
  // additional properties of the body would not.
  expect(body).toMatchObject({
    fullName: 'أحمد المنصوري',
    email: 'individual@example.com',
    nationality: { value: expect.any(String), label: 'United Arab Emirates' },
    dateOfInquiry: day,
    timeOfInquiry: expect.stringMatching(/^\d\d:\d\d[AP]M$/),
    maritalStatus: 266990002,
    counselingType: [266990000, 266990002],
    problemClassification: [266990001, 266990005],
    problemCausing: [266990004],
  });
  // `toMatchObject` ignores properties that it doesn't list, so the absence of this one needs its
  // own check.
  expect(body).not.toHaveProperty('marriageDuration');
});

test('an official organisation that requests publications must enter a whole number as quantity', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/2/4/request-for-department-publications', {
    as: 'official',
    language: 'en',
  });
  const form = new Form(page);
  await form.selectInPicker('Publication Type', 'Other');
  await form.fill({ 'Other Publication Type': 'Map', 'Publication Name': 'Mosques of Karsa' });
  // Each quantity replaces the previous one and must stop the submission with its own message. The
  // dot in 1.000 is refused instead of being read as a thousands separator or as a decimal point.
  for (const [quantity, error] of [
    ['0', 'smaller than 1'],
    ['2.5', 'decimal'],
    ['1.000', 'One thousand is 1000'],
  ]) {
    await form.fill({ 'Quantity Needed': quantity });
    await form.submit();
    await expect(form.root.getByText(error)).toBeVisible();
  }
  // Arabic digits with the Arabic thousands separator are accepted, unlike 1.000 above. They must
  // arrive as the plain string 1000.
  await form.fill({ 'Quantity Needed': '١٬٠٠٠' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Collects any further calls in `others`. If one of the three refused quantities had been sent
  // after all, the list would not be empty.
  const [{ body }, ...others] = await backOffice.getCalls(
    'RequestForDepartmentPublicationsClient.createOrModifyOrRenewRequest',
  );
  expect(others).toEqual([]);
  // Compares the whole body, so a property that the form starts to send must be added here.
  expect(body).toEqual({
    requester: 'حمد الفلاسي',
    mobileNumber: expect.any(String),
    email: 'official@example.com',
    dateOfApplication: day,
    publicationType: 266990007,
    otherPublicationType: 'Map',
    quantityNeeded: '1000',
    publicationName: 'Mosques of Karsa',
  });
});

test('the form for a general request keeps the input of the user while they visit another page', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/1/27/new-general-request', { as: 'individual', language: 'en' });
  const form = new Form(page);
  await expect(form.field('Full Name')).toBeDisabled();
  await form.fill({ 'Request Description': 'A rug for the prayer room' });
  await form.attachFiles('Add Attachment', 'room.pdf');
  // Leaves through a link within the app and comes back through the browser history. `form` can be
  // used again afterwards, because its locators are resolved at every use and match only the form
  // on the visible page.
  await page.getByRole('link', { name: 'Search' }).click();
  await expect(page).toHaveURL(/search$/);
  await page.goBack();
  await expect(form.field('Request Description')).toHaveValue('A rug for the prayer room');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls('GeneralRequestClient.createOrModifyOrRenewRequest');
  // The attachment appears twice in the body: with its file name under the field, and as an ID in
  // `documents`.
  expect(body).toMatchObject({
    fullName: 'أحمد المنصوري',
    nationality: expect.any(String),
    gender: 266990000,
    requestDescription: 'A rug for the prayer room',
    addattachment: [{ name: 'room.pdf' }],
    documents: [expect.any(String)],
    previousDocuments: [],
  });
  // The input that survived the visit to another page must be gone once the request is submitted,
  // or the next request would start with old text.
  await form.startNextRequest();
  await expect(form.field('Request Description')).toHaveValue('');
});

test('a visitor must enter a valid phone number to submit a general request', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/4/27/new-general-request', { language: 'en' });
  const form = new Form(page);
  await form.fill({ 'Full Name': 'Sara', 'Email Address': 'sara@example.com', 'Request Description': 'A visit' });
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInPicker('Gender', 'Female');
  // The first two numbers are one digit short: 9 of 10 in the local format, and 13 of 14 in the
  // international format with 00971. The third has the right length of 10 but contains a letter,
  // so only the check for digits can refuse it.
  for (const [number, error] of [
    ['050123456', 'should be 10 characters'],
    ['0097150123456', 'should be 14 characters'],
    ['05012345a7', 'Only numbers'],
  ]) {
    await form.fill({ 'Mobile Number': number });
    await form.submit();
    await expect(form.root.getByText(error)).toBeVisible();
  }
  await form.fill({ 'Mobile Number': '00971501234567' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
});

test('a request for the prayer direction of a building needs documents only if the building is a mosque', async ({
  backOffice,
  page,
}) => {
  // Both requests of this test use this call, so the recorded list grows: the mosque comes first
  // and the facility second.
  const create = 'QiblaDirectionClient.createOrModifyOrRenewRequest';
  await backOffice.openApp(page, '/services/forms/1/12/request-for-qibla-direction', {
    as: 'individual',
    language: 'en',
  });
  const form = new Form(page);
  await form.selectInPicker('Request Type', 'Mosque');
  await form.selectInPicker('Region', 'Al Marsa');
  await form.fill({ Location: 'Al Marsa', 'Plot Number': '214', Donor: 'Ahmed' });
  // `matchLabel` escapes the parentheses, so these labels are matched literally and not as groups
  // of a regular expression.
  await form.fill({ 'Consultant (For The Mosque Only)': 'Arch', 'contractor (For The Mosque)': 'Build' });
  // Several fields can have this label, and `Form.fill` would fail on more than one match. `all`
  // doesn't wait for elements, so this line must come after the steps that already used the
  // rendered form.
  for (const field of await form.field('Mobile Number').all()) await field.fill('0501234567');
  await expect(form.root.locator('label', { hasText: 'Copy Of' })).toContainText([
    'Permit',
    'And The Contractor',
    'And The Consultant',
  ]);
  // The upload order differs on purpose from the order expected in `documents`: contractor,
  // consultant, permit here, but permit, consultant, contractor there.
  await form.attachFiles('Donor And The Contractor', 'contractor.pdf');
  await form.attachFiles('Donor And The Consultant', 'consultant.pdf');
  // `attachFiles` finds the field by the text that it shows, so the unusual spacing must stay the
  // same as in the app.
  await form.attachFiles('Copy Of Th eBuilding Permit', 'permit.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [mosque] = await backOffice.getCalls(create);
  // Takes the list of document IDs out of the body, so that it can be compared with the files
  // stored under the individual fields.
  const { documents, ...submittedValues } = mosque.body as Record<string, unknown>;
  const documentTypes = [
    'copyofthebuildingpermit',
    'copyofthecontractconcludedbetweenthedonorandtheconsultant',
    'copyofthecontractconcludedbetweenthedonorandthecontractor',
  ];
  // Takes the ID of the first file from each field, in the order of `documentTypes`. `documents`
  // must list the same IDs in that order, without any others.
  expect(documents).toEqual(
    documentTypes.map((documentType) => (submittedValues[documentType] as { guid: string }[])[0].guid),
  );
  expect(submittedValues).toMatchObject({ requestType: 266990000, plotNumber: '214', dateOfInquiry: day });
  expect(submittedValues).not.toHaveProperty('previousDocuments');

  await form.startNextRequest();
  await form.selectInPicker('Request Type', 'Mosque');
  // Uploads a permit while the request is still for a mosque, and then changes the type. The
  // `documents` of the second body must be empty, so the upload may not be carried over to the
  // facility.
  await form.attachFiles('Copy Of Th eBuilding Permit', 'permit.pdf');
  await form.selectInPicker('Request Type', 'Other facility');
  await form.selectInPicker('Facility Type', 'School');
  // This region has no English name.
  await form.selectInPicker('Region', 'السدرة');
  await form.fill({ Location: 'Al Sidra', Address: '12th street', 'Sites Number': '2' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [, facility] = await backOffice.getCalls(create);
  // The address is sent as `title`. `locationNumber` is `null`, as the test enters no value for
  // it, and the exact comparison would also reveal leftovers from the mosque request.
  expect(facility.body).toEqual({
    requestType: 266990001,
    facilityType: 266990000,
    region: expect.any(String),
    location: 'Al Sidra',
    title: '12th street',
    locationNumber: null,
    sitesNumber: '2',
    dateOfInquiry: day,
    documents: [],
  });
});

test('the form for requesting copies of the Quran shows the total quantity of all sizes', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/2/4/request-for-quran', { language: 'en' });
  const form = new Form(page);
  const total = form.root.locator('output');
  await form.fill({ 'Applicant Name': 'Sara', 'Mobile Number': '0501234567', City: 'Amman' });
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInDropdown('State', 'Jordan');
  await form.selectInDropdown('Distributor', 'Mosque', 'Official entity');
  await form.fill({ 'Name Of Mosque': 'Al Noor', 'Official entity name': 'A school' });
  // No size has a quantity yet, so the form must refuse the submission and move the focus to the
  // first size.
  await form.submit();
  await expect(page.locator('ion-toast')).toContainText('at least one Quran');
  await expect(form.field('Large')).toBeFocused();

  // The total follows the input: 12 + 3 = 15. Without the large copies it is 3, because an empty
  // field counts as zero.
  await form.fill({ Large: '12', Small: '3' });
  await expect(total).toHaveText('15');
  await form.fill({ Large: '' });
  await expect(total).toHaveText('3');
  // These are the Arabic digits for 34. The emptied field for large copies shows 0 by now.
  await form.fill({ Small: '٣٤' });
  await expect(form.field('Large')).toHaveValue('0');
  // An invalid quantity is left out of the total and not rounded: 2.5 and an empty field add
  // nothing to the 34 small copies.
  await form.fill({ Large: '2.5', Medium: '' });
  await expect(total).toHaveText('34');
  await expect(form.root.getByText('Only numbers are allowed')).toBeVisible();
  await form.submit();
  // The toast from the first attempt may still be on the page, so this looks at the latest one.
  await expect(page.locator('ion-toast').last()).toContainText('Quantity must be only numbers');
  await expect(form.field('Large')).toBeFocused();
  // Runs while the error message is visible, so that the error state is covered by the
  // accessibility check too.
  expect(await getAccessibilityViolations(page, 'app-new-request-for-quran')).toEqual([]);

  // Leading zeros don't change the value, so the total is 7 + 34 = 41. The field and the request
  // keep the text 007.
  await form.fill({ Large: '007' });
  await expect(total).toHaveText('41');
  // Lets the first submission fail, to see that the form keeps its input. The second one must
  // succeed without another mock, so the test relies on this response being used only once.
  await backOffice.mockResponse('RequestForQuranClient.createOrModifyOrRenewRequest', 'rejected');
  await form.submit();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(form.field('Large')).toHaveValue('007');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Skips the rejected first call and reads the second.
  const [, { body }] = await backOffice.getCalls('RequestForQuranClient.createOrModifyOrRenewRequest');
  // The quantities are sent as text in the order large, medium, small, but the total is a number.
  // The field for medium copies was emptied above and arrives as 0.
  expect(body).toMatchObject({
    requester: 'Sara',
    nationality: expect.any(String),
    country: expect.any(String),
    distributor: [266990000, 266990002],
    quranSizeList: [
      { size: 266990000, numberOfCopies: '007' },
      { size: 266990001, numberOfCopies: '0' },
      { size: 266990002, numberOfCopies: '34' },
    ],
    totalNumber: 41,
    documents: [],
  });
  await form.startNextRequest();
  await expect(total).toHaveText('0');
});

test('a user offers a donation to a mosque in their own name, in the name of another donor or anonymously', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/1/6/register-in-donate-to-masjid', { as: 'donor', language: 'en' });
  const form = new Form(page);
  // The locator is resolved again at every use, so it keeps pointing to the current field while
  // the checkboxes below change the form.
  const donor = form.field('Donor');
  await expect(donor).toHaveValue('فاطمة الهاشمي');
  await expect(donor).toBeDisabled();

  const [forDonor, benefactor, anyMosque] = ['Submitting an application', 'Benefactor', 'Donate to any mosque'].map(
    (name) => form.root.getByRole('checkbox', { name }),
  );
  // Applying for someone else must remove the data of the account: the name is emptied, and the
  // email address is no longer shown.
  await forDonor.check();
  await expect(donor).toHaveValue('');
  await expect(form.root).not.toContainText('donor@example.com');
  // This checkbox exists only while the one for another donor is checked, so the order matters
  // here and when both are unchecked. It replaces the name with a fixed text that the user can't
  // edit.
  await benefactor.check();
  await expect(donor).toHaveValue('philanthropist');
  await expect(form.root.getByText('philanthropist')).toBeVisible();
  await expect(donor).toBeDisabled();
  await benefactor.uncheck();
  await forDonor.uncheck();
  await expect(donor).toHaveValue('فاطمة الهاشمي');
  await expect(benefactor).toHaveCount(0);

  await forDonor.check();
  await expect(donor).toHaveValue('');
  await form.fill({ Donor: 'Sara', 'Mobile Number': '0501234567', 'Email Address': 'donor@example.com' });
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInPicker('Region', 'Al Marsa');
  await form.selectInDropdown('Mosque Name / No.', 'Al Noor Mosque - Al Marsa');
  // Changing the region must discard the mosque chosen in the previous one. The form is then
  // incomplete, and the submission below may not reach the back office.
  await form.selectInPicker('Region', 'Al Waha');
  await form.selectInPicker('Donation Type', 'Other');
  await form.fill({ 'Other Donation': 'Shelves' });
  await form.submit();
  expect(await backOffice.getCalls('DonateToMasjidClient.createOrModifyOrRenewRequest')).toEqual([]);
  // Accepting any mosque makes the choice of a mosque unnecessary, so the same form can now be
  // submitted.
  await anyMosque.check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls('DonateToMasjidClient.createOrModifyOrRenewRequest');
  expect(body).toMatchObject({
    applyRequest: true,
    benefactor: false,
    checkIsDonor: true,
    donor: 'Sara',
    email: 'donor@example.com',
    nationality: expect.any(String),
    region: expect.any(String),
    otherDonation: 'Shelves',
    documents: [],
  });
  // The mosque from the first region must not slip into the request, and `toMatchObject` alone
  // would not notice it.
  expect(body).not.toHaveProperty('mosqueName');
  await form.startNextRequest();
  await expect(donor).toHaveValue('فاطمة الهاشمي');
});

test('a guardian registers a student for an initiative, unless the student is already registered', async ({
  backOffice,
  page,
}) => {
  const create = 'RegistrationForTheDepartmentsInitiativesClient.createOrModifyOrRenewRequest';
  const path = '/services/forms/1/26/registration-for-the-department-s-initiatives';
  await backOffice.openApp(page, path, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await expect(form.root.getByRole('button', { name: 'Date of birth of the guardian' })).toBeDisabled();
  // Opening the form may load these options only once, even though it has several pickers.
  expect(await backOffice.getCalls('LookupsClient.getAllTranslatedOptionSetByEntityName')).toHaveLength(1);
  await form.selectPlace('Deira');
  await form.selectInDropdown('List of Initiatives', 'Ambassadors of values');
  // Opens the picker by hand, because `selectInPicker` would choose and confirm an option at once,
  // and the test first needs to see which ones are offered.
  await form.root.getByRole('button', { name: 'The applicant wishes to register' }).click();
  await expect(page.getByText('A student', { exact: true })).toBeVisible();
  // Must come after the check for the visible option. Before the picker opens, this text is
  // missing anyway, and the check would pass without proving anything.
  await expect(page.getByText('Himself', { exact: true })).toHaveCount(0);
  await page.keyboard.press('Escape');
  // Waits until the picker is gone, because it could still cover the form or be mistaken for the
  // next one.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await form.selectInPicker('The applicant wishes to register', 'A student');
  await expect(form.field('School')).toHaveCount(0);
  // The first initiative doesn't ask for a school. The test changes to one that does before it
  // fills in that field.
  await form.selectInDropdown('List of Initiatives', 'The young memorizer');
  await form.fill({
    'Mobile Number': '0501234567',
    'Type of relationship': 'Father',
    'Full Name': 'Omar',
    School: 'Al Waha School',
    'Emirates Id No': '784198512345671',
  });
  await form.selectInPicker('Gender', 'Male');
  await form.selectInDropdown('Nationality', 'Jordan');
  // Without any date parts, `setDate` just confirms the date at which the picker opens. That is
  // why the body below is only checked for a year at the beginning.
  await form.setDate('Date of Birth');
  await form.selectInPicker('Does the participant suffer from any form of disability?', 'Yes');
  await form.fill({ 'Indicate the type of disability': 'Hearing' });
  await form.selectInPicker('Does the participant suffer from any diseases?', 'No');
  await form.attachFiles('Identity photo for Student', 'omar.png');
  await form.root.getByRole('checkbox').check();

  // The back office refuses this student as already registered. The form stays filled in, so a
  // different ID number is enough for the second attempt.
  await form.submit();
  await expect(dialog(page)).toContainText('already registered');
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await form.fill({ 'Emirates Id No': '784201212345671' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // The refused attempt was recorded as well, so the accepted request is the second call.
  const [, { body }] = await backOffice.getCalls(create);
  expect(body).toMatchObject({
    fullName: 'أحمد المنصوري',
    emailAddress: 'individual@example.com',
    location: { lat: expect.any(Number), address: 'Deira, Dubai' },
    initiatives: expect.any(String),
    theApplicantWishesToRegister: '1',
    studentNationality: expect.any(String),
    studentDateOfBirth: expect.stringMatching(/^\d{4}-/),
    schoolName: 'Al Waha School',
    documents: [expect.any(String)],
    previousDocuments: [],
  });
  // Uses `answerSurvey` and not `startNextRequest`, which would close the dialog that the next
  // line needs to read.
  await form.answerSurvey();
  await expect(dialog(page)).toContainText('add more Children');

  // The preview must still show the request when its initiative is no longer available for new requests.
  await backOffice.mockResponse('RegistrationForTheDepartmentsInitiativesClient.getLookups', { body: [] });
  const previewPath = '/auth/dashboard/registration-for-the-department-s-initiatives/INITIATIVE-APPROVED/preview';
  await backOffice.openApp(page, previewPath, { as: 'individual', language: 'en' });
  await expect(form.field('School')).toHaveValue('مدرسة الواحة');
});

/** Submitted requests, with the label and value of a field that the preview must show. */
const previews = [
  ['family-religious-counseling/FAMILY-PROGRESS', 'Requester Inquiry', 'كيف نتفق على طريقة واحدة في تربية أبنائنا؟'],
  [
    'request-for-quran-or-department-publications-request-for-department-publications/PUBLICATIONS-PROGRESS',
    'Publication Name',
    'دليل المسلم الجديد',
  ],
  ['general-request/GENERAL-PROGRESS', 'Request Description', 'نرجو تنظيم زيارة لطلاب المدرسة إلى مسجد النور.'],
  ['request-for-quran-or-department-publications/QURAN-PROGRESS', 'Medium', '20'],
  ['donate-to-masjid/DONATION-PROGRESS', 'Donor', 'أحمد المنصوري'],
  ['registration-for-the-department-s-initiatives/INITIATIVE-APPROVED', 'School', 'مدرسة الواحة'],
  ['qibla-direction/QIBLA-PROGRESS', 'Donor', 'أحمد المنصوري'],
  [
    'registration-in-courses-and-competitions-centers-register-in-competition-tolvane-centers/TOLVANE-COMPETITION-PROGRESS',
    'Region',
    'المرسى، شارع 12',
  ],
  [
    'registration-in-courses-and-competitions-centers-register-in-competitions-pelvar-quenby/PELVAR-COMPETITION-PROGRESS',
    'Workshop Number',
    'الحلقة 12',
  ],
  [
    'registration-in-courses-and-competitions-centers-register-in-quaran-memorization-tolvane-centers/MEMORIZATION-PROGRESS',
    'Student Email',
    'individual@example.com',
  ],
  [
    'registration-in-courses-and-competitions-centers-register-in-seminar-pelvar-culture-quenby/PELVAR-SEMINAR-PROGRESS',
    'Profession',
    'مشرف',
  ],
  [
    'registration-in-courses-and-competitions-centers-register-in-seminars-orvandel-center/ORVANDEL-SEMINAR-PROGRESS',
    'Profession',
    'مشرف',
  ],
  ['individuals/certificate/NEW-MUSLIM-PROGRESS', 'Passport No.', 'N1234567'],
  ['individuals/certification-authority/AUTHORITY-PROGRESS', 'Bank Name', 'بنك المرسى'],
  ['identification-of-the-muslim-faith/CULTURE-PROGRESS', 'Place', 'المرسى، شارع 12'],
  ['issuance-of-a-certificate-declaring-islam/ISLAM-PROGRESS', 'Passport No.', 'N1234567'],
];
// Registers a separate test for each row, so one broken preview doesn't hide the others. The path
// in the title keeps the titles unique, which Playwright requires within a file.
for (const [request, caption, value] of previews)
  test(`the preview of a submitted request is read-only and shows the stored values (${request})`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, `/auth/dashboard/${request}/preview`, { as: 'individual', language: 'en' });
    const form = new Form(page);
    // Must come before the two checks for absence, which would also pass on a page that is still
    // empty. `field` also accepts labels that end in "disabled", so it can find fields that are
    // locked.
    await expect(form.field(caption)).toHaveValue(value);
    // Looks for anything the user could still change. Hidden elements are left out, because they
    // can't be operated.
    await expect(form.root.locator(':is(input, textarea, .velmo-box):enabled:visible')).toHaveCount(0);
    await expect(form.root.getByRole('button', { name: 'Submit' })).toHaveCount(0);
  });
