import { Injectable } from '@angular/core';
import { client, date, flag, get, key, plain, plainList, record, recordList, text } from './core';
import { correct, deleteRow, sendAndRead } from './request-operations';
import { documentMap, option } from './shared';

export class RegisterModifyExternalCharitysBoardOfDirectorsCooperating extends record({
  id: key(),
  itemId: key(),
  requestId: key(),
  boardOfDirectorsEmployeeName: text(),
  jobTitleOfDirectors: text(),
  phoneNumberOfDirectors: text(),
  emailAddressOfDirectors: text(),
  isNew: flag(),
  /** Read: two lists of files, the passport copies and the CVs. Sent: one list of their identifiers. */
  documents: plainList<unknown>(),
}) {}

export class RegisterModifyExternalCharitysRequestDetail extends record({
  mainRequestId: key(),
  id: key(),
  itemId: key(),
  requesterId: key(),
  customerId: key(),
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

@Injectable({ providedIn: 'root' })
export class RegisterModifyExternalCharitysClient extends client({
  ...sendAndRead('/registermodifyexternalcharity', RegisterModifyExternalCharitysRequestDetail),
  ...correct('/registermodifyexternalcharity'),
  getRequestById: get(
    '/registermodifyexternalcharity/getrequestbyid/{id}',
    RegisterModifyExternalCharitysRequestDetail,
  ),
  deletBoardOfDirectors: deleteRow('/registermodifyexternalcharity'),
}) {}
