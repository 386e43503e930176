/*
 * Loads Friday sermons as pages, by filter or one at a time by ID. Despite its name, `getRequest`
 * returns a page of sermons, not a request. Its page parameters are optional, but the filter
 * operation lists the same ones under `query`.
 */
import { Injectable } from '@angular/core';
import { client, code, date, get, id, post, record, text } from './core';
import { documentMap, option, pagedListProperties, pageQuery } from './shared';

/**
 * Texts and titles exist in Arabic and English as separate fields, so the caller picks the
 * language.
 */
export class FridayKhotbaRecord extends record({
  id: id(),
  arabicKhotba: text(),
  englishKhotba: text(),
  arabicTitle: text(),
  englishTitle: text(),
  hijriDate: text(),
  hijriDateArabic: text(),
  khotbaDate: date(),
  createdOn: date(),
  category: option(),
  rating: option(),
  documents: documentMap(),
}) {}

/**
 * Both the list and the filter operation return it.
 */
export class FridayKhotbaPagedList extends record(pagedListProperties(() => FridayKhotbaRecord)) {}

/**
 * `category` is a code here but an option in the record.
 */
export class FridayKhotbaFilter extends record({
  wordsearch: text(),
  category: code(),
  khotbaDate: date(),
}) {}

/** API client for the Friday sermons. */
@Injectable({ providedIn: 'root' })
export class FridayKhotbaClient extends client({
  getRequest: get('/fridaykhotba/gettallfridaykhotba', FridayKhotbaPagedList, {
    optionalQuery: pageQuery,
  }),
  filterFridayKhotba: post('/fridaykhotba/filterfridaykhotba', FridayKhotbaPagedList, {
    query: pageQuery,
  }),
  getFridayKhotbaById: get('/fridaykhotba/getfridaykhotbabyid', FridayKhotbaRecord, { query: ['id'] }),
}) {}
