import { Injectable } from '@angular/core';
import { client, code, date, emptyList, flag, key, number, plain, post, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { CreateResult, documentMap, option } from './shared';

export class PersonalFatwaRequestDetail extends record({
  id: key(),
  requesterId: key(),
  customerId: key(),
  language: option(),
  country: option(),
  itemId: key(),
  city: text(),
  answer: text(),
  otherLanguage: text(),
  createdOn: date(),
  documents: documentMap(),
  question: text(),
  education: option(),
  gender: option(),
  otherCountry: text(),
  questionerName: text(),
  age: number(),
  nationality: option(),
  email: text(),
  phoneNumber: text(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  statusCode: plain(),
}) {}

export class PersonalFatwaReviewRequest extends record({
  id: key(),
  requesterId: key(),
  customerId: key(),
  answer: text(),
  language: code(),
  otherLanguage: text(),
  country: code(),
  city: text(),
  otherCountry: text(),
  documents: emptyList(),
  question: text(),
  gender: code(),
  education: code(),
  questionerName: text(),
  age: number(),
  nationality: code(),
  email: text(),
  phoneNumber: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class PersonalFatwaClient extends client({
  ...sendAndRead('/personalfatwa', PersonalFatwaRequestDetail),
  ...correct('/personalfatwa', PersonalFatwaReviewRequest),
  createPersonalFatwa: post('/personalfatwa/createpersonalfatwa', CreateResult),
}) {}
