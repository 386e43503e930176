/*
 * Checks what happens when a request changes while somebody still has its form open. Two devices
 * open the same request before either submits; the first submission must succeed, and the second
 * must be refused without losing its input. A table of cases generates these tests for several
 * kinds of request and pairs of accounts. The last tests cover a replaced document, whose deletion
 * must wait for the submission.
 */
import type { Page } from '@playwright/test';
import type { AccountName } from '../backoffice/data/accounts';
import type { RequestState } from '../backoffice/requests';
import { BackOffice, expect, navigate, test } from './fixtures';
import { anyFileIds, closeDialog, dialog, Form } from './form';

const TRAVEL = 'RequestToIssueATravelPermitClient';

/**
 * One kind of form that can be submitted for an existing request, with all that the generated
 * tests need to create, open and fill it.
 */
interface EditCase {
  apiClient: string;
  state: RequestState;
  /**
   * Returns the path below /auth/dashboard/, without a leading slash.
   */
  getPath: (number: string) => string;
  /** Name of the API operation that submits the form. */
  operation: string;
  /**
   * Each pair holds the account that creates the request and submits first, then the account that
   * submits too late.
   */
  accounts: [AccountName, AccountName][];
  /**
   * Must put the text somewhere in the form where it stays readable, as an input value or a file
   * name, because the test looks for it after the refusal.
   */
  fillForm: (form: Form, text: string) => Promise<void>;
}

/**
 * Two colleagues in both orders, and one account on two devices.
 */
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
      // The dialog on this page has to be closed before the form can be used.
      await closeDialog(form.page);
      await form.root.getByRole('button', { name: /^Remove/ }).click();
      await form.attachFiles('Add New Contract', `${text}.pdf`);
    },
  },
};

test.slow();

// The table yields seven tests: three each for the correction and the report, and one for the
// signed contract.
for (const [name, { apiClient, state, getPath, operation, accounts, fillForm }] of Object.entries(editCases))
  for (const [first, second] of accounts)
    test(`after the account "${first}" has submitted a ${name}, the account "${second}" cannot submit another one for the same request`, async ({
      backOffice,
      page,
      otherDevice,
    }) => {
      const number = await backOffice.createRequest(apiClient, { account: first, state });
      const forms = [new Form(page), new Form(otherDevice)];
      // Both forms are opened and filled before either is submitted, so the second one is based on
      // a state that the first submission makes outdated.
      for (const [index, as] of [first, second].entries()) {
        await backOffice.openApp(forms[index].page, `/auth/dashboard/${getPath(number)}`, { as, language: 'en' });
        await fillForm(forms[index], ['Nairobi', 'Amman'][index]);
      }
      // A dialog left open from filling the form could be mistaken for the answer to the
      // submission.
      for (const { page } of forms) await expect(dialog(page)).toHaveCount(0);
      await forms[0].submit();
      await expect(dialog(page)).toContainText('Request Number');

      await forms[1].submit();
      await expect(dialog(otherDevice)).toContainText('has been updated since you opened it');
      await closeDialog(otherDevice);
      // The text content of a form does not include what is typed into its inputs, so their values
      // are added. Amman is found as the city in a correction, but in the file name Amman.pdf in a
      // report.
      const content = await forms[1].root.evaluate((form) =>
        [form.textContent, ...[...form.querySelectorAll('input')].map(({ value }) => value)].join(),
      );
      expect(content, 'input of the second user').toContain('Amman');
      // One call means that the late form was refused without calling the submitting operation.
      expect(await backOffice.getCalls(`${apiClient}.${operation}`)).toHaveLength(1);
    });

test('an old correction cannot be submitted after the department has returned the request again', async ({
  backOffice,
  page,
  otherDevice,
}) => {
  const { getPath, fillForm } = editCases['correction'];
  const number = await backOffice.createRequest(TRAVEL, {
    account: 'charity',
    state: 'returned',
    comment: 'Which city?',
  });
  const forms = [new Form(page), new Form(otherDevice)];
  for (const form of forms) {
    await backOffice.openApp(form.page, `/auth/dashboard/${getPath(number)}`, { as: 'charity', language: 'en' });
    await fillForm(form, 'Nairobi');
  }
  await forms[0].submit();
  await expect(dialog(page)).toContainText('Request Number');
  // The request is now in the state returned again, just as when the second device opened it.
  // Comparing the state alone would not reveal that the form is outdated.
  await backOffice.setRequestState(number, 'returned', 'Which street?');

  await forms[1].submit();
  await expect(dialog(otherDevice)).toContainText('has been updated since you opened it');
  await closeDialog(otherDevice);
  await expect(forms[1].field('City Name')).toHaveValue('Nairobi');
  expect(await backOffice.getCalls(`${TRAVEL}.reviewRequest`)).toHaveLength(1);

  // The app does not ask whether to discard the old correction.
  await navigate(otherDevice, '/dashboard');
  // Opening the request anew must load the new comment instead of bringing back the old form.
  await navigate(otherDevice, `/auth/dashboard/${getPath(number)}`);
  await expect(forms[1].root.getByText('Which street?')).toBeVisible();
});

/** Opens a returned request and replaces its document. */
async function replaceDocumentOfReturnedRequest(backOffice: BackOffice, page: Page): Promise<Form> {
  const number = await backOffice.createRequest(TRAVEL, { account: 'charity', state: 'returned' });
  const url = `/auth/dashboard/${editCases['correction'].getPath(number)}`;
  await backOffice.openApp(page, url, { as: 'charity', language: 'en' });
  const form = new Form(page);
  await form.root.getByRole('button', { name: /^Remove button .*pdf/ }).click();
  await form.attachFiles('Travel permit or decision', 'clearer.pdf');
  await form.root.getByRole('checkbox').check();
  return form;
}

test('a document that a user removes from a returned request is deleted once, when they submit the correction', async ({
  backOffice,
  page,
}) => {
  const form = await replaceDocumentOfReturnedRequest(backOffice, page);
  // Removing the document in the form must not delete it yet, since the user may still leave
  // without submitting.
  expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toEqual([]);

  // The first submission fails and the second succeeds. Over both attempts the document must be
  // deleted exactly once.
  await backOffice.mockResponse(`${TRAVEL}.reviewRequest`, 'serverError');
  await form.submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toHaveLength(1);
  // The last call is the successful one. Its single file id shows that the replacement is sent
  // without the removed document.
  const { body } = (await backOffice.getCalls(`${TRAVEL}.reviewRequest`)).at(-1)!;
  expect(body).toMatchObject({ documents: anyFileIds(1) });
});

test('a user who may not delete documents can submit a correction without a document', async ({ backOffice, page }) => {
  const form = await replaceDocumentOfReturnedRequest(backOffice, page);
  // The refused deletion must not keep the correction from being submitted.
  await backOffice.mockResponse('DocumentsClient.deleteAttachment', { status: 401 });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
});
