import { Injectable } from '@angular/core';
import { client, code, date, emptyList, flag, key, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { documentMap, option } from './shared';

export class RegisterInQuranMemorizationTolvaneCentersRequestDetail extends record({
  id: key(),
  requesterId: key(),
  itemId: key(),
  fullName: text(),
  dateofBirth: date(),
  studentMobileNumber: text(),
  studentEmail: text(),
  holyQuranMemorizedPart: text(),
  memorizationAffirmation: text(),
  nationality: option(),
  gender: option(),
  requestorType: option(),
  address: option(),
  workshopType: option(),
  transportation: option(),
  documents: documentMap(),
  mosque: option(),
  studentName: text(),
  isFound: flag(),
  isApproved: flag(),
  reviewComment: text(),
  areYouAPersonOfDetermination: option(),
  stateTheSituation: text(),
  doYouSufferFromaChronicdisease: option(),
  mentionYourIllness: text(),
  wearEveryInterestedToknowIfYouwantnurse: option(),
}) {}

export class RegisterInQuranMemorizationTolvaneCentersReviewRequest extends record({
  id: key(),
  requesterId: key(),
  fullName: text(),
  nationality: code(),
  gender: code(),
  dateofBirth: date(),
  requestorType: code(),
  studentMobileNumber: text(),
  studentEmail: text(),
  address: code(),
  workshopType: code(),
  holyQuranMemorizedPart: text(),
  memorizationAffirmation: text(),
  transportation: code(),
  documents: emptyList(),
  mosque: code(),
  studentName: text(),
  areYouAPersonOfDetermination: code(),
  stateTheSituation: text(),
  doYouSufferFromaChronicdisease: code(),
  mentionYourIllness: text(),
  wearEveryInterestedToknowIfYouwantnurse: code(),
}) {}

@Injectable({ providedIn: 'root' })
export class RegisterInQuranMemorizationTolvaneCentersClient extends client({
  ...sendAndRead('/registerinquranmemorizationtolvanecenters', RegisterInQuranMemorizationTolvaneCentersRequestDetail),
  ...correct('/registerinquranmemorizationtolvanecenters', RegisterInQuranMemorizationTolvaneCentersReviewRequest),
}) {}
