/*
 * Takes a charity through its dealings with charities abroad: registering one with its board,
 * changing it, and starting, renewing, reporting on and ending a cooperation with it. Each test
 * fills in a form, sends it and then compares the body that reached the back office, since much of
 * what matters cannot be seen on the page. A cooperation carries the data of its charity along, so
 * many tests make the reading of that charity fail or wait. Calls are read after the dialog with
 * the request number has appeared, because the request has been answered by then.
 */
import type { Page } from '@playwright/test';
import { identifier } from '../backoffice/text';
import { expect, test, turnTo } from './fixtures';
import { closeDialog, dialog, Form, uploads } from './form';

/**
 * The two clients whose calls are read, held back or made to fail below; the name of the operation
 * is appended after a dot.
 */
const REGISTRATION = 'RegisterModifyExternalCharitysClient';
const COOPERATION = 'NewModifyCooperationWithExternalCharitiesClient';
/**
 * `as const` keeps the literal types, so that the account and the language are not widened to
 * plain strings.
 */
const charity = { as: 'charity', language: 'en' } as const;
/**
 * The charity abroad that the stored cooperations belong to, as it is named in the list of
 * choices.
 */
const PARTNER = 'مؤسسة الأمل (كينيا)';

// Called outside a test, this triples the time limit for all tests of the file.
test.slow();

const members = (page: Page) => page.locator('app-board .velmo-card');
/**
 * Submits and waits for the success dialog. Where a form is expected to be refused, the tests call
 * `form.submit` directly instead.
 */
const send = async (page: Page, form: Form) => {
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
};

/**
 * Fills the fields for one member and presses the button that adds him. It does not check whether
 * he was accepted, so it also serves for a member with an invalid address. The fields must be in
 * the state for adding, not for updating.
 */
async function addMember(form: Form, name: string, email = 'member@example.com') {
  await form.type({ 'Full Name': name, 'Job Title': 'Member', 'Mobile Number': '0501234567' });
  await form.type({ 'Email Address': email });
  await form.attach('Valid Passport Copy', 'passport.pdf');
  await form.attach('Resume', 'cv.pdf');
  await form.form.getByRole('button', { name: 'Add Member of the Board' }).click();
}

test('a charity abroad is registered with its board', async ({ office, page }) => {
  await office.open(page, '/services/forms/6/20/register-new-external-charity', charity);
  const form = new Form(page);
  await form.type({
    'Name of Association, Center or Foundation (abroad)': 'Hope',
    Address: 'Nairobi',
    'Bank Name': 'Harbour Bank',
    'Account Number': '1012345',
    'Manager Name': 'Amina',
    'Activity Description': 'Wells',
  });
  await form.setDate('License Date Issue');
  // Each entry is a part of a field label and also names the file. The six of them account for the
  // `uploads(6)` in the body.
  const kinds = [
    'Statute',
    'employees List',
    'Program And Activities',
    'Account statement',
    'No-objection',
    'Commercial',
  ];
  for (const kind of kinds) await form.attach(kind, `${kind}.pdf`);
  await form.form.getByRole('checkbox').click();

  // A name alone is not enough for a member, so the button must answer with a message.
  await form.type({ 'Full Name': 'Amina' });
  await form.form.getByRole('button', { name: 'Add Member of the Board' }).click();
  await expect(page.getByText('Please fill fields necessary')).toBeVisible();
  for (const name of ['Amina', 'Basim']) await addMember(form, name);
  // Two members are on the board by now, one fewer than the minimum.
  await form.submit();
  await expect(page.getByText('at least 3 and at most 25')).toBeVisible();
  // The third member stays in the fields because of the address and is not on the board yet.
  await addMember(form, 'Celine', 'half an address');
  // whose files have been uploaded is not left behind
  await form.submit();
  await expect(form.field('Email Address')).toHaveAttribute('aria-invalid', 'true');
  await form.type({ 'Email Address': 'celine@example.com' });
  // Nobody presses the button for adding here. Opening another member puts the one in the fields,
  // now valid, on the board, which makes three.
  await members(page).first().getByRole('button', { name: 'Edit' }).click();
  await expect(members(page)).toHaveCount(3);
  await expect(form.field('Job Title')).toHaveValue('Member');
  // who is on the board already keeps a number from abroad
  await form.type({ 'Job Title': 'Chair', 'Mobile Number': '+20 100 123' });
  // The second click of the double click must do nothing. If it were taken as adding a member, the
  // emptied fields would bring up the message whose absence is checked below.
  await form.form.getByRole('button', { name: 'Update Member of the Board' }).dblclick();
  await expect(page.getByText('has been updated')).toBeVisible();
  await expect(page.getByText('Please fill fields necessary')).toHaveCount(0);
  // The focus goes back to the card that was edited, so that keyboard users keep their place.
  await expect(members(page).first().locator('dl')).toBeFocused();
  await expect(members(page).first()).toContainText('Chair');
  // whoever is still open goes along as he stands there
  await members(page).nth(1).getByRole('button', { name: 'Edit' }).click();
  // No update button is pressed after this, yet the body below must contain the new title.
  await form.type({ 'Job Title': 'Treasurer' });

  await send(page, form);
  const [{ body }] = await office.calls(`${REGISTRATION}.createOrModifyOrRenewRequest`);
  // What the three members have in common: two documents each, one passport copy and one resume.
  const member = {
    isNew: false,
    documents: uploads(2),
    cv: [{ uploaded: false }],
    passportcopy: [{ uploaded: false }],
  };
  // The board must arrive in the order in which it is shown, with the change that was confirmed
  // and the one that was still open.
  expect(body).toMatchObject({
    actionNeeded: '1',
    applicantName: 'سالم الشامسي',
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    nameOfAssociationCenterOrFoundation: 'Hope',
    documents: uploads(6),
    previousDocuments: [],
    boardOfDirectorsCooperating: [
      { ...member, boardOfDirectorsEmployeeName: 'Amina', jobTitleOfDirectors: 'Chair' },
      { ...member, boardOfDirectorsEmployeeName: 'Basim', jobTitleOfDirectors: 'Treasurer' },
      { ...member, boardOfDirectorsEmployeeName: 'Celine' },
    ],
  });
});

