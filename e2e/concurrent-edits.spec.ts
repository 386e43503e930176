import type { Route } from '@playwright/test';
import type { AccountName } from '../backoffice/data/accounts';
import type { RequestState } from '../backoffice/requests';
import { expect, test } from './fixtures';
import { anyFileIds, closeDialog, dialog, Form } from './form';

const TRAVEL = 'RequestToIssueATravelPermitClient';

interface EditCase {
  apiClient: string;
  state: RequestState;
  getPath: (number: string) => string;
  /** Name of the API operation that submits the form. */
  operation: string;
  accounts: [AccountName, AccountName][];
  fillForm: (form: Form, text: string) => Promise<void>;
}

const charityAccounts: EditCase['accounts'] = [
  ['charity', 'member'],
  ['member', 'charity'],
  ['charity', 'charity'],
];

const editCases: Record<string, EditCase> = {
  correction: {
    apiClient: TRAVEL,
    state: 'returned',
    getPath: (number) => `request-to-issue-a-travel-permit/${number}/update`,
    operation: 'reviewRequest',
    accounts: charityAccounts,
    async fillForm(form, text) {
      await form.fill({ 'City Name': text });
      await form.root.getByRole('checkbox').check();
    },
  },
  report: {
    apiClient: 'RequestToIssueNewPermitHoldCharityEventClient',
    state: 'execution',
    getPath: (number) => `request-to-hold-a-charitable-event/${number}/preview`,
    operation: 'review',
    accounts: charityAccounts,
    async fillForm(form, text) {
      await form.fill({ Revenues: '700' });
      await form.attachFiles('Financial Report', `${text}.pdf`);
    },
  },
  'signed contract': {
    apiClient: 'NewMasjidWorkerContractClient',
    state: 'execution',
    getPath: (number) => `masjid-worker-contracts-new-contract/${number}/preview`,
    operation: 'updateAttachement',
    accounts: [['donor', 'donor']],
    async fillForm(form, text) {
      await closeDialog(form.page);
      await form.root.getByRole('button', { name: /^Remove/ }).click();
      await form.attachFiles('Add New Contract', `${text}.pdf`);
    },
  },
};

test.slow();

for (const [name, { apiClient, state, getPath, operation, accounts, fillForm }] of Object.entries(editCases))
  for (const [first, second] of accounts)
    test(`after the account "${first}" has submitted a ${name}, the account "${second}" cannot submit another one for the same request`, async ({
      backOffice,
      page,
      otherDevice,
    }) => {
      const number = await backOffice.createRequest(apiClient, { account: first, state });
      const forms = [new Form(page), new Form(otherDevice)];
      for (const [index, as] of [first, second].entries()) {
        await backOffice.openApp(forms[index].page, `/auth/dashboard/${getPath(number)}`, { as, language: 'en' });
        await fillForm(forms[index], ['Nairobi', 'Amman'][index]);
      }
      for (const { page } of forms) await expect(dialog(page)).toHaveCount(0);
      await forms[0].submit();
      await expect(dialog(page)).toContainText('Request Number');

      await forms[1].submit();
      await expect(dialog(otherDevice)).toContainText('has been updated since you opened it');
      await closeDialog(otherDevice);
      await expect(otherDevice.getByRole('heading', { name: 'Your unsent entries' })).toBeInViewport();
      await expect(otherDevice.locator('app-facts').first()).toContainText('Amman');
      await expect(forms[1].root.getByRole('button', { name: 'Submit' })).toHaveCount(0);
      expect(await backOffice.getCalls(`${apiClient}.${operation}`)).toHaveLength(1);
    });

test('a document that a user removes from a form is not deleted from the back office before the submit', async ({
  backOffice,
  page,
  otherDevice,
}) => {
  const number = await backOffice.createRequest(TRAVEL, { account: 'charity', state: 'returned' });
  const forms = [new Form(page), new Form(otherDevice)];
  for (const form of forms)
    await backOffice.openApp(form.page, `/auth/dashboard/${editCases['correction'].getPath(number)}`, {
      as: 'charity',
      language: 'en',
    });
  await forms[0].root.getByRole('button', { name: /^Remove button .*pdf/ }).click();
  await forms[0].attachFiles('Travel permit or decision', 'clearer.pdf');
  await editCases['correction'].fillForm(forms[1], 'Amman');
  await forms[1].submit();
  await expect(dialog(otherDevice)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${TRAVEL}.reviewRequest`);
  expect(body).toMatchObject({ documents: anyFileIds(1) });
  expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toEqual([]);

  // The back office returns the request again, so the form on the first device is outdated. The user cannot submit it,
  // but still sees their input.
  await backOffice.setRequestState(number, 'returned', 'Is there a stamp?');
  await forms[0].root.getByRole('checkbox').check();
  await forms[0].submit();
  await expect(dialog(page)).toContainText('has been updated since you opened it');
  await closeDialog(page);
  await expect(page.locator('.velmo-form-title')).toBeFocused();
  await expect(page.locator('.velmo-form-title')).toHaveAccessibleDescription('Is there a stamp?');
  await expect(page.locator('app-facts').first()).toContainText('clearer.pdf');
  await expect(forms[0].field('City Name')).toHaveValue('Amman');

  // The first submit deletes the removed document, but then fails. The second submit must not delete the document
  // again.
  await forms[0].root.getByRole('button', { name: /^Remove button .*pdf/ }).click();
  await forms[0].attachFiles('Travel permit or decision', 'stamped.pdf');
  await forms[0].root.getByRole('checkbox').check();
  await backOffice.mockResponse(`${TRAVEL}.reviewRequest`, 'serverError');
  await forms[0].submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  await forms[0].submit();
  await expect(dialog(page)).toContainText('Request Number');
  expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toHaveLength(1);
});

test('if two colleagues cancel the same permit, only the first cancellation succeeds', async ({
  backOffice,
  page,
  otherDevice,
}) => {
  const forms = [new Form(page), new Form(otherDevice)];
  for (const [index, as] of (['charity', 'member'] as const).entries()) {
    const form = forms[index];
    await backOffice.openApp(form.page, '/services/forms/6/17/cancel-event', { as, language: 'en' });
    await form.fill({ 'Permit Number': 'CHARITY-EVENT-APPROVED' });
    await form.root.getByRole('button', { name: 'Search' }).click();
    await form.fill({ 'Reason for cancellation': 'The hall is closed.' });
  }
  const submitCancellation = async (form: Form) => {
    await form.submit();
    await dialog(form.page).getByRole('button', { name: 'Confirm' }).click();
  };
  const dropResponse = (route: Route) => route.fetch().then(() => route.abort());
  await page.route(/requesttocancelapermittoholdacharitable$/i, dropResponse, { times: 1 });
  await submitCancellation(forms[0]);
  await expect(dialog(page)).toContainText('Error');
  await closeDialog(page);

  await submitCancellation(forms[1]);
  await expect(dialog(otherDevice)).toContainText('not approved yet');
  await closeDialog(otherDevice);
  await expect(forms[1].field('Reason for cancellation')).toHaveValue('The hall is closed.');
  await submitCancellation(forms[0]);
  await expect(dialog(page)).toContainText('successfully');
  expect(
    await backOffice.getCalls('RequestToCancelAPermitToHoldACharitableClient.createOrModifyOrRenewRequest'),
  ).toHaveLength(1);
});
