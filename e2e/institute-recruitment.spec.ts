import { expect, test, turnTo } from './fixtures';
import { dialog, Form } from './form';

const CLIENT = 'IslamicInstitutionsEmployeeRecruitmentsClient';
const CREATE = `${CLIENT}.createOrModifyOrRenewRequest`;
const opened = '/auth/dashboard/employee-recruitment-of-islamic-institutions-and-centers-of-memorization';
const institute = { as: 'institute', language: 'en' } as const;

test.slow();

test('an institute employs a part-time teacher', async ({ office, page }) => {
  await office.open(page, '/services/forms/4/16/new-recruitment', institute);
  const form = new Form(page);
  await form.pick('Nationality', 'Other');
  await form.turn('Gender', 'Female');
  await form.turn('Marital Status', 'Married');
  await form.setDate('Date of Birth');
  await form.form.getByText('Part time').click();
  await form.type({
    'Full Name On Passport': 'Maryam Saleh',
    'Other Nationality': 'Elsewhere',
    'Mobile Number In Country': '0501234567',
    'Place of Birth': 'Karsa',
    'Address Inside UAE': 'Street 12',
    'Job Title': 'Teacher',
    'Total Salary': '٥٠٠٠٫٥',
    'Current Work': 'Librarian',
    Job: 'Tutor',
  });
  await form.form.getByRole('button', { name: '+ Previous Experiences' }).click();
  await form.field('Job').nth(1).fill('Writer');
  await form.attach('Valid Passport Copy', 'passport.pdf');
  await form.attach('Copy Of The Academic Certificate', 'certificate.pdf');
  await form.attach('Personal Photo', 'photo.png');
  await form.attach('Resume', 'cv.pdf');
  await form.form.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(CREATE);
  expect(body).toMatchObject({
    actionNeeded: '1',
    fullName: 'Maryam Saleh',
    nationality: '9859732a-4b98-eb11-a2cc-00155d006f1c',
    employmentType: 266990001,
    netSalary: 5000.5,
    currentWork: 'Librarian',
    previousExperiences: ['Tutor', 'Writer'],
    documents: Array(4).fill(expect.any(String)),
  });
  for (const key of ['companyName', 'otherNationality', 'mainRequestId']) expect(body).not.toHaveProperty(key);
});

test('the details of an employee are found by the permit and changed', async ({ office, page }) => {
  const path = '/services/forms/4/16/modify-employee-information';
  await office.open(page, path, institute);
  const form = new Form(page);
  const search = async (number: string) => {
    await expect(form.form).toHaveCount(1);
    await form.type({ 'Permit Number': number });
    await form.form.getByRole('button', { name: 'Search' }).click();
  };
  const dismiss = () => dialog(page).getByRole('button', { name: 'Confirm' }).click();

  await search('RECRUITMENT-PROGRESS');
  await expect(dialog(page)).toContainText('not approved yet');
  await dismiss();
  await expect(page).toHaveURL(/dashboard$/);

  await office.open(page, path, institute);
  await search('RECRUITMENT-0');
  await expect(dialog(page)).toContainText('Invalid permit');
  await dismiss();
  await search('RECRUITMENT-APPROVED');
  await expect(page).toHaveURL(/modify-details\?permitNumber=RECRUITMENT-APPROVED$/);
  await turnTo(page);
  await expect(form.field('Permit Number')).toHaveValue('RECRUITMENT-APPROVED');
  await form.form.getByRole('button', { name: 'Search' }).click();
  await expect(form.form).toHaveCount(1);
  await expect(form.field('Permit Number')).toBeDisabled();
  await form.type({ 'Job Title': 'Headmaster' });
  await form.submit();
  await expect(form.form.locator('.velmo-error')).toHaveCount(1);
  await expect(form.form.locator('.is-error')).toHaveCount(0);
  await form.form.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(CREATE);
  expect(body).toMatchObject({
    actionNeeded: '4',
    mainRequestId: expect.any(String),
    jobTitle: 'Headmaster',
    documents: [],
    previousDocuments: Array(5).fill(expect.any(String)),
  });
  await form.startAnother();
  await turnTo(page, '/settings');
  await turnTo(page);
  await expect(form.field('Permit Number')).toHaveValue('');

  await office.open(page, path, institute);
  await search('RECRUITMENT-CANCELLED');
  await expect(dialog(page)).toContainText('canceled before');
  await dismiss();
  await expect(page).toHaveURL(/modify-employee-information$/);

  const details = 'employee-recruitment/new-recruitment/modify-recruitment-details';
  await turnTo(page, `/services/forms/4/16/${details}?permitNumber=RECRUITMENT-APPROVED`);
  await expect(form.field('Permit Number')).toBeDisabled();
  await expect(form.field('Job Title')).toBeEnabled();
});

test('a returned recruitment is corrected, and a termination shows its reason', async ({ office, page }) => {
  await office.open(page, `${opened}/RECRUITMENT-RETURNED/update`, institute);
  const form = new Form(page);
  await form.type({ 'Job Title': 'Headmaster' });
  await form.form.getByRole('checkbox').click();
  // a file that still waits for its date or its upload is not left behind
  const clearer = { name: 'clearer.pdf', mimeType: 'application/pdf', buffer: Buffer.from('clearer') };
  await form.form.locator('app-file-date-field input').setInputFiles(clearer);
  await form.submit();
  await expect(page.locator('ion-toast')).toContainText('press upload button');
  expect(await office.calls(`${CLIENT}.reviewRequest`)).toEqual([]);
  await form.form.getByRole('button', { name: 'Remove button clearer.pdf' }).click();
  await form.attach('Valid Passport Copy', 'clearer.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('successfully submitted');
  await expect(dialog(page)).not.toContainText('Request Number');
  const [{ body }] = await office.calls(`${CLIENT}.reviewRequest`);
  expect(body).toMatchObject({ jobTitle: 'Headmaster', documents: Array(6).fill(expect.any(String)) });
  for (const key of ['actionNeeded', 'previousDocuments']) expect(body).not.toHaveProperty(key);

  await office.open(page, `${opened}-terminate-employee-services/RECRUITMENT-END-PROGRESS/preview`, institute);
  await expect(form.field('Reason for cancellation')).toBeDisabled();
  await expect(form.form.getByRole('button', { name: 'Submit' })).toHaveCount(0);
});
