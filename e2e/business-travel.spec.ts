/*
 * Drives the travel permit form of a charity, first as a new request and then as one that was
 * returned for correction. The tests work through `Form`, count the employee cards with
 * `delegates`, and finally compare the recorded backend calls with what was entered. The new
 * request collects the rejections on its way: wrong dates, a missing, repeated or surplus
 * employee, and an unchecked box. The corrections look at what is sent when an employee is
 * selected twice or replaced while the backend fails.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { anyDate, anyFileIds, closeDialog, dialog, Form } from './form';

const API_CLIENT = 'RequestToIssueATravelPermitClient';
const charity = { as: 'charity', language: 'en' } as const;

// Triples the timeout of the tests in this file, which go through long forms with several submits.
test.slow();

const delegates = (page: Page) => page.locator('app-rows .velmo-card');

/**
 * Without a name it presses the button with whatever the dropdown holds, which is how the test
 * provokes the message about necessary fields.
 */
async function addDelegate(form: Form, name?: string) {
  if (name) await form.selectInDropdown('Full Name', name);
  await form.clickButton('Add New Visitor');
}

test('a charity requests a travel permit for four employees', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/24/request-business-travel', charity);
  const form = new Form(page);
  await expect(form.field('Foundation/Association')).toBeDisabled();
  await form.selectInDropdown('Country Name', 'Kenya');
  await form.fill({ 'City Name': 'Nairobi', 'The purpose from the visit': 'A school' });
  await form.setDate('Starting visiting date');
  await form.setDate('Ending visiting date');
  // Selects a start date after the end date, which the form must reject. Also selects the day, because today can be
  // 29 February.
  const year = new Date().getFullYear();
  await form.setDate('Starting visiting date', '1', String(year + 2));
  await form.submit();
  await expect(form.root.locator('.velmo-error').filter({ hasText: /date/i })).toBeVisible();
  // In 2025, for example, the start is now in 2027 and the end moves to 2028, so the order is
  // right again.
  await form.setDate('Ending visiting date', '1', String(year + 3));
  await form.attachFiles('Travel permit or decision', 'decision.pdf');
  await form.root.getByRole('checkbox').check();
  await form.submit();
  // The message of the first submit may still be closing.
  await expect(page.getByText('Please fill at least one Visitor').last()).toBeVisible();

  await addDelegate(form);
  await expect(page.getByText('Please fill in the necessary fields to add Visitor')).toBeVisible();
  await form.selectInDropdown('Full Name', 'Mariam Al Kaabi');
  // The unchecked box makes this submit fail, but the selected employee must still move into the
  // list. That is why adding her again below counts as a duplicate.
  await form.root.getByRole('checkbox').uncheck();
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  await expect(delegates(page), 'the submit has added the selected employee to the list').toHaveCount(1);
  await form.root.getByRole('checkbox').check();
  await addDelegate(form, 'Mariam Al Kaabi');
  await expect(page.getByText('This Vistor was already added')).toBeVisible();
  // Empties the dropdown after the rejected duplicate, so that the next names start from no
  // selection.
  await form.root.getByRole('button', { name: 'Full Name' }).click();
  await page.getByRole('button', { name: 'Clear', exact: true }).click();
  await expect(form.root.getByRole('button', { name: 'Full Name' })).toHaveText('Select');
  // One employee is already in the list, so these three bring it to the limit of 4.
  for (const name of ['Khalid Al Nuaimi', 'Hind Al Mazrouei', 'Omar Al Hammadi']) await addDelegate(form, name);
  await expect(page.getByText('The limit for adding a visiting delegation 4')).toBeVisible();
  await expect(delegates(page)).toHaveCount(4);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');

  // This is the first recorded call, so a rejected submit that had reached the backend would show
  // up here with fewer than four employees.
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.createOrModifyOrRenewRequest`);
  expect(body).toMatchObject({
    association: 'جمعية الواحة الخيرية',
    countryName: 266990002,
    employee: [0, 1, 2, 3].map((id) => ({ id, fullName: expect.any(String), isNew: true })),
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    time: expect.stringMatching(/^\d\d:\d\d[AP]M$/),
    documents: anyFileIds(1),
    previousDocuments: [],
  });
  expect(body).toHaveProperty('endingVisitingDate', anyDate);
});

test('a selected employee who is already in the list does not prevent the submit', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/auth/dashboard/request-to-issue-a-travel-permit/TRAVEL-RETURNED/update', charity);
  const form = new Form(page);
  await form.selectInDropdown('Full Name', 'Mariam Al Kaabi');
  await form.root.getByRole('checkbox').check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.reviewRequest`);
  // The array must have exactly one entry, so the employee who is both listed and selected may not
  // be sent twice.
  expect(body).toMatchObject({ employee: [{ fullName: expect.any(String) }] });
});

test('a charity replaces an employee in a travel permit request that was returned for correction', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/auth/dashboard/request-to-issue-a-travel-permit/TRAVEL-RETURNED/update', charity);
  const form = new Form(page);
  await expect(delegates(page)).toHaveText(/Mariam Al Kaabi/);
  await addDelegate(form, 'Layla Al Zaabi');
  // The new employee was added after the existing one, so the first card is still the one to
  // remove. The check below needs a single remaining card, because `toHaveText` with one pattern
  // does not accept several elements.
  await delegates(page).first().getByRole('button').click();
  await closeDialog(page);
  await expect(delegates(page)).toHaveText(/Layla Al Zaabi/);
  await form.root.getByRole('checkbox').check();
  // The app deletes the removed employee before it submits the correction. If the deletion fails, the app submits the
  // correction nevertheless, and repeats the deletion with the next submit.
  await backOffice.mockResponse(`${API_CLIENT}.deletBoardOfEmployee`, 'serverError');
  await backOffice.mockResponse(`${API_CLIENT}.reviewRequest`, 'serverError');
  await form.submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  expect(await backOffice.getCalls(`${API_CLIENT}.reviewRequest`)).toHaveLength(1);
  // If only the submit fails, the next submit does not delete the employee again.
  await backOffice.mockResponse(`${API_CLIENT}.reviewRequest`, 'serverError');
  await form.submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Three submits lead to two deletions: the first fails, the second submit repeats it
  // successfully, and the third has nothing left to delete.
  expect(await backOffice.getCalls(`${API_CLIENT}.deletBoardOfEmployee`)).toHaveLength(2);
  // The last of the three calls is the one that succeeded.
  const { path, body } = (await backOffice.getCalls(`${API_CLIENT}.reviewRequest`)).at(-1)!;
  expect(path).toContain('TRAVEL-RETURNED');
  expect(body).toMatchObject({
    countryName: 266990000,
    employee: [{ fullName: expect.any(String), isNew: true }],
    documents: anyFileIds(1),
    previousDocuments: [],
  });
  // `toMatchObject` ignores additional keys, so their absence needs its own check.
  for (const key of ['mainRequestId', 'permitNumber']) expect(body).not.toHaveProperty(key);
});
