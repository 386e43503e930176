import { Injectable } from '@angular/core';
import { client, flag, id, number, plain, record, text } from './core';
import { cancellationStatusOperation, requestOperations } from './request-operations';
import { option } from './shared';

export class CancelCooperationWithExternalCharitiesRequest extends record({
  requesterId: id(),
  customerId: id(),
  permitNumber: text(),
  cancellationReason: text(),
  nameForCharitie: text(),
  actionNeeded: number(),
  customer: plain(),
  mainRequestId: id(),
}) {}

export class CancelCooperationWithExternalCharitiesRequestDetail extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
  itemId: id(),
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
  ...requestOperations(
    '/cancelcooperationwithexternalcharities',
    CancelCooperationWithExternalCharitiesRequestDetail,
    CancelCooperationWithExternalCharitiesRequest,
  ),
  ...cancellationStatusOperation('/cancelcooperationwithexternalcharities'),
}) {}
