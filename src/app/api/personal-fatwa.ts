/*
 * Handles personal questions for which a fatwa is requested. The details hold the question, the
 * answer and the data of the questioner, and the correction body sends most of the same fields
 * back. The shared helpers supply the common operations, and a separate POST call creates a
 * request.
 */
import { Injectable } from '@angular/core';
import { client, code, date, flag, id, listDefaultingToEmpty, number, plain, post, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { CreateResult, documentMap, option } from './shared';

/**
 * Language, country, education, gender and nationality are options here but codes in the
 * correction body.
 */
export class PersonalFatwaRequestDetail extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
  language: option(),
  country: option(),
  itemId: id(),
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

/**
 * Leaves out itemId, createdOn, reviewComment, statusCode and the two flags of the details, so a
 * correction cannot change them through this body. The answer is included.
 */
export class PersonalFatwaReviewRequest extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
  answer: text(),
  language: code(),
  otherLanguage: text(),
  country: code(),
  city: text(),
  otherCountry: text(),
  documents: listDefaultingToEmpty(),
  question: text(),
  gender: code(),
  education: code(),
  questionerName: text(),
  age: number(),
  nationality: code(),
  email: text(),
  phoneNumber: text(),
}) {}

/**
 * The creation call has its own path and declares no body type, unlike the correction, which names
 * its request record.
 */
@Injectable({ providedIn: 'root' })
export class PersonalFatwaClient extends client({
  ...requestOperations('/personalfatwa', PersonalFatwaRequestDetail),
  ...correctionOperation('/personalfatwa', PersonalFatwaReviewRequest),
  createPersonalFatwa: post('/personalfatwa/createpersonalfatwa', CreateResult),
}) {}
