import { Injectable } from '@angular/core';
import { client, flag, key, number, plain, record, text } from './core';
import { checkCancellation, sendAndRead } from './request-operations';
import { option } from './shared';

export class CancelCooperationWithExternalCharitiesRequest extends record({
  requesterId: key(),
  customerId: key(),
  permitNumber: text(),
  cancellationReason: text(),
  nameForCharitie: text(),
  actionNeeded: number(),
  customer: plain(),
  mainRequestId: key(),
}) {}

export class CancelCooperationWithExternalCharitiesRequestDetail extends record({
  id: key(),
  requesterId: key(),
  customerId: key(),
  itemId: key(),
  permitNumber: text(),
  cancellationReason: text(),
  mainRequestId: option(),
  customer: option(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

@Injectable({ providedIn: 'root' })
export class CancelCooperationWithExternalCharitiesClient extends client({
  ...sendAndRead(
    '/cancelcooperationwithexternalcharities',
    CancelCooperationWithExternalCharitiesRequestDetail,
    CancelCooperationWithExternalCharitiesRequest,
  ),
  ...checkCancellation('/cancelcooperationwithexternalcharities'),
}) {}
