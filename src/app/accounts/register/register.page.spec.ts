/*
 * Tests how the registration page fills, disables, clears and submits its form, with and without
 * an identity profile. `openPage()` creates the page object without rendering its template, and
 * replaces the API clients, the dialogs and the identity service with stubs. A test must set
 * `profile` before it calls `openPage()`, because the page reads it while it loads. The mocks are
 * shared by all tests, so responses to a submission are queued for one call only.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { firstValueFrom, Observable, of } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { DocumentsClient } from '../../api/documents';
import { LookupsClient } from '../../api/lookups';
import { CreateResult } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { PageHistory } from '../../common/navigation/page-history';
import { FormDefinition } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { IdentityProfile } from '../identity-profile';
import { IdentityService } from '../identity.service';
import codes from '../nationality-codes.json';
import { RegisterPage } from './register.page';

/**
 * The names match those that the page passes to `optionSet()`. The lists can be empty, because the
 * tests set the registration type directly.
 */
const optionSets = ['Registration Type', 'Account Type'].map((fieldName) => ({ fieldName, dropdownValues: [] }));

describe('RegisterPage', () => {
  let page: RegisterPage;
  let translate: TranslateService;
  const getLookups = vi.fn<() => Observable<object[]>>();

  const register = vi.fn<() => Observable<CreateResult | undefined>>();
  // By default the success message never closes, so code after it runs only in a test that
  // supplies its own promise.
  const dialogs = { showError: vi.fn(), showMessage: vi.fn(() => new Promise<void>(() => undefined)) };
  const signInWhenAccountIsReady = vi.fn();
  // The page gets this same signal through the stub of `IdentityService`, so it can also clear the
  // profile.
  const profile = signal<IdentityProfile | null>(null);

  // Any non-empty `type` makes the page use the identity profile. Without an argument, the page
  // behaves like the plain registration.
  const openPage = (type?: string) => {
    // Is a function, so that each lookup returns the label in the language that is current at that
    // moment.
    const jordan = () => ({ value: codes.JOR, label: translate.getCurrentLang() === 'ar' ? 'الأردن' : 'Jordan' });
    getLookups.mockImplementation(() => of([jordan()]));
    const definition = (): FormDefinition => [{ key: 'contact.nationality', props: {} }];
    // The stub of `FormService` inherits the real methods through the prototype, but skips the
    // constructor and replaces `getForm()`.
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: ActivatedRoute, useValue: { snapshot: { params: { type } } } },
        { provide: AuthClient, useValue: { register } },
        { provide: CommonService, useValue: { send: (call: Observable<unknown>) => firstValueFrom(call) } },
        { provide: DialogService, useValue: dialogs },
        { provide: DocumentsClient, useValue: { getDocumentConfiguration: () => of([]) } },
        {
          provide: FormService,
          useValue: Object.assign(Object.create(FormService.prototype), { getForm: definition }),
        },
        { provide: IdentityService, useValue: { signInWhenAccountIsReady, profile } },
        { provide: PageHistory, useValue: { previousUrl: '/sign-in', closeVisiblePage: vi.fn() } },
        {
          provide: LookupsClient,
          useValue: { getAllTranslatedOptionSetByEntityName: () => of(optionSets), getLookups },
        },
      ],
    });
    translate = TestBed.inject(TranslateService);
    translate.use('en');
    // The page calls `inject()` in its field initialisers, which fails outside an injection
    // context.
    page = TestBed.runInInjectionContext(() => new RegisterPage());
    // No Ionic outlet exists here to call this lifecycle method. The stubs answer synchronously,
    // so tests can read the model right after `openPage()`.
    page.ionViewWillEnter();
  };

  afterEach(() => profile.set(null));

  // The last column lists the identity flag, then whether the ID number and the nationality are
  // disabled. For "USA" the only option, Jordan, does not match, so the nationality stays empty
  // and editable.
  it.each([
    ['JOR', '784199012345673', codes.JOR, [true, true, true]],
    ['USA', '784199012345673', undefined, [true, true, false]],
    // The back office has another ID for this country than the app.
    ['EGY', '784199012345673', undefined, [true, true, false]],
    ['JOR', undefined, codes.JOR, [true, false, true]],
  ])(
    'disables the fields that the identity profile fills: nationality %s, ID number %s',
    (nationality, idn, countryId, disabledFields) => {
      profile.set(new IdentityProfile({ nationality, idn, email: 'a@b.org', firstnameEN: 'Hassan' }));
      openPage('uaepass');
      const { registerUingUaePass, disableEmiratesIdField, disableNationalityField } = page.state;
      expect([registerUingUaePass, disableEmiratesIdField, disableNationalityField]).toEqual(disabledFields);
      expect(page.model()).toMatchObject({ registrationType: '266990000', contact: { firstName: 'Hassan' } });
      expect(page.model()['contact'].nationality?.value).toBe(countryId);
    },
  );

  it('clears a form with an identity profile after 15 minutes of inactivity, and enables all fields again', () => {
    // Must come before `openPage()`, so that the timers that the page starts are fake.
    vi.useFakeTimers();
    profile.set(new IdentityProfile({ firstnameEN: 'Hassan', lastnameEN: ' ', email: 'a@b.org' }));
    openPage('uaepass');
    expect(page.state).toMatchObject({
      registerUingUaePass: true,
      disableFirstNameField: true,
      disableLastNameField: false,
      disableMobileField: false,
    });
    // The last name in the profile is a single space, which counts as empty. The field therefore
    // has no value and stays editable.
    expect(page.model()['contact'].lastName).toBeUndefined();
    // 15 × 60 × 1000 ms = 900,000 ms.
    vi.advanceTimersByTime(900_000);
    expect([page.model(), page.state.registerUingUaePass, page.state.disableFirstNameField]).toEqual([
      {},
      false,
      false,
    ]);
    vi.useRealTimers();
  });

  it.each([
    ['signs in with the national digital identity after the success message', 0, 1],
    ['does not sign in if the user closes the success message only after 15 minutes', 900_000, 0],
  ])('%s', async (_, time, signIns) => {
    vi.useFakeTimers();
    // Removes the calls of earlier tests, because the expectation below counts them.
    signInWhenAccountIsReady.mockClear();
    profile.set(new IdentityProfile({ firstnameEN: 'Hassan', email: 'a@b.org' }));
    openPage('uaepass');
    register.mockReturnValueOnce(of(new CreateResult({ isSuccess: true })));
    let confirm = () => {};
    // The promise calls its executor at once, so `confirm` already closes the message when the
    // page shows it.
    dialogs.showMessage.mockReturnValueOnce(new Promise<void>((resolve) => (confirm = resolve)));
    // Is not awaited, because it cannot finish before `confirm()` is called below.
    page.submit();
    // Also runs pending promise callbacks, so the page reaches the message even with a time of 0.
    // After 900,000 ms the page has dropped the profile, so no sign-in follows.
    await vi.advanceTimersByTimeAsync(time);
    confirm();
    await vi.advanceTimersByTimeAsync(0);
    vi.useRealTimers();
    expect(signInWhenAccountIsReady).toHaveBeenCalledTimes(signIns);
  });

  it("keeps the user's input and translates the selected nationality when the language changes", () => {
    openPage();
    page['trackedForm'].markAsUnsaved();
    const nationality = { value: codes.JOR, label: 'Jordan' };
    page.model.set({ password: 'typed', contact: { nationality } });
    // Makes the lookup return the Arabic label with the same ID, so only the label may change in
    // the model.
    translate.use('ar');
    expect(page.model()).toEqual({ password: 'typed', contact: { nationality: { ...nationality, label: 'الأردن' } } });
  });

  it.each([
    ['the email address is taken', '266990000', { errorMessage: 'emailAlreadyExist' }, 'emailAlreadyExist'],
    ['the data of an individual is invalid', '266990000', { errorMessage: 'invalidData' }, 'errorMessageDetails'],
    ['the organisation already exists', '266990001', {}, 'departmentAlreadyExist'],
    ['the response contains only empty values', '266990001', { isSuccess: null }, 'errorMessageDetails'],
    ['the back office does not respond', '266990001', undefined, 'errorMessageDetails'],
  ])('shows an error message when %s', async (_, registrationType, response, errorKey) => {
    openPage();
    // Both objects must exist, because the page reads properties of `contact` or `organization`
    // when it creates the request.
    page.model.set({ registrationType, contact: {}, organization: {} });
    // Values of the table row override `isSuccess: false`. With null the response is neither
    // accepted nor rejected, which leads to the general error. An undefined response stays
    // undefined.
    register.mockReturnValueOnce(of(response && new CreateResult({ isSuccess: false, ...response })));
    await page.submit();
    // Checks only the last call, because the mock keeps those of earlier rows.
    expect(dialogs.showError).toHaveBeenLastCalledWith(`forms.notifications.submit.${errorKey}`);
  });

  it('ignores a stored identity profile if the user registers without it', () => {
    profile.set(new IdentityProfile({ email: 'a@b.org' }));
    openPage();
    expect([page.state.registerUingUaePass, page.model()]).toEqual([false, {}]);
  });
});
