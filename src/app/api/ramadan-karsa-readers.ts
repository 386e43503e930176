/*
 * Declares the shapes and the client for finding Quran recitals in Ramadan by mosque or reader. A
 * recital holds the full reader and mosque as nested records, next to `reader` and `mosque` as
 * plain choices. Searches return pages of recitals or mosques, and single recitals and readers are
 * read by number.
 */
import { Injectable } from '@angular/core';
import { client, code, date, get, id, list, nested, number, plain, post, record, text } from './core';
import { documentMap, option, OptionItem, pagedListProperties } from './shared';

export class RamadanKarsaReadersFilter extends record({
  mosque: text(),
  category: text(),
  pageIndex: number(),
  pageSize: number(),
}) {}

/**
 * Here `id` is declared with `plain()`, unlike the `id()` of a recital or a mosque, so don't rely
 * on these IDs having the same form.
 */
export class RamadanKarsaReadersReaderRecord extends record({
  id: plain(),
  outsideCountry: plain(),
  statusCode: plain(),
  name: text(),
  documents: documentMap(),
}) {}

/**
 * This shape serves both as the mosque nested in a recital and as the item of the mosque page, so
 * a changed field affects both. The lower-case keys must be used exactly as spelled.
 */
export class RamadanKarsaReadersMosqueItem extends record({
  mosqueId: id(),
  mosqueName: text(),
  lengthcoordinates: code(),
  rowcoordinates: code(),
  urllink: text(),
  location: text(),
  documents: documentMap(),
}) {}

/** A Quran recital in a mosque, with its reader and time. */
export class RamadanKarsaReadersRecord extends record({
  readerResponse: nested(() => RamadanKarsaReadersReaderRecord),
  mosqueResponse: nested(() => RamadanKarsaReadersMosqueItem),
  id: id(),
  mosque: option(),
  reader: option(),
  date: date(),
  time: text(),
}) {}

export class RamadanKarsaReadersPagedList extends record(pagedListProperties(() => RamadanKarsaReadersRecord)) {}

export class RamadanKarsaReadersMosquePagedList extends record(
  pagedListProperties(() => RamadanKarsaReadersMosqueItem),
) {}

/**
 * Both single lookups pass `number` in the query string but return different shapes:
 * `getKarsaReaders` gives one recital despite its plural name, and `getReaderById` gives the
 * reader alone.
 */
@Injectable({ providedIn: 'root' })
export class RamadanKarsaReadersClient extends client({
  getKarsaReadersByMosqueOrReaders: post(
    '/ramadankarsareaders/getkarsareadersbymosqueorreaders',
    RamadanKarsaReadersPagedList,
  ),
  getKarsaReaders: get('/ramadankarsareaders/getkarsareaders', RamadanKarsaReadersRecord, { query: ['number'] }),
  getReaderById: get('/ramadankarsareaders/getreaderbyid', RamadanKarsaReadersReaderRecord, { query: ['number'] }),
  getMosques: post('/ramadankarsareaders/getmosques', RamadanKarsaReadersMosquePagedList),
  getMosquesCategory: get('/ramadankarsareaders/getmosquescategory', list(OptionItem), { isCacheable: true }),
}) {}
