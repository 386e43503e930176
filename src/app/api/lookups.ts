import { Injectable } from '@angular/core';
import { client, date, get, key, list, plain, post, record, text, values } from './core';
import { applicant, option, OptionItem, optionList } from './shared';

/** Asks for a list of records, one choice each. */
export class LookupQuery extends record({
  entityName: text(),
  /** The field whose text becomes the label, in whatever language. */
  englishField: text(),
  arabicField: text(),
  optionSetFieldName: text(),
}) {}

/** The fixed choices of one field. */
export class LookupsOptionSetItem extends record({
  /** The field's English display name in both languages, for example "Marital Status". */
  fieldName: text(),
  dropdownValues: optionList(),
}) {}

export class LookupsMosqueRecord extends record({
  id: key(),
  englishName: text(),
  arabicName: text(),
  area: plain(),
  region: option(),
  address: text(),
  type: text(),
  underConstruction: plain(),
  constructionDate: date(),
  imam: option(),
  velmoDonatAgent: plain(),
  mosqueRepresentitive: option(),
  plotNumber: plain(),
}) {}

export class LookupsAccountRecord extends record({
  id: key(),
  address: text(),
  telephone1: text(),
  telephone2: text(),
  addressPostOfficeBox: text(),
  mainPhone: text(),
  website: text(),
  serviceName: text(),
  accountNameAR: text(),
  accountNameEN: text(),
  accountType: text(),
  phone: text(),
  email: text(),
  onlineUrl: text(),
  facebookUrl: text(),
  twitterUrl: text(),
  youtubeUrl: text(),
}) {}

export class LookupsContactRecord extends record({
  ...applicant(),
  passportNumber: text(),
  address: text(),
}) {}

const options = list(OptionItem);
const lasting = true;
/** Accounts, people, mosques and courses come and go; these stay. */
const lastingLists = [
  'qz_nationality',
  'qz_region',
  'qz_mosqueproblem',
  'qz_velmoservice',
  'qz_competitioncategoriesregisterintolvane',
  'qz_competitionsubcategories',
];
const query = {
  body: LookupQuery,
  lasting: (body: unknown) => lastingLists.includes((body as LookupQuery).entityName!),
};

/** The choice lists that fill the forms' choice fields. */
@Injectable({ providedIn: 'root' })
export class LookupsClient extends client({
  getLookups: post('/lookups/all', options, query),
  getContactLookups: post('/lookups/contacts/all', options, { body: false }),
  getAllTranslatedOptionSetByEntityName: get('/optionsets/all/{entityName}', list(LookupsOptionSetItem), { lasting }),
  getMultiSelectOptionSets: get('/multiselectoptionsets/{entityName}/all/{columnName}', values()),
  getMosquesById: get('/getmosquesbyid/{id}', LookupsMosqueRecord),
  getFatwaClassificationByType: get('/getfatwaclassificationbytype/{typecode}', options, { lasting }),
  getCityByCountryId: get('/city/{countryId}', options),
  getMinorFatwaByMajorClassification: get('/getminorfatwabymajorclassification/{majorId}', options, { lasting }),
  getCompetitionSubCategoriesByCategoryId: get('/getcompetitionsubcategoriesbycategoryid/{categoryId}', options, {
    lasting,
  }),
  getEntityNameAndId: post('/lookups/withoutarabicandenglishname', options, query),
  getApproveCharity: post('/lookups/getapprovecharity', options, query),
  getApproveEmployee: post('/lookups/getapproveemployee', options, query),
  getAccountById: get('/getaccountbyid/{id}', LookupsAccountRecord),
  getcontactById: get('/getcontactbyid/{id}', LookupsContactRecord),
  getMosquesByRegionId: get('/mosques/{regionId}', options),
  getMosquesByRegionIdandIncludeQuranMemoizations: get(
    '/mosques/getmosquesbyregionidandincludequranmemoizations/{regionId}',
    options,
  ),
  getContactByAccountId: get('/getcontactbyaccountid/{accountId}', options),
  getAllRegion: get('/getallregion', options, { lasting }),
  getMosquesForRamadan: get('/mosques/getmosquesforramadan', options),
}) {}
