/*
 * Defines the detail record of a request for family counseling and its API client. The client
 * merges the common request operations with the correction operation, both under the same base
 * path.
 */
import { Injectable } from '@angular/core';
import { client, flag, id, number, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { option, optionList } from './shared';

/**
 * The counseling type, the problem classification and the problem cause can each hold several
 * options, while fields such as `language` hold one. This record has no documents field.
 */
export class FamilyReligiousCounselingRequestDetail extends record({
  id: id(),
  itemId: id(),
  educationLevel: text(),
  address: text(),
  age: number(),
  requesterId: id(),
  language: option(),
  maritalStatus: option(),
  personConcernedInCounseling: option(),
  counselingPriority: option(),
  counselingType: optionList(),
  problemClassification: optionList(),
  problemCausing: optionList(),
  numberOfFamilyMembers: number(),
  familyArrangement: text(),
  requesterInquiry: text(),
  incomeLevel: text(),
  marriageDuration: text(),
  divorceDuration: text(),
  numberOfTimesOfMarriage: number(),
  otherPersonConcerned: text(),
  otherProblemClassification: text(),
  otherProblemCausing: text(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
}) {}

/**
 * Neither helper receives a body class here, unlike in the client for religious activities.
 */
@Injectable({ providedIn: 'root' })
export class FamilyReligiousCounselingClient extends client({
  ...requestOperations('/familyreligiouscounseling', FamilyReligiousCounselingRequestDetail),
  ...correctionOperation('/familyreligiouscounseling'),
}) {}
