import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, delay, NEVER, Observable, of, ReplaySubject, Subject, throwError } from 'rxjs';
import { AccountOrContactInfo, AuthClient } from '../../api/auth';
import { createUaeDate } from '../../api/core/uae-time';
import { DocumentsClient } from '../../api/documents';
import { LookupsClient } from '../../api/lookups';
import { RequestsClient } from '../../api/requests';
import { CreateResult, OptionItem } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { HappinessMeterService } from '../../common/happiness-meter/happiness-meter.service';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { HistoryService } from '../../common/navigation/history.service';
import { RETURNED_FOR_CORRECTION } from '../../common/request-status';
import { formatCompactTime, formatShortDate } from '../../forms/dates';
import { eligibility, mockClient, TestRequest, TestRequestPage } from '../../../testing/request-page';
import { cancellationPending, RequestError } from './request-config';

describe('RequestPage', () => {
  const contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  const dialogs = { showError: vi.fn(async () => undefined), showMessage: vi.fn(async () => undefined) };
  const survey = { openHappinessMeter: vi.fn() };
  const lookups = {
    getLookups: vi.fn((): Observable<object[]> => of([{ value: 7, label: language === 'en' ? 'Jordan' : 'الأردن' }])),
  };
  const reloadContact = vi.fn(async (): Promise<AccountOrContactInfo | null> => contact.value);
  const authClient = { getFilterSubmittedServices: vi.fn((): Observable<object | null> => of(null)) };
  let language: string;

  const openPage = async (params: Record<string, string> = {}) => {
    TestBed.overrideProvider(ActivatedRoute, { useValue: { snapshot: { params } } });
    const page = TestBed.createComponent(TestRequestPage).componentInstance;
    page.ionViewWillEnter();
    await settled();
    return page;
  };
  const settled = () => new Promise((resolve) => setTimeout(resolve));
  const failure = throwError(() => new Error());
  const returnTo = (page: TestRequestPage) => {
    page.ionViewWillLeave();
    page.ionViewWillEnter();
  };

  beforeEach(() => {
    vi.clearAllMocks();
    mockClient.getRequest.mockReset();
    authClient.getFilterSubmittedServices.mockReset();
    language = 'en';
    eligibility.error = of(undefined);
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara' } }));
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular(),
        provideTranslateService(),
        { provide: LookupsClient, useValue: lookups },
        { provide: AuthClient, useValue: authClient },
        { provide: DocumentsClient, useValue: { getDocumentConfiguration: () => of([]) } },
        { provide: RequestsClient, useValue: { getTermsAndConditions: () => of([]) } },
        {
          provide: AuthService,
          useValue: {
            contact,
            isAuth: { value: true },
            waitForAccount: async () => contact.value,
            reloadAccount: reloadContact,
            setUserContact: vi.fn(),
            syncSessionWithOtherTabs: vi.fn(),
          },
        },
        { provide: DialogService, useValue: dialogs },
        { provide: HappinessMeterService, useValue: survey },
      ],
    });
  });

  it('translates the selected options after a language change without changing other form data', async () => {
    const page = await openPage();
    const jordan = { value: '7', label: 'Jordan' };
    const row = { country: jordan };
    page.patchModel({ city: 'Karsa', country: jordan, travels: [row, undefined] });
    const form = page.form();
    language = 'ar';
    TestBed.inject(TranslateService).use('ar');
    await settled();
    expect(page.model()).toMatchObject({ name: 'Sara', city: 'Karsa', country: { value: 7, label: 'الأردن' } });
    expect(page.model()['travels'][0]).toBe(row);
    expect(row.country.label).toBe('الأردن');
    expect(page.form()).toBe(form);
  });

  it('submits the current date and time if the user opened the form before midnight', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: createUaeDate(2026, 11, 24, 23, 55) });
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, city: '08:00AM', name: 'Ali' } as TestRequest));
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    Object.assign(page, {
      getFormValuesFromAccount: () => ({ date: formatShortDate(), time: formatCompactTime(), name: 'Sara' }),
    });
    contact.next(contact.value);
    expect(page.model()).toMatchObject({ date: '24/12/2026', time: '11:55PM' });
    page.patchModel({ name: '' });
    vi.setSystemTime(createUaeDate(2026, 11, 25, 0, 5));
    await page.submit();
    vi.useRealTimers();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledWith(
      expect.objectContaining({ date: '25/12/2026', time: '12:05AM', city: '08:00AM', name: '' }),
    );
  });

  it('reloads a submitted request after a language change only if it is read-only', async () => {
    const stored = (city: string) => of({ isFound: true, city });
    mockClient.getRequest.mockReturnValueOnce(stored('Karsa')).mockReturnValueOnce(stored('كارسا'));
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    TestBed.inject(TranslateService).use('ar');
    await settled();
    expect(page.model()['city']).toBe('كارسا');

    vi.spyOn(page, 'canSubmitForm').mockReturnValue(true);
    TestBed.inject(TranslateService).use('en');
    await settled();
    expect(mockClient.getRequest).toHaveBeenCalledTimes(2);
  });

  it('shows the permit number of a submitted request only after the request is approved', async () => {
    mockClient.getRequest.mockReturnValue(of({ isFound: true }));
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    const getFactValues = (isApproved: boolean) =>
      page.facts({ isApproved, permitNumber: 'P-1' }).map(([, value]) => value);
    expect([getFactValues(false), getFactValues(true)]).toEqual([
      ['V-1', undefined, undefined],
      ['V-1', undefined, 'P-1'],
    ]);
  });

  it.each([
    [
      'detects by its action code that a returned request is for a new permit',
      { actionNeeded: { value: 1 }, mainRequestId: 'x' },
      false,
    ],
    ['detects by its action code that a returned request modifies a permit', { actionNeeded: { value: '4' } }, true],
    [
      'detects that a returned request without an action code is for a new permit if it has no original request',
      {},
      false,
    ],
    [
      'detects that a returned request without an action code modifies a permit if it has an original request',
      { mainRequestId: 'x' },
      true,
    ],
  ])('%s', async (_, record, isFollowUp) => {
    mockClient.getRequest.mockReturnValueOnce(of({ isFound: true, id: 'y', ...record } as TestRequest));
    expect((await openPage({ type: 'update', idRequestNumberForm: 'V-1' })).isPermitFollowUp()).toBe(isFollowUp);
  });

  it('keeps a read-only request visible if it fails to reload when the user returns to the page', async () => {
    mockClient.getRequest.mockReturnValueOnce(of({ isFound: true, city: 'Karsa' })).mockReturnValueOnce(failure);
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    returnTo(page);
    await settled();
    expect([page.phase(), page.model()['city']]).toEqual(['form', 'Karsa']);
    expect(dialogs.showError).toHaveBeenCalledWith('generic-error.text');
  });

  it('keeps the selected option of a returned request available even if the back office has removed the option', async () => {
    const morocco = { value: 9, label: 'Morocco' };
    mockClient.getRequest.mockReturnValueOnce(of({ id: 'x', isFound: true, country: morocco } as TestRequest));
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    const getOptions = () => page.fields()[0].fieldGroup![2].props!.options;
    expect(getOptions()).toEqual([{ value: 7, label: 'Jordan' }, morocco]);
    language = 'ar';
    TestBed.inject(TranslateService).use('ar');
    await settled();
    expect(getOptions()).toEqual([{ value: 7, label: 'الأردن' }, morocco]);
  });

  it('clears prefilled values when the user signs out, but keeps values that the user has typed', async () => {
    const page = await openPage();
    page.patchModel({ city: 'Karsa' });
    contact.next(null);
    expect(page.model()['name']).toBeUndefined();
    expect(page.model()['city']).toBe('Karsa');
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Omar' } }));
    expect(page.model()).toMatchObject({ name: 'Omar', city: 'Karsa' });
  });

  it('keeps a prefilled value that the user has changed when the account data is loaded again', async () => {
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara', address: 'Karsa' } }));
    const page = await openPage();
    page.patchModel({ name: null, city: 'Zerim' });
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara', address: 'Karsa' } }));
    expect(page.model()).toMatchObject({ name: 'Sara', city: 'Zerim' });
  });

  it('does not overwrite a value that the user typed when the account later has a value for the field', async () => {
    const page = await openPage();
    page.patchModel({ city: 'Karsa' });
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara', address: 'Zerim' } }));
    expect([page.model()['city'], page.state()['known']['city']]).toEqual(['Karsa', undefined]);
    page.patchModel({ city: '' });
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara', address: 'Zerim' } }));
    expect([page.model()['city'], page.state()['known']['city']]).toEqual(['Zerim', 'Zerim']);
  });

  it('clears a prefilled option when the user signs out after a language change', async () => {
    contact.next(new AccountOrContactInfo({ contact: { nationality: { value: 7, label: 'Jordan' } } }));
    const page = await openPage();
    language = 'ar';
    TestBed.inject(TranslateService).use('ar');
    await settled();
    expect(page.model()['country']).toMatchObject({ label: 'الأردن' });
    contact.next(null);
    expect(page.model()['country']).toBeUndefined();
  });

  it('shows the form only after the eligibility check has finished', async () => {
    const response = (eligibility.error = new Subject<RequestError | undefined>());
    const page = await openPage();
    expect(page.phase()).toBe('loading');
    response.next({ message: 'zakatAccessServiceError' });
    await settled();
    expect(dialogs.showError).toHaveBeenCalledWith('forms.notifications.submit.zakatAccessServiceError');
    expect(page.phase()).toBe('form');
    eligibility.error = of(undefined);
    await page.submit();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
  });

  it('redirects the user and submits nothing if the eligibility check fails', async () => {
    const page = await openPage();
    const returnToSpy = vi.spyOn(TestBed.inject(HistoryService), 'returnToPage').mockResolvedValue(true);
    page.patchModel({ city: 'Karsa' });
    const response = (eligibility.error = new ReplaySubject<RequestError | undefined>());
    returnTo(page);
    page.submit();
    await settled();
    const overlay = TestBed.inject(CommonService);
    expect(overlay.showLoader).toBe(true);
    response.next({ message: 'zakatAccessServiceError', redirectTo: '/home' });
    await settled();
    expect(overlay.showLoader).toBe(false);
    expect(returnToSpy).toHaveBeenCalledWith('/home');
    expect(page.phase()).toBe('loading');
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();

    returnTo(page);
    await settled();
    expect(page.phase()).toBe('loading');
  });

  it('selects the default option when the options are loaded, unless the user has selected another one', async () => {
    lookups.getLookups.mockReturnValueOnce(failure);
    const page = await openPage();
    page.patchModel({ city: 'Karsa' });
    expect(page.model()['home']).toBeUndefined();
    returnTo(page);
    await settled();
    expect(page.model()).toMatchObject({ city: 'Karsa', home: { label: 'Jordan' } });

    language = 'ar';
    TestBed.inject(TranslateService).use('ar');
    await settled();
    expect(page.model()['home']).toMatchObject({ label: 'الأردن' });
    page.patchModel({ home: { value: 9 } });
    returnTo(page);
    await settled();
    expect(page.model()['home']).toEqual({ value: 9 });
  });

  it('reloads a returned request that failed to load when the user returns to the page', async () => {
    mockClient.getRequest
      .mockReturnValueOnce(failure)
      .mockReturnValueOnce(of({ id: 'x', isFound: true, city: 'Zerim' }));
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    expect(page.canSubmitForm()).toBe(false);
    returnTo(page);
    await settled();
    expect(page.canSubmitForm()).toBe(true);
    expect(page.model()['city']).toBe('Zerim');
  });

  it('repeats the eligibility check on submit and keeps the form data if the check now fails', async () => {
    const page = await openPage();
    page.patchModel({ city: 'Karsa' });
    const error = { message: 'zakatAccessServiceError', redirectTo: '/home' };
    for (const result of [of(error), failure]) {
      eligibility.error = result;
      await page.submit();
    }
    expect(dialogs.showError.mock.calls).toEqual([
      ['forms.notifications.submit.zakatAccessServiceError'],
      ['generic-error.text'],
    ]);
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    expect([page.phase(), page.model()['city']]).toEqual(['form', 'Karsa']);

    // The account may not submit another request after this one.
    eligibility.error = of(undefined);
    dialogs.showMessage.mockImplementationOnce(async () => undefined);
    mockClient.createOrModifyOrRenewRequest.mockImplementationOnce(() => {
      eligibility.error = of(error);
      return of(new CreateResult({ isSuccess: true, requestNumber: 'V-1' }));
    });
    await page.submit();
    expect(survey.openHappinessMeter).toHaveBeenCalledWith(expect.objectContaining({ isLast: true }), false);
    expect(page.phase()).toBe('loading');
  });

  it('submits nothing if the account data fails to load', async () => {
    const page = await openPage();
    contact.next(null);
    await page.submit();
    expect(dialogs.showError).toHaveBeenCalledOnce();
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    reloadContact.mockImplementationOnce(async () => {
      // The user cannot navigate back while the account data loads.
      expect(TestBed.inject(CommonService).isSubmitRunning).toBe(true);
      contact.next(new AccountOrContactInfo({ contact: { firstName: 'Mona' } }));
      return contact.value;
    });
    await page.submit();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledWith(expect.objectContaining({ name: 'Mona' }));
  });

  it('repeats failed API calls on submit, unless the user has filled in the fields that need the response', async () => {
    const page = await openPage();
    const loadType = vi.fn((): Observable<unknown> => failure);
    const loader = page.requireBeforeSubmit('type', page.createLoader(loadType)).load();
    await page.submit();
    expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith('generic-error.text');
    expect([loadType.mock.calls.length, mockClient.createOrModifyOrRenewRequest.mock.calls.length]).toEqual([2, 0]);

    const delayedResponse = new Subject();
    loadType.mockReturnValueOnce(delayedResponse);
    loader.load();
    const submit = page.submit();
    await settled();
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    // This call replaces the pending one, whose response is then ignored.
    loadType.mockReturnValueOnce(of('newer'));
    loader.load();
    await submit;
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();

    loader.load();
    page.patchModel({ type: 'Friday mosque' });
    loadType.mockClear();
    await page.submit();
    expect(loadType).not.toHaveBeenCalled();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledTimes(2);
  });

  it('shows a submitted request even if the account may not submit new requests', async () => {
    eligibility.error = of({ message: 'zakatAccessServiceError', redirectTo: '/home' });
    mockClient.getRequest.mockReturnValueOnce(of({ isFound: true, isCanceled: true, city: 'Karsa' }));
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    expect([page.phase(), page.model()['city']]).toEqual(['form', 'Karsa']);
    expect(dialogs.showError).not.toHaveBeenCalled();
  });

  it('shows an error in the permit search if the permit cannot be modified', async () => {
    const page = await openPage({ type: 'change' });
    expect(page.phase()).toBe('search');
    await page.submit();
    expect(mockClient.getRequest).not.toHaveBeenCalled();

    const blockedCases: [Observable<TestRequest | null>, string][] = [
      [of(null), 'invalidPermitRequestNumber'],
      [of({ isFound: false }), 'invalidPermitRequestNumber'],
      [of({ isFound: true, isCanceled: true }), 'errorMessageWasCanceled'],
      [of({ isFound: true }), 'errorMessageNotApproved'],
      [failure, 'generic-error.text'],
      [of({ isFound: true, isApproved: true }), 'generic-error.text'],
    ];
    for (const [response, expectedError] of blockedCases) {
      mockClient.getRequest.mockReturnValueOnce(response);
      page.patchModel({ permitNumber: ' P-١' });
      await page.submit();
      expect(dialogs.showError).toHaveBeenLastCalledWith(expect.stringMatching(`${expectedError}$`));
      expect(page.model()['permitNumber']).toBe('P-1');
    }

    mockClient.getRequest.mockReturnValueOnce(of({ id: 'x', isFound: true, isApproved: true, city: 'Tarno' }));
    page.patchModel({ permitNumber: ' P-١' });
    await page.submit();
    expect(mockClient.getRequest).toHaveBeenLastCalledWith('P-1', 'permit');
    expect(page.phase()).toBe('form');
    expect(page.model()).toMatchObject({ mainRequestId: 'x', permitNumber: 'P-1', city: 'Tarno', name: 'Sara' });
  });

  it('checks again on submit whether the permit can still be modified', async () => {
    const permit = { id: 'x', isFound: true, isApproved: true };
    mockClient.getRequest.mockReturnValue(of(permit));
    const page = await openPage({ type: 'change' });
    page.patchModel({ permitNumber: 'P-1' });
    await page.submit();
    page.patchModel({ city: 'Here' });
    for (const [response, expectedError] of [
      [of({ ...permit, isCanceled: true }), 'errorMessageWasCanceled'],
      [failure, 'errorMessageDetails'],
    ] as const) {
      mockClient.getRequest.mockReturnValueOnce(response);
      await page.submit();
      expect(dialogs.showError).toHaveBeenLastCalledWith(`forms.notifications.submit.${expectedError}`);
    }
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();

    // The back office receives the request, but its response is lost.
    mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(failure);
    await page.submit();
    Object.assign(page, { checkIfChangeIsAllowed: () => of(cancellationPending) });
    await page.submit();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledExactlyOnceWith(
      expect.objectContaining({ city: 'Here' }),
    );
    expect(dialogs.showMessage).toHaveBeenCalledOnce();
    await settled();
    expect([page.phase(), page.model()]).toEqual(['search', {}]);
  });

  it('completes the submit even if the user leaves the page during the permit check', async () => {
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, isApproved: true }));
    const page = await openPage({ type: 'change' });
    page.patchModel({ permitNumber: 'P-1' });
    await page.submit();
    const response = new Subject<undefined>();
    Object.assign(page, { checkIfChangeIsAllowed: () => response });
    page.submit();
    await settled();
    page.ionViewWillLeave();
    response.next(undefined);
    await settled();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
    expect(TestBed.inject(CommonService).showLoader).toBe(false);
  });

  it('shows the permit search immediately, but the form only after its options are loaded', async () => {
    const delayedResponse = new Subject<OptionItem[]>();
    lookups.getLookups.mockReturnValueOnce(delayedResponse);
    mockClient.getRequest.mockReturnValueOnce(of({ id: 'x', isFound: true, isApproved: true }));
    const page = await openPage({ type: 'change' });
    expect(page.phase()).toBe('search');
    page.patchModel({ permitNumber: 'P-1' });
    page.submit();
    await settled();
    expect(page.phase()).toBe('loading');
    delayedResponse.next([new OptionItem({ value: 7, label: 'Jordan' })]);
    delayedResponse.complete();
    await settled();
    expect([page.phase(), page.getOptions('country')]).toMatchObject(['form', [{ label: 'Jordan' }]]);
  });

  it('restarts an unfinished permit search when the user returns to the page', async () => {
    const page = await openPage({ type: 'change' });
    mockClient.getRequest
      .mockReturnValueOnce(NEVER)
      .mockReturnValueOnce(of({ id: 'x', isFound: true, isApproved: true }));
    page.patchModel({ permitNumber: 'P-1' });
    page.submit();
    await settled();
    returnTo(page);
    await settled();
    expect([page.phase(), page.model()['permitNumber']]).toEqual(['form', 'P-1']);
  });

  it('keeps the form data if the back office rejects the request, and clears it after a successful submit', async () => {
    const page = await openPage();
    page.patchModel({ city: 'Karsa', country: { value: 7, label: 'Jordan' } });
    for (const response of [null, new CreateResult(), new CreateResult({ isSuccess: false })]) {
      mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(of(response));
      await page.submit();
      expect(survey.openHappinessMeter).not.toHaveBeenCalled();
      expect(page.model()).toMatchObject({ city: 'Karsa', country: { label: 'Jordan' } });
    }
    // If the user leaves the page while the success message is open, the form is discarded, too.
    dialogs.showMessage.mockImplementationOnce(async () => void expect(page.shouldKeepFormOnReturn()).toBe(false));
    await page.submit();
    expect(dialogs.showMessage).toHaveBeenCalledOnce();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenLastCalledWith(
      expect.objectContaining({ city: 'Karsa', country: 7, name: 'Sara' }),
    );
    await settled();
    expect(page.model()['city']).toBeUndefined();
    expect(page.model()['name']).toBe('Sara');
  });

  it('submits a correction as a new request if the API client has no review operation', async () => {
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, city: 'Karsa' }));
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    await page.submit();
    const expectedBody = { id: 'x', mainRequestId: 'x', isFound: true, city: 'Karsa', name: 'Sara' };
    expect(mockClient.createOrModifyOrRenewRequest.mock.lastCall).toEqual([expectedBody]);
  });

  describe('correction of a returned request', () => {
    const stored = (properties: object = {}) =>
      ({ id: 'x', isFound: true, statusCode: RETURNED_FOR_CORRECTION, ...properties }) as TestRequest;
    const mockRequest = (properties?: object) => mockClient.getRequest.mockReturnValueOnce(of(stored(properties)));
    const openCorrection = async (properties?: object) => {
      mockRequest(properties);
      const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
      page.patchModel({ city: 'Here' });
      dispatchInputEvent(page['element']);
      return page;
    };
    const getVisibleState = (page: TestRequestPage) => [page.mode(), page.model()['city'], page.unsavedInput()];
    const changedError = 'forms.notifications.submit.changedElsewhere';

    it.each([
      ['was approved in the meantime', { city: 'Karsa', statusCode: '2' }, 'preview'],
      ['was returned again with other data in the meantime', { city: 'There' }, 'correction'],
    ])(
      'submits nothing if the request %s, and shows the values that the user has entered',
      async (_, changes, mode) => {
        const page = await openCorrection({ city: 'Karsa' });
        // The error message appears only when the user returns to the page for the first time.
        for (const _ of [1, 2]) {
          mockRequest(changes);
          returnTo(page);
          await settled();
          expect(getVisibleState(page)).toEqual(['correction', 'Here', []]);
          expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith(changedError);
        }
        mockRequest(changes);
        await page.submit();
        expect(getVisibleState(page)).toEqual([mode, changes.city, [['city', 'Here']]]);
        expect(dialogs.showError).toHaveBeenCalledTimes(2);
        expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
        mockClient.getRequest.mockReturnValue(of(stored(changes)));
        returnTo(page);
        await settled();
        expect(page.unsavedInput(), 'entered values after the user has left the page').toEqual([]);
      },
    );

    it.each(['submit', 'return to the page'])(
      'shows a message on %s if the department has written a new comment, and keeps the form data',
      async (userAction) => {
        const page = await openCorrection({ city: 'Karsa', reviewComment: 'Where' });
        mockClient.getRequest.mockReturnValue(of(stored({ city: 'Karsa', reviewComment: 'Where?' })));
        if (userAction === 'submit') await page.submit();
        returnTo(page);
        await settled();
        expect([getVisibleState(page), page.getReviewComment()]).toEqual([['correction', 'Here', []], 'Where?']);
        expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith('forms.notifications.submit.commentChanged');
        expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
        await page.submit();
        expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
      },
    );

    it('submits nothing and shows an error if the latest version of the request fails to load', async () => {
      const page = await openCorrection();
      const loadError = 'forms.notifications.submit.errorMessageDetails';
      for (const [response, expectedError] of [
        [failure, loadError],
        [of(null), loadError],
        [of({ isFound: false }), changedError],
      ] as const) {
        mockClient.getRequest.mockReturnValueOnce(response);
        await page.submit();
        expect(dialogs.showError).toHaveBeenLastCalledWith(expectedError);
        expect(getVisibleState(page)).toEqual(['correction', 'Here', []]);
      }
      expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    });

    it.each(['submit', 'return to the page'])(
      'detects on %s that the back office has received an earlier submit whose response was lost',
      async (userAction) => {
        const page = await openCorrection({ city: 'Karsa' });
        mockRequest({ city: 'Karsa' });
        mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(failure);
        await page.submit();
        mockRequest({ city: 'Here', statusCode: '2' });
        if (userAction === 'submit') await page.submit();
        else returnTo(page);
        await settled();
        expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
        expect(dialogs.showMessage.mock.lastCall).toContainEqual({ code: 'V-1' });
        expect(dialogs.showError).not.toHaveBeenCalledWith(changedError);
      },
    );

    it('submits the correction if only the language or the order of lists has changed in the back office', async () => {
      const files = [{ id: 'a', downloadUrl: '/en/a' }, { id: 'b' }];
      const lists = { documents: { other: files }, rows: files, courses: [{ courseId: 'c', day: 'Monday' }] };
      const page = await openCorrection({ country: { value: 7, label: 'Jordan' }, ...lists });
      TestBed.inject(TranslateService).use('ar');
      await settled();
      const reordered = [{ id: 'b' }, { id: 'a', downloadUrl: '/ar/a' }];
      const country = { value: '7', label: 'الأردن' };
      const courses = [{ courseId: 'c', day: 'الاثنين' }];
      const latestData = { country, documents: { other: reordered }, rows: reordered, courses, reviewComment: 'متى؟' };
      mockRequest(latestData);
      returnTo(page);
      await settled();
      expect([page.getReviewComment(), page.model()['city']]).toEqual(['متى؟', 'Here']);
      mockRequest(latestData);
      await page.submit();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
    });

    it("checks the status in the user's request list if the request itself has no status", async () => {
      const mockRequestList = (value: string) =>
        authClient.getFilterSubmittedServices.mockReturnValueOnce(
          of({ items: [{ requestNumber: 'V-10' }, { requestNumber: 'V-1', statusReason: { value } }] }),
        );
      mockRequestList(RETURNED_FOR_CORRECTION);
      const page = await openCorrection({ statusCode: undefined });
      mockRequest({ statusCode: undefined });
      authClient.getFilterSubmittedServices.mockReturnValueOnce(failure);
      await page.submit();
      expect(dialogs.showError).toHaveBeenLastCalledWith('forms.notifications.submit.errorMessageDetails');
      mockRequest({ statusCode: undefined });
      mockRequestList('2');
      await page.submit();
      expect(getVisibleState(page)).toEqual(['preview', undefined, [['city', 'Here']]]);
      expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    });
  });

  it.each([
    ['opens the correction instead of the preview if the department has returned the request', 'x', 'correction'],
    // Without an ID, the test page emits an error that prevents the correction.
    ['opens the preview of a returned request if an error prevents the user from correcting it', undefined, 'preview'],
  ])('%s', async (_, id, mode) => {
    const returned = { id, isFound: true, statusCode: RETURNED_FOR_CORRECTION, reviewComment: 'Which city?' };
    mockClient.getRequest.mockReturnValue(of(returned));
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    expect([page.mode(), page.canSubmitForm()]).toEqual([mode, !!id]);
    page.config.hidesComment = true;
    expect(page.getReviewComment()).toBe('Which city?');
    expect(dialogs.showError).not.toHaveBeenCalled();
  });

  it.each([
    ['opens a request that belongs to the account', { customerId: 'ME' }, [], 'form'],
    ["opens a request without an owner if it is in the user's request list", {}, [{ requestNumber: 'v-1' }], 'form'],
    ["opens a request without an owner if the user's request list fails to load", {}, undefined, 'form'],
    [
      "opens a request without an owner if only a part of the user's request list is loaded",
      {},
      [{ requestNumber: 'V-10' }],
      'form',
      2,
    ],
    ['redirects to the dashboard if the request does not exist', { isFound: false }, [], '/dashboard'],
    [
      'redirects to the dashboard if the request belongs to another account',
      { customerId: 'x' },
      [{ requestNumber: 'V-10' }],
      '/dashboard',
    ],
  ])('%s', async (_, record, items, result, totalCountRecords = 1) => {
    contact.next(new AccountOrContactInfo({ contact: { id: 'me' } }));
    const returnTo = vi.spyOn(HistoryService.prototype, 'returnToPage').mockResolvedValue(true);
    authClient.getFilterSubmittedServices.mockReturnValue(items ? of({ items, totalCountRecords }) : failure);
    mockClient.getRequest.mockReturnValue(of({ id: 'y', isFound: true, ...record }));
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    const [redirectUrl] = returnTo.mock.lastCall ?? [];
    returnTo.mockRestore();
    expect(redirectUrl ?? page.phase()).toBe(result);
    if (result !== 'form')
      expect(dialogs.showError).toHaveBeenCalledWith(expect.stringMatching('invalidPermitRequestNumber$'));
  });

  describe("status from the user's request list", () => {
    const [customStatus, inProgress] = ['266990001', '266990004'];
    const mockRequest = (value: string) => {
      const statusReason = new OptionItem({ value, label: 'What it is called' });
      const record = { id: 'x', customerId: 'me', isFound: true, statusReason, reviewComment: 'Which city?' };
      mockClient.getRequest.mockImplementation(() => of({ ...record } as TestRequest));
      contact.next(new AccountOrContactInfo({ contact: { id: 'me' } }));
    };
    const mockRequestList = (value?: string) => {
      const items = [{ requestNumber: 'V-1', statusReason: value && { value } }];
      authClient.getFilterSubmittedServices.mockReturnValue(value === 'failed' ? failure : of({ items }));
    };

    it.each([
      [
        'opens the correction of a request with an unknown status code if its status in the list is "returned"',
        { type: 'update', recordStatus: customStatus, listStatus: RETURNED_FOR_CORRECTION, mode: 'correction' },
      ],
      [
        'opens the preview instead of the correction if the status in the list is "in progress"',
        { type: 'update', recordStatus: customStatus, listStatus: inProgress, mode: 'preview' },
      ],
      [
        'opens the preview instead of the correction if the list contains no status',
        { type: 'update', recordStatus: customStatus, listStatus: undefined, mode: 'preview' },
      ],
      [
        'opens the preview instead of the correction if the status code is unknown and the list fails to load',
        { type: 'update', recordStatus: customStatus, listStatus: 'failed', mode: 'preview' },
      ],
      [
        'opens the correction instead of the preview if the status is "returned" in the request and in the list',
        {
          type: 'preview',
          recordStatus: RETURNED_FOR_CORRECTION,
          listStatus: RETURNED_FOR_CORRECTION,
          mode: 'correction',
        },
      ],
      [
        'opens the preview if the status is "returned" in the request, but "in progress" in the list',
        { type: 'preview', recordStatus: RETURNED_FOR_CORRECTION, listStatus: inProgress, mode: 'preview' },
      ],
      [
        'opens the correction if the status in the request is "returned" and the list fails to load',
        { type: 'preview', recordStatus: RETURNED_FOR_CORRECTION, listStatus: 'failed', mode: 'correction' },
      ],
    ])('%s', async (_, { type, recordStatus, listStatus, mode }) => {
      mockRequest(recordStatus);
      mockRequestList(listStatus);
      const page = await openPage({ type, idRequestNumberForm: 'V-1' });
      expect(page.mode()).toBe(mode);
      // `hidesComment` hides the comment of requests that are not returned.
      page.config.hidesComment = true;
      expect(page.getReviewComment()).toBe(mode === 'correction' || type === 'update' ? 'Which city?' : undefined);
    });

    it.each([
      ['correction if the status in the request is "returned"', 'update', RETURNED_FOR_CORRECTION],
      ['preview if the status in the request is "in progress"', 'preview', inProgress],
    ])('does not load the list to open a %s', async (_, type, recordStatus) => {
      mockRequest(recordStatus);
      await openPage({ type, idRequestNumberForm: 'V-1' });
      expect(authClient.getFilterSubmittedServices).not.toHaveBeenCalled();
    });

    it.each([
      [
        'submits a correction if the status in the list is still "returned"',
        { type: 'update', recordStatus: customStatus, listStatus: RETURNED_FOR_CORRECTION, submits: 1 },
      ],
      [
        'submits no correction if the status in the list is no longer "returned"',
        { type: 'update', recordStatus: customStatus, listStatus: inProgress, submits: 0 },
      ],
      [
        'submits no correction if the status code is unknown and the list fails to load',
        { type: 'update', recordStatus: customStatus, listStatus: 'failed', submits: 0 },
      ],
      [
        'submits no correction if the status is "returned" in the request, but "in progress" in the list',
        { type: 'preview', recordStatus: RETURNED_FOR_CORRECTION, listStatus: inProgress, submits: 0 },
      ],
      [
        'submits a correction if the status in the request is "returned" and the list fails to load',
        { type: 'preview', recordStatus: RETURNED_FOR_CORRECTION, listStatus: 'failed', submits: 1 },
      ],
    ])('%s', async (_, { type, recordStatus, listStatus, submits }) => {
      mockRequest(recordStatus);
      mockRequestList(RETURNED_FOR_CORRECTION);
      const page = await openPage({ type, idRequestNumberForm: 'V-1' });
      mockRequestList(listStatus);
      await page.submit();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledTimes(submits);
      if (listStatus === 'failed') expect(page.mode()).toBe('correction');
    });

    it('opens and submits a correction after 10 seconds if the list does not respond', async () => {
      vi.useFakeTimers();
      mockRequest(RETURNED_FOR_CORRECTION);
      authClient.getFilterSubmittedServices.mockReturnValue(NEVER);
      const opening = openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
      await vi.advanceTimersByTimeAsync(10_000);
      const page = await opening;
      expect([page.mode(), page.phase()]).toEqual(['correction', 'form']);
      page.submit();
      await vi.advanceTimersByTimeAsync(10_000);
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
      vi.useRealTimers();
    });

    it.each([
      ['waits for a slow list before it submits a correction with an unknown status code', {}, 1, []],
      [
        'shows without waiting for a slow list that the request has changed',
        { city: 'Karsa' },
        0,
        ['forms.notifications.submit.changedElsewhere'],
      ],
    ])('%s', async (_, change, submits, errors) => {
      mockRequest(customStatus);
      mockRequestList(RETURNED_FOR_CORRECTION);
      const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
      const stored = { ...page.storedRequest()!, ...change };
      mockClient.getRequest.mockReturnValue(of(stored));
      const items = [{ requestNumber: 'V-1', statusReason: { value: RETURNED_FOR_CORRECTION } }];
      authClient.getFilterSubmittedServices.mockReturnValue(of({ items }).pipe(delay(20_000)));
      vi.useFakeTimers();
      page.submit();
      await vi.advanceTimersByTimeAsync(20_000);
      vi.useRealTimers();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledTimes(submits);
      expect(dialogs.showError.mock.calls.flat()).toEqual(errors);
    });

    it('updates a read-only request even if the list fails to load', async () => {
      mockRequest(inProgress);
      mockRequestList('failed');
      const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
      mockRequest('2');
      window.dispatchEvent(new Event('online'));
      await settled();
      expect(page.storedRequest()?.statusReason?.value).toBe('2');
    });
  });

  it('retries loading a returned request when the device is back online', async () => {
    mockClient.getRequest.mockReturnValueOnce(failure);
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    expect(page.phase()).toBe('failed');
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, city: 'Karsa' }));
    window.dispatchEvent(new Event('online'));
    await settled();
    expect([page.phase(), page.model()['city']]).toEqual(['form', 'Karsa']);
  });

  it('reloads a returned request on the next day, but keeps unsaved changes of the user', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    const mockRequest = (city: string) =>
      mockClient.getRequest.mockReturnValueOnce(of({ id: 'x', isFound: true, city }));
    mockRequest('Karsa');
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    const returnNextDay = async () => {
      vi.setSystemTime(Date.now() + 86_400_000);
      window.dispatchEvent(new Event('online'));
      await settled();
      return page.model()['city'];
    };
    mockRequest('Tarno');
    expect(await returnNextDay()).toBe('Tarno');
    page.patchModel({ city: 'Here' });
    dispatchInputEvent(page['element']);
    expect(await returnNextDay()).toBe('Here');
    vi.useRealTimers();
  });

  it('ignores API responses that arrive after the user has left the page', async () => {
    mockClient.getRequest.mockReturnValueOnce(NEVER);
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    page.ionViewWillLeave();
    await settled();
    expect(page.phase()).toBe('loading');
    expect(dialogs.showError).not.toHaveBeenCalled();
  });
});
