import { LookupsClient } from '../../src/app/api/lookups';
import { controller, type Call } from '../call';
import { optionSets } from '../data/choices';
import { fatwaCategories, fatwaSubCategories } from '../data/fatwas';
import { mosques, regions } from '../data/mosques';
import { contactOf } from '../data/people';
import { recordLists, subCategories } from '../data/records';
import { services } from '../data/services';
import { isValid, type Service, type StoredRequest } from '../requests';
import { type Choice } from '../text';

/** The label's language goes by the field that the question names, else by the call. */
const asked = ({ body, language }: Call): { value: string | number; label: string }[] => {
  const field = String(body['englishField']);
  const words = field.includes('arabic') ? 'ar' : field.includes('english') ? 'en' : language;
  return (recordLists[String(body['entityName'])] ?? []).map(({ value, label }) => ({ value, label: label[words] }));
};

/** The valid permits of a service, each by what it is issued for since its last change. */
const approved =
  (service: Service, name: string, fits: (request: StoredRequest) => boolean = () => true) =>
  ({ office }: Pick<Call, 'office'>) =>
    office.requests.all
      .filter((request) => request.service === service && isValid(request) && fits(request))
      .filter((request) => request === office.requests.latest(request.id))
      .map(({ id, values }) => ({ value: id, label: String(values[name]) }));

const ofRegion = (region: string): Choice[] => mosques.filter((mosque) => mosque.region.value === region);

export const lookupsController = controller(LookupsClient, {
  getLookups: asked,
  getEntityNameAndId: asked,
  getApproveCharity: approved(services.externalCharity, 'nameOfAssociationCenterOrFoundation'),
  getApproveEmployee(call) {
    const isOwn = ({ owner }: StoredRequest) => !!owner && owner.organization === call.account?.organization;
    return [...asked(call), ...approved(services.appointment, 'fullName', isOwn)(call)];
  },
  getAllTranslatedOptionSetByEntityName: ({ values }) =>
    Object.entries(optionSets[values.entityName] ?? {}).map(([fieldName, dropdownValues]) => ({
      fieldName,
      dropdownValues,
    })),
  getMultiSelectOptionSets: ({ values }) => optionSets[values.entityName]?.[values.columnName] ?? [],

  getAllRegion: () => regions,
  getMosquesByRegionId: ({ values }) => ofRegion(values.regionId),
  getMosquesByRegionIdandIncludeQuranMemoizations: ({ values }) => ofRegion(values.regionId),
  getMosquesForRamadan: () => mosques,
  getMosquesById({ values }) {
    const mosque = mosques.find(({ value }) => value === values.id);
    if (!mosque) return {};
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

  getContactLookups: ({ office }) =>
    office.accounts
      .map(({ contact, loggedInUser }) => contact ?? loggedInUser)
      .filter((person) => person !== undefined)
      .map((person) => ({ value: person.id, label: `${person.firstName} ${person.lastName}` })),
  getcontactById({ office, values }) {
    const person = office.accounts
      .map(({ contact, loggedInUser }) => contact ?? loggedInUser)
      .find((one) => one?.id === values.id);
    if (!person) return {};
    return contactOf(person);
  },
  getAccountById({ office, values }) {
    const organization = office.accounts.find((account) => account.organization?.id === values.id)?.organization;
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
  getContactByAccountId: ({ office, values }) =>
    (office.accounts.find(({ organization }) => organization?.id === values.accountId)?.members ?? []).map(
      (person) => ({
        value: person.id,
        label: `${person.firstName} ${person.lastName}`,
      }),
    ),

  getFatwaClassificationByType: () => fatwaCategories,
  getMinorFatwaByMajorClassification: ({ values }) => fatwaSubCategories(values.majorId),
  getCityByCountryId: () => [],
  getCompetitionSubCategoriesByCategoryId: ({ values }) => subCategories(values.categoryId),
});
