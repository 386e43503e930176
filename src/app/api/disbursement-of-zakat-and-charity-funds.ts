import { Injectable } from '@angular/core';
import { client, date, flag, get, key, post, record, text, value } from './core';
import { sendAndRead } from './request-operations';
import { documentMap, option, UpdateResult } from './shared';

export class DisbursementOfZakatAndCharityFundsRequestDetail extends record({
  requesterId: key(),
  customerId: key(),
  beneficiaryParty: text(),
  typeOfAssistance: option(),
  nameOfTheBeneficiary: text(),
  nameOfTheInitiativeProject: text(),
  reviewComment: text(),
  purpose: option(),
  otherPurpose: text(),
  note: text(),
  description: text(),
  gender: option(),
  idNumber: text(),
  nationality: option(),
  totalAmountRequested: text(),
  totalNumberOfBeneficiaries: text(),
  amountAllocatedToCitizens: text(),
  numberOfCitizenBeneficiaries: text(),
  theAmountAllocatedToNonCitizens: text(),
  numberOfNonCitizenBeneficiaries: text(),
  publicationDate: date(),
  documents: documentMap(),
  isApproved: flag(),
  isFound: flag(),
  id: key(),
  itemId: key(),
  status: option(),
  amountspent: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class DisbursementOfZakatAndCharityFundsClient extends client({
  ...sendAndRead('/disbursementofzakatandcharityfunds', DisbursementOfZakatAndCharityFundsRequestDetail),
  review: post('/disbursementofzakatandcharityfunds/review/{requestNumber}', UpdateResult),
  /** True, or no value at all. */
  getIfCanCreateAnewRequestOrNo: get(
    '/disbursementofzakatandcharityfunds/getifcancreateanewrequestorno',
    value<boolean>(),
  ),
}) {}
