import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { Form } from './form';

const dialog = (page: Page) => page.locator('app-dialog-module');
const day = expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/);

test('a person asks for counselling in a matter of his family', async ({ office, page }) => {
  await office.open(page, '/services/forms/1/5/request-for-family-religious-counseling', {
    as: 'individual',
    language: 'en',
  });
  const form = new Form(page);
  await form.turn('Marital Status', 'Widowed');
  await expect(form.field('Marriage Duration')).toHaveCount(0);
  await form.turn('Marital Status', 'Divorced');
  await form.turn('Language', 'English');
  await form.turn('Person Concerned In Counseling', 'A child');
  await form.pick('Counseling Type', 'By telephone', 'By video');
  await form.turn('Counseling Priority', 'Urgent');
  await form.pick('Problem Classification', 'Upbringing', 'Other');
  await form.pick('Problem Causing', 'Travel');
  await form.type({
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
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls('FamilyReligiousCounselingClient.createOrModifyOrRenewRequest');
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
  expect(body).not.toHaveProperty('marriageDuration');
});

test('an organisation asks for publications, in whole numbers', async ({ office, page }) => {
  await office.open(page, '/services/forms/2/4/request-for-department-publications', {
    as: 'official',
    language: 'en',
  });
  const form = new Form(page);
  await form.turn('Publication Type', 'Other');
  await form.type({ 'Other Publication Type': 'Map', 'Publication Name': 'Mosques of Karsa' });
  for (const [quantity, objection] of [
    ['0', 'smaller than 1'],
    ['2.5', 'decimal'],
    ['٣', 'Only English numbers'],
  ]) {
    await form.type({ 'Quantity Needed': quantity });
    await form.submit();
    await expect(form.form.getByText(objection)).toBeVisible();
  }
  await form.type({ 'Quantity Needed': '30' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }, ...others] = await office.calls(
    'RequestForDepartmentPublicationsClient.createOrModifyOrRenewRequest',
  );
  expect(others).toEqual([]);
  expect(body).toEqual({
    requester: 'حمد الفلاسي',
    mobileNumber: expect.any(String),
    email: 'official@example.com',
    dateOfApplication: day,
    publicationType: 266990007,
    otherPublicationType: 'Map',
    quantityNeeded: '30',
    publicationName: 'Mosques of Karsa',
  });
});

/** Where the dashboard opens a request, and what it must show of it. */
const previews = [
  ['family-religious-counseling/FAMILY-PROGRESS', 'Requester Inquiry', 'كيف نتفق على طريقة واحدة في تربية أبنائنا؟'],
  [
    'request-for-quran-or-department-publications-request-for-department-publications/PUBLICATIONS-PROGRESS',
    'Publication Name',
    'دليل المسلم الجديد',
  ],
];
for (const [request, caption, value] of previews)
  test(`${request} is shown as it was sent, and cannot be sent again`, async ({ office, page }) => {
    await office.open(page, `/auth/dashboard/${request}/preview`, { as: 'individual', language: 'en' });
    const form = new Form(page);
    await expect(form.field(caption)).toHaveValue(value);
    await expect(form.form.locator('input:enabled, textarea:enabled, button:enabled')).toHaveCount(0);
  });
