import { Injectable } from '@angular/core';
import { client, code, date, get, post, record, text } from './core';
import { option, page, pagedList } from './shared';

export class FatwaArchiveRecord extends record({
  id: code(),
  classification: option(),
  minorClassification: option(),
  answer: text(),
  itemId: code(),
  modifiedOn: date(),
  question: text(),
  title: text(),
}) {}

export class FatwaArchivePagedList extends record(pagedList(() => FatwaArchiveRecord)) {}

/** The published fatwas; two operations bear the names of other controllers. */
@Injectable({ providedIn: 'root' })
export class FatwaArchiveClient extends client({
  getAllFatwaArchive: get('/fatwaarchive/gettallfatwaarchive', FatwaArchivePagedList, {
    optionalQuery: page,
  }),
  filterFridayKhotba: post('/fatwaarchive/filterfatwaarchive', FatwaArchivePagedList, {
    optionalQuery: page,
  }),
  getElectronicPublicationById: get('/fatwaarchive/getfatwaarchivebyid', FatwaArchiveRecord, { query: ['id'] }),
}) {}
