import { Injectable } from '@angular/core';
import { client, flag, key, plain, record, text } from './core';
import { checkCancellation, correct, sendAndRead } from './request-operations';
import { option } from './shared';

export class RequestToCancelAPermitToHoldACharitableRequestDetail extends record({
  id: key(),
  requesterId: key(),
  customerId: key(),
  itemId: key(),
  reasonForCancellation: text(),
  permitNumber: text(),
  reviewComment: text(),
  mainRequestId: key(),
  actionNeeded: option(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestToCancelAPermitToHoldACharitableClient extends client({
  ...sendAndRead('/requesttocancelapermittoholdacharitable', RequestToCancelAPermitToHoldACharitableRequestDetail),
  ...correct('/requesttocancelapermittoholdacharitable'),
  ...checkCancellation('/requesttocancelapermittoholdacharitable'),
}) {}
