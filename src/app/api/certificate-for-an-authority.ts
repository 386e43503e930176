import { Injectable } from '@angular/core';
import { client, code, date, flag, id, listDefaultingToEmpty, plainList, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { applicantProperties, documentMap, option } from './shared';

export class CertificateForAnAuthorityRequestDetail extends record({
  mainRequestId: id(),
  id: id(),
  itemId: id(),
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
  ...applicantProperties(),
  passportNumber: text(),
}) {}

export class CertificateForAnAuthorityRequest extends record({
  actionNeeded: code(),
  mainRequestId: id(),
  accountNumber: text(),
  address: text(),
  bankName: text(),
  details: text(),
  idNumber: text(),
  islamConversionDate: date(),
  documents: listDefaultingToEmpty(),
  previousDocuments: plainList(),
  requesterId: id(),
  customerId: id(),
  dateOfBirth: date(),
  gender: code(),
  maritalStatus: code(),
  targetAuthority: code(),
}) {}

export class CertificateForAnAuthorityReviewRequest extends record({
  accountNumber: text(),
  customerId: id(),
  address: text(),
  bankName: text(),
  details: text(),
  idNumber: text(),
  requesterId: id(),
  islamConversionDate: date(),
  documents: listDefaultingToEmpty(),
  previousDocuments: plainList(),
  targetAuthority: code(),
}) {}

@Injectable({ providedIn: 'root' })
export class CertificateForAnAuthorityClient extends client({
  ...requestOperations(
    '/certificateforanauthority',
    CertificateForAnAuthorityRequestDetail,
    CertificateForAnAuthorityRequest,
  ),
  ...correctionOperation('/certificateforanauthority', CertificateForAnAuthorityReviewRequest),
}) {}
