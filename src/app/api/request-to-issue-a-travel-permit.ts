import { Injectable } from '@angular/core';
import { client, date, flag, id, plain, record, recordList, text } from './core';
import { correctionOperation, deleteRowOperation, requestOperations } from './request-operations';
import { documentMap, option } from './shared';

/** An employee who takes part in a business trip. */
export class RequestToIssueATravelPermitEmployee extends record({
  fullName: option(),
  id: id(),
  isNew: flag(),
}) {}

export class RequestToIssueATravelPermitRequestDetail extends record({
  requesterId: id(),
  customerId: id(),
  id: id(),
  itemId: id(),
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
  ...requestOperations('/requesttoissueatravelpermit', RequestToIssueATravelPermitRequestDetail),
  ...correctionOperation('/requesttoissueatravelpermit'),
  deletBoardOfEmployee: deleteRowOperation('/requesttoissueatravelpermit'),
}) {}
