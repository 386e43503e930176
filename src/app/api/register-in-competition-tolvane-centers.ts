import { Injectable } from '@angular/core';
import { client, code, codeList, date, flag, key, plain, plainList, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { documentMap, option, optionList } from './shared';

export class RegisterInCompetitionTolvaneCentersRequestDetail extends record({
  id: key(),
  requesterId: key(),
  centerName: option(),
  competitionCategories: option(),
  competitionSubCategories: option(),
  itemId: key(),
  region: text(),
  requester: text(),
  mobileNumber: text(),
  dateOfBirth: date(),
  previousCandidate: option(),
  branchParticipatedIn: optionList(),
  documents: documentMap(),
  isFound: flag(),
  reviewComment: text(),
  isApproved: flag(),
  statusCode: plain(),
}) {}

export class RegisterInCompetitionTolvaneCentersReviewRequest extends record({
  requesterId: key(),
  id: key(),
  region: text(),
  previousCandidate: code(),
  branchParticipatedIn: codeList(),
  centerName: code(),
  competitionCategories: code(),
  competitionSubCategories: code(),
  documents: plainList(),
  requester: text(),
  mobileNumber: text(),
  dateOfBirth: date(),
}) {}

@Injectable({ providedIn: 'root' })
export class RegisterInCompetitionTolvaneCentersClient extends client({
  ...sendAndRead('/registerincompetitiontolvanecenters', RegisterInCompetitionTolvaneCentersRequestDetail),
  ...correct('/registerincompetitiontolvanecenters', RegisterInCompetitionTolvaneCentersReviewRequest),
}) {}
