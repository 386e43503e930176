/*
 * Takes a charity licence through its life in the browser: application, renewal, modification,
 * correction and cancellation. The tests fill the forms through `Form`, let `backOffice` prepare
 * requests and failures, and compare the recorded API calls with the input. Much of the code deals
 * with the list of board members, whose entry fields, cards and delayed deletions have rules of
 * their own. Calls are recorded in order across a whole test, so a test that submits more than
 * once picks its call by position.
 */
import { expect, leaveAndReturn, navigate, test } from './fixtures';
import { anyFileIds, closeDialog, dialog, Form, signIn } from './form';

/**
 * Applications and their corrections go to the first client, renewals and modifications to the
 * second, and cancellations to the third. The deletion of a board member goes to the first client
 * even when a renewal is corrected.
 */
const NEW_LICENCE = 'NewCharitiesLicenseRegistrationClient';
const FOLLOW_UP = 'RenewModifyCharitiesLicenseRegistrationClient';
const CANCELLATION = 'CancelCharitiesLicenseRegistrationClient';
const charity = { as: 'charity', language: 'en' } as const;

test.slow();

/**
 * The labels also occur further up in the form, and the entry fields for a board member come last,
 * hence `last()`. The values must be in the order name, job title, telephone, email. The function
 * does not check the result, so tests can also pass values that the form has to refuse.
 */
async function addMember(form: Form, [name, jobTitle, telephone, email]: string[]) {
  await form.field('Name').last().fill(name);
  await form.field('Job Title').last().fill(jobTitle);
  await form.field('Tel No').last().fill(telephone);
  await form.field('Email Address').last().fill(email);
  await form.clickButton('Add Member of the Board of Directors');
}

