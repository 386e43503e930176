import { Injectable } from '@angular/core';
import { client, date, flag, id, number, plain, record, recordList, text } from './core';
import { cancelFormOperation, correctionOperation, deleteRowOperation, requestOperations } from './request-operations';
import { documentMap, option } from './shared';

/** A job of an employee, with its title, tasks and salary. */
export class RequestingANewAppointmentOrUpdatingDataStaff extends record({
  id: id(),
  jobTitle: text(),
  isNew: flag(),
  functionalDegree: text(),
  totalSalary: number(),
  previousWork: text(),
  descriptionOfJobTasks: text(),
}) {}

export class RequestingANewAppointmentOrUpdatingDataRequestDetail extends record({
  id: id(),
  remark: text(),
  mainRequestId: id(),
  itemId: id(),
  isExpired: flag(),
  requesterId: id(),
  customerId: id(),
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
  ...requestOperations(
    '/requestinganewappointmentorupdatingdata',
    RequestingANewAppointmentOrUpdatingDataRequestDetail,
  ),
  ...correctionOperation('/requestinganewappointmentorupdatingdata'),
  ...cancelFormOperation(
    '/requestinganewappointmentorupdatingdata',
    RequestingANewAppointmentOrUpdatingDataRequestDetail,
  ),
  deletBoardOfStaff: deleteRowOperation('/requestinganewappointmentorupdatingdata'),
}) {}
