import { Injectable } from '@angular/core';
import { client, flag, id, plain, record, text } from './core';
import { cancellationStatusOperation, correctionOperation, requestOperations } from './request-operations';
import { option } from './shared';

export class RequestToCancelAPermitToHoldACharitableRequestDetail extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
  itemId: id(),
  reasonForCancellation: text(),
  permitNumber: text(),
  reviewComment: text(),
  mainRequestId: id(),
  actionNeeded: option(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestToCancelAPermitToHoldACharitableClient extends client({
  ...requestOperations(
    '/requesttocancelapermittoholdacharitable',
    RequestToCancelAPermitToHoldACharitableRequestDetail,
  ),
  ...correctionOperation('/requesttocancelapermittoholdacharitable'),
  ...cancellationStatusOperation('/requesttocancelapermittoholdacharitable'),
}) {}
