/*
 * Runs the dashboard, the request and ticket lists under it and the member list in a browser,
 * against a back office whose data and responses the tests control. A test first arranges
 * requests, mocked failures or held responses through `backOffice`, then opens the app and acts on
 * `page` as a user would. A mock or delay has to be in place before the step that triggers its
 * call. `navigate` with a path goes to that page, and without one it goes back.
 */
import { expect, leaveAndReturn, navigate, test } from './fixtures';
import { closeDialog, Form } from './form';

test('the dashboard shows the status of each submitted request, and a tap on a request opens it', async ({
  backOffice,
  page,
}) => {
  const number = await backOffice.createRequest('GeneralRequestClient', { account: 'individual' });
  await backOffice.setRequestState(number, 'returned', 'Which mosque do you mean?');
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  await expect(page.getByRole('heading', { name: /^Welcome / })).toBeVisible();
  // The first digit after "Update: " must not be 0, so a count of 3 or 12 passes and 0 fails. The
  // request returned above guarantees at least one.
  await expect(page.getByRole('img', { name: /^Submitted Services\. .*Update: [1-9]/ })).toBeVisible();
  await expect(page.getByRole('img', { name: 'Submitted Tickets' })).toBeVisible();

  const tab = (name: string) => page.locator('ion-segment-button', { hasText: name });
  await tab('Submitted Tickets').click();
  // An element that is scrolled or swiped off the screen still counts as visible in Playwright, so
  // the viewport check is what proves that the tab has switched.
  await expect(page.locator('app-ticket-view').getByRole('button').first()).toBeInViewport();

  await tab('Submitted Services').click();
  await page.getByRole('button', { name: /Awaiting Customer Updates.*General Request/ }).click();
  await expect(page.getByText('Which mosque do you mean?')).toBeVisible();
  await expect(new Form(page).field('Request Description')).toBeDisabled();
  // This returned request opens read-only: its field is disabled and there is nothing to submit.
  // The request opened next leads to an update page instead.
  await expect(page.getByRole('button', { name: 'Submit' })).toHaveCount(0);
  await navigate(page);
  await page.getByRole('button', { name: /Awaiting Customer Updates.*Request Personal Fatwa/ }).click();
  await expect(page).toHaveURL(/#\/auth\/dashboard\/.*request-personal-fatwa\/V-\d+\/update$/);
  // Comes last because `getCalls` reports the calls made so far. Checked earlier, the empty list
  // could just mean that the dashboard was still loading.
  expect(
    await backOffice.getCalls('AuthClient.getDashboardContactsDetailsInfo'),
    'the app loads no organisation members for an individual',
  ).toEqual([]);
});

test('the dashboard reloads its requests when the user taps the dashboard tab', async ({ backOffice, page }) => {
  const number = await backOffice.createRequest('GeneralRequestClient', { account: 'individual' });
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  // The row shows the number without its hyphen, so V-100063 is looked up as V100063.
  const row = page.locator('app-services-view').getByRole('button', { name: number.replace('-', '') });
  await expect(row).toContainText('New');
  // Changes the status in the back office alone. The open page still shows "New", so the new text
  // below can only come from a reload.
  await backOffice.setRequestState(number, 'returned');
  await page.getByRole('tab', { name: 'My Account' }).click();
  await expect(row).toContainText('Awaiting Customer Updates');

  // Moves the row off the screen first. Otherwise the last check of this test would pass without
  // the dashboard scrolling at all.
  await page.locator('app-generic-info-view').scrollIntoViewIfNeeded();
  await expect(row).not.toBeInViewport();
  await navigate(page, '/case-management');
  const form = new Form(page);
  await form.selectInDropdown('Request Type', 'Enquiry');
  await form.selectInDropdown('Case Category', 'Other');
  await form.fill({ 'Request Subject': 'Opening hours', 'Request Details': 'When do you open?' });
  await form.submit();
  await form.answerSurvey();
  await closeDialog(page, 'Cancel');
  // Going back normally keeps the scroll position, as the next test shows. After a submitted case
  // the dashboard has to show the list of requests again.
  await expect(row).toBeInViewport();
});

test('the dashboard keeps its scroll position when the user navigates back to it', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  const account = page.locator('app-generic-info-view');
  await account.scrollIntoViewIfNeeded();
  await leaveAndReturn(page);
  await expect(account).toBeInViewport();
});

