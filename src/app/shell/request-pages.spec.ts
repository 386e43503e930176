import { HttpBackend, HttpRequest, HttpResponse, provideHttpClient } from '@angular/common/http';
import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { BehaviorSubject, of } from 'rxjs';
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
import { PageHistory } from '../common/navigation/page-history';
import { RETURNED_FOR_CORRECTION } from '../common/request-status';
import { charityDocumentTypes } from '../eservices/charities/external-charity/external-charity.definition';
import { OTHER_COUNTRY } from '../eservices/request-form/applicant';
import { getFileFields } from '../eservices/request-form/request-data';
import { RequestMode } from '../eservices/request-form/request-config';
import { RequestPage } from '../eservices/request-form/request-page';
import { getOptionValue, hasValue, nationalities, OptionListService } from '../forms/option-lists.service';
import { formatShortDate } from '../forms/dates';
import { DataField, FormDefinition, FormField, getDataFields, getOptionSources } from '../forms/form-definition';
import { loadRoutes, PageName, pages } from '../pages';
import { AppRoutingModule } from './routes';

const { Anonymous, Charity, Governmental_Entity, Individual, Individual_Donor } = UserRole;
const { Islamic_Institutes, Memorization_Center, Other, SpecialCategory } = UserRole;
const institutes = [Islamic_Institutes, Memorization_Center];
const anyRole = undefined;
const rolesAndVisitors = [Anonymous, Individual, Individual_Donor, Charity, Governmental_Entity, ...institutes, Other];

/** The roles that see the services of each target group (`audience`) in the catalogue. */
const rolesByAudience: Record<number, UserRole[]> = {
  1: [Individual],
  2: [Governmental_Entity],
  4: institutes,
  6: [Charity],
  7: [Individual_Donor],
};
/** Exceptions from the roles in the catalogue, by page name or by the URL of submitted requests. */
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
 * All service cards in the catalogue of the local back office. Individuals see only one of the cards for charitable
 * events: `fasting-breaking-tent`.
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

/** How long a busy machine takes to load the code of all pages, in milliseconds. */
const PAGES_TIMEOUT = 180_000;

beforeAll(async () => {
  for (const name of Object.keys(pages) as PageName[]) {
    const [{ component }] = await loadRoutes(name);
    pageNames.set(component, name);
    if (component?.prototype instanceof RequestPage) requestPages.push([name, component as Type<RequestPage>]);
  }
}, PAGES_TIMEOUT);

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

