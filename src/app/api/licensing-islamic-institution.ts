/*
 * Describes the licence application of an institution in two directions: one record for the
 * details that come back from the API and three records for the bodies that are sent. Groups of
 * properties that several bodies share are functions, and their results are spread into each
 * record, so a change in a group reaches every record that spreads it. The client at the end binds
 * these records to paths under one common prefix. The groups and records are evaluated while the
 * module loads, so each must stand above the code that uses it.
 */
import { Injectable } from '@angular/core';
import {
  client,
  code,
  dateMap,
  flag,
  id,
  listDefaultingToEmpty,
  number,
  plain,
  plainList,
  post,
  record,
  text,
  time,
} from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { CreateResult, documentMap, option, optionList } from './shared';

/** The numbers of employees of an institute, by gender, role and working period. */
const staffProperties = () => ({
  femaleAdministratorNumberMorning: number(),
  maleAdministratorNumberMorning: number(),
  femaleAdministratorNumberEvening: number(),
  maleAdministratorNumberEvening: number(),
  femaleAffiliaterNumberMorning: number(),
  maleAffiliateNumberMorning: number(),
  femaleAffiliaterNumberEvening: number(),
  maleAffiliateNumberEvening: number(),
});

/**
 * The choice fields use option() and optionList() here, while the request bodies below declare the
 * same names with code() and listDefaultingToEmpty(). A form filled from this record therefore has
 * to convert those values before it submits them. The staff numbers are the one group shared with
 * the bodies; the other fields are written out, so a new field in a shared group must be added
 * here by hand.
 */
export class LicensingIslamicInstitutionRequestDetail extends record({
  reviewComment: text(),
  mainRequestId: id(),
  id: id(),
  isRenewed: flag(),
  isCanceled: flag(),
  itemId: id(),
  permitNumber: text(),
  organizationCategory: option(),
  workingDays: optionList(),
  workingTime: optionList(),
  associateWorkingTime: optionList(),
  administratorWorkingTime: optionList(),
  workingStartTimeMorning: time(),
  workingStartTimeEvening: time(),
  workingEndTimeMorning: time(),
  workingEndTimeEvening: time(),
  ...staffProperties(),
  organizationOwner: text(),
  ownerNationality: option(),
  otherOwnerNationality: text(),
  ownerMobileNumber: text(),
  ownerEmail: text(),
  organizationManagerGuide: text(),
  managerGuideNationality: option(),
  otherManagerGuideNationality: text(),
  managerGuideMobileNumber: text(),
  managerGuideEmail: text(),
  buildingType: option(),
  buildingDescription: option(),
  region: text(),
  addressFax: text(),
  organizationPhoneNumber: text(),
  websiteSocialMedia: optionList(),
  url: text(),
  bankName: text(),
  locationNumber: text(),
  accountNumber: text(),
  annualBudget: number(),
  employeesTotalSalaries: number(),
  supportingCharities: text(),
  busesNumber: number(),
  rentAmount: number(),
  supportingGovernmentAgencies: text(),
  otherExpenses: text(),
  supportingCompaniesOrInstitutionsOther: text(),
  supportiveMerchantsAndPhilanthropists: text(),
  isFound: flag(),
  isApproved: flag(),
  canUpdate: flag(),
  documents: documentMap(),
}) {}

/** Defines a property that contains a working time. The form value is submitted unchanged. */
const formTime = () => plain<Date | string>();

/**
 * Owner, manager and building fields in the form in which they are submitted. The detail record
 * cannot reuse this group, because it declares the nationalities and building fields with option()
 * instead of code().
 */
const peopleProperties = () => ({
  organizationOwner: text(),
  ownerNationality: code(),
  otherOwnerNationality: text(),
  ownerMobileNumber: text(),
  ownerEmail: text(),
  organizationManagerGuide: text(),
  managerGuideNationality: code(),
  otherManagerGuideNationality: text(),
  managerGuideMobileNumber: text(),
  managerGuideEmail: text(),
  buildingType: code(),
  buildingDescription: code(),
  region: text(),
  addressFax: text(),
  organizationPhoneNumber: text(),
  websiteSocialMedia: listDefaultingToEmpty(),
});