test('a registration is changed, but not the names of its board', async ({ office, page }) => {
  await office.open(page, '/services/forms/6/20/modify-external-charity-infromation', charity);
  const form = new Form(page);
  // Numbers that the search must refuse, each with a part of the reason.
  const refused = { 'EXTERNAL-PROGRESS': 'was not approved yet', 'EXTERNAL-EXPIRED': 'has an expired' };
  await form.search('Permit Number', refused, 'EXTERNAL-APPROVED');
  // The members on file can be edited, but none can be removed or added.
  await expect(members(page).getByRole('button', { name: 'Remove' })).toHaveCount(0);
  await expect(form.field('Full Name')).toHaveCount(0);
  await members(page).nth(1).getByRole('button', { name: 'Edit' }).click();
  await expect(form.field('Full Name')).toBeDisabled();
  // The second member gets one new file while the first stays untouched, so that the body shows
  // the difference.
  await form.attach('Valid Passport Copy', 'new passport.pdf');
  await form.form.getByRole('button', { name: 'Update Member of the Board' }).click();
  await form.form.getByRole('checkbox').click();
  await send(page, form);
  const [{ body }] = await office.calls(`${REGISTRATION}.createOrModifyOrRenewRequest`);
  // The change refers to the registration by its own ID. Its six files are listed as previous
  // documents, and nothing is new.
  expect(body).toMatchObject({
    actionNeeded: '4',
    mainRequestId: (body as { id: string }).id,
    documents: [],
    previousDocuments: uploads(6),
  });
  // The first member was never opened and the second was. The kept one has his two documents and
  // no `cv`; the changed one has three, and the new passport copy stands behind the one on file.
  const [kept, changed] = (body as Record<string, object[]>)['boardOfDirectorsCooperating'];
  expect(kept).toMatchObject({ documents: uploads(2) });
  expect(kept).not.toHaveProperty('cv');
  expect(changed).toMatchObject({ documents: uploads(3), passportcopy: [{}, { name: 'new passport.pdf' }] });
});

