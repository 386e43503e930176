/*
 * Takes a licence through application, renewal and correction. Each test opens a form as the
 * institute, changes it through the Form helper and compares the recorded body with the expected
 * one. New and renewed licences go out through createOrModifyOrRenewRequest, while corrections use
 * reviewRequest. The main difference between the bodies is how they refer to the earlier request
 * and its files.
 */
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const API_CLIENT = 'LicensingIslamicInstitutionClient';
const institute = { as: 'institute', language: 'en' } as const;

// Needs more time, because the licence form has fifty fields.
test.slow();

test('an institute can apply for a licence only with valid working hours and staff numbers', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/4/14/new-license-registration', institute);
  const form = new Form(page);
  // The address comes from the account and not from the user. Waiting for it also ensures that the
  // form is loaded before it is filled.
  await expect(form.field('Email Address')).toHaveValue('institute@example.com');

  await form.selectInDropdown('Working Days', 'Sunday', 'Monday');
  await form.selectInDropdown('Working Times', 'Evening');
  // Only the evening is selected, so the morning hours must not be shown.
  await expect(form.root.getByText('Working Start Time(Morning)')).toHaveCount(0);
  await form.setTime('Working Start Time(Evening)', '4:30 PM');
  // The end equals the start on purpose, because an end time must be later and not merely the
  // same.
  await form.setTime('Working End Time(Evening)', '4:30 PM');
  await form.selectInDropdown('Administrator Working Times', 'Morning');
  await form.selectInDropdown('Associate Working Time', 'Morning');
  await form.selectInPicker('Center Activity', 'Quran memorization');
  await form.selectInDropdown('Owner Nationality', 'Other');
  await form.selectInDropdown('Manager/Supervisor Nationality', 'Jordan');
  await form.selectInPicker('Building Type', 'Villa');
  await form.selectInPicker('Building Description', 'Rented');
  await form.selectInDropdown('Website / Social Media', 'None');
  await form.fill({
    'Administrator Female Employee Number(Morning)': '2',
    'Administrator Male Employee Number(Morning)': '3',
    'Associate Female Employee Number(Morning)': '40',
    'Associate Male Employee Number(Morning)': '-1',
    'Founder / Owner': 'Ahmed',
    'Specify Owner Nationality(Others)': 'Elsewhere',
    'Owner Mobile Number': '0501234567',
    'Owner Email': 'owner@example.com',
    'Manger/InInstitutionSupervisor/Center': 'Khaled',
    'Manager/Supervisor Mobile Number': '0507654321',
    'Manager/Supervisor Email': 'manager@example.com',
    'Rent value': '90000',
    Region: 'Karsa',
    'Address/Fax': 'Street 12',
    'Phone Number Of The Institution / Center': '043456789',
    'Bank Name': 'Harbour Bank',
    'Location Number': '345-1234',
    'Account Number': '1012345678901',
    'Annual Budget': '800000',
    'Employees Total Salaries': '300000',
  });
  await form.attachFiles('Valid Passport Copy', 'passport.pdf');
  await form.attachFiles('Resume', 'cv.pdf');
  await form.attachFiles('ID Card Copy', 'card.pdf');
  await form.attachFiles('Letter For The Party', 'letter.pdf');
  await form.submit();
  // Each fault must appear exactly once: the equal times, the staff number -1 and the unticked
  // checkbox. Correcting these three is enough for the next submit to succeed.
  for (const fault of ['End time should be more', 'should not be less than 0', 'Required field'])
    await expect(form.root.locator('.velmo-error', { hasText: fault })).toHaveCount(1);

  await form.setTime('Working End Time(Evening)', '8:00 PM');
  await form.fill({ 'Associate Male Employee Number(Morning)': '35' });
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  // Multiple choices are sent as lists of numbers, even with one entry. The time is matched by its
  // minutes, 30 from 4:30 PM, and the hour is left open. Four files were attached and there is no
  // earlier request, so previousDocuments is empty.
  expect(body).toMatchObject({
    actionNeeded: '1',
    workingDays: [266990001, 266990002],
    workingTime: [266990001],
    administratorWorkingTime: [266990000],
    workingStartTimeEvening: expect.stringMatching(/T\d\d:30:00/),
    ownerNationality: '9859732a-4b98-eb11-a2cc-00155d006f1c',
    otherOwnerNationality: 'Elsewhere',
    buildingDescription: 266990001,
    rentAmount: '90000',
    locationNumber: '345-1234',
    websiteSocialMedia: [266990002],
    documents: Array(4).fill(expect.any(String)),
    previousDocuments: [],
  });
  // These keys must be absent altogether, since even a null value would count as a property. The
  // morning start belongs to a hidden field, and the email is only displayed.
  for (const key of ['workingStartTimeMorning', 'email', 'terms', 'cv']) expect(body).not.toHaveProperty(key);
});

