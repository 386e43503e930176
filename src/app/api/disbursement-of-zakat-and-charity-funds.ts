/*
 * Defines the detail record of a request to distribute zakat or charity funds and the API client
 * for such requests. `requestOperations` supplies the common operations from the base path and the
 * detail class, and the client adds two endpoints under the same path. The detail class has to
 * stay above the client, because the client's base class is built from it while the module loads.
 */
import { Injectable } from '@angular/core';
import { client, date, flag, get, id, post, record, text, value } from './core';
import { requestOperations } from './request-operations';
import { documentMap, option, UpdateResult } from './shared';

/**
 * The amounts and the numbers of beneficiaries are `text()` fields, not `number()` fields, so
 * convert them before any calculation.
 */
export class DisbursementOfZakatAndCharityFundsRequestDetail extends record({
  requesterId: id(),
  customerId: id(),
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
  id: id(),
  itemId: id(),
  status: option(),
  amountspent: text(),
}) {}

/**
 * The base path appears three times here, so a changed path needs three edits. The two own
 * operations come after the spread and would replace inherited ones of the same name.
 */
@Injectable({ providedIn: 'root' })
export class DisbursementOfZakatAndCharityFundsClient extends client({
  ...requestOperations('/disbursementofzakatandcharityfunds', DisbursementOfZakatAndCharityFundsRequestDetail),
  review: post('/disbursementofzakatandcharityfunds/review/{requestNumber}', UpdateResult),
  /** Returns true if the organisation may submit another request, otherwise null. */
  getIfCanCreateAnewRequestOrNo: get(
    '/disbursementofzakatandcharityfunds/getifcancreateanewrequestorno',
    value<boolean>(),
  ),
}) {}
