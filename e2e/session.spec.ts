import type { Page } from '@playwright/test';
import { expect, test, turnTo } from './fixtures';
import { closeDialog, dialog, Form, sendPassword, signIn, tapBeside } from './form';
import { installOnPhone } from './phone';

const FATWA = '/services/forms/1/1/request-personal-fatwa';
const CREATE = 'PersonalFatwaClient.createOrModifyOrRenewRequest';
const ACCOUNT = 'AuthClient.getAccountOrContactInfo';

const visit = (page: Page, path: string) => page.evaluate((hash) => (location.hash = hash), path);
const shown = (page: Page) => page.locator('.ion-page:not(.ion-page-hidden, [inert], [inert] *)').last();

async function ask(form: Form, question: string) {
  await form.turn('Language', 'English');
  await form.pick('Country', 'Jordan');
  await form.type({ City: 'Karsa', Question: question });
}

/** A menu that is still opening cannot be closed again. */
async function openMenu(page: Page) {
  await page.getByRole('button', { name: 'menu' }).last().click();
  const menu = page.locator('ion-menu.show-menu');
  await expect
    .poll(() => menu.evaluate((element: HTMLElement & { isOpen(): Promise<boolean> }) => element.isOpen()))
    .toBe(true);
}

async function pressLogout(page: Page) {
  await openMenu(page);
  await page.getByRole('button', { name: 'Logout' }).click();
}

async function signOut(page: Page) {
  await pressLogout(page);
  await closeDialog(page);
}

test('however often it is pressed, a request is sent once, and the way back waits for the answer', async ({
  office,
  page,
}) => {
  await installOnPhone(page, 'success');
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'May I?');
  const answer = await office.hold(CREATE);
  const submit = form.form.locator('ion-button[type=submit]');
  const send = () => form.form.evaluate((element: HTMLFormElement) => element.requestSubmit());
  await submit.evaluate((button: HTMLElement) => (button.click(), button.click()));
  await send();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await page.goBack();
  await send();
  await answer();
  await expect(dialog(page)).toContainText('Request Number');
  await expect(dialog(page)).toHaveCount(1);
  expect(page.url()).toContain(FATWA.slice(-20));
  expect(await office.calls(CREATE)).toHaveLength(1);
});

