/*
 * Drives the registration forms of the Quran centres through the app and compares what the user
 * sees with what the back office receives. A typical test opens a form with backOffice.openApp,
 * fills it by its visible labels through Form, submits, waits for the dialog with the request
 * number and then reads the recorded request with getCalls. Several tests go on to open a stored
 * request that was returned and check its correction, which goes to reviewRequest instead of
 * createOrModifyOrRenewRequest. The dialog is awaited first because getCalls is read once, so an
 * earlier read could find no call.
 */
import { expect, getAccessibilityViolations, test, useForeignTimeZone } from './fixtures';
import { closeDialog, dialog, Form, swipeToClose } from './form';

const individual = { as: 'individual', language: 'en' } as const;
const forms = '/services/forms/1/10';
const dashboardPath = '/auth/dashboard/registration-in-courses-and-competitions-centers';
/**
 * The tests type none of these values into the Pelvar forms, yet both requests must carry them. A
 * missing age fails, since expect.any(Number) matches neither undefined nor null.
 */
const person = { email: 'individual@example.com', mobileNumber: expect.any(String), age: expect.any(Number) };

// Called at file level, so it covers the tests below. Dates of birth must still go out as one
// fixed instant, such as 1985-04-12T08:00:00.000Z, whatever the time zone of the browser is.
useForeignTimeZone();

test('an individual registers for a competition at the Pelvar centre and corrects the registration', async ({
  backOffice,
  page,
}) => {
  const client = 'RegisterInCompetitionsPelvarQuenbyClient';
  await backOffice.openApp(page, `${forms}/register-in-competitions-pelvar-quenby-center`, individual);
  const form = new Form(page);
  await form.selectInPicker('Competition Type', 'Recitation');
  await form.selectInPicker('Participation Type', 'Group');
  await form.selectInPicker('It is filled out by participants', 'Other');
  await form.checkRadio('Submitted From outside', 'Yes');
  await form.fill({
    Address: 'Al Marsa',
    'Educational Level': 'School',
    'Workshop Teacher': 'Khaled',
    'Workshop Number': '12',
    'Center Name': 'Al Noor',
    'Center Area': '3',
    'Mobile Number': '0501234567',
    'participation Responsible': 'Sara',
    'Responsible Mobile Number': '0501234568',
  });
  // The area '3' holds no letter, so this submit must stop at the message. Nothing may be sent:
  // the first recorded request is compared below with 'Al Waha', and a request with '3' would come
  // before it.
  await form.submit();
  await expect(form.root.getByText('Enter at least 1 letter')).toBeVisible();
  await form.fill({ 'Center Area': 'Al Waha' });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
  // toEqual also fails on an extra key with a defined value, so this is the complete request.
  // Picker choices arrive as numbers, while the 'Yes' of the radio button arrives as the string
  // '2'.
  expect(body).toEqual({
    ...person,
    requester: 'أحمد المنصوري',
    nationality: { value: expect.any(String), label: 'United Arab Emirates' },
    dateOfBirth: '1985-04-12T08:00:00.000Z',
    address: 'Al Marsa',
    education: 'School',
    competitionType: 266990001,
    participationType: 266990001,
    submittedFrom: 266990002,
    workshopTeacher: 'Khaled',
    workshopNumber: '12',
    submittedFromOutsideIslamicKnowledgeProgram: '2',
    centerName: 'Al Noor',
    centerArea: 'Al Waha',
    centerMobileNumber: '0501234567',
    participationResponsible: 'Sara',
    responsibleMobileNumber: '0501234568',
  });

  // Opens a stored request by its fixed number. The same Form serves again because Playwright
  // locators look up their elements at the time of use.
  await backOffice.openApp(
    page,
    `${dashboardPath}-register-in-competitions-pelvar-quenby/PELVAR-COMPETITION-RETURNED/update`,
    individual,
  );
  await form.selectInPicker('It is filled out by participants', 'Other');
  // In the new registration this field was filled after 'Other' and a 'Yes' for 'Submitted From
  // outside'. Here the test selects 'Other' alone, and the field must be gone.
  await expect(form.field('Workshop Teacher')).toHaveCount(0);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [correction] = await backOffice.getCalls(`${client}.reviewRequest`);
  // The absent field must be sent as an explicit null. toMatchObject ignores extra keys but fails
  // if workshopTeacher is missing or still has its former text.
  expect(correction.body).toMatchObject({ submittedFrom: 266990002, workshopTeacher: null });
});

