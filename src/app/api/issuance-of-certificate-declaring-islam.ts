/*
 * Describes requests for a certificate that declares a person's conversion to Islam. The app loads
 * a detail record and sends one of two bodies, which share the fields about the conversion. Most
 * operations come from `requestOperations`, but the client declares the correction itself, with
 * its own path and body class. The classes are in the order in which the module needs them, with
 * the client last.
 */
import { Injectable } from '@angular/core';
import { client, code, date, flag, id, listDefaultingToEmpty, plainList, post, record, text } from './core';
import { requestOperations } from './request-operations';
import { applicantProperties, documentMap, option, UpdateResult } from './shared';

/**
 * Has both `addressInUae` and `address`, which are separate fields. Choices such as
 * `previousReligion`, `source` and `language` are options here and codes in the bodies, so a
 * loaded record has to be converted before it is sent.
 */
export class IssuanceOfCertificateDeclaringIslamRequestDetail extends record({
  reviewComment: text(),
  permitNumber: text(),
  mainRequestId: id(),
  id: id(),
  itemId: id(),
  createdOn: date(),
  idCardNumber: text(),
  passportNumber: text(),
  addressInUae: text(),
  previousReligion: option(),
  isRenewed: flag(),
  profession: text(),
  educationalQualifications: text(),
  source: option(),
  otherSourceOfKnowingIslam: text(),
  reasonOfIslamConversion: text(),
  sharingYourIslamConversionInMedia: option(),
  enrollingInReligiousProgram: option(),
  city: text(),
  requesterType: option(),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  language: option(),
  otherLanguage: text(),
  tel: text(),
  ...applicantProperties(),
  address: text(),
}) {}

/**
 * Holds what both bodies say about the conversion, including `documents`. Personal data such as
 * `fullName` and `nationality` is not in here, so a change to those fields has to be made in both
 * classes below.
 */
const conversionProperties = () => ({
  passportNumber: text(),
  addressInUae: text(),
  previousReligion: code(),
  profession: text(),
  educationalQualifications: text(),
  source: code(),
  otherSourceOfKnowingIslam: text(),
  reasonOfIslamConversion: text(),
  sharingYourIslamConversionInMedia: code(),
  enrollingInReligiousProgram: code(),
  city: text(),
  requesterType: code(),
  documents: listDefaultingToEmpty(),
});

/**
 * `actionNeeded` is a `code()` field here, while the requests for religious activities and
 * recruitments declare it as `text()`. Do not reuse a value from those forms unchanged.
 */
export class IssuanceOfCertificateDeclaringIslamRequest extends record({
  mainRequestId: id(),
  actionNeeded: code(),
  idCardNumber: text(),
  ...conversionProperties(),
  previousDocuments: plainList(),
  isContactDataFoundInToken: flag(),
  accountId: id(),
  language: code(),
  otherLanguage: text(),
  contactId: id(),
  firstName: text(),
  lastName: text(),
  gender: code(),
  dateOfBirth: date(),
  maritalStatus: code(),
  nationality: code(),
  email: text(),
  fullName: text(),
  tel: text(),
}) {}

/**
 * Leaves out `firstName`, `lastName`, `mainRequestId`, `actionNeeded` and `previousDocuments`, so
 * a correction carries the name only as `fullName`.
 */
export class IssuanceOfCertificateDeclaringIslamReviewRequest extends record({
  idCardNumber: text(),
  email: text(),
  ...conversionProperties(),
  fullName: text(),
  tel: text(),
  nationality: code(),
  gender: code(),
  maritalStatus: code(),
  dateOfBirth: date(),
  language: code(),
  otherLanguage: text(),
  contactId: id(),
  accountId: id(),
  isContactDataFoundInToken: flag(),
}) {}

/**
 * `reviewRequest` is written out instead of spread from `correctionOperation`, so a change to that
 * helper does not reach this client.
 */
@Injectable({ providedIn: 'root' })
export class IssuanceOfCertificateDeclaringIslamClient extends client({
  ...requestOperations(
    '/issuanceofcertificatedeclaringislam',
    IssuanceOfCertificateDeclaringIslamRequestDetail,
    IssuanceOfCertificateDeclaringIslamRequest,
  ),
  reviewRequest: post('/issuanceofcertificatedeclaringislam/review/{requetsNumber}', UpdateResult, {
    body: IssuanceOfCertificateDeclaringIslamReviewRequest,
  }),
}) {}
