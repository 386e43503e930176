import { Injectable } from '@angular/core';
import { client, code, date, emptyList, flag, key, plainList, post, record, text } from './core';
import { sendAndRead } from './request-operations';
import { applicant, documentMap, option, UpdateResult } from './shared';

export class IssuanceOfCertificateDeclaringIslamRequestDetail extends record({
  reviewComment: text(),
  permitNumber: text(),
  mainRequestId: key(),
  id: key(),
  itemId: key(),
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
  ...applicant(),
  address: text(),
}) {}

const conversion = () => ({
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
  documents: emptyList(),
});

export class IssuanceOfCertificateDeclaringIslamRequest extends record({
  mainRequestId: key(),
  actionNeeded: code(),
  idCardNumber: text(),
  ...conversion(),
  previousDocuments: plainList(),
  isContactDataFoundInToken: flag(),
  accountId: key(),
  language: code(),
  otherLanguage: text(),
  contactId: key(),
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

export class IssuanceOfCertificateDeclaringIslamReviewRequest extends record({
  idCardNumber: text(),
  email: text(),
  ...conversion(),
  fullName: text(),
  tel: text(),
  nationality: code(),
  gender: code(),
  maritalStatus: code(),
  dateOfBirth: date(),
  language: code(),
  otherLanguage: text(),
  contactId: key(),
  accountId: key(),
  isContactDataFoundInToken: flag(),
}) {}

@Injectable({ providedIn: 'root' })
export class IssuanceOfCertificateDeclaringIslamClient extends client({
  ...sendAndRead(
    '/issuanceofcertificatedeclaringislam',
    IssuanceOfCertificateDeclaringIslamRequestDetail,
    IssuanceOfCertificateDeclaringIslamRequest,
  ),
  reviewRequest: post('/issuanceofcertificatedeclaringislam/review/{requetsNumber}', UpdateResult, {
    body: IssuanceOfCertificateDeclaringIslamReviewRequest,
  }),
}) {}
