/*
 * Drives the forms for registering external charities and for cooperating with them, and checks
 * what the app sends to the back office. A typical test opens a form as the charity account, fills
 * it through `Form`, submits it, and then reads the recorded calls from `backOffice` to compare
 * the request body. The body is the main evidence, because the page shows little more than a
 * request number after a submit. Some tests first prepare stored requests, failing responses or
 * delayed responses, which must happen before the page sends the affected request. Recorded calls
 * accumulate within a test, even when the app is opened again, so their number and order matter.
 */
import type { Page } from '@playwright/test';
import { createStableId } from '../backoffice/text';
import { expect, test } from './fixtures';
import { anyFileIds, closeDialog, dialog, Form } from './form';

/**
 * Both constants are only the first part of an operation name. The tests append the method, as in
 * `${REGISTRATION}.getRequestById`, to select recorded calls or to replace a response.
 */
const REGISTRATION = 'RegisterModifyExternalCharitysClient';
const COOPERATION = 'NewModifyCooperationWithExternalCharitiesClient';
/**
 * `as const` keeps the literal types 'charity' and 'en', which would otherwise widen to `string`.
 */
const charity = { as: 'charity', language: 'en' } as const;
/**
 * The app shows this name in Arabic although the tests run in English, so it must match the stored
 * data exactly.
 */
const CHARITY_NAME = 'مؤسسة الأمل (كينيا)';

// Outside a test, this call applies to all tests in the file and triples their timeout.
test.slow();

/**
 * The locator is evaluated again at each use, so `first()` and `nth(1)` refer to the cards that
 * are on the page at that moment, also after members were added or removed.
 */
const members = (page: Page) => page.locator('app-board .velmo-card');
/**
 * Use this only where the submit must succeed. Waiting for the request number ensures that the
 * call has been answered before a test reads it with `getCalls`. Tests that expect a validation
 * error call `form.submit()` directly.
 */
const submit = async (page: Page, form: Form) => {
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
};

/**
 * Does not check whether the member was really added, so a caller can also pass an invalid email
 * address and examine the error. The two attachments are the reason why a new member is later
 * expected to have two document ids.
 */
async function addMember(form: Form, name: string, email = 'member@example.com') {
  await form.fill({ 'Full Name': name, 'Job Title': 'Member', 'Mobile Number': '0501234567' });
  await form.fill({ 'Email Address': email });
  await form.attachFiles('Valid Passport Copy', 'passport.pdf');
  await form.attachFiles('Resume', 'cv.pdf');
  await form.clickButton('Add Member of the Board of Directors');
}