test('a returned registration loses a member that is on file when it is sent', async ({ office, page }) => {
  const stored = '/auth/dashboard/cooperating-with-external-charities-register-or-modify-new-external-charity';
  await office.open(page, `${stored}/EXTERNAL-RETURNED/update`, charity);
  const form = new Form(page);
  await expect(members(page)).toHaveCount(4);
  // He is the fifth member and the only one who is not on file.
  await addMember(form, 'Amina');
  await members(page).first().getByRole('button', { name: 'Edit' }).click();
  await form.attach('Resume', 'new cv.pdf');
  // The name is read from the card, as it comes from the stored data.
  const first = await members(page).first().locator('dd').first().innerText();
  // Removes the new member first and then the one who is open for editing with a new file. Five
  // members less two leaves the three counted below.
  for (const name of ['Amina', first]) {
    await page.getByRole('button', { name: `Remove button: ${name}` }).click();
    await expect(dialog(page)).toContainText(name);
    await closeDialog(page);
  }
  // the member who was open is gone with all that was entered for him
  await expect(form.form.getByRole('button', { name: 'Add Member of the Board' })).toBeVisible();
  await expect(form.field('Full Name')).toHaveValue('');
  await expect(members(page)).toHaveCount(3);
  await form.form.getByRole('checkbox').click();
  // Removing a member on the page must not delete him in the back office until the request is
  // sent.
  expect(await office.calls(`${REGISTRATION}.deletBoardOfDirectors`)).toHaveLength(0);
  await send(page, form);
  // Two members were removed, but one of them was never on file, so a single deletion is due.
  expect(await office.calls(`${REGISTRATION}.deletBoardOfDirectors`)).toHaveLength(1);
  // A returned request is sent by `reviewRequest`. Here its six files are in `documents` and none
  // are in `previousDocuments`, the reverse of a change to an approved registration.
  const [{ body }] = await office.calls(`${REGISTRATION}.reviewRequest`);
  expect(body).toMatchObject({ actionNeeded: '1', documents: uploads(6), previousDocuments: [] });
  expect((body as Record<string, object[]>)['boardOfDirectorsCooperating']).toHaveLength(3);
});

test('a cooperation takes its data from the charity abroad', async ({ office, page }) => {
  // A second charity with an empty board and an account number of its own, so that it can be told
  // apart from the partner.
  const other = { nameOfAssociationCenterOrFoundation: 'Mercy', accountNumber: '77', boardOfDirectorsCooperating: [] };
  await office.request(REGISTRATION, { values: other, state: 'approved' });
  await office.open(page, '/services/forms/6/20/new-cooperation-with-registered-external-charity', charity);
  const form = new Form(page);
  // The form is empty, so the focus must go to the first field that lacks a value.
  await form.submit();
  const account = 'Account number which will be transferred from for the Beneficiary';
  await expect(form.field(account), 'the fields for members are not there yet').toBeFocused();
  await form.type({ [account]: '1012-345' });
  // The label occurs twice, once for the cooperation and once for the charity abroad. The first is
  // sent as `bankNameCooperation`.
  await form.field('Bank Name').first().fill('Harbour Bank');
  await form.type({ Remark: 'In spring' });
  const choose = (name: string) => form.pick('Name of Association, Center or Foundation (abroad)', name);
  await choose('Mercy');
  await expect(form.field('Account Number')).toHaveValue('77');
  // The chosen charity has no members, so the rule for the size of the board applies to it as
  // well.
  await form.submit();
  await expect(page.getByText('at least 3 and at most 25').last()).toBeVisible();

  // Holds the answer back until `answer` is called, and then lets it fail. Meanwhile the new
  // choice is already shown.
  const answer = await office.hold(`${REGISTRATION}.getRequestById`, { status: 500 });
  await choose(PARTNER);
  const chosen = form.form.getByRole('button', { name: 'Name of Association' });
  await expect(chosen).toContainText(PARTNER);
  await answer();
  await expect(dialog(page)).toContainText('Something went wrong');
  await closeDialog(page);
  // After the failure the choice falls back to the charity whose data is still in the form.
  await expect(chosen).toContainText('Mercy');

  // who looks elsewhere while a charity is being read finds its data, and no other's, when he returns
  await office.hold(`${REGISTRATION}.getRequestById`);
  await choose(PARTNER);
  await turnTo(page, '/settings');
  // Without an address, `turnTo` returns to the form.
  await turnTo(page);
  // The charity chosen before had no members, so these four can only belong to the partner.
  await expect(members(page)).toHaveCount(4);
  await form.form.getByRole('checkbox').click();
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  await form.pick('Sponsor', 'An orphan');

  await send(page, form);
  const [{ body }] = await office.calls(`${COOPERATION}.createOrModifyOrRenewRequest`);
  // The ID of the chosen charity is not known here, so it is taken from the body. What is checked
  // is that the same ID stands in all places that refer to the charity.
  const { id } = body as { id: string };
  const common = {
    id,
    mainRequestId: id,
    actionNeeded: '1',
    nameOfAssociationCenterOrFoundation: id,
    accountNumber: '1012345678901',
    telNo: '0097143210011',
    bankNameCooperation: 'Harbour Bank',
    remark: 'In spring',
    sponsor: [266990000],
    buildingProjects: null,
    previousDocuments: [],
  };
  // The shared values are expected twice, at the top and within `externalCharities`. The six files
  // belong to the charity alone, so the list at the top is empty.
  expect(body).toMatchObject({ ...common, documents: [], externalCharities: { ...common, documents: uploads(6) } });
  expect((body as Record<string, object[]>)['boardOfDirectorsCooperating']).toHaveLength(4);
  // A new cooperation has no permit yet.
  expect(body).not.toHaveProperty('permitNumber');
});

