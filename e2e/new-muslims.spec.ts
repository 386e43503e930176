import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { Form } from './form';

const dialog = (page: Page) => page.locator('app-dialog-module');

test('an institute asks for the certificate of somebody who has embraced Islam', async ({ office, page }) => {
  await office.open(page, '/services/forms/1/8/issuance-of-a-certificate-declaring-islam', {
    as: 'institute',
    language: 'en',
  });
  const form = new Form(page);
  await form.pick('Nationality', 'Other');
  await expect(form.field('Other Nationality')).toBeDisabled();
  await form.pick('Nationality', 'Jordan');
  await form.turn('Gender', 'Female');
  await form.setDate('Date of Birth');
  await form.turn('Marital Status', 'Single');
  await form.turn('Previous Religion', 'None');
  await form.turn('Language', 'Other');
  await form.turn('Requestor Type', 'Resident');
  await form.type({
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
  await form.mark('How did you know about Islam?', 'Other');
  await form.type({ 'Specify how did you know about Islam (others)': 'A neighbour' });
  await form.mark('Do you want the story', 'No');
  await form.attach('Passport & Visa Copy', 'passport.pdf', 'visa.pdf');
  await form.attach('Personal Photo', 'photo.png');
  await form.attach('ID Card Copy', 'card.pdf');
  await form.form.getByRole('checkbox').check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls('IssuanceOfCertificateDeclaringIslamClient.createOrModifyOrRenewRequest');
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
    dateOfBirth: expect.any(String),
    maritalStatus: 266990000,
    nationality: expect.any(String),
    email: 'sara@example.com',
    fullName: 'Sara',
    tel: '0501234567',
  });
});

test('a person corrects his request for the certificate declaring Islam', async ({ office, page }) => {
  await office.open(page, '/auth/dashboard/issuance-of-a-certificate-declaring-islam/ISLAM-RETURNED/update', {
    as: 'individual',
    language: 'en',
  });
  const form = new Form(page);
  await expect(form.field('Full Name')).toBeDisabled();
  await expect(form.form.getByRole('checkbox')).toBeChecked();
  await form.type({ 'Name After Islam': 'Ahmed', City: 'Karsa' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls('IssuanceOfCertificateDeclaringIslamClient.reviewRequest');
  expect(body).toMatchObject({
    city: 'Karsa',
    fullName: 'أحمد المنصوري',
    source: 266990000,
    documents: Array(3).fill(expect.any(String)),
  });
  expect(body).not.toHaveProperty('actionNeeded');
});
