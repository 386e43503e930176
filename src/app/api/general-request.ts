import { Injectable } from '@angular/core';
import { client, flag, key, plain, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { documentMap, option } from './shared';

export class GeneralRequestRequestDetail extends record({
  id: key(),
  itemId: key(),
  requesterId: key(),
  customerId: key(),
  requestDescription: text(),
  comments: text(),
  address: text(),
  fullName: text(),
  gender: option(),
  nationality: option(),
  mobileNumber: text(),
  email: text(),
  documents: documentMap(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

@Injectable({ providedIn: 'root' })
export class GeneralRequestClient extends client({
  ...sendAndRead('/generalrequest', GeneralRequestRequestDetail),
  ...correct('/generalrequest'),
}) {}