/**
 * These fields have the same types in the detail record, which lists them itself. A field added
 * here reaches the three request bodies but not the details.
 */
const financeProperties = () => ({
  url: text(),
  bankName: text(),
  locationNumber: text(),
  accountNumber: text(),
  annualBudget: number(),
  employeesTotalSalaries: number(),
  supportingCharities: text(),
  busesNumber: number(),
  supportiveMerchantsAndPhilanthropists: text(),
  rentAmount: number(),
  supportingGovernmentAgencies: text(),
  otherExpenses: text(),
  supportingCompaniesOrInstitutionsOther: text(),
});

/**
 * Combines the three smaller groups with the remaining licence fields. The new application and the
 * cancellation spread the whole set; the correction body does not, so a field added directly here
 * must also be added there if corrections should carry it.
 */
const licenceProperties = () => ({
  organizationCategory: code(),
  workingDays: listDefaultingToEmpty(),
  workingStartTimeMorning: formTime(),
  workingEndTimeMorning: formTime(),
  workingStartTimeEvening: formTime(),
  workingEndTimeEvening: formTime(),
  ...staffProperties(),
  ...peopleProperties(),
  workingTime: listDefaultingToEmpty(),
  associateWorkingTime: listDefaultingToEmpty(),
  administratorWorkingTime: listDefaultingToEmpty(),
  ...financeProperties(),
  passportCopy: dateMap(),
  documents: listDefaultingToEmpty(),
  previousDocuments: plainList(),
});

/**
 * Adds the identifiers and the needed action to the shared licence fields. None of these four
 * names occurs in the spread group, so nothing is overwritten.
 */
export class LicensingIslamicInstitutionRequest extends record({
  mainRequestId: id(),
  requesterId: id(),
  accountId: id(),
  actionNeeded: code(),
  ...licenceProperties(),
}) {}

/**
 * Carries the same licence fields as licenceProperties() except previousDocuments, and has no
 * mainRequestId. That difference is why it spreads the smaller groups and repeats the rest instead
 * of spreading the full set.
 */
export class LicensingIslamicInstitutionReviewRequest extends record({
  actionNeeded: code(),
  organizationCategory: code(),
  workingDays: listDefaultingToEmpty(),
  workingStartTimeMorning: formTime(),
  workingStartTimeEvening: formTime(),
  workingEndTimeMorning: formTime(),
  workingEndTimeEvening: formTime(),
  ...staffProperties(),
  ...peopleProperties(),
  ...financeProperties(),
  requesterId: id(),
  accountId: id(),
  documents: listDefaultingToEmpty(),
  passportCopy: dateMap(),
  workingTime: listDefaultingToEmpty(),
  associateWorkingTime: listDefaultingToEmpty(),
  administratorWorkingTime: listDefaultingToEmpty(),
}) {}

/**
 * A cancellation carries the complete licence fields as well as the permit number and the reason,
 * not just a reference to the licence.
 */
export class LicensingIslamicInstitutionCancelRequest extends record({
  permitNumber: text(),
  mainRequestId: id(),
  cancellationReason: text(),
  actionNeeded: code(),
  requesterId: id(),
  accountId: id(),
  ...licenceProperties(),
}) {}

/**
 * The operations come from three sources that are merged into one object. If two sources define
 * the same name, the later one wins, so a name added here must not match one from the spread
 * helpers. The path prefix is repeated in each entry and has to be changed in all three together.
 */
@Injectable({ providedIn: 'root' })
export class LicensingIslamicInstitutionClient extends client({
  ...requestOperations(
    '/licensingislamicinstitution',
    LicensingIslamicInstitutionRequestDetail,
    LicensingIslamicInstitutionRequest,
  ),
  ...correctionOperation('/licensingislamicinstitution', LicensingIslamicInstitutionReviewRequest),
  cancelRequest: post('/licensingislamicinstitution/cancel', CreateResult, {
    body: LicensingIslamicInstitutionCancelRequest,
  }),
}) {}
