/*
 * Declares the detail shape and the client for renewing or changing a charity licence under
 * `/renewmodifycharitieslicenseregistration`. The board members use the record class of the new
 * licence registration, so a change to that class affects this request too. The shared operations
 * do the reading and the correction.
 */
import { Injectable } from '@angular/core';
import { client, date, flag, id, plain, record, recordList, text, time } from './core';
import { NewCharitiesLicenseRegistrationBoardOfDirectorsList } from './new-charities-license-registration';
import { correctionOperation, requestOperations } from './request-operations';
import { documentMap, option, optionList } from './shared';

/**
 * Working hours are two separate ranges, morning and evening, with a start and an end each. A day
 * from 8 to 12 and from 16 to 20 therefore fills four `time()` fields, none of which holds a date.
 * `modificationReason` and `reasonsForModification` are distinct fields; filling one doesn't fill
 * the other.
 */
export class RenewModifyCharitiesLicenseRegistrationRequestDetail extends record({
  id: id(),
  mainRequestId: id(),
  requesterId: id(),
  remark: text(),
  customerId: id(),
  bankName: text(),
  managerName: text(),
  administratorName: text(),
  generalDirectorateEmployeeName: text(),
  activityScope: option(),
  charityType: option(),
  activityType: option(),
  workingDays: optionList(),
  workingPeriod: optionList(),
  actionNeeded: option(),
  permitNumber: text(),
  itemId: id(),
  charityName: text(),
  activityDescription: text(),
  accountNumber: text(),
  financeEmployeeName: text(),
  modificationReason: text(),
  workingStartTimeMorning: time(),
  workingEndTimeMorning: time(),
  workingStartTimeEvening: time(),
  workingEndTimeEvening: time(),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  date: date(),
  landLine: text(),
  poBox: text(),
  address: text(),
  email: text(),
  website: text(),
  mobileNumber: text(),
  jobtitleOfAdministrator: text(),
  financeJobtitle: text(),
  generalDirectorateJobtitle: text(),
  reasonsForModification: text(),
  reviewComment: text(),
  boardOfDirectorsList: recordList(() => NewCharitiesLicenseRegistrationBoardOfDirectorsList),
}) {}

/**
 * The correction operation is given no shape of its own, so this module has no list of editable
 * fields to extend when the detail gains one.
 */
@Injectable({ providedIn: 'root' })
export class RenewModifyCharitiesLicenseRegistrationClient extends client({
  ...requestOperations(
    '/renewmodifycharitieslicenseregistration',
    RenewModifyCharitiesLicenseRegistrationRequestDetail,
  ),
  ...correctionOperation('/renewmodifycharitieslicenseregistration'),
}) {}
