/*
 * Declares the shapes and the client for competition registrations under
 * `/registerincompetitiontolvanecenters`. The detail describes a stored registration and the
 * review request describes its correction; the client connects them to the shared operations.
 */
import { Injectable } from '@angular/core';
import { client, code, codeList, date, flag, id, plain, plainList, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { documentMap, option, optionList } from './shared';

export class RegisterInCompetitionTolvaneCentersRequestDetail extends record({
  id: id(),
  requesterId: id(),
  centerName: option(),
  competitionCategories: option(),
  competitionSubCategories: option(),
  itemId: id(),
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

/**
 * The field kinds differ from the detail: single choices become codes, `branchParticipatedIn`
 * changes from an option list to a code list, and `documents` from a document map to a plain list.
 * `region` is text in both shapes, so it needs no such conversion.
 */
export class RegisterInCompetitionTolvaneCentersReviewRequest extends record({
  requesterId: id(),
  id: id(),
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
  ...requestOperations('/registerincompetitiontolvanecenters', RegisterInCompetitionTolvaneCentersRequestDetail),
  ...correctionOperation('/registerincompetitiontolvanecenters', RegisterInCompetitionTolvaneCentersReviewRequest),
}) {}
