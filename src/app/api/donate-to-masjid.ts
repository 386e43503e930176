/*
 * Defines the detail record of a request to donate to a mosque and passes it to
 * `requestOperations`, which supplies the whole client.
 */
import { Injectable } from '@angular/core';
import { client, flag, id, plain, record, text } from './core';
import { requestOperations } from './request-operations';
import { documentMap, option } from './shared';

/**
 * `statusCode` is a `plain()` field, unlike choices such as `region` or `donationType`, which are
 * `option()` fields.
 */
export class DonateToMasjidRequestDetail extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
  itemId: id(),
  region: option(),
  otherDonation: text(),
  notes: text(),
  mosqueName: option(),
  checkIsDonor: flag(),
  donationType: option(),
  documents: documentMap(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  mobileNumber: text(),
  nationality: option(),
  email: text(),
  donor: text(),
  applyRequest: flag(),
  benefactor: flag(),
}) {}

/**
 * To add an endpoint, spread `requestOperations` into an object literal first.
 */
@Injectable({ providedIn: 'root' })
export class DonateToMasjidClient extends client(requestOperations('/donatetomasjid', DonateToMasjidRequestDetail)) {}
