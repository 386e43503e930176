import { HttpBackend, HttpRequest, HttpResponse, provideHttpClient } from '@angular/common/http';
import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { BehaviorSubject, firstValueFrom, of } from 'rxjs';
import { serviceControllers } from '../../../backoffice/controllers/services';
import { audiences, cardsOf, groupsOf } from '../../../backoffice/data/catalogue';
import { getDocumentTypes, permitDocumentType } from '../../../backoffice/data/document-types';
import { optionSets } from '../../../backoffice/data/options';
import { services } from '../../../backoffice/data/services';
import en from '../../../public/assets/i18n/en.json';
import { AccountOrContactInfo } from '../api/auth';
import { ClientClass, RecordClass } from '../api/core';
import { DocumentsClient } from '../api/documents';
import { AuthGuard } from '../common/auth/auth.guard';
import { AuthService } from '../common/auth/auth.service';
import { RoleGuard } from '../common/auth/role.guard';
import { UserRole } from '../common/auth/user-role';
import { DialogService } from '../common/dialog/dialog.service';
import { BROWSER_NAVIGATION, HistoryService } from '../common/navigation/history.service';
import { CancellationPage } from '../eservices/request-form/cancellation-page';
import { getFileFields } from '../eservices/request-form/request-data';
import { RequestMode } from '../eservices/request-form/request-config';
import { RequestPage } from '../eservices/request-form/request-page';
import { hasValue } from '../forms/option-lists.service';
import { formatShortDate } from '../forms/dates';
import { FormDefinition, FormField, getDataFields, getOptionSources } from '../forms/form-definition';
import { loadRoutes, PageName, pages } from '../pages';
import { AppRoutingModule } from './routes';

const { Anonymous, Charity, Governmental_Entity, Individual, Individual_Donor } = UserRole;
const { Islamic_Institutes, Memorization_Center, Other, SpecialCategory } = UserRole;
const institutes = [Islamic_Institutes, Memorization_Center];
const anyRole = undefined;
const rolesAndVisitors = [Anonymous, Individual, Individual_Donor, Charity, Governmental_Entity, ...institutes, Other];

/** The roles that see the services of each audience in the catalogue. */
const rolesByAudience: Record<number, UserRole[]> = {
  1: [Individual],
  2: [Governmental_Entity],
  4: institutes,
  6: [Charity],
  7: [Individual_Donor],
};
/** The roles of pages, or of submitted requests by URL, that differ from the roles in the catalogue. */
const rolesByPage: Record<string, UserRole[] | undefined> = {
  NewIssuanceOfACertificateDeclaringIslamPageModule: [Individual, Islamic_Institutes],
  NewMuftiPageModule: anyRole,
  NewGeneralRequestPageModule: rolesAndVisitors,
  NewRequestForQuranPageModule: rolesAndVisitors,
  NewRequestForDepartmentPublicationsPageModule: anyRole,
  NewQiblaDirectionPageModule: anyRole,
  NewDonateToMasjidPageModule: anyRole,
  NewRequestPersonalFatwaPageModule: rolesAndVisitors,
  NewRequestFatwaForOfficialUsePageModule: [Individual, Governmental_Entity, Charity, ...institutes],
  NewProvideAnAlternativeMasjidWorkerPageModule: [Individual_Donor, Governmental_Entity],
  NewLocatingAPlotOfLandToBuildMasjidPageModule: [Individual, Individual_Donor],
  FastingTentLandingPagePageModule: anyRole,
  ZakatAndCharityRequestsAndDisbursementsPageModule: [SpecialCategory],
  'to-whom-it-may-concern-certificate': institutes,
  'request-for-mufti-muslim-scholar-muslim-lecturer-preacher-muslim-lecturer-preacher': anyRole,
  'general-request': anyRole,
  'request-for-quran-or-department-publications': anyRole,
  'provide-an-alternative-masjid-worker': [Individual, Governmental_Entity],
};

/**
 * All service cards in the catalogue of the local back office. Of the charitable events, individuals see only
 * `fasting-breaking-tent`.
 */
const serviceCards = audiences.flatMap(({ itemId: audience }) =>
  groupsOf(String(audience)).flatMap(({ itemId: group }) =>
    cardsOf(String(group))
      .filter(({ itemUrl }) => audience !== 1 || group !== 17 || itemUrl === 'fasting-breaking-tent')
      .map(({ itemUrl }) => ({ audience: audience!, address: `/services/forms/${audience}/${group}/${itemUrl}` })),
  ),
);
/** The URLs of submitted requests. Contact requests are excluded, because their page does not belong to a service. */
const itemUrls = [
  ...Object.values(services)
    .filter((service) => service !== services.cases)
    .map(({ itemUrl }) => itemUrl),
  'to-whom-it-may-concern-certificate',
  'licensing-of-the-islamic-institutions-and-memorization-of-the-holy-quran-centers',
  'renewing-a-family-residence-in-the-mosque',
  'meals-distribution',
];

const pageNames = new Map<unknown, PageName>();
const requestPages: [PageName, Type<RequestPage>][] = [];

beforeAll(async () => {
  for (const name of Object.keys(pages) as PageName[]) {
    const [{ component }] = await loadRoutes(name);
    pageNames.set(component, name);
    if (component?.prototype instanceof RequestPage) requestPages.push([name, component as Type<RequestPage>]);
  }
});

beforeEach(() => {
  const guard = { canActivate: () => true };
  TestBed.configureTestingModule({
    providers: [
      AppRoutingModule,
      provideHttpClient(),
      provideIonicAngular(),
      provideTranslateService(),
      { provide: AuthGuard, useValue: guard },
      { provide: RoleGuard, useValue: guard },
    ],
  });
});

