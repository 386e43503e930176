/*
 * Declares the detail shape and the API client for requests under `/qibladirection`. The client
 * joins the shared request and correction operations with one extra creation call of its own.
 */
import { Injectable } from '@angular/core';
import { client, flag, id, plain, post, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { CreateResult, documentMap, option } from './shared';

export class QiblaDirectionRequestDetail extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
  consultant: text(),
  contractor: text(),
  donor: text(),
  donorMobileNumber: text(),
  consultantMobileNumber: text(),
  contractorMobileNumber: text(),
  itemId: id(),
  location: text(),
  title: text(),
  majorMilestone: text(),
  locationNumber: text(),
  sitesNumber: text(),
  notes: text(),
  plotNumber: text(),
  requestType: option(),
  mosqueType: option(),
  facilityType: option(),
  region: option(),
  documents: documentMap(),
  isFound: flag(),
  reviewComment: text(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

/**
 * `correctionOperation` gets no review class here, so no correction shape has to be kept in step
 * with the detail. `createQiblaDirection` names just its result.
 */
@Injectable({ providedIn: 'root' })
export class QiblaDirectionClient extends client({
  ...requestOperations('/qibladirection', QiblaDirectionRequestDetail),
  ...correctionOperation('/qibladirection'),
  createQiblaDirection: post('/qibladirection/createqibladirection', CreateResult),
}) {}
