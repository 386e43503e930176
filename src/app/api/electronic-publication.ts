/*
 * Loads, searches and rates electronic publications and updates their view and download counters.
 * The list and filter operations return pages of `ElectronicPublicationRecord`, and a single
 * record is loaded by its ID. The counters and rating totals of a record appear again in the
 * update bodies, so a caller can take them from the loaded record, and this code does no
 * arithmetic on them.
 */
import { Injectable } from '@angular/core';
import { client, code, flag, get, id, number, post, record, recordList, text, values } from './core';
import { documentMap, pagedListProperties, pageQuery, UpdateResult } from './shared';

/**
 * A short entry without documents or counters. Load the full record with
 * `getElectronicPublicationById` and the `id` of the entry.
 */
export class ElectronicPublicationAllPublicationRelatedForAuthor extends record({
  id: id(),
  publicationName: text(),
  author: text(),
}) {}

/**
 * Holds even less than the entry for the same author: there is no `author` field to show.
 */
export class ElectronicPublicationRelatedPublications extends record({ id: id(), publicationName: text() }) {}

/**
 * `numberForSubmit` and `totalForRate` share their names with fields of
 * `ElectronicPublicationRatingUpdate`, so keep the names the same in both. The two related lists
 * name their classes inside arrow functions, which delays the lookup until the function is called.
 */
export class ElectronicPublicationRecord extends record({
  id: id(),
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

/**
 * Serves both the full list and the search, so one view can show either result.
 */
export class ElectronicPublicationPagedList extends record(pagedListProperties(() => ElectronicPublicationRecord)) {}

/**
 * The key is `wordSearch` with a capital S, while `FridayKhotbaFilter` uses `wordsearch`. Do not
 * copy one filter into the other without renaming it.
 */
export class ElectronicPublicationFilter extends record({ wordSearch: text(), category: code(), year: code() }) {}

/** The request body that increases the number of views or downloads of a publication. */
export class ElectronicPublicationCounterUpdate extends record({
  id: id(),
  numberOfReadingTimes: number(),
  downloadTimes: number(),
}) {}

/** The request body that rates a publication with stars. */
export class ElectronicPublicationRatingUpdate extends record({
  id: id(),
  rate: number(),
  numberForSubmit: number(),
  totalForRate: number(),
}) {}

/**
 * `updateNumberOfRead` and `updateNumberOfDownload` send the same body class to different paths,
 * and the path of the first also mentions downloads. Check the path, not only the method name,
 * before you change either.
 */
@Injectable({ providedIn: 'root' })
export class ElectronicPublicationClient extends client({
  getAllElectronicPublication: get(
    '/electronicpublication/getallelectronicpublication',
    ElectronicPublicationPagedList,
    { query: pageQuery },
  ),
  filterElectronicPublication: post(
    '/electronicpublication/filterelectronicpublication',
    ElectronicPublicationPagedList,
    { query: pageQuery },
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