/** Opens a URL and returns its page and the roles that may open it. Unknown URLs open the home page. */
async function openUrl(url: string) {
  const router = TestBed.inject(Router);
  await router.navigateByUrl(url, { info: BROWSER_NAVIGATION });
  let route = router.routerState.snapshot.root;
  while (route.firstChild) route = route.firstChild;
  return { page: pageNames.get(route.component)!, roles: new Set<UserRole>(route.data['roles']) };
}

const emptyAccount = new AccountOrContactInfo({ contact: {}, loggedInUser: {}, organization: {} });

const getConfig = (type: Type<RequestPage>) => TestBed.runInInjectionContext(() => new type()).config;

const getFormFields = (type: Type<RequestPage>) => {
  const { definitions } = getConfig(type);
  return [...definitions.new(), ...(definitions.stored?.() ?? [])];
};

const flattenFields = (fields: FormDefinition): FormDefinition =>
  fields.flatMap((field) => [field, ...flattenFields(field.fieldGroup ?? [])]);

/** Returns the fields that the visibility of a field depends on, and whether it is visible in an empty form. */
function getVisibility({ expressions }: FormField) {
  const dependencies = new Set<string>();
  const model = new Proxy({}, { get: (_, key) => void dependencies.add(String(key)) });
  const hide = expressions?.['hide'] as ((of: object) => boolean) | undefined;
  const isShown = !hide?.({ model, options: { formState: { known: {} } } });
  return { dependencies: [...dependencies], isShown };
}

/** Creates a record in which the value of each text or option is its own path, such as "person.address". */
const createRecordOfPaths = (type: RecordClass, path = ''): object =>
  new type(
    Object.fromEntries(
      Object.entries(type.properties).map(([name, { kind, record }]) => {
        if (kind === 'record') return [name, createRecordOfPaths(record!(), `${path}${name}.`)];
        return [name, kind === 'text' || kind === 'code' ? path + name : undefined];
      }),
    ),
  );

/** The form fields that are prefilled with each property of the account, on all pages. */
const keysByAccountProperty = {
  emailAddress: 'email emailOfRequester parentEmail requesterEmail',
  'person.address': 'address addressOfRequester',
  'person.education.label': 'education',
  'person.emailAddress': 'customerEmail email emailAddress',
  'person.fax': 'fax',
  'person.firstName': 'firstName',
  'person.firstName person.lastName':
    'applicant applicantName centerName coordinatorName donor fullName name questionerName requester requestorName',
  'person.gender': 'gender',
  'person.homeNumber': 'homeNumber landlineNumber telNo',
  'person.idNumber': 'idNumber',
  'person.lastName': 'lastName',
  'person.maritalStatus': 'maritalStatus',
  'person.mobileNumber':
    'applicantMobileNumber contactNumber mobileNo mobileNumber mobileNumberOfRequester parentMobileNumber phoneNumber requesterMobileNumber tel',
  'person.nationality': 'nationality nationalityOfRequester',
  'person.passportNumber': 'passportNumber',
  'person.postOfficeBox': 'pOBox poBox postOfficeBoxOfRequester',
  'organization.addressInUae': 'address addressCooperation',
  'organization.administratorEmail': 'email',
  'organization.administratorMobileNumber': 'centerMobileNumber',
  'organization.authorMobileNumber': 'telNo',
  'organization.name':
    'association associationName centerName companyCenterName companyName organization requestProvider requesterEntity requesterName',
};

