/*
 * Takes the forms of official organisations through their life cycle in a browser: a request for a
 * mufti or lecturer, and the permit for a religious activity. Tests fill forms through Form, set
 * the state of requests directly in the back office, and read the submitted bodies with getCalls.
 * Some start from stored requests with fixed names such as MUFTI-RETURNED, others create their own
 * with createRequest. In the permit tests a request number V-… turns into the permit number P-… on
 * approval, and later steps search for that permit.
 */
import { expect, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

const official = { as: 'official', language: 'en' } as const;
/**
 * A common prefix: the tests append the kind of request, then its number, then preview or update.
 */
const dashboardPath = '/auth/dashboard/request-for-mufti-muslim-scholar-muslim-lecturer-preacher';

// At the top level this triples the timeout of every test in the file.
test.slow();

/**
 * Both dates are set without a value, so the activity starts and ends on the initial date of the
 * picker. The bodies expected below rely on the day and times chosen here: Sunday is sent as '2',
 * and 9:30 AM in a format that depends on the client.
 */
async function fillSchedule(form: Form) {
  await form.setDate('Activity Start Date');
  await form.setDate('Activity End Date');
  await form.selectInDropdown('Days Holding The Activity', 'Sunday');
  await form.setTime('Activity Time from', '9:30 AM');
  await form.setTime('Activity Time to', '1:00 PM');
}

test('an official organisation requests a mufti for a session', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/2/2/mufti-muslim-scholar', official);
  const form = new Form(page);
  await form.selectInPicker('Session Type', 'Open meeting');
  await form.selectInPicker('Target Catagory', 'Students');
  await form.selectInPicker('Target Catagory Gender', 'Everybody');
  await fillSchedule(form);
  await form.fill({
    'Landline Number': '043456789',
    'Organization Address': 'Street 12',
    'Session Subject': 'Fasting',
    'Estimated Attendance': '120',
  });
  // Typing a text is not enough: without a place chosen from the suggestions the form has no
  // coordinates to send, and it must refuse to submit.
  await form.root.getByPlaceholder('Enter Location').fill('Somewhere');
  await form.submit();
  await expect(form.root.getByText('Please enter a valid location')).toBeVisible();
  await form.selectPlace('Al Barsha');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls('MuftiMuslimScholarClient.createOrModifyOrRenewRequest');
  // The times begin with a space and include seconds. The place is sent as an object with two
  // numbers and an address.
  expect(body).toMatchObject({
    requestProvider: expect.any(String),
    applicantName: expect.any(String),
    sessionType: 266990001,
    activityDays: ['2'],
    executionStartTime: ' 9:30:00 AM',
    executionEndTime: ' 1:00:00 PM',
    executionPlace: { lat: expect.any(Number), long: expect.any(Number), address: 'Al Barsha, Dubai' },
  });
});

