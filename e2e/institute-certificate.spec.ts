/*
 * Follows the certificate request of an institute from a new form to correction and preview. The
 * form depends on the reply of getCertificate, so the tests delay, replace or fail that call
 * before they open a page. They then fill the form through the Form helper and compare the body
 * recorded by backOffice with the expected one. A mocked reply counts for one call, and later
 * calls get the normal licence.
 */
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const API_CLIENT = 'CertificateToWhomItMayConcernRequestClient';
const path = '/services/forms/4/14/to-whom-it-may-concern-certificate';
const dashboardPath = '/auth/dashboard/request-to-issue-an-exemption-to-whom-it-may-concern-open-an-account';
const institute = { as: 'institute', language: 'en' } as const;

// Triples the Playwright timeout for the tests in this file.
test.slow();

test('an institute requests a certificate for its vehicles', async ({ backOffice, page }) => {
  // The form appears after the licence has loaded, because the request contains the licence number.
  const releaseResponse = await backOffice.delayResponse(`${API_CLIENT}.getCertificate`);
  await backOffice.openApp(page, path, institute);
  const form = new Form(page);
  // Waits until the licence request is really pending. Otherwise the next check would also pass on
  // a page that has not started to load.
  await expect.poll(() => backOffice.getCalls(`${API_CLIENT}.getCertificate`)).toHaveLength(1);
  await expect(form.root).toHaveCount(0);
  await releaseResponse();
  await expect(form.field('License Number')).toHaveValue('LICENCE-APPROVED');
  await form.selectInDropdown('Request Type', 'Bank');
  await form.fill({ 'Bank Name': 'Harbour Bank' });
  await form.attachFiles('Message From The Head', 'letter.pdf');

  // Switching the type removes the bank fields. The letter attached for the bank must not be sent
  // either: two files are uploaded, but the body below has one document.
  await form.selectInDropdown('Request Type', 'Vehicles');
  await expect(form.field('Bank Name')).toHaveCount(0);
  await form.attachFiles('Car Owner ship', 'car.pdf');
  await form.submit();
  await expect(page.getByText('Please fill at least one Vehicle')).toBeVisible();
  await form.selectInPicker('Vehicle Type', 'Bus');
  // A vehicle needs both a type and a number, so this first attempt with only a type is refused.
  await form.clickButton('Add Vehicle');
  await expect(page.getByText('Please fill fields necessary')).toBeVisible();
  await form.fill({ 'Vehicle Number': 'A 12345' });
  await form.clickButton('Add Vehicle');
  await expect(page.locator('ion-toast').last()).toContainText('has been added');
  await expect(form.root.locator('app-rows')).toContainText('A 12345');
  await expect(form.field('Vehicle Number')).toHaveValue('');
  // The user has selected a vehicle type by mistake, and must clear it before the submit.
  await form.selectInPicker('Vehicle Type', 'Bus');
  await form.submit();
  // A half-filled vehicle blocks the submit although the list already holds a complete one, and
  // the focus moves to the part that is empty.
  await expect(form.field('Vehicle Number')).toBeFocused();
  await form.root.getByRole('button', { name: 'Vehicle Type' }).click();
  await page.getByRole('button', { name: 'Clear', exact: true }).click();
  await expect(form.root.getByRole('button', { name: 'Vehicle Type Select' })).toBeVisible();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  // toMatchObject ignores extra keys, but arrays must have the same length, so exactly one vehicle
  // and one document are accepted.
  expect(body).toMatchObject({
    requestType: 266990000,
    certificateId: expect.any(String),
    vehicleList: [{ id: 0, vehicleNumber: 'A 12345', vehicleType: 266990000, isNew: false }],
    documents: [expect.any(String)],
  });
});

