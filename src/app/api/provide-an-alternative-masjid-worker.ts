import { Injectable } from '@angular/core';
import { client, code, date, flag, key, plain, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { option } from './shared';

export class ProvideAnAlternativeMasjidWorkerRequestDetail extends record({
  id: key(),
  requesterId: key(),
  customerId: key(),
  mosqueName: option(),
  region: option(),
  employeeName: text(),
  jobTitleEmployeeInMosque: text(),
  mobileNumberOfEmployeeInMosque: text(),
  emailOfEmployeeInMosque: text(),
  itemId: key(),
  createdOn: date(),
  useStartDate: date(),
  useEndDate: date(),
  requesterType: option(),
  category: option(),
  requestType: option(),
  isFound: flag(),
  reviewComment: text(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

export class ProvideAnAlternativeMasjidWorkerReviewRequest extends record({
  id: key(),
  requesterId: key(),
  customerId: key(),
  requesterType: code(),
  category: code(),
  useStartDate: date(),
  useEndDate: date(),
  mosqueName: code(),
  region: code(),
  employeeName: text(),
  jobTitleEmployeeInMosque: text(),
  mobileNumberOfEmployeeInMosque: text(),
  emailOfEmployeeInMosque: text(),
  requestType: code(),
}) {}

@Injectable({ providedIn: 'root' })
export class ProvideAnAlternativeMasjidWorkerClient extends client({
  ...sendAndRead('/provideanalternativemasjidworker', ProvideAnAlternativeMasjidWorkerRequestDetail),
  ...correct('/provideanalternativemasjidworker', ProvideAnAlternativeMasjidWorkerReviewRequest),
}) {}
