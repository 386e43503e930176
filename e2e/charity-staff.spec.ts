import { expect, test } from './fixtures';
import { dialog, Form, noon, uploads } from './form';

const CLIENT = 'RequestingANewAppointmentOrUpdatingDataClient';
const END = 'RequestToIssueApprovalToCancelEmployeeClient';
const STORED = '/auth/dashboard/requesting-a-new-appointment-or-updating-data-employee';
const charity = { as: 'charity', language: 'en' } as const;

test.slow();

test('a charity appoints an employee to one post', async ({ office, page }) => {
  await office.open(page, '/services/forms/6/19/new-recruitment', charity);
  const form = new Form(page);
  await form.type({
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
  await form.pick('Nationality', 'Jordan');
  await form.turn('Gender', 'Female');
  await form.pick('Marital Status', 'Single');
  for (const date of ['Date of Birth', 'Passport issue date', 'Passport Expiry Date']) await form.setDate(date);
  await form.form.getByRole('radio', { name: 'Residency' }).check();
  await expect(form.field('Residence Number')).toBeVisible();
  await form.form.getByRole('radio', { name: 'Entry visa' }).check();
  await expect(form.field('Residence Number')).toHaveCount(0);
  for (const kind of ['Copy of entry visa', 'Good Conduct', 'CV in Arabic', 'Passport Copy'])
    await form.attach(kind, 'a.pdf');
  await form.attach('Personal Photo', 'photo.png');
  await form.submit();
  await expect(page.getByText('Please fill at least one Staff')).toBeVisible();

  const add = () => form.form.getByRole('button', { name: 'Add New Employee' }).click();
  await form.type({ Job: 'Accountant', 'Job Post': '4', 'Total Salary': '0', 'Job Description': 'Reports' });
  await add();
  await expect(page.getByText('Please fill in the necessary fields')).toBeVisible();
  await form.type({ 'Total Salary': '9000' });
  await add();
  await expect(page.locator('app-rows')).toContainText('Accountant');
  await expect(page.getByText('You can add only 1 Item')).toBeVisible();
  await expect(form.field('Job Post')).toHaveCount(0);

  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(`${CLIENT}.createOrModifyOrRenewRequest`);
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
    documents: uploads(5),
    previousDocuments: [],
  });
  expect(body).toHaveProperty('birthdayDate', noon);
});

test('the data of an employee are changed while his permit is valid', async ({ office, page }) => {
  await office.open(page, '/services/forms/6/19/modify-employee-information', charity);
  const form = new Form(page);
  const refused = {
    'APPOINTMENT-EXPIRED': 'has been expired',
    'APPOINTMENT-CANCELLED': 'is canceled before',
    'APPOINTMENT-PROGRESS': 'was not approved yet',
    'APPOINTMENT-END-PROGRESS': 'termination request already exists for this employee',
  };
  await form.search('Permit Number', refused, 'APPOINTMENT-APPROVED');
  await form.type({ Education: 'Law' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(`${CLIENT}.createOrModifyOrRenewRequest`);
  expect(body).toMatchObject({
    actionNeeded: '4',
    mainRequestId: (body as { id: string }).id,
    education: 'Law',
    identityIssuanceDate: null,
    documents: [],
    previousDocuments: uploads(7),
  });
});

test('a new resident adds his residence in the preview', async ({ office, page }) => {
  await office.open(page, `${STORED}/APPOINTMENT-RESIDENCY/preview`, charity);
  const form = new Form(page);
  await expect(form.field('Full Name')).toBeDisabled();
  await form.type({ 'Residence Number': '201/2026/7' });
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  for (const date of ['Date Of Issuance Of The Residency', 'expiration date of residence']) await form.setDate(date);
  for (const date of ['ID issuance date', 'ID expiration date']) await form.setDate(date);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ path, body }] = await office.calls(`${CLIENT}.reviewRequest`);
  expect(path).toContain('APPOINTMENT-RESIDENCY');
  expect(body).toMatchObject({
    actionNeeded: '2',
    typeOfVisa: '266990001',
    numberOfResidency: '201/2026/7',
    previousDocuments: uploads(7),
  });
  expect(body).toHaveProperty('identityIssuanceDate', noon);
});

test('a returned change goes back as a change, with all the posts that are on file', async ({ office, page }) => {
  const staff = ['Accountant', 'Teacher'].map((jobTitle) => ({ id: jobTitle, jobTitle, isNew: false }));
  const number = await office.request(CLIENT, { account: 'charity', values: { actionNeeded: '4', staff } });
  await office.move(number, 'returned', 'Which school?');
  await office.open(page, `${STORED}/${number}/update`, charity);
  const form = new Form(page);
  await expect(page.getByText('Which school?')).toBeVisible();
  await expect(form.field('Full Name')).toBeDisabled();
  await form.type({ Education: 'Law' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(`${CLIENT}.reviewRequest`);
  expect(body).toMatchObject({
    actionNeeded: '4',
    education: 'Law',
    staff: [{ jobTitle: 'Accountant' }, { jobTitle: 'Teacher' }],
    documents: uploads(7),
    previousDocuments: [],
  });
});

test('a charity ends the services of an employee, and corrects the request as a new one', async ({ office, page }) => {
  await office.open(page, '/services/forms/6/19/terminate-employee-services', charity);
  const form = new Form(page);
  const refused = {
    'APPOINTMENT-EXPIRED': 'has been expired',
    'APPOINTMENT-CANCELLED': 'is canceled before',
    'APPOINTMENT-END-PROGRESS': 'was not approved yet',
  };
  await form.search('Permit Number', refused, 'APPOINTMENT-APPROVED');
  const send = async (reason: string) => {
    await form.type({ 'Reason for cancellation': reason });
    await form.submit();
    await expect(dialog(page)).toContainText('Terminate Employee');
    await dialog(page).getByRole('button', { name: 'Confirm' }).click();
    await expect(dialog(page)).toContainText('Request Number');
  };
  await send('He moved away');
  await office.open(
    page,
    '/auth/dashboard/request-to-issue-approval-to-cancel-employee/APPOINTMENT-END-RETURNED/update',
    charity,
  );
  await send('Another reason');

  const [first, second] = await office.calls(`${END}.createOrModifyOrRenewRequest`);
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
  expect(first.body).not.toHaveProperty('date');
  expect(second.body).toMatchObject({ actionNeeded: 3, reasonForCancellation: 'Another reason' });
});
