/*
 * Declares the detail shape and the client for publication requests under
 * `/requestfordepartmentpublications`. There is no correction operation.
 */
import { Injectable } from '@angular/core';
import { client, date, flag, id, number, plain, record, text } from './core';
import { requestOperations } from './request-operations';
import { option } from './shared';

export class RequestForDepartmentPublicationsRequestDetail extends record({
  id: id(),
  requesterId: id(),
  createdOn: date(),
  customerId: id(),
  itemId: id(),
  otherPublicationType: text(),
  quantityNeeded: number(),
  publicationName: text(),
  notes: text(),
  reviewComment: text(),
  publicationType: option(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

/**
 * The shared operations are passed directly, not spread into an object. To add another call, wrap
 * them in an object literal first, as the other clients do.
 */
@Injectable({ providedIn: 'root' })
export class RequestForDepartmentPublicationsClient extends client(
  requestOperations('/requestfordepartmentpublications', RequestForDepartmentPublicationsRequestDetail),
) {}
