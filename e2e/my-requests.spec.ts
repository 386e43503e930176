/*
 * Follows a visitor who looks up requests by phone number and a one-time code. `findRequests` goes
 * through the lookup, and the rows then depend on that code still being valid. The tests cover
 * paging, an expired code, a wrong code and leaving the page, which has to drop the results.
 */
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, findRequests } from './form';

test('a visitor can view the requests for their phone number until the one-time code expires', async ({
  backOffice,
  page,
}) => {
  const mobile = '0507654321';
  // Eleven requests fill one page of ten and leave one row for the second page.
  for (let count = 0; count < 11; count++)
    await backOffice.createRequest('CasesClient', { values: { mobileNumber: mobile } });
  await backOffice.openApp(page, '/my-requests', { language: 'en' });
  await findRequests(page, backOffice, mobile);
  const rows = page.locator('app-request-row');
  await expect(rows).toHaveCount(10);
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(rows).toHaveCount(1);
  await backOffice.mockResponse('AnonymousRequestClient.getSubmittedServices', 'serverError');
  await page.getByRole('button', { name: 'Previous' }).click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  // The code expires between the failed call and the retry, so the retry has to report the expiry
  // instead of repeating the general error.
  await backOffice.runCommand('expireCode', { address: mobile });
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(dialog(page)).toContainText('expired');
  await closeDialog(page);
  await expect(page).toHaveURL(/#\/home$/);

  await navigate(page, '/my-requests');
  await findRequests(page, backOffice, mobile);
  await expect(rows).toHaveCount(10);
  await navigate(page, '/settings');
  await navigate(page);
  // Waits for the empty search form first, because a count of zero would also pass before the page
  // is shown.
  await expect(page.getByRole('button', { name: 'Service Type Select' })).toBeVisible();
  await expect(rows, 'the next user of the device does not see the requests').toHaveCount(0);
  await backOffice.mockResponse('AnonymousRequestClient.createOTP', 'emptyBody');
  await findRequests(page, backOffice, mobile, '000000');
  await expect(page.getByText('Wrong Otp number')).toBeVisible();
  await page.locator('ion-modal').getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL(/#\/home$/);
});

test('a visitor sees the found requests even if the response contains an error ID', async ({ backOffice, page }) => {
  // The items and an `errorId` arrive together, and the error must not hide the items.
  const body = { items: [{ requestNumber: 'V-100001' }], totalCountRecords: 1, errorId: '4' };
  await backOffice.mockResponse('AnonymousRequestClient.getSubmittedServices', { body });
  await backOffice.openApp(page, '/my-requests', { language: 'en' });
  await findRequests(page, backOffice, '0507654321');
  await expect(page.locator('app-request-row')).toContainText('V-100001');
});
