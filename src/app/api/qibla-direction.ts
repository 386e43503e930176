import { Injectable } from '@angular/core';
import { client, flag, key, plain, post, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { CreateResult, documentMap, option } from './shared';

export class QiblaDirectionRequestDetail extends record({
  id: key(),
  requesterId: key(),
  customerId: key(),
  consultant: text(),
  contractor: text(),
  donor: text(),
  donorMobileNumber: text(),
  consultantMobileNumber: text(),
  contractorMobileNumber: text(),
  itemId: key(),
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

@Injectable({ providedIn: 'root' })
export class QiblaDirectionClient extends client({
  ...sendAndRead('/qibladirection', QiblaDirectionRequestDetail),
  ...correct('/qibladirection'),
  createQiblaDirection: post('/qibladirection/createqibladirection', CreateResult),
}) {}