test('a charity applies for a licence with at least three board members', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/18/new-license-registration', charity);
  const form = new Form(page);
  await form.root.getByRole('radio', { name: 'Association' }).check();
  // The land line is normalised before it is sent: '04 234 5678' loses its spaces, and 00971
  // replaces the leading zero, which gives '0097142345678'.
  await form.fill({
    'Name of Charity': 'Al Waha',
    'Land Line': '04 234 5678',
    'P.O.Box': '1134',
    Address: 'Street 12',
    Website: 'waha.example',
    'Activity Description': 'Help for families',
    'Manager Name': 'Salem',
    'Mobile Number': '0501234567',
  });
  await form.field('Email Address').first().fill('waha@example.com');
  await form.selectInDropdown('Activity Type', 'Relief');
  await form.selectInDropdown('Domain Of Activity', 'Local');
  const signatories = { Administration: 'Amal', Finance: 'Basim', 'Residency and Foreigners': 'Khaled' };
  for (const [part, name] of Object.entries(signatories)) {
    // Each signatory has fields with the same labels, so the search is limited to the group of one
    // signatory.
    const signatory = form.root.getByRole('group', { name: part });
    await signatory.getByRole('textbox', { name: 'Name' }).fill(name);
    await signatory.getByRole('textbox', { name: 'Job Title' }).fill('Manager');
  }
  await form.selectInDropdown('Working Days', 'Sunday', 'Monday');
  await form.selectInDropdown('Period of work', 'Evening');
  // Only the evening was selected, so the form must not ask for morning hours.
  await expect(form.root.getByText('Working Start Time(Morning)')).toHaveCount(0);
  await form.setTime('Working Start Time(Evening)', '4:30 PM');
  // The end at 4:00 PM lies before the start at 4:30 PM, so the first submit below has to be
  // refused.
  await form.setTime('Working End Time(Evening)', '4:00 PM');
  await form.attachFiles('Articles of Association', 'articles.pdf');
  await form.attachFiles('Staff List', 'staff.pdf');
  await form.attachFiles('Program And Activities Report', 'report.pdf');
  await form.attachFiles('Amount of capital', 'capital.pdf');
  await form.root.getByRole('checkbox').click();

  await form.submit();
  await expect(form.root.getByText('End time should be more then start time')).toBeVisible();
  await form.setTime('Working End Time(Evening)', '8:00 PM');

  // The job title is only a space, which must count as empty.
  await addMember(form, ['Amal', ' ', '0501234567', 'amal@example.com']);
  await expect(page.getByText('Please fill fields necessary')).toBeVisible();
  // All fields are filled in this time, but the telephone number is too short to be accepted, so
  // there must still be no card.
  await addMember(form, ['Amal', 'Chair', '123', 'amal@example.com']);
  await expect(page.locator('app-rows .velmo-card')).toHaveCount(0);
  await addMember(form, ['Amal', 'Chair', '0501234567', 'amal@example.com']);
  await expect(page.locator('app-rows .velmo-card')).toHaveCount(1);
  await addMember(form, ['Basim', 'Member', '0501234568', 'basim@example.com']);
  // Two members are one short of the minimum. The check of the calls below proves that the form
  // was stopped before anything was sent.
  await form.submit();
  await expect(page.getByText('Board members (at least 3').last()).toBeVisible();
  expect(await backOffice.getCalls(`${NEW_LICENCE}.createOrModifyOrRenewRequest`)).toHaveLength(0);

  await addMember(form, ['Khaled', 'Member', '0501234569', 'khaled@example.com']);
  await expect(page.locator('app-rows .velmo-card')).toHaveCount(3);
  // After a member is added, the focus returns to the name, ready for the next entry.
  await expect(form.field('Name').last()).toBeFocused();

  // The form cannot be submitted while the fields for a new board member are incomplete.
  await form.field('Name').last().fill('Hind');
  await form.field('Job Title').last().fill('Member');
  // Restricting the locator to visible messages keeps hidden ones out of the count. It is
  // evaluated again at each use, so it serves for both counts below.
  const missing = form.root.getByText('Required field').filter({ visible: true });
  await form.submit();
  await expect(page.getByText('Please fill fields necessary')).toBeVisible();
  await expect(form.field('Tel No').last()).toBeFocused();
  // Name and job title are filled in, which leaves the telephone number and the email address as
  // the two missing fields.
  await expect(missing).toHaveCount(2);
  // The error messages disappear when the user clears the fields for the new board member.
  for (const label of ['Name', 'Job Title']) await form.field(label).last().fill('');
  await expect(missing).toHaveCount(0);
  await form.field('Name').last().fill('Omar');
  await form.field('Job Title').last().fill('Member');
  await form.field('Tel No').last().fill('0501234570');
  // Only the email address is missing now, so the focus has to move past the completed telephone
  // field.
  await form.submit();
  await expect(form.field('Email Address').last()).toBeFocused();
  await form.field('Email Address').last().fill('omar@example.com');
  // The add button is not pressed for this member. Submitting with complete entry fields must add
  // the member by itself, which is why the request below contains a fourth person.
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${NEW_LICENCE}.createOrModifyOrRenewRequest`);
  // The list of board members must match in length and order: the three added members, then the
  // one taken from the entry fields. The refused attempts may not appear in it.
  expect(body).toMatchObject({
    actionNeeded: '1',
    charityType: 266990000,
    charityName: 'Al Waha',
    landLine: '0097142345678',
    activityType: 266990000,
    activityScope: 266990000,
    workingDays: [266990001, 266990002],
    workingPeriod: [266990001],
    workingStartTimeEvening: ' 4:30:00 PM',
    workingEndTimeEvening: ' 8:00:00 PM',
    administratorName: 'Amal',
    financeEmployeeName: 'Basim',
    generalDirectorateEmployeeName: 'Khaled',
    requestProvider: 'جمعية الواحة الخيرية',
    date: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
    documents: anyFileIds(4),
    previousDocuments: [],
    boardOfDirectorsList: [
      {
        boardOfDirectorsEmployeeName: 'Amal',
        jobTitleOfDirectors: 'Chair',
        phoneNumberOfDirectors: '0501234567',
        emailAddressOfDirectors: 'amal@example.com',
        isNew: true,
      },
      { boardOfDirectorsEmployeeName: 'Basim' },
      { boardOfDirectorsEmployeeName: 'Khaled' },
      { boardOfDirectorsEmployeeName: 'Omar' },
    ],
  });
  // A first application has no earlier licence to refer to, unlike the renewal and the
  // cancellation in the tests below.
  expect(body).not.toHaveProperty('mainRequestId');
});

test('a charity renews an expired licence and modifies a valid one', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/18/renew-license-registration', charity);
  const form = new Form(page);
  // Maps each number to the text of its rejection. A licence that is still valid is refused here
  // and an expired one is accepted, the reverse of the rule for modifications and cancellations.
  const rejectedNumbers = {
    NOWHERE: 'Invalid permit or request number',
    'CHARITY-LICENCE-PROGRESS': 'was not approved yet',
    'CHARITY-LICENCE-RENEWED': 'This request was renewed',
    'CHARITY-LICENCE-APPROVED': 'still valid',
  };
  await form.searchPermit('Previous Permit Number', rejectedNumbers, 'CHARITY-LICENCE-EXPIRED');
  await expect(form.field('Name of Charity')).toBeDisabled();
  await form.fill({ 'Manager Name': 'Salem' });
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [renewal] = await backOffice.getCalls(`${FOLLOW_UP}.createOrModifyOrRenewRequest`);
  // The hour may vary, but the format may not: ' 8:00:00 AM' would match, with its leading space.
  // No file was attached, so all four ids are listed as previous documents.
  expect(renewal.body).toMatchObject({
    actionNeeded: '2',
    mainRequestId: (renewal.body as { id: string }).id,
    managerName: 'Salem',
    workingStartTimeMorning: expect.stringMatching(/^ \d+:00:00 [AP]M$/),
    documents: [],
    previousDocuments: anyFileIds(4),
  });
  await form.returnToDashboard();

  await backOffice.openApp(page, '/services/forms/6/18/modify-license-registration-information', charity);
  // Creates a permit that comes from a renewal. Only the API for renewals finds such permits.
  const values = { actionNeeded: '2' };
  // '2' is the action code that the renewal above has just sent.
  const number = await backOffice.createRequest(FOLLOW_UP, { account: 'charity', values, state: 'approved' });
  // Without a third argument only the rejection is tested. The search that succeeds follows once
  // the mock is in place.
  await form.searchPermit('Permit Number', { 'CHARITY-LICENCE-EXPIRED': 'expired' });
  // With this answer the first API cannot supply the permit, so the form has to get it from the
  // API for renewals.
  await backOffice.mockResponse(`${NEW_LICENCE}.getRequest`, { status: 404 });
  // `replace` with a string changes only the first V, which turns the created number into the one
  // to search for as a permit number.
  await form.searchPermit('Permit Number', {}, number.replace('V', 'P'));
  await form.fill({ 'Name of Charity': 'Al Waha', 'Modification Reason': 'A new name' });
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // The renewal was the first call to this method, so the modification is the second.
  const [, change] = await backOffice.getCalls(`${FOLLOW_UP}.createOrModifyOrRenewRequest`);
  expect(change.body).toMatchObject({ actionNeeded: '4', charityName: 'Al Waha', modificationReason: 'A new name' });
  await form.returnToDashboard();
});

test('a renewal keeps its input when the user opens another page, and when the session expires on submit', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/6/18/renew-license-registration', charity);
  const form = new Form(page);
  const rows = page.locator('app-rows .velmo-card');
  await form.searchPermit('Previous Permit Number', {}, 'CHARITY-LICENCE-EXPIRED');
  await form.fill({ 'Manager Name': 'Salem' });
  await addMember(form, ['Amal', 'Chair', '0501234567', 'amal@example.com']);
  // The field is found by its text and looked up again at each use, so the same locator can check
  // the file after the user has left the form and returned.
  const staff = form.root.locator('app-form-field').filter({ hasText: 'Staff List' });
  await staff.getByRole('button', { name: 'Remove' }).click();
  await form.attachFiles('Staff List', 'new-staff.pdf');
  await form.root.getByRole('checkbox').click();
  // Four board members come from the licence, and the fifth was just added.
  await expect(rows).toHaveCount(5);

  await leaveAndReturn(page);
  await expect(staff).toContainText('new-staff.pdf');
  // The session ends exactly at the call that submits the renewal, so the app already holds the
  // complete input when it learns that the user must sign in again.
  await backOffice.expireSessionAtCall(`${FOLLOW_UP}.createOrModifyOrRenewRequest`);
  await form.submit();
  await expect(dialog(page)).toContainText('has been kept');
  await closeDialog(page);
  await signIn(page, backOffice, 'charity@example.com');

  // Nothing is entered again after the sign-in. The second submit succeeds only if the members,
  // the file and the checkbox have survived.
  await expect(rows).toHaveCount(5);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // The interrupted attempt may be recorded too, so the last call is the one to check.
  const { body } = (await backOffice.getCalls(`${FOLLOW_UP}.createOrModifyOrRenewRequest`)).at(-1)!;
  expect(body).toMatchObject({ actionNeeded: '2', managerName: 'Salem', documents: anyFileIds(1) });
  expect((body as { boardOfDirectorsList: [] }).boardOfDirectorsList).toHaveLength(5);
});

test('the correction of a licence renewal is sent to the API for renewals', async ({ backOffice, page }) => {
  // The missing modification reason marks this request as a renewal, so the name stays locked. A
  // later test uses the same action code with a reason, and there the name can be edited.
  const values = { actionNeeded: '2', modificationReason: null };
  const number = await backOffice.createRequest(FOLLOW_UP, { account: 'charity', values });
  await backOffice.setRequestState(number, 'returned', 'Who is the chair?');
  await backOffice.openApp(
    page,
    `/auth/dashboard/licensing-charities-renew-or-modify-license/${number}/update`,
    charity,
  );
  const form = new Form(page);
  await expect(page.getByText('Who is the chair?')).toBeVisible();
  await expect(form.field('Name of Charity')).toBeDisabled();

  const rows = page.locator('app-rows .velmo-card');
  await addMember(form, ['Amal', 'Chair', '0501234567', 'amal@example.com']);
  await expect(rows).toHaveCount(5);
  // Removes the member that was just added and one that was already stored, which leaves three of
  // five. Both removals have to be confirmed in a dialog.
  for (const row of [rows.last(), rows.first()]) {
    await row.getByRole('button').click();
    await closeDialog(page);
  }
  await expect(rows).toHaveCount(3);
  const staff = form.root.locator('app-form-field').filter({ hasText: 'Staff List' });
  await staff.getByRole('button', { name: 'Remove' }).click();
  await form.attachFiles('Staff List', 'staff.pdf');
  // As long as the correction is not submitted, the back office must not hear of the removals.
  expect(await backOffice.getCalls(`${NEW_LICENCE}.deletBoardOfDirectors`)).toHaveLength(0);

  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // Two members were removed but only one deletion is sent, because the back office never knew the
  // member who was added and removed in the same session.
  expect(await backOffice.getCalls(`${NEW_LICENCE}.deletBoardOfDirectors`)).toHaveLength(1);
  // The app must not delete documents in the back office, because the licence that is still valid may use them.
  expect(await backOffice.getCalls('DocumentsClient.deleteAttachment')).toHaveLength(0);
  const [review] = await backOffice.getCalls(`${FOLLOW_UP}.reviewRequest`);
  expect(review.path).toContain(number);
  // A correction sends all its files as documents: three that were kept and the new staff list.
  // The list of previous documents stays empty.
  expect(review.body).toMatchObject({ actionNeeded: '2', documents: anyFileIds(4), previousDocuments: [] });
  expect((review.body as { boardOfDirectorsList: [] }).boardOfDirectorsList).toHaveLength(3);

  // The valid licence keeps the board member that the renewal no longer contains.
  await form.returnToDashboard();
  await navigate(page, '/auth/dashboard/licensing-charities-new-license-registration/CHARITY-LICENCE-APPROVED/preview');
  await expect(rows).toHaveCount(4);
});

test('a charity can edit its licence data when a modification is returned again', async ({ backOffice, page }) => {
  // The first correction was submitted with the code of a renewal.
  const values = { actionNeeded: '2', modificationReason: 'A new name' };
  // The action code is that of a renewal, so only the modification reason can tell the app that
  // the licence data must be editable.
  const number = await backOffice.createRequest(FOLLOW_UP, { account: 'charity', values, state: 'returned' });
  const path = `/auth/dashboard/licensing-charities-renew-or-modify-license/${number}/update`;
  await backOffice.openApp(page, path, charity);
  const form = new Form(page);
  await expect(form.field('Modification Reason')).toHaveValue('A new name');
  await expect(form.field('Name of Charity')).toBeEnabled();
});

test('a corrected licence application contains only the stored hours of the selected working periods', async ({
  backOffice,
  page,
}) => {
  const form = new Form(page);
  // The first round starts with a stored working period. The second starts without one and selects
  // the morning in the form. Both have to end with the same kind of request.
  for (const workingPeriod of [[266990000], []]) {
    const values = { workingPeriod };
    const number = await backOffice.createRequest(NEW_LICENCE, { account: 'charity', values, state: 'returned' });
    await backOffice.openApp(
      page,
      `/auth/dashboard/licensing-charities-new-license-registration/${number}/update`,
      charity,
    );
    if (!workingPeriod.length) await form.selectInDropdown('Period of work', 'Morning');
    await form.root.getByRole('checkbox').click();
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    // The second round also sees the call of the first, so only the last one belongs to the
    // current request.
    const { body } = (await backOffice.getCalls(`${NEW_LICENCE}.reviewRequest`)).at(-1)!;
    // The test never enters any hours, so the morning time has to come from the stored request.
    // The evening was not selected and must be sent as null.
    expect(body).toMatchObject({ workingStartTimeMorning: expect.any(String), workingStartTimeEvening: null });
  }
});

test('the preview of a cancelled charity licence is read-only and shows the reason for the cancellation', async ({
  backOffice,
  page,
}) => {
  const values = { licenseWithdrawReason: 'We moved away' };
  const number = await backOffice.createRequest(NEW_LICENCE, { account: 'charity', values, state: 'cancelled' });
  await backOffice.openApp(
    page,
    `/auth/dashboard/licensing-charities-new-license-registration/${number}/preview`,
    charity,
  );
  const form = new Form(page);
  await expect(form.field('Reason for cancellation')).toHaveValue('We moved away');
  await expect(form.root.getByText('Articles of Association')).toHaveCount(0);
  // `exact` keeps a longer heading that contains the same words from matching.
  await expect(form.root.getByRole('heading', { name: 'Board of Directors', exact: true })).toBeVisible();
  // One selector covers the ways to change something: enabled inputs, text areas and boxes, and
  // buttons of any state. A single match would mean that the preview is not read-only.
  await expect(form.root.locator('input:enabled, textarea:enabled, .velmo-box:enabled, ion-button')).toHaveCount(0);
});

test('a charity must enter a reason and confirm a dialog to cancel its licence', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/6/18/cancel-license-registration', charity);
  const form = new Form(page);
  // Only an approved licence that is still valid can be cancelled. The three numbers stand for one
  // that is already cancelled, one that has expired and one that is not approved yet.
  const rejectedNumbers = {
    'CHARITY-LICENCE-CANCELLED': 'is canceled before',
    'CHARITY-LICENCE-EXPIRED': 'expired',
    'CHARITY-LICENCE-END-PROGRESS': 'was not approved yet',
  };
  await form.searchPermit('Permit Number', rejectedNumbers, 'CHARITY-LICENCE-APPROVED');
  await expect(page.locator('app-rows .velmo-card')).toHaveCount(4);
  await form.submit();
  await expect(page.getByText('Please fill all the missing fields')).toBeVisible();
  await form.fill({ 'Reason for cancellation': 'We moved away' });
  await form.submit();
  // Cancel in this dialog only stops the submission. The form keeps the reason, so the next submit
  // works without new input.
  await closeDialog(page, 'Cancel');
  expect(await backOffice.getCalls(`${CANCELLATION}.createOrModifyOrRenewRequest`)).toHaveLength(0);

  await form.submit();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${CANCELLATION}.createOrModifyOrRenewRequest`);
  // The action code is a number and the activity type an object with a `value`, whereas the
  // application sends a string and a plain number. Even the previous documents are empty, because
  // a cancellation passes on no files of the licence.
  expect(body).toMatchObject({
    actionNeeded: 3,
    mainRequestId: (body as { id: string }).id,
    permitNumber: 'CHARITY-LICENCE-APPROVED',
    licenseWithdrawReason: 'We moved away',
    email: 'charity@example.com',
    companyCenterName: 'جمعية الواحة الخيرية',
    workingDays: [266990000, 266990001],
    activityType: { value: 266990000 },
    documents: [],
    previousDocuments: [],
  });
  await form.startNextRequest();
  await expect(form.field('Permit Number')).toHaveValue('');
});

