import { Injectable } from '@angular/core';
import { client, flag, id, plain, record, text } from './core';
import { cancellationStatusOperation, correctionOperation, requestOperations } from './request-operations';

export class RequestToIssueApprovalToCancelEmployeeRequestDetail extends record({
  id: id(),
  mainRequestId: id(),
  requesterId: id(),
  customerId: id(),
  permitNumber: text(),
  reasonForCancellation: text(),
  itemId: id(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  reviewComment: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestToIssueApprovalToCancelEmployeeClient extends client({
  ...requestOperations('/requesttoissueapprovaltocancelemployee', RequestToIssueApprovalToCancelEmployeeRequestDetail),
  ...correctionOperation('/requesttoissueapprovaltocancelemployee'),
  ...cancellationStatusOperation('/requesttoissueapprovaltocancelemployee'),
}) {}
