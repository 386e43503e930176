import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { firstValueFrom, Observable, of, throwError } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { DocumentsClient } from '../../api/documents';
import { LookupsClient } from '../../api/lookups';
import { CreateResult } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { FormDefinition } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { IdentityProfile, pendingProfile } from '../identity-profile';
import { IdentityService } from '../identity.service';
import codes from '../nationality-codes.json';
import { RegisterPage } from './register.page';

describe('RegisterPage', () => {
  let page: RegisterPage;
  let translate: TranslateService;
  const getLookups = vi.fn<() => Observable<object[]>>();

  const register = vi.fn<() => Observable<CreateResult | undefined>>();
  const dialogs = { showError: vi.fn(), showMessage: vi.fn(() => new Promise<void>(() => undefined)) };
  const signInWhenAccountIsReady = vi.fn();

  const openPage = (type?: string) => {
    const jordan = () => ({ value: codes.JOR, label: translate.getCurrentLang() === 'ar' ? 'الأردن' : 'Jordan' });
    getLookups.mockImplementation(() => of([jordan()]));
    const definition = (): FormDefinition => [{ key: 'contact.nationality', props: {} }];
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
        { provide: IdentityService, useValue: { signInWhenAccountIsReady } },
        {
          provide: LookupsClient,
          useValue: { getAllTranslatedOptionSetByEntityName: () => of([]), getLookups },
        },
      ],
    });
    translate = TestBed.inject(TranslateService);
    translate.use('en');
    page = TestBed.runInInjectionContext(() => new RegisterPage());
    page.ionViewWillEnter();
  };

  afterEach(() => pendingProfile.remove());

  it.each([
    ['JOR', '784199012345673', codes.JOR, [true, true, true]],
    ['USA', '784199012345673', undefined, [true, true, false]],
    ['JOR', undefined, codes.JOR, [true, false, true]],
  ])(
    'disables the fields that the identity profile fills: nationality %s, ID number %s',
    (nationality, idn, countryId, disabledFields) => {
      pendingProfile.store(new IdentityProfile({ nationality, idn, email: 'a@b.org', firstnameEN: 'Hassan' }));
      openPage('uaepass');
      const { registerUingUaePass, disableEmiratesIdField, disableNationalityField } = page.state;
      expect([registerUingUaePass, disableEmiratesIdField, disableNationalityField]).toEqual(disabledFields);
      expect(page.model()).toMatchObject({ registrationType: '266990000', contact: { firstName: 'Hassan' } });
      expect(page.model()['contact'].nationality?.value).toBe(countryId);
    },
  );

  it('clears a form with an identity profile after 15 minutes of inactivity, and enables all fields again', () => {
    vi.useFakeTimers();
    pendingProfile.store(new IdentityProfile({ firstnameEN: 'Hassan', lastnameEN: ' ', email: 'a@b.org' }));
    openPage('uaepass');
    expect(page.state).toMatchObject({
      registerUingUaePass: true,
      disableFirstNameField: true,
      disableLastNameField: false,
      disableMobileField: false,
    });
    expect(page.model()['contact'].lastName).toBeUndefined();
    vi.advanceTimersByTime(900_000);
    expect([page.model(), page.state.registerUingUaePass, page.state.disableFirstNameField]).toEqual([
      {},
      false,
      false,
    ]);
    vi.useRealTimers();
  });

  it('does not report an expired identity profile if the success message stays open for 15 minutes', async () => {
    vi.useFakeTimers();
    pendingProfile.store(new IdentityProfile({ firstnameEN: 'Hassan', email: 'a@b.org' }));
    openPage('uaepass');
    register.mockReturnValueOnce(of(new CreateResult({ isSuccess: true })));
    page.submit();
    await vi.advanceTimersByTimeAsync(0);
    expect([pendingProfile.restore(), page.model()['contact'].firstName]).toEqual([null, 'Hassan']);
    await vi.advanceTimersByTimeAsync(900_000);
    expect([page.model(), page['hasProfileExpired']()]).toEqual([{}, false]);
    vi.useRealTimers();
  });

  it.each([
    ['signs in with the national digital identity after the success message', 0, 1],
    ['does not sign in if the user closes the success message only after 15 minutes', 900_000, 0],
  ])('%s', async (_, time, signIns) => {
    vi.useFakeTimers();
    signInWhenAccountIsReady.mockClear();
    pendingProfile.store(new IdentityProfile({ firstnameEN: 'Hassan', email: 'a@b.org' }));
    openPage('uaepass');
    vi.spyOn(TestBed.inject(CommonService), 'replacePage').mockResolvedValue(true);
    register.mockReturnValueOnce(of(new CreateResult({ isSuccess: true })));
    let confirm = () => {};
    dialogs.showMessage.mockReturnValueOnce(new Promise<void>((resolve) => (confirm = resolve)));
    page.submit();
    await vi.advanceTimersByTimeAsync(time);
    confirm();
    await vi.advanceTimersByTimeAsync(0);
    vi.useRealTimers();
    expect(signInWhenAccountIsReady).toHaveBeenCalledTimes(signIns);
  });

  it("keeps the user's input and translates the selected nationality when the language changes", () => {
    pendingProfile.store(new IdentityProfile({ nationality: 'JOR', email: 'a@b.org' }));
    openPage('uaepass');
    Object.assign(page.model(), { password: 'typed', emailAddress: 'other@b.org' });
    const fields = page.fields.value();
    translate.use('ar');
    expect(page.fields.value()).toBe(fields);
    expect(page.model()).toMatchObject({
      password: 'typed',
      emailAddress: 'other@b.org',
      contact: { nationality: { label: 'الأردن' } },
    });
  });

  it("keeps the user's input if the nationalities load only after a language change", () => {
    pendingProfile.store(new IdentityProfile({ nationality: 'JOR', email: 'a@b.org' }));
    getLookups.mockReturnValueOnce(throwError(() => new Error('no connection')));
    openPage('uaepass');
    expect([page.state.registerUingUaePass, page.state.disableNationalityField]).toEqual([true, false]);
    Object.assign(page.model(), { password: 'typed', emailAddress: 'other@b.org' });
    translate.use('ar');
    expect(page.model()).toMatchObject({ password: 'typed', emailAddress: 'other@b.org' });
  });

  it.each([
    ['the email address is taken', '266990000', { errorMessage: 'emailAlreadyExist' }, 'emailAlreadyExist'],
    ['the data of an individual is invalid', '266990000', { errorMessage: 'invalidData' }, 'errorMessageDetails'],
    [
      'the organisation already exists',
      '266990001',
      { errorMessage: 'departmentAlreadyExist' },
      'departmentAlreadyExist',
    ],
    ['the back office does not respond', '266990001', undefined, 'errorMessageDetails'],
  ])('shows an error message when %s', async (_, registrationType, response, errorKey) => {
    openPage();
    page.model.set({ registrationType, contact: {}, organization: {} });
    register.mockReturnValueOnce(of(response && new CreateResult({ isSuccess: false, ...response })));
    await page.submit();
    expect(dialogs.showError).toHaveBeenLastCalledWith(`forms.notifications.submit.${errorKey}`);
  });

  it('ignores a stored identity profile if the user registers without it', () => {
    pendingProfile.store(new IdentityProfile({ email: 'a@b.org' }));
    openPage();
    expect([page.state.registerUingUaePass, page.model()]).toEqual([false, {}]);
  });
});
