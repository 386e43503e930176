/*
 * Covers the recruitment of employees by an institute: a new request, a change to an approved
 * permit and a correction. The change starts on a search page and continues on a separate details
 * page, so its test also checks the history and the address of each step. The tests fill the forms
 * through the Form helper and read the sent bodies from backOffice. After a page change they wait
 * until a single form is left.
 */
import { expect, navigate, test } from './fixtures';
import { dialog, Form } from './form';

const API_CLIENT = 'IslamicInstitutionsEmployeeRecruitmentsClient';
const CREATE = `${API_CLIENT}.createOrModifyOrRenewRequest`;
const dashboardPath = '/auth/dashboard/employee-recruitment-of-islamic-institutions-and-centers-of-memorization';
const institute = { as: 'institute', language: 'en' } as const;

test.slow();

test('an institute requests the recruitment of a part-time teacher', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/4/16/new-recruitment', institute);
  const form = new Form(page);
  await form.selectInDropdown('Nationality', 'Other');
  await form.selectInPicker('Gender', 'Female');
  await form.selectInPicker('Marital Status', 'Married');
  await form.setDate('Date of Birth');
  await form.root.getByText('Part time').click();
  // The salary is typed with Arabic digits and the Arabic decimal separator. It must arrive as the
  // number 5000.5, under the name netSalary.
  await form.fill({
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
  await form.root.getByRole('button', { name: '+ Previous Experiences' }).click();
  // The button has added a second Job field, and nth counts from zero, so this fills the new one.
  // The body keeps the order: Tutor, then Writer.
  await form.field('Job').nth(1).fill('Writer');
  await form.attachFiles('Valid Passport Copy', 'passport.pdf');
  await form.attachFiles('Copy Of The Academic Certificate', 'certificate.pdf');
  await form.attachFiles('Personal Photo', 'photo.png');
  await form.attachFiles('Resume', 'cv.pdf');
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(CREATE);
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
  // A new request has no earlier one to refer to, and the text of the other nationality is not
  // sent under this key.
  for (const key of ['companyName', 'otherNationality', 'mainRequestId']) expect(body).not.toHaveProperty(key);
});

test('an institute finds an employee by permit number and changes their data', async ({ backOffice, page }) => {
  const path = '/services/forms/4/16/modify-employee-information';
  await backOffice.openApp(page, path, institute);
  const form = new Form(page);
  const search = async (number: string) => {
    // While one page replaces another, both forms can be in the document. Waiting for a single
    // form keeps the search from typing into the page that is leaving.
    await expect(form.root).toHaveCount(1);
    await form.fill({ 'Permit Number': number });
    await form.root.getByRole('button', { name: 'Search' }).click();
  };
  const dismiss = () => dialog(page).getByRole('button', { name: 'Confirm' }).click();

  await search('RECRUITMENT-PROGRESS');
  await expect(dialog(page)).toContainText('not approved yet');
  await dismiss();
  // A permit that is not approved yet sends the user to the dashboard, so the search page must be
  // opened again. An unknown number leaves the search usable.
  await expect(page).toHaveURL(/dashboard$/);

  await backOffice.openApp(page, path, institute);
  await search('RECRUITMENT-0');
  await expect(dialog(page)).toContainText('Invalid permit');
  await dismiss();
  await search('RECRUITMENT-APPROVED');
  await expect(page).toHaveURL(/modify-details\?permitNumber=RECRUITMENT-APPROVED$/);
  // The app ignores the back button while it loads the permit.
  await expect(form.field('Job Title')).toBeVisible();
  // Called without a path, navigate takes the user back, here to a search page whose field is
  // empty again.
  await navigate(page);
  await expect(form.field('Permit Number')).toHaveValue('');
  await search('RECRUITMENT-APPROVED');
  await expect(form.root).toHaveCount(1);
  await expect(form.field('Permit Number')).toBeDisabled();
  await form.fill({ 'Job Title': 'Headmaster' });
  await form.submit();
  // The one message belongs to the unticked checkbox, because ticking it is all that the next
  // submit needs. No other field may be marked as wrong.
  await expect(form.root.locator('.velmo-error')).toHaveCount(1);
  await expect(form.root.locator('.is-error')).toHaveCount(0);
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(CREATE);
  // A change has its own actionNeeded value, '4' instead of the '1' of a new request. The five
  // stored files are kept and none is added.
  expect(body).toMatchObject({
    actionNeeded: '4',
    mainRequestId: expect.any(String),
    jobTitle: 'Headmaster',
    documents: [],
    previousDocuments: Array(5).fill(expect.any(String)),
  });
  await form.startNextRequest();
  await expect(page).toHaveURL(/modify-employee-information$/);
  await expect(form.field('Permit Number')).toHaveValue('');

  await search('RECRUITMENT-APPROVED');
  // Searching for the same permit after a finished request must give an editable form again, with
  // nothing left over from the first round.
  await expect(form.field('Job Title')).toBeEnabled();
  await backOffice.openApp(page, path, institute);
  await search('RECRUITMENT-CANCELLED');
  await expect(dialog(page)).toContainText('canceled before');
  await dismiss();
  await expect(page).toHaveURL(/modify-employee-information$/);

  const details = 'employee-recruitment/new-recruitment/modify-recruitment-details';
  // The details page also works without the search, because it takes the permit number from the
  // address.
  await navigate(page, `/services/forms/4/16/${details}?permitNumber=RECRUITMENT-APPROVED`);
  await expect(form.field('Permit Number')).toBeDisabled();
  await expect(form.field('Job Title')).toBeEnabled();
});

test('an institute corrects a recruitment request that was returned for correction', async ({ backOffice, page }) => {
  await backOffice.openApp(page, `${dashboardPath}/RECRUITMENT-RETURNED/update`, institute);
  const form = new Form(page);
  await expect(form.field('Address Inside UAE')).toHaveValue('فيلا 12 شارع الواحة المرسى');
  await form.fill({ 'Job Title': 'Headmaster' });
  await form.root.getByRole('checkbox').click();
  // The form cannot be submitted while a selected file has not been uploaded.
  const clearer = { name: 'clearer.pdf', mimeType: 'application/pdf', buffer: Buffer.from('clearer') };
  // This selects a file without uploading it, which is the state that must block the submit.
  await form.root.locator('app-file-date-field input').setInputFiles(clearer);
  await form.submit();
  await expect(page.locator('ion-toast')).toContainText('press upload button');
  expect(await backOffice.getCalls(`${API_CLIENT}.reviewRequest`)).toEqual([]);
  await form.root.getByRole('button', { name: 'Remove button clearer.pdf' }).click();
  await form.attachFiles('Valid Passport Copy', 'clearer.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('successfully submitted');
  await expect(dialog(page)).not.toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.reviewRequest`);
  // The field shows the address on one line, but the untouched value must keep its line breaks
  // when sent. A salary of 0 must be sent as well and not be dropped as empty. One file is
  // uploaded here, so the other five ids come from the request itself.
  expect(body).toMatchObject({
    jobTitle: 'Headmaster',
    netSalary: 0,
    address: 'فيلا 12\nشارع الواحة\nالمرسى',
    documents: Array(6).fill(expect.any(String)),
  });
  for (const key of ['actionNeeded', 'previousDocuments']) expect(body).not.toHaveProperty(key);

  // Requests to end an employment have their own dashboard path, formed by adding a suffix to the
  // recruitment path. Their preview is read-only too.
  await backOffice.openApp(
    page,
    `${dashboardPath}-terminate-employee-services/RECRUITMENT-END-PROGRESS/preview`,
    institute,
  );
  await expect(form.field('Reason for cancellation')).toBeDisabled();
  await expect(form.root.getByRole('button', { name: 'Submit' })).toHaveCount(0);
});
