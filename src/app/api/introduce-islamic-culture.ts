import { Injectable } from '@angular/core';
import { client, date, flag, get, key, post, record, text } from './core';
import { applicant, CreateResult, option } from './shared';

export class IntroduceIslamicCultureRequestDetail extends record({
  id: key(),
  itemId: key(),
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
  ...applicant(),
  passportNumber: text(),
  address: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class IntroduceIslamicCultureClient extends client({
  getRequest: get('/introduceislamicculture/{number}/{type}', IntroduceIslamicCultureRequestDetail),
  createOrModifyOrRenewRenewRequest: post('/introduceislamicculture', CreateResult),
}) {}