test('a charity registers an external charity with three board members', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/20/register-new-external-charity', charity);
  const form = new Form(page);
  await form.fill({
    'Name of Association, Center or Foundation (abroad)': 'Hope',
    Address: 'Nairobi',
    'Bank Name': 'Harbour Bank',
    'Account Number': '1012345',
    'Manager Name': 'Amina',
    'Activity Description': 'Wells',
  });
  await form.setDate('License Date Issue');
  const documentTypes = [
    'Statute',
    'employees List',
    'Program And Activities',
    'Account statement',
    'No-objection',
    'Commercial',
  ];
  // One file for each of the six types gives the six ids that the request body must contain in
  // `documents`.
  for (const documentType of documentTypes) await form.attachFiles(documentType, `${documentType}.pdf`);
  await form.root.getByRole('checkbox').click();

  // With only a name, the member is refused and the text stays in the fields. The next `addMember`
  // overwrites it.
  await form.fill({ 'Full Name': 'Amina' });
  await form.clickButton('Add Member of the Board of Directors');
  await expect(page.getByText('Please fill fields necessary')).toBeVisible();
  // Two members are one fewer than the minimum of three, so the submit below must fail.
  for (const name of ['Amina', 'Basim']) await addMember(form, name);
  await form.submit();
  await expect(page.getByText('at least 3 and at most 25')).toBeVisible();
  // The button does not add this member because of the email address. The list still has two
  // cards, and the data of the third member remains in the fields.
  await addMember(form, 'Celine', 'half an address');
  // The form cannot be submitted while the fields contain a board member with an invalid email address.
  await form.submit();
  await expect(form.field('Email Address')).toHaveAttribute('aria-invalid', 'true');
  await form.fill({ 'Email Address': 'celine@example.com' });
  // The error disappears and moves the buttons below it, so an earlier click could miss them.
  await expect(form.field('Email Address')).toHaveAttribute('aria-invalid', 'false');
  // Nobody clicks the add button again after the correction. Clicking Edit on another card must
  // first save the pending member, which is why the count rises from two to three.
  await members(page).first().getByRole('button', { name: 'Edit' }).click();
  await expect(members(page)).toHaveCount(3);
  // Shows that the fields now contain the first member and no longer the one that was just saved.
  await expect(form.field('Job Title')).toHaveValue('Member');
  // When editing a board member, the user may enter a foreign phone number.
  await form.fill({ 'Job Title': 'Chair', 'Mobile Number': '+20 100 123' });
  await form.root.getByRole('button', { name: 'Update Member of the Board' }).click();
  await expect(page.getByText('has been updated')).toBeVisible();
  await expect(page.getByText('Please fill fields necessary')).toHaveCount(0);
  // After an update, the focus must move to the changed card, because the button that the user
  // clicked belongs to the editing mode that has ended.
  await expect(members(page).first().locator('dl')).toBeFocused();
  await expect(members(page).first()).toContainText('Chair');
  // The submit also saves the changes to the board member that the user is editing.
  await members(page).nth(1).getByRole('button', { name: 'Edit' }).click();
  await form.fill({ 'Job Title': 'Treasurer' });

  await submit(page, form);
  // Takes the first recorded call. If one of the refused submits above had reached the back
  // office, its body would come first and would not match the three members below.
  const [{ body }] = await backOffice.getCalls(`${REGISTRATION}.createOrModifyOrRenewRequest`);
  // The part that the three members have in common. `toMatchObject` ignores additional properties
  // of an object, but an array must have exactly the expected length, so each member needs one
  // resume and one passport copy.
  const member = {
    isNew: false,
    documents: anyFileIds(2),
    cv: [{ uploaded: false }],
    passportcopy: [{ uploaded: false }],
  };
  expect(body).toMatchObject({
    actionNeeded: '1',
    applicantName: 'سالم الشامسي',
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    nameOfAssociationCenterOrFoundation: 'Hope',
    documents: anyFileIds(6),
    previousDocuments: [],
    boardOfDirectorsCooperating: [
      { ...member, boardOfDirectorsEmployeeName: 'Amina', jobTitleOfDirectors: 'Chair' },
      { ...member, boardOfDirectorsEmployeeName: 'Basim', jobTitleOfDirectors: 'Treasurer' },
      { ...member, boardOfDirectorsEmployeeName: 'Celine' },
    ],
  });
});

test('a charity cannot change the names of the board members of a registered external charity', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/6/20/modify-external-charity-infromation', charity);
  const form = new Form(page);
  // Maps each permit number that the form must refuse to a part of the expected message. The last
  // argument of `searchPermit` is the number with which the test continues.
  const rejectedNumbers = { 'EXTERNAL-PROGRESS': 'was not approved yet', 'EXTERNAL-EXPIRED': 'has an expired' };
  await form.searchPermit('Permit Number', rejectedNumbers, 'EXTERNAL-APPROVED');
  await expect(members(page).getByRole('button', { name: 'Remove' })).toHaveCount(0);
  // The field for a name is absent until a member is being edited, so there is no way to enter an
  // additional member here.
  await expect(form.field('Full Name')).toHaveCount(0);
  await members(page).nth(1).getByRole('button', { name: 'Edit' }).click();
  await expect(form.field('Full Name')).toBeDisabled();
  await form.attachFiles('Valid Passport Copy', 'new passport.pdf');
  await form.root.getByRole('button', { name: 'Update Member of the Board' }).click();
  await form.root.getByRole('checkbox').click();
  await submit(page, form);
  const [{ body }] = await backOffice.getCalls(`${REGISTRATION}.createOrModifyOrRenewRequest`);
  // The id is not known in advance, so the body is compared with itself: the main request must be
  // the request that is being modified. The six stored files move to `previousDocuments`, and
  // `documents` stays empty because no new file was attached to the form itself.
  expect(body).toMatchObject({
    actionNeeded: '4',
    mainRequestId: (body as { id: string }).id,
    documents: [],
    previousDocuments: anyFileIds(6),
  });
  // The order of the cards is kept in the body, so the second entry is the edited member. It has
  // three document ids, the two stored ones and the new passport. In `passportcopy`, `{}` matches
  // any object, so the stored copy comes first and the new file second.
  const [unchangedMember, changedMember] = (body as Record<string, object[]>)['boardOfDirectorsCooperating'];
  expect(unchangedMember).toMatchObject({ documents: anyFileIds(2) });
  expect(unchangedMember).not.toHaveProperty('cv');
  expect(changedMember).toMatchObject({ documents: anyFileIds(3), passportcopy: [{}, { name: 'new passport.pdf' }] });
});

