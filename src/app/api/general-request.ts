/*
 * Defines the detail record of a general request and a client that can submit, load and correct
 * such requests through two shared helpers.
 */
import { Injectable } from '@angular/core';
import { client, flag, id, plain, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { documentMap, option } from './shared';

/**
 * `comments` and `reviewComment` are separate fields, so do not merge them.
 */
export class GeneralRequestRequestDetail extends record({
  id: id(),
  itemId: id(),
  requesterId: id(),
  customerId: id(),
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

/**
 * Both helpers must get the same base path.
 */
@Injectable({ providedIn: 'root' })
export class GeneralRequestClient extends client({
  ...requestOperations('/generalrequest', GeneralRequestRequestDetail),
  ...correctionOperation('/generalrequest'),
}) {}
