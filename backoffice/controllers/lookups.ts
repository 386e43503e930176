/*
 * Supplies the options of dropdown lists and the details of a selected entry. Some options come
 * from imported lists, others from the accounts and stored requests of the back office, so those
 * change while it runs. Permit options are built by `createPermitLookup`, which is configured for
 * each service with the form value to use as label. Keys that are looked up here and not found
 * give an empty list or object instead of an error.
 */
import { LookupsClient } from '../../src/app/api/lookups';
import { createController, type ApiCall } from '../controller';
import { optionSets } from '../data/options';
import { fatwaCategories, fatwaSubCategories } from '../data/fatwas';
import { mosques, regions } from '../data/mosques';
import { getContactRecord } from '../data/accounts';
import { getSubCategories, lookupLists } from '../data/lookups';
import { services } from '../data/services';
import { hasValidPermit, type Service, type StoredRequest } from '../requests';
import type { Language, LocalizedText, Option } from '../text';

/** The record of this region has only an Arabic name. */
const REGION_WITHOUT_ENGLISH_NAME = 'Al Sidra';

/**
 * Returns the records of a back office table as options. The requested field name determines the language of the
 * labels: "qz_englishname" returns English labels.
 */
function getLookupOptions({ body, language }: ApiCall): { value: string | number; label: string }[] {
  const options = lookupLists[String(body['entityName'])] ?? [];
  // The field name takes precedence over the language of the call: "qz_arabicname" gives Arabic
  // labels even if the call is in English. The call's language applies only if the name contains
  // neither word.
  const labelLanguage = getFieldLanguage(String(body['englishField'])) ?? language;
  // For this one region, an English label is returned as an empty text, so the app also meets an
  // option without a name.
  const getName = (label: LocalizedText) =>
    label[labelLanguage] === REGION_WITHOUT_ENGLISH_NAME ? '' : label[labelLanguage];
  return options.map(({ value, label }) => ({ value, label: getName(label) }));
}

/**
 * The check is case-sensitive, and "arabic" wins if a name contains both words. A missing field
 * name arrives as the text "undefined" and therefore gives no language.
 */
function getFieldLanguage(fieldName: string): Language | undefined {
  if (fieldName.includes('arabic')) return 'ar';
  if (fieldName.includes('english')) return 'en';
  return undefined;
}

/**
 * Creates a handler that returns the valid permits of a service as options. A modified permit appears only once, with
 * its latest values.
 */
const createPermitLookup =
  (service: Service, labelProperty: string, isIncluded: (request: StoredRequest) => boolean = () => true) =>
  ({ backOffice: { requestStore } }: Pick<ApiCall, 'backOffice'>) => {
    const validRequests = requestStore.all.filter(
      (request) => request.service === service && hasValidPermit(request) && isIncluded(request),
    );
    // Keeps a request only if it is the very object that the store returns as the latest one for
    // its permit. If B modifies A and the store returns B for both, A is dropped, and B is listed
    // only if it has passed the filter above.
    const latestRequests = validRequests.filter(
      (request) => request === requestStore.findLatestRequestForSamePermit(request.id),
    );
    return latestRequests.map(({ id, values }) => ({ value: id, label: String(values[labelProperty]) }));
  };

const findMosquesByRegion = (region: string): Option[] => mosques.filter((mosque) => mosque.region.value === region);

export const lookupsController = createController(LookupsClient, {
  getLookups: getLookupOptions,
  getEntityNameAndId: getLookupOptions,
  getApproveCharity: createPermitLookup(services.externalCharity, 'nameOfAssociationCenterOrFoundation'),
  getApproveEmployee(apiCall) {
    // Organisations are compared by reference, so the owner and the signed-in account must share
    // the same object. Requests without an owner are left out.
    const isOwn = ({ owner }: StoredRequest) => !!owner && owner.organization === apiCall.account?.organization;
    // The entries of the requested table come first, followed by the permits of the account's own
    // organisation.
    return [...getLookupOptions(apiCall), ...createPermitLookup(services.appointment, 'fullName', isOwn)(apiCall)];
  },
  getAllTranslatedOptionSetByEntityName: ({ params }) =>
    Object.entries(optionSets[params.entityName] ?? {}).map(([fieldName, dropdownValues]) => ({
      fieldName,
      dropdownValues,
    })),
  getMultiSelectOptionSets: ({ params }) => optionSets[params.entityName]?.[params.columnName] ?? [],

  getAllRegion: () => regions,
  getMosquesByRegionId: ({ params }) => findMosquesByRegion(params.regionId),
  getMosquesByRegionIdandIncludeQuranMemoizations: ({ params }) => findMosquesByRegion(params.regionId),
  getMosquesForRamadan: () => mosques,
  getMosquesById({ params }) {
    const mosque = mosques.find(({ value }) => value === params.id);
    if (!mosque) return {};
    // The mosque's address is filled with the label of its region, which holds both languages.
    return {
      id: String(mosque.value),
      englishName: mosque.label.en,
      arabicName: mosque.label.ar,
      region: mosque.region,
      address: mosque.region.label,
      type: mosque.type,
      underConstruction: false,
      plotNumber: mosque.plot,
    };
  },

  // `contact` takes precedence over `loggedInUser`, and accounts with neither are left out.
  // `getcontactById` has to use the same precedence, or it would not find the IDs that this list
  // hands out.
  getContactLookups: ({ backOffice }) =>
    backOffice.accounts
      .map(({ contact, loggedInUser }) => contact ?? loggedInUser)
      .filter((person) => person !== undefined)
      .map((person) => ({ value: person.id, label: `${person.firstName} ${person.lastName}` })),
  getcontactById({ backOffice, params }) {
    const person = backOffice.accounts
      .map(({ contact, loggedInUser }) => contact ?? loggedInUser)
      .find((accountHolder) => accountHolder?.id === params.id);
    return person ? getContactRecord(person) : {};
  },
  // Renames the organisation's properties to those of an account record, for example `name` to
  // `accountNameAR`.
  getAccountById({ backOffice, params }) {
    const organization = backOffice.accounts.find((account) => account.organization?.id === params.id)?.organization;
    if (!organization) return {};
    const { id, name, nameEnglish, addressInUae, authorMobileNumber, website } = organization;
    return {
      id,
      accountNameAR: name,
      accountNameEN: nameEnglish,
      address: addressInUae,
      phone: authorMobileNumber,
      website,
    };
  },
  // An unknown organisation and one without members both give an empty list.
  getContactByAccountId: ({ backOffice, params }) =>
    (backOffice.accounts.find(({ organization }) => organization?.id === params.accountId)?.members ?? []).map(
      (person) => ({
        value: person.id,
        label: `${person.firstName} ${person.lastName}`,
      }),
    ),

  getFatwaClassificationByType: () => fatwaCategories,
  getMinorFatwaByMajorClassification: ({ params }) => fatwaSubCategories(params.majorId),
  getCityByCountryId: () => [],
  getCompetitionSubCategoriesByCategoryId: ({ params }) => getSubCategories(params.categoryId),
});
