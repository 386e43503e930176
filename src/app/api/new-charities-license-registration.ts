/*
 * Describes the licence request of a charity, including the members of its board as a list of
 * nested rows. The client takes its request, correction and cancellation operations from shared
 * helpers and adds one operation that deletes a row. Path and detail record are passed to the
 * helpers, so the behaviour common to all services stays outside this code.
 */
import { Injectable } from '@angular/core';
import { client, date, flag, id, plain, record, recordList, text, time } from './core';
import { cancelFormOperation, correctionOperation, deleteRowOperation, requestOperations } from './request-operations';
import { documentMap, option, optionList } from './shared';

/** A board member of a charity. A new member has no ID until the form is submitted. */
export class NewCharitiesLicenseRegistrationBoardOfDirectorsList extends record({
  id: id(),
  itemId: id(),
  requestId: id(),
  boardOfDirectorsEmployeeName: text(),
  jobTitleOfDirectors: text(),
  phoneNumberOfDirectors: text(),
  emailAddressOfDirectors: text(),
  isNew: flag(),
}) {}

/**
 * The board members are part of the details, so they arrive with the request and need no separate
 * load operation in this client. The working hours are four separate times, a start and an end for
 * morning and evening.
 */
export class NewCharitiesLicenseRegistrationRequestDetail extends record({
  remark: text(),
  id: id(),
  requesterId: id(),
  customerId: id(),
  generalDirectorateEmployeeName: text(),
  managerName: text(),
  administratorName: text(),
  bankName: text(),
  charityType: option(),
  activityType: option(),
  activityScope: option(),
  workingDays: optionList(),
  workingPeriod: optionList(),
  activityDescription: text(),
  accountNumber: text(),
  financeEmployeeName: text(),
  charityName: text(),
  itemId: id(),
  workingStartTimeMorning: time(),
  workingEndTimeMorning: time(),
  workingStartTimeEvening: time(),
  workingEndTimeEvening: time(),
  date: date(),
  licenseWithdrawReason: text(),
  mainRequestId: id(),
  permitNumber: text(),
  documents: documentMap(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isApprovedModified: flag(),
  canRenew: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  isRenewed: flag(),
  landLine: text(),
  poBox: text(),
  address: text(),
  email: text(),
  website: text(),
  mobileNumber: text(),
  jobtitleOfAdministrator: text(),
  financeJobtitle: text(),
  generalDirectorateJobtitle: text(),
  boardOfDirectorsList: recordList(() => NewCharitiesLicenseRegistrationBoardOfDirectorsList),
  modificationReason: text(),
  actionNeeded: option(),
}) {}

/**
 * The detail record is passed to both the request and the cancellation helper, so a change to its
 * fields affects both. The operation for board rows is assigned to a name of its own instead of
 * being spread, because deleteRowOperation returns the operation itself and not an object of
 * operations.
 */
@Injectable({ providedIn: 'root' })
export class NewCharitiesLicenseRegistrationClient extends client({
  ...requestOperations('/newcharitieslicenseregistration', NewCharitiesLicenseRegistrationRequestDetail),
  ...correctionOperation('/newcharitieslicenseregistration'),
  ...cancelFormOperation('/newcharitieslicenseregistration', NewCharitiesLicenseRegistrationRequestDetail),
  deletBoardOfDirectors: deleteRowOperation('/newcharitieslicenseregistration'),
}) {}
