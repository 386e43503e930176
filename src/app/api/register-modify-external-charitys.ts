/*
 * Declares the shapes and the client for external charity requests under
 * `/registermodifyexternalcharity`. A request contains its board members as rows with IDs of their
 * own, and the client can delete such a row separately from correcting the request.
 */
import { Injectable } from '@angular/core';
import { client, date, flag, get, id, plain, plainList, record, recordList, text } from './core';
import { correctionOperation, deleteRowOperation, requestOperations } from './request-operations';
import { documentMap, option } from './shared';

/**
 * The elements of `documents` are typed as `unknown`, so TypeScript makes the caller check or cast
 * them before use. That fits a field whose content depends on the direction of the call.
 */
export class RegisterModifyExternalCharitysBoardOfDirectorsCooperating extends record({
  id: id(),
  itemId: id(),
  requestId: id(),
  boardOfDirectorsEmployeeName: text(),
  jobTitleOfDirectors: text(),
  phoneNumberOfDirectors: text(),
  emailAddressOfDirectors: text(),
  isNew: flag(),
  /**
   * The documents of a board member. A response contains two lists of files (passports and CVs), a request body
   * contains one list of document IDs.
   */
  documents: plainList<unknown>(),
}) {}

/**
 * `mainRequestId`, `id` and `itemId` are separate IDs and can't stand in for one another.
 * `canRenew` is a flag of its own, so read it and don't derive it from `isApproved` or the expiry
 * date.
 */
export class RegisterModifyExternalCharitysRequestDetail extends record({
  mainRequestId: id(),
  id: id(),
  itemId: id(),
  requesterId: id(),
  customerId: id(),
  bankName: text(),
  managerName: text(),
  accountNumber: text(),
  address: text(),
  nameOfAssociationCenterOrFoundation: text(),
  reviewComment: text(),
  remark: text(),
  activityDescription: text(),
  licenseIssueDate: date(),
  licenseDateExpiry: date(),
  permitNumber: text(),
  documents: documentMap(),
  actionNeeded: option(),
  status: option(),
  boardOfDirectorsCooperating: recordList(() => RegisterModifyExternalCharitysBoardOfDirectorsCooperating),
  reports: plain(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  canRenew: flag(),
  statusCode: plain(),
}) {}

/**
 * The base path is singular, unlike the class names. `getRequestById` returns the same detail as
 * the shared operations, and because it follows the spreads, it would replace an operation of the
 * same name from them.
 */
@Injectable({ providedIn: 'root' })
export class RegisterModifyExternalCharitysClient extends client({
  ...requestOperations('/registermodifyexternalcharity', RegisterModifyExternalCharitysRequestDetail),
  ...correctionOperation('/registermodifyexternalcharity'),
  getRequestById: get(
    '/registermodifyexternalcharity/getrequestbyid/{id}',
    RegisterModifyExternalCharitysRequestDetail,
  ),
  deletBoardOfDirectors: deleteRowOperation('/registermodifyexternalcharity'),
}) {}
