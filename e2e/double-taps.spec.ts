import type { Locator, Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { Form } from './form';

let tapTime = 0;

/**
 * Taps a control twice. The second tap hits what is then at its position. Both taps have the same time, because the test
 * may be slower than a user.
 */
async function doubleTap(page: Page, control: Locator) {
  tapTime += 1000;
  await page.evaluate((value) => void Object.defineProperty(Event.prototype, 'timeStamp', { value }), tapTime);
  // Waits until the control no longer moves.
  await control.tap({ trial: true });
  const { x, y, width, height } = (await control.boundingBox())!;
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  await tap();
  await page.waitForTimeout(300);
  await tap();
}

test('the second tap of a double tap does not hit the control behind a closed list or below a removed file', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/1/1/request-personal-fatwa', { as: 'individual', language: 'en' });
  const form = new Form(page);
  const modal = page.locator('ion-modal');
  const getFieldButton = (label: string) => form.root.getByRole('button', { name: new RegExp(`^${label}`) });

  await doubleTap(page, getFieldButton('Language'));
  await doubleTap(page, modal.getByText('English'));
  await doubleTap(page, modal.getByRole('button', { name: 'Select' }));
  await expect(modal).toHaveCount(0);
  await expect(getFieldButton('Language')).toContainText('English');

  await doubleTap(page, getFieldButton('Country'));
  await doubleTap(page, modal.getByText('Jordan'));
  // The tab bar is behind this button.
  await doubleTap(page, modal.getByRole('button', { name: 'Confirm' }));
  await expect(modal).toHaveCount(0);
  await expect(getFieldButton('Country')).toContainText('Jordan');

  await form.attachFiles('Other Document', 'first.pdf', 'second.pdf');
  await doubleTap(page, form.root.getByRole('button', { name: /^Remove.*first/ }));
  await expect(form.root.locator('.velmo-file')).toHaveText(/second/);
});
