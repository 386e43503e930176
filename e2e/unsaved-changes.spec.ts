import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form, signIn } from './form';
import { mockCapacitor } from './capacitor-mock';

const FATWA = '/services/forms/1/1/request-personal-fatwa';

async function fillForm(form: Form) {
  await form.selectInPicker('Language', 'English');
  await form.selectInDropdown('Country', 'Jordan');
  await form.fill({ City: 'Karsa', Question: 'Where was I?' });
}

test('a begun form is left once the person has said so, an untouched one at once', async ({ backOffice, page }) => {
  await mockCapacitor(page, 'success');
  await backOffice.openApp(page, '/e-services', { as: 'individual', language: 'en' });
  const form = new Form(page);
  const open = () => page.evaluate((address) => (location.hash = address), FATWA);
  const exits = {
    arrow: () => page.locator('app-request-form').getByRole('button', { name: 'Back' }).click(),
    cancel: () => form.root.getByRole('button', { name: 'Cancel' }).click(),
    browser: () => page.goBack(),
    phone: () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton'))),
  };

  for (const [way, exit] of Object.entries(exits)) {
    await open();
    await expect(form.field('City')).toBeVisible();
    await exit();
    await expect(page, way).toHaveURL(/e-services$/);

    await open();
    await form.selectInDropdown('Country', 'Jordan');
    await exit();
    await expect(dialog(page), way).toContainText('will be lost');
    await closeDialog(page, 'No');
    await expect(form.root.getByRole('button', { name: 'Country Jordan' })).toBeVisible();
    // a look at another tab costs nothing
    await page.getByRole('tab', { name: 'Home' }).click();
    await expect(page).toHaveURL(/home$/);
    await page.goBack();
    await exit();
    await closeDialog(page, 'Yes');
    await expect(page, way).toHaveURL(/e-services$/);
  }
});

test('on a page that a link has opened, too, a step back first closes what lies above it', async ({
  backOffice,
  page,
}) => {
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

  // where nothing is above it, whoever steps back returns to where he was
  await page.goto(`/portal/`);
  await page.goto(`/#${FATWA}`);
  await form.root.getByRole('button', { name: /^Country/ }).click();
  await page.locator('ion-modal').getByRole('button', { name: 'Cancel' }).first().click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/portal/);

  // so does whoever had to sign in first
  await page.evaluate(() => localStorage.removeItem('velmo_key'));
  await page.goto('/#/dashboard');
  await signIn(page, backOffice, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await page.goBack();
  await expect(page).toHaveURL(/portal/);
});

test('what would end the app, or the session, asks first while a form is begun', async ({ backOffice, page }) => {
  await page.addInitScript(() => (window.open = () => null));
  await backOffice.openApp(page, FATWA, { as: 'individual', language: 'en' });
  const asked: string[] = [];
  page.on('dialog', (question) => {
    asked.push(question.type());
    return question.dismiss();
  });
  const inMenu = async (name: string) => {
    await page.getByRole('button', { name: 'menu' }).last().click();
    await page.getByRole('button', { name }).click();
  };
  const form = new Form(page);
  await expect(form.field('City')).toBeVisible();
  await page.reload();
  expect(asked).toEqual([]);

  await form.fill({ City: 'Karsa' });
  await page.evaluate(() => location.reload());
  await expect.poll(() => asked).toHaveLength(1);
  await inMenu('Live Chat');
  await closeDialog(page, 'No');
  await page.keyboard.press('Escape');
  await inMenu('Logout');
  await closeDialog(page, 'No');
  await expect(form.field('City')).toHaveValue('Karsa');
  // a call does not end it
  await navigate(page, '/contact-us');
  await page.locator('a[href^="tel:"]').first().click();
  await navigate(page);
  await expect(form.field('City')).toHaveValue('Karsa');
  expect(asked).toHaveLength(1);
});

test("the phone's back button leads from the home page to what has been begun", async ({ backOffice, page }) => {
  await mockCapacitor(page, 'success');
  await backOffice.openApp(page, FATWA, { language: 'en' });
  const form = new Form(page);
  const back = () => page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
  await form.fill({ City: 'Karsa' });
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(page).toHaveURL(/home$/);
  await back();
  await expect(form.field('City')).toHaveValue('Karsa');
  await back();
  await closeDialog(page, 'Yes');
  await expect(page).toHaveURL(/home$/);
  await back();
  await expect(dialog(page)).toContainText('Are You sure');
});

test('whoever looks something up finds what he has begun, whichever way he returns, until it is sent', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  const form = new Form(page);
  const apply = async () => {
    await page.getByRole('tab', { name: 'E-Services' }).click();
    await page.getByRole('link', { name: 'Individuals' }).click();
    await page.getByRole('link', { name: 'Fatwa Request' }).click();
    await page.locator('ion-segment-button:not([inert] *)', { hasText: 'Personal' }).click();
    await page.getByRole('button', { name: 'Apply' }).click();
  };
  await apply();
  await fillForm(form);
  await apply();
  await expect(form.field('Question')).toHaveValue('Where was I?');
  // of what waits at two places on his way there is only one
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(page).toHaveURL(/home$/);
  await page.evaluate(() => history.go(-5));
  await form.fill({ City: 'Here' });
  await apply();
  await expect(form.field('City')).toHaveValue('Here');
  await form.submit();
  await form.closeConfirmation();
  await closeDialog(page, 'Cancel');
  await apply();
  await expect(form.field('Question')).toHaveValue('');
});

test('a step back on a message that leads on leads there, too, however late the browser comes back from it', async ({
  backOffice,
  page,
}) => {
  await page.addInitScript(() => {
    // for whoever wants less motion a message closes at once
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

test('a question closes with the page that asks it, and a chosen card is an entry', async ({ backOffice, page }) => {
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
  // the second step comes as soon as the first one has closed the survey
  await page.evaluate(() => {
    document.addEventListener('ionModalDidDismiss', () => history.back(), { once: true });
    history.back();
  });
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page).toHaveURL(/faq$/);
});
