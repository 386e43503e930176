/*
 * Runs cancellations of permits through the browser against a mocked back office. The first test
 * is generated from a table: the steps are shared, and an entry holds what differs between kinds
 * of permit. The number of a permit decides what the search answers: its prefix belongs to the
 * kind, its ending to the state. The two tests at the end start from requests that are already
 * stored; they loop over accounts, open the app once per account and then move from page to page
 * within it.
 */
import type { AccountName } from '../backoffice/data/accounts';
import { createStableId } from '../backoffice/text';
import { expect, navigate, test } from './fixtures';
import { closeDialog, dialog, Form } from './form';

/**
 * One kind of permit that can be cancelled. The first four fields lead to the right page, client
 * and permit; the last three are what the test expects to see or to be sent.
 */
interface Cancellation {
  as: AccountName;
  path: string;
  apiClient: string;
  /** Beginning of the permit numbers, such as "LICENCE" in "LICENCE-APPROVED". */
  permitNumberPrefix: string;
  /**
   * Maps a permit number that the search must refuse to a part of the message in the dialog. The
   * numbers are tried in the order in which they are written.
   */
  errorsByPermitNumber: Record<string, string>;
  /**
   * A field that is filled from the permit. It must be disabled once the permit has been found.
   */
  visibleField: string;
  /**
   * The part of the sent body that differs between the kinds. The comparison is strict about
   * types: `actionNeeded` is the string '3' for the licence, but the number 3 for the others.
   */
  expectedBody: object;
}

/**
 * Matches an array of exactly four strings with any content, because `toMatchObject` also compares
 * the length of arrays.
 */
const files = Array(4).fill(expect.any(String));

const cancellations: Record<string, Cancellation> = {
  'institute licence': {
    as: 'institute',
    path: '4/14/cancel-license-registration',
    apiClient: 'LicensingIslamicInstitutionClient',
    permitNumberPrefix: 'LICENCE',
    errorsByPermitNumber: {
      'LICENCE-0': 'Invalid permit',
      'LICENCE-CANCELLED': 'canceled before',
      'LICENCE-RENEWED': 'was renewed',
    },
    visibleField: 'Bank Name',
    expectedBody: { actionNeeded: '3', workingTime: [266990000, 266990001], previousDocuments: files, documents: [] },
  },
  'employment permit': {
    as: 'institute',
    path: '4/16/terminate-employee-services',
    apiClient: 'CancelIslamicInstitutionsEmployeeRecruitmentClient',
    permitNumberPrefix: 'RECRUITMENT',
    errorsByPermitNumber: {
      'RECRUITMENT-PROGRESS': 'not approved yet',
      'RECRUITMENT-CANCELLED': 'canceled before',
      'RECRUITMENT-RENEWED': 'was renewed',
    },
    visibleField: 'Full Name',
    expectedBody: { actionNeeded: 3 },
  },
  'institute event': {
    as: 'institute',
    path: '4/15/cancel-event',
    apiClient: 'CancelIslamicInstitutionEventClient',
    permitNumberPrefix: 'EVENT',
    errorsByPermitNumber: {
      'EVENT-PROGRESS': 'not approved yet',
      'EVENT-CANCELLED': 'canceled before',
      'EVENT-RENEWED': 'was renewed',
    },
    visibleField: 'Activity Subject',
    expectedBody: { actionNeeded: 3 },
  },
  'religious activity': {
    as: 'official',
    path: '2/13/cancel-event',
    apiClient: 'CancelReligiousActivityClient',
    permitNumberPrefix: 'ACTIVITY',
    errorsByPermitNumber: { 'ACTIVITY-CANCELLED': 'canceled before', 'ACTIVITY-RENEWED': 'was renewed' },
    visibleField: 'Activity Title',
    expectedBody: { actionNeeded: 3 },
  },
};

for (const [
  permitType,
  { as, path, apiClient, permitNumberPrefix, errorsByPermitNumber, visibleField, expectedBody },
] of Object.entries(cancellations)) {
  // The key of the entry is part of the title because Playwright rejects two tests with the same
  // title in one file.
  test(`an organisation searches for its permit by number and cancels it (${permitType})`, async ({
    backOffice,
    page,
  }) => {
    // The permit contains the names of its options.
    for (const operation of ['getLookups', 'getAllTranslatedOptionSetByEntityName'])
      await backOffice.mockResponse(`LookupsClient.${operation}`, 'serverError', { every: true });
    await backOffice.openApp(page, `/services/forms/${path}`, { as, language: 'en' });
    const form = new Form(page);
    const search = form.root.locator('ion-button[type=submit]');
    // The same form serves for all refused numbers, so this also shows that a refusal leaves the
    // search usable. The dialog has to be closed before the next number is entered.
    for (const [number, reason] of Object.entries(errorsByPermitNumber)) {
      await form.fill({ 'Permit Number': number });
      await search.click();
      await expect(dialog(page)).toContainText(reason);
      await closeDialog(page);
    }

    await form.fill({ 'Permit Number': `${permitNumberPrefix}-APPROVED` });
    await search.click();
    // The disabled field proves that the permit has been loaded; the focus has moved on to the
    // reason, where the user continues.
    await expect(form.field(visibleField)).toBeDisabled();
    await expect(form.field('Reason for cancellation')).toBeFocused();
    await form.fill({ 'Reason for cancellation': 'We move.' });
    await form.submit();
    // Backing out of the confirmation must keep the entered reason and send nothing.
    await dialog(page).getByRole('button', { name: 'Cancel' }).click();
    await expect(form.field('Reason for cancellation')).toHaveValue('We move.');
    expect(await backOffice.getCalls(`${apiClient}.cancelRequest`)).toHaveLength(0);

    await form.submit();
    await dialog(page).getByRole('button', { name: 'Confirm' }).click();
    await expect(dialog(page)).toContainText('Request Number');
    // No call existed before the confirmation, so the first one in the list comes from it.
    const [call] = await backOffice.getCalls(`${apiClient}.cancelRequest`);
    expect(call.body).toMatchObject({
      permitNumber: `${permitNumberPrefix}-APPROVED`,
      mainRequestId: expect.any(String),
      cancellationReason: 'We move.',
      ...expectedBody,
    });
    await form.startNextRequest();
    // Fields left over from the cancelled permit would raise the count above one.
    await expect(form.root.locator('input')).toHaveCount(1);
    await expect(form.root.locator('input')).toHaveValue('');
  });
}

