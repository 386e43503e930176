/*
 * Checks that requests submitted by a member of an organisation keep that member's details when
 * others open them. Each request is created in the back office for the account member and then
 * opened by its number, mostly as charity. The fatwa request is also corrected, to see which
 * applicant the new body names.
 */
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const fatwa = '/auth/dashboard/individuals/fatwa-request-request-personal-fatwa';
const event = '/auth/dashboard/charity/request-to-hold-a-charitable-event';
const tent = '/auth/dashboard/charity/request-to-issue-a-tent-permit';

test('a request of an organisation shows the name of the member who has submitted it', async ({ backOffice, page }) => {
  const form = new Form(page);
  const applicant = {
    questionerName: 'Laila',
    phoneNumber: '0501112223',
    email: 'laila@example.com',
    gender: undefined,
  };
  const client = 'PersonalFatwaClient';
  const fatwaNumber = await backOffice.createRequest(client, {
    account: 'member',
    values: applicant,
    state: 'returned',
  });
  // The reader differs from the submitter, so details filled in from the signed-in account would
  // show the wrong person and fail the checks below.
  await backOffice.openApp(page, `${fatwa}/${fatwaNumber}/update`, { as: 'charity', language: 'en' });
  await expect(form.field("Questioner's name")).toHaveValue('Laila');
  await expect(form.field("Questioner's name")).toBeDisabled();
  await expect(form.field('Mobile Number')).toHaveValue('0501112223');
  await form.fill({ City: 'Karsa' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${client}.reviewRequest`);
  expect(body).toMatchObject({ questionerName: 'Laila', phoneNumber: '0501112223', email: 'laila@example.com' });

  const eventNumber = await backOffice.createRequest('RequestToIssueNewPermitHoldCharityEventClient', {
    account: 'member',
  });
  await backOffice.openApp(page, `${event}/${eventNumber}/preview`, { as: 'charity', language: 'en' });
  await expect(form.field('Applicant')).toHaveValue('ليلى الزعابي');

  const mealsNumber = await backOffice.createRequest('RequestForIssuingTentPermitClient', { account: 'member' });
  // Both readers must see the same name, so it cannot depend on who is signed in.
  for (const reader of ['charity', 'member'] as const) {
    await backOffice.openApp(page, `${tent}/${mealsNumber}/preview`, { as: reader, language: 'en' });
    await expect(form.field('Applicant Name')).toHaveValue('ليلى الزعابي');
  }
});
