/*
 * Drives a test request page through opening, permit search, submitting and restoring, and
 * compares its phase, mode and model with what mocked API clients answered. The tests share one
 * set of mocks, whose defaults `beforeEach` sets again, so a test first prepares the answers and
 * then opens or re-enters the page. The route type selects the flow: none for a new request,
 * `change` for a permit search, and `update` or `preview` for an existing request. Two ways of
 * coming back matter throughout: `returnTo` keeps the component, while `reopenPage` destroys it,
 * so that input has to survive outside of it.
 */
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, defer, Observable, of, Subject, throwError } from 'rxjs';
import { AccountOrContactInfo, AuthClient } from '../../api/auth';
import { ApiException } from '../../api/core';
import { DocumentsClient } from '../../api/documents';
import { LookupsClient } from '../../api/lookups';
import { RequestsClient } from '../../api/requests';
import { CreateResult, OptionItem } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import {
  AnotherRequestAnswer,
  HappinessMeterService,
  HappinessMeterTarget,
} from '../../common/happiness-meter/happiness-meter.service';
import { RETURNED_FOR_CORRECTION } from '../../common/request-status';
import { eligibility, mockClient, TestRequest, TestRequestPage } from '../../../testing/request-page';
import { loadDependentOptions } from './dependent-options';
import { apiCallFailed, RequestError } from './request-config';

/**
 * A plain error without an HTTP status. The permit search shows the generic message for it,
 * whereas status 400 or 404 means an unknown number.
 */
