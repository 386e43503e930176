/*
 * Covers event requests of an institute: checking a mosque, renewing a permit and correcting a
 * returned request. The tests drive the form through the Form helper, answer its dialogs with
 * confirmDialog and read the recorded calls from backOffice. A mocked reply affects one call, so
 * repeating the same action shows how the form recovers. Dialogs have to be confirmed before the
 * form is used again.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const API_CLIENT = 'IslamicInstitutionEventEstablishmentClient';
const CREATE = `${API_CLIENT}.createOrModifyOrRenewRequest`;
const CHECK_MOSQUE = 'EstablishReligiousActivityClient.mosqueAvailabity';
const institute = { as: 'institute', language: 'en' } as const;

test.slow();

const confirmDialog = (page: Page) => dialog(page).getByRole('button', { name: 'Confirm' }).click();

test('an institute checks whether a mosque is available for an event', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/4/15/new-event', institute);
  const form = new Form(page);
  const availabilityButton = form.root.getByRole('button', { name: 'Check Availability' });
  await form.selectInPicker('Type of Activity', 'Lecture');
  await form.selectInPicker('Activity Language', 'Other');
  await form.selectInDropdown('Region', 'Al Marsa');
  // The check exists only for events in a mosque, so the button is missing until that place is
  // chosen.
  await expect(availabilityButton).toHaveCount(0);
  await form.selectInPicker('Activity Place of Residence', 'Mosque');
  await availabilityButton.click();
  // Without a selected mosque the click must not reach the back office.
  expect(await backOffice.getCalls(CHECK_MOSQUE)).toHaveLength(0);

  await form.selectInDropdown('Mosque Name / No.', 'Al Salam Mosque - Al Marsa');
  // The user can repeat the check after an error.
  await backOffice.mockResponse(CHECK_MOSQUE, 'serverError');
  await availabilityButton.click();
  // The first click uses up the mocked error. The second one gets the normal reply, which reports
  // this mosque as occupied.
  await availabilityButton.click();
  await expect(dialog(page)).toContainText('is occupied');
  await confirmDialog(page);
  await form.selectInDropdown('Mosque Name / No.', 'Al Noor Mosque - Al Marsa');
  // Two options are chosen here, but the request below carries a single entry in activityDays.
  await form.selectInDropdown('Days Holding The Activity', 'Sunday', 'Daily');
  await form.setTime('Activity Time from', '2:30 PM');
  await form.setTime('Activity Time to', '4:05 PM');
  await availabilityButton.click();
  await expect(dialog(page)).toContainText('Masjid Available');
  await confirmDialog(page);
  const noTime = { mosqueNameNumber: expect.any(String), activityStartTime: null, id: null, activityEndTime: null };
  // The failed check is recorded too, which makes three calls. Without times the keys are sent as
  // null. A chosen time becomes text with a leading space and a two-digit hour: 2:30 PM is sent as
  // " 02:30 PM".
  expect((await backOffice.getCalls(CHECK_MOSQUE)).map(({ body }) => body)).toEqual([
    noTime,
    noTime,
    {
      mosqueNameNumber: expect.any(String),
      activityStartTime: ' 02:30 PM',
      id: null,
      activityEndTime: ' 04:05 PM',
      activityDays: ['8'],
    },
  ]);

  // No date is passed, so the helper picks one. The end of the test relies on this date being too
  // early for the rule of 10 days in advance.
  await form.setDate('Activity Start Date');
  await form.setDate('Activity End Date');
  await form.selectInPicker('Target Audience', 'Youth');
  await form.selectInDropdown('Activity Announcement', 'Radio');
  await form.fill({
    'Lecturer Name (As per the passport)': 'Ahmed Saleh',
    'Lecturer ID Number': '784198512345671',
    'Activity Subject': 'Mercy',
    'Specify Activity Language (others)': 'Urdu',
    'Activity Site': 'The large hall',
    'Supervisor Name': 'Khaled',
    'Email Address': 'khaled@example.com',
    'Mobile Number': '0501234567',
  });
  await form.attachFiles('CV Of The Lecturer', 'cv.pdf');
  await form.attachFiles('Passport copy for lecturers', 'passport.pdf');
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(form.root.getByText('10 days in advance')).toBeVisible();
});

test('an institute can renew an event permit only if the mosque is not booked', async ({ backOffice, page }) => {
  await backOffice.openApp(page, '/services/forms/4/15/renew-event', institute);
  const form = new Form(page);
  const search = async (number: string) => {
    await form.fill({ 'Permit Number': number });
    await form.root.getByRole('button', { name: 'Search' }).click();
  };
  await search('EVENT-PROGRESS');
  await expect(dialog(page)).toContainText('not approved yet');
  await confirmDialog(page);

  await search('EVENT-APPROVED');
  await form.fill({ 'Activity Subject': 'Mercy' });
  // Only the first submit is refused as booked. The second one sends the unchanged form again and
  // succeeds.
  await backOffice.mockResponse(CREATE, 'alreadyBooked');
  await form.submit();
  await expect(dialog(page)).toContainText('is occupied');
  await confirmDialog(page);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [first, { body }] = await backOffice.getCalls(CREATE);
  // Equal bodies prove that the refusal neither cleared nor altered what the user had entered.
  expect(body).toEqual(first.body);
  // In a renewal, files taken over from the old permit go into previousDocuments, and documents
  // holds new uploads. Nothing is uploaded here, so the split is none and four.
  expect(body).toMatchObject({
    actionNeeded: '2',
    mainRequestId: expect.any(String),
    activitySubject: 'Mercy',
    activityStartTime: expect.stringMatching(/^ \d\d:00 AM$/),
    mosqueNameNumber: expect.any(String),
    region: expect.any(String),
    documents: [],
    previousDocuments: Array(4).fill(expect.any(String)),
  });
});

test('an institute corrects an event request that was returned for correction', async ({ backOffice, page }) => {
  const dashboardPath = '/auth/dashboard/holding-an-religious-event-islamic-institutes-and-memorization-centers';
  await backOffice.openApp(page, `${dashboardPath}/EVENT-CANCELLED/preview`, institute);
  const form = new Form(page);
  await expect(form.field('Activity Subject')).toBeDisabled();
  await expect(form.root.getByRole('button', { name: 'Check Availability' })).toHaveCount(0);

  // The event starts in three days. This is valid, because the original request was submitted in time.
  const activityStartDate = `${new Date(Date.now() + 3 * 86_400_000).toISOString().slice(0, 10)}T08:00:00.000Z`;
  // Start and end share one string, three times 86,400,000 ms from now with the hour set to 08:00
  // UTC. The final check expects the same strings, so the form must return untouched dates exactly
  // as it received them.
  const values = { activityStartDate, activityEndDate: activityStartDate };
  const number = await backOffice.createRequest(API_CLIENT, { account: 'institute', state: 'returned', values });
  await backOffice.openApp(page, `${dashboardPath}/${number}/update`, institute);
  await form.fill({ 'Activity Subject': 'Mercy' });
  await form.root.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${API_CLIENT}.reviewRequest`);
  // A correction sends the four existing files under documents, unlike the renewal above. The new
  // subject shows that the edit was sent along with the stored values.
  expect(body).toMatchObject({
    ...values,
    activitySubject: 'Mercy',
    documents: Array(4).fill(expect.any(String)),
  });
});
