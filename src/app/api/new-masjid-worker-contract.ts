/*
 * Models the contract between a donor and a mosque worker from the request through corrections to
 * the signed document. Exported functions provide the fields of the two parties, and the caller
 * chooses how the nationality is represented. The client combines the shared operations with two
 * updates of its own, which address the request by its number in the path.
 */
import { Injectable } from '@angular/core';
import { client, code, date, flag, id, listDefaultingToEmpty, plain, post, record, RecordProperty, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { documentMap, option, UpdateResult } from './shared';

/** Returns the properties of the mosque worker, who is the second party of the contract. */
export const secondPartyProperties = <T>(nationality: RecordProperty<T>) => ({
  idNumberForSecondParty: text(),
  passportNumberForSecondParty: text(),
  postOfficeBoxOfSecondParty: text(),
  nationalityOfSecondParty: nationality,
  otherNationalityOfSecondParty: text(),
  addressOfSecondParty: text(),
  mobileNumberOfSecondParty: text(),
  emailOfSecondParty: text(),
  jobTitleOfSecondParty: text(),
});

/** Returns the properties of the donor, who is the first party of the contract. */
export const firstPartyProperties = () => ({
  postOfficeBoxOfRequester: text(),
  addressOfRequester: text(),
  passportNumber: text(),
  idNumber: text(),
});

/**
 * Passes option() for the nationality of the worker, matching the other choice fields of this
 * record. The fields of the first party are not part of the details, although the correction body
 * includes them.
 */
export class NewMasjidWorkerContractRequestDetail extends record({
  id: id(),
  requesterId: id(),
  region: option(),
  mosque: option(),
  secondParty: text(),
  itemId: id(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  requestType: option(),
  statusReason: option(),
  documents: documentMap(),
  ...secondPartyProperties(option()),
  plotNumber: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  reviewComment: text(),
  statusCode: plain(),
}) {}

/**
 * Lists the nine fields of the second party itself, with the nationality as code(), instead of
 * calling secondPartyProperties(). A field added to that function must therefore be added here
 * too. Region, mosque and request type also change from option() in the details to code() here.
 */
export class NewMasjidWorkerContractReviewRequest extends record({
  id: id(),
  requesterId: id(),
  region: code(),
  mosque: code(),
  secondParty: text(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  requestType: code(),
  documents: listDefaultingToEmpty(),
  passportNumberForSecondParty: text(),
  idNumberForSecondParty: text(),
  postOfficeBoxOfSecondParty: text(),
  nationalityOfSecondParty: code(),
  addressOfSecondParty: text(),
  mobileNumberOfSecondParty: text(),
  emailOfSecondParty: text(),
  jobTitleOfSecondParty: text(),
  plotNumber: text(),
  otherNationalityOfSecondParty: text(),
  ...firstPartyProperties(),
}) {}

/** The request body with the signed contract, which replaces the unsigned contract. */
export class NewMasjidWorkerContractAttachmentsRequest extends record({
  requesterId: id(),
  documents: listDefaultingToEmpty(),
}) {}

/**
 * The two operations written out here need a requestNumber for their path and return an
 * UpdateResult. Only updateAttachement declares a body type, which limits the submitted fields to
 * the requester and the documents.
 */
@Injectable({ providedIn: 'root' })
export class NewMasjidWorkerContractClient extends client({
  ...requestOperations('/newmasjidworkercontract', NewMasjidWorkerContractRequestDetail),
  ...correctionOperation('/newmasjidworkercontract', NewMasjidWorkerContractReviewRequest),
  returnToCorrectionByStatusCodeResult: post(
    '/newmasjidworkercontract/reviewbystatuscoderesult/{requestNumber}',
    UpdateResult,
  ),
  updateAttachement: post('/newmasjidworkercontract/updateattachement/{requestNumber}', UpdateResult, {
    body: NewMasjidWorkerContractAttachmentsRequest,
  }),
}) {}
