import { Injectable } from '@angular/core';
import { client, flag, key, plain, record, text } from './core';
import { checkCancellation, correct, sendAndRead } from './request-operations';

export class CancelCharitiesLicenseRegistrationRequestDetail extends record({
  id: key(),
  mainRequestId: key(),
  requesterId: key(),
  customerId: key(),
  licenseWithdrawReason: text(),
  permitNumber: text(),
  itemId: key(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

@Injectable({ providedIn: 'root' })
export class CancelCharitiesLicenseRegistrationClient extends client({
  ...sendAndRead('/cancelcharitieslicenseregistration', CancelCharitiesLicenseRegistrationRequestDetail),
  ...correct('/cancelcharitieslicenseregistration'),
  ...checkCancellation('/cancelcharitieslicenseregistration'),
}) {}
