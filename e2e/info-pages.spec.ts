/*
 * Checks the information pages as a visitor sees them: policy texts, questions and answers,
 * contact details and one long text. Each test opens the app through the backOffice fixture and
 * then works in the browser. In the policy tests a mocked reply is used up by one call, so the
 * order of mocking and loading decides which request gets which reply.
 */
import { expect, getAccessibilityViolations, test } from './fixtures';
import { Form } from './form';

const policyPages = [
  ['/privacy-security-policy', 'getCopyRightsContent', 'Personal data'],
  ['/terms-conditions', 'getPolicyContent', 'Using the app'],
];

for (const [path, operation, title] of policyPages)
  test(`a policy page keeps its text when reloading it fails (${path})`, async ({ backOffice, page }) => {
    // The first load uses up this empty reply, so the reload below already receives the normal
    // text.
    await backOffice.mockResponse(`PortalContentClient.${operation}`, 'noContent');
    await backOffice.openApp(page, path, { language: 'en' });
    await expect(page.getByText('No results were found')).toBeVisible();
    await page.reload();
    await expect(page.getByRole('heading', { name: title })).toBeVisible();

    await backOffice.mockResponse(`PortalContentClient.${operation}`, 'serverError');
    await page.getByRole('tab', { name: 'Home' }).click();
    await page.goBack();
    // Opening, reloading and going back make three requests. Without this wait the heading could
    // be checked before the failing third request was sent.
    await expect.poll(() => backOffice.getCalls(`PortalContentClient.${operation}`)).toHaveLength(3);
    await expect(page.getByRole('heading', { name: title })).toBeVisible();
  });

test('a visitor reads the frequently asked questions and the contact details of a centre', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/faq', { language: 'en' });
  const question = (text: string) => page.getByRole('button', { name: text });
  const answers = page.locator('app-faq .velmo-prose:visible');
  await question('7. How do I donate').click();
  await question('21. How do I send').click();
  await expect(answers).toHaveCount(2);
  await question('3. How can I get').click();
  // Three questions were clicked but two answers are visible, so opening the last one closed an
  // earlier one.
  await expect(answers).toHaveText([/through the service/, /They are welcome/]);
  expect(await getAccessibilityViolations(page, 'app-faq')).toEqual([]);
  await answers.first().getByRole('link', { name: 'Contact Us' }).click();

  const rows = page.locator('app-contact-us dt');
  await expect(rows).toHaveCount(7);
  const form = new Form(page);
  await form.selectInDropdown('Centers Names', 'Contact and Service Center');
  await expect(rows).toHaveText(['Unified call center number', 'Working Time']);
  await form.selectInDropdown('Centers Names', 'Orvandel Center');
  await expect(page.getByRole('link', { name: 'orvandel@velmo.example' })).toHaveAttribute('href', /^mailto:orvandel@/);
  expect(await getAccessibilityViolations(page, 'app-contact-us')).toEqual([]);

  await page.getByRole('button', { name: 'To contact us' }).click();
  await expect(page).toHaveURL(/#\/global-case-mangment$/);
  await page.goBack();
  // Going back drops the chosen centre, so all seven rows return. One step further back, the
  // questions page still has two open answers.
  await expect(rows).toHaveCount(7);
  await expect(page.getByRole('button', { name: 'Centers Names Select' })).toBeVisible();
  await page.goBack();
  await expect(answers).toHaveCount(2);
});

test('a visitor can scroll through a long text with the keyboard', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/mission-and-vission', { language: 'en' });
  await page.getByRole('region', { name: 'About Us' }).focus();
  await page.keyboard.press('End');
  await expect(page.locator('app-mission-and-vission p').last()).toBeInViewport();
  expect(await getAccessibilityViolations(page, 'app-mission-and-vission')).toEqual([]);
});

test('a printed page contains the whole text, not only its visible part', async ({ browserName, backOffice, page }) => {
  test.skip(browserName !== 'chromium', 'Playwright can print only in Chromium');
  await backOffice.openApp(page, '/faq');
  const printedPages = (await page.pdf({ format: 'A5' })).toString('latin1');
  // With latin1 each byte of the PDF becomes one character, so binary parts cannot break the
  // search. The \b skips "/Type /Pages", the node that groups pages, and counts single pages.
  expect(printedPages.match(/\/Type \/Page\b/g)!.length).toBeGreaterThan(2);
});
