import { Injectable } from '@angular/core';
import { client, date, flag, key, number, plain, record, text } from './core';
import { sendAndRead } from './request-operations';
import { option } from './shared';

export class RequestForDepartmentPublicationsRequestDetail extends record({
  id: key(),
  requesterId: key(),
  createdOn: date(),
  customerId: key(),
  itemId: key(),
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

@Injectable({ providedIn: 'root' })
export class RequestForDepartmentPublicationsClient extends client(
  sendAndRead('/requestfordepartmentpublications', RequestForDepartmentPublicationsRequestDetail),
) {}
