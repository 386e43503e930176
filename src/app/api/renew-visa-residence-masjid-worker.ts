/*
 * Declares the shapes and the client for residence visa renewals under
 * `/renewvisaresidencemasjidworker`. The fields about the parties come from the helpers of the
 * mosque worker contract, so a change there reaches these shapes as well.
 */
import { Injectable } from '@angular/core';
import { client, code, date, flag, id, listDefaultingToEmpty, plain, record, text } from './core';
import { firstPartyProperties, secondPartyProperties } from './new-masjid-worker-contract';
import { correctionOperation, requestOperations } from './request-operations';
import { documentMap, option } from './shared';

export class RenewVisaResidenceMasjidWorkerRequestDetail extends record({
  id: id(),
  requesterId: id(),
  region: option(),
  mosque: option(),
  secondParty: text(),
  itemId: id(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  /** The person whose residence visa is renewed: 266990000 is the mosque worker, 266990001 is a family member. */
  residenceRenewalfor: option(),
  documents: documentMap(),
  ...secondPartyProperties(option()),
  plotNumber: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  reviewComment: text(),
}) {}

/**
 * `secondPartyProperties` is called with `code()` here and with `option()` in the detail, which
 * gives the same helper fields a different kind. `firstPartyProperties` is spread into this shape
 * but not into the detail, so a loaded detail doesn't declare those fields as a group. As the last
 * spread, it wins over equal keys above it.
 */
export class RenewVisaResidenceMasjidWorkerReviewRequest extends record({
  id: id(),
  requesterId: id(),
  mosque: code(),
  region: code(),
  secondParty: text(),
  mosqueJoiningDate: date(),
  monthlyIncome: code(),
  residenceRenewalfor: code(),
  documents: listDefaultingToEmpty(),
  ...secondPartyProperties(code()),
  plotNumber: text(),
  ...firstPartyProperties(),
}) {}

@Injectable({ providedIn: 'root' })
export class RenewVisaResidenceMasjidWorkerClient extends client({
  ...requestOperations('/renewvisaresidencemasjidworker', RenewVisaResidenceMasjidWorkerRequestDetail),
  ...correctionOperation('/renewvisaresidencemasjidworker', RenewVisaResidenceMasjidWorkerReviewRequest),
}) {}
