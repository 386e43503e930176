/*
 * Declares the shapes and the client for registrations under
 * `/registrationforthedepartmentsinitiatives`. The client offers the shared request operations and
 * a lookup of the initiatives, but no correction operation. An initiative carries the flag
 * `needSchoolName`, and the request has a matching `schoolName` field.
 */
import { Injectable } from '@angular/core';
import { client, code, date, flag, get, id, list, nested, record, text } from './core';
import { requestOperations } from './request-operations';
import { documentMap, option } from './shared';

/**
 * The coordinates are text here, whereas the location of a tent permit declares them as numbers.
 * Convert them before calculating or before sharing code between the two.
 */
export class RegistrationForTheDepartmentsInitiativesLocation extends record({
  long: text(),
  lat: text(),
  address: text(),
}) {}

/**
 * Two people can appear in one request: `fullName`, `gender`, `nationality` and `dateOfBirth` have
 * counterparts that start with `student`. Take care not to mix the two sets when filling a form.
 */
export class RegistrationForTheDepartmentsInitiativesRequestDetail extends record({
  requesterId: id(),
  customerId: id(),
  fullName: text(),
  nationality: option(),
  gender: option(),
  mobileNumber: text(),
  emailAddress: text(),
  dateOfBirth: date(),
  typeOfRelationship: text(),
  studentRequesterFullName: text(),
  studentNationality: option(),
  studentGender: option(),
  studentDateOfBirth: date(),
  educationLevel: option(),
  theApplicantWishesToRegister: option(),
  initiatives: option(),
  doesParticipantSufferFromAnyOfDisability: option(),
  indicateTheTypeOfDisability: text(),
  doesTheParticipantSufferFromAnyDiseases: option(),
  indicateTheTypeOfDisease: text(),
  documents: documentMap(),
  isApproved: flag(),
  isFound: flag(),
  reviewComment: text(),
  id: id(),
  itemId: id(),
  location: nested(() => RegistrationForTheDepartmentsInitiativesLocation),
  status: option(),
  schoolName: text(),
  idNumber: text(),
}) {}

/** An initiative of the department for which users can register. */
export class RegistrationForTheDepartmentsInitiativesItem extends record({
  value: code(),
  label: text(),
  needSchoolName: flag(),
}) {}

/**
 * `getLookups` returns a bare list, not a page, and unlike the mosque category lookup of the
 * recitals it isn't marked as cacheable.
 */
@Injectable({ providedIn: 'root' })
export class RegistrationForTheDepartmentsInitiativesClient extends client({
  ...requestOperations(
    '/registrationforthedepartmentsinitiatives',
    RegistrationForTheDepartmentsInitiativesRequestDetail,
  ),
  getLookups: get(
    '/registrationforthedepartmentsinitiatives/getlookups',
    list(RegistrationForTheDepartmentsInitiativesItem),
  ),
}) {}
