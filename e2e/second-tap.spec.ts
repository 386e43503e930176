/*
 * Taps a second time at the same spot shortly after a first tap has changed what lies there, and
 * checks that the newcomer ignores it. One journey covers a menu level, the closing of a list
 * above a form, and a dialog that appears after a submit.
 */
import type { Locator, Page } from '@playwright/test';
import { atRest, expect, test, turnTo } from './fixtures';
import { dialog, Form } from './form';

const FATWA = '/services/forms/1/1/request-personal-fatwa';
const CREATE = 'PersonalFatwaClient.createOrModifyOrRenewRequest';

/** Taps once more, where the finger is, and waits for what may come of it. */
async function tapAgain(page: Page) {
  const hurry = (name: string) => page.evaluate((name) => void (window.name = name), name);
  await hurry('haste');
  // Presses at the current mouse position; `click` would look for an element and move there first.
  await page.mouse.down();
  await page.mouse.up();
  await page.waitForTimeout(500);
  await hurry('');
}

async function tapTwice(thing: Locator) {
  const page = thing.page();
  await atRest(page);
  await thing.click();
  // Gives the first tap time to bring something new under the finger.
  await page.waitForTimeout(200);
  await tapAgain(page);
}

test('a second tap does nothing to what the first one has brought under the finger', async ({ office, page }) => {
  await office.open(page, '/settings', { as: 'individual', language: 'en' });
  await page.getByRole('button', { name: 'menu' }).click();
  await tapTwice(page.getByRole('button', { name: 'Informative Services' }));
  await expect(page.getByRole('button', { name: 'Prayer Timings' })).toBeVisible();
  await page.keyboard.press('Escape');

  await turnTo(page, FATWA);
  const form = new Form(page);
  await form.turn('Language', 'English');
  await form.pick('Country', 'Jordan');
  await form.type({ City: 'Karsa', Question: 'May I?' });

  // the cross of a list lies over the back arrow
  await form.form.getByRole('button', { name: /^Country/ }).click();
  await tapTwice(page.locator('ion-modal').getByRole('button', { name: 'Cancel' }).first());
  await expect(form.field('City')).toHaveValue('Karsa');

  // the number of the request comes while somebody taps again
  const answer = await office.hold(CREATE);
  await form.submit();
  await tapAgain(page);
  await answer();
  await expect(page.locator('ion-modal')).toBeFocused();
  await tapAgain(page);
  await expect(dialog(page)).toContainText('Request Number');
});
