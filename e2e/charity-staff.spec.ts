/*
 * Browser tests that drive the staff forms of a charity, from adding an employee to terminating
 * one. A test opens a page through the backOffice fixture, works on it through a Form built on the
 * same page, and submits it. It waits for the dialog with the request number before it reads the
 * calls made to the API, because an earlier read could find none. The requests it starts from are
 * either fixed numbers such as APPOINTMENT-APPROVED or created within the test.
 */
import { expect, test } from './fixtures';
import { anyDate, anyFileIds, dialog, Form } from './form';

const API_CLIENT = 'RequestingANewAppointmentOrUpdatingDataClient';
const TERMINATION_CLIENT = 'RequestToIssueApprovalToCancelEmployeeClient';
const REQUEST_PATH = '/auth/dashboard/requesting-a-new-appointment-or-updating-data-employee';
/**
 * The const assertion keeps both values as literal types. Without it they would widen to string.
 */
const charity = { as: 'charity', language: 'en' } as const;

// Called outside a test, this triples the timeout of every test in the file.
test.slow();

test('a charity can enter only one job for a new employee', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/19/new-recruitment', charity);
  const form = new Form(page);
  await form.fill({
    'Full Name': 'Sara Ali',
    'Place of Birth': 'Amman',
    'Age Of Applicant': '30',
    Education: 'Accounting',
    Residence: 'Al Marsa',
    'Mobile Number': '0501234567',
    Telephone: '+971 4 234 5678',
    Address: 'Street 12',
    'Passport No.': 'N7654321',
  });
  await form.selectInDropdown('Nationality', 'Jordan');
  await form.selectInPicker('Gender', 'Female');
  await form.selectInDropdown('Marital Status', 'Single');
  for (const date of ['Date of Birth', 'Passport issue date', 'Passport Expiry Date']) await form.setDate(date);
  // Residency makes the number field appear, and Entry visa must remove it again rather than only
  // hide it. The form is then submitted with Entry visa, so it needs no residence number.
  await form.root.getByRole('radio', { name: 'Residency' }).check();
  await expect(form.field('Residence Number')).toBeVisible();
  await form.root.getByRole('radio', { name: 'Entry visa' }).check();
  await expect(form.field('Residence Number')).toHaveCount(0);
  // These four documents and the photo add up to the five file ids expected in the body.
  for (const documentType of ['Copy of entry visa', 'Good Conduct', 'CV in Arabic', 'Passport Copy'])
    await form.attachFiles(documentType, 'a.pdf');
  await form.attachFiles('Personal Photo', 'photo.png');
  await form.submit();
  await expect(page.getByText('Please fill at least one Staff')).toBeVisible();

  // A salary of 0 counts as missing. Changing only this value to 9000 is enough for the job to be
  // accepted, which shows that nothing else was wrong.
  await form.fill({ Job: 'Accountant', 'Job Post': '4', 'Total Salary': '0', 'Job Description': 'Reports' });
  await form.clickButton('Add New Employee');
  await expect(page.getByText('Please fill in the necessary fields')).toBeVisible();
  await form.fill({ 'Total Salary': '9000' });
  await form.clickButton('Add New Employee');
  await expect(page.locator('app-rows')).toContainText('Accountant');
  await expect(page.getByText('You can add only 1 Item')).toBeVisible();
  await expect(form.field('Job Post')).toHaveCount(0);

  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // This takes the earliest call. Had the attempt without a job reached the API, its body would
  // come first and fail the check of staff.
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  // Extra properties are allowed, but arrays must have the same length, so exactly one job may be
  // sent. The telephone entered as +971 4 234 5678 must arrive as 042345678, with the country code
  // replaced by 0 and the spaces dropped.
  expect(body).toMatchObject({
    actionNeeded: '1',
    association: 'جمعية الواحة الخيرية',
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    fullName: 'Sara Ali',
    telephone: '042345678',
    gender: 266990001,
    maritalStatus: 266990000,
    nationality: expect.any(String),
    typeOfVisa: 266990000,
    staff: [{ id: 0, isNew: true, jobTitle: 'Accountant', functionalDegree: '4', previousWork: null }],
    documents: anyFileIds(5),
    previousDocuments: [],
  });
  expect(body).toHaveProperty('birthdayDate', anyDate);
});

