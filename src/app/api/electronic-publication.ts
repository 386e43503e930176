import { Injectable } from '@angular/core';
import { client, code, flag, get, key, number, post, record, recordList, text, values } from './core';
import { documentMap, page, pagedList, UpdateResult } from './shared';

export class ElectronicPublicationAllPublicationRelatedForAuthor extends record({
  id: key(),
  publicationName: text(),
  author: text(),
}) {}

export class ElectronicPublicationRelatedPublications extends record({ id: key(), publicationName: text() }) {}

export class ElectronicPublicationRecord extends record({
  id: key(),
  publicationName: text(),
  author: text(),
  classification: text(),
  authorDescription: text(),
  investigator: text(),
  publicationYear: code(),
  rating: number(),
  edition: code(),
  partsNumber: number(),
  numberOfReadingTimes: number(),
  downloadTimes: number(),
  numberForSubmit: number(),
  totalForRate: number(),
  documents: documentMap(),
  allPublicationRelatedForAuthor: recordList(() => ElectronicPublicationAllPublicationRelatedForAuthor),
  relatedPublications: recordList(() => ElectronicPublicationRelatedPublications),
  category: text(),
  availableAsAHardCopy: flag(),
}) {}

export class ElectronicPublicationPagedList extends record(pagedList(() => ElectronicPublicationRecord)) {}

export class ElectronicPublicationFilter extends record({ wordSearch: text(), category: code(), year: code() }) {}

/** Both counts as they were read; the back office counts. */
export class ElectronicPublicationCounterUpdate extends record({
  id: key(),
  numberOfReadingTimes: number(),
  downloadTimes: number(),
}) {}

/** The stars that the user gives, with both counters as they were read. */
export class ElectronicPublicationRatingUpdate extends record({
  id: key(),
  rate: number(),
  numberForSubmit: number(),
  totalForRate: number(),
}) {}

@Injectable({ providedIn: 'root' })
export class ElectronicPublicationClient extends client({
  getAllElectronicPublication: get(
    '/electronicpublication/getallelectronicpublication',
    ElectronicPublicationPagedList,
    { query: page },
  ),
  filterElectronicPublication: post(
    '/electronicpublication/filterelectronicpublication',
    ElectronicPublicationPagedList,
    { query: page },
  ),
  updateNumberOfRead: post('/electronicpublication/review/updatenumberofreadanddownload', UpdateResult, {
    body: ElectronicPublicationCounterUpdate,
  }),
  updateNumberOfDownload: post('/electronicpublication/review/updatenumberofdownload', UpdateResult, {
    body: ElectronicPublicationCounterUpdate,
  }),
  updateRating: post('/electronicpublication/review/updaterating', UpdateResult, {
    body: ElectronicPublicationRatingUpdate,
  }),
  getElectronicPublicationById: get(
    '/electronicpublication/getelectronicpublicationbyid',
    ElectronicPublicationRecord,
    { query: ['id'] },
  ),
  getListForYears: get('/electronicpublication/getlistforyears', values()),
}) {}
