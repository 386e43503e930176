import { Injectable } from '@angular/core';
import { client, code, date, emptyList, flag, key, plainList, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { applicant, documentMap, option } from './shared';

export class CertificateForAnAuthorityRequestDetail extends record({
  mainRequestId: key(),
  id: key(),
  itemId: key(),
  accountNumber: text(),
  address: text(),
  bankName: text(),
  details: text(),
  idNumber: text(),
  islamConversionDate: date(),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  canUpdate: flag(),
  reviewComment: text(),
  isRenewed: flag(),
  targetAuthority: option(),
  ...applicant(),
  passportNumber: text(),
}) {}

export class CertificateForAnAuthorityRequest extends record({
  actionNeeded: code(),
  mainRequestId: key(),
  accountNumber: text(),
  address: text(),
  bankName: text(),
  details: text(),
  idNumber: text(),
  islamConversionDate: date(),
  documents: emptyList(),
  previousDocuments: plainList(),
  requesterId: key(),
  customerId: key(),
  dateOfBirth: date(),
  gender: code(),
  maritalStatus: code(),
  targetAuthority: code(),
}) {}

export class CertificateForAnAuthorityReviewRequest extends record({
  accountNumber: text(),
  customerId: key(),
  address: text(),
  bankName: text(),
  details: text(),
  idNumber: text(),
  requesterId: key(),
  islamConversionDate: date(),
  documents: emptyList(),
  previousDocuments: plainList(),
  targetAuthority: code(),
}) {}

@Injectable({ providedIn: 'root' })
export class CertificateForAnAuthorityClient extends client({
  ...sendAndRead(
    '/certificateforanauthority',
    CertificateForAnAuthorityRequestDetail,
    CertificateForAnAuthorityRequest,
  ),
  ...correct('/certificateforanauthority', CertificateForAnAuthorityReviewRequest),
}) {}
