import { Injectable } from '@angular/core';
import { client, code, date, get, id, list, plain, post, record, text } from './core';
import { option, OptionItem, pagedListProperties, pageQuery } from './shared';

export class MosqueFilter extends record({
  /** The code of the region that the user has selected. */
  area: code(),
  code: text(),
  /** Whether the mosque has a prayer room for women: "0" means yes, "1" means no. */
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
  /** The longitude of the mosque. The name of this API field is misleading. */
  lengthcoordinates: code(),
  /** The latitude of the mosque. The name of this API field is misleading. */
  rowcoordinates: code(),
  distance: code(),
  femalPrayer: plain(),
}) {}

export class MosquePagedList extends record(pagedListProperties(() => MosqueRecord)) {}

@Injectable({ providedIn: 'root' })
export class MosqueClient extends client({
  filterMosque: post('/mosque/filtermosque', MosquePagedList, { optionalQuery: pageQuery }),
  /** Loads a mosque by its ID. The name of this API operation is misleading. */
  getFridayKhotbaById: get('/mosque/getmosquebyid', MosqueRecord, { query: ['id'] }),
  listForAreaMosque: get('/mosque/listforareamosque', list(OptionItem)),
}) {}
