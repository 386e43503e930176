import { expect, test } from './fixtures';
import { closeDialog, dialog } from './form';

const portal = [
  ['/privacy-security-policy', 'getCopyRightsContent', 'Personal data'],
  ['/terms-conditions', 'getPolicyContent', 'Using the app'],
];

for (const [path, operation, title] of portal)
  test(`a policy comes from the portal, and stays when it cannot be read again: ${path}`, async ({ office, page }) => {
    await office.open(page, path, { language: 'en' });
    await expect(page.getByRole('heading', { name: title })).toBeVisible();

    await office.fault(`PortalContentClient.${operation}`, 'failed');
    await page.getByRole('tab', { name: 'Home' }).click();
    await page.goBack();
    await expect(dialog(page)).toContainText('unexpected error');
    await closeDialog(page);
    await expect(page.getByRole('heading', { name: title })).toBeVisible();
    expect(await office.calls(`PortalContentClient.${operation}`)).toHaveLength(2);
  });
