import { Injectable } from '@angular/core';
import { client, flag, plain, record, text } from './core';
import { checkCancellation, correct, sendAndRead } from './request-operations';

export class CancelCharitiesLicenseRegistrationRequestDetail extends record({
  id: text(),
  mainRequestId: text(),
  requesterId: text(),
  customerId: text(),
  licenseWithdrawReason: text(),
  permitNumber: text(),
  itemId: text(),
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