test('an official organisation sees which mufti is assigned to its approved request', async ({ backOffice, page }) => {
  await backOffice.openApp(page, `${dashboardPath}-mufti-muslim-scholar/MUFTI-APPROVED/preview`, official);
  const form = new Form(page);
  // The approved request shows the assigned mufti in place of the proposed one. The returned
  // request below has no field for an assigned mufti at all.
  await expect(form.field('Executive Mufti')).toBeDisabled();
  await expect(form.field('Proposed Mufti')).toHaveCount(0);

  await backOffice.openApp(page, `${dashboardPath}-mufti-muslim-scholar/MUFTI-RETURNED/update`, official);
  await expect(form.field('Executive Mufti')).toHaveCount(0);
  await form.fill({ 'Session Subject': 'Fasting' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls('MuftiMuslimScholarClient.reviewRequest');
  expect(body).toMatchObject({ sessionSubject: 'Fasting', materialNeeded: expect.any(Array) });
  expect(body).not.toHaveProperty('mainRequestId');
});

test('an official organisation requests a lecturer for an event', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/2/2/muslim-lecturer-preacher', official);
  const form = new Form(page);
  await form.selectInPicker('Specify Activity Type (others)', 'Lecture');
  // Locators search the page anew at each use, so this constant serves while the field comes and
  // goes, and also for the pages opened later in the test.
  const nationality = form.root.getByRole('button', { name: /^Nationality Of Lecturer/ });
  await expect(nationality).toHaveCount(0);
  // The nationality is offered just while no lecturer is selected: clearing the name shows it, and
  // selecting Other hides it again.
  await form.root.getByRole('button', { name: /^Name of Lecturer/ }).click();
  await page.getByRole('button', { name: 'Clear' }).click();
  await expect(nationality).toBeVisible();
  await form.selectInDropdown('Name of Lecturer', 'Other');
  await expect(nationality).toHaveCount(0);
  await form.selectInDropdown('Other Targets', 'School students');
  await form.selectInPicker('Target Catagory Gender', 'Men');
  await fillSchedule(form);
  await form.selectInPicker('Emirate', 'Karsa');
  await form.selectInPicker('Activity Language', 'Arabic');
  await form.selectInPicker('Auxiliaries for presenting', 'Online');
  await form.selectInPicker('Presenting Program Name', 'Zoom');
  await form.fill({
    'Name of Other Lecturer': 'Ahmed Saleh',
    'Organization Address': 'Street 12',
    'Type Of Activity Title': 'Mercy',
    'Target Age Group': '14',
    'School Student (Catagory Age)': '14',
    'Estimated Attendance': '100-150',
    Place: 'The large hall',
  });
  const attendance = form.field('Estimated Attendance');
  await expect(attendance, 'The numeric keyboard of iPhones has no hyphen.').toHaveAttribute('inputmode', 'text');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const client = 'MuslimLecturerPreacherClient';
  const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
  // The selection Other is sent as a fixed identifier, and the typed name travels separately in
  // otherLecturerName. The attendance stays a string, because it may be a range such as 100-150.
  expect(body).toMatchObject({
    lecturerName: 'a6da158c-773c-ec11-a975-00505697235d',
    otherLecturerName: 'Ahmed Saleh',
    target: [266990005],
    estimatedAttendeesNumber: '100-150',
    executionStartTime: ' 9:30:00 AM',
    programName: 266990000,
  });
  expect(body).not.toHaveProperty('applicantName');

  // Without a lecturer the stored request opens with the nationality visible, so the test can
  // clear it directly. The button must then end with the placeholder Select.
  const values = { lecturerName: null };
  const number = await backOffice.createRequest(client, { account: 'official', state: 'returned', values });
  await backOffice.openApp(page, `${dashboardPath}-muslim-lecturer-preacher/${number}/update`, official);
  await nationality.click();
  await page.getByRole('button', { name: 'Clear' }).click();
  await expect(nationality).toHaveText(/Select$/);

  await backOffice.openApp(page, `${dashboardPath}-muslim-lecturer-preacher/LECTURER-RETURNED/update`, official);
  await form.fill({ 'Type Of Activity Title': 'Patience' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [correction] = await backOffice.getCalls(`${client}.reviewRequest`);
  expect(correction.body).toMatchObject({ activitySuggestedTitle: 'Patience', lecturerName: expect.any(String) });
});

const activity = 'EstablishReligiousActivityClient';

test('an official organisation requests, modifies, renews and cancels a permit for a religious activity', async ({
  backOffice,
  page,
}) => {
  // The form and the field below are created before a page is open. That works because their
  // locators are resolved when they are used.
  const form = new Form(page);
  const reason = form.field('Reason for cancellation');
  const open = (path: string) => backOffice.openApp(page, path, official);
  const searchPermit = async (path: string, permit: string) => {
    await open(`/services/forms/2/13/${path}`);
    await form.searchPermit('Permit Number', {}, permit);
  };
  // The wait comes first, because the text is read once and without retrying. If it contained no
  // number, the match would be null and the test would fail here.
  const getRequestNumber = async () => {
    await expect(dialog(page)).toContainText('Request Number');
    return /V-\d+/.exec((await dialog(page).textContent())!)![0];
  };
  const submitRequest = async () => {
    await form.submit();
    return getRequestNumber();
  };
  // Submitting a cancellation first opens a dialog that asks for confirmation. The second dialog
  // is told apart by its text, for which getRequestNumber waits.
  const cancelPermit = async (reasonText: string) => {
    await reason.fill(reasonText);
    await form.submit();
    await dialog(page).getByRole('button', { name: 'Confirm' }).click();
    return getRequestNumber();
  };
  // Approves the request and returns the number of the resulting permit, for example P-12 for
  // V-12.
  const approve = async (number: string) => {
    await backOffice.setRequestState(number, 'approved');
    return number.replace('V', 'P');
  };

  await open('/services/forms/2/13/new-event');
  await form.selectInPicker('Type of Activity', 'Lecture');
  await form.selectInPicker('Activity Language', 'Arabic');
  await form.selectInPicker('Activity Place of Residence', 'The entity’s premises');
  await form.selectInDropdown('Region', 'Al Marsa');
  await fillSchedule(form);
  await form.selectInPicker('Activity subscription fees', 'With a fee');
  await form.selectInPicker('Attendance Type', 'Everybody');
  await form.selectInPicker('Invitation Type', 'Private');
  await form.selectInDropdown('Activity Announcement', 'Social media');
  // Some of these fields belong to selections made above: the fee of 20 to With a fee, Employees
  // to Private, and Our page to Social media. The selections therefore come first.
  await form.fill({
    'Activity Owner': 'Khaled',
    'Activity Title': 'Mercy',
    'About Activity': 'A lecture',
    'Lecturers Names': 'Ahmed Saleh',
    'Other fees(AED)': '20',
    'Specify Invitation Type (Private For)': 'Employees',
    'Social media (mention it)': 'Our page',
  });
  await form.attachFiles('A Colored Copy Of The Passport', 'passport.pdf');
  await form.attachFiles('CV Of The Lecturer', 'cv.pdf');
  await form.attachFiles('Copy of the Emirates ID', 'id.pdf');
  await form.attachFiles('Copies Of The Scientific', 'certificate.pdf');
  await form.attachFiles('Copy Of Residency', 'residency.pdf');
  await form.attachFiles('Colored Personal Photo', 'photo.png');
  await form.root.getByRole('checkbox').click();
  const number = await submitRequest();
  const [{ body }] = await backOffice.getCalls(`${activity}.createOrModifyOrRenewRequest`);
  // This client expects 09:30 AM with two digits and no seconds, unlike the clients for muftis and
  // lecturers. The six documents are the six files attached above.
  expect(body).toMatchObject({
    actionNeeded: '1',
    activityStartTime: ' 09:30 AM',
    subscriptionFees: '20',
    specifySocialMedia: 'Our page',
    region: expect.any(String),
    documents: Array(6).fill(expect.any(String)),
  });
  // No email was entered and the activity does not take place in a mosque, so neither key may be
  // sent, not even as null.
  for (const key of ['email', 'mosqueNameNumber']) expect(body).not.toHaveProperty(key);

  // The pairs form a chain from Mercy to Patience to Hope. The second round finds Patience in the
  // field just if the first correction was stored.
  for (const [previous, title] of [
    ['Mercy', 'Patience'],
    ['Patience', 'Hope'],
  ]) {
    await backOffice.setRequestState(number, 'returned', `Not ${previous}`);
    await open(`/auth/dashboard/holding-an-religious-event/${number}/update`);
    await expect(page.getByText(`Not ${previous}`)).toBeVisible();
    await expect(form.field('Activity Title')).toHaveValue(previous);
    await form.fill({ 'Activity Title': title });
    await form.root.getByRole('checkbox').click();
    // A correction keeps the number of the request, so the same number can be returned again in
    // the next round.
    expect(await submitRequest()).toBe(number);
  }
  // This is reassigned below, because each renewal yields a permit with a new number.
  let permit = await approve(number);

  await searchPermit('modify-event-information', permit);
  await expect(form.field('Activity Title')).toHaveValue('Hope');
  await form.fill({ 'Activity Title': 'Charity' });
  // The returned number is dropped on purpose: the change applies to the existing permit, which
  // the next search finds under its old number with the title Charity.
  await approve(await submitRequest());

  // The second round renews the permit that the first one produced. It must not show first.pdf,
  // since each renewal asks for a fresh copy of the permit before it.
  for (const copy of ['first.pdf', 'second.pdf']) {
    await searchPermit('renew-event', permit);
    await expect(form.field('Activity Title')).toHaveValue('Charity');
    await expect(form.root.getByText(/(first|second)\.pdf/)).toHaveCount(0);
    await form.attachFiles('Copy Of The Previous Permit', copy);
    permit = await approve(await submitRequest());
  }

  await searchPermit('cancel-event', permit);
  let cancellation = await cancelPermit('Rain');
  for (const [previous, reasonText] of [
    ['Rain', 'Storm'],
    ['Storm', 'Flood'],
  ]) {
    await backOffice.setRequestState(cancellation, 'returned', `Why ${previous}?`);
    await open(`/auth/dashboard/holding-an-religious-event-cancel-event/${cancellation}/update`);
    await expect(page.getByText(`Why ${previous}?`)).toBeVisible();
    await expect(reason).toHaveValue(previous);
    // Each correction of the cancellation replaces the number, so that the next round and the
    // approval use the latest one.
    cancellation = await cancelPermit(reasonText);
  }
  await approve(cancellation);
  await open('/services/forms/2/13/renew-event');
  // After the approved cancellation the search must lead to a message instead of a form. Here the
  // permit is passed together with that message, while the successful searches pass an empty
  // object.
  await form.searchPermit('Permit Number', { [permit]: 'canceled before' });
});

test('the form for an event loads the mosques of the region only if the event takes place in a mosque', async ({
  backOffice,
  page,
}) => {
  await backOffice.openApp(page, '/services/forms/2/13/new-event', official);
  const form = new Form(page);
  const region = form.root.getByRole('button', { name: /^Region/ });
  // The error is set up before the region is chosen for the first time. If the form loaded mosques
  // for the entity's premises too, the error would show up there already.
  await backOffice.mockResponse('LookupsClient.getMosquesByRegionId', 'serverError');
  await form.selectInPicker('Activity Place of Residence', 'The entity’s premises');
  await form.selectInDropdown('Region', 'Al Marsa');
  await expect(region).toContainText('Al Marsa');

  await form.selectInPicker('Activity Place of Residence', 'Mosque');
  await closeDialog(page);
  // After the failed loading the region is reset, so that selecting it again starts another
  // attempt. Nothing lifts the mocked error in between, so the test relies on it applying to a
  // single call.
  await expect(region).toContainText('Select');
  await form.selectInDropdown('Region', 'Al Marsa');
  await form.selectInDropdown('Mosque Name / No.', 'Al Noor Mosque - Al Marsa');
});

test('the renewal of an event permit includes the documents of the previous permit', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/2/13/renew-event', official);
  const form = new Form(page);
  await form.fill({ 'Permit Number': 'ACTIVITY-APPROVED' });
  await form.root.getByRole('button', { name: 'Search' }).click();
  await expect(form.field('Lecturers Names')).toBeDisabled();
  await form.attachFiles('Copy Of The Previous Permit', 'stamped.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${activity}.createOrModifyOrRenewRequest`);
  // A renewal sends '2' as actionNeeded, where a new request sends '1'. The newly attached copy
  // goes into documents, and the files of the old permit are listed separately in
  // previousDocuments, which may hold more than one.
  expect(body).toMatchObject({
    actionNeeded: '2',
    mainRequestId: expect.any(String),
    documents: [expect.any(String)],
    previousDocuments: expect.arrayContaining([expect.any(String)]),
  });
  const [number] = /V-\d+/.exec((await dialog(page).textContent())!)!;
  await backOffice.setRequestState(number, 'returned', 'The copy is not legible');
  await backOffice.openApp(page, `/auth/dashboard/holding-an-religious-event/${number}/update`, official);
  // A returned renewal shows the file submitted with it, whereas a fresh renewal starts without
  // the earlier copy.
  await expect(form.root.getByText('stamped.pdf')).toBeVisible();

  await backOffice.openApp(page, '/auth/dashboard/holding-an-religious-event/ACTIVITY-RETURNED/update', official);
  await form.fill({ 'Activity Title': 'Mercy' });
  await form.attachFiles('Other Attachments', 'plan.pdf');
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [correction] = await backOffice.getCalls(`${activity}.reviewRequest`);
  expect(correction.body).toMatchObject({ activityTitle: 'Mercy', documents: [expect.any(String)] });
});

// The same expectations are checked on two ways into the form: a returned request opened from the
// dashboard, and an approved permit found by its number.
for (const subject of ['a returned request', 'the modification of a permit'])
  test(`the app clears the values of fields that a new selection hides in ${subject}`, async ({ backOffice, page }) => {
    const isCorrection = subject === 'a returned request';
    // Stores a request with a fee of 50 and an invitation for Staff. The fee is visible at first
    // and hidden later by the test, while the invitation is hidden from the start.
    const number = await backOffice.createRequest(activity, {
      account: 'official',
      state: isCorrection ? 'returned' : 'approved',
      values: {
        activitySubscriptionFees: 266990001,
        subscriptionFees: 50,
        invitationType: 266990000,
        invitationTo: 'Staff',
      },
    });
    const form = new Form(page);
    if (isCorrection) {
      await backOffice.openApp(page, `/auth/dashboard/holding-an-religious-event/${number}/update`, official);
      await form.root.getByRole('checkbox').click();
    } else {
      await backOffice.openApp(page, '/services/forms/2/13/modify-event-information', official);
      await form.searchPermit('Permit Number', {}, number.replace('V', 'P'));
    }
    await expect(form.field('Other fees(AED)')).toHaveValue('50');
    await form.selectInPicker('Activity subscription fees', 'Free');
    await form.selectInPicker('Activity Place of Residence', 'The entity’s premises');
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const operation = isCorrection ? 'reviewRequest' : 'createOrModifyOrRenewRequest';
    const [{ body }] = await backOffice.getCalls(`${activity}.${operation}`);
    // Null tells the back office to clear a stored value. Leaving the key out would not say so,
    // which is why cleared and never stored fields are expected to differ.
    expect(body).toMatchObject({ subscriptionFees: null, mosqueNameNumber: null });
    expect(body, 'fields that were hidden from the start keep their values').toMatchObject({ invitationTo: 'Staff' });
    expect(body, 'fields without a stored value are not submitted').not.toHaveProperty('otherPlace');
  });
