import { expect, test } from './fixtures';

test('a visitor looks up his requests with a one-time code', async ({ office, page }) => {
  const mobile = '0507654321';
  for (let count = 0; count < 11; count++) await office.request('CasesClient', { values: { mobileNumber: mobile } });
  await office.open(page, '/my-requests', { language: 'en' });
  await page.getByRole('button', { name: /^Service Type/ }).click();
  await page.getByRole('radio', { name: 'Contact Us Request' }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await page.getByRole('textbox', { name: /^Tel No/ }).fill(mobile);

  const modal = page.locator('ion-modal');
  const search = page.getByRole('button', { name: 'Search', exact: true });
  const enter = async (code?: string | null) => {
    await modal.getByRole('textbox').fill(code ?? '');
    await modal.getByRole('button', { name: 'Confirm' }).click();
  };
  await search.click();
  await expect(modal).toBeVisible();
  await enter(await office.code(mobile));
  const rows = page.locator('app-request-row');
  await expect(rows).toHaveCount(10);
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(rows).toHaveCount(1);

  await search.click();
  await enter('000000');
  await expect(page.getByText('Wrong Otp number')).toBeVisible();
  await modal.getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL(/#\/home$/);
});