describe('Request pages', () => {
  it('opens every request page from the catalogue and the dashboard, but only for the permitted roles', async () => {
    const found: Partial<Record<PageName, UserRole[]>> = {};
    const opened = [];
    for (const { audience, address } of serviceCards) {
      const { page, roles } = await openUrl(address);
      opened.push({ address, page, roles });
      found[page] = [...(found[page] ?? []), ...rolesByAudience[audience]];
    }
    for (const url of itemUrls)
      opened.push({ address: url, ...(await openUrl(`/services/dashboard/${url}/7/preview`)) });

    for (const { address, page, roles } of opened) {
      expect.soft(page, `${address} has no route in authanticated.routes.ts`).not.toBe('BannerPageModule');
      const exception = [address, page].find((name) => name in rolesByPage);
      expect.soft(roles, address).toEqual(new Set(exception ? rolesByPage[exception] : found[page]));
    }
    const hidden = requestPages.map(([name]) => name).filter((name) => !(name in found));
    expect(hidden, 'These pages have no card in backoffice/data/catalogue.ts.').toEqual([
      'CaseManagementFormPageModule',
      'GlobalCaseMangmentPageModule',
      'FastingBreakingTentPageModule',
      'MealsDistributionPageModule',
      'ModifyRecruitmentDetailsPageModule',
    ]);
  });

  it('finds the entity, the document types and the survey service of every request page', () => {
    const kept = [services.cases.entity, ...serviceControllers.map(({ entity }) => entity)];
    const unsurveyed = requestPages.filter(([name, type]) => {
      const { entityName, service } = getConfig(type);
      const kinds = getFileFields(getFormFields(type)).map(({ key }) => key.toLowerCase());
      const unknown = kinds.filter((kind) => ![...getDocumentTypes(entityName), permitDocumentType].includes(kind));
      expect.soft(kept, `${name} has no controller in backoffice/controllers/services.ts`).toContain(entityName);
      expect.soft(unknown, `${name} lacks document types in backoffice/data/document-types.ts`).toEqual([]);
      return !service;
    });
    expect(
      unsurveyed.map(([name]) => name),
      'These pages have no service in the survey.',
    ).toEqual(['CaseManagementFormPageModule', 'GlobalCaseMangmentPageModule', 'NewGeneralRequestPageModule']);
  });

  it('asks for a rating of the right service after a renewal or modification', () => {
    const others: Record<string, string | undefined> = {};
    for (const [, type] of requestPages) {
      const page = TestBed.runInInjectionContext(() => new type());
      const { service = '', titles } = page.config;
      for (const mode of ['renew', 'modify'] as const) {
        if (!titles[mode]) continue;
        page.mode.set(mode);
        const rated = page['getSurveyService']();
        if (rated?.toLowerCase() !== mode + service.replace(/^New/, '').toLowerCase())
          others[`${mode} ${service}`] = rated;
      }
    }
    expect(others, 'Only these requests are rated as another service.').toEqual({
      'modify ModifyRecruitment': 'ModifyRecruitment',
      'modify NewCooperationWithRegisteredExternalCharity': 'NewCooperationWithRegisteredExternalCharity',
      'modify NewRecruitment': 'NewRecruitment',
      'modify RegisterNewExternalCharity': 'RegisterNewExternalCharity',
      'renew EmployeeRecruitmentCharities': 'EmployeeRecruitmentCharities',
    });
  });

  it('lists every request page in pages.ts and has translations for all its labels and messages', () => {
    const entered = readFileSync('src/app/pages.ts', 'utf8');
    const files = globSync('src/app/eservices/**/*.page.ts').map((path) => basename(path, '.ts'));
    const missing = files.filter((name) => !entered.includes(`/${name}'`));
    expect.soft(missing, 'These pages are missing in src/app/pages.ts.').toEqual([]);

    const textOf = (key: string) => key.split('.').reduce<unknown>((texts, part) => Object(texts)[part], en);
    for (const [name, type] of requestPages) {
      const { titles, blockingErrors = [] } = getConfig(type);
      const captions = flattenFields(getFormFields(type)).map(({ props }) => props?.label);
      const reasons = blockingErrors.map(({ message }) =>
        message.includes('.') ? message : `forms.notifications.submit.${message}`,
      );
      const missingKeys = [...Object.values(titles), ...captions, ...reasons].filter((key) => key && !textOf(key));
      expect.soft(missingKeys, `${name} lacks translations in public/assets/i18n/`).toEqual([]);
    }
  });

  it('submits and restores every field of a form, and supports corrections', () => {
    const lost: Record<string, string[]> = {};
    const uncorrected: string[] = [];
    for (const [name, type] of requestPages) {
      const page = TestBed.runInInjectionContext(() => new type());
      const { client, definitions, titles } = page.config;
      if (!titles.new) continue;
      if (!titles.preview || !titles.correction || !client.reviewRequest) uncorrected.push(name);
      const { operations } = client.constructor as ClientClass;
      // A few pages load the stored request with another API call.
      if (!operations?.['getRequest']) continue;

      const fields = (definitions.stored ?? definitions.new)();
      const typedInRows = page.rowLists.flatMap(({ config }) => Object.keys(config.columns));
      const filledIn = [...typedInRows, ...Object.keys(page['getAccountValues'](emptyAccount))];
      const asked = getDataFields(fields)
        .filter(({ type, props }) => !/file|checkbox|button/.test(String(type)) && !props['disabled'])
        .map(({ key }) => key)
        .filter((key) => !filledIn.includes(key));
      if (getFileFields(fields).length) asked.push('documents');

      const lacks = ({ properties }: RecordClass, keys: string[]): string[] => [
        ...keys.filter((key) => !(key in properties)),
        ...page.rowLists.flatMap(({ config: { key, columns } }) => {
          const row = properties[key]?.record?.().properties;
          return row ? Object.keys(columns).filter((cell) => !(cell in row)) : [key];
        }),
      ];
      const bodies = [operations['createOrModifyOrRenewRequest'], operations['reviewRequest']]
        .map((operation) => operation?.body)
        .filter((body) => typeof body === 'function');
      const stored = operations['getRequest'].result.record as RecordClass;
      const unread = getDataFields(fields)
        .filter(({ type, key }) => type === 'calendar' && (stored.properties[key]?.kind ?? 'date') !== 'date')
        .map(({ key }) => `${key} as date() or time()`);
      const missing = [
        ...unread,
        ...lacks(stored, ['isFound', 'reviewComment', ...asked]),
        ...bodies.flatMap((body) => lacks(body as RecordClass, asked)),
      ];
      if (missing.length) lost[name] = [...new Set(missing)];
    }
    expect.soft(lost, 'Only these properties may be missing in the records in src/app/api/.').toEqual({
      NewCertificateForAnAuthorityPageModule: ['maritalStatus'],
      NewCooperationWithRegisteredExternalCharityPageModule: ['managerName', 'boardOfDirectorsCooperating'],
      NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: ['totalActivityDays'],
      NewIssuanceOfACertificateDeclaringIslamPageModule: ['nameAfterIslam'],
      NewLocatingAPlotOfLandToBuildMasjidPageModule: ['mosqueConstruction', 'expectedCost', 'region'],
      NewOfficialPartiesHoldingAnReligiousEventPageModule: ['cancellationReason'],
      NewRecruitmentPageModule: ['cancellationReason'],
      NewRenewVisaResidenceMasjidWorkerPageModule: ['jobTitle'],
    });
    expect(uncorrected, 'Only these pages may lack a title for corrections or an API call that submits them.').toEqual([
      'NewGeneralRequestPageModule',
      'NewRequestForQuranPageModule',
      'NewRequestForDepartmentPublicationsPageModule',
      'NewQiblaDirectionPageModule',
      'NewFamilyReligiousCounselingPageModule',
      'NewRequestFatwaForOfficialUsePageModule',
      'NewDonateToMasjidPageModule',
      'RegistrationServiceForDepartmentInitiativesPageModule',
      'NewIdentificationOfTheMuslimFaithPageModule',
      'NewHoldingACharitableEventPageModule',
      'ZakatAndCharityRequestsAndDisbursementsPageModule',
    ]);
  });

  it('prefills every field with the matching property of the account', () => {
    const { contact, loggedInUser, organization, ...account } = createRecordOfPaths(
      AccountOrContactInfo,
    ) as AccountOrContactInfo;
    const filled: Record<string, Set<string>> = {};
    for (const [, type] of requestPages) {
      const page = TestBed.runInInjectionContext(() => new type());
      for (const accountData of [{ contact }, { loggedInUser, organization }])
        for (const [key, value] of Object.entries(
          page['getAccountValues'](new AccountOrContactInfo({ ...account, ...accountData })),
        )) {
          const told = String(value?.value ?? value ?? '')
            .replace(/\.value$/, '')
            .replace(/(contact|loggedInUser)(?=\.)/g, 'person');
          // The other values contain the current date.
          if (/^[a-z]/.test(told)) (filled[told] ??= new Set()).add(key);
        }
    }
    const keys = Object.entries(filled).map(([told, keys]) => [told, [...keys].sort().join(' ')]);
    expect(Object.fromEntries(keys)).toEqual(keysByAccountProperty);
  });

  it('hides dependent fields until the user has filled in the field that they depend on', () => {
    const early = new Set<unknown>();
    const unheard = new Set<string>();
    for (const [, type] of requestPages) {
      const fields = getFormFields(type);
      const keys = getDataFields(fields).map(({ key }) => key);
      for (const field of flattenFields(fields)) {
        const { dependencies, isShown } = getVisibility(field);
        if (dependencies.length && isShown) early.add(getDataFields([field])[0]?.key);
        for (const key of dependencies) if (!keys.includes(key)) unheard.add(key);
      }
    }
    expect([...early], 'Only these fields are visible in an empty form, because a certain answer hides them.').toEqual([
      'competitionSubCategories',
      'statuteoftheassociation',
      'workingStartTimeMorning',
      'workingEndTimeMorning',
      'workingStartTimeEvening',
      'workingEndTimeEvening',
      'copyofthequranorthescientificmaterial',
    ]);
    expect([...unheard], 'Only these values are no form fields, but properties of the stored request.').toEqual([
      'documents',
      'status',
    ]);
  });

  it('finds the options of every select, and shows each dependent field for at least one option', () => {
    const faults: string[] = [];
    for (const [name, type] of requestPages) {
      const fields = getFormFields(type);
      const offered = Object.fromEntries(
        Object.entries(getOptionSources(fields)).flatMap(([key, source]) => {
          if (!('optionSet' in source)) return [];
          const sets = optionSets[source.entity ?? getConfig(type).entityName] ?? {};
          return [[key, source.optionSet ? sets[source.optionSet] : Object.values(sets)[0]]];
        }),
      );
      for (const [key, choices] of Object.entries(offered)) if (!choices) faults.push(`${name}: no choices for ${key}`);
      for (const field of flattenFields(fields)) {
        const { dependencies, isShown } = getVisibility(field);
        const [key] = dependencies;
        if (isShown || dependencies.length > 1 || !offered[key]) continue;
        const hide = field.expressions!['hide'] as (of: object) => boolean;
        const hides = (choice: unknown) => hide({ model: { [key]: choice }, options: { formState: { known: {} } } });
        if (offered[key].every(({ value }) => hides(value)))
          faults.push(`${name}: no choice of ${key} shows ${getDataFields([field])[0]?.key}`);
      }
    }
    expect(faults, 'Check backoffice/data/options.ts and the option codes in the form definition.').toEqual([]);
  });

  it('loads options for every select that depends on another field', () => {
    const empty: string[] = [];
    for (const [name, type] of requestPages) {
      const page = TestBed.runInInjectionContext(() => new type());
      const { new: first, stored = first } = page.config.definitions;
      for (const definition of [first, stored]) {
        page.fields.set(definition());
        TestBed.tick();
        for (const { key, type, props } of getDataFields(page.fields()))
          if (/^(dropdown|picker|radiobtn)$/.test(String(type)) && !props['from'] && !props.options)
            empty.push(`${name}: ${key}`);
      }
    }
    expect(
      empty,
      'Each select needs an option source, or filterMosquesByRegion or loadDependentOptions in the constructor of its page.',
    ).toEqual([]);
  });

  it('treats an option with the code 0 as selected, and an option without a value as not selected', () => {
    const others: string[] = [];
    for (const [name, type] of requestPages) {
      const fields = getFormFields(type);
      const choices = getDataFields(fields).filter(({ type }) => /^(dropdown|picker|radiobtn)$/.test(String(type)));
      const all = (held: unknown) =>
        Object.fromEntries(choices.map(({ key, props }) => [key, props['multiple'] ? [held] : held]));
      for (const { expressions, key } of flattenFields(fields))
        for (const [what, condition] of Object.entries(expressions ?? {})) {
          const ask = (held: unknown) =>
            (condition as (of: object) => unknown)({ model: all(held), options: { formState: { known: {} } } });
          const zeros = new Set([0, '0', { value: 0 }, { value: '0' }].map(ask));
          if (zeros.size > 1 || ask({ value: null }) !== ask(null)) others.push(`${name}: ${what} of ${key}`);
        }
    }
    expect(others).toEqual([]);
  });
});

