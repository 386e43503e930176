import { Injectable } from '@angular/core';
import { client, date, get, key, post, record, text } from './core';
import { documentMap, option, pagedList } from './shared';

export class MediaRecord extends record({
  id: key(),
  type: option(),
  name: text(),
  details: text(),
  url: text(),
  date: date(),
  time: text(),
  documents: documentMap(),
}) {}

export class MediaPagedList extends record(pagedList(() => MediaRecord)) {}

/** The Ramadan media centre. */
@Injectable({ providedIn: 'root' })
export class MediaClient extends client({
  getMediaByType: post('/ramadanmedia/getmediabytype', MediaPagedList),
  getAllMedia: post('/ramadanmedia/getallmedia', MediaPagedList),
  getMediaById: get('/ramadanmedia/getmediabyid', MediaRecord, { query: ['number'] }),
}) {}
