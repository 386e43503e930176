import { Injectable } from '@angular/core';
import { client, flag, plain, record, text } from './core';
import { checkCancellation, correct, sendAndRead } from './request-operations';

export class RequestToIssueApprovalToCancelEmployeeRequestDetail extends record({
  id: text(),
  mainRequestId: text(),
  requesterId: text(),
  customerId: text(),
  permitNumber: text(),
  reasonForCancellation: text(),
  itemId: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  reviewComment: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestToIssueApprovalToCancelEmployeeClient extends client({
  ...sendAndRead('/requesttoissueapprovaltocancelemployee', RequestToIssueApprovalToCancelEmployeeRequestDetail),
  ...correct('/requesttoissueapprovaltocancelemployee'),
  ...checkCancellation('/requesttoissueapprovaltocancelemployee'),
}) {}
