/*
 * Holds back the response with the banners to see when the home page swaps its skeleton for the
 * cards.
 */
import { expect, test } from './fixtures';

test('the cards of the home page appear when the banners have loaded or failed, or after five seconds', async ({
  backOffice,
  page,
}) => {
  const banners = 'PortalContentClient.getBannerContent';
  const placeholder = page.locator('app-skeleton-loader');
  const card = page.getByRole('button', { name: /Zerim/ });
  for (const response of [{}, { status: 500 }]) {
    const releaseBanners = await backOffice.delayResponse(banners, response);
    await backOffice.openApp(page, '/home', { language: 'en' });
    await expect(placeholder).toBeVisible();
    await expect(card, 'it would still move').toBeHidden();
    await releaseBanners();
    await expect(card).toBeVisible();
    await expect(placeholder).toHaveCount(0);
  }

  // Nothing releases this response, so only the time limit can reveal the card. The placeholder
  // stays, because the banners are still pending.
  await backOffice.delayResponse(banners);
  await backOffice.openApp(page, '/home', { language: 'en' });
  await expect(card).toBeVisible();
  await expect(placeholder).toBeVisible();
});
