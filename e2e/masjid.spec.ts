import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { Form } from './form';

const dialog = (page: Page) => page.locator('app-dialog-module');
const noon = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/;

async function describeWorker(form: Form) {
  await form.turn('Region', 'Al Marsa');
  await form.pick('Mosque', 'Al Noor Mosque - Al Marsa');
  await form.type({
    'Plot Number': '214-7',
    'Second Party Email Address': 'worker@example.com',
    'Second Party Name': 'Bilal Khan',
    'Second Party Passport No.': 'N7654321',
    'Second Party Address': 'Al Marsa, 12th street',
    'Second Party Mobile Number': '0507654321',
    'Second Party Job Title': 'Imam',
    'Monthly Income': '4200',
  });
  await form.pick('Second Party Nationality', 'Jordan');
  await form.date('Mosque Joining Date');
}

const worker = {
  plotNumber: '214-7',
  emailOfSecondParty: 'worker@example.com',
  secondParty: 'Bilal Khan',
  passportNumberForSecondParty: 'N7654321',
  addressOfSecondParty: 'Al Marsa, 12th street',
  mobileNumberOfSecondParty: '0507654321',
  jobTitleOfSecondParty: 'Imam',
  monthlyIncome: '4200',
  region: expect.any(String),
  mosque: expect.any(String),
  nationalityOfSecondParty: expect.any(String),
  mosqueJoiningDate: expect.stringMatching(noon),
};

test.describe('a contract with a mosque worker', () => {
  const client = 'NewMasjidWorkerContractClient';
  const stored = '/auth/dashboard/masjid-worker-contracts-new-contract';

  test('is requested, and the next one starts empty', async ({ office, page }) => {
    await office.open(page, '/services/forms/7/21/new-contract', { as: 'donor', language: 'en' });
    const form = new Form(page);
    await describeWorker(form);
    await expect(form.field('Mosque Type')).toHaveValue('Friday mosque');
    await form.turn('Region', 'Al Waha');
    await expect(form.field('Mosque Type')).toHaveValue('');
    await form.submit();
    expect(await office.calls(`${client}.createOrModifyOrRenewRequest`)).toHaveLength(0);

    await describeWorker(form);
    await form.turn('Residence Renewal For', 'New contract');
    await form.attach('Mosque Sponsorship Document', 'sponsor.pdf', 'more.pdf');
    await form.attach('Test Result', 'test.pdf');
    await form.attach('Administrative Interviews Form', 'interview.pdf');
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await office.calls(`${client}.createOrModifyOrRenewRequest`);
    expect(body).toMatchObject({
      ...worker,
      donor: 'فاطمة الهاشمي',
      nationalityOfRequester: expect.any(String),
      requestType: 266990000,
      documents: Array(4).fill(expect.any(String)),
    });
    expect(body).not.toHaveProperty('previousDocuments');

    await form.startAnother();
    await expect(form.field('Second Party Name')).toHaveValue('');
    await expect(form.field('Donor')).toHaveValue('فاطمة الهاشمي');
  });

  test('is corrected with its mosque and its documents', async ({ office, page }) => {
    await office.open(page, `${stored}/CONTRACT-RETURNED/update`, { as: 'donor', language: 'en' });
    const form = new Form(page);
    await expect(page.getByText('Please attach a clearer copy')).toBeVisible();
    await expect(form.form.getByRole('button', { name: 'Mosque Al Noor Mosque' })).toBeVisible();
    await expect(form.field('Mosque Type')).toHaveValue('Friday mosque');
    await expect(form.form.getByText('Add New Contract')).toHaveCount(0);
    await form.type({ 'Monthly Income': '5000' });
    await form.attach('Test Result', 'test.pdf');
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body, path }] = await office.calls(`${client}.reviewRequest`);
    expect(path).toMatch(/CONTRACT-RETURNED$/);
    expect(Object.keys(body as object)).not.toContain('donor');
    expect(body).toMatchObject({
      id: expect.any(String),
      mosque: expect.any(String),
      region: expect.any(String),
      monthlyIncome: '5000',
      idNumber: expect.any(String),
      documents: Array(4).fill(expect.any(String)),
    });
  });

  test('is signed in its preview', async ({ office, page }) => {
    const number = await office.request(client, { account: 'donor', state: 'execution' });
    await office.open(page, `${stored}/${number}/preview`, { as: 'donor', language: 'en' });
    const form = new Form(page);
    const signed = form.form.locator('.velmo-field').filter({ hasText: 'Add New Contract' });
    await expect(dialog(page)).toContainText('download the new contract');
    await dialog(page).getByRole('button').first().click();
    await expect(signed).toBeInViewport();
    await expect(form.field('Second Party Name')).toBeDisabled();

    await form.submit();
    await expect(dialog(page)).toContainText('download the new contract');
    await dialog(page).getByRole('button').first().click();
    await form.attach('Add New Contract', 'signed.pdf');
    await form.submit();
    await expect(page.locator('ion-toast')).toContainText('only one contract');
    await signed.getByRole('button', { name: `Remove button ${number}.pdf` }).click();
    expect(await office.calls('DocumentsClient.deleteAttachment')).toHaveLength(0);

    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await office.calls(`${client}.updateAttachement`);
    expect(body).toEqual({ requesterId: expect.any(String), documents: [expect.any(String)] });
    expect(await office.calls('DocumentsClient.deleteAttachment')).toHaveLength(1);
  });

  test('is only shown in any other preview', async ({ office, page }) => {
    await office.open(page, `${stored}/CONTRACT-PROGRESS/preview`, { as: 'donor', language: 'en' });
    const form = new Form(page);
    await expect(form.field('Second Party Name')).toBeDisabled();
    await expect(form.form.getByRole('button', { name: 'Submit' })).toHaveCount(0);
    await expect(dialog(page)).toHaveCount(0);
  });
});
