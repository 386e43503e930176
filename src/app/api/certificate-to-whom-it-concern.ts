import { Injectable } from '@angular/core';
import { client, date, flag, key, plain, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { applicant, documentMap, option } from './shared';

export class CertificateToWhomItConcernRequestDetail extends record({
  itemId: key(),
  id: key(),
  serviceName: text(),
  permitNumber: text(),
  address: text(),
  islamConversionDate: date(),
  certificateType: option(),
  requestType: option(),
  submissionDate: date(),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  passportNumber: text(),
  idNumber: text(),
  reviewComment: text(),
  isRenewed: flag(),
  ...applicant(),
}) {}

@Injectable({ providedIn: 'root' })
export class CertificateToWhomItConcernClient extends client({
  ...sendAndRead('/certificatetowhomitconcern', CertificateToWhomItConcernRequestDetail),
  ...correct('/certificatetowhomitconcern'),
}) {}
