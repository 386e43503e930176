import { Injectable } from '@angular/core';
import { client, flag, key, number, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { option, optionList } from './shared';

export class FamilyReligiousCounselingRequestDetail extends record({
  id: key(),
  itemId: key(),
  educationLevel: text(),
  address: text(),
  age: number(),
  requesterId: key(),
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

@Injectable({ providedIn: 'root' })
export class FamilyReligiousCounselingClient extends client({
  ...sendAndRead('/familyreligiouscounseling', FamilyReligiousCounselingRequestDetail),
  ...correct('/familyreligiouscounseling'),
}) {}
