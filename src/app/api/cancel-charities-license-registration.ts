import { Injectable } from '@angular/core';
import { client, flag, id, plain, record, text } from './core';
import { cancellationStatusOperation, correctionOperation, requestOperations } from './request-operations';

export class CancelCharitiesLicenseRegistrationRequestDetail extends record({
  id: id(),
  mainRequestId: id(),
  requesterId: id(),
  customerId: id(),
  licenseWithdrawReason: text(),
  permitNumber: text(),
  itemId: id(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

@Injectable({ providedIn: 'root' })
export class CancelCharitiesLicenseRegistrationClient extends client({
  ...requestOperations('/cancelcharitieslicenseregistration', CancelCharitiesLicenseRegistrationRequestDetail),
  ...correctionOperation('/cancelcharitieslicenseregistration'),
  ...cancellationStatusOperation('/cancelcharitieslicenseregistration'),
}) {}