test('a board member that a charity removes from a registration is deleted only after the submit', async ({
  backOffice,
  page,
}) => {
  const requestPath = '/auth/dashboard/cooperating-with-external-charities-register-or-modify-new-external-charity';
  await backOffice.openApp(page, `${requestPath}/EXTERNAL-RETURNED/update`, charity);
  const form = new Form(page);
  // The numbers for this test: four stored members, plus one added, minus two removed, leaves
  // three.
  await expect(members(page)).toHaveCount(4);
  await addMember(form, 'Amina');
  await members(page).first().getByRole('button', { name: 'Edit' }).click();
  // Leaves an unsaved file in the fields, so that the removal below happens in the middle of an
  // edit.
  await form.attachFiles('Resume', 'new cv.pdf');
  const first = await members(page).first().locator('dd').first().innerText();
  // The two members differ: the first was added a moment ago and the back office does not know it,
  // whereas the second is stored there. Only the stored one needs a call for its deletion.
  for (const name of ['Amina', first]) {
    await page.getByRole('button', { name: `Remove button: ${name}` }).click();
    await expect(dialog(page)).toContainText(name);
    await closeDialog(page);
  }
  // The user was editing the removed board member, so the fields are empty now.
  await expect(form.root.getByRole('button', { name: 'Add Member of the Board' })).toBeVisible();
  await expect(form.field('Full Name')).toHaveValue('');
  await expect(members(page)).toHaveCount(3);
  await form.root.getByRole('checkbox').click();
  // Until the submit, the removal exists only in the page, so a user who leaves the form loses no
  // stored member.
  expect(await backOffice.getCalls(`${REGISTRATION}.deletBoardOfDirectors`)).toHaveLength(0);
  await submit(page, form);
  // One call and not two, because the member that was never stored needs no deletion.
  expect(await backOffice.getCalls(`${REGISTRATION}.deletBoardOfDirectors`)).toHaveLength(1);
  // A returned request is sent with `reviewRequest`, whereas a new one uses
  // `createOrModifyOrRenewRequest`.
  const [{ body }] = await backOffice.getCalls(`${REGISTRATION}.reviewRequest`);
  expect(body).toMatchObject({ actionNeeded: '1', documents: anyFileIds(6), previousDocuments: [] });
  expect((body as Record<string, object[]>)['boardOfDirectorsCooperating']).toHaveLength(3);
});

