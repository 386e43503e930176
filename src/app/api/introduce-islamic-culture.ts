/*
 * Defines the detail record of a request to introduce Islamic culture and a client with two
 * operations, written out by hand instead of through `requestOperations`.
 */
import { Injectable } from '@angular/core';
import { client, date, flag, get, id, post, record, text } from './core';
import { applicantProperties, CreateResult, option } from './shared';

/**
 * The applicant's properties are spread in before `passportNumber` and `address`, so these two win
 * if a name is repeated.
 */
export class IntroduceIslamicCultureRequestDetail extends record({
  id: id(),
  itemId: id(),
  createdOn: date(),
  language: option(),
  otherLanguage: text(),
  place: text(),
  region: option(),
  otherRegion: text(),
  aboutTheRequest: text(),
  isFound: flag(),
  isApproved: flag(),
  reviewComment: text(),
  ...applicantProperties(),
  passportNumber: text(),
  address: text(),
}) {}

/**
 * The create method has "Renew" twice in its name.
 */
@Injectable({ providedIn: 'root' })
export class IntroduceIslamicCultureClient extends client({
  getRequest: get('/introduceislamicculture/{number}/{type}', IntroduceIslamicCultureRequestDetail),
  createOrModifyOrRenewRenewRequest: post('/introduceislamicculture', CreateResult),
}) {}
