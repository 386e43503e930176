/*
 * Declares the shapes and the client for memorization registrations under
 * `/registerinquranmemorizationtolvanecenters`. The shared request operations use the detail, and
 * the correction operation uses the review request with the same answers in another form.
 */
import { Injectable } from '@angular/core';
import { client, code, date, flag, id, listDefaultingToEmpty, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { documentMap, option } from './shared';

/**
 * Health questions come in pairs of a choice and a free text: `areYouAPersonOfDetermination` with
 * `stateTheSituation`, and `doYouSufferFromaChronicdisease` with `mentionYourIllness`. Unlike many
 * of the other details, this one has no `statusCode` or `isCanceled`, so shared code must not
 * depend on them.
 */
export class RegisterInQuranMemorizationTolvaneCentersRequestDetail extends record({
  id: id(),
  requesterId: id(),
  itemId: id(),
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

/**
 * The ten choices of the detail become codes here, including `address`, which is a choice and not
 * free text. `documents` turns from a map into a list that defaults to empty. The irregular
 * spelling of keys such as `dateofBirth` matches the detail and has to stay the same in both.
 */
export class RegisterInQuranMemorizationTolvaneCentersReviewRequest extends record({
  id: id(),
  requesterId: id(),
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
  documents: listDefaultingToEmpty(),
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
  ...requestOperations(
    '/registerinquranmemorizationtolvanecenters',
    RegisterInQuranMemorizationTolvaneCentersRequestDetail,
  ),
  ...correctionOperation(
    '/registerinquranmemorizationtolvanecenters',
    RegisterInQuranMemorizationTolvaneCentersReviewRequest,
  ),
}) {}
