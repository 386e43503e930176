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
import { dispatchInputEvent } from '../../common/navigation/unsaved-forms';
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
            waitForContact: async () => contact.value,
            reloadContact: reloadContact,
            setUserContact: vi.fn(),
            syncWithOtherTabs: vi.fn(),
          },
        },
        { provide: DialogService, useValue: dialogs },
        { provide: HappinessMeterService, useValue: survey },
      ],
    });
  });

  it('renews the words of what is chosen after a language change, and nothing else', async () => {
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

  it('sends the day and the time at which it sends, also when it was opened the day before', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: createUaeDate(2026, 11, 24, 23, 55) });
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, city: '08:00AM', name: 'Ali' } as TestRequest));
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    Object.assign(page, {
      getAccountValues: () => ({ date: formatShortDate(), time: formatCompactTime(), name: 'Sara' }),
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

  it('reads a request again in another language only while nothing in it can be changed', async () => {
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

  it('tells the number of a permit only once it has been given', async () => {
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
    ['asks for a permit', { actionNeeded: { value: 1 }, mainRequestId: 'x' }, false],
    ['changes one', { actionNeeded: { value: '4' } }, true],
    ['names no other request', {}, false],
    ['names the one that it follows', { mainRequestId: 'x' }, true],
  ])('knows whether a returned request shares its files with a permit: it %s', async (_, record, isFollowUp) => {
    mockClient.getRequest.mockReturnValueOnce(of({ isFound: true, id: 'y', ...record } as TestRequest));
    expect((await openPage({ type: 'update', idRequestNumberForm: 'V-1' })).isPermitFollowUp()).toBe(isFollowUp);
  });

  it('goes on showing a request that cannot be read again', async () => {
    mockClient.getRequest.mockReturnValueOnce(of({ isFound: true, city: 'Karsa' })).mockReturnValueOnce(failure);
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    returnTo(page);
    await settled();
    expect([page.phase(), page.model()['city']]).toEqual(['form', 'Karsa']);
    expect(dialogs.showError).toHaveBeenCalledWith('generic-error.text');
  });

  it('keeps a choice of a returned request on offer that was taken off its list', async () => {
    const morocco = { value: 9, label: 'Morocco' };
    mockClient.getRequest.mockReturnValueOnce(of({ id: 'x', isFound: true, country: morocco } as TestRequest));
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    const offered = () => page.fields()[0].fieldGroup![2].props!.options;
    expect(offered()).toEqual([{ value: 7, label: 'Jordan' }, morocco]);
    language = 'ar';
    TestBed.inject(TranslateService).use('ar');
    await settled();
    expect(offered()).toEqual([{ value: 7, label: 'الأردن' }, morocco]);
  });

  it('takes the values of an account away when it signs out, but not what was typed', async () => {
    const page = await openPage();
    page.patchModel({ city: 'Karsa' });
    contact.next(null);
    expect(page.model()['name']).toBeUndefined();
    expect(page.model()['city']).toBe('Karsa');
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Omar' } }));
    expect(page.model()).toMatchObject({ name: 'Omar', city: 'Karsa' });
  });

  it('keeps what the person has put in the place of what the account told', async () => {
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara', address: 'Karsa' } }));
    const page = await openPage();
    page.patchModel({ name: null, city: 'Zerim' });
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara', address: 'Karsa' } }));
    expect(page.model()).toMatchObject({ name: 'Sara', city: 'Zerim' });
  });

  it('leaves to the person what he fills in because the account lacks it, and takes back what it tells in time', async () => {
    const page = await openPage();
    page.patchModel({ city: 'Karsa' });
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara', address: 'Zerim' } }));
    expect([page.model()['city'], page.state()['known']['city']]).toEqual(['Karsa', undefined]);
    page.patchModel({ city: '' });
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara', address: 'Zerim' } }));
    expect([page.model()['city'], page.state()['known']['city']]).toEqual(['Zerim', 'Zerim']);
  });

  it('takes a choice of the account away too, though it reads differently by then', async () => {
    contact.next(new AccountOrContactInfo({ contact: { nationality: { value: 7, label: 'Jordan' } } }));
    const page = await openPage();
    language = 'ar';
    TestBed.inject(TranslateService).use('ar');
    await settled();
    expect(page.model()['country']).toMatchObject({ label: 'الأردن' });
    contact.next(null);
    expect(page.model()['country']).toBeUndefined();
  });

  it('offers no form before it knows whether the person may send one', async () => {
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

  it('leads whoever may not send a request elsewhere, also when he has signed in on the way', async () => {
    const page = await openPage();
    const returnToSpy = vi.spyOn(TestBed.inject(HistoryService), 'returnTo').mockResolvedValue(true);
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

  it('fills in what a list tells when that has been read, until the person chooses something else', async () => {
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

  it('reads a returned request on return when it could not be read at first', async () => {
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

  it('asks at the press what it has asked at the entry, and keeps the form where something has come up since', async () => {
    const page = await openPage();
    page.patchModel({ city: 'Karsa' });
    const reason = { message: 'zakatAccessServiceError', redirectTo: '/home' };
    for (const admission of [of(reason), failure]) {
      eligibility.error = admission;
      await page.submit();
    }
    expect(dialogs.showError.mock.calls).toEqual([
      ['forms.notifications.submit.zakatAccessServiceError'],
      ['generic-error.text'],
    ]);
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    expect([page.phase(), page.model()['city']]).toEqual(['form', 'Karsa']);

    // the request itself may be the last one for now
    eligibility.error = of(undefined);
    dialogs.showMessage.mockImplementationOnce(async () => undefined);
    mockClient.createOrModifyOrRenewRequest.mockImplementationOnce(() => {
      eligibility.error = of(reason);
      return of(new CreateResult({ isSuccess: true, requestNumber: 'V-1' }));
    });
    await page.submit();
    expect(survey.openHappinessMeter).toHaveBeenCalledWith(expect.objectContaining({ isLast: true }), false);
    expect(page.phase()).toBe('loading');
  });

  it('sends nothing without an applicant, and what his account tells by then', async () => {
    const page = await openPage();
    contact.next(null);
    await page.submit();
    expect(dialogs.showError).toHaveBeenCalledOnce();
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    reloadContact.mockImplementationOnce(async () => {
      // no key leads away meanwhile
      expect(TestBed.inject(CommonService).isSending).toBe(true);
      contact.next(new AccountOrContactInfo({ contact: { firstName: 'Mona' } }));
      return contact.value;
    });
    await page.submit();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledWith(expect.objectContaining({ name: 'Mona' }));
  });

  it('asks at the press for what is sent along and has failed, unless the form holds it', async () => {
    const page = await openPage();
    const read = vi.fn((): Observable<unknown> => failure);
    const loader = page.requireBeforeSubmit('type', page.createLoader(read)).load();
    await page.submit();
    expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith('generic-error.text');
    expect([read.mock.calls.length, mockClient.createOrModifyOrRenewRequest.mock.calls.length]).toEqual([2, 0]);

    const delayedResponse = new Subject();
    read.mockReturnValueOnce(delayedResponse);
    loader.load();
    const sent = page.submit();
    await settled();
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    // the answer to an earlier question is none
    read.mockReturnValueOnce(of('newer'));
    loader.load();
    await sent;
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();

    loader.load();
    page.patchModel({ type: 'Friday mosque' });
    read.mockClear();
    await page.submit();
    expect(read).not.toHaveBeenCalled();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledTimes(2);
  });

  it('opens what has been sent, whatever speaks against sending anything now', async () => {
    eligibility.error = of({ message: 'zakatAccessServiceError', redirectTo: '/home' });
    mockClient.getRequest.mockReturnValueOnce(of({ isFound: true, isCanceled: true, city: 'Karsa' }));
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    expect([page.phase(), page.model()['city']]).toEqual(['form', 'Karsa']);
    expect(dialogs.showError).not.toHaveBeenCalled();
  });

  it('asks for a permit first, and gives the first reason against it', async () => {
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
    for (const [response, reason] of blockedCases) {
      mockClient.getRequest.mockReturnValueOnce(response);
      page.patchModel({ permitNumber: ' P-١' });
      await page.submit();
      expect(dialogs.showError).toHaveBeenLastCalledWith(expect.stringMatching(`${reason}$`));
      expect(page.model()['permitNumber']).toBe('P-1');
    }

    mockClient.getRequest.mockReturnValueOnce(of({ id: 'x', isFound: true, isApproved: true, city: 'Tarno' }));
    page.patchModel({ permitNumber: ' P-١' });
    await page.submit();
    expect(mockClient.getRequest).toHaveBeenLastCalledWith('P-1', 'permit');
    expect(page.phase()).toBe('form');
    expect(page.model()).toMatchObject({ mainRequestId: 'x', permitNumber: 'P-1', city: 'Tarno', name: 'Sara' });
  });

  it('asks of a permit at the press what it has asked at the search', async () => {
    const permit = { id: 'x', isFound: true, isApproved: true };
    mockClient.getRequest.mockReturnValue(of(permit));
    const page = await openPage({ type: 'change' });
    page.patchModel({ permitNumber: 'P-1' });
    await page.submit();
    page.patchModel({ city: 'Here' });
    for (const [response, reason] of [
      [of({ ...permit, isCanceled: true }), 'errorMessageWasCanceled'],
      [failure, 'errorMessageDetails'],
    ] as const) {
      mockClient.getRequest.mockReturnValueOnce(response);
      await page.submit();
      expect(dialogs.showError).toHaveBeenLastCalledWith(`forms.notifications.submit.${reason}`);
    }
    expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();

    // his own cancellation has arrived, though no answer came
    mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(failure);
    await page.submit();
    Object.assign(page, { loadBlockingError: () => of(cancellationPending) });
    await page.submit();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledExactlyOnceWith(
      expect.objectContaining({ city: 'Here' }),
    );
    expect(dialogs.showMessage).toHaveBeenCalledOnce();
    await settled();
    expect([page.phase(), page.model()]).toEqual(['search', {}]);
  });

  it('sends what was pressed, also when the page is left while it asks about the permit', async () => {
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, isApproved: true }));
    const page = await openPage({ type: 'change' });
    page.patchModel({ permitNumber: 'P-1' });
    await page.submit();
    const response = new Subject<undefined>();
    Object.assign(page, { loadBlockingError: () => response });
    page.submit();
    await settled();
    page.ionViewWillLeave();
    response.next(undefined);
    await settled();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
    expect(TestBed.inject(CommonService).showLoader).toBe(false);
  });

  it('asks for a permit while the choices are on their way, and shows the form with them', async () => {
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

  it('goes on looking for a permit when the person has been elsewhere meanwhile', async () => {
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

  it('sends a copy, keeps the form after a refusal and clears it after an acceptance', async () => {
    const page = await openPage();
    page.patchModel({ city: 'Karsa', country: { value: 7, label: 'Jordan' } });
    for (const response of [null, new CreateResult(), new CreateResult({ isSuccess: false })]) {
      mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(of(response));
      await page.submit();
      expect(survey.openHappinessMeter).not.toHaveBeenCalled();
      expect(page.model()).toMatchObject({ city: 'Karsa', country: { label: 'Jordan' } });
    }
    // nobody finds again what has been accepted, also when he is called away from the answer
    dialogs.showMessage.mockImplementationOnce(async () => void expect(page.shouldKeepForm()).toBe(false));
    await page.submit();
    expect(dialogs.showMessage).toHaveBeenCalledOnce();
    expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenLastCalledWith(
      expect.objectContaining({ city: 'Karsa', country: 7, name: 'Sara' }),
    );
    await settled();
    expect(page.model()['city']).toBeUndefined();
    expect(page.model()['name']).toBe('Sara');
  });

  it('sends a correction with what the record tells, and not by the number of the request', async () => {
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, city: 'Karsa' }));
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    await page.submit();
    const sent = { id: 'x', mainRequestId: 'x', isFound: true, city: 'Karsa', name: 'Sara' };
    expect(mockClient.createOrModifyOrRenewRequest.mock.lastCall).toEqual([sent]);
  });

  describe('over what it is now', () => {
    const stored = (more: object = {}) =>
      ({ id: 'x', isFound: true, statusCode: RETURNED_FOR_CORRECTION, ...more }) as TestRequest;
    const read = (more?: object) => mockClient.getRequest.mockReturnValueOnce(of(stored(more)));
    const openCorrection = async (more?: object) => {
      read(more);
      const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
      page.patchModel({ city: 'Here' });
      dispatchInputEvent(page['element']);
      return page;
    };
    const getVisibleState = (page: TestRequestPage) => [page.mode(), page.model()['city'], page.unsavedEntries()];
    const changed = 'forms.notifications.submit.changedElsewhere';

    it.each([
      ['is decided by now', { city: 'Karsa', statusCode: '2' }, 'preview'],
      ['was corrected elsewhere, and has come back', { city: 'There' }, 'correction'],
    ])('sends nothing over a request that %s, but shows what was entered', async (_, now, mode) => {
      const page = await openCorrection({ city: 'Karsa' });
      // whoever comes back to it only hears of it, once
      for (const _ of [1, 2]) {
        read(now);
        returnTo(page);
        await settled();
        expect(getVisibleState(page)).toEqual(['correction', 'Here', []]);
        expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith(changed);
      }
      read(now);
      await page.submit();
      expect(getVisibleState(page)).toEqual([mode, now.city, [['city', 'Here']]]);
      expect(dialogs.showError).toHaveBeenCalledTimes(2);
      expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
      mockClient.getRequest.mockReturnValue(of(stored(now)));
      returnTo(page);
      await settled();
      expect(page.unsavedEntries(), 'He has left.').toEqual([]);
    });

    it.each(['press', 'return'])(
      'keeps what was entered under another comment, and tells so at the %s',
      async (what) => {
        const page = await openCorrection({ city: 'Karsa', reviewComment: 'Where' });
        mockClient.getRequest.mockReturnValue(of(stored({ city: 'Karsa', reviewComment: 'Where?' })));
        if (what === 'press') await page.submit();
        returnTo(page);
        await settled();
        expect([getVisibleState(page), page.getReviewComment()]).toEqual([['correction', 'Here', []], 'Where?']);
        expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith('forms.notifications.submit.commentChanged');
        expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
        await page.submit();
        expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
      },
    );

    it('sends nothing over a request that cannot be read, and says so', async () => {
      const page = await openCorrection();
      const unread = 'forms.notifications.submit.errorMessageDetails';
      for (const [response, reason] of [
        [failure, unread],
        [of(null), unread],
        [of({ isFound: false }), changed],
      ] as const) {
        mockClient.getRequest.mockReturnValueOnce(response);
        await page.submit();
        expect(dialogs.showError).toHaveBeenLastCalledWith(reason);
        expect(getVisibleState(page)).toEqual(['correction', 'Here', []]);
      }
      expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    });

    it.each(['press', 'return'])('knows at the next %s what has arrived though no answer came', async (what) => {
      const page = await openCorrection({ city: 'Karsa' });
      read({ city: 'Karsa' });
      mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(failure);
      await page.submit();
      read({ city: 'Here', statusCode: '2' });
      if (what === 'press') await page.submit();
      else returnTo(page);
      await settled();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
      expect(dialogs.showMessage.mock.lastCall).toContainEqual({ code: 'V-1' });
      expect(dialogs.showError).not.toHaveBeenCalledWith(changed);
    });

    it('takes for a change neither another language nor another order', async () => {
      const files = [{ id: 'a', downloadUrl: '/en/a' }, { id: 'b' }];
      const more = { documents: { other: files }, rows: files, courses: [{ courseId: 'c', day: 'Monday' }] };
      const page = await openCorrection({ country: { value: 7, label: 'Jordan' }, ...more });
      TestBed.inject(TranslateService).use('ar');
      await settled();
      const reordered = [{ id: 'b' }, { id: 'a', downloadUrl: '/ar/a' }];
      const country = { value: '7', label: 'الأردن' };
      const courses = [{ courseId: 'c', day: 'الاثنين' }];
      const now = { country, documents: { other: reordered }, rows: reordered, courses, reviewComment: 'متى؟' };
      read(now);
      returnTo(page);
      await settled();
      expect([page.getReviewComment(), page.model()['city']]).toEqual(['متى؟', 'Here']);
      read(now);
      await page.submit();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
    });

    it('asks the list of requests where a record does not tell its state', async () => {
      const list = (value: string) =>
        authClient.getFilterSubmittedServices.mockReturnValueOnce(
          of({ items: [{ requestNumber: 'V-10' }, { requestNumber: 'V-1', statusReason: { value } }] }),
        );
      list(RETURNED_FOR_CORRECTION);
      const page = await openCorrection({ statusCode: undefined });
      read({ statusCode: undefined });
      authClient.getFilterSubmittedServices.mockReturnValueOnce(failure);
      await page.submit();
      expect(dialogs.showError).toHaveBeenLastCalledWith('forms.notifications.submit.errorMessageDetails');
      read({ statusCode: undefined });
      list('2');
      await page.submit();
      expect(getVisibleState(page)).toEqual(['preview', undefined, [['city', 'Here']]]);
      expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    });
  });

  it.each([
    ['leads whoever reads a returned request to its correction', 'x', 'correction'],
    // the page's check fails without an identifier
    ['shows a returned request whose correction is refused', undefined, 'preview'],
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
    ['names the account', { customerId: 'ME' }, [], 'form'],
    ['names nobody, and stands in his list', {}, [{ requestNumber: 'v-1' }], 'form'],
    ['names nobody, where the list does not answer', {}, undefined, 'form'],
    ['names nobody, where the list tells of others only, and not of all', {}, [{ requestNumber: 'V-10' }], 'form', 2],
    ['does not exist', { isFound: false }, [], '/dashboard'],
    [
      'names somebody else, and stands in no list of his',
      { customerId: 'x' },
      [{ requestNumber: 'V-10' }],
      '/dashboard',
    ],
  ])(
    'opens a request only where it may be his: its record %s',
    async (_, record, items, end, totalCountRecords = 1) => {
      contact.next(new AccountOrContactInfo({ contact: { id: 'me' } }));
      const returnTo = vi.spyOn(HistoryService.prototype, 'returnTo').mockResolvedValue(true);
      authClient.getFilterSubmittedServices.mockReturnValue(items ? of({ items, totalCountRecords }) : failure);
      mockClient.getRequest.mockReturnValue(of({ id: 'y', isFound: true, ...record }));
      const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
      const [address] = returnTo.mock.lastCall ?? [];
      returnTo.mockRestore();
      expect(address ?? page.phase()).toBe(end);
      if (end !== 'form')
        expect(dialogs.showError).toHaveBeenCalledWith(expect.stringMatching('invalidPermitRequestNumber$'));
    },
  );

  describe('where its record and its address differ in whether it is returned', () => {
    const [customStatus, inProgress] = ['266990001', '266990004'];
    const read = (value: string) => {
      const statusReason = new OptionItem({ value, label: 'What it is called' });
      const record = { id: 'x', customerId: 'me', isFound: true, statusReason, reviewComment: 'Which city?' };
      mockClient.getRequest.mockImplementation(() => of({ ...record } as TestRequest));
      contact.next(new AccountOrContactInfo({ contact: { id: 'me' } }));
    };
    const list = (value?: string) => {
      const items = [{ requestNumber: 'V-1', statusReason: value && { value } }];
      authClient.getFilterSubmittedServices.mockReturnValue(value === 'failed' ? failure : of({ items }));
    };

    it.each([
      ['update', customStatus, RETURNED_FOR_CORRECTION, 'correction'],
      ['update', customStatus, inProgress, 'preview'],
      ['update', customStatus, undefined, 'preview'],
      ['update', customStatus, 'failed', 'preview'],
      ['preview', RETURNED_FOR_CORRECTION, RETURNED_FOR_CORRECTION, 'correction'],
      ['preview', RETURNED_FOR_CORRECTION, inProgress, 'preview'],
      ['preview', RETURNED_FOR_CORRECTION, 'failed', 'correction'],
    ])('the list decides (%s, %s, list: %s): %s', async (type, statusCode, listed, mode) => {
      read(statusCode);
      list(listed);
      const page = await openPage({ type, idRequestNumberForm: 'V-1' });
      expect(page.mode()).toBe(mode);
      // only a returned request tells here what the department writes
      page.config.hidesComment = true;
      expect(page.getReviewComment()).toBe(mode === 'correction' || type === 'update' ? 'Which city?' : undefined);
    });

    it.each([
      ['update', RETURNED_FOR_CORRECTION],
      ['preview', inProgress],
    ])('nobody waits for the list where they agree (%s, %s)', async (type, value) => {
      read(value);
      await openPage({ type, idRequestNumberForm: 'V-1' });
      expect(authClient.getFilterSubmittedServices).not.toHaveBeenCalled();
    });

    it.each([
      ['update', customStatus, RETURNED_FOR_CORRECTION, 1],
      ['update', customStatus, inProgress, 0],
      // it may still wait, and what cannot be asked is not written over
      ['update', customStatus, 'failed', 0],
      ['preview', RETURNED_FOR_CORRECTION, inProgress, 0],
      ['preview', RETURNED_FOR_CORRECTION, 'failed', 1],
    ])('the list is asked at the press, too (%s, %s, list: %s)', async (type, statusCode, listed, sent) => {
      read(statusCode);
      list(RETURNED_FOR_CORRECTION);
      const page = await openPage({ type, idRequestNumberForm: 'V-1' });
      list(listed);
      await page.submit();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledTimes(sent);
      if (listed === 'failed') expect(page.mode()).toBe('correction');
    });

    it('nobody waits long for a list that hangs', async () => {
      vi.useFakeTimers();
      read(RETURNED_FOR_CORRECTION);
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
      ['submits a correction as soon as the slow list responds', {}, 1, []],
      [
        'reports that the request has changed although the list is slow',
        { city: 'Karsa' },
        0,
        ['forms.notifications.submit.changedElsewhere'],
      ],
    ])('%s', async (_, change, submits, errors) => {
      read(customStatus);
      list(RETURNED_FOR_CORRECTION);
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

    it('what is only read tells its news also without the list', async () => {
      read(inProgress);
      list('failed');
      const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
      read('2');
      window.dispatchEvent(new Event('online'));
      await settled();
      expect(page.storedRequest()?.statusReason?.value).toBe('2');
    });
  });

  it('shows no open fields where a returned request cannot be read, and asks again', async () => {
    mockClient.getRequest.mockReturnValueOnce(failure);
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    expect(page.phase()).toBe('failed');
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, city: 'Karsa' }));
    window.dispatchEvent(new Event('online'));
    await settled();
    expect([page.phase(), page.model()['city']]).toEqual(['form', 'Karsa']);
  });

  it('reads a request again on another day, unless somebody has begun to correct it', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    const read = (city: string) => mockClient.getRequest.mockReturnValueOnce(of({ id: 'x', isFound: true, city }));
    read('Karsa');
    const page = await openPage({ type: 'update', idRequestNumberForm: 'V-1' });
    const returnNextDay = async () => {
      vi.setSystemTime(Date.now() + 86_400_000);
      window.dispatchEvent(new Event('online'));
      await settled();
      return page.model()['city'];
    };
    read('Tarno');
    expect(await returnNextDay()).toBe('Tarno');
    page.patchModel({ city: 'Here' });
    dispatchInputEvent(page['element']);
    expect(await returnNextDay()).toBe('Here');
    vi.useRealTimers();
  });

  it('hears no answer once it has been left', async () => {
    mockClient.getRequest.mockReturnValueOnce(NEVER);
    const page = await openPage({ type: 'preview', idRequestNumberForm: 'V-1' });
    page.ionViewWillLeave();
    await settled();
    expect(page.phase()).toBe('loading');
    expect(dialogs.showError).not.toHaveBeenCalled();
  });
});