test('an individual registers for a course at the Pelvar centre and corrects the registration', async ({
  backOffice,
  page,
}) => {
  const client = 'RegisterInSeminarPelvarQuenbyClient';
  await backOffice.openApp(page, `${forms}/register-in-seminar-pelvar-culture-quenby-center`, individual);
  const form = new Form(page);
  await form.selectInPicker('Center', 'Quenby centre');
  await form.selectInPicker('Request Type', 'Memorization');
  await form.selectInPicker('Registration Type', 'New');
  await form.selectInPicker('Program', 'Other');
  await form.fill({
    'Educational Level': 'School',
    Address: 'Al Marsa',
    Profession: 'Teacher',
    'Other Program': 'Calligraphy',
    'Workshop Level': 'First',
    'Previous Memorization': 'None',
    'Previous Workshops Participated in (If Any)': 'None',
  });
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
  expect(body).toEqual({
    ...person,
    name: 'أحمد المنصوري',
    nationality: expect.any(String),
    dateOfBirth: '1985-04-12T08:00:00.000Z',
    educationalLevel: 'School',
    address: 'Al Marsa',
    jobTitle: 'Teacher',
    center: 266990001,
    requestType: 266990000,
    registrationType: 266990000,
    program: 266990004,
    otherProgram: 'Calligraphy',
    workshopLevel: 'First',
    previousMemorization: 'None',
    previousWorkshopsParticipatedinIfAny: 'None',
  });

  await backOffice.openApp(
    page,
    `${dashboardPath}-register-in-seminar-pelvar-culture-quenby/PELVAR-SEMINAR-RETURNED/update`,
    individual,
  );
  await form.selectInPicker('Program', 'Other');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [correction] = await backOffice.getCalls(`${client}.reviewRequest`);
  expect(correction.body).toMatchObject({ id: expect.any(String), program: 266990004, requestType: 266990000 });
  // toMatchObject says nothing about extra keys, so the absence of name needs its own check: a
  // correction leaves out the name that a new registration sends.
  expect(correction.body).not.toHaveProperty('name');
});

test('the registration for a competition offers only subcategories of the selected category', async ({
  backOffice,
  page,
}) => {
  const client = 'RegisterInCompetitionTolvaneCentersClient';
  await backOffice.openApp(page, `${forms}/register-in-competition-tolvane-centers`, individual);
  const form = new Form(page);
  await form.selectInPicker('Competition Sub Categories', 'The most beautiful voice');
  // Compares the texts of the lookup requests. If the form asked for the same list twice, the set
  // would be smaller than the array, for example 4 against 5.
  const lists = (await backOffice.getCalls('LookupsClient.getEntityNameAndId')).map(({ text }) => text);
  expect(new Set(lists).size).toBe(lists.length);
  const subCategory = form.root.getByRole('button', { name: 'Competition Sub Categories' });
  await form.selectInPicker('Competition Categories', 'Call to prayer');
  await expect(subCategory, 'in a category without subcategories').toHaveCount(0);
  await form.selectInPicker('Competition Categories', 'Quran memorization');
  await form.selectInPicker('Competition Sub Categories', 'Ten parts');
  // Selecting the category that is already selected must not clear 'Ten parts'. The request below
  // needs a string for competitionSubCategories, and null would fail.
  await form.selectInPicker('Competition Categories', 'Quran memorization');
  await form.selectInPicker('Did You Participate', 'Yes');
  await form.selectInDropdown('Branch Participated In', 'Ten parts', 'Five parts');
  await form.selectInPicker('Center Name', 'Tolvane centre - Al Tilal');
  await form.setDate('Date of Birth');
  await form.fill({ 'full Name': 'Sara', 'Mobile Number': '0501234567', Region: 'Al Marsa' });
  await form.attachFiles('Copy Of The Passport', 'passport.pdf');
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
  expect(body).toEqual({
    email: 'individual@example.com',
    nationality: { value: expect.any(String), label: 'United Arab Emirates' },
    parentMobileNumber: expect.any(String),
    requester: 'Sara',
    dateOfBirth: expect.any(String),
    mobileNumber: '0501234567',
    region: 'Al Marsa',
    previousCandidate: 266990001,
    branchParticipatedIn: [266990002, 266990003],
    centerName: expect.any(String),
    competitionCategories: expect.any(String),
    competitionSubCategories: expect.any(String),
    copyofpassportoridcard: [expect.objectContaining({ name: 'passport.pdf' })],
    documents: [expect.any(String)],
  });
  const { dateOfBirth } = body as { dateOfBirth: string };
  // setDate was called without a date, so the result is compared with the current year. Only the
  // years count: a date in 2007 passes throughout 2025, whether or not the birthday has passed.
  expect(new Date().getFullYear() - new Date(dateOfBirth).getFullYear()).toBe(18);

  await backOffice.openApp(
    page,
    `${dashboardPath}-register-in-competition-tolvane-centers/TOLVANE-COMPETITION-RETURNED/update`,
    individual,
  );
  // The stored subcategory is awaited before the failure is set up, so that loading the stored
  // request does not use up the mocked response.
  await expect(subCategory).toContainText('Five parts');
  // This category has no subcategories, so the app must not load them. An error would clear the category.
  await backOffice.mockResponse('LookupsClient.getCompetitionSubCategoriesByCategoryId', 'serverError');
  await form.selectInPicker('Competition Categories', 'Senior citizens');
  await expect(subCategory).toHaveCount(0);
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [correction] = await backOffice.getCalls(`${client}.reviewRequest`);
  // No file is attached in the correction, so the single document is the stored one. The
  // subcategory of the former category must become null rather than stay behind.
  expect(correction.body).toMatchObject({ documents: [expect.any(String)], competitionSubCategories: null });
});