test('an institute replaces the vehicle in a certificate request that was returned for correction', async ({
  backOffice,
  page,
}) => {
  const requestNumber = await backOffice.createRequest(API_CLIENT, {
    account: 'institute',
    state: 'returned',
    values: { certificateId: { value: 'previous-licence', label: 'P-1' } },
  });
  // The stored request refers to P-1, while the institute now holds P-2. The corrected request
  // must take over the number and the id of the current licence.
  const renewedLicence = { id: 'renewed-licence', permitNumber: 'P-2', errorMessage: '1' };
  await backOffice.mockResponse(`${API_CLIENT}.getCertificate`, { body: renewedLicence });
  await backOffice.openApp(page, `${dashboardPath}/${requestNumber}/update`, institute);
  const form = new Form(page);
  await expect(form.root.getByRole('button', { name: 'Request Type' })).toBeDisabled();
  await form.root.locator('app-rows').getByRole('button').click();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(form.root.locator('app-rows dd')).toHaveCount(0);
  // Confirming removes the vehicle from the form only. The back office is told after the submit,
  // where one deleteVehicle call is expected, so leaving the form unsent deletes nothing.
  expect(await backOffice.getCalls(`${API_CLIENT}.deleteVehicle`)).toHaveLength(0);
  await form.selectInPicker('Vehicle Type', 'Car');
  await form.fill({ 'Vehicle Number': '7' });
  await form.clickButton('Add Vehicle');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  expect(await backOffice.getCalls(`${API_CLIENT}.deleteVehicle`)).toHaveLength(1);
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.reviewRequest`);
  // A vehicle added during a correction has isNew true, unlike in a new request. No file is
  // uploaded in this test, so the single document is the one the request already had.
  expect(body).toMatchObject({
    licenseNumber: 'P-2',
    certificateId: 'renewed-licence',
    vehicleList: [{ vehicleNumber: '7', isNew: true }],
    documents: [expect.any(String)],
  });
  expect(body).not.toHaveProperty('mainRequestId');
});

test('a submitted certificate request contains the licence of the institute, and opens without this licence', async ({
  backOffice,
  page,
}) => {
  const form = new Form(page);
  await backOffice.openApp(page, `${dashboardPath}/CERTIFICATE-NEW/preview`, institute);
  await expect(form.field('License Number')).toHaveValue('LICENCE-APPROVED');
  // Here errorMessage '0' means that no licence is found. A preview then shows an empty number
  // without a dialog, whereas a new request is refused.
  await backOffice.mockResponse(`${API_CLIENT}.getCertificate`, { body: { errorMessage: '0' } });
  await backOffice.openApp(page, `${dashboardPath}/CERTIFICATE-NEW/preview`, institute);
  await expect(form.field('License Number')).toHaveValue('');
  await expect(dialog(page)).toHaveCount(0);
  await backOffice.mockResponse(`${API_CLIENT}.getCertificate`, 'serverError');
  await backOffice.openApp(page, `${dashboardPath}/CERTIFICATE-RETURNED/preview`, institute);
  await expect(form.field('License Number')).toHaveValue('');
});

for (const response of ['serverError', 'noContent'] as const) {
  test(`an institute cannot correct a certificate request without its licence (${response})`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.mockResponse(`${API_CLIENT}.getCertificate`, response);
    await backOffice.openApp(page, `${dashboardPath}/CERTIFICATE-RETURNED/update`, institute);
    // Both an error and an empty reply must offer a retry. The mock is used up by the first load,
    // so the second attempt gets the licence.
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect(new Form(page).field('License Number')).toHaveValue('LICENCE-APPROVED');
  });
}

test('an institute without a valid licence cannot request a certificate', async ({ backOffice, page }) => {
  await backOffice.mockResponse(`${API_CLIENT}.getCertificate`, { body: { errorMessage: '0' } });
  await backOffice.openApp(page, path, institute);
  await expect(dialog(page)).toContainText('You need to have a valid license');
  // Confirming the refusal leads away from the form to the dashboard, so the institute cannot
  // continue without a licence.
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL(/dashboard$/);
});