const failure = throwError(() => new Error());
const failWithStatus = (status: number) => throwError(() => new ApiException('', status, '', {}));
/**
 * A timer fires after the promise callbacks that are already queued, so chains of resolved mocks
 * finish first. It does not help with a `Subject` that has not emitted yet.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
const MESSAGES = 'forms.notifications.submit';

describe('RequestPage', () => {
  // Null stands for a visitor while `isAuth` is false, and for an account that could not be loaded
  // while `isAuth` is true.
  const contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  const isAuth = new BehaviorSubject(true);
  // Both dialogs resolve at once, as if the user closed them immediately. A test that needs an
  // open message has to replace the promise.
  const dialogs = { showError: vi.fn(async () => undefined), showMessage: vi.fn(async () => undefined) };
  /** Resolves with `true` if the user wants to submit another request. */
  const survey = {
    openHappinessMeter: vi.fn(async ({ hideConfirmationPopup }: HappinessMeterTarget): Promise<AnotherRequestAnswer> =>
      hideConfirmationPopup ? 'notAsked' : 'yes',
    ),
  };
  const documents = { getDocumentConfiguration: () => of([]), deleteAttachment: vi.fn(() => of(null)) };
  // The label is chosen at call time, so loading again after a language change returns the same
  // value 7 with another label. `language` is declared further down, which works because nothing
  // calls this before `beforeEach` has set it.
  const lookups = {
    getLookups: vi.fn((): Observable<object[]> => of([{ value: 7, label: language === 'en' ? 'Jordan' : 'الأردن' }])),
  };
  /** The list of the user's requests. */
  const requestList = { getFilterSubmittedServices: vi.fn((): Observable<object> => of({})) };
  // The route stub keeps a reference to this object. Change its properties instead of replacing
  // it, or pages would go on reading the old parameters.
  const params = {};
  let language: string;
  // The page created last. `enter` dispatches its event here, so it must not be used for a page
  // that was opened earlier.
  let fixture: ComponentFixture<TestRequestPage>;
  let replacePage: ReturnType<typeof vi.spyOn>;

  // Parameters that are left out overwrite those of an earlier call, because `Object.assign`
  // copies undefined values too. The Ionic lifecycle method is called by hand, as no router outlet
  // does it here.
  const openPage = async (type?: string, idRequestNumberForm?: string) => {
    Object.assign(params, { type, idRequestNumberForm });
    fixture = TestBed.createComponent(TestRequestPage);
    fixture.componentInstance.ionViewWillEnter();
    await settled();
    return fixture.componentInstance;
  };
  /** Changes form values as a user does. */
  const enter = (page: TestRequestPage, values: object) => {
    // The model changes before the event, so a listener on the host element already finds the new
    // values.
    page.patchModel(values);
    fixture.nativeElement.dispatchEvent(new Event('input'));
  };
  // Keeps the component instance, as Ionic does with a page that stays in its navigation stack.
  const returnTo = async (page: TestRequestPage) => {
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    await settled();
  };
  const changeLanguage = async (newLanguage: string) => {
    // Must be set before the translate service switches, because the lookups mock reads it when
    // the page reloads its options.
    language = newLanguage;
    TestBed.inject(TranslateService).use(newLanguage);
    await settled();
  };
  // Patches the model without an input event. In the phase `search`, submitting looks up the
  // permit instead of sending a request.
  const searchPermit = async (page: TestRequestPage, permitNumber: string) => {
    page.patchModel({ permitNumber });
    await page.submit();
  };
  // The given properties come last, so `{ isFound: false }` overrides the default. The answer
  // stays until the next call, which lets a test change the stored request while a page is open.
  const mockRequest = (properties: object) =>
    mockClient.getRequest.mockReturnValue(of({ id: 'x', isFound: true, ...properties } as TestRequest));
  // V-10 comes first and has no status. A lookup that compared only the beginning of the number
  // V-1 would pick the wrong item.
  const mockStatusInList = (value: number, label: string) =>
    requestList.getFilterSubmittedServices.mockReturnValue(
      of({
        items: [{ requestNumber: 'V-10' }, { requestNumber: 'V-1', statusReason: { value, label } }],
      }),
    );
  // Relies on the order of the facts: the second entry is the status, and its second element is
  // the displayed value.
  const getStatus = (page: TestRequestPage) => page.facts(page.submittedRequest()!)[1][1];

  beforeEach(() => {
    // Forgets recorded calls but keeps implementations, which is why mocks with replaced answers
    // are set again below. Answers that a test queues with a `Once` method and never uses are not
    // a concern of this line, so each test should consume its own.
    vi.clearAllMocks();
    mockClient.getRequest.mockReset();
    requestList.getFilterSubmittedServices.mockReturnValue(of({}));
    language = 'en';
    eligibility.error = of(undefined);
    isAuth.next(true);
    contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara' } }));
    // The stubs refer to the shared objects, so a test can still change the route, the account or
    // the answers afterwards. `reloadAccount` returns the current value of `contact`, so a reload
    // and the stream agree.
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular(),
        provideTranslateService(),
        { provide: ActivatedRoute, useValue: { snapshot: { params } } },
        { provide: LookupsClient, useValue: lookups },
        { provide: DocumentsClient, useValue: documents },
        { provide: RequestsClient, useValue: { getTermsAndConditions: () => of([]) } },
        { provide: AuthClient, useValue: requestList },
        {
          provide: AuthService,
          useValue: { contact, isAuth, token: {}, reloadAccount: async () => contact.value },
        },
        { provide: DialogService, useValue: dialogs },
        { provide: HappinessMeterService, useValue: survey },
      ],
    });
    // The spy sits on the prototype because the real service stays in use. Navigation is replaced
    // and reports success.
    replacePage = vi.spyOn(CommonService.prototype, 'replacePage').mockResolvedValue(true);
  });

  describe('opening the form', () => {
    it('fills in the account data and the default values, and keeps the form while it has unsaved changes', async () => {
      const page = await openPage();
      expect(page.model()).toMatchObject({ name: 'Sara', home: { label: 'Jordan' } });
      enter(page, { city: 'Karsa' });
      // The same instance is entered again. Without the unsaved input, this would be the moment to
      // load the form anew.
      await returnTo(page);
      expect(page.model()).toMatchObject({ name: 'Sara', city: 'Karsa' });
    });

    it('translates the options of an unsaved form after a language change', async () => {
      const page = await openPage();
      // The values are the text '7', while the options contain the number 7. The page has to match
      // them anyway, both in a plain field and inside a row, to find the Arabic label.
      enter(page, {
        city: 'Karsa',
        country: { value: '7', label: 'Jordan' },
        travels: [{ country: { value: '7', label: 'Jordan' } }],
      });
      await changeLanguage('ar');
      expect(page.model()).toMatchObject({ city: 'Karsa', country: { value: 7, label: 'الأردن' } });
      expect(page.model()['travels'][0].country.label).toBe('الأردن');
    });

    it('keeps the selected region when the user returns to an unsaved form, even if the device is offline', async () => {
      const page = await openPage();
      const loadOptions = vi.fn((): Observable<OptionItem[]> => of([]));
      // Called outside a constructor, so the injection context has to be supplied here.
      TestBed.runInInjectionContext(() => {
        loadDependentOptions(page, { key: 'city', parentKey: 'country', loadOptions });
      });
      enter(page, { country: { value: 7, label: 'Jordan' } });
      // Runs pending effects, which makes the new country trigger exactly one loading of its
      // options.
      TestBed.tick();
      expect(loadOptions).toHaveBeenCalledOnce();
      // From here on the dependent options cannot be loaded, so a return to the page must not
      // discard the selected country.
      loadOptions.mockReturnValue(failure);
      await returnTo(page);
      TestBed.tick();
      await settled();
      expect(page.model()).toMatchObject({ country: { label: 'Jordan' } });
    });

    it('shows an error if an API call fails, and loads the form again when the device is online', async () => {
      // Fails a single call. The attempt after the `online` event gets the normal options again
      // and can reach the form.
      lookups.getLookups.mockReturnValueOnce(failure);
      const page = await openPage();
      expect(page.phase()).toBe('failed');
      window.dispatchEvent(new Event('online'));
      await settled();
      expect(page.phase()).toBe('form');

      // `isAuth` is still true, so the missing account counts as a failed load and not as a
      // visitor, who would get a form.
      contact.next(null);
      await returnTo(page);
      expect(page.phase(), 'without the account of a signed-in user').toBe('failed');
    });

    it('shows no form to an account that may not submit the request', async () => {
      // The subject holds the answer back until the page has opened. The phase must then stay
      // `loading`, so that the form does not appear before the redirect.
      const response = (eligibility.error = new Subject<RequestError | undefined>());
      const page = await openPage();
      response.next({ message: 'zakatAccessServiceError', redirectTo: '/home' });
      await settled();
      expect(dialogs.showError).toHaveBeenCalledWith(`${MESSAGES}.zakatAccessServiceError`);
      expect(replacePage).toHaveBeenCalledWith('/home');
      expect(page.phase()).toBe('loading');
    });

    it('ignores responses that arrive after the user has left the page', async () => {
      const response = (eligibility.error = new Subject<RequestError | undefined>());
      const page = await openPage();
      // The same refusal as in the previous test, but after leaving. Neither a dialog nor a change
      // of phase may follow, since the user is already somewhere else.
      page.ionViewWillLeave();
      response.next({ message: 'zakatAccessServiceError', redirectTo: '/home' });
      await settled();
      expect(dialogs.showError).not.toHaveBeenCalled();
      expect(page.phase()).toBe('loading');
    });
  });

  describe('submitted request', () => {
    const returned = { statusCode: RETURNED_FOR_CORRECTION };

    it('opens as a correction only if the URL says so, because each service has its own status codes', async () => {
      mockRequest({ statusCode: '266990003', reviewComment: 'Which city?' });
      // Both rounds load the same record, so the difference can come only from the URL: `update`
      // gives a form that can be submitted, `preview` does not. The review comment is available in
      // both.
      for (const [urlType, mode] of [
        ['update', 'correction'],
        ['preview', 'preview'],
      ]) {
        const page = await openPage(urlType, 'V-1');
        expect([page.mode(), page.canSubmitForm()]).toEqual([mode, mode === 'correction']);
        expect(page.getReviewComment()).toBe('Which city?');
      }
    });

    it('opens without its options if the user only reads it, but not for a correction', async () => {
      mockRequest(returned);
      for (const [urlType, phase] of [
        ['preview', 'form'],
        ['update', 'failed'],
      ]) {
        // One failing lookup for each round. A preview can show the labels stored in the request
        // and reaches `form`, but a correction needs the options to choose from and ends in
        // `failed`.
        lookups.getLookups.mockReturnValueOnce(failure);
        expect((await openPage(urlType, 'V-1')).phase()).toBe(phase);
      }
    });

    it('is read-only if the service has no corrections', async () => {
      mockRequest(returned);
      const page = await openPage('update', 'V-1');
      // The configured titles tell which modes a service offers. Without this one, the same
      // `update` URL leads to a preview on the next entry.
      delete page.config.titles.correction;
      await returnTo(page);
      expect([page.mode(), page.canSubmitForm()]).toEqual(['preview', false]);
    });

    it('is read-only if the user may not correct it, and shows the reason', async () => {
      mockRequest({ ...returned, city: 'Karsa' });
      // The redirect must be ignored here. For a new request it sends the user away, but an
      // existing request remains readable, so the page shows the reason once and stays open.
      eligibility.error = of({ message: 'underAgeError', redirectTo: '/home' });
      const page = await openPage('update', 'V-1');
      expect([page.mode(), page.model()['city']]).toEqual(['preview', 'Karsa']);
      expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith(`${MESSAGES}.underAgeError`);
      expect(replacePage).not.toHaveBeenCalled();
    });

    it('stays read-only when a response arrives that the page has requested during an earlier visit', async () => {
      const lateResponse = new Subject<TestRequest>();
      mockClient.getRequest.mockReturnValueOnce(lateResponse);
      const page = await openPage('update', 'V-1');
      mockRequest(returned);
      eligibility.error = of({ message: 'underAgeError' });
      await returnTo(page);
      // The account is accepted again before the late answer arrives. If the page still processed
      // that answer, nothing else would stop it from turning the preview into a correction.
      eligibility.error = of(undefined);
      lateResponse.next({ isFound: true, ...returned });
      await settled();
      expect([page.phase(), page.mode(), page.canSubmitForm()]).toEqual(['form', 'preview', false]);
    });

    it('shows its own applicant. Only a correction fills in missing values from the account', async () => {
      const person = { firstName: 'Sara', address: 'Karsa' };
      mockRequest({ name: 'Mona', fullName: 'Mona Ali' });
      contact.next(new AccountOrContactInfo({ contact: person }));
      // With a personal account, even a preview takes the missing city from the account, while the
      // name in the request wins over the name Sara.
      expect((await openPage('preview', 'V-1')).model()).toMatchObject({ name: 'Mona', city: 'Karsa' });

      // A colleague may have submitted the request.
      const accountMapping = { name: 'person.firstName', city: 'person.address' } as const;
      contact.next(new AccountOrContactInfo({ loggedInUser: person, organization: { name: 'Al-Noor' } }));
      // For the account of an organisation the modes differ. The preview leaves the missing city
      // undefined, whereas the correction fills in Karsa from `person.address`. The name Mona
      // comes from the request in both.
      for (const [urlType, city] of [
        ['preview', undefined],
        ['update', 'Karsa'],
      ]) {
        const page = await openPage(urlType, 'V-1');
        page.config.accountMapping = accountMapping;
        // The mapping was changed after the form had been filled, so it takes effect only when the
        // page loads again.
        await returnTo(page);
        expect(page.model()['name']).toBe('Mona');
        expect(page.model()['city']).toBe(city);
      }
    });

    it('leads to the dashboard if it does not exist', async () => {
      // A missing request arrives as a normal response with a flag, not as an API error.
      mockRequest({ isFound: false });
      await openPage('preview', 'V-1');
      expect(dialogs.showError).toHaveBeenCalledWith(`${MESSAGES}.invalidPermitRequestNumber`);
      expect(replacePage).toHaveBeenCalledWith('/dashboard');
    });

    it('shows the status in its record or in the list of requests, and does not wait for the list', async () => {
      const list = new Subject<object>();
      requestList.getFilterSubmittedServices.mockReturnValue(list);
      mockRequest({ statusCode: '266990003' });
      const page = await openPage('preview', 'V-1');
      // A blank stands for a status that is still being loaded. The form is already visible at
      // this point.
      expect([page.phase(), getStatus(page)]).toEqual(['form', ' ']);
      list.error(new Error());
      // After the list has failed, dashes replace the blank, so the user can tell that no status
      // is coming.
      expect(getStatus(page)).toBe('---');
      mockStatusInList(2, 'Approved');
      await returnTo(page);
      expect(getStatus(page)).toBe('Approved');
      // The list still says Approved, so this shows that the status reason of the record has
      // priority over it.
      mockRequest({ statusReason: { value: 7, label: 'Contract signed' } });
      await returnTo(page);
      expect(getStatus(page)).toBe('Contract signed');
      // The record still carries the label Contract signed, but a correction does not use it.
      // Without the list it shows the text for a returned request.
      requestList.getFilterSubmittedServices.mockReturnValue(failure);
      expect(getStatus(await openPage('update', 'V-1'))).toBe('بإنتظار رد المتعامل');
    });

    it('becomes read-only when the list of requests says that the department has not returned it', async () => {
      // Every call creates its own list and page, so the scenarios do not affect each other. The
      // page is returned before the list has answered, which leaves time to change or submit the
      // form first.
      const openCorrection = async () => {
        const list = new Subject<object>();
        requestList.getFilterSubmittedServices.mockReturnValue(list);
        // The codes in a record have another meaning.
        mockRequest({ statusCode: { value: 2, label: 'Approved' }, city: 'Karsa' });
        const page = await openPage('update', 'V-1');
        const loadList = async (value: unknown) => {
          list.next({ items: [{ requestNumber: 'V-1', statusReason: { value, label: 'Status' } }] });
          await settled();
          return page.canSubmitForm();
        };
        return { page, loadList };
      };
      const returnedRequest = await openCorrection();
      expect(await returnedRequest.loadList(RETURNED_FOR_CORRECTION)).toBe(true);
      const correctedRequest = await openCorrection();
      // A different status in the list withdraws the permission to edit, but the loaded data must
      // stay visible.
      expect(await correctedRequest.loadList(266990004)).toBe(false);
      expect([correctedRequest.page.mode(), correctedRequest.page.model()['city']]).toEqual(['preview', 'Karsa']);

      const changedForm = await openCorrection();
      // Unsaved input takes precedence over the late status, because switching to the preview
      // would discard it.
      enter(changedForm.page, { city: 'Tarno' });
      expect(await changedForm.loadList(266990004), 'the user has begun to correct it').toBe(true);

      const submittedForm = await openCorrection();
      // This promise never resolves, so the submit stops at its success message. For the same
      // reason the call below is not awaited.
      dialogs.showMessage.mockReturnValueOnce(new Promise(() => undefined));
      submittedForm.page.submit();
      await settled();
      // The late status must not replace the phase `loading` by a read-only form behind the open
      // message.
      await submittedForm.loadList(266990004);
      expect(submittedForm.page.phase(), 'the success message is open').toBe('loading');
    });

    it('shows the permit number only after the approval', async () => {
      mockRequest({});
      const page = await openPage('preview', 'V-1');
      // The third fact holds the permit number. The number is present in both calls, so its
      // absence depends on the approval alone.
      const getPermitNumber = (isApproved: boolean) => page.facts({ isApproved, permitNumber: 'P-1' })[2][1];
      expect([getPermitNumber(false), getPermitNumber(true)]).toEqual([undefined, 'P-1']);
    });

    // The action code decides first and the link to the original request only when there is no
    // code. That is why code 1 means a new permit despite `mainRequestId`, and the text '4' means
    // an existing one without it.
    it.each([
      ['a new permit by its action code', { actionNeeded: { value: 1 }, mainRequestId: 'x' }, false],
      ['an existing permit by its action code', { actionNeeded: { value: '4' } }, true],
      ['a new permit by the missing original request', {}, false],
      ['an existing permit by the original request', { mainRequestId: 'x' }, true],
    ])('recognises that it is for %s', async (_, request, isFollowUp) => {
      mockRequest(request);
      const page = await openPage('update', 'V-1');
      expect(page.isPermitFollowUp()).toBe(isFollowUp);
      // Removing the title switches follow-ups off for the service, whatever the record says.
      delete page.config.titles.modify;
      expect(page.isPermitFollowUp(), 'if the service has no renewals, modifications or cancellations').toBe(false);
    });
  });

  describe('permit search', () => {
    // An empty answer, status 400 and status 404 all mean an unknown number. The cancelled permit
    // is not approved either, yet it gets its own message, so the cancellation has to be checked
    // before the approval.
    it.each<[string, Observable<TestRequest | null>, string]>([
      ['does not exist', of(null), `${MESSAGES}.invalidPermitRequestNumber`],
      ['does not exist (status 400)', failWithStatus(400), `${MESSAGES}.invalidPermitRequestNumber`],
      ['does not exist (status 404)', failWithStatus(404), `${MESSAGES}.invalidPermitRequestNumber`],
      ['is cancelled', of({ isFound: true, isCanceled: true }), `${MESSAGES}.errorMessageWasCanceled`],
      ['is not approved', of({ isFound: true }), `${MESSAGES}.errorMessageNotApproved`],
      ['fails to load', failure, 'generic-error.text'],
    ])('shows an error and keeps the number if the permit %s', async (_, response, error) => {
      const page = await openPage('change');
      mockClient.getRequest.mockReturnValue(response);
      // The leading space and the Arabic digit are normalised, which turns the input into P-1. The
      // result stays in the field, so the user can correct it instead of typing it again.
      await searchPermit(page, ' P-١');
      expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith(error);
      expect([page.phase(), page.model()['permitNumber']]).toEqual(['search', 'P-1']);
    });

    it('leads to the form with the data of the permit and the account', async () => {
      const page = await openPage('change');
      expect(page.phase()).toBe('search');
      // The number is still empty, so the search must stop before it calls the API.
      await page.submit();
      expect(mockClient.getRequest).not.toHaveBeenCalled();

      mockRequest({ isApproved: true, city: 'Tarno', reviewComment: 'Which city?' });
      await searchPermit(page, 'P-1');
      expect(mockClient.getRequest).toHaveBeenCalledWith('P-1', 'permit');
      expect(page.phase()).toBe('form');
      expect(page.getReviewComment(), 'The comment concerns the request for the permit.').toBeUndefined();
      // The id of the permit record becomes the `mainRequestId` of the new request. The city comes
      // from the permit and the name, which the permit lacks, from the account.
      expect(page.model()).toMatchObject({ mainRequestId: 'x', permitNumber: 'P-1', city: 'Tarno', name: 'Sara' });
    });
  });

  describe('submitting', () => {
    it('keeps the form data if the back office rejects the request, and clears it after a success', async () => {
      const page = await openPage();
      enter(page, { city: 'Karsa', country: { value: 7, label: 'Jordan' } });
      // Neither a flag nor a number is present, which counts as a rejection just like an empty
      // body.
      const emptyResult = new CreateResult({ isSuccess: null, requestNumber: null, workingDays: 0 });
      // None of these values is a real request number: undefined, an empty text, zero and a
      // negative number must all be treated as missing.
      const rejections = [undefined, '', '0', '-1'].map((requestNumber) =>
        of(new CreateResult({ isSuccess: false, requestNumber })),
      );
      // The form is not filled in again between the rounds, so a single rejection that cleared it
      // would make the next check fail.
      for (const response of [of(null), of(emptyResult), ...rejections, failure]) {
        mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(response);
        await page.submit();
        expect(dialogs.showError).toHaveBeenLastCalledWith(`${MESSAGES}.errorMessageDetails`);
        expect(page.model()).toMatchObject({ city: 'Karsa', country: { label: 'Jordan' } });
      }
      await page.submit();
      // A selected option is sent as its bare value: the object with the value 7 and the label
      // Jordan becomes 7.
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenLastCalledWith(
        expect.objectContaining({ city: 'Karsa', country: 7, name: 'Sara' }),
      );
      expect(survey.openHappinessMeter).toHaveBeenCalledOnce();
      // The survey mock answers yes, so the page prepares a new form. The entered city is gone,
      // and the name from the account is filled in again.
      expect(page.model()['city']).toBeUndefined();
      expect(page.model()['name']).toBe('Sara');
    });

    it('recognises an accepted request by its number, because some services never set `isSuccess`', async () => {
      const page = await openPage();
      // The flag says failure, but V-1 is a real number that a new request did not have before, so
      // it proves the acceptance.
      const response = new CreateResult({ isSuccess: false, requestNumber: 'V-1' });
      mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(of(response));
      await page.submit();
      expect(dialogs.showError).not.toHaveBeenCalled();
    });

    // A correction already has the number V-1, so getting it back proves nothing. The page has to
    // load the request and the list again and look for a change. In the last row neither differs
    // from before, so the result is one error.
    it.each([
      ['accepted by its new status in the list of requests', {}, 1, 0],
      ['accepted by its new status code', { statusCode: 5 }, 266990000, 0],
      ['accepted because a new request has replaced it', { isFound: false }, 266990000, 0],
      ['rejected by its old status', {}, 266990000, 1],
    ])('recognises that a correction was %s', async (_, latestRequest, statusInList, errorCount) => {
      mockRequest({});
      // Only returned requests can be corrected, so the app knows the old status without the list.
      requestList.getFilterSubmittedServices.mockReturnValueOnce(failure);
      const page = await openPage('update', 'V-1');
      // The stored request changes during the submit call itself. An earlier change would be
      // noticed by the check that precedes the submit and would stop it.
      mockClient.createOrModifyOrRenewRequest.mockImplementationOnce(() => {
        mockRequest(latestRequest);
        mockStatusInList(statusInList, 'Status');
        return of(new CreateResult({ isSuccess: false, requestNumber: 'V-1' }));
      });
      await page.submit();
      expect(dialogs.showError).toHaveBeenCalledTimes(errorCount);
    });

    it('recognises that a report was rejected if the user has opened it with an old link for a correction', async () => {
      mockRequest({ statusReason: { value: 7, label: 'Awaiting report' } });
      mockStatusInList(266990010, 'Uploading Reports');
      const page = await openPage('update', 'V-1');
      // The configuration overrides the `update` URL, so the next entry gives a completion and not
      // a correction.
      page.config.needsCompletion = () => true;
      await returnTo(page);
      expect(page.mode()).toBe('completion');
      const response = new CreateResult({ isSuccess: false, requestNumber: 'V-1' });
      mockClient.createOrModifyOrRenewRequest.mockReturnValueOnce(of(response));
      // The list still has the status 266990010 that it had on opening, so nothing was accepted.
      // Comparing with the status of a returned request instead would look like a change and hide
      // the rejection.
      await page.submit();
      expect(dialogs.showError).toHaveBeenCalledOnce();
    });

    it('submits the form only once after a double tap', async () => {
      const page = await openPage();
      // Both calls start before either has finished, as with two quick taps, so the second must
      // notice the first and send nothing.
      await Promise.all([page.submit(), page.submit()]);
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
    });

    it('shows why a form with valid fields cannot be submitted', async () => {
      const showMessageBar = vi.spyOn(CommonService.prototype, 'showMessageBar').mockResolvedValue();
      const page = await openPage();
      // Bracket notation reaches a member that is not public. The replaced method reports an error
      // although all fields are valid, so the submit has to stop at this check.
      page['findSubmitError'] = () => ({ messageKey: 'tooFewRows' });
      await page.submit();
      expect(showMessageBar).toHaveBeenCalledExactlyOnceWith('tooFewRows');
      expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    });

    it('opens the dashboard after the survey if the user does not want to submit another request', async () => {
      const page = await openPage();
      // The default answer of the mock is yes, which would keep the user on the form.
      survey.openHappinessMeter.mockResolvedValueOnce('no');
      await page.submit();
      expect(survey.openHappinessMeter).not.toHaveBeenCalledWith(
        expect.objectContaining({ hideConfirmationPopup: true }),
      );
      expect(replacePage).toHaveBeenCalledExactlyOnceWith('/dashboard');
    });

    it('offers no further request if the account may not submit another one', async () => {
      const page = await openPage();
      // The account was accepted when the form opened and is refused afterwards, so the page has
      // to check it again after the submit. The refusal only hides the question, because an error
      // right after a success would confuse the user.
      eligibility.error = of({ message: 'zakatAccessServiceError', redirectTo: '/home' });
      await page.submit();
      expect(survey.openHappinessMeter).toHaveBeenCalledWith(expect.objectContaining({ hideConfirmationPopup: true }));
      expect(dialogs.showError).not.toHaveBeenCalled();
    });

    it('offers another request if the check of the account fails', async () => {
      const page = await openPage();
      // A failed check is not a refusal. The question is still asked, and the form opens again
      // after the answer yes.
      eligibility.error = of(apiCallFailed);
      await page.submit();
      expect(survey.openHappinessMeter).toHaveBeenCalledWith(
        expect.not.objectContaining({ hideConfirmationPopup: true }),
      );
      expect(page.phase()).toBe('form');
    });

    it('thanks the user for a correction after the survey, and opens no page if they have left the form', async () => {
      mockRequest({ statusCode: RETURNED_FOR_CORRECTION });
      const page = await openPage('update', 'V-1');
      await page.submit();
      expect(dialogs.showMessage).toHaveBeenLastCalledWith(expect.anything(), `${MESSAGES}.resubmitSuccessMessage`);
      expect(replacePage).toHaveBeenCalledExactlyOnceWith('/dashboard');

      await returnTo(page);
      // The user leaves while the survey is open. The submit continues afterwards, but it must not
      // navigate away from wherever the user is now.
      survey.openHappinessMeter.mockImplementationOnce(async () => {
        page.ionViewWillLeave();
        return 'notAsked';
      });
      await page.submit();
      expect(survey.openHappinessMeter).toHaveBeenCalledTimes(2);
      // The single navigation belongs to the first submit, so the second one added none.
      expect(replacePage).toHaveBeenCalledOnce();
    });

    it.each([
      ['the user has already corrected the request', { statusCode: '2' }],
      [
        'the department has returned the request again',
        { statusCode: RETURNED_FOR_CORRECTION, reviewComment: 'Which street?' },
      ],
      ['the request no longer exists', { isFound: false }],
    ])('keeps the form and submits nothing if %s', async (_, change) => {
      mockRequest({ statusCode: RETURNED_FOR_CORRECTION, reviewComment: 'Which city?' });
      const page = await openPage('update', 'V-1');
      enter(page, { city: 'Here' });
      // Changes the stored request behind the open form. The page loads the record again before it
      // submits and compares both the status and the comment: in the second row the status is the
      // same and only the comment differs.
      mockRequest(change);
      await page.submit();
      expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith(`${MESSAGES}.changedElsewhere`);
      expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
      expect([page.phase(), page.model()['city']]).toEqual(['form', 'Here']);

      // The current request appears when the user opens it again.
      mockRequest({ city: 'There' });
      // Normally unsaved input survives a return. After this conflict it is dropped, so that the
      // outdated city Here does not hide the current one.
      await returnTo(page);
      expect(page.model()['city']).toBe('There');
    });

    // Neither kind of status can be compared directly. A translated text differs between
    // languages, and two lists with equal content are still different objects, so a plain
    // comparison would report a change that never happened.
    it.each([
      ['the status is a text, which depends on the language', { statusCode: 'Returned' }, { statusCode: 'معاد' }],
      ['the status is a list', { statusCode: ['Returned'] }, { statusCode: ['Returned'] }],
    ])('submits a correction if %s', async (_, request, change) => {
      mockRequest(request);
      const page = await openPage('update', 'V-1');
      mockRequest({ ...request, ...change });
      await page.submit();
      expect(dialogs.showError).not.toHaveBeenCalled();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
    });

    it('deletes and submits nothing more if the session ends during a correction', async () => {
      mockRequest({ travels: [{ id: '1' }, { id: '2' }] });
      const page = await openPage('update', 'V-1');
      // Ends the session during the first deletion: the token disappears and the call fails with
      // status 401. The stub of the service is built anew for each test, so the missing token does
      // not affect the others.
      const deleteStoredRow = vi.fn(() => {
        Object.assign(TestBed.inject(AuthService), { token: null });
        return failWithStatus(401);
      });
      // Contains just the members that this submit uses, with two removed rows. `defer` runs the
      // mock on subscription, so the count reflects deletions that were really started and not
      // observables that were merely created.
      const travels = {
        config: { key: 'travels', deleteStoredRow: () => defer(deleteStoredRow) },
        getRemovedRowIds: () => ['1', '2'],
        addPendingRow: () => true,
        findSubmitError: () => undefined,
      };
      page.rowLists.push(travels as never);
      await page.submit();
      // Row 1 was tried and failed. With the session gone, row 2 must be left alone and the
      // request must not be sent.
      expect(deleteStoredRow).toHaveBeenCalledOnce();
      expect(mockClient.createOrModifyOrRenewRequest).not.toHaveBeenCalled();
    });

    it('loads data only for the latest selected option, and clears this option if its data fails to load', async () => {
      const page = await openPage();
      const showData = vi.fn();
      enter(page, { city: 'Here' });
      // Both calls belong to the city Here and are still pending when the city changes, so neither
      // the data nor the failure may reach the form.
      const staleCalls = [of('stale'), failure].map((apiCall) => page.loadForSelection('city', apiCall, showData));
      enter(page, { city: 'There' });
      await Promise.all(staleCalls);
      expect(showData).not.toHaveBeenCalled();

      await page.loadForSelection('city', of('data'), showData);
      // With `keepsSelection` a failure is reported but the city stays. The same failure without
      // this option clears the city.
      await page.loadForSelection('city', failure, showData, { keepsSelection: true });
      expect(page.model()['city']).toBe('There');
      await page.loadForSelection('city', failure, showData);
      expect(page.model()['city']).toBeUndefined();
      expect(showData.mock.calls).toEqual([['data'], [undefined]]);
      // One error for each of the two later failures, which also proves that the outdated failure
      // above was not reported.
      expect(dialogs.showError).toHaveBeenCalledTimes(2);
    });
  });

  describe('unsaved form', () => {
    // Destroys the component before opening the next one, so whatever the new page restores must
    // have been kept outside the old component.
    const reopenPage = (...urlParams: string[]) => {
      fixture.destroy();
      return openPage(...urlParams);
    };

    it('keeps the input of a visitor, and replaces the contact details by the account after the sign-in', async () => {
      const account = contact.value;
      isAuth.next(false);
      contact.next(null);
      const page = await openPage();
      // The visitor types the name by hand, so it is ordinary unsaved input until an account
      // exists.
      enter(page, { name: 'Visitor', city: 'Karsa', home: undefined });
      const pageOfVisitor = await reopenPage();
      expect(pageOfVisitor.model()).toMatchObject({ name: 'Visitor', city: 'Karsa' });

      // The app destroys all pages before it signs the user in.
      fixture.destroy();
      // The sign-in must follow the destruction, otherwise the old page could react to the new
      // account itself.
      isAuth.next(true);
      contact.next(account);
      expect((await reopenPage()).model()).toMatchObject({ name: 'Sara', city: 'Karsa' });
      // The replaced name has to be kept as well, or the next visit would bring back the name
      // Visitor.
      expect((await reopenPage()).model(), 'after the second visit').toMatchObject({ name: 'Sara', city: 'Karsa' });
    });

    it('is not shown after the sign-in of a visitor if their account may not submit the request', async () => {
      isAuth.next(false);
      contact.next(null);
      enter(await openPage(), { city: 'Karsa' });
      fixture.destroy();
      isAuth.next(true);
      contact.next(new AccountOrContactInfo({ contact: { firstName: 'Sara' } }));
      // The input of the visitor is still stored, but the new account has to be checked before it
      // is shown. The phase therefore stays `loading`.
      eligibility.error = of({ message: 'underAgeError', redirectTo: '/home' });
      const page = await openPage();
      expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith(`${MESSAGES}.underAgeError`);
      expect(page.phase()).toBe('loading');
    });

    it.each([
      ['still exists', returnTo],
      ['was destroyed', () => reopenPage()],
    ])('shows a changed profile if the page %s, but keeps what the user has entered', async (_, returnToForm) => {
      const page = await openPage();
      enter(page, { country: { value: 8, label: 'Egypt' } });
      const changedProfile = { firstName: 'Mona', address: 'Karsa', nationality: { value: 7, label: 'Jordan' } };
      // The profile changes while the form has unsaved input. Untouched fields follow it, so the
      // name becomes Mona and the city Karsa, but the entered country Egypt stays although the
      // profile contains Jordan.
      contact.next(new AccountOrContactInfo({ contact: changedProfile }));
      await returnToForm(page);
      // Read from the fixture and not from `page`, because in the second case a new component has
      // replaced the first one.
      const { name, city, country } = fixture.componentInstance.model();
      expect([name, city, country.label]).toEqual(['Mona', 'Karsa', 'Egypt']);
    });

    // An emptied name is a change by the user too, so it must not be treated as missing and filled
    // with Sara again.
    it.each(['Mona', ''])('keeps the name of the account that the user has changed to "%s"', async (name) => {
      const page = await openPage();
      enter(page, { name });
      // The first reopening fails to load. This failed visit must not overwrite or delete the
      // stored input, which the second reopening still needs.
      lookups.getLookups.mockReturnValueOnce(failure);
      expect((await reopenPage()).phase()).toBe('failed');
      expect((await reopenPage()).model()['name']).toBe(name);
    });

    it('restores a follow-up without another permit search', async () => {
      const page = await openPage('change');
      mockRequest({ isApproved: true, city: 'Tarno' });
      await searchPermit(page, 'P-1');
      enter(page, { city: '' });
      // Removes the answer for the permit, so the restored values can only come from the stored
      // form. The emptied city also has to win over Tarno from the permit.
      mockClient.getRequest.mockReset();
      const restoredPage = await reopenPage('change');
      expect(restoredPage.model()).toMatchObject({ mainRequestId: 'x', permitNumber: 'P-1', city: '' });
      expect(restoredPage.canSubmitForm()).toBe(true);
    });

    it('can be submitted if the comment of the department is translated after a language change', async () => {
      mockRequest({ reviewComment: 'أي مدينة؟' });
      await changeLanguage('ar');
      enter(await openPage('update', 'V-1'), { city: 'Karsa' });
      await changeLanguage('en');
      // The comment has the same meaning but another text than when the form was stored. It must
      // not count as a change by the department, which would block the submit.
      mockRequest({ reviewComment: 'Which city?' });
      await (await reopenPage('update', 'V-1')).submit();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
    });

    it('restores a correction with its stored rows, so that none of them is deleted or added once more', async () => {
      const travels = [{ id: '1' }, { id: '2' }];
      mockRequest({ statusCode: RETURNED_FOR_CORRECTION, travels });
      const page = await openPage('update', 'V-1');
      // The user removes stored row 1, keeps row 2 and adds a row with the id 0, which the server
      // does not know yet.
      enter(page, { travels: [travels[1], { id: 0 }] });
      const restoredPage = await reopenPage('update', 'V-1');
      // The initial model must contain both stored rows again. By comparing it with the current
      // rows, the page can still tell that row 1 was removed and that row 2 is not new.
      expect(restoredPage.initialModel['travels']).toEqual(travels);
      expect(restoredPage.model()['travels']).toEqual([{ id: '2' }, { id: 0 }]);
      await restoredPage.submit();
      expect(mockClient.createOrModifyOrRenewRequest).toHaveBeenCalledOnce();
      // A successful submit discards the stored input, so the page shows the rows of the record,
      // which the mock still returns unchanged.
      expect((await reopenPage('update', 'V-1')).model()['travels'], 'after the submit').toEqual(travels);
    });
  });
});
