import { Injectable } from '@angular/core';
import { client, code, date, get, id, list, plain, post, record, text } from './core';
import { option, OptionItem, pagedListProperties, pageQuery } from './shared';

export class MosqueFilter extends record({
  /** The chosen region. */
  area: code(),
  code: text(),
  /** "0": with a prayer place for women, "1": without one. */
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
  /** The longitude. */
  lengthcoordinates: code(),
  /** The latitude. */
  rowcoordinates: code(),
  distance: code(),
  femalPrayer: plain(),
}) {}

export class MosquePagedList extends record(pagedListProperties(() => MosqueRecord)) {}

@Injectable({ providedIn: 'root' })
export class MosqueClient extends client({
  filterMosque: post('/mosque/filtermosque', MosquePagedList, { optionalQuery: pageQuery }),
  /** Reads one mosque. */
  getFridayKhotbaById: get('/mosque/getmosquebyid', MosqueRecord, { query: ['id'] }),
  listForAreaMosque: get('/mosque/listforareamosque', list(OptionItem)),
}) {}
