/*
 * Declares the event, category and page shapes of the Ramadan events API and the client that reads
 * them. Control normally narrows from a category to its details, then to the subcategories of one
 * detail, and the chosen values lead to a page of events. The list searches share one page shape,
 * while a single event is read by its number.
 */
import { Injectable } from '@angular/core';
import { client, code, date, get, id, list, plain, post, record, recordList, text } from './core';
import { documentMap, option, pagedListProperties } from './shared';

export class RamadanEventsRecord extends record({
  id: id(),
  eventCategory: option(),
  categoryDetails: option(),
  subCategoryDetails: option(),
  eventTitle: text(),
  eventDate: date(),
  eventTime: text(),
  eventDetails: text(),
  eventLocation: text(),
  hijriDate: text(),
  subType: option(),
  lecturer: option(),
  notify: plain(),
  eventLink: text(),
  notificationMessage: plain(),
  woman: plain(),
  latitude: code(),
  longitude: code(),
  eventUrl: text(),
  documents: documentMap(),
}) {}

/**
 * The item class is wrapped in a function, so its name is looked up when that function runs and
 * not while this line is evaluated.
 */
export class RamadanEventsPagedList extends record(pagedListProperties(() => RamadanEventsRecord)) {}

export class RamadanEventsCategoryDetailsItem extends record({
  categoryDetails: text(),
  categoryDetailsId: id(),
}) {}

/**
 * A category already contains its details, in the same item shape that the lookup by category ID
 * returns. `categoryId` is declared as text, whereas `categoryDetailsId` is an `id()`, so don't
 * assume that the two have the same form.
 */
export class RamadanEventsCategoryItem extends record({
  category: text(),
  categoryId: text(),
  categoryDetails: recordList(() => RamadanEventsCategoryDetailsItem),
}) {}

export class RamadanEventsSubCategory extends record({
  subCategoryDetails: text(),
  subCategoryDetailsId: id(),
}) {}

/**
 * The subcategories come inside a record because documents accompany them; read `subCategory` to
 * get the list itself.
 */
export class RamadanEventsSubCategoryDetailsRecord extends record({
  subCategory: recordList(() => RamadanEventsSubCategory),
  documents: documentMap(),
}) {}

/**
 * The searches are posts that return pages, and the lookups are gets. `getEventById` sends
 * `number` in the query string, while the two category lookups put their ID into the path where
 * the braces stand. `getEventCategory` is the one call marked as cacheable.
 */
@Injectable({ providedIn: 'root' })
export class RamadanEventsClient extends client({
  getEventByCategory: post('/ramadanevents/geteventbycategory', RamadanEventsPagedList),
  getEventByCategoryAndDate: post('/ramadanevents/geteventbycategoryanddate', RamadanEventsPagedList),
  getEventByCategoryAndWoman: post('/ramadanevents/geteventbycategoryandwoman', RamadanEventsPagedList),
  getEventById: get('/ramadanevents/geteventbyid', RamadanEventsRecord, { query: ['number'] }),
  getEventByByCategoryAndDateAndSubType: post(
    '/ramadanevents/geteventbybycategoryanddateandsubtype',
    RamadanEventsPagedList,
  ),
  getEventCategory: get('/ramadanevents/geteventcategory', list(RamadanEventsCategoryItem), { isCacheable: true }),
  getEventCategoryDetailsByCategoryId: get(
    '/ramadanevents/geteventcategorydetailsbycategoryid/{categoryId}',
    list(RamadanEventsCategoryDetailsItem),
  ),
  getSubEventCategoryDetailsByCategoryDetailsId: get(
    '/ramadanevents/getsubeventcategorydetailsbyctegoryid/{categoryDetailsId}',
    RamadanEventsSubCategoryDetailsRecord,
  ),
  getEventBySubDetailsCategoryAndDetailsCategory: post(
    '/ramadanevents/geteventbysubdetailscategoryanddetailscategory',
    RamadanEventsPagedList,
  ),
}) {}
