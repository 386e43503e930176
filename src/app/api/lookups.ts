import { Injectable } from '@angular/core';
import { client, date, get, id, list, plain, post, record, text, values } from './core';
import { applicantProperties, option, OptionItem, optionList } from './shared';

/** The request body that selects which options the API returns for a select field. */
export class LookupQuery extends record({
  entityName: text(),
  /** The field that contains the labels of the options. Despite its name, the labels can be in any language. */
  englishField: text(),
  arabicField: text(),
  optionSetFieldName: text(),
}) {}

/** The options of one select field. The back office defines them. */
export class LookupsOptionSetItem extends record({
  /** The English name of the field, for example "Marital Status". It does not depend on the language of the app. */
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
/**
 * The back office tables whose options the app may cache. Tables that change often are missing, for example accounts
 * and mosques.
 */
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

/** API client for the options of select fields. */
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
