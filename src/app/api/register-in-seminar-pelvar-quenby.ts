/*
 * Declares the shapes and the client for seminar registrations under
 * `/registerinseminarpelvarquenby`. A registration is read as the detail and corrected through the
 * review request, both by way of shared operations.
 */
import { Injectable } from '@angular/core';
import { client, code, flag, id, plain, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { option } from './shared';

export class RegisterInSeminarPelvarQuenbyRequestDetail extends record({
  id: id(),
  requesterId: id(),
  itemId: id(),
  otherProgram: text(),
  workshopLevel: text(),
  previousMemorization: text(),
  previousWorkshopsParticipatedinIfAny: text(),
  center: option(),
  requestType: option(),
  registrationType: option(),
  program: option(),
  address: text(),
  educationalLevel: text(),
  jobTitle: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  reviewComment: text(),
  statusCode: plain(),
}) {}

/**
 * `center`, `requestType`, `registrationType` and `program` are codes here and options in the
 * detail; the remaining answers are text in both. `otherProgram` is a separate text next to the
 * `program` code, so neither replaces the other in the shape.
 */
export class RegisterInSeminarPelvarQuenbyReviewRequest extends record({
  id: id(),
  requesterId: id(),
  center: code(),
  requestType: code(),
  registrationType: code(),
  program: code(),
  otherProgram: text(),
  workshopLevel: text(),
  previousMemorization: text(),
  previousWorkshopsParticipatedinIfAny: text(),
  address: text(),
  educationalLevel: text(),
  jobTitle: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class RegisterInSeminarPelvarQuenbyClient extends client({
  ...requestOperations('/registerinseminarpelvarquenby', RegisterInSeminarPelvarQuenbyRequestDetail),
  ...correctionOperation('/registerinseminarpelvarquenby', RegisterInSeminarPelvarQuenbyReviewRequest),
}) {}