test('the cancellation form shows morning and evening hours if the licence does not specify the working hours', async ({
  backOffice,
  page,
}) => {
  // The record has no working period and only one time, the start in the evening. The form may not
  // conclude from this that the morning can be hidden.
  const licence = { isFound: true, isApproved: true, id: 'licence', workingStartTimeEvening: '2026-01-01T13:00:00Z' };
  // The answer is fixed, so the licence found below is this record and not the one that belongs to
  // the number typed in.
  await backOffice.mockResponse(`${NEW_LICENCE}.getRequestByRequestOrPermitNumberfoCancelForm`, { body: licence });
  await backOffice.openApp(page, '/services/forms/6/18/cancel-license-registration', charity);
  const form = new Form(page);
  await form.searchPermit('Permit Number', {}, 'CHARITY-LICENCE-APPROVED');
  // The pattern matches a start and an end button for each period, so morning and evening together
  // give four.
  await expect(form.root.getByRole('button', { name: /^Working (Start|End) Time/ })).toHaveCount(4);
});

test('a charity corrects a returned request for the cancellation of its licence', async ({ backOffice, page }) => {
  // The preview and the correction share this path and differ only in the last segment.
  const requestPath = '/auth/dashboard/licensing-charities-cancel-license-registration/CHARITY-LICENCE-END-RETURNED';
  await backOffice.openApp(page, `${requestPath}/preview`, charity);
  const form = new Form(page);
  await expect(form.field('Reason for cancellation')).toBeDisabled();
  await expect(form.field('Submission Date'), 'The API returns only the date of the licence.').toHaveCount(0);
  await navigate(page, `${requestPath}/update`);
  await expect(page.getByText('Please attach a clearer copy')).toBeVisible();
  await form.fill({ 'Reason for cancellation': 'Another reason' });
  await form.submit();
  await dialog(page).getByRole('button', { name: 'Confirm' }).click();
  await expect(dialog(page)).toContainText('Request Number');
  // Unlike the correction of an event cancellation, this one goes to a review method, and the
  // request is identified by the number in the path.
  const [{ path, body }] = await backOffice.getCalls(`${CANCELLATION}.reviewRequest`);
  expect(path).toContain('CHARITY-LICENCE-END-RETURNED');
  expect(body).toMatchObject({
    actionNeeded: 3,
    licenseWithdrawReason: 'Another reason',
    email: 'charity@example.com',
  });
});
