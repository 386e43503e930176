import { Injectable } from '@angular/core';
import { client, date, flag, id, plain, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { applicantProperties, documentMap, option } from './shared';

export class CertificateToWhomItConcernRequestDetail extends record({
  itemId: id(),
  id: id(),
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
  ...applicantProperties(),
}) {}

@Injectable({ providedIn: 'root' })
export class CertificateToWhomItConcernClient extends client({
  ...requestOperations('/certificatetowhomitconcern', CertificateToWhomItConcernRequestDetail),
  ...correctionOperation('/certificatetowhomitconcern'),
}) {}
