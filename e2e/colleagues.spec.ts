/*
 * Checks whose name and contact details a form shows when a colleague of the sender opens it. The
 * requests are created for the account member and then opened as charity, some of them also as
 * member. One Form serves all the pages in turn. The returned request is also submitted, to
 * compare the body that reaches the API.
 */
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const fatwa = '/auth/dashboard/individuals/fatwa-request-request-personal-fatwa';
const event = '/auth/dashboard/charity/request-to-hold-a-charitable-event';
const tent = '/auth/dashboard/charity/request-to-issue-a-tent-permit';
const quran = '/auth/dashboard/individuals/request-for-quran-or-department-publications';

test('a request of an organisation names its sender, whoever of his colleagues reads or corrects it', async ({
  office,
  page,
}) => {
  const form = new Form(page);
  const asked = { questionerName: 'Laila', phoneNumber: '0501112223', email: 'laila@example.com', gender: undefined };
  const client = 'PersonalFatwaClient';
  const question = await office.request(client, { account: 'member', values: asked, state: 'returned' });
  await office.open(page, `${fatwa}/${question}/update`, { as: 'charity', language: 'en' });
  await expect(form.field("Questioner's name")).toHaveValue('Laila');
  await expect(form.field("Questioner's name")).toBeDisabled();
  await expect(form.field('Mobile Number')).toHaveValue('0501112223');
  // Only the city is typed. The name, phone number and email in the body must therefore come from
  // the stored request, not from the account that corrects it.
  await form.type({ City: 'Karsa' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(`${client}.reviewRequest`);
  expect(body).toMatchObject({ questionerName: 'Laila', phoneNumber: '0501112223', email: 'laila@example.com' });

  const held = await office.request('RequestToIssueNewPermitHoldCharityEventClient', { account: 'member' });
  await office.open(page, `${event}/${held}/preview`, { as: 'charity', language: 'en' });
  await expect(form.field('Applicant')).toHaveValue('ليلى الزعابي');

  // only the list of requests names the sender of these
  const meals = await office.request('RequestForIssuingTentPermitClient', { account: 'member' });
  // The sender and the colleague must see the same name, so it cannot simply be that of the
  // reader.
  for (const reader of ['charity', 'member'] as const) {
    await office.open(page, `${tent}/${meals}/preview`, { as: reader, language: 'en' });
    await expect(form.field('Applicant Name')).toHaveValue('ليلى الزعابي');
  }

  // and these say nothing of him
  const copies = await office.request('RequestForQuranClient', { account: 'member' });
  await office.open(page, `${quran}/${copies}/preview`, { as: 'member', language: 'en' });
  await expect(form.field('Applicant Name')).toHaveValue('ليلى الزعابي');
  await office.open(page, `${quran}/${copies}/preview`, { as: 'charity', language: 'en' });
  // Wait for a field that does appear. On a page that is still loading, the count of 0 below would
  // pass at once and prove nothing.
  await expect(form.field('City')).toBeVisible();
  await expect(form.field('Applicant Name')).toHaveCount(0);
});
