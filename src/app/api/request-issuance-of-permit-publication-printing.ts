import { Injectable } from '@angular/core';
import { client, date, flag, id, noResult, number, plain, record, recordList, remove, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { documentMap, option } from './shared';

export class RequestIssuanceOfPermitPublicationPrintingScientificArticle extends record({
  id: id(),
  itemId: id(),
  requestId: id(),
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
  id: id(),
  itemId: id(),
  authorMaterialType: option(),
  authorOtherArticleType: text(),
  placeOfPublicationEmirate: text(),
  createdOn: date(),
  requesterId: id(),
  customerId: id(),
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
  ...requestOperations(
    '/requestissuanceofpermitpublicationprinting',
    RequestIssuanceOfPermitPublicationPrintingRequestDetail,
  ),
  ...correctionOperation('/requestissuanceofpermitpublicationprinting'),
  deleteScientificArticlet: remove('/requestissuanceofpermitpublicationprinting/delete', noResult, { query: ['id'] }),
}) {}
