/*
 * Two scripts that click through the app and print or photograph its state for a person to read.
 * They contain no assertions, so they fail only when an action such as a click cannot be
 * completed. Both forward the browser's console messages and page errors to the terminal, cut to a
 * fixed length.
 */
import { expect, test } from './fixtures';
import { Form } from './form';
test('debug', async ({ backOffice, page }) => {
  page.on('console', (m) => console.log('C', m.text().slice(0, 600)));
  page.on('pageerror', (m) => console.log('E', m.stack?.slice(0, 900)));
  // Waits a second for the page transition, then prints the URL, the history state and a line for
  // each `.ion-page` element in the DOM. A height of 0 marks a page that is kept but not
  // displayed.
  const dump = async (name: string) => {
    await page.waitForTimeout(1000);
    console.log(name, page.url(), await page.evaluate(() => [JSON.stringify(history.state), ...[...document.querySelectorAll('.ion-page')].map((e) => '  '.repeat(1) + e.tagName + ' ' + e.className + ' ' + (e as HTMLElement).offsetHeight)].join('\n')));
  };
  await backOffice.openApp(page, '/sign-in', { language: 'en' });
  await dump('start');
  await page.getByRole('link', { name: 'Forgot Password' }).click();
  await dump('forgot');
  await page.goBack();
  await dump('back');
  await page.getByRole('link', { name: 'Create a new account' }).click();
  await dump('register');
  await page.goBack();
  await dump('back');
});
test('logout', async ({ backOffice, page }) => {
  page.on('console', (m) => console.log('C', m.text().slice(0, 600)));
  page.on('pageerror', (m) => console.log('E', m.stack?.slice(0, 900)));
  await backOffice.openApp(page, '/faq', { as: 'individual', language: 'en' });
  await page.waitForTimeout(1000);
  await page.getByRole('button', { name: 'menu' }).last().click();
  await page.waitForTimeout(1000);
  await page.screenshot({ path: '/tmp/core3.png' });
  await page.getByRole('button', { name: 'Logout' }).click();
  await page.waitForTimeout(2000);
  await page.screenshot({ path: '/tmp/core4.png' });
});