test('an individual registers for a course at the Orvandel centre and later changes to another class', async ({
  backOffice,
  page,
}) => {
  const client = 'RegisterInSeminarClient';
  await backOffice.openApp(page, `${forms}/register-in-seminars-orvandel-center`, individual);
  const form = new Form(page);
  // Returns a locator, not an element, so it finds the cards that are shown at the time of use,
  // also after the list has loaded again.
  const course = (period: string) => form.root.locator('app-choice-card').getByRole('button', { name: period });
  await form.selectInPicker('List Of Courses', 'Tajweed for beginners');
  await course('Morning').click();
  // Without the option every, the failure is meant for a single request: changing the course uses
  // it up, and 'Try again' then gets the classes. The class pressed for the former course must no
  // longer be pressed.
  await backOffice.mockResponse('RegisterInSeminarClient.getTeacherAffairsSchedule', 'serverError');
  await form.selectInPicker('List Of Courses', 'Course for new Muslims');
  await expect(course('Morning')).toHaveCount(0);
  await page.locator('app-course-list').getByRole('button', { name: 'Try again' }).click();
  await expect(course('Morning')).toHaveAttribute('aria-pressed', 'false');
  await expect(course('Morning')).toHaveAccessibleName(/Gender/);
  await form.setDate('Date Of Accepting Islam');
  await form.selectInPicker('Educational Level', 'Secondary');
  await form.selectInPicker('Registration Type', 'New');
  await form.selectInPicker('Time', 'Evening');
  await form.selectInPicker('User Type', 'Resident');
  // This file belongs to 'Resident'. After the switch to 'New Muslim' it must not be sent: the
  // request below expects one document, although two files have been attached in total.
  await form.attachFiles('Copy Of a valid ID', 'id.pdf');
  await form.selectInPicker('User Type', 'New Muslim');
  await form.attachFiles('Valid Passport Copy', 'passport.pdf');
  await form.fill({ Address: 'Al Marsa' });
  await form.root.getByRole('checkbox').check();
  await course('Evening').click();
  // The second click releases the card, so the submit finds no class selected and shows the toast.
  await course('Evening').click();
  await form.submit();
  await expect(page.locator('ion-toast')).toContainText('Select one of the Course options');
  expect(await getAccessibilityViolations(page, 'app-course-list')).toEqual([]);
  await course('Evening').click();
  // The class may be full after a rejected submit, so the app loads the classes again.
  const schedule = `${client}.getTeacherAffairsSchedule`;
  // Both responses are set up before the submit, because the rejection makes the app ask for the
  // classes at once.
  await backOffice.mockResponse(`${client}.createOrModifyOrRenewRequest`, { body: { isSuccess: false } });
  await backOffice.mockResponse(schedule, { body: [] });
  await form.submit();
  await expect(page.locator('app-course-list')).toHaveText('No items are available');
  await closeDialog(page);
  // The class list is empty at this point. A detour through another course makes the app load the
  // classes again.
  await form.selectInPicker('List Of Courses', 'Tajweed for beginners');
  await form.selectInPicker('List Of Courses', 'Course for new Muslims');
  await form.setDate('Date Of Accepting Islam');
  await course('Evening').click();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  // The refused submit was recorded, too, so the accepted request is the last one, not the first.
  const body = (await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`)).at(-1)!.body;
  expect(body).toEqual({
    address: 'Al Marsa',
    coursesList: '382c14f5-7982-eb11-a2c7-00155d006f1c',
    educationLevel: 266990001,
    islamConversionDate: expect.any(String),
    registrationType: 266990000,
    requesterType: 266990002,
    time: 266990001,
    documents: [expect.any(String)],
    previousDocuments: [],
    dateOfBirth: '1985-04-12T08:00:00.000Z',
    gender: 266990000,
    courses: [expect.any(String)],
  });

  await backOffice.openApp(
    page,
    `${dashboardPath}-register-in-seminars-orvandel-center/ORVANDEL-SEMINAR-RETURNED/update`,
    individual,
  );
  await expect(course('Morning')).toHaveAttribute('aria-pressed', 'true');
  await course('Evening').click();
  await form.root.getByRole('checkbox').check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');
  const [correction] = await backOffice.getCalls(`${client}.reviewRequest`);
  const { courses, previousRegisteredCourses, documents } = correction.body as Record<string, string[]>;
  // A changed class sends one entry in courses and one in previousRegisteredCourses, and documents
  // keeps the stored file. The lengths alone would also fit an unchanged class, so the next line
  // compares the two.
  expect([courses, previousRegisteredCourses, documents].map(({ length }) => length)).toEqual([1, 1, 1]);
  expect(courses).not.toEqual(previousRegisteredCourses);

  await backOffice.openApp(
    page,
    `${dashboardPath}-register-in-seminars-orvandel-center/ORVANDEL-SEMINAR-PROGRESS/preview`,
    individual,
  );
  await expect(course('Morning')).toBeDisabled();
  await expect(course('Evening')).toHaveCount(0);

  // If the stored request has no course, the user selects one in the correction.
  const values = { coursesList: null, courses: [] };
  const number = await backOffice.createRequest(client, { account: 'individual', state: 'returned', values });
  await backOffice.openApp(page, `${dashboardPath}-register-in-seminars-orvandel-center/${number}/update`, individual);
  await form.selectInPicker('List Of Courses', 'Tajweed for beginners');
  await course('Evening').click();
  await form.root.getByRole('checkbox').check();
  await form.submit();
  await expect(dialog(page)).toContainText('Request Number');

  // The user can still view and keep their class when it is full.
  await backOffice.mockResponse(schedule, { body: [] }, { every: true });
  const returned = await backOffice.createRequest(client, { account: 'individual', state: 'returned' });
  // The empty schedule applies to both openings because of every, so the class and its hours must
  // come from the request itself.
  for (const address of [`${returned}/update`, 'ORVANDEL-SEMINAR-PROGRESS/preview']) {
    await backOffice.openApp(page, `${dashboardPath}-register-in-seminars-orvandel-center/${address}`, individual);
    await expect(course('Morning')).toHaveAttribute('aria-pressed', 'true');
    await expect(page.locator('app-course-list')).toContainText('09:00 - 11:00');
  }
});

test.describe('Registration for a Quran memorization circle', () => {
  const client = 'RegisterInQuranMemorizationTolvaneCentersClient';
  const formPath = `${forms}/register-in-quaran-memorization-tolvane-centers`;
  const submittedRequestPath = `${dashboardPath}-register-in-quaran-memorization-tolvane-centers/MEMORIZATION`;
  const ageError = 'your age is under 18';
  // Fills the fields that do not concern the place, attaches three files and stops before the
  // terms and the submit. Workshop type, address and mosque are left to the caller. The three
  // files account for the three documents in the request.
  const fill = async (form: Form) => {
    await form.selectInPicker('The applicant wishes to register', 'A child');
    await form.selectInPicker('Transportation', 'No');
    await form.fill({
      'Student Name': 'Sara',
      'Email (For Student)': 'sara@example.com',
      'Holy Quran Memorized Part': 'Two',
      'Memorization Affirmation': 'One',
    });
    await form.checkRadio('Are you a person of determination', 'No');
    await form.checkRadio('Do you suffer from a chronic disease', 'Yes');
    await form.fill({ 'Mention your disease': 'Asthma' });
    await form.checkRadio('We are very interested', 'No');
    await form.attachFiles('Personal Photo', 'photo.png');
    await form.attachFiles('Valid Passport Copy', 'passport.pdf');
    await form.attachFiles('Copy Of The Emirates ID', 'id.pdf');
  };

  test('a parent registers a child for a Quran memorization circle and corrects the registration', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, formPath, individual);
    const form = new Form(page);
    await form.selectInDropdown('Workshop Type', 'Circle in a mosque');
    await form.selectInPicker('Address', 'Al Marsa');
    await form.selectInDropdown('Mosque Name / No.', 'Al Noor Mosque - Al Marsa');
    await fill(form);
    // Ticking the box opens the terms in a modal, which the test closes before it submits. A
    // visible list item shows that the terms have loaded.
    await form.root.getByRole('checkbox').check();
    const terms = page.locator('ion-modal.terms-and-conditions');
    await expect(terms.getByRole('listitem').first()).toBeVisible();
    await terms.getByRole('button').first().click();
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [{ body }] = await backOffice.getCalls(`${client}.createOrModifyOrRenewRequest`);
    // Array(3) makes the length part of the check: two or four documents fail, even with
    // toMatchObject. requestorType '2' goes with the choice 'A child' made in fill.
    expect(body).toMatchObject({
      fullName: 'أحمد المنصوري',
      parentEmail: 'individual@example.com',
      age: expect.any(Number),
      requestorType: '2',
      studentName: 'Sara',
      workshopType: 266990000,
      address: expect.any(String),
      mosque: expect.any(String),
      nationality: expect.any(String),
      mentionYourIllness: 'Asthma',
      documents: Array(3).fill(expect.any(String)),
      previousDocuments: [],
    });

    await backOffice.openApp(page, `${submittedRequestPath}-RETURNED/update`, individual);
    await expect(form.root.getByRole('button', { name: 'Mosque Name' })).toContainText('Al Noor Mosque');
    await form.root.getByRole('checkbox').check();
    // This time the terms are closed by a swipe instead of a button, and the form must still
    // accept the submit.
    await swipeToClose(terms);
    await form.submit();
    await expect(dialog(page)).toContainText('Request Number');
    const [correction] = await backOffice.getCalls(`${client}.reviewRequest`);
    expect(correction.body).toMatchObject({
      dateofBirth: '1990-04-12T08:00:00.000Z',
      mosque: expect.any(String),
      documents: Array(3).fill(expect.any(String)),
    });
  });

  test('a user under 18 cannot register for a Quran memorization circle', async ({ backOffice, page }) => {
    const minor = { as: 'young', language: 'en' } as const;
    await backOffice.openApp(page, formPath, minor);
    await expect(dialog(page)).toContainText(ageError);
    await closeDialog(page);
    await expect(page).toHaveURL(/home$/);
    // The user can still read a submitted request, but not correct it.
    await backOffice.openApp(page, `${submittedRequestPath}-RETURNED/update`, minor);
    await expect(dialog(page)).toContainText(ageError);
    await closeDialog(page);
    // The address ends in /update, yet the form must behave like a preview: a disabled field and
    // no 'Submit'.
    await expect(new Form(page).field('Full Name')).toBeDisabled();
    await expect(new Form(page).root.getByRole('button', { name: 'Submit' })).toHaveCount(0);
  });

  test('a user whose account has no date of birth must enter it to register for a Quran memorization circle', async ({
    backOffice,
    page,
  }) => {
    await backOffice.openApp(page, formPath, { as: 'undated', language: 'en' });
    const form = new Form(page);
    await form.submit();
    await expect(page.locator('.velmo-error').first()).toBeVisible();
    await form.selectInPicker('Date of Birth', '1990');
    // Accepts 30 to 39. The age follows from the chosen date: someone born in 1990 is 34 or 35
    // during 2025.
    await expect(form.field('Age')).toHaveValue(/^3\d$/);
    // Ten years back is under 18 on any day of the year; in 2025 this is 2015.
    const birthYearOfChild = String(new Date().getFullYear() - 10);
    await form.selectInPicker('Date of Birth', birthYearOfChild);
    await expect(dialog(page)).toContainText(ageError);
    await closeDialog(page);
    // The refused year must disappear together with the age derived from it, so the form does not
    // keep a date that it has rejected. A valid year then works as before.
    await expect(form.root.getByRole('button', { name: 'Date of Birth' })).not.toContainText(birthYearOfChild);
    await expect(form.field('Age')).toHaveCount(0);
    await form.selectInPicker('Date of Birth', '1990');
    await expect(form.field('Age')).toHaveValue(/^3\d$/);
  });
});
