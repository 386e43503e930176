import { Injectable } from '@angular/core';
import { client, code, date, flag, get, id, plain, record, recordList, text } from './core';
import { correctionOperation, deleteRowOperation, requestOperations } from './request-operations';
import { documentMap, option } from './shared';

export class CertificateToWhomItMayConcernRequestVehicleList extends record({
  id: id(),
  vehicleNumber: text(),
  vehicleType: option(),
  isNew: flag(),
}) {}

export class CertificateToWhomItMayConcernRequestRequestDetail extends record({
  id: id(),
  itemId: id(),
  requesterId: id(),
  requestType: option(),
  specify: text(),
  bankName: text(),
  documents: documentMap(),
  certificateId: option(),
  vehicleList: recordList(() => CertificateToWhomItMayConcernRequestVehicleList),
  employeename: text(),
  employeeGender: option(),
  employeeNationality: option(),
  employeePassportnumber: text(),
  employeeYearOfStudyTo: text(),
  employeeYearOfStudyFrom: text(),
  medicaleAccountNumber: text(),
  otherEmployeeNationality: text(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

/** The licence of the institute that the signed-in user represents. */
export class CertificateToWhomItMayConcernRequestResult extends record({
  id: id(),
  permitNumber: text(),
  expiryDate: date(),
  /** Despite its name, this field says whether the institute has a valid licence: "1" means yes, "0" means no. */
  errorMessage: code(),
}) {}

@Injectable({ providedIn: 'root' })
export class CertificateToWhomItMayConcernRequestClient extends client({
  ...requestOperations('/certificatetowhomitmayconcernrequest', CertificateToWhomItMayConcernRequestRequestDetail),
  ...correctionOperation('/certificatetowhomitmayconcernrequest'),
  getCertificate: get(
    '/certificatetowhomitmayconcernrequest/getcertificate',
    CertificateToWhomItMayConcernRequestResult,
  ),
  deleteVehicle: deleteRowOperation('/certificatetowhomitmayconcernrequest'),
}) {}