test('the overlay goes with the question that asked for it, whatever else hangs', async ({ office, page }) => {
  await installOnPhone(page, 'success');
  await office.hold('DynamicClient.getRamadanPublish');
  await office.open(page, '/sign-in', { language: 'en' });
  await signIn(page, office, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);

  // choices that are read anew leave the way back open
  await office.fault('LookupsClient.getLookups', 'failed');
  await visit(page, FATWA);
  const form = new Form(page);
  await expect(form.field('Question')).toBeVisible();
  const overlay = page.locator('#loader-overlay');
  await office.hold('LookupsClient.getLookups');
  await form.form.getByRole('button', { name: /^Country/ }).click();
  await expect(overlay).toBeVisible();
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await expect(page).toHaveURL(/#\/dashboard$/);
  await expect(overlay).toHaveCount(0);
});

test('a refused sign-in is renewed also when no further file of the app can be fetched', async ({ office, page }) => {
  await office.open(page, '/profile', { as: 'individual', language: 'en' });
  await page.getByRole('link', { name: 'Edit' }).click();
  await expect(new Form(page).field('First Name')).toBeVisible();
  await page.route(/\.js$/, (route) => route.abort());
  await office.fault(ACCOUNT, { status: 401 });
  await page.goBack();
  await expect(dialog(page)).toContainText('You must log in');
  await closeDialog(page);
  await signIn(page, office, 'individual@example.com');
  await expect(page).toHaveURL(/#\/profile$/);
});

test('a sign-out in another window waits for the answer to a request, but not for ever', async ({ office, page }) => {
  await page.clock.install();
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  const sendAndSignOut = async (calls: number) => {
    await ask(form, 'Does it hang?');
    const answer = await office.hold(CREATE);
    await form.submit();
    await expect.poll(() => office.calls(CREATE)).toHaveLength(calls);
    await page.evaluate(() => {
      localStorage.removeItem('velmo_key');
      window.dispatchEvent(new StorageEvent('storage', { key: 'velmo_key' }));
    });
    return answer;
  };
  await (
    await sendAndSignOut(1)
  )();
  await expect(dialog(page)).toContainText('Request Number');
  await dialog(page).getByRole('button').last().click();
  await expect(dialog(page)).toContainText('logged out');
  await closeDialog(page);

  await visit(page, `/sign-in?Source=${FATWA}`);
  await signIn(page, office, 'individual@example.com');
  const answer = await sendAndSignOut(2);
  await page.clock.runFor('05:01');
  await closeDialog(page);
  await signIn(page, office, 'donor@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await answer();
  await expect(dialog(page)).toHaveCount(0);
});

test('a request that hangs when its sign-in is refused can be sent again after the next one', async ({
  office,
  page,
}) => {
  const refuse = await office.hold('RequestsClient.getTermsAndConditions', { status: 401 });
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'Does it hang?');
  const answer = await office.hold(CREATE);
  await form.submit();
  await expect.poll(() => office.calls(CREATE)).toHaveLength(1);
  await refuse();
  await closeDialog(page);
  await signIn(page, office, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Does it hang?');
  await answer();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
});

test('a form waits for a person who looks elsewhere, and for nobody else', async ({ office, page }) => {
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'Is this mine?');
  await form.attach('Other Document', 'letter.pdf');
  await openMenu(page);
  await page.getByRole('button', { name: 'Settings' }).click();
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  await page.goBack();
  await expect(form.field('Question')).toHaveValue('Is this mine?');
  await expect(form.form.getByText('letter.pdf')).toBeVisible();
  await expect(form.form.getByRole('button', { name: /^Country.*Jordan/ })).toBeVisible();

  await pressLogout(page);
  await closeDialog(page, 'No');
  await expect(form.field('Question')).toHaveValue('Is this mine?');
  await pressLogout(page);
  await dialog(page).getByRole('button', { name: 'Yes' }).click();
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
  await visit(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
  await page.goBack();
  await visit(page, `/sign-in?Source=${FATWA}`);
  await signIn(page, office, 'donor@example.com');
  await expect(form.field('Question')).toHaveValue('');
  await expect(form.form.getByText('letter.pdf')).toHaveCount(0);
});

test('a form waits while others like it are opened in between', async ({ office, page }) => {
  const form = new Form(page);
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  await form.type({ Question: 'Still here?' });
  await page.locator('ion-button[routerLink="/search"]:visible').click();
  await shown(page).getByRole('searchbox').fill('qibla');
  await shown(page).getByRole('button', { name: 'Qibla Direction', exact: true }).click();
  await expect(page).toHaveURL(/qibla/);
  await page.goBack();
  await page.waitForURL(/search/);
  await page.goBack();
  await expect(form.field('Question')).toHaveValue('Still here?');

  await visit(page, '/case-management');
  await form.type({ 'Request Subject': 'Carpets' });
  await visit(page, '/profile');
  await page.getByRole('link', { name: 'Request to delete my account' }).click();
  await expect(form.field('Request Subject')).toHaveValue('Delete account');
  await page.goBack();
  await page.waitForURL(/profile/);
  await page.goBack();
  await expect(form.field('Request Subject')).toHaveValue('Carpets');
});

test("the browser's way back first closes what lies above the page, and knows the pages from before a reload", async ({
  office,
  page,
}) => {
  const form = new Form(page);
  await office.open(page, '/faq', { as: 'individual', language: 'en' });
  await visit(page, FATWA);
  await form.type({ City: 'Karsa' });
  await form.form.getByRole('button', { name: /^Country/ }).click();
  const list = page.locator('ion-modal');
  await expect(list).toBeVisible();
  await page.goBack();
  await expect(list).toHaveCount(0);
  await openMenu(page);
  await page.goBack();
  await expect(page.locator('ion-menu:visible')).toHaveCount(0);
  await expect(form.field('City')).toHaveValue('Karsa');

  await page.reload();
  await expect(form.field('City')).toHaveValue('');
  await shown(page).getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/#\/faq$/);
});

test('every step back shows its page', async ({ office, page }) => {
  const road = ['/faq', '/tutorial?source=home', '/services/1', '/faq', '/sign-in', '/services/1'];
  await office.open(page, '/home', { language: 'en' });
  const read = async (address?: string) => {
    await turnTo(page, address);
    await expect(shown(page)).toBeInViewport();
    await expect(shown(page).locator('app-skeleton-loader')).toHaveCount(0);
    return (await shown(page).innerText()).slice(0, 40);
  };
  const pages: string[] = [];
  for (const address of road) pages.push(await read(address));
  for (const text of pages.reverse().slice(1)) expect(await read()).toBe(text);
});

test('whoever returns to a list goes on where he was reading, however late it comes', async ({ office, page }) => {
  const sermons = shown(page).getByRole('listitem');
  await office.open(page, '/friday-sermon', { language: 'en' });
  const last = sermons.last();
  const title = (await last.innerText()).split('\n')[0];
  await last.scrollIntoViewIfNeeded();
  await last.getByRole('link').first().click();
  await page.waitForURL(/details/);
  const answer = await office.hold('FridayKhotbaClient.getRequest');
  await page.goBack();
  await expect(sermons).toHaveCount(0);
  // a look elsewhere while he waits takes nothing from him
  await turnTo(page, '/faq');
  await page.goBack();
  await answer();
  await expect(last).toContainText(title);
  await expect(last).toBeInViewport({ ratio: 1 });
});

test('a form of the account waits too, and one that was given up starts afresh', async ({ office, page }) => {
  await office.open(page, '/dashboard', { as: 'individual', language: 'en' });
  const form = new Form(page);
  await visit(page, '/profile/edit-profile');
  await form.type({ 'First Name': 'Changed' });
  await openMenu(page);
  await page.getByRole('button', { name: 'Settings' }).click();
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
  await page.goBack();
  await expect(form.field('First Name')).toHaveValue('Changed');

  const contact = async () => {
    await page.getByRole('tab', { name: 'My Account' }).click();
    await page
      .getByRole('button', { name: 'Contact Us Request' })
      .or(page.getByRole('link', { name: 'Contact Us Request' }))
      .click();
  };
  await contact();
  await form.type({ 'Request Subject': 'First' });
  await contact();
  await expect(form.field('Request Subject')).toHaveValue('First');
  await form.form.getByRole('button', { name: 'Cancel' }).click();
  await closeDialog(page, 'Yes');
  await contact();
  await expect(form.field('Request Subject')).toHaveValue('');
});

test('whoever is signed out by the back office signs in again and finds his form as he left it', async ({
  office,
  page,
}) => {
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'Where was I?');
  await office.fault(CREATE, { status: 401 });
  await form.submit();
  await expect(dialog(page)).toContainText('You must log in to continue.');
  await closeDialog(page);
  await expect(page).toHaveURL(/sign-in/);
  // a look at the form, and lost answers, take nothing away
  await page.goBack();
  await expect(dialog(page)).toContainText('You must log in to continue.');
  await closeDialog(page);
  for (let lost = 0; lost < 3; lost++) await office.fault(ACCOUNT, 'failed');
  await signIn(page, office, 'individual@example.com');
  await expect(dialog(page)).toContainText('Something went wrong');
  await expect(page).toHaveURL(/sign-in/);
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect.poll(() => office.calls(ACCOUNT)).toHaveLength(6);
  await closeDialog(page);
  await expect(form.field('Question')).toHaveValue('Where was I?');

  // nothing goes out as a visitor's, and somebody else finds nothing of it
  await office.fault(ACCOUNT, { status: 401 });
  await form.submit();
  await closeDialog(page);
  await signIn(page, office, 'donor@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await visit(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
  expect(await office.calls(CREATE)).toHaveLength(1);
});

test('whoever is called away while his request is on its way finds its number', async ({ office, page }) => {
  await page.clock.install();
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'Has it gone?');
  const answer = await office.hold(CREATE);
  await form.submit();
  await expect.poll(() => office.calls(CREATE)).toHaveLength(1);
  await page.clock.fastForward('16:00');
  await answer();
  await expect(dialog(page)).toContainText('Request Number');
  await expect(page).toHaveURL(/#\/home$/);
  await dialog(page).getByRole('button').last().click();
  await expect(dialog(page)).toContainText('logged out');
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
  await visit(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
});

test('a refused sign-in leaves the number of a request until it has been read', async ({ office, page }) => {
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'Has it gone?');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const { length } = await office.calls(ACCOUNT);
  await office.fault(ACCOUNT, { status: 401 });
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect.poll(() => office.calls(ACCOUNT)).toHaveLength(length + 1);
  // the explanation would have taken its place by then
  await page.waitForTimeout(500);
  await expect(dialog(page)).toContainText('Request Number');
  await dialog(page).getByRole('button').last().click();
  await expect(dialog(page)).toContainText('You must log in to continue.');
});

test('a form waits for whoever was called away, and for nobody else', async ({ office, page }) => {
  await page.clock.install();
  const form = new Form(page);
  const stayAway = async () => {
    await page.clock.fastForward('15:00');
    await expect(dialog(page)).toContainText('logged out');
    await expect(dialog(page)).toContainText('has been kept');
    await closeDialog(page);
    await expect(page).toHaveURL(/sign-in$/);
  };
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  // an untouched page under the same address does not take its place
  await turnTo(page, '/faq');
  await turnTo(page, FATWA);
  await turnTo(page);
  await turnTo(page);
  await ask(form, 'Where is my paper?');
  await form.attach('Other Document', 'letter.pdf');
  await stayAway();
  await turnTo(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
  await page.goBack();
  await signIn(page, office, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Where is my paper?');
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');
  await expect(form.form.getByRole('button', { name: /^Country.*Jordan/ })).toBeVisible();
  await expect(form.form.getByText('letter.pdf')).toBeVisible();

  await stayAway();
  await signIn(page, office, 'donor@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
  await turnTo(page, FATWA);
  await expect(form.field('Question')).toHaveValue('');
  await signOut(page);
  // it waits for him as if nobody had been there meanwhile
  await turnTo(page, '/sign-in');
  await signIn(page, office, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Where is my paper?');
});

test('a page that was opened with an outdated sign-in waits for the next one', async ({ office, page }) => {
  await office.open(page, '/faq', { as: 'individual', language: 'en' });
  await page.goto('about:blank');
  await office.fault(ACCOUNT, { status: 401 });
  await page.goto(`${office.address}/#${FATWA}`);
  await closeDialog(page);
  await signIn(page, office, 'individual@example.com');
  await expect(page).toHaveURL(/personal-fatwa/);
  await expect(new Form(page).field('Question')).toBeVisible();
});

test('no request goes out without its applicant', async ({ office, page }) => {
  await office.fault(ACCOUNT, 'failed');
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await expect(form.field('Email Address')).toHaveValue('individual@example.com');

  await page.goto('/portal/');
  await office.fault(ACCOUNT, 'failed', { every: true });
  await office.open(page, '/new-request-personal-fatwa', { as: 'individual', language: 'en' });
  await expect(shown(page)).toContainText('Something went wrong');
  await expect(form.form).toHaveCount(0);
  await visit(page, FATWA);
  await expect(dialog(page)).toBeVisible();
});

test('one window of the app signs out with the other', async ({ office, page, context }) => {
  await office.open(page, '/dashboard', { as: 'individual', language: 'en' });
  const other = await context.newPage();
  await other.goto(`${office.address}/#${FATWA}`);
  const form = new Form(other);
  await ask(form, 'Who reads this?');
  await form.submit();
  await expect(dialog(other)).toContainText('Request Number');
  await signOut(page);
  await expect(other).toHaveURL(/#\/home$/);
  // the number stays until it has been read, and nobody is asked what he thinks of it
  await expect(dialog(other)).toContainText('Request Number');
  await dialog(other).getByRole('button').last().click();
  await expect(dialog(other)).toContainText('logged out');
  await closeDialog(other);
  await visit(other, '/faq');
  await expect(other.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  await expect(other.locator('ion-modal')).toHaveCount(0);
  expect(await office.calls('HappinessMeterClient.createOrModifyOrRenewRequest')).toEqual([]);
});

test('a sign-in in another window holds here too, and takes a form only from somebody else', async ({
  office,
  page,
  context,
}) => {
  const signInThere = async (email: string) => {
    const other = await context.newPage();
    await other.goto(`${office.address}/#/home`);
    await expect(other.locator('app-banner')).toBeVisible();
    await turnTo(other, '/sign-in');
    await signIn(other, office, email);
    await expect(other).toHaveURL(/#\/dashboard$/);
    await other.close();
  };
  await office.open(page, `/sign-in?Source=${FATWA}`, { language: 'en' });
  // what has begun here need not go on
  const answer = await office.hold('AuthClient.login');
  await sendPassword(page, 'individual@example.com');
  await expect.poll(() => office.calls('AuthClient.login')).toHaveLength(1);
  await signInThere('individual@example.com');
  await answer();
  const form = new Form(page);
  await ask(form, 'Is this still mine?');

  // an outdated sign-in is asked for in one window, and renewed in the other
  await office.fault(CREATE, { status: 401 });
  await form.submit();
  await expect(dialog(page)).toContainText('You must log in');
  await signInThere('individual@example.com');
  await expect(dialog(page)).toHaveCount(0);
  await expect(form.field('Question')).toHaveValue('Is this still mine?');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  await form.startAnother();
  await form.type({ Question: 'Who reads this?' });

  await signInThere('donor@example.com');
  await expect(page).toHaveURL(/#\/home$/);
  await visit(page, FATWA);
  await expect(form.field('Email Address')).toHaveValue('donor@example.com');
  await expect(form.field('Question')).toHaveValue('');
});

test('whatever is only just opening gives way to a sign-in in another window', async ({ office, page }) => {
  await office.open(page, '/sign-in?Source=/faq', { language: 'en' });
  const { lifetime, ...token } = await office.do('signIn', { account: 'individual' });
  const there = JSON.stringify({ ...token, expirationDate: new Date(Date.now() + lifetime * 1000) });
  await page.evaluate((token) => {
    const drawn = new MutationObserver(() => {
      if (!document.querySelector('ion-modal')) return;
      drawn.disconnect();
      localStorage.setItem('velmo_key', token);
      window.dispatchEvent(new StorageEvent('storage', { key: 'velmo_key' }));
    });
    drawn.observe(document.body, { childList: true, subtree: true });
  }, there);
  await sendPassword(page, 'individual@example.com');
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(0);
});

test('a menu that is only just opening gives way to a sign-out in another window', async ({ office, page }) => {
  await office.open(page, '/faq', { as: 'individual', language: 'en' });
  await page.evaluate(() =>
    document.addEventListener('ionWillOpen', () => {
      localStorage.removeItem('velmo_key');
      window.dispatchEvent(new StorageEvent('storage', { key: 'velmo_key' }));
    }),
  );
  await page.getByRole('button', { name: 'menu' }).last().click();
  await expect(dialog(page)).toContainText('logged out');
  await expect(page.locator('ion-menu.show-menu')).toHaveCount(0);
});

test('a form outlives what the person does about his sign-in in another window', async ({ office, page, context }) => {
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'Is this still mine?');

  // this window has not heard of a new sign-in: the way to it and back keeps the message that nothing was sent
  const { lifetime, ...token } = await office.do('signIn', { account: 'individual' });
  const renewed = JSON.stringify({ ...token, expirationDate: new Date(Date.now() + lifetime * 1000) });
  await page.evaluate((value) => localStorage.setItem('velmo_key', value), renewed);
  await office.fault(CREATE, { status: 401 });
  const returned = page.waitForURL(/sign-in/).then(() => page.waitForURL(/fatwa$/));
  await form.submit();
  await returned;
  await expect(dialog(page)).toContainText('error');
  await closeDialog(page);
  await expect(form.field('Question')).toHaveValue('Is this still mine?');

  // the outdated sign-in is given up there while it is renewed here
  const other = await context.newPage();
  await other.goto(`${office.address}/#/profile`);
  await expect(other.getByRole('link', { name: 'Edit' })).toBeVisible();
  await office.fault(CREATE, { status: 401 });
  await form.submit();
  await closeDialog(page);
  await sendPassword(page, 'individual@example.com');
  await expect(page.locator('app-opt-validation')).toBeVisible();
  await office.fault(ACCOUNT, { status: 401 });
  await other.reload();
  await closeDialog(other);
  await visit(other, '/faq');
  await expect(dialog(other)).toContainText('logged out');
  const code = page.locator('app-opt-validation');
  await code.getByRole('textbox').fill((await office.code('individual@example.com'))!);
  await code.getByRole('button', { name: 'Confirm' }).click();
  await expect(form.field('Question')).toHaveValue('Is this still mine?');
});

test('a form ends with a sign-out in another window, and not with a sign-in that is let go there', async ({
  office,
  page,
  context,
}) => {
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'Is this still mine?');
  const other = await context.newPage();
  await office.fault(ACCOUNT, { status: 401 });
  await other.goto(`${office.address}/#/settings`);
  await closeDialog(other);
  await visit(other, '/faq');
  await expect(dialog(other)).toContainText('logged out');
  await closeDialog(other);

  await form.type({ City: 'Here' });
  await office.fault(CREATE, { status: 401 });
  await form.submit();
  await closeDialog(page);
  await signIn(page, office, 'individual@example.com');
  await expect(form.field('Question')).toHaveValue('Is this still mine?');
  await expect(form.field('City')).toHaveValue('Here');

  await signOut(other);
  await expect(page).toHaveURL(/#\/home$/);
});

test('whoever cannot be told from the last one can sign out instead', async ({ office, page }) => {
  await office.open(page, FATWA, { as: 'individual', language: 'en' });
  const form = new Form(page);
  await ask(form, 'Who am I?');
  await office.fault(CREATE, { status: 401 });
  await form.submit();
  await closeDialog(page);
  await office.fault(ACCOUNT, 'failed', { every: true });
  await signIn(page, office, 'individual@example.com');
  await expect(dialog(page)).toContainText('Something went wrong');
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect.poll(() => office.calls(ACCOUNT)).toHaveLength(6);
  await expect(dialog(page)).toContainText('Something went wrong');
  await dialog(page).getByRole('button', { name: 'Cancel' }).click();
  await expect(dialog(page)).toContainText('logged out');
  await expect(page).toHaveURL(/#\/home$/);
  await page.reload();
  await visit(page, '/dashboard');
  await expect(page).toHaveURL(/sign-in$/);
});

test("a visitor's form closes for an account that it is not meant for, and the language is that of the window", async ({
  office,
  page,
  context,
}) => {
  await office.open(page, FATWA, { language: 'en' });
  await expect(new Form(page).field('Question')).toBeVisible();
  const other = await context.newPage();
  await other.goto(`${office.address}/#/settings`);
  await other.getByRole('button', { name: 'Arabic' }).click();
  await expect(other.locator('html')).toHaveAttribute('lang', 'ar');
  await office.signIn(other, 'special');
  await expect(dialog(page)).toContainText("You don't have permission");
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);
  await visit(page, '/settings');
  await page.getByRole('button', { name: 'Arabic' }).click();
  await expect(page.locator('html')).toHaveAttribute('lang', 'ar');
});

for (const source of ['', `?Source=${FATWA}`])
  test(`a step back leads past a page that is closed to the account (sign-in${source})`, async ({ office, page }) => {
    await office.open(page, '/faq', { language: 'en' });
    await turnTo(page, FATWA);
    await expect(new Form(page).field('Question')).toBeVisible();
    await turnTo(page, `/sign-in${source}`);
    await signIn(page, office, 'special@example.com');
    if (source) {
      await expect(dialog(page)).toContainText("You don't have permission");
      await closeDialog(page);
      await expect(page).toHaveURL(/#\/home$/);
      await page.goBack();
    }
    await expect(page).toHaveURL(/#\/dashboard$/);
    await page.goBack();
    await expect(page).toHaveURL(/#\/faq$/);
    await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
    await expect(dialog(page)).toHaveCount(0);
  });

test('a reload while the app still asks who has signed in leads on', async ({ office, page }) => {
  await office.open(page, '/sign-in?Source=/faq', { language: 'en' });
  await office.hold(ACCOUNT);
  await signIn(page, office, 'individual@example.com');
  await expect.poll(() => office.calls(ACCOUNT)).toHaveLength(1);
  await page.reload();
  await expect(page).toHaveURL(/#\/faq$/);
  await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
});

test('an address that the app does not know leads home, after a sign-in to the dashboard', async ({ office, page }) => {
  await office.open(page, '/nowhere', { language: 'en', storage: { uaepassType: 'ا', uaepassuserinfo: '{' } });
  await expect(page).toHaveURL(/#\/home$/);
  await visit(page, '/sign-in?Source=/no/such/page');
  await signIn(page, office, 'individual@example.com');
  await expect(page).toHaveURL(/#\/dashboard$/);
});

test('"Cancel" never leaves the app, however its page was reached', async ({ office, page }) => {
  await office.open(page, '/home', { as: 'individual', language: 'en' });
  await page.goto('about:blank');
  await page.goto(`${office.address}/#${FATWA}`);
  const form = new Form(page);
  await expect(form.field('Question')).toBeVisible();
  await page
    .getByRole('button', { name: 'Search' })
    .or(page.getByRole('link', { name: 'Search' }))
    .last()
    .click();
  await page.waitForURL(/#\/search/);
  await page.goBack();
  await form.form.getByRole('button', { name: 'Cancel' }).click();
  await expect(page).toHaveURL(/#\/home$/);
});

test('the way back leads past the pages of an answered survey', async ({ office, page }) => {
  const form = new Form(page);
  const answerSurvey = async () => {
    await form.submit();
    await dialog(page).getByRole('button').last().click();
    const survey = page.locator('ion-modal.velmo-survey');
    const frame = survey.frameLocator('iframe');
    await frame.getByRole('link', { name: 'Neutral' }).press('Enter');
    await frame.getByRole('status').evaluate(() => (location.hash = 'more'));
    await tapBeside(survey);
  };
  const number = await office.request('PersonalFatwaClient', { account: 'individual', values: { city: 'Karsa' } });
  await office.move(number, 'returned');
  await office.open(page, '/dashboard', { as: 'individual', language: 'en' });
  await page.getByText(number).click();
  await ask(form, 'Where does this lead?');
  await answerSurvey();
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/dashboard$/);

  await visit(page, FATWA);
  await ask(form, 'And this?');
  await answerSurvey();
  await closeDialog(page);
  // a tap would miss the button while the page glides to its top
  await form.form.getByRole('button', { name: 'Cancel' }).press('Enter');
  await expect(page).toHaveURL(/#\/dashboard$/);
});

test.describe('on a slow phone', () => {
  const field = (page: Page) => new Form(page).field('Question');

  /** Every frame comes late, and the phone is busy whenever a step has been taken. */
  test.beforeEach(({ page }) =>
    page.addInitScript(() => {
      const draw = window.requestAnimationFrame.bind(window);
      window.requestAnimationFrame = (callback) => draw(() => setTimeout(() => callback(performance.now()), 150));
      window.addEventListener('popstate', () => {
        const end = performance.now() + 100;
        while (performance.now() < end);
      });
    }),
  );

  /** Takes a step back, and the next step before the page has changed: to a link on it, or further back. */
  const stepTwice = (page: Page, link?: string) =>
    page.evaluate((link) => {
      const next = () => (link ? document.querySelector<HTMLElement>(link)!.click() : history.back());
      window.addEventListener('popstate', next, { once: true });
      history.back();
    }, link);

  test('a form waits, however quickly the steps follow each other', async ({ office, page }) => {
    await office.open(page, FATWA, { as: 'individual', language: 'en' });
    await field(page).fill('Still here?');
    await visit(page, '/search');
    await expect(page.getByRole('searchbox')).toBeVisible();
    await visit(page, '/faq');
    await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
    await stepTwice(page);
    await expect(field(page)).toHaveValue('Still here?');

    await visit(page, '/faq');
    await expect(page.getByRole('heading', { name: 'FAQ' })).toBeVisible();
    await stepTwice(page, 'app-faq:last-of-type [routerLink="/search"]');
    await expect(page).toHaveURL(/search/);
    await expect(page.getByRole('searchbox')).toBeVisible();
    await page.goBack();
    await expect(field(page)).toHaveValue('Still here?');
  });

  test('a sheet that comes only after a step back lies over no other page', async ({ office, page }) => {
    await office.open(page, FATWA, { as: 'individual', language: 'en' });
    await expect(field(page)).toBeVisible();
    await page.evaluate(() => {
      const drawn = new MutationObserver(() => {
        if (!document.querySelector('ion-modal')) return;
        drawn.disconnect();
        history.back();
      });
      drawn.observe(document.body, { childList: true, subtree: true });
    });
    await new Form(page).form.getByRole('button', { name: 'Country' }).click();
    await expect(page).toHaveURL(/#\/home$/);
    await expect(page.locator('ion-modal')).toHaveCount(0);
  });

  test('a tab that is entered again while the page above it still opens asks once', async ({ office, page }) => {
    await office.open(page, '/home', { language: 'en' });
    const asked = async () => (await office.calls('PortalContentClient.getBannerContent')).length;
    await expect(page.locator('app-banner h2').first()).toBeVisible();
    const before = await asked();
    await page.evaluate(() => {
      const skip = () => document.querySelector<HTMLElement>('app-tutorial ion-button')!.click();
      document.addEventListener('ionViewDidEnter', skip, { capture: true, once: true });
      location.hash = '/tutorial?source=home';
    });
    await expect.poll(asked).toBeGreaterThan(before);
    await expect(page.locator('app-tutorial')).toBeHidden();
    expect(await asked()).toBe(before + 1);
  });

  test('the forms of two visitors wait side by side', async ({ office, page }) => {
    await office.open(page, FATWA, { language: 'en' });
    const search = async () => {
      await visit(page, '/search');
      await expect(page.getByRole('searchbox')).toBeVisible();
    };
    await field(page).fill('The first');
    await search();
    // it has been a while
    await page.evaluate(() => localStorage.setItem('lastActive', '1'));
    await visit(page, FATWA);
    await expect(field(page)).toHaveValue('');
    await field(page).fill('The second');
    await search();
    await page.evaluate(() => history.go(-3));
    await expect(field(page)).toHaveValue('The first');
    await page.evaluate(() => history.go(2));
    await expect(field(page)).toHaveValue('The second');
  });

  test('somebody else who signs in finds neither the form nor the page from which the last one was led', async ({
    office,
    page,
  }) => {
    await office.open(page, FATWA, { as: 'individual', language: 'en' });
    const form = new Form(page);
    await ask(form, 'Whose is this?');
    await office.fault(CREATE, { status: 401 });
    await form.submit();
    await closeDialog(page);
    await signIn(page, office, 'donor@example.com');
    await expect(page).toHaveURL(/#\/dashboard$/);
    await expect(page.locator('app-sign-in')).toHaveCount(0);
    await turnTo(page);
    await expect(field(page)).toHaveValue('');
  });

  test('a step back leads to the page that was open before the app had started', async ({ office, page }) => {
    await office.open(page, '/home', { language: 'en' });
    let start = () => undefined as void;
    const started = new Promise<void>((resolve) => (start = resolve));
    await page.route(/\/main-.*js$/, (route) => started.then(() => route.continue()));
    await page.reload({ waitUntil: 'commit' });
    await visit(page, '/settings');
    start();
    await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible();
    await page.goBack();
    await expect(page.locator('app-banner')).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Settings' })).toBeHidden();
  });
});

test('of two pages under one address only the one on show can be reached', async ({ office, page }) => {
  await office.open(page, '/sign-in?Source=/faq', { language: 'en' });
  const [lower, upper] = [0, 1].map((nth) => page.locator('app-sign-in').nth(nth));
  await expect(lower.locator('form')).toBeVisible();
  await visit(page, '/sign-in?Source=/search');
  await expect(upper.locator('form')).toBeVisible();
  await expect(lower).toBeHidden();
});

test('a refused sign-in is renewed on every page that is no way into an account', async ({ office, page }) => {
  await office.open(page, '/home', { as: 'charity', language: 'en' });
  await office.fault('DocumentsClient.getDocumentConfiguration', { status: 401 });
  await visit(page, '/register-new-external-charity');
  await closeDialog(page);
  await expect(page).toHaveURL(/sign-in\?Source=%2Fregister-new-external-charity$/);
});
