import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form, signIn } from './form';
import { mockCapacitor } from './capacitor-mock';

const FATWA = '/services/forms/1/1/request-personal-fatwa';

async function fillForm(form: Form) {
  await form.selectInPicker('Language', 'English');
  await form.selectInDropdown('Country', 'Jordan');
  await form.fill({ City: 'Karsa', Question: 'Where was I?' });
}

test('the app asks for confirmation before the user leaves a form with unsaved changes', async ({
  backOffice,
  page,
}) => {
  await mockCapacitor(page, 'success');
  await backOffice.openApp(page, '/e-services', { as: 'individual', language: 'en' });
  const form = new Form(page);
  const openForm = () => page.evaluate((address) => (location.hash = address), FATWA);
  const waysToLeave = {
    arrow: () => page.locator('app-request-form').getByRole('button', { name: 'Back' }).click(),
    cancel: () => form.root.getByRole('button', { name: 'Cancel' }).click(),
    browser: () => page.goBack(),
    phone: () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))),
  };

  for (const [way, leavePage] of Object.entries(waysToLeave)) {
    await openForm();
    await expect(form.field('City')).toBeVisible();
    await leavePage();
    await expect(page, way).toHaveURL(/e-services$/);

    await openForm();
    await form.selectInDropdown('Country', 'Jordan');
    await leavePage();
    await expect(dialog(page), way).toContainText('will be lost');
    await closeDialog(page, 'No');
    await expect(form.root.getByRole('button', { name: 'Country Jordan' })).toBeVisible();
    // Opening another tab in the tab bar of the app does not discard the form.
    await page.getByRole('tab', { name: 'Home' }).click();
    await expect(page).toHaveURL(/home$/);
    await page.goBack();
    await leavePage();
    await closeDialog(page, 'Yes');
    await expect(page, way).toHaveURL(/e-services$/);
  }
});

test('navigating back closes an open dropdown before it leaves the form', async ({ backOffice, page }) => {
  await backOffice.storeSession(page, 'individual');
  await page.evaluate(() => localStorage.setItem('lang', 'en'));
  await page.goto(`/#${FATWA}`);
  const form = new Form(page);
  await form.selectInPicker('Language', 'English');
  for (let times = 0; times < 2; times++) {
    await form.root.getByRole('button', { name: /^Country/ }).click();
    await expect(page.locator('ion-modal').getByRole('heading').first()).toBeFocused();
    await page.goBack();
    await expect(page.locator('ion-modal')).toHaveCount(0);
  }
  await page.goBack();
  await closeDialog(page, 'No');
  await expect(form.root.getByRole('button', { name: 'Language English' })).toBeVisible();

  // If no dropdown is open, navigating back leaves the app.
  await page.goto(`/portal/`);
  await page.goto(`/#${FATWA}`);
  await form.root.getByRole('button', { name: /^Country/ }).click();
  await page.locator('ion-modal').getByRole('button', { name: 'Cancel' }).first().click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/portal/);

  // Navigating back also leaves the app if the user had to sign in.
  await page.evaluate(() => localStorage.removeItem('velmo_key'));
  await page.goto('/#/dashboard');
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await page.goBack();
  await expect(page).toHaveURL(/portal/);
});

test('the app asks for confirmation before a reload, an external website or a sign-out discards an unsaved form', async ({
  backOffice,
  page,
}) => {
  await page.addInitScript(() => (window.open = () => null));
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const browserDialogs: string[] = [];
  page.on('dialog', (question) => {
    browserDialogs.push(question.type());
    return question.dismiss();
  });
  const clickMenuItem = async (name: string) => {
    await page.getByRole('button', { name: 'menu' }).last().click();
    await page.getByRole('button', { name }).click();
  };
  const form = new Form(page);
  await expect(form.field('City')).toBeVisible();
  await page.reload();
  expect(browserDialogs).toEqual([]);

  await form.fill({ City: 'Karsa' });
  await page.evaluate(() => location.reload());
  await expect.poll(() => browserDialogs).toHaveLength(1);
  await clickMenuItem('Live Chat');
  await closeDialog(page, 'No');
  await page.keyboard.press('Escape');
  await clickMenuItem('Logout');
  await closeDialog(page, 'No');
  await expect(form.field('City')).toHaveValue('Karsa');
  // A phone call does not discard the form.
  await navigate(page, '/contact-us');
  await page.locator('a[href^="tel:"]').first().click();
  await navigate(page);
  await expect(form.field('City')).toHaveValue('Karsa');
  expect(browserDialogs).toHaveLength(1);
});

