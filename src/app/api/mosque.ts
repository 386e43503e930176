import { Injectable } from '@angular/core';
import { client, code, date, get, id, list, plain, post, record, text } from './core';
import { option, OptionItem, pagedListProperties, pageQuery } from './shared';

export class MosqueFilter extends record({
  /** Code of the selected region. */
  area: code(),
  code: text(),
  /** Prayer room for women: "0" means that the mosque has one, "1" that it has none. */
  femalPrayer: text(),
  name: text(),
}) {}

export class MosqueRecord extends record({
  id: id(),
  region: option(),
  type: text(),
  constructionDate: date(),
  maleWorshipersNumber: code(),
  femaleWorshipersNumber: code(),
  area: text(),
  code: text(),
  location: text(),
  name: text(),
  /** Longitude, although the name says otherwise. */
  lengthcoordinates: code(),
  /** Latitude, although the name says otherwise. */
  rowcoordinates: code(),
  distance: code(),
  femalPrayer: plain(),
}) {}

export class MosquePagedList extends record(pagedListProperties(() => MosqueRecord)) {}

@Injectable({ providedIn: 'root' })
export class MosqueClient extends client({
  filterMosque: post('/mosque/filtermosque', MosquePagedList, { optionalQuery: pageQuery }),
  /** Loads a mosque, although the name says otherwise. */
  getFridayKhotbaById: get('/mosque/getmosquebyid', MosqueRecord, { query: ['id'] }),
  listForAreaMosque: get('/mosque/listforareamosque', list(OptionItem)),
}) {}