test('a charity can change the data of an employee only while their permit is valid', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/19/modify-employee-information', charity);
  const form = new Form(page);
  // Each permit number is paired with part of the message that must refuse it. The test continues
  // with the approved number.
  const rejectedNumbers = {
    'APPOINTMENT-EXPIRED': 'has been expired',
    'APPOINTMENT-CANCELLED': 'is canceled before',
    'APPOINTMENT-PROGRESS': 'was not approved yet',
    'APPOINTMENT-END-PROGRESS': 'termination request already exists for this employee',
  };
  await form.searchPermit('Permit Number', rejectedNumbers, 'APPOINTMENT-APPROVED');
  await form.fill({ Education: 'Law' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  // The id is read from the same body, so the test need not know it and only requires that
  // mainRequestId repeats it. Nothing was attached here, so the seven stored files belong in
  // previousDocuments and documents stays empty.
  expect(body).toMatchObject({
    actionNeeded: '4',
    mainRequestId: (body as { id: string }).id,
    education: 'Law',
    identityIssuanceDate: null,
    documents: [],
    previousDocuments: anyFileIds(7),
  });
});

test('after the approval of a new employee, the charity adds their residence permit', async ({ backOffice, page }) => {
  await backOffice.openApp(page, `${REQUEST_PATH}/APPOINTMENT-RESIDENCY/preview`, charity);
  const form = new Form(page);
  await expect(form.field('Full Name')).toBeDisabled();
  await form.fill({ 'Residence Number': '201/2026/7' });
  // The residence number alone is not enough. The form must refuse it until the four dates below
  // are set.
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  for (const date of ['Date Of Issuance Of The Residency', 'expiration date of residence']) await form.setDate(date);
  for (const date of ['ID issuance date', 'ID expiration date']) await form.setDate(date);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ path, body }] = await backOffice.getCalls(`${API_CLIENT}.reviewRequest`);
  expect(path).toContain('APPOINTMENT-RESIDENCY');
  // The comparison is strict about types: typeOfVisa is a string here but a number in the request
  // for a new employee.
  expect(body).toMatchObject({
    actionNeeded: '2',
    typeOfVisa: '266990001',
    numberOfResidency: '201/2026/7',
    previousDocuments: anyFileIds(7),
  });
  expect(body).toHaveProperty('identityIssuanceDate', anyDate);
});

test('a charity that corrects the data of an employee submits all stored jobs of the employee', async ({
  backOffice,
  page,
}) => {
  // Two stored jobs, although the form for a new employee accepts only one. This shows that a
  // correction does not cut the list down.
  const staff = ['Accountant', 'Teacher'].map((jobTitle) => ({ id: jobTitle, jobTitle, isNew: false }));
  const number = await backOffice.createRequest(API_CLIENT, {
    account: 'charity',
    values: { actionNeeded: '4', staff },
  });
  await backOffice.setRequestState(number, 'returned', 'Which school?');
  await backOffice.openApp(page, `${REQUEST_PATH}/${number}/update`, charity);
  const form = new Form(page);
  await expect(page.getByText('Which school?')).toBeVisible();
  await expect(form.field('Full Name')).toBeDisabled();
  await form.fill({ Education: 'Law' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.reviewRequest`);
  // Both jobs must be present in this order, while their other properties are ignored. Unlike in a
  // new change request, the seven files are expected in documents.
  expect(body).toMatchObject({
    actionNeeded: '4',
    education: 'Law',
    staff: [{ jobTitle: 'Accountant' }, { jobTitle: 'Teacher' }],
    documents: anyFileIds(7),
    previousDocuments: [],
  });
});

test('a charity requests the termination of an employee and corrects the request', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/19/terminate-employee-services', charity);
  const form = new Form(page);
  // APPOINTMENT-END-PROGRESS must give a different message here than in the form that changes
  // data.
  const rejectedNumbers = {
    'APPOINTMENT-EXPIRED': 'has been expired',
    'APPOINTMENT-CANCELLED': 'is canceled before',
    'APPOINTMENT-END-PROGRESS': 'was not approved yet',
  };
  await form.searchPermit('Permit Number', rejectedNumbers, 'APPOINTMENT-APPROVED');
  // Two dialogs follow each other: one to confirm and one with the number. Waiting for the text of
  // the first ensures that Confirm is clicked in the right one.
  const submitTermination = async (reason: string) => {
    await form.fill({ 'Reason for cancellation': reason });
    await form.submit();
    await expect(dialog(page)).toContainText('Terminate Employee');
    await dialog(page).getByRole('button', { name: 'Confirm' }).click();
    await expect(dialog(page)).toContainText('Request Number');
  };
  await submitTermination('He moved away');
  await backOffice.openApp(
    page,
    '/auth/dashboard/request-to-issue-approval-to-cancel-employee/APPOINTMENT-END-RETURNED/update',
    charity,
  );
  await submitTermination('Another reason');

  // The correction goes through the same operation as the first request, not through
  // reviewRequest, so both calls are in one list in the order of submission.
  const [first, second] = await backOffice.getCalls(`${TERMINATION_CLIENT}.createOrModifyOrRenewRequest`);
  expect(first.body).toMatchObject({
    actionNeeded: 3,
    mainRequestId: (first.body as { id: string }).id,
    permitNumber: 'APPOINTMENT-APPROVED',
    reasonForCancellation: 'He moved away',
    gender: 266990000,
    maritalStatus: { value: 266990000 },
    expirationDateOfResidence: null,
    documents: [],
    previousDocuments: [],
  });
  // toMatchObject ignores additional properties, so the absence of date needs a check of its own.
  expect(first.body).not.toHaveProperty('date');
  expect(second.body).toMatchObject({ actionNeeded: 3, reasonForCancellation: 'Another reason' });
});
