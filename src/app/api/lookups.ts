import { Injectable } from '@angular/core';
import { client, date, get, id, list, plain, post, record, text, values } from './core';
import { applicantProperties, option, OptionItem, optionList } from './shared';

/** Parameters to load the records of an entity as options. */
export class LookupQuery extends record({
  entityName: text(),
  /** Name of the record field that contains the label of the option. The labels may be in any language. */
  englishField: text(),
  arabicField: text(),
  optionSetFieldName: text(),
}) {}

/** Option set of a field. */
export class LookupsOptionSetItem extends record({
  /** English display name of the field, for example "Marital Status". It is the same in both languages of the app. */
  fieldName: text(),
  dropdownValues: optionList(),
}) {}

export class LookupsMosqueRecord extends record({
  id: id(),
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
  id: id(),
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
  ...applicantProperties(),
  passportNumber: text(),
  address: text(),
}) {}

const options = list(OptionItem);
const isCacheable = true;
/** Entities whose options may be cached. Accounts, contacts, mosques and courses change too often. */
const cacheableLists = [
  'qz_nationality',
  'qz_region',
  'qz_mosqueproblem',
  'qz_velmoservice',
  'qz_competitioncategoriesregisterintolvane',
  'qz_competitionsubcategories',
];
const lookupOptions = {
  body: LookupQuery,
  isCacheable: (body: unknown) => cacheableLists.includes((body as LookupQuery).entityName!),
};

/** API client for the options of dropdowns and other select fields. */
@Injectable({ providedIn: 'root' })
export class LookupsClient extends client({
  getLookups: post('/lookups/all', options, lookupOptions),
  getContactLookups: post('/lookups/contacts/all', options, { body: false }),
  getAllTranslatedOptionSetByEntityName: get('/optionsets/all/{entityName}', list(LookupsOptionSetItem), {
    isCacheable,
  }),
  getMultiSelectOptionSets: get('/multiselectoptionsets/{entityName}/all/{columnName}', values()),
  getMosquesById: get('/getmosquesbyid/{id}', LookupsMosqueRecord),
  getFatwaClassificationByType: get('/getfatwaclassificationbytype/{typecode}', options, { isCacheable }),
  getCityByCountryId: get('/city/{countryId}', options),
  getMinorFatwaByMajorClassification: get('/getminorfatwabymajorclassification/{majorId}', options, { isCacheable }),
  getCompetitionSubCategoriesByCategoryId: get('/getcompetitionsubcategoriesbycategoryid/{categoryId}', options, {
    isCacheable,
  }),
  getEntityNameAndId: post('/lookups/withoutarabicandenglishname', options, lookupOptions),
  getApproveCharity: post('/lookups/getapprovecharity', options, lookupOptions),
  getApproveEmployee: post('/lookups/getapproveemployee', options, lookupOptions),
  getAccountById: get('/getaccountbyid/{id}', LookupsAccountRecord),
  getcontactById: get('/getcontactbyid/{id}', LookupsContactRecord),
  getMosquesByRegionId: get('/mosques/{regionId}', options),
  getMosquesByRegionIdandIncludeQuranMemoizations: get(
    '/mosques/getmosquesbyregionidandincludequranmemoizations/{regionId}',
    options,
  ),
  getContactByAccountId: get('/getcontactbyaccountid/{accountId}', options),
  getAllRegion: get('/getallregion', options, { isCacheable }),
  getMosquesForRamadan: get('/mosques/getmosquesforramadan', options),
}) {}
