import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { closeDialog, dialog, Form, noon, uploads } from './form';

const CLIENT = 'RequestToIssueATravelPermitClient';
const charity = { as: 'charity', language: 'en' } as const;

test.slow();

const delegates = (page: Page) => page.locator('app-rows .velmo-card');

async function send(form: Form, name?: string) {
  if (name) await form.pick('Full Name', name);
  await form.form.getByRole('button', { name: 'Add New Visitor' }).click();
}

test('a charity sends up to four employees abroad', async ({ office, page }) => {
  await office.open(page, '/services/forms/6/24/request-business-travel', charity);
  const form = new Form(page);
  await expect(form.field('Foundation/Association')).toBeDisabled();
  await form.pick('Country Name', 'Kenya');
  await form.type({ 'City Name': 'Nairobi', 'The purpose from the visit': 'A school' });
  await form.setDate('Starting visiting date');
  await form.setDate('Ending visiting date');
  // who comes back before he sets out
  const year = new Date().getFullYear();
  await form.setDate('Starting visiting date', String(year + 2));
  await form.submit();
  await expect(form.form.locator('.velmo-error').filter({ hasText: /date/i })).toBeVisible();
  await form.setDate('Starting visiting date', String(year));
  await form.attach('Travel permit or decision', 'decision.pdf');
  await form.form.getByRole('checkbox').check();
  await form.submit();
  await expect(page.getByText('Please fill at least one Visitor')).toBeVisible();

  await send(form);
  await expect(page.getByText('Please fill in the necessary fields to add Visitor')).toBeVisible();
  await form.pick('Full Name', 'Mariam Al Kaabi');
  await form.form.getByRole('checkbox').uncheck();
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  await expect(delegates(page), 'Who is typed stays in the box.').toHaveCount(0);
  await form.form.getByRole('checkbox').check();
  await send(form);
  await expect(delegates(page)).toHaveCount(1);
  await send(form, 'Mariam Al Kaabi');
  await expect(page.getByText('This Vistor was already added')).toBeVisible();
  for (const name of ['Khalid Al Nuaimi', 'Hind Al Mazrouei', 'Omar Al Hammadi']) await send(form, name);
  await expect(page.getByText('The limit for adding a visiting delegation 4')).toBeVisible();
  await expect(delegates(page)).toHaveCount(4);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');

  const [{ body }] = await office.calls(`${CLIENT}.createOrModifyOrRenewRequest`);
  expect(body).toMatchObject({
    association: 'جمعية الواحة الخيرية',
    countryName: 266990002,
    employee: [0, 1, 2, 3].map((id) => ({ id, fullName: expect.any(String), isNew: true })),
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    time: expect.stringMatching(/^\d\d:\d\d[AP]M$/),
    documents: uploads(1),
    previousDocuments: [],
  });
  expect(body).toHaveProperty('endingVisitingDate', noon);
});

test('a returned journey is corrected with its delegation', async ({ office, page }) => {
  await office.open(page, '/auth/dashboard/request-to-issue-a-travel-permit/TRAVEL-RETURNED/update', charity);
  const form = new Form(page);
  await expect(delegates(page)).toHaveText(/Mariam Al Kaabi/);
  await send(form, 'Layla Al Zaabi');
  await delegates(page).first().getByRole('button').click();
  await closeDialog(page);
  await expect(delegates(page)).toHaveText(/Layla Al Zaabi/);
  await form.form.getByRole('checkbox').check();
  // nothing is sent before whoever was taken out is deleted, and he is deleted only once
  await office.fault(`${CLIENT}.deletBoardOfEmployee`, 'failed');
  await form.submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  expect(await office.calls(`${CLIENT}.reviewRequest`)).toEqual([]);
  await office.fault(`${CLIENT}.reviewRequest`, 'failed');
  await form.submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  expect(await office.calls(`${CLIENT}.deletBoardOfEmployee`)).toHaveLength(2);
  const [, { path, body }] = await office.calls(`${CLIENT}.reviewRequest`);
  expect(path).toContain('TRAVEL-RETURNED');
  expect(body).toMatchObject({
    countryName: 266990000,
    employee: [{ fullName: expect.any(String), isNew: true }],
    documents: uploads(1),
    previousDocuments: [],
  });
  for (const key of ['mainRequestId', 'permitNumber']) expect(body).not.toHaveProperty(key);
});

test.describe('at a desk', () => {
  test.use({ hasTouch: false });

  test('whoever is on no list is not left out unheard', async ({ office, page }) => {
    await office.open(page, '/auth/dashboard/request-to-issue-a-travel-permit/TRAVEL-RETURNED/update', charity);
    const form = new Form(page);
    const name = form.form.getByRole('combobox', { name: 'Full Name' });
    await form.form.getByRole('checkbox').check();
    await name.focus();
    await page.keyboard.type('Leila');
    await page.keyboard.press('Tab');
    await form.submit();
    await expect(name).toBeFocused();
    await expect(form.form.locator('.velmo-error')).toHaveText(/^Leila – /);

    // he thinks better of it
    for (const key of ['F4', 'Escape', 'Tab']) await page.keyboard.press(key);
    await expect(form.form.locator('.velmo-error')).toHaveCount(0);
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    expect(await office.calls(`${CLIENT}.reviewRequest`)).toHaveLength(1);
  });
});
