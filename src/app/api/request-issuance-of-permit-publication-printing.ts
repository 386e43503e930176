import { Injectable } from '@angular/core';
import { client, date, flag, key, nothing, number, plain, record, recordList, remove, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { documentMap, option } from './shared';

export class RequestIssuanceOfPermitPublicationPrintingScientificArticle extends record({
  id: key(),
  itemId: key(),
  requestId: key(),
  authorPublisher: text(),
  articleTitle: text(),
  isNew: flag(),
  author: text(),
  detective: text(),
  yearOfPublication: text(),
  language: option(),
  measurement: text(),
  numberOfPages: number(),
}) {}

export class RequestIssuanceOfPermitPublicationPrintingRequestDetail extends record({
  id: key(),
  itemId: key(),
  authorMaterialType: option(),
  authorOtherArticleType: text(),
  placeOfPublicationEmirate: text(),
  createdOn: date(),
  requesterId: key(),
  customerId: key(),
  otherArticleType: text(),
  permitNumber: text(),
  receivedByHand: flag(),
  requesterNote: text(),
  requestType: option(),
  status: option(),
  documents: documentMap(),
  scientificArticle: recordList(() => RequestIssuanceOfPermitPublicationPrintingScientificArticle),
  isFound: flag(),
  isApproved: flag(),
  reviewComment: text(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestIssuanceOfPermitPublicationPrintingClient extends client({
  ...sendAndRead(
    '/requestissuanceofpermitpublicationprinting',
    RequestIssuanceOfPermitPublicationPrintingRequestDetail,
  ),
  ...correct('/requestissuanceofpermitpublicationprinting'),
  deleteScientificArticlet: remove('/requestissuanceofpermitpublicationprinting/delete', nothing, { query: ['id'] }),
}) {}
