import { devices } from '@playwright/test';
import { expect, test } from './fixtures';

test.use({ userAgent: devices['Pixel 7'].userAgent });

test('the Ramadan companion is entered from the home tab and left with a rating', async ({ office, page }) => {
  const companion = page.getByRole('button', { name: 'Ramadan Karsa' });
  await office.open(page, '/home', { language: 'en' });
  await expect(page.getByRole('button', { name: 'Zerim' })).toBeVisible();
  await expect(companion).toHaveCount(0);

  await office.do('ramadan', { publish: true });
  await page.reload();
  await companion.click();
  await expect(page).toHaveURL(/#\/ramadan\/landing-page$/);
  await page.getByRole('button', { name: 'Press to Change Language' }).click();
  await expect(page.getByRole('link', { name: 'الفعاليات' })).toBeVisible();
  await expect(page.locator('body')).toHaveClass(/ramdanApp/);

  // the app opens where the person was last, for as long as the companion is published
  await page.goto('/');
  await expect(page).toHaveURL(/#\/ramadan\/landing-page$/);
  const leave = page.getByRole('button', { name: 'الخروج إلى التطبيق الرئيسي' });
  await leave.click();
  await page.getByRole('radio', { name: '4' }).click();
  await page.getByRole('button', { name: 'تم' }).click();
  await expect(page).toHaveURL(/#\/home$/);
  await expect(page.locator('body')).not.toHaveClass(/ramdanApp/);
  const ratings = await office.calls('RamadanRatingClient.createOrModifyOrRenewRequest');
  expect(ratings.map(({ body }) => body)).toEqual([{ entityName: '', entityId: '', rating: 4 }]);

  await page.getByRole('button', { name: 'رمضان كارسا' }).click();
  await leave.click();
  await expect(page).toHaveURL(/#\/home$/);

  await page.getByRole('button', { name: 'رمضان كارسا' }).click();
  await expect(leave).toBeVisible();
  await office.do('ramadan', { publish: false });
  await page.goto('/');
  await expect(page).toHaveURL(/#\/home$/);
});

test('the companion leads to the department elsewhere', async ({ office, page, context }) => {
  await office.open(page, '/ramadan', { language: 'en' });
  for (const [name, address] of [
    ['Contact Us', '/website/en/contact-us'],
    ['Twitter Link', '/social-media/twitter'],
    ['Instagram Link', '/social-media/instagram'],
  ]) {
    await page.getByRole('button', { name }).click();
    const opened = await context.waitForEvent('page');
    await expect(opened).toHaveURL(new RegExp(`${address}$`));
    await opened.close();
  }
});
