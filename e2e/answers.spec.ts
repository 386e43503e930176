/*
 * Drives forms and lists in the browser while chosen API operations give answers that carry no
 * usable data. The first group spoils the account record after a form has been filled, then checks
 * what is submitted and what opens after a reload. The second test walks through saving, deleting,
 * loading and downloading, and expects an error message with nothing changed.
 */
import en from '../public/assets/i18n/en.json' with { type: 'json' };
import { expect, test, turnTo } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const ACCOUNT = 'AuthClient.getAccountOrContactInfo';

// Each entry becomes its own test: the key completes the title and the value is handed to
// office.fault.
for (const [answer, fault] of Object.entries({
  'that is empty': { body: {} },
  'whose members are empty': { body: { emailAddress: null, role: {}, contact: { firstName: null, isDonor: false } } },
  'without content': 'nothing' as const,
  "that is a page of the hotel's": 'hotel' as const,
})) {
  test(`an account record ${answer} takes no applicant from a form, and opens none`, async ({ office, page }) => {
    await office.open(page, '/services/forms/1/1/request-personal-fatwa', { as: 'individual', language: 'en' });
    const form = new Form(page);
    await form.turn('Language', 'English');
    await form.pick('Country', 'Jordan');
    await form.type({ City: 'Karsa', Question: 'Who asks?' });

    // The form is opened and filled before the fault starts, so it has already received a good
    // account record.
    await office.fault(ACCOUNT, fault, { every: true });
    await turnTo(page, '/settings');
    const asked = (await office.calls(ACCOUNT)).length;
    for (const language of ['Arabic', 'English']) await page.getByRole('button', { name: language }).click();
    // Each language click asks for the account again, hence two more calls. Waiting for them
    // ensures that the bad record was requested before the form is submitted.
    await expect.poll(() => office.calls(ACCOUNT)).toHaveLength(asked + 2);
    await turnTo(page);
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await office.calls('PersonalFatwaClient.createOrModifyOrRenewRequest');
    expect(body).toMatchObject({ questionerName: 'أحمد المنصوري', email: 'individual@example.com' });

    await page.reload();
    // After the reload the app has to ask for the account while the fault is on. Changing the hash
    // navigates without another page load.
    await page.evaluate(() => (location.hash = '/services/forms/6/24/request-business-travel'));
    await expect(dialog(page)).toContainText(en['generic-error'].text);
    await expect(page.locator('app-business-travel')).toHaveCount(0);
  });
}

test('a page of the network passes for no answer, and signs nobody out', async ({ office, page }) => {
  const { labels, buttons } = en.forms;
  const form = new Form(page);
  await office.open(page, '/change-password', { as: 'charity', language: 'en' });
  await form.type({
    [labels.currentPassword]: 'Velmo@2025',
    [labels.newPassword]: 'Another#2026',
    [labels.confirmNewPassword]: 'Another#2026',
  });
  await office.fault('IdentityClient.changePassword', 'hotel');
  await page.getByRole('button', { name: buttons.save.label, exact: true }).click();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);

  await turnTo(page, '/dashboard');
  const members = page.locator('app-contacts-view').getByRole('button', { name: /^Delete/ });
  // count() does not wait, so the list must be visible first.
  await expect(members.first()).toBeVisible();
  const count = await members.count();
  await office.fault('AuthClient.deleteOrganizationContactByContactId', 'hotel');
  await members.first().click();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog(page)).toContainText('Error');
  await closeDialog(page);
  await expect(members).toHaveCount(count);

  await office.fault('FridayKhotbaClient.getRequest', 'hotel');
  await turnTo(page, '/friday-sermon');
  await expect(page.getByRole('alert')).toContainText(en['generic-error'].text);

  await turnTo(page, '/faq');
  await turnTo(page, '/friday-sermon');
  await page.getByRole('listitem').getByRole('link').first().click();
  const downloads: unknown[] = [];
  page.on('download', (file) => downloads.push(file));
  await office.fault('DocumentsClient.getImage2', 'hotel');
  await page.getByText('Download File as Word').click();
  const message = page.locator('ion-toast');
  await expect(message).toBeVisible();
  // Waiting until the message has come and gone gives an unwanted download time to start.
  await expect(message).toHaveCount(0);
  expect(downloads).toEqual([]);
});