test('the form for a cooperation request shows the data of the external charity that the user selects', async ({
  backOffice,
  page,
}) => {
  // An approved charity without board members. Its short account number is easy to tell from that
  // of the other charity, and its empty list makes the submit fail with the message about 3 to 25
  // members.
  const other = { nameOfAssociationCenterOrFoundation: 'Mercy', accountNumber: '77', boardOfDirectorsCooperating: [] };
  await backOffice.createRequest(REGISTRATION, { values: other, state: 'approved', comment: 'Accepted for one year.' });
  await backOffice.openApp(page, '/services/forms/6/20/new-cooperation-with-registered-external-charity', charity);
  const form = new Form(page);
  await form.submit();
  const account = 'Account number which will be transferred from for the Beneficiary';
  await expect(form.field(account), 'the first visible field that is invalid has the focus').toBeFocused();
  await form.fill({ [account]: '1012-345' });
  // More than one field has this label. The first one belongs to the cooperation and is sent as
  // `bankNameCooperation`, so selecting a charity must not overwrite it.
  await form.field('Bank Name').first().fill('Harbour Bank');
  await form.fill({ Remark: 'In spring' });
  const selectCharity = (name: string) =>
    form.selectInDropdown('Name of Association, Center or Foundation (abroad)', name);
  await selectCharity('Mercy');
  await expect(form.field('Account Number')).toHaveValue('77');
  await expect(form.root.getByText('Accepted for one year.')).toBeVisible();
  await form.submit();
  await expect(page.getByText('at least 3 and at most 25').last()).toBeVisible();

  // The delay must be set up before the selection, because the selection triggers the request. The
  // response then arrives as a failure while the data of the previous charity could still be in
  // the form.
  const releaseResponse = await backOffice.delayResponse(`${REGISTRATION}.getRequestById`, { status: 500 });
  await selectCharity(CHARITY_NAME);
  await releaseResponse();
  await expect(dialog(page)).toContainText('Something went wrong');
  await closeDialog(page);
  // After the failure, both the selection and the old account number must be gone. Otherwise the
  // user could submit the data of one charity under the name of another.
  await expect(form.root.getByRole('button', { name: 'Name of Association' })).toContainText('Select');
  await expect(form.field('Account Number')).toHaveValue('');
  await selectCharity(CHARITY_NAME);
  await expect(members(page)).toHaveCount(4);
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  await form.selectInDropdown('Sponsor', 'An orphan');

  await submit(page, form);
  const [{ body }] = await backOffice.getCalls(`${COOPERATION}.createOrModifyOrRenewRequest`);
  const { id } = body as { id: string };
  // These values are expected twice, at the top level of the body and in `externalCharities`. The
  // field for the name contains the id of the charity, not its text. The account number comes from
  // the selected charity, while the bank name and the remark are what the user typed before three
  // selections.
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
  // The two levels differ in their documents: the six files belong to the external charity, and
  // the cooperation itself has none.
  expect(body).toMatchObject({ ...common, documents: [], externalCharities: { ...common, documents: anyFileIds(6) } });
  expect((body as Record<string, object[]>)['boardOfDirectorsCooperating']).toHaveLength(4);
  expect(body).not.toHaveProperty('permitNumber');

  // The external charity stays registered, and the charity can cancel the cooperation.
  const number = (await dialog(page).locator('bdi').textContent())!;
  await backOffice.setRequestState(number, 'approved');
  await backOffice.openApp(page, '/services/forms/6/20/new-cooperation-with-registered-external-charity', charity);
  await selectCharity(CHARITY_NAME);
  await backOffice.openApp(page, '/services/forms/6/20/cancel-cooperation-with-registered-external-charity', charity);
  // The permit number is the request number with its first V replaced by P. The request had to be
  // approved above, since the form refuses a permit that is still in progress.
  await form.searchPermit('Permit Number', {}, number.replace('V', 'P'));
  await expect(form.field('Reason for cancellation')).toBeVisible();
});

