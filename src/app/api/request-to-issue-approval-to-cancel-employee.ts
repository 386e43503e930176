import { Injectable } from '@angular/core';
import { client, flag, key, plain, record, text } from './core';
import { checkCancellation, correct, sendAndRead } from './request-operations';

export class RequestToIssueApprovalToCancelEmployeeRequestDetail extends record({
  id: key(),
  mainRequestId: key(),
  requesterId: key(),
  customerId: key(),
  permitNumber: text(),
  reasonForCancellation: text(),
  itemId: key(),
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