const valid = { isApproved: true, canUpdate: true };
const expired = { isApproved: true, canUpdate: false, canRenew: true, isExpired: true };
/** Responses of the back office for a request or permit in each state. */
const requestStates = {
  valid,
  expired,
  /** The permit has expired, and the department has not accepted the reports that are due. */
  early: { ...expired, statusReason: { value: 266990003 } },
  undecided: { isApproved: false, canUpdate: false },
  cancelled: { ...valid, isCanceled: true },
  renewed: { ...valid, isRenewed: true },
  /** The department has not decided on the cancellation yet. */
  ending: { ...valid, isEnding: true },
  /** The account may not use the service, for example because it has no licence or the applicant is too young. */
  barred: { ...valid, isBarred: true },
};
type StateName = keyof typeof requestStates;
type Refusals = Partial<Record<RequestMode, Partial<Record<StateName, string>>>>;

const undecided = 'errorMessageNotApproved';
const cancelled = 'errorMessageWasCanceled';
const renewed = 'errorRenewdRequest';
const outdated = 'errorPermitExpired';
/**
 * The expected error messages by page, mode and state. In all other cases the page opens without an error, and so does
 * every preview.
 */
const refusals: Record<string, Refusals> = {
  CancelCharitableEventPageModule: {
    cancel: {
      expired: 'errorLicenseExpired',
      early: 'errorLicenseExpired',
      undecided: 'errorLicenseExpired',
      cancelled,
      ending: undecided,
    },
    correction: { cancelled },
  },
  CancelCooperationWithRegisteredExternalCharityPageModule: {
    cancel: { cancelled: 'errorMessageWasLicenseCanceled', ending: undecided },
    correction: { cancelled: 'errorMessageWasLicenseCanceled' },
  },
  CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: {
    cancel: { undecided, cancelled, renewed },
  },
  CancelLicenseRegistrationPageModule: { cancel: { cancelled, renewed } },
  CancelLicensingCharitiesPageModule: {
    cancel: {
      expired: 'canModifyExternalCharity',
      early: 'canModifyExternalCharity',
      cancelled,
      ending: undecided,
    },
  },
  CancelOfficialPartiesHoldingAnReligiousEventPageModule: { cancel: { cancelled, renewed } },
  CancelRecruitmentPageModule: { cancel: { undecided, cancelled, renewed } },
  CertificateToWhomItMayConcernRequestPageModule: {
    new: { barred: 'errorCertificationMessageDetails' },
    correction: { barred: 'errorCertificationMessageDetails' },
  },
  EmployeeRecruitmentCharitiesPageModule: {
    renew: { expired: outdated, early: outdated, undecided, ending: 'cantModifyPendingCancelRequest' },
    modify: { expired: outdated, early: outdated, undecided, cancelled, ending: 'cantModifyPendingCancelRequest' },
    correction: { ending: 'cantModifyPendingCancelRequest' },
  },
  ModifyRecruitmentDetailsPageModule: { modify: { undecided, cancelled } },
  NewCooperationWithRegisteredExternalCharityPageModule: {
    modify: {
      valid: 'cantRenewCharity',
      early: 'errorMessageFillReports',
      undecided: 'cantRenewCharity',
      cancelled,
      renewed: 'cantRenewCharity',
      ending: 'cantRenewCharity',
      barred: 'cantRenewCharity',
    },
    correction: { early: 'uploadReportsError' },
  },
  NewHoldingACharitableEventPageModule: {
    new: { barred: 'canCreateHoldingCharity' },
    modify: {
      expired: 'errorLicenseExpired',
      early: 'errorLicenseExpired',
      undecided: 'errorLicenseExpired',
      cancelled,
    },
  },
  NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: {
    renew: { undecided, cancelled, renewed },
    modify: { undecided, cancelled },
  },
  NewLicenseRegistrationPageModule: { renew: { cancelled, renewed }, modify: { cancelled, renewed } },
  NewLicensingCharitiesPageModule: {
    renew: {
      valid: 'cantRenew',
      undecided,
      cancelled: 'errorMessageWasCanceled',
      renewed,
      ending: 'cantRenew',
      barred: 'cantRenew',
    },
    modify: {
      expired: 'canModifyExternalCharity',
      early: 'canModifyExternalCharity',
      undecided,
      cancelled,
      renewed,
    },
  },
  NewOfficialPartiesHoldingAnReligiousEventPageModule: {
    renew: { cancelled, renewed },
    modify: { cancelled, renewed },
  },
  NewRecruitmentPageModule: { modify: { undecided }, correction: { undecided } },
  NewRegisterInQuaranMemorizationTolvaneCentersPageModule: {
    new: { barred: 'underAgeError' },
    correction: { barred: 'underAgeError' },
  },
  RegisterNewExternalCharityPageModule: {
    modify: { expired: 'canModifyExternalCharity', early: 'canModifyExternalCharity', undecided },
  },
  TerminateEmployeeServicesPageModule: {
    cancel: { expired: outdated, early: outdated, cancelled, ending: undecided },
    correction: { expired: outdated, early: outdated, cancelled },
  },
  ZakatAndCharityRequestsAndDisbursementsPageModule: { new: { barred: 'zakatAccessServiceError' } },
};