test('the list of requests on the dashboard does not move when the welcome message above it loads late', async ({
  backOffice,
  page,
}) => {
  // Has to be set up before the app opens, or the account could arrive before the position of the
  // tabs is measured.
  const releaseAccount = await backOffice.delayResponse('AuthClient.getAccountOrContactInfo', { every: true });
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  const tabs = page.locator('app-home ion-segment');
  const before = await tabs.boundingBox();
  // Checked after the measurement, which proves that `before` was taken while the welcome message
  // was still absent.
  await expect(page.getByRole('heading', { name: /^Welcome/ })).toHaveCount(0);
  await releaseAccount();
  await expect(page.getByRole('heading', { name: /^Welcome / })).toBeVisible();
  // Compares x, y, width and height, so a shift by a single pixel fails.
  expect(await tabs.boundingBox()).toEqual(before);
});

test('the dashboard keeps the selected tab when the user changes the language', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/home', { as: 'individual', language: 'en' });
  await page.getByRole('tab', { name: 'My Account' }).click();
  await page.locator('ion-segment-button', { hasText: 'Submitted Tickets' }).click();
  // A locator searches the page anew each time it is used, and this one contains no text of its
  // own, so it also finds the ticket after the switch to Arabic.
  const tickets = page.locator('app-ticket-view').getByRole('button').first();
  await expect(tickets).toBeInViewport();

  await page.getByRole('tab', { name: 'Home' }).click();
  await page.locator('app-banner').getByRole('button', { name: 'menu' }).click();
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Arabic' }).click();
  await page.getByRole('tab', { name: 'حسابي' }).click();
  // Waits for the Arabic greeting, so that the check after it sees the dashboard in the new
  // language.
  await expect(page.getByRole('heading', { name: /^مرحب/ })).toBeVisible();
  await expect(tickets).toBeInViewport();
});

test('if a chart on the dashboard fails to load, it loads again when the user navigates back to the dashboard', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en' });
  await navigate(page, '/home');
  // Set up while the home page is open, so the error hits the next load of the dashboard and not
  // the one above.
  const releaseError = await backOffice.delayResponse('AuthClient.getProvidedServicesdashboardForCase', {
    status: 500,
  });
  await navigate(page, '/dashboard');
  await releaseError();
  // Pages that the user has left can stay in the DOM with `inert`. Without this filter the
  // locators could match an old copy of the dashboard.
  const dashboard = page.locator('app-home:not([inert])');
  await expect(dashboard.locator('app-chart-view').getByRole('alert')).toBeVisible();
  // The failed chart must not block the rest of the dashboard: the other tab still lists its
  // tickets.
  await dashboard.locator('ion-segment-button', { hasText: 'Submitted Tickets' }).click();
  await expect(dashboard.locator('app-ticket-view').getByRole('button').first()).toBeInViewport();

  await navigate(page, '/home');
  await navigate(page);
  // The error was set up without `every`, so this visit gets a normal response and the chart must
  // replace the alert.
  await expect(dashboard.getByRole('img', { name: 'Submitted Tickets' })).toBeVisible();
});

test('a user filters the list of their submitted requests by status and opens a request', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/auth/dashboard/services', { as: 'individual', language: 'en' });
  const rows = page.locator('app-request-row');
  // Waits for a full page of eight rows before the text of the first row is read, because
  // `textContent` does not wait for the final list.
  await expect(rows).toHaveCount(8);
  const first = await rows.first().textContent();
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText(/^2 \/ \d+$/)).toBeVisible();
  // The page counter may change before the rows do, so the rows need a check of their own.
  await expect(rows.first()).not.toHaveText(first!);

  await page.getByRole('button', { name: 'Request Status' }).click();
  await page.getByRole('radio', { name: 'Rejected' }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  // Each round uses the menu labels of the current language and switches to the other one: English
  // to Arabic, then Arabic to English. After going back to the list, the chosen status must still
  // be set and appear in the new language.
  for (const [menu, settings, language, status] of [
    ['menu', 'Settings', 'Arabic', 'حالة الطلب تم الرفض'],
    ['القائمة', 'الإعدادات', 'English', 'Request Status Rejected'],
  ]) {
    await page.getByRole('button', { name: menu, exact: true }).click();
    await page.getByRole('button', { name: settings }).click();
    await page.getByRole('button', { name: language }).click();
    await navigate(page);
    await expect(page.getByRole('button', { name: status })).toBeVisible();
  }
  // An empty list would also have no row without "Rejected", hence the second check for at least
  // one row. Both rely on the loop having ended in English.
  await expect(rows.filter({ hasNotText: 'Rejected' })).toHaveCount(0);
  await expect(rows).not.toHaveCount(0);

  const number = page.getByRole('textbox', { name: 'Search using request number' });
  // Makes the search fail once. "Try again" must repeat it with the same number, which is why the
  // result is an empty list and not the full one.
  await backOffice.mockResponse('AuthClient.getFilterSubmittedServices', 'serverError');
  await number.fill('none');
  await number.press('Enter');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText('No items are available')).toBeVisible();
  await number.fill('');
  await number.press('Enter');
  await rows.first().click();
  await expect(page).toHaveURL(/#\/auth\/dashboard\/.+\/V-\d+\/preview$/);
});

