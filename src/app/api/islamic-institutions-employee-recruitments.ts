import { Injectable } from '@angular/core';
import {
  client,
  code,
  date,
  dateMap,
  emptyList,
  flag,
  key,
  number,
  plain,
  plainList,
  record,
  recordList,
  text,
} from './core';
import { correct, sendAndRead } from './request-operations';
import { applicant, documentMap, option } from './shared';

export class IslamicInstitutionsEmployeeRecruitmentsPreviousExperiences extends record({ job: text() }) {}

export class IslamicInstitutionsEmployeeRecruitmentsRequestDetail extends record({
  reviewComment: text(),
  id: key(),
  permitNumber: text(),
  itemId: key(),
  cancellationReason: text(),
  placeOfBirth: text(),
  lastAcademicEducationLevel: text(),
  address: text(),
  landline: text(),
  functionalClass: text(),
  netSalary: number(),
  previousJob: text(),
  previousExperiences: recordList(() => IslamicInstitutionsEmployeeRecruitmentsPreviousExperiences),
  documents: documentMap(),
  currentWork: text(),
  bonusAmount: number(),
  employmentType: option(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  isRenewed: flag(),
  mainRequestId: key(),
  statusCode: plain(),
  canUpdate: flag(),
  ...applicant(),
  passportNumber: text(),
}) {}

const employee = () => ({
  placeOfBirth: text(),
  lastAcademicEducationLevel: text(),
  address: text(),
  mobileNumber: text(),
  landline: text(),
  jobTitle: text(),
  functionalClass: text(),
  netSalary: number(),
  previousJob: text(),
  previousExperiences: emptyList(),
  documents: emptyList(),
  currentWork: text(),
  bonusAmount: number(),
  dateOfBirth: date(),
  maritalStatus: code(),
  fullName: text(),
});

export class IslamicInstitutionsEmployeeRecruitmentsRequest extends record({
  passportCopy: dateMap(),
  mainRequestId: key(),
  actionNeeded: text(),
  ...employee(),
  requesterId: key(),
  accountId: key(),
  nationality: code(),
  gender: code(),
  employmentType: code(),
  previousDocuments: plainList(),
  isContactDataFoundInToken: flag(),
}) {}

export class IslamicInstitutionsEmployeeRecruitmentsReviewRequest extends record({
  passportCopy: dateMap(),
  ...employee(),
  nationality: code(),
  gender: code(),
  employmentType: code(),
  requesterId: key(),
  accountId: key(),
}) {}

@Injectable({ providedIn: 'root' })
export class IslamicInstitutionsEmployeeRecruitmentsClient extends client({
  ...sendAndRead(
    '/islamicinstitutionsemployeerecruitments',
    IslamicInstitutionsEmployeeRecruitmentsRequestDetail,
    IslamicInstitutionsEmployeeRecruitmentsRequest,
  ),
  ...correct('/islamicinstitutionsemployeerecruitments', IslamicInstitutionsEmployeeRecruitmentsReviewRequest),
}) {}