test('a charity renews its expired cooperation with an external charity', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/20/modify-cooperation-with-registered-external-charity', charity);
  const form = new Form(page);
  const rejectedNumbers = { 'COOPERATION-CANCELLED': 'is canceled before', 'COOPERATION-APPROVED': 'still valid' };
  await form.searchPermit('Previous Permit Number', rejectedNumbers, 'COOPERATION-EXPIRED');
  await form.fill({ 'Manager Name': 'Amina' });
  // Limits the search to one form field, because other attachments have a button with the same
  // name.
  const attachments = form.root.locator('app-form-field').filter({ hasText: 'Employees List' });
  // One file is removed and one is added, so the external charity still has six documents in the
  // body below.
  await attachments.getByRole('button', { name: 'Remove' }).click();
  await form.attachFiles('Employees List', 'new list.pdf');
  await form.root.getByRole('checkbox').click();
  await submit(page, form);
  const [{ body }] = await backOffice.getCalls(`${COOPERATION}.createOrModifyOrRenewRequest`);
  // Unlike a new cooperation, a renewal sends the number of the previous permit.
  expect(body).toMatchObject({
    actionNeeded: '4',
    permitNumber: 'COOPERATION-EXPIRED',
    managerName: 'Amina',
    mainRequestId: (body as { id: string }).id,
    externalCharities: { documents: anyFileIds(6) },
  });

  // A correction of the bank name must keep the changes that the renewal has made to other fields.
  const number = (await dialog(page).locator('bdi').textContent())!;
  await backOffice.setRequestState(number, 'returned', 'Which bank?');
  const requestPath = '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation';
  await backOffice.openApp(page, `${requestPath}/${number}/update`, charity);
  await form.field('Bank Name').first().fill('Harbour Bank');
  await form.root.getByRole('checkbox').click();
  await submit(page, form);
  const [correction] = await backOffice.getCalls(`${COOPERATION}.reviewRequest`);
  // The same account data must be in both places of the body, even though the user changed only
  // the bank name of the cooperation.
  const charityAccount = { accountNumber: '1012345678901', bankName: expect.any(String) };
  expect(correction.body).toMatchObject({ ...charityAccount, externalCharities: charityAccount });
  await backOffice.setRequestState(number, 'approved');
  // Starting a new cooperation loads the external charity itself. This shows that the approved
  // renewal has changed the stored charity and not only the cooperation.
  await backOffice.openApp(page, '/services/forms/6/20/new-cooperation-with-registered-external-charity', charity);
  await form.selectInDropdown('Name of Association, Center or Foundation (abroad)', CHARITY_NAME);
  await expect(form.field('Manager Name')).toHaveValue('Amina');
  await expect(form.root.getByText('new list.pdf')).toBeVisible();
});

test('a charity can submit the report about its cooperation only once, unless the department returns it', async ({
  backOffice,
  page,
}) => {
  const requestPath =
    '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation/COOPERATION-REPORTS';
  await backOffice.openApp(page, `${requestPath}/preview`, charity);
  const form = new Form(page);
  await form.attachFiles('Reports', 'report.pdf');
  await submit(page, form);

  await backOffice.openApp(page, `${requestPath}/preview`, charity);
  // This check must come before the next one. `toHaveCount(0)` would also succeed on a page that
  // has not loaded yet.
  await expect(form.root.getByText('report.pdf')).toBeVisible();
  await expect(form.root.getByRole('button', { name: 'Submit' })).toHaveCount(0);

  await backOffice.setRequestState('COOPERATION-REPORTS', 'returned', 'Is the report complete?');
  await backOffice.openApp(page, `${requestPath}/update`, charity);
  await form.root.getByRole('checkbox').click();
  await submit(page, form);
  const calls = await backOffice.getCalls(`${COOPERATION}.reviewRequest`);
  // The first submit from the preview and the second one after the return both use this operation,
  // and the loop checks both bodies in the same way.
  expect(calls).toHaveLength(2);
  for (const { path, body } of calls) {
    expect(path).toContain('COOPERATION-REPORTS');
    // `Array(4).fill` puts the same object in all four places, which is fine for a pattern that
    // nothing modifies. It requires exactly four members with two documents each.
    const charityData = {
      bankName: expect.any(String),
      managerName: expect.any(String),
      boardOfDirectorsCooperating: Array(4).fill({ documents: anyFileIds(2) }),
    };
    expect(body, 'The back office could delete the data that a report lacks.').toMatchObject({
      ...charityData,
      telNo: '0097143210011',
      actionNeeded: '1',
      documents: anyFileIds(1),
      externalCharities: { ...charityData, documents: anyFileIds(6) },
    });
  }
});

test('a cooperation request can be loaded again if its external charity or a list of options fails to load', async ({
  backOffice,
  page,
}) => {
  const requestPath = '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation';
  // Each round lets another request fail. Without `every`, the error does not repeat, so the click
  // on the button can succeed.
  for (const operation of ['LookupsClient.getApproveCharity', `${REGISTRATION}.getRequestById`]) {
    await backOffice.mockResponse(operation, 'serverError');
    await backOffice.openApp(page, `${requestPath}/COOPERATION-RETURNED/update`, charity);
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect(members(page)).toHaveCount(4);
    // The name appears only if both the options and the charity have been loaded.
    await expect(new Form(page).root.getByRole('button', { name: 'Name of Association' })).toContainText(CHARITY_NAME);
  }
});

