/*
 * Sends one request from two browser pages, `page` and `elsewhere`, and checks that the later or
 * repeated press neither overwrites what was sent nor creates it twice. The tests open and fill
 * both forms before either is submitted, because a form counts as outdated only if the request
 * changes after it was opened. Dialogs show what each sender is told, and the calls recorded by
 * `office` show what reached the back office. The table `cases` feeds the first test, and its
 * travel permit entry is used again by the second.
 */
import type { Route } from '@playwright/test';
import type { AccountName } from '../backoffice/data/people';
import type { State } from '../backoffice/requests';
import { expect, test } from './fixtures';
import { closeDialog, dialog, Form, uploads } from './form';

const TRAVEL = 'RequestToIssueATravelPermitClient';

interface Case {
  client: string;
  state: State;
  /**
   * Builds the part of the path after /auth/dashboard/, so it must not start with a slash.
   */
  address: (number: string) => string;
  /** The operation that takes it. */
  taken: string;
  /**
   * Pairs in the order of sending: the first account uses `page`, the second uses `elsewhere`.
   */
  people: [AccountName, AccountName][];
  /**
   * Must leave `text` somewhere the list of unsent entries shows it, because the test looks there
   * for the second sender's text.
   */
  enter: (form: Form, text: string) => Promise<void>;
}

/**
 * Covers both orders of the two accounts, and one account on two devices.
 */
const ofCharity: Case['people'] = [
  ['charity', 'member'],
  ['member', 'charity'],
  ['charity', 'charity'],
];

const cases: Record<string, Case> = {
  correction: {
    client: TRAVEL,
    state: 'returned',
    address: (number) => `request-to-issue-a-travel-permit/${number}/update`,
    taken: 'reviewRequest',
    people: ofCharity,
    async enter(form, text) {
      await form.type({ 'City Name': text });
      await form.form.getByRole('checkbox').check();
    },
  },
  report: {
    client: 'RequestToIssueNewPermitHoldCharityEventClient',
    state: 'execution',
    address: (number) => `request-to-hold-a-charitable-event/${number}/preview`,
    taken: 'review',
    people: ofCharity,
    // The revenues are the same on both devices, so the file name, such as Amman.pdf, tells the
    // two entries apart.
    async enter(form, text) {
      await form.type({ Revenues: '700' });
      await form.attach('Financial Report', `${text}.pdf`);
    },
  },
  'signed contract': {
    client: 'NewMasjidWorkerContractClient',
    state: 'execution',
    address: (number) => `masjid-worker-contracts-new-contract/${number}/preview`,
    taken: 'updateAttachement',
    people: [['donor', 'donor']],
    async enter(form, text) {
      // This form opens with a dialog, which has to go before the buttons behind it can be
      // clicked.
      await closeDialog(form.page);
      await form.form.getByRole('button', { name: /^Remove/ }).click();
      await form.attach('Add New Contract', `${text}.pdf`);
    },
  },
};

// Triples the timeout of the tests in this file, which work with two pages each.
test.slow();

// Yields seven tests: three pairs for the correction, three for the report and one for the signed
// contract.
for (const [name, { client, state, address, taken, people, enter }] of Object.entries(cases))
  for (const [first, second] of people)
    test(`a ${name} of ${second} goes over none that ${first} has sent elsewhere`, async ({
      office,
      page,
      elsewhere,
    }) => {
      const number = await office.request(client, { account: first, state });
      const forms = [new Form(page), new Form(elsewhere)];
      // Both pages open the same request number here, so the second form is out of date as soon as
      // the first is submitted.
      for (const [index, as] of [first, second].entries()) {
        await office.open(forms[index].page, `/auth/dashboard/${address(number)}`, { as, language: 'en' });
        await enter(forms[index], ['Nairobi', 'Amman'][index]);
      }
      for (const { page } of forms) await expect(dialog(page)).toHaveCount(0);
      await forms[0].submit();
      await expect(dialog(page)).toContainText('Request Number');

      await forms[1].submit();
      await expect(dialog(elsewhere)).toContainText('has been updated since you opened it');
      await closeDialog(elsewhere);
      await expect(elsewhere.getByRole('heading', { name: 'Your unsent entries' })).toBeInViewport();
      // Amman is what index 1 entered. Nairobi here would mean that the first sender's entry is
      // shown as unsent.
      await expect(elsewhere.locator('app-facts').first()).toContainText('Amman');
      await expect(forms[1].form.getByRole('button', { name: 'Submit' })).toHaveCount(0);
      expect(await office.calls(`${client}.${taken}`)).toHaveLength(1);
    });