for (const list of ['services', 'tickets']) {
  test(`the list of submitted ${list} keeps its filter by request number until the user clears it`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, `/auth/dashboard/${list}`, { as: 'individual', language: 'en' });
    const rows = page.locator('app-request-row');
    const number = page.getByRole('textbox', { name: 'Search using request number' });
    await expect(rows).not.toHaveCount(0);
    await number.fill('none');
    await number.press('Enter');
    // In the first round "none" is typed again and the filter must survive leaving the page. In
    // the second round the field is emptied without pressing Enter, and leaving and returning is
    // then enough to bring the rows back.
    for (const typed of ['none', '']) {
      await expect(page.getByText('No items are available')).toBeVisible();
      await number.fill(typed);
      await leaveAndReturn(page);
    }
    await expect(rows).not.toHaveCount(0);

    const requestNumber = (await rows.last().locator('bdi').first().textContent())!;
    // Types the number in Arabic-Indic digits, so 105 becomes ١٠٥ while other characters stay as
    // they are. The row found must still show the original digits.
    await number.fill(requestNumber.replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'[Number(digit)]));
    await page.locator('button:has([name=search-outline])').click();
    await expect(rows).toHaveCount(1);
    await expect(rows).toContainText(requestNumber);
  });
}

test('the dashboard shows the members of an organisation after its account has failed to load at first', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/settings', { as: 'charity', language: 'en' });
  // Set up after the app has opened on the settings page, so that the failure meets the dashboard
  // when the user opens it.
  await backOffice.mockResponse('AuthClient.getAccountOrContactInfo', 'serverError');
  await page.getByRole('tab', { name: 'My Account' }).click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(
    page
      .locator('app-contacts-view')
      .getByRole('button', { name: /^Delete/ })
      .first(),
  ).toBeVisible();
});

test('an administrator can remove a member of the organisation', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/dashboard', { as: 'charity', language: 'en' });
  const members = page.locator('app-contacts-view');
  const removeButtons = members.getByRole('button', { name: /^Delete/ });
  await expect(removeButtons.first()).toBeVisible();
  // `count` returns at once without waiting, so the line above first makes sure that the list has
  // loaded.
  const before = await removeButtons.count();
  // Reads the name from the label "Delete: <name>" before the click, then requires the same name
  // in the confirmation, so that the dialog asks about the right member.
  const removeFirstMember = async () => {
    const name = (await removeButtons.first().getAttribute('aria-label'))!.replace('Delete: ', '');
    await removeButtons.first().click();
    await expect(page.locator('app-dialog-module')).toContainText(name);
    await page.getByRole('button', { name: 'Confirm' }).click();
  };

  // Sets just the body, not an error status: the app has to read `false` as a refusal, show an
  // error and keep the member in the list.
  await backOffice.mockResponse('AuthClient.deleteOrganizationContactByContactId', { body: false });
  await removeFirstMember();
  await expect(page.getByRole('heading', { name: 'Error' })).toBeVisible();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(removeButtons).toHaveCount(before);

  // The member must disappear even if the list cannot be loaded again.
  await backOffice.mockResponse('AuthClient.getDashboardContactsDetailsInfo', 'serverError');
  await removeFirstMember();
  await expect(removeButtons).toHaveCount(before - 1);
});

test('a user who signs in with the national digital identity is redirected to the requested page only once', async ({
  backOffice,
  page,
}) => {
  const storage = { uaepassSource: '/services/1', loggedInByUAEPASS: 'true' };
  // The account fails to load on each attempt, so the redirect must neither depend on the account
  // nor be repeated because of the failure.
  await backOffice.mockResponse('AuthClient.getAccountOrContactInfo', 'serverError', { every: true });
  await backOffice.openApp(page, '/dashboard', { as: 'individual', language: 'en', storage });
  await expect(page).toHaveURL(/#\/services\/1$/);
  await page.getByRole('tab', { name: 'My Account' }).click();
  // The stored address was used up by the first redirect. If it were still in effect, this tap
  // would lead to `/services/1` again.
  await expect(page).toHaveURL(/#\/dashboard$/);
});