test('a cooperation is renewed when it has expired', async ({ office, page }) => {
  await office.open(page, '/services/forms/6/20/modify-cooperation-with-registered-external-charity', charity);
  const form = new Form(page);
  // A permit that is still valid cannot be renewed, which is why the approved one is among the
  // refused.
  const refused = { 'COOPERATION-CANCELLED': 'is canceled before', 'COOPERATION-APPROVED': 'still valid' };
  await form.search('Previous Permit Number', refused, 'COOPERATION-EXPIRED');
  await form.type({ 'Manager Name': 'Amina' });
  // Narrows the search to one field, because the other files have a button with the same name.
  const papers = form.form.locator('app-form-field').filter({ hasText: 'Employees List' });
  await papers.getByRole('button', { name: 'Remove' }).click();
  await form.attach('Employees List', 'new list.pdf');
  await form.form.getByRole('checkbox').click();
  await send(page, form);
  const [{ body }] = await office.calls(`${COOPERATION}.createOrModifyOrRenewRequest`);
  // One of the six files was removed and another attached in its place, so the number stays at
  // six.
  expect(body).toMatchObject({
    actionNeeded: '4',
    permitNumber: 'COOPERATION-EXPIRED',
    managerName: 'Amina',
    mainRequestId: (body as { id: string }).id,
    externalCharities: { documents: uploads(6) },
  });

  // the correction of something else leaves what the renewal has brought
  const number = (await dialog(page).locator('bdi').textContent())!;
  await office.move(number, 'returned', 'Which bank?');
  const stored = '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation';
  await office.open(page, `${stored}/${number}/update`, charity);
  // The bank belongs to the cooperation, so this correction does not touch the data of the
  // charity.
  await form.field('Bank Name').first().fill('Harbour Bank');
  await form.form.getByRole('checkbox').click();
  await send(page, form);
  await office.move(number, 'approved');
  // Choosing the partner for a new cooperation reads the charity afresh. It must have the manager
  // and the file from the renewal, although a correction was sent in between.
  await office.open(page, '/services/forms/6/20/new-cooperation-with-registered-external-charity', charity);
  await form.pick('Name of Association, Center or Foundation (abroad)', PARTNER);
  await expect(form.field('Manager Name')).toHaveValue('Amina');
  await expect(form.form.getByText('new list.pdf')).toBeVisible();
});

test('the reports of a cooperation follow from its preview', async ({ office, page }) => {
  const stored = '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation/COOPERATION-REPORTS';
  await office.open(page, `${stored}/preview`, charity);
  const form = new Form(page);
  // The preview is not entirely read-only: a cooperation in this state takes reports there.
  await form.attach('Reports', 'report.pdf');
  await send(page, form);
  const [{ path, body }] = await office.calls(`${COOPERATION}.reviewRequest`);
  // The report is added to the existing cooperation, whose number is in the path.
  expect(path).toContain('COOPERATION-REPORTS');
  expect(body).toMatchObject({ actionNeeded: '1', documents: uploads(1) });
  // what was only read of the charity abroad stays as it is
  for (const key of ['documents', 'managerName', 'boardOfDirectorsCooperating'])
    expect((body as { externalCharities: object }).externalCharities).not.toHaveProperty(key);

  // Once a report has been sent, the same page shows it and offers nothing more to send.
  await office.open(page, `${stored}/preview`, charity);
  await expect(form.form.getByText('report.pdf')).toBeVisible();
  await expect(form.form.getByRole('button', { name: 'Submit' })).toHaveCount(0);

  // Even if the charity cannot be read, its name must still be shown after the error has been
  // closed.
  await office.fault(`${REGISTRATION}.getRequestById`, 'failed');
  await office.open(page, `${stored}/preview`, charity);
  await closeDialog(page);
  await expect(form.form.getByRole('button', { name: 'Name of Association' })).toContainText(PARTNER);
});