describe('RequestPage', () => {
  const dialogs = { showError: vi.fn(async (_reason?: string) => undefined) };
  const contacts = new BehaviorSubject(emptyAccount);
  const params: Record<string, string> = {};
  let responses: Record<string, unknown>;

  beforeEach(() => {
    const handle = ({ url }: HttpRequest<unknown>) => {
      const [, body] = Object.entries(responses).find(([name]) => url.toLowerCase().includes(name))!;
      return of(new HttpResponse({ status: 200, body }));
    };
    const auth = { contact: contacts, isAuth: new BehaviorSubject(true), waitForContact: async () => contacts.value };
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpBackend, useValue: { handle } },
        { provide: ActivatedRoute, useValue: { snapshot: { params, queryParams: {} } } },
        {
          provide: AuthService,
          useValue: { ...auth, setUserContact: () => undefined, reloadContact: auth.waitForContact },
        },
        { provide: DialogService, useValue: dialogs },
        { provide: HistoryService, useValue: { returnTo: async () => true } },
      ],
    });
  });

  const waitForTimers = () => new Promise((resolve) => setTimeout(resolve));

  /** Opens a request page in a mode, for a request or permit in the given state. */
  async function openPage(
    type: Type<RequestPage>,
    mode: RequestMode,
    state: StateName = 'valid',
    requestData: object = {},
    accountData = {},
  ) {
    const { isBarred, isEnding, ...flags }: Record<string, unknown> = requestStates[state];
    responses = {
      getiscancelapproved: { isFound: !!isEnding, isCancelApproved: false },
      getcertificate: { permitNumber: 'P-1', errorMessage: isBarred ? '0' : '1' },
      getifcancreateanewrequestorno: !isBarred,
      cancreateholdcharityevent: { canCreate: !isBarred },
      'dashboard/filter': { items: [{ requestNumber: 'V-1', ...requestData }] },
      '': { id: 'x', permitNumber: 'P-1', isFound: true, ...flags, ...requestData },
    };
    const dateOfBirth = new Date(isBarred ? Date.now() : 0);
    contacts.next(
      new AccountOrContactInfo({ ...emptyAccount, contact: { dateOfBirth }, role: { value: Charity }, ...accountData }),
    );
    dialogs.showError.mockClear();

    const page = TestBed.runInInjectionContext(() => new type());
    params['type'] =
      { preview: 'preview', correction: 'update' }[mode as string] ?? page.config.slugs?.[mode as 'renew'] ?? '';
    params['idRequestNumberForm'] = /preview|correction/.test(mode) ? 'V-1' : '';
    page.ionViewWillEnter();
    await waitForTimers();
    if (page.phase() === 'search' && !params['idRequestNumberForm']) {
      page.patchModel({ permitNumber: 'P-1' });
      page.submit();
      await waitForTimers();
    }
    page.ionViewWillLeave();
    return page;
  }

  it('shows a blocking error instead of a form that the account may not submit, and always shows the preview', async () => {
    const refused: Record<string, Refusals> = {};
    for (const [name, type] of requestPages)
      for (const mode of Object.keys(getConfig(type).titles) as RequestMode[])
        for (const state of Object.keys(requestStates) as StateName[]) {
          const page = await openPage(type, mode, state);
          const refusal = dialogs.showError.mock.lastCall?.[0]?.split('.').at(-1);
          if (!refusal) continue;
          ((refused[name] ??= {})[mode] ??= {})[state] = refusal;
          expect.soft(page.phase(), `${name} shows a form that cannot be submitted`).not.toBe('form');
        }
    expect(refused).toEqual(refusals);
  });

  it('shows the review comment of a returned request, even if the page does not support corrections', async () => {
    for (const [name, type] of requestPages) {
      if (!getConfig(type).titles.preview) continue;
      const page = await openPage(type, 'correction', 'valid', { reviewComment: 'Which lamp?' });
      expect
        .soft([page.mode(), page.getReviewComment()], name)
        .toEqual([expect.stringMatching(/preview|correction/), 'Which lamp?']);
    }
  });

  it('shows the number, the status and the original dates of a stored request', async () => {
    const day = '2020-05-04T08:00:00Z';
    const days = { createdOn: day, creationDate: day, submissionDate: day, date: day };
    const approved = 'تمت الموافقة';
    // Some records contain the status as an option, others as a code.
    const requestData = { ...days, statusCode: 2, status: { value: 2, label: approved } };
    const stateless: string[] = [];
    for (const [name, type] of requestPages) {
      if (!getConfig(type).titles.preview) continue;
      const page = await openPage(type, 'preview', 'valid', requestData);
      const [[, number], [, state], [, permit]] = page.facts(page.submittedRequest()!);
      expect.soft([number, permit ?? 'P-1'], name).toEqual(['V-1', 'P-1']);
      // A cancellation has no status, because its record describes the permit that it ends.
      if (page instanceof CancellationPage) expect.soft(state, name).toBeUndefined();
      else if (state !== approved) stateless.push(name);
      const today = getDataFields(page.fields()).filter(({ key }) => page.model()[key] === formatShortDate());
      expect.soft(today, name).toEqual([]);
      const dayless = getDataFields(page.fields()).filter(({ key, props, expressions }) => {
        const hide = expressions?.['hide'] as ((of: object) => boolean) | undefined;
        const isShown = !hide?.({ model: page.model(), options: { formState: page.state() } });
        return isShown && (key === 'date' || props['formatNow']) && !page.model()[key];
      });
      expect.soft(dayless, name).toEqual([]);
    }
    expect(stateless, 'The records of these pages have no status.').toEqual([
      'NewFamilyReligiousCounselingPageModule',
      'NewIssuanceOfACertificateDeclaringIslamPageModule',
      'NewIdentificationOfTheMuslimFaithPageModule',
      'NewCertificateForAnAuthorityPageModule',
      'NewRegisterInSeminarsOrvandelCenterPageModule',
      'NewRegisterInQuaranMemorizationTolvaneCentersPageModule',
      'NewLicenseRegistrationPageModule',
      'NewMuslimLecturerPreacherPageModule',
      'NewMuftiPageModule',
    ]);
  });

  it("does not replace the data of a colleague's request with that of the signed-in user", async () => {
    const { loggedInUser, organization, emailAddress } = createRecordOfPaths(
      AccountOrContactInfo,
    ) as AccountOrContactInfo;
    const accountData = {
      contact: undefined,
      loggedInUser: { ...loggedInUser, id: 'reader' },
      organization,
      emailAddress,
    };
    const namesReader = async (type: Type<RequestPage>, mode: RequestMode, sender: string) => {
      const requestData = { requesterId: sender, contactId: sender };
      const page = await openPage(type, mode, mode === 'renew' ? 'expired' : 'valid', requestData, accountData);
      return Object.values(page['createBody'](page.model())).some((value) =>
        /^(loggedInUser\.|emailAddress)/.test(String(value?.value ?? value)),
      );
    };
    const [own, ofColleagues]: Set<string>[] = [new Set(), new Set()];
    for (const [name, type] of requestPages)
      for (const mode of ['preview', 'correction', 'renew'] as const) {
        if (!getConfig(type).titles[mode]) continue;
        if (await namesReader(type, mode, 'reader')) own.add(name);
        if (await namesReader(type, mode, 'colleague')) ofColleagues.add(`${name} ${mode}`);
      }
    expect(own.size).toBeGreaterThan(20);
    expect([...ofColleagues]).toEqual(['NewLicenseRegistrationPageModule renew']);
  });

  it('lets a colleague correct the name of a convert in a request of the same institute', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewIssuanceOfACertificateDeclaringIslamPageModule')!;
    const accountData = { contact: undefined, loggedInUser: { id: 'reader' }, organization: { id: 'institute' } };
    const requestData = { customerId: 'institute', contactId: 'colleague', fullName: 'Sara' };
    const page = await openPage(type, 'correction', 'valid', requestData, accountData);
    const { expressions } = getDataFields(page.fields()).find(({ key }) => key === 'fullName')!;
    const isLocked = expressions!['props.disabled'] as (of: object) => boolean;
    expect(isLocked({ model: page.model(), options: { formState: page.state() } })).toBe(false);
  });

  it('clears past start and expiry dates when a permit is renewed, and keeps all other dates', async () => {
    const asked: Record<string, Record<string, RequestMode[]>> = {};
    for (const [name, type] of requestPages) {
      const { titles } = getConfig(type);
      const days = getDataFields(getFormFields(type)).filter(
        ({ type, props }) => type === 'calendar' && !props['timeOnly'],
      );
      const held = Object.fromEntries(days.map(({ key }) => [key, '2020-05-04T08:00:00Z']));
      const requestData = { ...held, typeOfVisa: { value: 266990001 } };
      const shown = titles.preview && (await openPage(type, 'preview', 'valid', requestData)).model();
      for (const mode of ['renew', 'modify', 'cancel', 'correction'] as const) {
        if (!shown || !titles[mode]) continue;
        const page = await openPage(type, mode, 'valid', requestData);
        const missing = Object.keys(held).filter((key) => page.phase() === 'form' && shown[key] && !page.model()[key]);
        if (missing.length) ((asked[name] ??= {})[missing.join(' ')] ??= []).push(mode);
      }
    }
    const event = { 'activityStartDate activityEndDate': ['renew'] };
    const expiry = 'expirationDateOfResidence identityExpirationDate passportExpirationDate';
    expect(asked, 'Only these dates are cleared.').toEqual({
      EmployeeRecruitmentCharitiesPageModule: { [expiry]: ['renew'] },
      NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: event,
      NewOfficialPartiesHoldingAnReligiousEventPageModule: event,
    });
  });

  it('submits IDs that are not part of the form without changing them', async () => {
    const changed: Record<string, string[]> = {};
    for (const [name, type] of requestPages) {
      const { client, titles } = getConfig(type);
      const { operations } = client.constructor as ClientClass;
      if (!operations?.['getRequest']) continue;
      const { properties } = operations['getRequest'].result.record as RecordClass;
      const shown = getDataFields(getFormFields(type)).map(({ key }) => key);
      const texts = Object.keys(properties).filter((key) => /id$/i.test(key) && !shown.includes(key));
      for (const mode of ['renew', 'modify', 'cancel', 'correction'] as const) {
        if (!titles[mode]) continue;
        const requestData = Object.fromEntries(texts.map((key) => [key, 7]));
        const page = await openPage(type, mode, mode === 'renew' ? 'expired' : 'valid', requestData);
        if (page.phase() !== 'form') continue;
        const operation = operations[mode === 'correction' ? 'reviewRequest' : 'createOrModifyOrRenewRequest'];
        const body = page['createBody'](page.model());
        const Body = operation?.body;
        const sent = JSON.parse(JSON.stringify(typeof Body === 'function' ? new Body(body) : body));
        const others = texts.filter((key) => key in sent && sent[key] !== 7);
        if (others.length) changed[`${name} ${mode}`] = others;
      }
    }
    expect(changed).toEqual({});
  });

  it('lets the applicant enter every required value that the account lacks, and submits it', async () => {
    const { contact, organization, emailAddress } = createRecordOfPaths(AccountOrContactInfo) as AccountOrContactInfo;
    const person = { ...contact, dateOfBirth: new Date(0) };
    const lackingEach = (record: object) => Object.keys(record).map((key) => ({ ...record, [key]: undefined }));
    const accounts = [
      {},
      { contact: person },
      ...lackingEach(person).flatMap((lacking) => [
        { contact: lacking, emailAddress },
        { loggedInUser: lacking, organization, emailAddress },
      ]),
      ...lackingEach(organization!).map((lacking) => ({ loggedInUser: person, organization: lacking })),
    ];
    const missingByPage: Record<string, string[]> = {};
    const unsentByPage: Record<string, string[]> = {};
    for (const [name, type] of requestPages)
      for (const mode of ['new', 'renew', 'modify', 'correction'] as const) {
        const { client, titles } = getConfig(type);
        if (!titles[mode]) continue;
        const { operations } = client.constructor as ClientClass;
        const body = operations?.[mode === 'correction' ? 'reviewRequest' : 'createOrModifyOrRenewRequest']?.body;
        const page = await openPage(type, mode, mode === 'renew' ? 'expired' : 'valid');
        if (page.phase() !== 'form') continue;
        // In a follow-up, the permit provides the values of all fields that the account does not prefill.
        const filled = mode === 'new' ? undefined : page['getAccountFields']();
        const missing = new Set<string>();
        const unsent = new Set<string>();
        for (const account of accounts) {
          contacts.next(new AccountOrContactInfo(account));
          page['prefillForm']();
          // The mosque field is disabled until the user has selected a region.
          const of = { model: { ...page.model(), region: 1 }, options: { formState: page.state() } };
          const is = ({ expressions = {}, props }: FormField, what: string) =>
            (expressions[what] as ((of: object) => unknown) | undefined)?.(of) ?? props?.[what.replace('props.', '')];
          for (const field of getDataFields(page.fields())) {
            const isLocked = is(field, 'props.disabled') || is(field, 'props.readonly');
            const isNeeded = is(field, 'props.required') && !is(field, 'hide') && !hasValue(page.model()[field.key]);
            if (isLocked && isNeeded && (!filled || filled.includes(field.key))) missing.add(field.key);
            const isSent = typeof body !== 'function' || field.key in (body as RecordClass).properties;
            const isAsked = mode === 'correction' ? !is(field, 'hide') : isNeeded;
            if (!isLocked && isAsked && !isSent && page['getAccountFields']().includes(field.key))
              unsent.add(field.key);
          }
        }
        if (unsent.size) unsentByPage[`${name} ${mode}`] = [...unsent];
        if (missing.size) missingByPage[`${name} ${mode}`] = [...missing];
      }
    expect.soft(unsentByPage, 'These values are missing in the request body, or have another name there.').toEqual({
      'NewRegisterInQuaranMemorizationTolvaneCentersPageModule correction': ['dateOfBirth'],
    });
    expect(missingByPage, 'Only these fields may be empty, because the selected external charity fills them.').toEqual({
      'NewCooperationWithRegisteredExternalCharityPageModule new': [
        'address',
        'accountNumber',
        'bankName',
        'managerName',
        'licenseIssueDate',
      ],
    });
  });

  it('keeps the dates of an event when the department returns the report about it', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewHoldingACharitableEventPageModule')!;
    const days = { eventStartDate: '2020-05-04T08:00:00.000Z', eventEndDate: '2020-05-05T08:00:00.000Z' };
    const page = await openPage(type, 'correction', 'valid', { ...days, revenues: '25000' });
    expect(page.model()).toMatchObject(days);
  });

  it('asks for the reports about an event until they are complete, and accepts a revenue of 0', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewHoldingACharitableEventPageModule')!;
    const requestData = { statusReason: { value: 266990005 }, documents: { financialreport: [{ id: '1' }] } };
    const page = await openPage(type, 'preview', 'valid', requestData);
    expect([page.mode(), page['getSubmitError']()], 'The report can be submitted without sponsors.').toEqual([
      'completion',
      undefined,
    ]);
    expect((await openPage(type, 'preview', 'valid', { ...requestData, revenues: 0 })).mode()).toBe('preview');
  });

  it('starts a renewal or modification without the reports and documents of the previous request', async () => {
    const documents = { financialreport: [{ id: '1' }], copyofthepreviouspermit: [{ id: '2' }] };
    const requestData = { revenues: '25000', modificationReason: 'A new name', documents };
    const kept = [];
    for (const [, type] of requestPages)
      for (const mode of ['renew', 'modify'] as const) {
        if (!getConfig(type).titles[mode]) continue;
        const model = (await openPage(type, mode, mode === 'renew' ? 'expired' : 'valid', requestData)).model();
        kept.push(...['revenues', 'modificationReason', ...Object.keys(documents)].filter((key) => model[key]?.length));
      }
    expect(kept).toEqual([]);
  });

  it('deletes the documents that the applicant has removed from a returned request', async () => {
    const remove = vi.spyOn(TestBed.inject(DocumentsClient), 'deleteAttachment');
    const staying: Record<string, string[]> = {};
    for (const [name, type] of requestPages) {
      if (!getConfig(type).titles.correction) continue;
      const kinds = getFileFields((await openPage(type, 'correction')).fields()).map(({ key }) => key);
      const documents = Object.fromEntries(kinds.map((kind) => [kind.toLowerCase(), [{ id: kind }]]));
      const page = await openPage(type, 'correction', 'valid', { documents });
      page.patchModel(Object.fromEntries(kinds.map((kind) => [kind, []])));
      remove.mockClear();
      await firstValueFrom(page['requestChanges'].deleteRemovedItems({ documents } as never));
      const deleted = remove.mock.calls.map(([id]) => id);
      const left = kinds.filter((kind) => !deleted.includes(kind));
      if (left.length) staying[name] = left;
    }
    expect(
      staying,
      'These documents stay, because they belong to the external charity or are not part of the form.',
    ).toEqual({
      NewCooperationWithRegisteredExternalCharityPageModule: expect.any(Array),
      NewOfficialPartiesHoldingAnReligiousEventPageModule: ['copyofthepreviouspermit'],
    });
  });
});
