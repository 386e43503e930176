/*
 * Checks that the app copes with API responses that arrive but hold no usable data: an empty
 * object, null fields, no content, or the login page of a captive portal. The first block creates
 * one test per kind of response and swaps the account data while a half-filled form is open. The
 * last test goes through a password change, a deletion, a page load and a download in one session.
 * Each mock is registered just before the action that triggers its API call, so the steps before
 * it still get real data.
 */
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const LOAD_ACCOUNT = 'AuthClient.getAccountOrContactInfo';

// Each key completes the test title, and each value is what the mock returns for the account.
for (const [response, mockedResponse] of Object.entries({
  'an empty object': { body: {} },
  'an object with empty properties': {
    body: { emailAddress: null, role: {}, contact: { firstName: null, isDonor: false } },
  },
  'no content': 'noContent' as const,
  'the login page of a captive portal': 'captivePortal' as const,
})) {
  test(`an open form keeps the data of the applicant when the API returns ${response} instead of the account`, async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, '/services/forms/1/1/request-personal-fatwa', { as: 'individual', language: 'en' });
    const form = new Form(page);
    await form.selectInPicker('Language', 'English');
    await form.selectInDropdown('Country', 'Jordan');
    await form.fill({ City: 'Karsa', Question: 'Who asks?' });

    // The mock starts after the app has loaded the account once, so there is good data to lose.
    // With `every` it also answers the call after the reload at the end.
    await backOffice.mockResponse(LOAD_ACCOUNT, mockedResponse, { every: true });
    await navigate(page, '/settings');
    const getCallCount = async () => (await backOffice.getCalls(LOAD_ACCOUNT)).length;
    // Opening the app has already loaded the account, so only an increase over this count proves a
    // new call.
    const previousCallCount = await getCallCount();
    // Changing the language makes the app load the account again. English comes last because the
    // form is operated through its English labels.
    for (const language of ['Arabic', 'English']) await page.getByRole('button', { name: language }).click();
    await expect.poll(getCallCount).toBeGreaterThan(previousCallCount);
    await navigate(page);
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await backOffice.getCalls('PersonalFatwaClient.createOrModifyOrRenewRequest');
    // The name and email were not typed into the form. They come from the account, so they show
    // that the bad response did not overwrite it.
    expect(body).toMatchObject({ questionerName: 'أحمد المنصوري', email: 'individual@example.com' });

    // A reload discards the account kept in memory, so the app now has only the bad response and
    // must show an error instead of a form.
    await page.reload();
    await expect(page.getByRole('alert')).toContainText(en['generic-error'].text);
    await expect(form.root).toHaveCount(0);
  });
}

test('the app shows an error if a captive portal responds with its login page instead of data', async ({
  backOffice,
  page,
}) => {
  const { labels, buttons } = en.forms;
  const form = new Form(page);
  await backOffice.openApp(page, '/change-password', { as: 'charity', language: 'en' });
  await form.fill({
    [labels.currentPassword]: 'Velmo@2025',
    [labels.newPassword]: 'Another#2026',
    [labels.confirmNewPassword]: 'Another#2026',
  });
  await backOffice.mockResponse('IdentityClient.changePassword', 'captivePortal');
  await page.getByRole('button', { name: buttons.save.label, exact: true }).click();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);

  await navigate(page, '/dashboard');
  const members = page.locator('app-contacts-view').getByRole('button', { name: /^Delete/ });
  await expect(members.first()).toBeVisible();
  // Counted before the failed deletion, so that the check below can prove that no member vanished
  // from the list.
  const count = await members.count();
  await backOffice.mockResponse('AuthClient.deleteOrganizationContactByContactId', 'captivePortal');
  await members.first().click();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog(page)).toContainText('Error');
  await closeDialog(page);
  await expect(members).toHaveCount(count);

  await backOffice.mockResponse('FridayKhotbaClient.getRequest', 'captivePortal');
  await navigate(page, '/friday-sermon');
  await expect(page.getByRole('alert')).toContainText(en['generic-error'].text);

  // The mock above answered a single call. Leaving the page and coming back loads the list again,
  // this time with real entries to open.
  await navigate(page, '/faq');
  await navigate(page, '/friday-sermon');
  await page.getByRole('listitem').getByRole('link').first().click();
  // The listener must exist before the click, or an early download would go unnoticed.
  const downloads: unknown[] = [];
  page.on('download', (file) => downloads.push(file));
  await backOffice.mockResponse('DocumentsClient.getImage2', 'captivePortal');
  await page.getByText('Download File as Word').click();
  const message = page.locator('ion-toast');
  await expect(message).toBeVisible();
  // Waiting until the message has gone also leaves time for an unwanted download to start before
  // the list is checked.
  await expect(message).toHaveCount(0);
  expect(downloads).toEqual([]);
});