test('the back button of an Android phone leads from the home page back to an unsaved form', async ({
  backOffice,
  page,
}) => {
  await mockCapacitor(page, 'success');
  await backOffice.openApp(page, FATWA, { language: 'en' });
  const form = new Form(page);
  const pressBackButton = () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
  await form.fill({ City: 'Karsa' });
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(page).toHaveURL(/home$/);
  await pressBackButton();
  await expect(form.field('City')).toHaveValue('Karsa');
  await pressBackButton();
  await closeDialog(page, 'Yes');
  await expect(page).toHaveURL(/home$/);
  await pressBackButton();
  await expect(dialog(page)).toContainText('Are You sure');
});

test('a user who opens a form again finds their unsaved input until they submit the form', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  const form = new Form(page);
  const openFormFromCatalogue = async () => {
    await page.getByRole('tab', { name: 'E-Services' }).click();
    await page.getByRole('link', { name: 'Individuals' }).click();
    await page.getByRole('link', { name: 'Fatwa Request' }).click();
    await page.locator('ion-segment-button:not([inert] *)', { hasText: 'Personal' }).click();
    await page.getByRole('button', { name: 'Apply' }).click();
  };
  await openFormFromCatalogue();
  await fillForm(form);
  await openFormFromCatalogue();
  await expect(form.field('Question')).toHaveValue('Where was I?');
  // Two history entries with the same form share the same input.
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(page).toHaveURL(/home$/);
  await page.evaluate(() => history.go(-5));
  await form.fill({ City: 'Here' });
  await openFormFromCatalogue();
  await expect(form.field('City')).toHaveValue('Here');
  await form.submit();
  await form.closeSubmitConfirmation();
  await closeDialog(page, 'Cancel');
  await openFormFromCatalogue();
  await expect(form.field('Question')).toHaveValue('');
});

test('navigating back closes the error about an invalid request number and opens the dashboard', async ({
  backOffice,
  page,
}) => {
  await page.addInitScript(() => {
    // Dialogs close without an animation if the user prefers reduced motion.
    sessionStorage.setItem('ionic-persist-config', '{"animated":false}');
    const go = history.go.bind(history);
    history.go = (by) => void setTimeout(go, 200, by);
  });
  await backOffice.openApp(page, '/faq', { as: 'individual', language: 'en' });
  await navigate(page, '/auth/dashboard/individuals/fatwa-request-request-personal-fatwa/NONE/preview');
  await expect(dialog(page)).toContainText('Invalid permit or request number');
  await expect(page.locator('ion-modal:not(.overlay-hidden)')).toHaveCount(1);
  await page.goBack();
  await expect(page).toHaveURL(/#\/dashboard$/);
  await expect(dialog(page)).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/#\/faq$/);
});

test('a confirmation dialog closes when the user opens another page', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  await navigate(page, '/services/forms/1/11/request-for-locating-a-plot-to-build-masjid');
  await page.locator('app-choice-card').getByRole('button').first().click();
  await page.goBack();
  await expect(dialog(page)).toContainText('will be lost');
  await navigate(page, '/faq');
  await expect(dialog(page)).toHaveCount(0);

  await navigate(page, FATWA);
  const form = new Form(page);
  await fillForm(form);
  await form.submit();
  await dialog(page).getByRole('button').last().click();
  await expect(page.locator('ion-modal.velmo-survey').frameLocator('iframe').getByRole('link').first()).toBeVisible();
  // Navigates back to close the survey, and once more as soon as it has closed.
  await page.evaluate(() => {
    document.addEventListener('ionModalDidDismiss', () => history.back(), { once: true });
    history.back();
  });
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page).toHaveURL(/faq$/);
});