/** Opens a URL. Returns its page and the roles that may open it. An unknown URL opens the home page. */
async function openUrl(url: string) {
  const router = TestBed.inject(Router);
  await router.navigateByUrl(url);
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

/**
 * Returns the keys of the fields on which the visibility of a field depends, and whether the field is visible in an
 * empty form.
 */
function getVisibility({ expressions }: FormField) {
  const dependencies = new Set<string>();
  const model = new Proxy({}, { get: (_, key) => void dependencies.add(String(key)) });
  const hide = expressions?.['hide'] as ((of: object) => boolean) | undefined;
  const isShown = !hide?.({ model, options: { formState: { fieldsWithAccountValue: [] } } });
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

/** The keys of all form fields that the app prefills from the account, by the property that they are prefilled with. */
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

describe('Every request page', () => {
  it('opens from the catalogue and the dashboard, but only for the permitted roles', async () => {
    const rolesInCatalogue: Partial<Record<PageName, UserRole[]>> = {};
    const openedPages = [];
    for (const { audience, address } of serviceCards) {
      const { page, roles } = await openUrl(address);
      openedPages.push({ address, page, roles });
      rolesInCatalogue[page] = [...(rolesInCatalogue[page] ?? []), ...rolesByAudience[audience]];
    }
    for (const url of itemUrls)
      openedPages.push({ address: url, ...(await openUrl(`/services/dashboard/${url}/7/preview`)) });

    for (const { address, page, roles } of openedPages) {
      expect.soft(page, `${address} has no route in authanticated.routes.ts`).not.toBe('BannerPageModule');
      const exceptionKey = [address, page].find((name) => name in rolesByPage);
      expect.soft(roles, address).toEqual(new Set(exceptionKey ? rolesByPage[exceptionKey] : rolesInCatalogue[page]));
    }
    const pagesWithoutCard = requestPages.map(([name]) => name).filter((name) => !(name in rolesInCatalogue));
    expect(pagesWithoutCard, 'These pages have no card in backoffice/data/catalogue.ts.').toEqual([
      'CaseManagementFormPageModule',
      'GlobalCaseMangmentPageModule',
      'FastingBreakingTentPageModule',
      'MealsDistributionPageModule',
      'ModifyRecruitmentDetailsPageModule',
    ]);
  });

  it('uses an entity and document types that exist in the local back office', () => {
    const entityNames = [services.cases.entity, ...serviceControllers.map(({ entity }) => entity)];
    const pagesWithoutSurvey = requestPages.filter(([name, type]) => {
      const { entityName, service } = getConfig(type);
      const documentTypes = getFileFields(getFormFields(type)).map(({ key }) => key.toLowerCase());
      const unknownTypes = documentTypes.filter(
        (documentType) => ![...getDocumentTypes(entityName), permitDocumentType].includes(documentType),
      );
      expect.soft(entityNames, `${name} has no controller in backoffice/controllers/services.ts`).toContain(entityName);
      expect.soft(unknownTypes, `${name} lacks document types in backoffice/data/document-types.ts`).toEqual([]);
      return !service;
    });
    expect(
      pagesWithoutSurvey.map(([name]) => name),
      'These pages have no service in the survey.',
    ).toEqual(['CaseManagementFormPageModule', 'GlobalCaseMangmentPageModule', 'NewGeneralRequestPageModule']);
  });

  it('asks the user to rate the right service after a renewal or modification', () => {
    const otherServices: Record<string, string | undefined> = {};
    for (const [, type] of requestPages) {
      const page = TestBed.runInInjectionContext(() => new type());
      const { service = '', titles } = page.config;
      for (const mode of ['renew', 'modify'] as const) {
        if (!titles[mode]) continue;
        page.mode.set(mode);
        const ratedService = page['getSurveyedService']();
        if (ratedService?.toLowerCase() !== mode + service.replace(/^New/, '').toLowerCase())
          otherServices[`${mode} ${service}`] = ratedService;
      }
    }
    expect(otherServices, 'Only these requests are rated as another service.').toEqual({
      'modify ModifyRecruitment': 'ModifyRecruitment',
      'modify NewCooperationWithRegisteredExternalCharity': 'NewCooperationWithRegisteredExternalCharity',
      'modify NewRecruitment': 'NewRecruitment',
      'modify RegisterNewExternalCharity': 'RegisterNewExternalCharity',
      'renew EmployeeRecruitmentCharities': 'EmployeeRecruitmentCharities',
    });
  });

  it('has translations for all its labels and messages', () => {
    const pagesFile = readFileSync('src/app/pages.ts', 'utf8');
    const pageFiles = globSync('src/app/eservices/**/*.page.ts').map((path) => basename(path, '.ts'));
    const missing = pageFiles.filter((name) => !pagesFile.includes(`/${name}'`));
    expect.soft(missing, 'These pages are missing in src/app/pages.ts.').toEqual([]);

    const getText = (key: string) => key.split('.').reduce<unknown>((texts, part) => Object(texts)[part], en);
    for (const [name, type] of requestPages) {
      const { titles, blockingErrors = [] } = getConfig(type);
      const labels = flattenFields(getFormFields(type)).map(({ props }) => props?.label);
      const errorMessages = blockingErrors.map(({ message }) =>
        message.includes('.') ? message : `forms.notifications.submit.${message}`,
      );
      const missingKeys = [...Object.values(titles), ...labels, ...errorMessages].filter((key) => key && !getText(key));
      expect.soft(missingKeys, `${name} lacks translations in public/assets/i18n/`).toEqual([]);
    }
  });

  it('submits every field of its form, and restores it from the stored request', () => {
    const missingProperties: Record<string, string[]> = {};
    const pagesWithoutCorrection: string[] = [];
    for (const [name, type] of requestPages) {
      const page = TestBed.runInInjectionContext(() => new type());
      const { client, definitions, titles } = page.config;
      if (!titles.new) continue;
      if (!titles.preview || !titles.correction || !client.reviewRequest) pagesWithoutCorrection.push(name);
      const { operations } = client.constructor as ClientClass;
      // A few pages load the stored request with another API call.
      if (!operations?.['getRequest']) continue;

      const fields = (definitions.stored ?? definitions.new)();
      const rowColumns = page.rowLists.flatMap(({ config }) => Object.keys(config.columns));
      const prefilledKeys = [...rowColumns, ...Object.keys(page['getFormValuesFromAccount'](emptyAccount))];
      const enteredKeys = getDataFields(fields)
        .filter(({ type, props }) => !/file|checkbox|button/.test(String(type)) && !props['disabled'])
        .map(({ key }) => key)
        .filter((key) => !prefilledKeys.includes(key));
      if (getFileFields(fields).length) enteredKeys.push('documents');

      const getMissingKeys = ({ properties }: RecordClass, keys: string[]): string[] => [
        ...keys.filter((key) => !(key in properties)),
        ...page.rowLists.flatMap(({ config: { key, columns } }) => {
          const row = properties[key]?.record?.().properties;
          return row ? Object.keys(columns).filter((column) => !(column in row)) : [key];
        }),
      ];
      const bodies = [operations['createOrModifyOrRenewRequest'], operations['reviewRequest']]
        .map((operation) => operation?.body)
        .filter((body) => typeof body === 'function');
      const storedRecord = operations['getRequest'].result.record as RecordClass;
      const wrongDateTypes = getDataFields(fields)
        .filter(({ type, key }) => type === 'calendar' && (storedRecord.properties[key]?.kind ?? 'date') !== 'date')
        .map(({ key }) => `${key} as date() or time()`);
      const missing = [
        ...wrongDateTypes,
        ...getMissingKeys(storedRecord, ['isFound', 'reviewComment', ...enteredKeys]),
        ...bodies.flatMap((body) => getMissingKeys(body as RecordClass, enteredKeys)),
      ];
      if (missing.length) missingProperties[name] = [...new Set(missing)];
    }
    expect.soft(missingProperties, 'Only these properties may be missing in the records in src/app/api/.').toEqual({
      NewCertificateForAnAuthorityPageModule: ['maritalStatus'],
      NewCooperationWithRegisteredExternalCharityPageModule: ['managerName', 'boardOfDirectorsCooperating'],
      NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: ['totalActivityDays'],
      NewIssuanceOfACertificateDeclaringIslamPageModule: ['nameAfterIslam'],
      NewLocatingAPlotOfLandToBuildMasjidPageModule: ['mosqueConstruction', 'expectedCost', 'region'],
      NewOfficialPartiesHoldingAnReligiousEventPageModule: ['cancellationReason'],
      NewRecruitmentPageModule: ['cancellationReason'],
      NewRenewVisaResidenceMasjidWorkerPageModule: ['jobTitle'],
    });
    expect(
      pagesWithoutCorrection,
      'Only these pages may lack a title for corrections or an API call that submits them.',
    ).toEqual([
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

  it('prefills its fields with the matching properties of the account', () => {
    const { contact, loggedInUser, organization, ...account } = createRecordOfPaths(
      AccountOrContactInfo,
    ) as AccountOrContactInfo;
    const keysByProperty: Record<string, Set<string>> = {};
    for (const [, type] of requestPages) {
      const page = TestBed.runInInjectionContext(() => new type());
      for (const accountData of [{ contact }, { loggedInUser, organization }])
        for (const [key, value] of Object.entries(
          page['getFormValuesFromAccount'](new AccountOrContactInfo({ ...account, ...accountData })),
        )) {
          const property = String(value?.value ?? value ?? '')
            .replace(/\.value$/, '')
            .replace(/(contact|loggedInUser)(?=\.)/g, 'person');
          // The other values contain the current date.
          if (/^[a-z]/.test(property)) (keysByProperty[property] ??= new Set()).add(key);
        }
    }
    const keys = Object.entries(keysByProperty).map(([property, keys]) => [property, [...keys].sort().join(' ')]);
    expect(Object.fromEntries(keys)).toEqual(keysByAccountProperty);
  });

  it('hides a field that depends on another field until the user has filled in the other field', () => {
    const visibleInEmptyForm = new Set<unknown>();
    const unknownDependencies = new Set<string>();
    for (const [, type] of requestPages) {
      const fields = getFormFields(type);
      const keys = getDataFields(fields).map(({ key }) => key);
      for (const field of flattenFields(fields)) {
        const { dependencies, isShown } = getVisibility(field);
        if (dependencies.length && isShown) visibleInEmptyForm.add(getDataFields([field])[0]?.key);
        for (const key of dependencies) if (!keys.includes(key)) unknownDependencies.add(key);
      }
    }
    expect(
      [...visibleInEmptyForm],
      'Only these fields are visible in an empty form, because a certain answer hides them.',
    ).toEqual([
      'competitionSubCategories',
      'statuteoftheassociation',
      'workingStartTimeMorning',
      'workingEndTimeMorning',
      'workingStartTimeEvening',
      'workingEndTimeEvening',
      'copyofthequranorthescientificmaterial',
    ]);
    expect(
      [...unknownDependencies],
      'Only these values are no form fields, but properties of the stored request.',
    ).toEqual(['documents', 'status']);
  });

  it('finds the options of its selects', () => {
    const errors: string[] = [];
    for (const [name, type] of requestPages) {
      const fields = getFormFields(type);
      const optionsByKey = Object.fromEntries(
        Object.entries(getOptionSources(fields)).flatMap(([key, source]) => {
          if (!('optionSet' in source)) return [];
          const entityOptionSets = optionSets[source.entity ?? getConfig(type).entityName] ?? {};
          return [[key, source.optionSet ? entityOptionSets[source.optionSet] : Object.values(entityOptionSets)[0]]];
        }),
      );
      for (const [key, options] of Object.entries(optionsByKey))
        if (!options) errors.push(`${name}: no options for ${key}`);
      for (const field of flattenFields(fields)) {
        const { dependencies, isShown } = getVisibility(field);
        const [key] = dependencies;
        if (isShown || dependencies.length > 1 || !optionsByKey[key]) continue;
        const hide = field.expressions!['hide'] as (of: object) => boolean;
        const isHiddenFor = (option: unknown) =>
          hide({ model: { [key]: option }, options: { formState: { fieldsWithAccountValue: [] } } });
        if (optionsByKey[key].every(({ value }) => isHiddenFor(value)))
          errors.push(`${name}: no option of ${key} shows ${getDataFields([field])[0]?.key}`);
      }
    }
    expect(errors, 'Check backoffice/data/options.ts and the option codes in the form definition.').toEqual([]);
  });

  it('loads the options of selects that depend on another field', () => {
    const fieldsWithoutOptions: string[] = [];
    for (const [name, type] of requestPages) {
      const page = TestBed.runInInjectionContext(() => new type());
      const { new: newDefinition, stored = newDefinition } = page.config.definitions;
      for (const definition of [newDefinition, stored]) {
        page.fields.set(definition());
        page.phase.set('form');
        TestBed.tick();
        for (const { key, type, props } of getDataFields(page.fields()))
          if (/^(dropdown|picker|radiobtn)$/.test(String(type)) && !props['from'] && !props.options)
            fieldsWithoutOptions.push(`${name}: ${key}`);
      }
    }
    expect(
      fieldsWithoutOptions,
      'Each select needs an option source, or filterMosquesByRegion or loadDependentOptions in the constructor of its page.',
    ).toEqual([]);
  });

  it('treats an option with the code 0 as selected', () => {
    const wrongExpressions: string[] = [];
    for (const [name, type] of requestPages) {
      const fields = getFormFields(type);
      const selectFields = getDataFields(fields).filter(({ type }) =>
        /^(dropdown|picker|radiobtn)$/.test(String(type)),
      );
      const createModel = (selectedValue: unknown) =>
        Object.fromEntries(
          selectFields.map(({ key, props }) => [key, props['multiple'] ? [selectedValue] : selectedValue]),
        );
      for (const { expressions, key } of flattenFields(fields))
        for (const [expressionName, condition] of Object.entries(expressions ?? {})) {
          const evaluate = (selectedValue: unknown) =>
            (condition as (of: object) => unknown)({
              model: createModel(selectedValue),
              options: { formState: { fieldsWithAccountValue: [] } },
            });
          const resultsForZero = new Set([0, '0', { value: 0 }, { value: '0' }].map(evaluate));
          if (resultsForZero.size > 1 || evaluate({ value: null }) !== evaluate(null))
            wrongExpressions.push(`${name}: ${expressionName} of ${key}`);
        }
    }
    expect(wrongExpressions).toEqual([]);
  });
});

const valid = { isApproved: true, canUpdate: true };
const expired = { isApproved: true, canUpdate: false, canRenew: true, isExpired: true };
/** Responses of the back office for a request or permit in each state. */
const requestStates = {
  valid,
  expired,
  /** The permit has expired, and the department has not accepted the reports that are due. */
  reportsDue: { ...expired, statusReason: { value: 266990003 } },
  undecided: { isApproved: false, canUpdate: false },
  cancelled: { ...valid, isCanceled: true },
  renewed: { ...valid, isRenewed: true },
  /** The department has not decided on the cancellation yet. */
  cancellationPending: { ...valid, hasPendingCancellation: true },
  /**
   * The account may not use the service, for example because an institute has no licence or the applicant is too young.
   */
  notEligible: { ...valid, isNotEligible: true },
};
type StateName = keyof typeof requestStates;
type ErrorsByMode = Partial<Record<RequestMode, Partial<Record<StateName, string>>>>;

const undecided = 'errorMessageNotApproved';
const cancelled = 'errorMessageWasCanceled';
const renewed = 'errorRenewdRequest';
const permitExpired = 'errorPermitExpired';
/**
 * The expected error messages by page, mode and state. Without an entry here, the page opens without an error. Previews
 * never show an error.
 */
const expectedErrors: Record<string, ErrorsByMode> = {
  CancelCharitableEventPageModule: {
    cancel: {
      expired: 'errorLicenseExpired',
      reportsDue: 'errorLicenseExpired',
      undecided: 'errorLicenseExpired',
      cancelled,
      cancellationPending: undecided,
    },
    correction: { cancelled },
  },
  CancelCooperationWithRegisteredExternalCharityPageModule: {
    cancel: { cancelled: 'errorMessageWasLicenseCanceled', cancellationPending: undecided },
    correction: { cancelled: 'errorMessageWasLicenseCanceled' },
  },
  CancelIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: {
    cancel: { undecided, cancelled, renewed },
  },
  CancelLicenseRegistrationPageModule: { cancel: { cancelled, renewed } },
  CancelLicensingCharitiesPageModule: {
    cancel: {
      expired: 'canModifyExternalCharity',
      reportsDue: 'canModifyExternalCharity',
      cancelled,
      cancellationPending: undecided,
    },
  },
  CancelOfficialPartiesHoldingAnReligiousEventPageModule: { cancel: { cancelled, renewed } },
  CancelRecruitmentPageModule: { cancel: { undecided, cancelled, renewed } },
  CertificateToWhomItMayConcernRequestPageModule: {
    new: { notEligible: 'errorCertificationMessageDetails' },
    correction: { notEligible: 'errorCertificationMessageDetails' },
  },
  EmployeeRecruitmentCharitiesPageModule: {
    renew: {
      expired: permitExpired,
      reportsDue: permitExpired,
      undecided,
      cancellationPending: 'cantModifyPendingCancelRequest',
    },
    modify: {
      expired: permitExpired,
      reportsDue: permitExpired,
      undecided,
      cancelled,
      cancellationPending: 'cantModifyPendingCancelRequest',
    },
    correction: { cancellationPending: 'cantModifyPendingCancelRequest' },
  },
  ModifyRecruitmentDetailsPageModule: { modify: { undecided, cancelled } },
  NewCooperationWithRegisteredExternalCharityPageModule: {
    modify: {
      valid: 'cantRenewCharity',
      reportsDue: 'errorMessageFillReports',
      undecided: 'cantRenewCharity',
      cancelled,
      renewed: 'cantRenewCharity',
      cancellationPending: 'cantRenewCharity',
      notEligible: 'cantRenewCharity',
    },
    correction: { reportsDue: 'uploadReportsError' },
  },
  NewHoldingACharitableEventPageModule: {
    new: { notEligible: 'canCreateHoldingCharity' },
    modify: {
      expired: 'errorLicenseExpired',
      reportsDue: 'errorLicenseExpired',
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
      cancellationPending: 'cantRenew',
      notEligible: 'cantRenew',
    },
    modify: {
      expired: 'canModifyExternalCharity',
      reportsDue: 'canModifyExternalCharity',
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
    new: { notEligible: 'underAgeError' },
    correction: { notEligible: 'underAgeError' },
  },
  RegisterNewExternalCharityPageModule: {
    modify: { expired: 'canModifyExternalCharity', reportsDue: 'canModifyExternalCharity', undecided },
  },
  TerminateEmployeeServicesPageModule: {
    cancel: { expired: permitExpired, reportsDue: permitExpired, cancelled, cancellationPending: undecided },
    correction: { expired: permitExpired, reportsDue: permitExpired, cancelled },
  },
  ZakatAndCharityRequestsAndDisbursementsPageModule: { new: { notEligible: 'zakatAccessServiceError' } },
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
    const auth = { contact: contacts, isAuth: new BehaviorSubject(true), waitForAccount: async () => contacts.value };
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpBackend, useValue: { handle } },
        { provide: ActivatedRoute, useValue: { snapshot: { params, queryParams: {} } } },
        {
          provide: AuthService,
          useValue: { ...auth, setUserContact: () => undefined, reloadAccount: auth.waitForAccount },
        },
        { provide: DialogService, useValue: dialogs },
        { provide: PageHistory, useValue: { replaceVisiblePage: async () => true } },
      ],
    });
  });

  // The responses of this test contain no options.
  beforeEach(() => {
    vi.spyOn(OptionListService.prototype, 'loadOptions').mockImplementation((sources) =>
      of(Object.fromEntries(Object.keys(sources).map((key) => [key, []]))),
    );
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
    const { isNotEligible, hasPendingCancellation, ...flags }: Record<string, unknown> = requestStates[state];
    const statusInList = mode === 'correction' ? { value: RETURNED_FOR_CORRECTION } : { value: 2, label: 'Approved' };
    responses = {
      getiscancelapproved: { isFound: !!hasPendingCancellation, isCancelApproved: false },
      getcertificate: { permitNumber: 'P-1', errorMessage: isNotEligible ? '0' : '1' },
      getifcancreateanewrequestorno: !isNotEligible,
      cancreateholdcharityevent: { canCreate: !isNotEligible },
      'dashboard/filter': { items: [{ requestNumber: 'V-1', statusReason: statusInList }] },
      '': { id: 'x', permitNumber: 'P-1', isFound: true, ...flags, ...requestData },
    };
    const dateOfBirth = new Date(isNotEligible ? Date.now() : 0);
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

  it('shows an error instead of the form if the account may not submit the request', async () => {
    const errors: Record<string, ErrorsByMode> = {};
    for (const [name, type] of requestPages)
      for (const mode of Object.keys(getConfig(type).titles) as RequestMode[])
        for (const state of Object.keys(requestStates) as StateName[]) {
          const page = await openPage(type, mode, state);
          const error = dialogs.showError.mock.lastCall?.[0]?.split('.').at(-1);
          if (!error) continue;
          ((errors[name] ??= {})[mode] ??= {})[state] = error;
          // A request that the user may not correct stays readable.
          const canSubmit = page.phase() === 'form' && page.canSubmitForm();
          expect.soft(canSubmit, `${name} shows a form that the account may not submit`).toBe(false);
        }
    expect(errors).toEqual(expectedErrors);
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
    const date = '2020-05-04T08:00:00Z';
    const dates = { createdOn: date, creationDate: date, submissionDate: date, date };
    // Each service has its own status codes. In the list of requests, this one means "Rejected".
    const requestData = { ...dates, statusCode: 266990003 };
    for (const [name, type] of requestPages) {
      if (!getConfig(type).titles.preview) continue;
      const page = await openPage(type, 'preview', 'valid', requestData);
      const [[, number], [, status], [, permit]] = page.facts(page.submittedRequest()!);
      expect.soft([number, status, permit ?? 'P-1'], name).toEqual(['V-1', 'Approved', 'P-1']);
      const fieldsWithToday = getDataFields(page.fields()).filter(({ key }) => page.model()[key] === formatShortDate());
      expect.soft(fieldsWithToday, name).toEqual([]);
      const fieldsWithoutDate = getDataFields(page.fields()).filter(({ key, props, expressions }) => {
        const hide = expressions?.['hide'] as ((of: object) => boolean) | undefined;
        const isShown = !hide?.({ model: page.model(), options: { formState: page.state() } });
        return isShown && (key === 'date' || props['formatSubmissionTime']) && !page.model()[key];
      });
      expect.soft(fieldsWithoutDate, name).toEqual([]);
    }
  });

  it('does not show the data of the reader in the request of a colleague', async () => {
    const { loggedInUser, organization, emailAddress } = createRecordOfPaths(
      AccountOrContactInfo,
    ) as AccountOrContactInfo;
    const accountData = { contact: undefined, loggedInUser, organization, emailAddress };
    const pagesWithReader: string[] = [];
    for (const [name, type] of requestPages) {
      if (!getConfig(type).titles.preview) continue;
      const values = Object.values((await openPage(type, 'preview', 'valid', {}, accountData)).model());
      const isFromReader = (value: unknown) =>
        /^(loggedInUser\.|emailAddress)/.test(String(Object(value).value ?? value));
      if (values.some(isFromReader)) pagesWithReader.push(name);
    }
    expect(pagesWithReader).toEqual([]);
  });

  it('shows the current data of an individual only in corrections that they can make in their profile', async () => {
    const pagesWithCurrentData: string[] = [];
    const gender = { value: 'current' };
    for (const [name, type] of requestPages) {
      if (!getConfig(type).titles.correction) continue;
      const requestData = { gender: { value: 'old' } };
      for (const [account, accountData] of Object.entries({
        individual: { contact: { gender } },
        organisation: { contact: undefined, loggedInUser: { gender } },
      })) {
        const page = await openPage(type, 'correction', 'valid', requestData, accountData);
        if (page.model()['gender'] === 'current') pagesWithCurrentData.push(`${name}: ${account}`);
      }
    }
    expect(pagesWithCurrentData).toEqual([
      'NewRequestPersonalFatwaPageModule: individual',
      'NewIssuanceOfACertificateDeclaringIslamPageModule: individual',
      'NewCertificateToWhomItMayConcernPageModule: individual',
    ]);
  });

  /** Returns the keys of the form fields that the user can edit. */
  function getEditableKeys(page: RequestPage): string[] {
    const context = { model: page.model(), options: { formState: page.state() } };
    const isTrue = ({ expressions, props }: DataField, name: 'disabled' | 'readonly') => {
      const condition = expressions?.[`props.${name}`] as ((of: object) => boolean) | undefined;
      return condition ? condition(context) : props[name];
    };
    const fields = getDataFields(page.fields());
    return fields.filter((field) => !isTrue(field, 'disabled') && !isTrue(field, 'readonly')).map(({ key }) => key);
  }

  it('lets the applicant correct all submitted personal data that differs from their account', async () => {
    const lockedByPage: Record<string, string[]> = {};
    const dateOfBirth = '2001-02-03T08:00:00.000Z';
    for (const [name, type] of requestPages) {
      const { client, titles } = getConfig(type);
      if (!titles.correction) continue;
      const { operations } = client.constructor as ClientClass;
      const body = (operations?.['reviewRequest'] ?? operations?.['createOrModifyOrRenewRequest'])?.body;
      const isSent = (key: string) => typeof body !== 'function' || key in (body as RecordClass).properties;
      for (const accountData of [{}, { contact: undefined, loggedInUser: {}, organization: {} }]) {
        const keys = (await openPage(type, 'new', 'valid', {}, accountData))['getAccountFieldKeys']();
        const isOption = (key: string) => /nationality|gender|maritalStatus/i.test(key);
        const submittedData = Object.fromEntries(keys.map((key) => [key, isOption(key) ? { value: 'old' } : 'old']));
        const requestData = { ...submittedData, dateOfBirth, dateofBirth: dateOfBirth };
        const page = await openPage(type, 'correction', 'valid', requestData, accountData);
        const editableKeys = getEditableKeys(page);
        const lockedKeys = getDataFields(page.fields())
          .map(({ key }) => key)
          .filter((key) => keys.includes(key) && isSent(key) && !editableKeys.includes(key))
          .filter((key) => ['old', dateOfBirth].includes(String(getOptionValue(page.model()[key]))));
        if (lockedKeys.length) lockedByPage[name] = lockedKeys;
      }
    }
    expect(lockedByPage, 'These fields are optional.').toEqual({
      NewRequestPersonalFatwaPageModule: ['questionerName', 'age', 'email'],
    });
  });

  it('locks no field that the user has filled in when they complete their profile meanwhile', async () => {
    const [, newType] = requestPages.find(([name]) => name === 'NewLocatingAPlotOfLandToBuildMasjidPageModule')!;
    const newPage = await openPage(newType, 'new');
    newPage.storeInput('contactNumber', '05');
    contacts.next(new AccountOrContactInfo({ contact: { mobileNumber: '0501234567', fax: '042223333' } }));
    await newPage['reloadAccountValues']();
    expect(newPage.model()).toMatchObject({ contactNumber: '05', fax: '042223333' });
    expect(getEditableKeys(newPage)).toContain('contactNumber');
    expect(getEditableKeys(newPage)).not.toContain('fax');

    const [, type] = requestPages.find(([name]) => name === 'NewIssuanceOfACertificateDeclaringIslamPageModule')!;
    const page = await openPage(type, 'correction', 'valid', { maritalStatus: { value: 1 } });
    contacts.next(new AccountOrContactInfo({ contact: { maritalStatus: { value: 2 } } }));
    await page['reloadAccountValues']();
    expect(page.model()['maritalStatus'], 'The user has corrected it in the profile.').toBe(2);
  });

  it('submits the date of birth of the account in a correction for a Quran memorization circle', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewRegisterInQuaranMemorizationTolvaneCentersPageModule')!;
    const page = await openPage(type, 'correction');
    expect(page['createRequestBodyForSubmit']()).toMatchObject({ dateofBirth: new Date(0).toISOString() });
  });

  it('lets an institute correct the name of a convert, even if a colleague has submitted the request', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewIssuanceOfACertificateDeclaringIslamPageModule')!;
    const accountData = { contact: undefined, loggedInUser: { id: 'reader' }, organization: { id: 'institute' } };
    const requestData = { customerId: 'institute', contactId: 'colleague', fullName: 'Sara' };
    const page = await openPage(type, 'correction', 'valid', requestData, accountData);
    expect(getEditableKeys(page)).toContain('fullName');
  });

  it.each([
    [
      'the changed data of an external charity',
      'RegisterNewExternalCharityPageModule',
      '4',
      ['nameOfAssociationCenterOrFoundation', 'address', 'bankName', 'accountNumber', 'managerName'],
    ],
    [
      'the issue date of the licence of a new external charity',
      'RegisterNewExternalCharityPageModule',
      '1',
      ['licenseIssueDate'],
    ],
    [
      'a new licence that it has corrected before',
      'NewLicensingCharitiesPageModule',
      '2',
      ['charityType', 'charityName', 'activityType', 'landLine', 'address', 'email', 'bankName'],
    ],
  ])('lets a charity correct %s', async (_, pageName, actionCode, keys) => {
    const [, type] = requestPages.find(([name]) => name === pageName)!;
    const page = await openPage(type, 'correction', 'valid', { actionNeeded: { value: actionCode } });
    expect(getEditableKeys(page)).toEqual(expect.arrayContaining(keys));
  });

  it.each([
    [
      'contact data that the account lacks',
      'NewLocatingAPlotOfLandToBuildMasjidPageModule',
      {},
      ['fullName', 'nationality', 'contactNumber', 'email'],
    ],
    [
      'the name of their nationality if the account contains only the option "Other"',
      'NewRequestPersonalFatwaPageModule',
      { nationality: { value: OTHER_COUNTRY } },
      ['otherNationality'],
    ],
  ])('lets the applicant enter %s', async (_, pageName, contact, keys) => {
    const [, type] = requestPages.find(([name]) => name === pageName)!;
    const page = await openPage(type, 'new', 'valid', {}, { contact });
    expect(getEditableKeys(page)).toEqual(expect.arrayContaining(keys));
  });

  it('offers a search in the list of nationalities if the account has none', async () => {
    const listsWithoutSearch: string[] = [];
    for (const [name, type] of requestPages)
      for (const mode of ['new', 'correction'] as const) {
        if (!getConfig(type).titles[mode]) continue;
        const page = await openPage(type, mode);
        const editableKeys = getEditableKeys(page);
        for (const { key, props } of getDataFields(page.fields()))
          if (props['from'] === nationalities && !props['search'] && editableKeys.includes(key))
            listsWithoutSearch.push(`${name} ${mode}: ${key}`);
      }
    expect(listsWithoutSearch).toEqual([]);
  });

  it('clears past start and expiry dates when a permit is renewed', async () => {
    const clearedDates: Record<string, Record<string, RequestMode[]>> = {};
    for (const [name, type] of requestPages) {
      const { titles } = getConfig(type);
      const dateFields = getDataFields(getFormFields(type)).filter(
        ({ type, props }) => type === 'calendar' && !props['timeOnly'],
      );
      const storedDates = Object.fromEntries(dateFields.map(({ key }) => [key, '2020-05-04T08:00:00Z']));
      const requestData = { ...storedDates, typeOfVisa: { value: 266990001 } };
      const previewModel = titles.preview && (await openPage(type, 'preview', 'valid', requestData)).model();
      for (const mode of ['renew', 'modify', 'cancel', 'correction'] as const) {
        if (!previewModel || !titles[mode]) continue;
        const page = await openPage(type, mode, 'valid', requestData);
        const clearedKeys = Object.keys(storedDates).filter(
          (key) => page.phase() === 'form' && previewModel[key] && !page.model()[key],
        );
        if (clearedKeys.length) ((clearedDates[name] ??= {})[clearedKeys.join(' ')] ??= []).push(mode);
      }
    }
    const event = { 'activityStartDate activityEndDate': ['renew'] };
    const expiry = 'expirationDateOfResidence identityExpirationDate passportExpirationDate';
    expect(clearedDates, 'Only these dates are cleared.').toEqual({
      EmployeeRecruitmentCharitiesPageModule: { [expiry]: ['renew'] },
      NewIslamicFoundationHoldingAnReligiousEventMemorizationCenterPageModule: event,
      NewOfficialPartiesHoldingAnReligiousEventPageModule: event,
    });
  });

  it('clears the expired residence of an employee if the user renews the permit with another type of visa', async () => {
    const [, type] = requestPages.find(([name]) => name === 'EmployeeRecruitmentCharitiesPageModule')!;
    const employee = { typeOfVisa: { value: 266990001 }, expirationDateOfResidence: '2020-05-04T08:00:00Z' };
    const page = await openPage(type, 'renew', 'valid', employee);
    expect(page.model()['expirationDateOfResidence']).toBeUndefined();
    page.getField('expirationDateOfResidence')!.hide = true;
    expect(page['createRequestBodyForSubmit']()).toMatchObject({ expirationDateOfResidence: null });
  });

  it('submits the stored IDs of a request unchanged, although they are not part of the form', async () => {
    const changedKeysByPage: Record<string, string[]> = {};
    for (const [name, type] of requestPages) {
      const { client, titles } = getConfig(type);
      const { operations } = client.constructor as ClientClass;
      if (!operations?.['getRequest']) continue;
      const { properties } = operations['getRequest'].result.record as RecordClass;
      const formKeys = getDataFields(getFormFields(type)).map(({ key }) => key);
      const idKeys = Object.keys(properties).filter((key) => /id$/i.test(key) && !formKeys.includes(key));
      for (const mode of ['renew', 'modify', 'cancel', 'correction'] as const) {
        if (!titles[mode]) continue;
        const requestData = Object.fromEntries(idKeys.map((key) => [key, 7]));
        const page = await openPage(type, mode, mode === 'renew' ? 'expired' : 'valid', requestData);
        if (page.phase() !== 'form') continue;
        const operation = operations[mode === 'correction' ? 'reviewRequest' : 'createOrModifyOrRenewRequest'];
        const body = page['createRequestBody'](page.model());
        const Body = operation?.body;
        const submittedBody = JSON.parse(JSON.stringify(typeof Body === 'function' ? new Body(body) : body));
        const changedKeys = idKeys.filter((key) => key in submittedBody && submittedBody[key] !== 7);
        if (changedKeys.length) changedKeysByPage[`${name} ${mode}`] = changedKeys;
      }
    }
    expect(changedKeysByPage).toEqual({});
  });

  it('lets the applicant enter every required value that is missing in their account', async () => {
    const { contact, organization, emailAddress } = createRecordOfPaths(AccountOrContactInfo) as AccountOrContactInfo;
    const person = { ...contact, dateOfBirth: new Date(0) };
    const withoutEachProperty = (record: object) => Object.keys(record).map((key) => ({ ...record, [key]: undefined }));
    const accounts = [
      {},
      { contact: person },
      ...withoutEachProperty(person).flatMap((incompletePerson) => [
        { contact: incompletePerson, emailAddress },
        { loggedInUser: incompletePerson, organization, emailAddress },
      ]),
      ...withoutEachProperty(organization!).map((incompletePerson) => ({
        loggedInUser: person,
        organization: incompletePerson,
      })),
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
        const prefilledKeys = mode === 'new' ? undefined : page['getAccountFieldKeys']();
        const missing = new Set<string>();
        const unsent = new Set<string>();
        for (const account of accounts) {
          contacts.next(new AccountOrContactInfo(account));
          page['createForm']();
          // The mosque field is disabled until the user has selected a region.
          const context = { model: { ...page.model(), region: 1 }, options: { formState: page.state() } };
          const evaluate = ({ expressions = {}, props }: FormField, property: string) =>
            (expressions[property] as ((context: object) => unknown) | undefined)?.(context) ??
            props?.[property.replace('props.', '')];
          for (const field of getDataFields(page.fields())) {
            const isLocked = evaluate(field, 'props.disabled') || evaluate(field, 'props.readonly');
            const isNeeded =
              evaluate(field, 'props.required') && !evaluate(field, 'hide') && !hasValue(page.model()[field.key]);
            if (isLocked && isNeeded && (!prefilledKeys || prefilledKeys.includes(field.key))) missing.add(field.key);
            const isSent = typeof body !== 'function' || field.key in (body as RecordClass).properties;
            const isAsked = mode === 'correction' ? !evaluate(field, 'hide') : isNeeded;
            if (!isLocked && isAsked && !isSent && page['getAccountFieldKeys']().includes(field.key))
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

  it('keeps the dates of an event when the department returns the report about the event', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewHoldingACharitableEventPageModule')!;
    const dates = { eventStartDate: '2020-05-04T08:00:00.000Z', eventEndDate: '2020-05-05T08:00:00.000Z' };
    const page = await openPage(type, 'correction', 'valid', { ...dates, revenues: '25000' });
    expect(page.model()).toMatchObject(dates);
  });

  it('asks for the reports about an event until they are complete', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewHoldingACharitableEventPageModule')!;
    const requestData = { statusReason: { value: 266990005 }, documents: { financialreport: [{ id: '1' }] } };
    const page = await openPage(type, 'preview', 'valid', requestData);
    expect([page.mode(), page['findSubmitError']()], 'The user can submit the report without sponsors.').toEqual([
      'completion',
      undefined,
    ]);
    expect((await openPage(type, 'preview', 'valid', { ...requestData, revenues: 0 })).mode()).toBe('preview');
  });

  it('does not let a charity correct its reports about a cooperation before the permit has ended', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewCooperationWithRegisteredExternalCharityPageModule')!;
    const requestData = { statusReason: { value: RETURNED_FOR_CORRECTION }, documents: { report: [{ id: '1' }] } };
    const page = await openPage(type, 'correction', 'valid', requestData);
    expect(dialogs.showError).toHaveBeenCalledExactlyOnceWith('forms.notifications.submit.uploadReportsError');
    expect(page.mode()).toBe('preview');
  });

  it('submits all documents of an external charity if a charity replaces one of them in a correction', async () => {
    const [, type] = requestPages.find(([name]) => name === 'NewCooperationWithRegisteredExternalCharityPageModule')!;
    const documents = Object.fromEntries(charityDocumentTypes.map((documentType) => [documentType, [{ id: '1' }]]));
    const requestData = { nameOfAssociationCenterOrFoundation: { value: 'x' }, documents };
    const page = await openPage(type, 'correction', 'valid', requestData);
    const getSubmittedDocuments = () => page['createRequestBody'](page.model())['externalCharities'].documents;
    expect(getSubmittedDocuments()).toBeUndefined();
    page.patchModel({ employeeslist: [{ guid: '2' }] });
    expect(getSubmittedDocuments()).toEqual(['1', '2', '1', '1', '1', '1']);
  });

  it('does not copy the reports and documents of the previous request into a renewal or modification', async () => {
    const documents = { financialreport: [{ id: '1' }], copyofthepreviouspermit: [{ id: '2' }] };
    const requestData = { revenues: '25000', modificationReason: 'A new name', documents };
    const keptKeys = [];
    for (const [, type] of requestPages)
      for (const mode of ['renew', 'modify'] as const) {
        if (!getConfig(type).titles[mode]) continue;
        const model = (await openPage(type, mode, mode === 'renew' ? 'expired' : 'valid', requestData)).model();
        keptKeys.push(
          ...['revenues', 'modificationReason', ...Object.keys(documents)].filter((key) => model[key]?.length),
        );
      }
    expect(keptKeys).toEqual([]);
  });

  /** Removes all documents from a returned request. Returns their types, and the types of the deleted documents. */
  async function removeDocuments(type: Type<RequestPage>, requestData: object = {}) {
    const documentTypes = getFileFields((await openPage(type, 'correction')).fields()).map(({ key }) => key);
    const documents = Object.fromEntries(
      documentTypes.map((documentType) => [documentType.toLowerCase(), [{ id: documentType }]]),
    );
    const page = await openPage(type, 'correction', 'valid', { ...requestData, documents });
    page.patchModel(Object.fromEntries(documentTypes.map((documentType) => [documentType, []])));
    const deleteAttachment = vi.spyOn(TestBed.inject(DocumentsClient), 'deleteAttachment').mockClear();
    page['createDeletions']({ documents } as never);
    return { documentTypes, deletedTypes: deleteAttachment.mock.calls.map(([id]) => id) };
  }

  it('deletes the documents that the applicant has removed from a returned request', async () => {
    const remainingDocuments: Record<string, string[]> = {};
    for (const [name, type] of requestPages) {
      if (!getConfig(type).titles.correction) continue;
      const { documentTypes, deletedTypes } = await removeDocuments(type);
      const remainingTypes = documentTypes.filter((documentType) => !deletedTypes.includes(documentType));
      if (remainingTypes.length) remainingDocuments[name] = remainingTypes;
    }
    expect(remainingDocuments, 'These documents stay, because they belong to the external charity.').toEqual({
      NewCooperationWithRegisteredExternalCharityPageModule: expect.any(Array),
    });
  });

  it.each([
    ['financialreport', 'NewHoldingACharitableEventPageModule'],
    ['report', 'NewCooperationWithRegisteredExternalCharityPageModule'],
  ])(
    'deletes only the removed %s from a returned modification, because the permit needs the others',
    async (documentType, pageName) => {
      const [, type] = requestPages.find(([name]) => name === pageName)!;
      const modification = { actionNeeded: { value: 4 }, mainRequestId: 'x', canUploadReports: true };
      expect((await removeDocuments(type, modification)).deletedTypes).toEqual([documentType]);
    },
  );
});
