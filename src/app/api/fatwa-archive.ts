import { Injectable } from '@angular/core';
import { client, code, date, get, post, record, text } from './core';
import { option, pagedListProperties, pageQuery } from './shared';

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

export class FatwaArchivePagedList extends record(pagedListProperties(() => FatwaArchiveRecord)) {}

/** API client for published fatwas. */
@Injectable({ providedIn: 'root' })
export class FatwaArchiveClient extends client({
  getAllFatwaArchive: get('/fatwaarchive/gettallfatwaarchive', FatwaArchivePagedList, {
    optionalQuery: pageQuery,
  }),
  /** Searches the published fatwas. The name of this API operation is misleading. */
  filterFridayKhotba: post('/fatwaarchive/filterfatwaarchive', FatwaArchivePagedList, {
    optionalQuery: pageQuery,
  }),
  /** Loads a published fatwa by its ID. The name of this API operation is misleading. */
  getElectronicPublicationById: get('/fatwaarchive/getfatwaarchivebyid', FatwaArchiveRecord, { query: ['id'] }),
}) {}
