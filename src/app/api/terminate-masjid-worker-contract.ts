import { Injectable } from '@angular/core';
import { client, code, date, flag, id, plain, record, text } from './core';
import { firstPartyProperties, secondPartyProperties } from './new-masjid-worker-contract';
import { correctionOperation, requestOperations } from './request-operations';
import { option } from './shared';

export class TerminateMasjidWorkerContractRequestDetail extends record({
  id: id(),
  requesterId: id(),
  mosque: option(),
  region: option(),
  secondParty: text(),
  itemId: id(),
  plotNumber: text(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  terminationDate: date(),
  terminationReason: text(),
  ...secondPartyProperties(option()),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  reviewComment: text(),
  statusCode: plain(),
}) {}

export class TerminateMasjidWorkerContractReviewRequest extends record({
  id: id(),
  requesterId: id(),
  mosque: code(),
  region: code(),
  secondParty: text(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  terminationDate: date(),
  terminationReason: text(),
  ...secondPartyProperties(code()),
  plotNumber: text(),
  ...firstPartyProperties(),
}) {}

@Injectable({ providedIn: 'root' })
export class TerminateMasjidWorkerContractClient extends client({
  ...requestOperations('/terminatemasjidworkercontract', TerminateMasjidWorkerContractRequestDetail),
  ...correctionOperation('/terminatemasjidworkercontract', TerminateMasjidWorkerContractReviewRequest),
}) {}