test('the preview of a cancellation request shows its own status, and not the status of the permit', async ({
  backOffice,
  page,
}) => {
  // Maps the start of an address to the heading of its preview. The loop appends the state, so a
  // key that ends in "/EVENT" opens "/EVENT-END-PROGRESS/preview".
  const submittedRequests: Partial<Record<AccountName, Record<string, string>>> = {
    official: { 'holding-an-religious-event-cancel-event/ACTIVITY': 'Cancel Holding An Religious Event' },
    institute: {
      'holding-an-religious-event-islamic-institutes-and-memorization-centers-cancel-event/EVENT':
        'Cancel Holding an Religious Event',
      'employee-recruitment-of-islamic-institutions-and-centers-of-memorization-terminate-employee-services/RECRUITMENT':
        'Cancel Employment Recruitment',
    },
  };
  // Ionic can keep a page in the DOM after the user has left it, hence `:visible`. Locators are
  // evaluated on use, so both can be created before the app is open and reused on each page.
  const status = page.locator('app-facts:visible .velmo-fact').filter({ hasText: 'Request Status' });
  const reason = new Form(page).field('Reason for cancellation');
  for (const [as, requests] of Object.entries(submittedRequests)) {
    await backOffice.openApp(page, '/home', { as: as as AccountName, language: 'en' });
    for (const [path, title] of Object.entries(requests)) {
      await navigate(page, `/auth/dashboard/${path}-END-PROGRESS/preview`);
      await expect(page.getByRole('heading', { name: title })).toBeVisible();
      await expect(reason).toBeDisabled();
      await expect(reason).not.toHaveValue('');
      await expect(status).toContainText('In Progress');
    }
  }

  const licence = 'CHARITY-LICENCE-APPROVED';
  // The cancellation refers to its licence by this ID, which is computed from the permit number.
  const mainRequestId = createStableId('request', licence);
  const values = { actionNeeded: 3, mainRequestId, licenseWithdrawReason: 'We close.' };
  await backOffice.createRequest('CancelCharitiesLicenseRegistrationClient', { values, state: 'approved' });
  // This is the page of the licence itself, yet the reason on it comes from
  // `licenseWithdrawReason` of the cancellation created above.
  await backOffice.openApp(page, `/auth/dashboard/licensing-charities-new-license-registration/${licence}/preview`, {
    as: 'charity',
    language: 'en',
  });
  await expect(reason).toHaveValue('We close.');
  await expect(status).toContainText('Completed - Approved');
});

test('a submitted request that the user cannot correct is read-only', async ({ backOffice, page }) => {
  const cancelledBefore = 'is canceled before';
  const submittedRequests: Partial<Record<AccountName, Record<string, [visibleField: string, error: string]>>> = {
    charity: {
      'cooperating-with-external-charities-cancel-cooperation/COOPERATION-END-APPROVED': [
        'Reason for cancellation',
        cancelledBefore,
      ],
      'request-to-cancel-a-permit-to-hold-a-charitable/CHARITY-EVENT-END-APPROVED': [
        'Reason for cancellation',
        cancelledBefore,
      ],
    },
    institute: {
      'employee-recruitment-of-islamic-institutions-and-centers-of-memorization/RECRUITMENT-NEW': [
        'Job Title',
        'not approved',
      ],
    },
  };
  for (const [as, requests] of Object.entries(submittedRequests)) {
    await backOffice.openApp(page, '/home', { as: as as AccountName, language: 'en' });
    for (const [path, [visibleField, error]] of Object.entries(requests)) {
      await navigate(page, `/auth/dashboard/${path}/preview`);
      await expect(new Form(page).field(visibleField)).toBeDisabled();
      // Checked after the field has appeared, so the page has been rendered by then and a dialog
      // would count.
      await expect(dialog(page)).toHaveCount(0);

      // The address for corrections opens the same request, but must explain the refusal and then
      // show the data without a way to submit.
      await navigate(page, `/auth/dashboard/${path}/update`);
      await expect(dialog(page)).toContainText(error);
      await closeDialog(page);
      await expect(new Form(page).field(visibleField)).toBeDisabled();
      await expect(page.getByRole('button', { name: 'Submit' })).toHaveCount(0);
    }
  }
});
