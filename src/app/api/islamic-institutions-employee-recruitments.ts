/*
 * Describes requests to recruit employees for Islamic institutions. The detail record is what the
 * app loads, and two body classes are what it sends, one for a submission and one for a
 * correction. Both bodies take their common fields from one function. The client passes all three
 * classes to the shared helpers under one base path.
 */
import { Injectable } from '@angular/core';
import {
  client,
  code,
  date,
  dateMap,
  flag,
  id,
  listDefaultingToEmpty,
  number,
  plain,
  plainList,
  record,
  recordList,
  text,
} from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { applicantProperties, documentMap, option } from './shared';

/**
 * One earlier job of the employee, as listed in a loaded request.
 */
export class IslamicInstitutionsEmployeeRecruitmentsPreviousExperiences extends record({ job: text() }) {}

/**
 * `previousExperiences` is a list of records here but a `listDefaultingToEmpty()` in the bodies,
 * and `employmentType` changes from an option to a code. Convert both when a loaded request is
 * sent again.
 */
export class IslamicInstitutionsEmployeeRecruitmentsRequestDetail extends record({
  reviewComment: text(),
  id: id(),
  permitNumber: text(),
  itemId: id(),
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
  mainRequestId: id(),
  statusCode: plain(),
  canUpdate: flag(),
  ...applicantProperties(),
  passportNumber: text(),
}) {}

/**
 * Includes `documents`, unlike the shared fields for religious activities, so the classes below do
 * not declare it again. Each call returns new property objects, so the two bodies do not share
 * any.
 */
const employeeProperties = () => ({
  placeOfBirth: text(),
  lastAcademicEducationLevel: text(),
  address: text(),
  mobileNumber: text(),
  landline: text(),
  jobTitle: text(),
  functionalClass: text(),
  netSalary: number(),
  previousJob: text(),
  previousExperiences: listDefaultingToEmpty(),
  documents: listDefaultingToEmpty(),
  currentWork: text(),
  bonusAmount: number(),
  dateOfBirth: date(),
  maritalStatus: code(),
  fullName: text(),
});

/**
 * `mainRequestId`, `actionNeeded`, `previousDocuments` and `isContactDataFoundInToken` exist only
 * in this body and not in the correction.
 */
export class IslamicInstitutionsEmployeeRecruitmentsRequest extends record({
  passportCopy: dateMap(),
  mainRequestId: id(),
  actionNeeded: text(),
  ...employeeProperties(),
  requesterId: id(),
  accountId: id(),
  nationality: code(),
  gender: code(),
  employmentType: code(),
  previousDocuments: plainList(),
  isContactDataFoundInToken: flag(),
}) {}

/**
 * Has no request ID among its fields, so the body alone does not say which request is corrected.
 */
export class IslamicInstitutionsEmployeeRecruitmentsReviewRequest extends record({
  passportCopy: dateMap(),
  ...employeeProperties(),
  nationality: code(),
  gender: code(),
  employmentType: code(),
  requesterId: id(),
  accountId: id(),
}) {}

/**
 * The third argument of `requestOperations` and the second of `correctionOperation` are the body
 * classes. Swapping them would describe the wrong fields, because the two bodies differ.
 */
@Injectable({ providedIn: 'root' })
export class IslamicInstitutionsEmployeeRecruitmentsClient extends client({
  ...requestOperations(
    '/islamicinstitutionsemployeerecruitments',
    IslamicInstitutionsEmployeeRecruitmentsRequestDetail,
    IslamicInstitutionsEmployeeRecruitmentsRequest,
  ),
  ...correctionOperation(
    '/islamicinstitutionsemployeerecruitments',
    IslamicInstitutionsEmployeeRecruitmentsReviewRequest,
  ),
}) {}
