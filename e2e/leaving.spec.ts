/*
 * Checks what happens when a person leaves a form by the arrow, the Cancel button, the browser or
 * the back button of a phone. An untouched form closes at once, while a begun one asks first and
 * keeps its data if the person stays. The second test follows the browser history: a step back
 * closes an open picker before it leaves the page, and neither a closed picker nor a sign-in
 * leaves an extra entry behind.
 */
import { expect, test } from './fixtures';
import { closeDialog, dialog, Form, signIn } from './form';
import { installOnPhone } from './phone';

const FATWA = '/services/forms/1/1/request-personal-fatwa';

test('a begun form is left once the person has said so, an untouched one at once', async ({ office, page }) => {
  // Comes before the app opens, so that the app already runs as installed on a phone when it
  // starts.
  await installOnPhone(page, 'success');
  await office.open(page, '/e-services', { as: 'individual', language: 'en' });
  const form = new Form(page);
  // Changing the hash adds a history entry without reloading the app, so `/e-services` remains the
  // page to return to.
  const open = () => page.evaluate((address) => (location.hash = address), FATWA);
  const leaving = {
    arrow: () => page.locator('app-request-form').getByRole('button', { name: 'Back' }).click(),
    cancel: () => form.form.getByRole('button', { name: 'Cancel' }).click(),
    browser: () => page.goBack(),
    // Cordova fires this event on the document when the back button of the phone is pressed.
    // `void` discards the result of `dispatchEvent`.
    phone: () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))),
  };

  // All ways share one page, so each round has to end on `/e-services`, where the next one begins.
  for (const [way, leave] of Object.entries(leaving)) {
    await open();
    await expect(form.field('City')).toBeVisible();
    await leave();
    await expect(page, way).toHaveURL(/e-services$/);

    await open();
    await form.pick('Country', 'Jordan');
    await leave();
    await expect(dialog(page), way).toContainText('will be lost');
    // Cancel means staying, so the chosen country must still be there.
    await closeDialog(page, 'Cancel');
    await expect(form.form.getByRole('button', { name: 'Country Jordan' })).toBeVisible();
    // a look at another tab costs nothing
    await page.getByRole('tab', { name: 'Home' }).click();
    await expect(page).toHaveURL(/home$/);
    await page.goBack();
    // The form is still begun after the visit to the other tab, so it asks again. This time the
    // dialog is confirmed.
    await leave();
    await closeDialog(page);
    await expect(page, way).toHaveURL(/e-services$/);
  }
});

test('on a page that a link has opened, too, a step back first closes what lies above it', async ({ office, page }) => {
  await office.signIn(page, 'individual');
  await page.evaluate(() => localStorage.setItem('lang', 'en'));
  await page.goto(`/#${FATWA}`);
  const form = new Form(page);
  await form.turn('Language', 'English');
  // The second round shows that closing the picker by a step back leaves the history fit for doing
  // the same again.
  for (let times = 0; times < 2; times++) {
    await form.form.getByRole('button', { name: /^Country/ }).click();
    await expect(page.locator('ion-modal').getByRole('heading').first()).toBeFocused();
    await page.goBack();
    await expect(page.locator('ion-modal')).toHaveCount(0);
  }
  await page.goBack();
  await closeDialog(page, 'Cancel');
  await expect(form.form.getByRole('button', { name: 'Language English' })).toBeVisible();

  // where nothing is above it, whoever steps back returns to where he was
  await page.goto(`/portal/`);
  // Coming from `/portal/`, this loads the app anew, with that page directly before it in the
  // history.
  await page.goto(`/#${FATWA}`);
  await form.form.getByRole('button', { name: /^Country/ }).click();
  await page.locator('ion-modal').getByRole('button', { name: 'Cancel' }).first().click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/portal/);

  // so does whoever had to sign in first
  await page.evaluate(() => localStorage.removeItem('velmo_key'));
  await page.goto('/#/dashboard');
  await signIn(page, office, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  // A single step back has to skip the login page, which the person no longer needs.
  await page.goBack();
  await expect(page).toHaveURL(/portal/);
});
