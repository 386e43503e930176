/*
 * Gives access to media items, either as pages or one at a time. Both list operations are POST
 * calls that share one page type, while a single item is loaded by GET with the query parameter
 * "number", not "id".
 */
import { Injectable } from '@angular/core';
import { client, date, get, id, post, record, text } from './core';
import { documentMap, option, pagedListProperties } from './shared';

export class MediaRecord extends record({
  id: id(),
  type: option(),
  name: text(),
  details: text(),
  url: text(),
  date: date(),
  time: text(),
  documents: documentMap(),
}) {}

export class MediaPagedList extends record(pagedListProperties(() => MediaRecord)) {}

/** API client for the photos, videos and articles of the Ramadan section. */
@Injectable({ providedIn: 'root' })
export class MediaClient extends client({
  getMediaByType: post('/ramadanmedia/getmediabytype', MediaPagedList),
  getAllMedia: post('/ramadanmedia/getallmedia', MediaPagedList),
  getMediaById: get('/ramadanmedia/getmediabyid', MediaRecord, { query: ['number'] }),
}) {}
