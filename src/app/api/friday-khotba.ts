import { Injectable } from '@angular/core';
import { client, code, date, get, key, post, record, text } from './core';
import { documentMap, option, page, pagedList } from './shared';

export class FridayKhotbaRecord extends record({
  id: key(),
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

export class FridayKhotbaPagedList extends record(pagedList(() => FridayKhotbaRecord)) {}

export class FridayKhotbaFilter extends record({
  wordsearch: text(),
  category: code(),
  khotbaDate: date(),
}) {}

/** The Friday sermons. */
@Injectable({ providedIn: 'root' })
export class FridayKhotbaClient extends client({
  getRequest: get('/fridaykhotba/gettallfridaykhotba', FridayKhotbaPagedList, {
    optionalQuery: page,
  }),
  filterFridayKhotba: post('/fridaykhotba/filterfridaykhotba', FridayKhotbaPagedList, {
    query: page,
  }),
  getFridayKhotbaById: get('/fridaykhotba/getfridaykhotbabyid', FridayKhotbaRecord, { query: ['id'] }),
}) {}
