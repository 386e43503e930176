import { Injectable } from '@angular/core';
import { client, code, date, flag, key, plain, record, text } from './core';
import { firstParty, secondParty } from './new-masjid-worker-contract';
import { correct, sendAndRead } from './request-operations';
import { option } from './shared';

export class TerminateMasjidWorkerContractRequestDetail extends record({
  id: key(),
  requesterId: key(),
  mosque: option(),
  region: option(),
  secondParty: text(),
  itemId: key(),
  plotNumber: text(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  terminationDate: date(),
  terminationReason: text(),
  ...secondParty(option()),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  reviewComment: text(),
  statusCode: plain(),
}) {}

export class TerminateMasjidWorkerContractReviewRequest extends record({
  id: key(),
  requesterId: key(),
  mosque: code(),
  region: code(),
  secondParty: text(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  terminationDate: date(),
  terminationReason: text(),
  ...secondParty(code()),
  plotNumber: text(),
  ...firstParty(),
}) {}

@Injectable({ providedIn: 'root' })
export class TerminateMasjidWorkerContractClient extends client({
  ...sendAndRead('/terminatemasjidworkercontract', TerminateMasjidWorkerContractRequestDetail),
  ...correct('/terminatemasjidworkercontract', TerminateMasjidWorkerContractReviewRequest),
}) {}