test('a returned cooperation keeps its charity when the list of charities cannot be read', async ({ office, page }) => {
  // The list fails on each attempt, so the name of the charity has to come from elsewhere.
  await office.fault('LookupsClient.getApproveCharity', 'failed', { every: true });
  const stored = '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation/COOPERATION-RETURNED';
  await office.open(page, `${stored}/update`, charity);
  const form = new Form(page);
  await expect(form.form.getByRole('button', { name: 'Name of Association' })).toContainText(PARTNER);
  await form.form.getByRole('checkbox').click();
  await send(page, form);
  const [{ body }] = await office.calls(`${COOPERATION}.reviewRequest`);
  // The charity is sent as an ID, although there was no list from which to look it up.
  expect(body).toMatchObject({ actionNeeded: '1', nameOfAssociationCenterOrFoundation: expect.any(String) });
});

test('a returned cooperation finds its charity again that is not approved any more', async ({ office, page }) => {
  const stored = '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation/COOPERATION-RETURNED';
  // The list offers one other charity and leaves out the partner, as if he were no longer
  // approved.
  const others = [{ value: identifier('request', 'EXTERNAL-EXPIRED'), label: 'Other' }];
  await office.fault('LookupsClient.getApproveCharity', { body: others }, { every: true });
  await office.open(page, `${stored}/update`, charity);
  const form = new Form(page);
  const chosen = form.form.getByRole('button', { name: 'Name of Association' });
  await expect(chosen).toContainText(PARTNER);
  // Moves away from the partner and back again: he must remain among the choices although the list
  // does not contain him.
  for (const name of ['Other', PARTNER]) {
    await form.pick('Name of Association, Center or Foundation (abroad)', name);
    await expect(chosen).toContainText(name);
  }
  await form.form.getByRole('checkbox').click();
  await send(page, form);
});

test('a returned cooperation whose charity cannot be read waits for another choice', async ({ office, page }) => {
  // Only one reading fails, so a later choice can succeed.
  await office.fault(`${REGISTRATION}.getRequestById`, 'failed');
  const stored = '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation/COOPERATION-RETURNED';
  await office.open(page, `${stored}/update`, charity);
  await closeDialog(page);
  const form = new Form(page);
  // The data of the cooperation itself is there in spite of the error.
  await expect(form.field('Bank Name').first()).not.toHaveValue('');
  // Choosing the charity again starts a new reading, which brings its four members.
  await form.pick('Name of Association, Center or Foundation (abroad)', PARTNER);
  await expect(members(page)).toHaveCount(4);
  await form.form.getByRole('checkbox').click();
  await send(page, form);
});

test('a charity ends a cooperation', async ({ office, page }) => {
  await office.open(page, '/services/forms/6/20/cancel-cooperation-with-registered-external-charity', charity);
  const form = new Form(page);
  const refused = {
    'COOPERATION-CANCELLED': 'The License you are trying to get is canceled',
    'COOPERATION-END-PROGRESS': 'was not approved yet',
  };
  // The search finds the cooperation, but the reading of its charity fails once, which leaves the
  // account number empty.
  await office.fault(`${REGISTRATION}.getRequestById`, 'failed');
  await form.search('Permit Number', refused, 'COOPERATION-APPROVED');
  await expect(form.field('Account Number')).toHaveValue('');
  // Leaving the form and coming back makes up for the failed reading.
  await turnTo(page, '/contact-us');
  await turnTo(page);
  await expect(form.field('Account Number')).toHaveValue('1012345678901');
  await form.type({ 'Reason for cancellation': 'It has ended' });
  await form.submit();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls('CancelCooperationWithExternalCharitiesClient.createOrModifyOrRenewRequest');
  // `toEqual` allows no further properties, so none of the charity data shown in the form may be
  // sent along.
  expect(body).toEqual({
    permitNumber: 'COOPERATION-APPROVED',
    cancellationReason: 'It has ended',
    actionNeeded: 3,
    mainRequestId: expect.any(String),
  });
});
