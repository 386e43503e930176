import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { dialog, Form } from './form';

const CLIENT = 'IslamicInstitutionEventEstablishmentClient';
const CREATE = `${CLIENT}.createOrModifyOrRenewRequest`;
const ASK = 'EstablishReligiousActivityClient.mosqueAvailabity';
const institute = { as: 'institute', language: 'en' } as const;

test.slow();

const dismiss = (page: Page) => dialog(page).getByRole('button', { name: 'Confirm' }).click();

test('an event is held in a mosque that is free', async ({ office, page }) => {
  await office.open(page, '/services/forms/4/15/new-event', institute);
  const form = new Form(page);
  const isFree = form.form.getByRole('button', { name: 'Check Availability' });
  await form.turn('Type of Activity', 'Lecture');
  await form.turn('Activity Language', 'Other');
  await form.pick('Region', 'Al Marsa');
  await expect(isFree).toHaveCount(0);
  expect(await office.calls('LookupsClient.getMosquesByRegionId')).toHaveLength(0);
  await form.turn('Activity Place of Residence', 'Mosque');
  await isFree.click();
  expect(await office.calls(ASK)).toHaveLength(0);

  await form.pick('Mosque Name / No.', 'Al Salam Mosque - Al Marsa');
  // a question that fails can be asked again
  await office.fault(ASK, 'failed');
  await isFree.click();
  await isFree.click();
  await expect(dialog(page)).toContainText('is occupied');
  await dismiss(page);
  await form.pick('Mosque Name / No.', 'Al Noor Mosque - Al Marsa');
  await form.pick('Days Holding The Activity', 'Sunday', 'Daily');
  await form.setTime('Activity Time from', '2:30 PM');
  await form.setTime('Activity Time to', '4:05 PM');
  await isFree.click();
  await expect(dialog(page)).toContainText('Masjid Available');
  await dismiss(page);
  const noTime = { mosqueNameNumber: expect.any(String), activityStartTime: null, id: null, activityEndTime: null };
  expect((await office.calls(ASK)).map(({ body }) => body)).toEqual([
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

  await form.setDate('Activity Start Date');
  await form.setDate('Activity End Date');
  await form.turn('Target Audience', 'Youth');
  await form.pick('Activity Announcement', 'Radio');
  await form.type({
    'Lecturer Name (As per the passport)': 'Ahmed Saleh',
    'Lecturer ID Number': '784198512345671',
    'Activity Subject': 'Mercy',
    'Specify Activity Language (others)': 'Urdu',
    'Activity Site': 'The large hall',
    'Supervisor Name': 'Khaled',
    'Email Address': 'khaled@example.com',
    'Mobile Number': '0501234567',
  });
  await form.attach('CV Of The Lecturer', 'cv.pdf');
  await form.attach('Passport copy for lecturers', 'passport.pdf');
  await form.form.getByRole('checkbox').click();
  await form.submit();
  await expect(form.form.getByText('10 days in advance')).toBeVisible();
});

test('a permit is renewed, but not while its mosque is booked', async ({ office, page }) => {
  await office.open(page, '/services/forms/4/15/renew-event', institute);
  const form = new Form(page);
  const search = async (number: string) => {
    await form.type({ 'Permit Number': number });
    await form.form.getByRole('button', { name: 'Search' }).click();
  };
  await search('EVENT-PROGRESS');
  await expect(dialog(page)).toContainText('not approved yet');
  await dismiss(page);

  await search('EVENT-APPROVED');
  await form.type({ 'Activity Subject': 'Mercy' });
  await office.fault(CREATE, 'booked');
  await form.submit();
  await expect(dialog(page)).toContainText('is occupied');
  await dismiss(page);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [first, { body }] = await office.calls(CREATE);
  expect(body).toEqual(first.body);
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

test('a returned event is corrected, and a cancelled one can still be read', async ({ office, page }) => {
  const opened = '/auth/dashboard/holding-an-religious-event-islamic-institutes-and-memorization-centers';
  await office.open(page, `${opened}/EVENT-CANCELLED/preview`, institute);
  const form = new Form(page);
  await expect(form.field('Activity Subject')).toBeDisabled();
  await expect(form.form.getByRole('button', { name: 'Check Availability' })).toHaveCount(0);

  // it was asked for in time, ten days ahead
  const activityStartDate = `${new Date(Date.now() + 3 * 86_400_000).toISOString().slice(0, 10)}T08:00:00.000Z`;
  const values = { activityStartDate, activityEndDate: activityStartDate };
  const number = await office.request(CLIENT, { account: 'institute', state: 'returned', values });
  await office.open(page, `${opened}/${number}/update`, institute);
  await form.type({ 'Activity Subject': 'Mercy' });
  await form.form.getByRole('checkbox').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await office.calls(`${CLIENT}.reviewRequest`);
  expect(body).toMatchObject({
    ...values,
    activitySubject: 'Mercy',
    documents: Array(4).fill(expect.any(String)),
  });
});
