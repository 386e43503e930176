import { Injectable } from '@angular/core';
import { client, code, date, emptyList, flag, key, Member, plain, post, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { documentMap, option, UpdateResult } from './shared';

/** The mosque worker: read with his nationality as a choice, sent with its code. */
export const secondParty = <T>(nationality: Member<T>) => ({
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

/** The donor. */
export const firstParty = () => ({
  postOfficeBoxOfRequester: text(),
  addressOfRequester: text(),
  passportNumber: text(),
  idNumber: text(),
});

export class NewMasjidWorkerContractRequestDetail extends record({
  id: key(),
  requesterId: key(),
  region: option(),
  mosque: option(),
  secondParty: text(),
  itemId: key(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  requestType: option(),
  statusReason: option(),
  documents: documentMap(),
  ...secondParty(option()),
  plotNumber: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  reviewComment: text(),
  statusCode: plain(),
}) {}

export class NewMasjidWorkerContractReviewRequest extends record({
  id: key(),
  requesterId: key(),
  region: code(),
  mosque: code(),
  secondParty: text(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  requestType: code(),
  documents: emptyList(),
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
  ...firstParty(),
}) {}

/** Replaces the contract document of a request by the signed one. */
export class NewMasjidWorkerContractAttachmentsRequest extends record({
  requesterId: key(),
  documents: emptyList(),
}) {}

@Injectable({ providedIn: 'root' })
export class NewMasjidWorkerContractClient extends client({
  ...sendAndRead('/newmasjidworkercontract', NewMasjidWorkerContractRequestDetail),
  ...correct('/newmasjidworkercontract', NewMasjidWorkerContractReviewRequest),
  returnToCorrectionByStatusCodeResult: post(
    '/newmasjidworkercontract/reviewbystatuscoderesult/{requestNumber}',
    UpdateResult,
  ),
  updateAttachement: post('/newmasjidworkercontract/updateattachement/{requestNumber}', UpdateResult, {
    body: NewMasjidWorkerContractAttachmentsRequest,
  }),
}) {}
