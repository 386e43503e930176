import { Injectable } from '@angular/core';
import { client, date, flag, key, number, plain, record, recordList, text } from './core';
import { correct, deleteRow, readForCancelForm, sendAndRead } from './request-operations';
import { documentMap, option } from './shared';

/** The job of an appointment. */
export class RequestingANewAppointmentOrUpdatingDataStaff extends record({
  id: key(),
  jobTitle: text(),
  isNew: flag(),
  functionalDegree: text(),
  totalSalary: number(),
  previousWork: text(),
  descriptionOfJobTasks: text(),
}) {}

export class RequestingANewAppointmentOrUpdatingDataRequestDetail extends record({
  id: key(),
  remark: text(),
  mainRequestId: key(),
  itemId: key(),
  isExpired: flag(),
  requesterId: key(),
  customerId: key(),
  fullName: text(),
  education: text(),
  mobile: text(),
  addresses: text(),
  placeOfBirth: text(),
  age: number(),
  residence: text(),
  telephone: text(),
  numberOfResidency: text(),
  idNumber: text(),
  permitNumber: text(),
  reasonForCancellation: text(),
  passportNumber: text(),
  maritalStatus: option(),
  typeOfVisa: option(),
  gender: option(),
  actionNeeded: option(),
  nationality: option(),
  statusReason: option(),
  birthdayDate: date(),
  identityExpirationDate: date(),
  dateOfIssuanceOfTheResidency: date(),
  expirationDateOfResidence: date(),
  identityIssuanceDate: date(),
  passportIssuanceDate: date(),
  passportExpirationDate: date(),
  staff: recordList(() => RequestingANewAppointmentOrUpdatingDataStaff),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  reviewComment: text(),
  statusCode: plain(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestingANewAppointmentOrUpdatingDataClient extends client({
  ...sendAndRead('/requestinganewappointmentorupdatingdata', RequestingANewAppointmentOrUpdatingDataRequestDetail),
  ...correct('/requestinganewappointmentorupdatingdata'),
  ...readForCancelForm(
    '/requestinganewappointmentorupdatingdata',
    RequestingANewAppointmentOrUpdatingDataRequestDetail,
  ),
  deletBoardOfStaff: deleteRow('/requestinganewappointmentorupdatingdata'),
}) {}
