/*
 * Declares the data shapes and the injectable API client for requests under
 * `/provideanalternativemasjidworker`. The detail class goes to the shared request operations and
 * the review class to the shared correction operation, so both calls must keep the same base path.
 */
import { Injectable } from '@angular/core';
import { client, code, date, flag, id, plain, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { option } from './shared';

export class ProvideAnAlternativeMasjidWorkerRequestDetail extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
  mosqueName: option(),
  region: option(),
  employeeName: text(),
  jobTitleEmployeeInMosque: text(),
  mobileNumberOfEmployeeInMosque: text(),
  emailOfEmployeeInMosque: text(),
  itemId: id(),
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

/**
 * Repeats the editable part of the detail and leaves out `itemId`, `createdOn` and the outcome
 * fields such as `statusCode`. Choices are declared with `code()` here but with `option()` in the
 * detail, so a loaded detail has to be converted, not passed on as it is.
 */
export class ProvideAnAlternativeMasjidWorkerReviewRequest extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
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
  ...requestOperations('/provideanalternativemasjidworker', ProvideAnAlternativeMasjidWorkerRequestDetail),
  ...correctionOperation('/provideanalternativemasjidworker', ProvideAnAlternativeMasjidWorkerReviewRequest),
}) {}