test('a paper that is taken out on one device stays for whoever sends from another', async ({
  office,
  page,
  elsewhere,
}) => {
  const number = await office.request(TRAVEL, { account: 'charity', state: 'returned' });
  const forms = [new Form(page), new Form(elsewhere)];
  // Both devices load the request while it still has its paper, so the removal below exists only
  // in the first form.
  for (const form of forms)
    await office.open(form.page, `/auth/dashboard/${cases['correction'].address(number)}`, {
      as: 'charity',
      language: 'en',
    });
  await forms[0].form.getByRole('button', { name: /^Remove button .*pdf/ }).click();
  await forms[0].attach('Travel permit or decision', 'clearer.pdf');
  await cases['correction'].enter(forms[1], 'Amman');
  await forms[1].submit();
  await expect(dialog(elsewhere)).toContainText('Request Number');
  const [{ body }] = await office.calls(`${TRAVEL}.reviewRequest`);
  expect(body).toMatchObject({ documents: uploads(1) });
  // The first device has not sent anything yet, so taking the paper out there must not have
  // deleted it.
  expect(await office.calls('DocumentsClient.deleteAttachment')).toEqual([]);

  // it has come back since: what stands on the first device is of no use, but can be read
  await office.move(number, 'returned', 'Is there a stamp?');
  // The request is in the state 'returned' again, just as when this form was opened, and must
  // still be refused. Comparing states alone would not notice the change.
  await forms[0].form.getByRole('checkbox').check();
  await forms[0].submit();
  await expect(dialog(page)).toContainText('has been updated since you opened it');
  await closeDialog(page);
  await expect(page.locator('.velmo-form-title')).toBeFocused();
  await expect(page.locator('.velmo-form-title')).toHaveAccessibleDescription('Is there a stamp?');
  await expect(page.locator('app-facts').first()).toContainText('clearer.pdf');
  // The form now holds what the other device sent, while the refused entries are listed apart from
  // it.
  await expect(forms[0].field('City Name')).toHaveValue('Amman');

  // the paper goes with the press that sends, and only once
  await forms[0].form.getByRole('button', { name: /^Remove button .*pdf/ }).click();
  await forms[0].attach('Travel permit or decision', 'stamped.pdf');
  await forms[0].form.getByRole('checkbox').check();
  // The fault hits one call: the next press goes through without anything being reset.
  await office.fault(`${TRAVEL}.reviewRequest`, 'failed');
  await forms[0].submit();
  await expect(dialog(page)).toContainText('An unexpected error');
  await closeDialog(page);
  await forms[0].submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Of the presses on the first device, one was refused, one failed and one succeeded, and
  // together they deleted one paper.
  expect(await office.calls('DocumentsClient.deleteAttachment')).toHaveLength(1);
});

test('of two colleagues who give one permit back, the second hears that it is done, and the first that it has arrived', async ({
  office,
  page,
  elsewhere,
}) => {
  const forms = [new Form(page), new Form(elsewhere)];
  for (const [index, as] of (['charity', 'member'] as const).entries()) {
    const form = forms[index];
    await office.open(form.page, '/services/forms/6/17/cancel-event', { as, language: 'en' });
    await form.type({ 'Permit Number': 'CHARITY-EVENT-APPROVED' });
    await form.form.getByRole('button', { name: 'Search' }).click();
    await form.type({ 'Reason for cancellation': 'The hall is closed.' });
  }
  const send = async (form: Form) => {
    await form.submit();
    await dialog(form.page).getByRole('button', { name: 'Confirm' }).click();
  };
  // Lets the request reach the server but drops the answer, so the sender sees an error although
  // the request was taken.
  const lose = (route: Route) => route.fetch().then(() => route.abort());
  await page.route(/requesttocancelapermittoholdacharitable$/i, lose, { times: 1 });
  await send(forms[0]);
  await expect(dialog(page)).toContainText('Error');
  await closeDialog(page);

  await send(forms[1]);
  await expect(dialog(elsewhere)).toContainText('not approved yet');
  await closeDialog(elsewhere);
  await expect(forms[1].field('Reason for cancellation')).toHaveValue('The hall is closed.');
  // Repeats the press whose answer was lost. It must report success without creating a second
  // request, so the count below stays at one.
  await send(forms[0]);
  await expect(dialog(page)).toContainText('successfully');
  expect(await office.calls('RequestToCancelAPermitToHoldACharitableClient.createOrModifyOrRenewRequest')).toHaveLength(
    1,
  );
});
