/*
 * Declares the shapes and the client for competition registrations under
 * `/registerincompetitionspelvarquenby`. The detail carries the answers together with the outcome
 * of the request, and the review request carries the answers alone for the correction operation.
 */
import { Injectable } from '@angular/core';
import { client, code, flag, id, plain, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { option } from './shared';

/**
 * `centerName` is free text here, not a choice as in the Tolvane competition detail, so code that
 * displays one can't be reused unchanged for the other.
 */
export class RegisterInCompetitionsPelvarQuenbyRequestDetail extends record({
  id: id(),
  requesterId: id(),
  itemId: id(),
  workshopNumber: text(),
  address: text(),
  workshopTeacher: text(),
  centerName: text(),
  participationResponsible: text(),
  submittedFromOutsideIslamicKnowledgeProgram: option(),
  submittedFrom: option(),
  competitionType: option(),
  education: text(),
  participationType: option(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  reviewComment: text(),
  jobTitle: text(),
  responsibleMobileNumber: text(),
  centerArea: text(),
  centerMobileNumber: text(),
}) {}

/**
 * Four fields change from options to codes: `competitionType`, `submittedFrom`,
 * `submittedFromOutsideIslamicKnowledgeProgram` and `participationType`. The text answers keep
 * their kind. A new answer has to be added to both shapes if it is to survive a correction.
 */
export class RegisterInCompetitionsPelvarQuenbyReviewRequest extends record({
  id: id(),
  requesterId: id(),
  competitionType: code(),
  address: text(),
  submittedFrom: code(),
  workshopNumber: text(),
  workshopTeacher: text(),
  submittedFromOutsideIslamicKnowledgeProgram: code(),
  centerName: text(),
  participationResponsible: text(),
  education: text(),
  participationType: code(),
  jobTitle: text(),
  responsibleMobileNumber: text(),
  centerArea: text(),
  centerMobileNumber: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class RegisterInCompetitionsPelvarQuenbyClient extends client({
  ...requestOperations('/registerincompetitionspelvarquenby', RegisterInCompetitionsPelvarQuenbyRequestDetail),
  ...correctionOperation('/registerincompetitionspelvarquenby', RegisterInCompetitionsPelvarQuenbyReviewRequest),
}) {}