test('an institute searches for its licence by permit number and renews it', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/4/14/renew-license-registration', institute);
  const form = new Form(page);
  const search = async (number: string) => {
    await form.fill({ 'Permit Number': number });
    await form.root.getByRole('button', { name: 'Search' }).click();
  };
  for (const [number, reason] of [
    ['LICENCE-0', 'Invalid permit'],
    ['LICENCE-RENEWED', 'was renewed'],
    ['LICENCE-CANCELLED', 'canceled before'],
  ]) {
    await search(number);
    await expect(dialog(page)).toContainText(reason);
    await dialog(page).getByRole('button', { name: 'Confirm' }).click();
    // A refused number stays in the field, so the user can correct it instead of typing it again.
    await expect(form.field('Permit Number')).toHaveValue(number);
  }

  // An institute can renew a licence before it is approved.
  await search('LICENCE-PROGRESS');
  // After a successful search the number is locked, so the loaded data cannot drift apart from the
  // permit it belongs to.
  await expect(form.field('Permit Number')).toBeDisabled();
  await form.root.getByRole('button', { name: /^Remove.* CV.pdf/ }).click();
  await form.attachFiles('Resume', 'new-cv.pdf');
  await form.fill({ 'Bank Name': 'Harbour Bank' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  // One of the four stored files was removed and replaced. This leaves three ids in
  // previousDocuments and puts the new upload alone in documents.
  expect(body).toMatchObject({
    actionNeeded: '2',
    mainRequestId: expect.any(String),
    bankName: 'Harbour Bank',
    documents: [expect.any(String)],
    previousDocuments: Array(3).fill(expect.any(String)),
  });
  // The number serves only for the search. The request refers to the old licence by mainRequestId.
  expect(body).not.toHaveProperty('permitNumber');
  await form.startNextRequest();
  // The next request starts again with the search field alone. The count comes first because the
  // value check needs a locator that matches a single input.
  await expect(form.root.locator('input')).toHaveCount(1);
  await expect(form.root.locator('input')).toHaveValue('');
});

test('an institute corrects a licence application that was returned for correction', async ({ backOffice, page }) => {
  const dashboardPath = '/auth/dashboard/licensing-islamic-institutions-and-memorization-centers';
  await backOffice.openApp(page, `${dashboardPath}/LICENCE-APPROVED/preview`, institute);
  const form = new Form(page);
  await expect(form.field('Bank Name')).toBeDisabled();
  await expect(form.root.getByText('LICENCE-APPROVED.pdf')).toBeVisible();
  // A preview shows the data and the files but offers no way to send them.
  await expect(form.root.getByRole('button', { name: 'Submit' })).toHaveCount(0);

  await backOffice.openApp(page, `${dashboardPath}/LICENCE-RETURNED/update`, institute);
  await expect(page.getByText('Please attach a clearer copy')).toBeVisible();
  await form.fill({ 'Bank Name': 'Harbour Bank' });
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body, path }] = await backOffice.getCalls(`${API_CLIENT}.reviewRequest`);
  // A correction names its request in the path, so the body needs no mainRequestId.
  expect(path).toContain('LICENCE-RETURNED');
  // The four files were not touched, yet their ids must be sent again under documents. A
  // correction has no previousDocuments.
  expect(body).toMatchObject({
    actionNeeded: '2',
    bankName: 'Harbour Bank',
    documents: Array(4).fill(expect.any(String)),
  });
  for (const key of ['mainRequestId', 'previousDocuments']) expect(body).not.toHaveProperty(key);
});