test('a charity can correct a cooperation request even if its external charity is no longer approved and has two board members', async ({
  backOffice,
  page,
}) => {
  const requestPath =
    '/auth/dashboard/cooperating-with-external-charities-new-or-modify-cooperation/COOPERATION-RETURNED';
  // The value must be the id of a stored request, because selecting the option loads the charity
  // with that id. The charity of the request is deliberately not in the list.
  const others = [{ value: createStableId('request', 'EXTERNAL-EXPIRED'), label: 'Other' }];
  await backOffice.mockResponse('LookupsClient.getApproveCharity', { body: others }, { every: true });
  // Changes the real response instead of inventing one: only the list of members is cut from four
  // to two, while status and headers stay the same. The route must exist before the app opens. Two
  // members would be too few for a new registration, but the correction must still succeed.
  await page.route('**/registermodifyexternalcharity/getrequestbyid/*', async (route) => {
    const response = await route.fetch();
    const externalCharity = await response.json();
    const boardOfDirectorsCooperating = externalCharity.boardOfDirectorsCooperating.slice(0, 2);
    await route.fulfill({ response, json: { ...externalCharity, boardOfDirectorsCooperating } });
  });
  await backOffice.openApp(page, `${requestPath}/update`, charity);
  const form = new Form(page);
  const charitySelect = form.root.getByRole('button', { name: 'Name of Association' });
  await expect(charitySelect).toContainText(CHARITY_NAME);
  // Selecting the other charity and then the original one proves that the original stays available
  // although the list of options lacks it.
  for (const name of ['Other', CHARITY_NAME]) {
    await form.selectInDropdown('Name of Association, Center or Foundation (abroad)', name);
    await expect(charitySelect).toContainText(name);
  }
  await form.root.getByRole('checkbox').click();
  await submit(page, form);
});

test('a charity cancels its cooperation with an external charity', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/20/cancel-cooperation-with-registered-external-charity', charity);
  const form = new Form(page);
  const rejectedNumbers = {
    'COOPERATION-CANCELLED': 'The License you are trying to get is canceled',
    'COOPERATION-END-PROGRESS': 'was not approved yet',
  };
  await form.searchPermit('Permit Number', rejectedNumbers, 'COOPERATION-APPROVED');
  await expect(form.field('Account Number')).toHaveValue('1012345678901');
  await form.fill({ 'Reason for cancellation': 'It has ended' });
  // The helper `submit` does not fit here, because a cancellation asks for confirmation before the
  // request number appears.
  await form.submit();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(
    'CancelCooperationWithExternalCharitiesClient.createOrModifyOrRenewRequest',
  );
  // `toEqual` is stricter than the `toMatchObject` of the other tests: additional properties with
  // a value would fail. Here `actionNeeded` is a number, whereas the other forms send a string.
  expect(body).toEqual({
    permitNumber: 'COOPERATION-APPROVED',
    cancellationReason: 'It has ended',
    actionNeeded: 3,
    mainRequestId: expect.any(String),
  });
  await form.returnToDashboard();
});

test('a charity can cancel a cooperation whose external charity is missing or fails to load', async ({
  backOffice,
  page,
}) => {
  const requestWithoutCharity = await backOffice.createRequest(COOPERATION, {
    account: 'charity',
    state: 'approved',
    values: { nameOfAssociationCenterOrFoundation: null },
  });
  // With `every`, the error also applies to repeated requests, so the form must work without the
  // data of the charity.
  await backOffice.mockResponse(`${REGISTRATION}.getRequestById`, 'serverError', { every: true });
  for (const permitNumber of [requestWithoutCharity.replace('V', 'P'), 'COOPERATION-APPROVED']) {
    await backOffice.openApp(page, '/services/forms/6/20/cancel-cooperation-with-registered-external-charity', charity);
    const form = new Form(page);
    await form.searchPermit('Permit Number', {}, permitNumber);
    await expect(form.field('Reason for cancellation')).toBeEnabled();
  }
  // Counts both rounds together. The first cooperation has no charity to load, and the second one
  // tries once, so a second call would mean a needless request or a retry.
  expect(await backOffice.getCalls(`${REGISTRATION}.getRequestById`)).toHaveLength(1);
});
