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

/** API client for published fatwas. Two of its operations have misleading names. */
@Injectable({ providedIn: 'root' })
export class FatwaArchiveClient extends client({
  getAllFatwaArchive: get('/fatwaarchive/gettallfatwaarchive', FatwaArchivePagedList, {
    optionalQuery: pageQuery,
  }),
  filterFridayKhotba: post('/fatwaarchive/filterfatwaarchive', FatwaArchivePagedList, {
    optionalQuery: pageQuery,
  }),
  getElectronicPublicationById: get('/fatwaarchive/getfatwaarchivebyid', FatwaArchiveRecord, { query: ['id'] }),
}) {}
