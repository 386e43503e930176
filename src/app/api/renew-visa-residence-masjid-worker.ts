import { Injectable } from '@angular/core';
import { client, code, date, emptyList, flag, key, plain, record, text } from './core';
import { firstParty, secondParty } from './new-masjid-worker-contract';
import { correct, sendAndRead } from './request-operations';
import { documentMap, option } from './shared';

export class RenewVisaResidenceMasjidWorkerRequestDetail extends record({
  id: key(),
  requesterId: key(),
  region: option(),
  mosque: option(),
  secondParty: text(),
  itemId: key(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  /** 266990000: the worker's own residence, 266990001: his family's. */
  residenceRenewalfor: option(),
  documents: documentMap(),
  ...secondParty(option()),
  plotNumber: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  reviewComment: text(),
}) {}

export class RenewVisaResidenceMasjidWorkerReviewRequest extends record({
  id: key(),
  requesterId: key(),
  mosque: code(),
  region: code(),
  secondParty: text(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  residenceRenewalfor: code(),
  documents: emptyList(),
  ...secondParty(code()),
  plotNumber: text(),
  ...firstParty(),
}) {}

@Injectable({ providedIn: 'root' })
export class RenewVisaResidenceMasjidWorkerClient extends client({
  ...sendAndRead('/renewvisaresidencemasjidworker', RenewVisaResidenceMasjidWorkerRequestDetail),
  ...correct('/renewvisaresidencemasjidworker', RenewVisaResidenceMasjidWorkerReviewRequest),
}) {}
