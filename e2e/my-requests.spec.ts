import { expect, test } from './fixtures';
import { findRequests } from './form';

test('a visitor looks up his requests with a one-time code', async ({ office, page }) => {
  const mobile = '0507654321';
  for (let count = 0; count < 11; count++) await office.request('CasesClient', { values: { mobileNumber: mobile } });
  await office.open(page, '/my-requests', { language: 'en' });
  await findRequests(page, office, mobile);
  const rows = page.locator('app-request-row');
  await expect(rows).toHaveCount(10);
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(rows).toHaveCount(1);

  await office.fault('AnonymousRequestClient.createOTP', 'empty');
  await findRequests(page, office, mobile, '000000');
  await expect(page.getByText('Wrong Otp number')).toBeVisible();
  await page.locator('ion-modal').getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL(/#\/home$/);
});
