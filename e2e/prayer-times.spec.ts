import { expect, test } from './fixtures';

test('the countdown runs to the next prayer, and a new day begins at midnight', async ({ office, page }) => {
  const at = (time: string) => new Date(`2025-03-${time}`);
  const left = page.getByRole('timer');
  const next = page.locator('app-day .next').first();
  await office.do('clock', { time: '2025-03-07T15:50' });
  await page.clock.install({ time: at('07T15:50') });
  await office.open(page, '/prayer-time', { language: 'en' });
  await expect(left).toBeVisible();
  await page.clock.pauseAt(at('07T15:51:45'));
  await page.clock.runFor(5_000);
  await expect(next).toContainText(/Al Asr Pray\s*3:52.PM/);
  await expect(left).toHaveText(/^00:00:1[01]$/);
  await page.clock.runFor(11_000);
  await expect(left).toHaveCount(0);

  await page.clock.resume();
  await page.clock.fastForward('08:30:00');
  await office.do('clock', { time: '2025-03-08T00:21' });
  await page.getByText('Filter').click();
  await page.getByText('Reset').click();
  await expect(next).toContainText(/Al Fajr Pray\s*5:18.AM/);
  await expect(left).toHaveText(/^04:5\d:\d\d$/);

  await page.getByRole('tab', { name: 'Home' }).click();
  await page.goBack();
  const conversions = async () =>
    (await office.calls('PrayerTimeClient.converterGregorianDatesToHijriFromLink')).map(({ path }) => path.slice(-14));
  await expect.poll(conversions).toEqual(['2025%2F03%2F07', '2025%2F03%2F08']);
  await expect.poll(() => page.evaluate(() => localStorage.getItem('hjriDate'))).toBe('1446/9/8');
});
