/*
 * Declares the shapes and the client for course registrations under `/registerinseminar`.
 * Submission, correction and reading have a shape each, because they differ in how they hold
 * courses and documents. The client passes the first and last to the shared request operations and
 * the second to the correction operation, and adds a schedule lookup that returns courses.
 */
import { Injectable } from '@angular/core';
import {
  client,
  code,
  date,
  flag,
  get,
  id,
  list,
  listDefaultingToEmpty,
  plainList,
  record,
  recordList,
  text,
} from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { applicantProperties, documentMap, option, optionList } from './shared';

/** A course for which the user can register. */
export class RegisterInSeminarCourses extends record({
  courseAttendeeId: id(),
  courseId: id(),
  courseConfigurationId: id(),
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

/**
 * The position of the spread matters: a key from `applicantProperties()` replaces an equal key
 * above it, while `passportNumber` below it takes precedence over one from the spread. The courses
 * are full records here but a plain list in the two request shapes.
 */
export class RegisterInSeminarRequestDetail extends record({
  reviewComment: text(),
  mainRequestId: id(),
  id: id(),
  itemId: id(),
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
  ...applicantProperties(),
  passportNumber: text(),
}) {}

/**
 * Compared with the correction shape, this one adds `dateOfBirth`, `gender` and
 * `isContactDataFoundInToken`. New `documents` and `previousDocuments` are separate lists, so
 * files that were handed in earlier don't belong among the new ones.
 */
export class RegisterInSeminarRequest extends record({
  address: text(),
  coursesList: code(),
  educationLevel: code(),
  islamConversionDate: date(),
  profession: text(),
  registrationType: code(),
  requesterType: code(),
  time: code(),
  documents: listDefaultingToEmpty(),
  previousDocuments: plainList(),
  requesterId: id(),
  isContactDataFoundInToken: flag(),
  dateOfBirth: date(),
  gender: code(),
  courses: plainList(),
}) {}

/**
 * `previousRegisteredCourses` stands next to `courses`, which keeps the earlier selection apart
 * from the current one. There is no `id` field; `requesterId` is the one ID in this shape.
 */
export class RegisterInSeminarReviewRequest extends record({
  address: text(),
  coursesList: code(),
  educationLevel: code(),
  islamConversionDate: date(),
  profession: text(),
  requesterId: id(),
  registrationType: code(),
  requesterType: code(),
  time: code(),
  previousDocuments: plainList(),
  documents: plainList(),
  courses: plainList(),
  previousRegisteredCourses: plainList(),
}) {}

/**
 * `requestOperations` takes a third argument here, the submission shape. The schedule path needs
 * the `courseConfigurationId` of a course, not its `courseId` or `courseAttendeeId`, and its
 * result is a list of the same course records.
 */
@Injectable({ providedIn: 'root' })
export class RegisterInSeminarClient extends client({
  ...requestOperations('/registerinseminar', RegisterInSeminarRequestDetail, RegisterInSeminarRequest),
  ...correctionOperation('/registerinseminar', RegisterInSeminarReviewRequest),
  getTeacherAffairsSchedule: get(
    '/registerinseminar/courses/{courseConfigurationId}/all',
    list(RegisterInSeminarCourses),
  ),
}) {}
