/*
 * Defines the detail record of a request for a fatwa for official use and builds its client
 * entirely from `requestOperations`.
 */
import { Injectable } from '@angular/core';
import { client, date, flag, id, number, plain, record, text } from './core';
import { requestOperations } from './request-operations';
import { documentMap, option } from './shared';

/**
 * The question and its `answer` are in the same record, next to the data of the questioner.
 */
export class FatwaForOfficialUseRequestDetail extends record({
  id: id(),
  itemId: id(),
  requesterId: id(),
  createdOn: date(),
  city: text(),
  answer: text(),
  otherLanguage: text(),
  otherCountry: text(),
  language: option(),
  country: option(),
  educationLevel: option(),
  gender: option(),
  documents: documentMap(),
  question: text(),
  questionerName: text(),
  age: number(),
  nationality: option(),
  email: text(),
  phoneNumber: text(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

/**
 * Has no correction operation, because only the result of `requestOperations` is passed to
 * `client`.
 */
@Injectable({ providedIn: 'root' })
export class FatwaForOfficialUseClient extends client(
  requestOperations('/fatwaforofficialuse', FatwaForOfficialUseRequestDetail),
) {}
