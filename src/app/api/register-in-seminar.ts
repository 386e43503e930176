import { Injectable } from '@angular/core';
import { client, code, date, emptyList, flag, get, key, list, plainList, record, recordList, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { applicant, documentMap, option, optionList } from './shared';

/** One course of a schedule. */
export class RegisterInSeminarCourses extends record({
  courseAttendeeId: key(),
  courseId: key(),
  courseConfigurationId: key(),
  coursePeriod: optionList(),
  daysOfWeek: optionList(),
  language: optionList(),
  gender: option(),
  instructor: option(),
  location: option(),
  target: option(),
  notes: text(),
  schedule: text(),
  transportation: text(),
  courseLink: text(),
}) {}

export class RegisterInSeminarRequestDetail extends record({
  reviewComment: text(),
  mainRequestId: key(),
  id: key(),
  itemId: key(),
  requesterLevel: option(),
  teacher: text(),
  address: text(),
  permitNumber: text(),
  coursesList: option(),
  educationLevel: option(),
  islamConversionDate: date(),
  profession: text(),
  registrationType: option(),
  requesterType: option(),
  time: option(),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  canUpdate: flag(),
  courses: recordList(() => RegisterInSeminarCourses),
  ...applicant(),
  passportNumber: text(),
}) {}

export class RegisterInSeminarRequest extends record({
  address: text(),
  coursesList: code(),
  educationLevel: code(),
  islamConversionDate: date(),
  profession: text(),
  registrationType: code(),
  requesterType: code(),
  time: code(),
  documents: emptyList(),
  previousDocuments: plainList(),
  requesterId: key(),
  isContactDataFoundInToken: flag(),
  dateOfBirth: date(),
  gender: code(),
  courses: plainList(),
}) {}

export class RegisterInSeminarReviewRequest extends record({
  address: text(),
  coursesList: code(),
  educationLevel: code(),
  islamConversionDate: date(),
  profession: text(),
  requesterId: key(),
  registrationType: code(),
  requesterType: code(),
  time: code(),
  previousDocuments: plainList(),
  documents: plainList(),
  courses: plainList(),
  previousRegisteredCourses: plainList(),
}) {}

@Injectable({ providedIn: 'root' })
export class RegisterInSeminarClient extends client({
  ...sendAndRead('/registerinseminar', RegisterInSeminarRequestDetail, RegisterInSeminarRequest),
  ...correct('/registerinseminar', RegisterInSeminarReviewRequest),
  getTeacherAffairsSchedule: get(
    '/registerinseminar/courses/{courseConfigurationId}/all',
    list(RegisterInSeminarCourses),
  ),
}) {}
