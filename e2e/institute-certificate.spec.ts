import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const CLIENT = 'CertificateToWhomItMayConcernRequestClient';
const path = '/services/forms/4/14/to-whom-it-may-concern-certificate';
const opened = '/auth/dashboard/request-to-issue-an-exemption-to-whom-it-may-concern-open-an-account';
const institute = { as: 'institute', language: 'en' } as const;

test.slow();

test('an institute asks for a certificate for its vehicles', async ({ office, page }) => {
  // the request names the licence, so nothing can be filled in before it is known
  const tell = await office.hold(`${CLIENT}.getCertificate`);
  await office.open(page, path, institute);
  const form = new Form(page);
  await expect.poll(() => office.calls(`${CLIENT}.getCertificate`)).toHaveLength(1);
  await expect(form.form).toHaveCount(0);
  await tell();
  await expect(form.field('License Number')).toHaveValue('LICENCE-APPROVED');
  await form.pick('Request Type', 'Bank');
  await form.type({ 'Bank Name': 'Harbour Bank' });
  await form.attach('Message From The Head', 'letter.pdf');

  await form.pick('Request Type', 'Vehicles');
  await expect(form.field('Bank Name')).toHaveCount(0);
  await form.attach('Car Owner ship', 'car.pdf');
  await form.submit();
  await expect(page.getByText('Please fill at least one Vehicle')).toBeVisible();
  const add = form.form.getByRole('button', { name: 'Add Vehicle' });
  await form.turn('Vehicle Type', 'Bus');
  await add.click();
  await expect(page.getByText('Please fill fields necessary')).toBeVisible();
  await form.type({ 'Vehicle Number': 'A 12345' });
  await add.dblclick();
  await expect(page.locator('ion-toast').last()).toContainText('has been added');
  await expect(form.form.locator('app-rows')).toContainText('A 12345');
  await expect(form.field('Vehicle Number')).toHaveValue('');
  // a choice that was made for a vehicle too many can be taken back
  await form.turn('Vehicle Type', 'Bus');
  await form.submit();
  await expect(form.field('Vehicle Number')).toBeFocused();
  await form.form.getByRole('button', { name: 'Vehicle Type' }).click();
  await page.getByRole('button', { name: 'Clear', exact: true }).click();
  await expect(form.form.getByRole('button', { name: 'Vehicle Type Select' })).toBeVisible();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(`${CLIENT}.createOrModifyOrRenewRequest`);
  expect(body).toMatchObject({
    requestType: 266990000,
    certificateId: expect.any(String),
    vehicleList: [{ id: 0, vehicleNumber: 'A 12345', vehicleType: 266990000, isNew: false }],
    documents: [expect.any(String)],
  });
});

test('a returned request keeps its purpose and its vehicles', async ({ office, page }) => {
  await office.open(page, `${opened}/CERTIFICATE-RETURNED/update`, institute);
  const form = new Form(page);
  await expect(form.form.getByRole('button', { name: 'Request Type' })).toBeDisabled();
  await form.form.locator('app-rows').getByRole('button').click();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(form.form.locator('app-rows dd')).toHaveCount(0);
  expect(await office.calls(`${CLIENT}.deleteVehicle`)).toHaveLength(0);
  await form.turn('Vehicle Type', 'Car');
  await form.type({ 'Vehicle Number': '7' });
  await form.form.getByRole('button', { name: 'Add Vehicle' }).click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  expect(await office.calls(`${CLIENT}.deleteVehicle`)).toHaveLength(1);
  const [{ body }] = await office.calls(`${CLIENT}.reviewRequest`);
  expect(body).toMatchObject({
    vehicleList: [{ vehicleNumber: '7', isNew: true }],
    documents: [expect.any(String)],
  });
  expect(body).not.toHaveProperty('mainRequestId');
});

test('without a licence there is no certificate', async ({ office, page }) => {
  await office.fault(`${CLIENT}.getCertificate`, { body: { errorMessage: '0' } });
  await office.open(page, path, institute);
  await expect(dialog(page)).toContainText('You need to have a valid license');
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL(/dashboard$/);
});
