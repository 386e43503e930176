import { Injectable } from '@angular/core';
import { client, date, flag, key, plain, record, recordList, text } from './core';
import { correct, deleteRow, sendAndRead } from './request-operations';
import { documentMap, option } from './shared';

/** One member of the delegation. */
export class RequestToIssueATravelPermitEmployee extends record({
  fullName: option(),
  id: key(),
  isNew: flag(),
}) {}

export class RequestToIssueATravelPermitRequestDetail extends record({
  requesterId: key(),
  customerId: key(),
  id: key(),
  itemId: key(),
  countryName: option(),
  remark: text(),
  startingVisitingDate: date(),
  thePurposeFromTheVisit: text(),
  cityName: text(),
  isCanceled: flag(),
  reviewComment: text(),
  endingVisitingDate: date(),
  isFound: flag(),
  isApproved: flag(),
  statusCode: plain(),
  employee: recordList(() => RequestToIssueATravelPermitEmployee),
  documents: documentMap(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestToIssueATravelPermitClient extends client({
  ...sendAndRead('/requesttoissueatravelpermit', RequestToIssueATravelPermitRequestDetail),
  ...correct('/requesttoissueatravelpermit'),
  deletBoardOfEmployee: deleteRow('/requesttoissueatravelpermit'),
}) {}
