import { Injectable } from '@angular/core';
import { client, flag, get, id, plain, post, record, text } from './core';
import { CreateResult, option, UpdateResult } from './shared';

export class CasesRequestDetail extends record({
  id: id(),
  contact: option(),
  customer: option(),
  mosqueName: option(),
  caseDetails: text(),
  caseType: option(),
  caseCategory: option(),
  caseSubject: text(),
  problem: option(),
  urgent: plain(),
  service: option(),
  reviewComment: text(),
  /** Whether there is a support ticket with the requested number. */
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  itemId: plain(),
  permitNumber: text(),
  region: option(),
}) {}

/** API client for support tickets, which the back office calls cases. Users create them with the contact forms. */
@Injectable({ providedIn: 'root' })
export class CasesClient extends client({
  createNewCase: post('/cases', CreateResult),
  reviewRequest: post('/cases/review/{requestNumber}', UpdateResult),
  getRequest: get('/cases/{number}/{type}', CasesRequestDetail),
  updateStatusForCase: post('/cases/updatestatusforcase', UpdateResult),
}) {}
