import { Injectable } from '@angular/core';
import { client, code, flag, key, plain, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { option } from './shared';

export class RegisterInSeminarPelvarQuenbyRequestDetail extends record({
  id: key(),
  requesterId: key(),
  itemId: key(),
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

export class RegisterInSeminarPelvarQuenbyReviewRequest extends record({
  id: key(),
  requesterId: key(),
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
  ...sendAndRead('/registerinseminarpelvarquenby', RegisterInSeminarPelvarQuenbyRequestDetail),
  ...correct('/registerinseminarpelvarquenby', RegisterInSeminarPelvarQuenbyReviewRequest),
}) {}
