import { Injectable } from '@angular/core';
import {
  client,
  code,
  dateMap,
  emptyList,
  flag,
  key,
  number,
  plain,
  plainList,
  post,
  record,
  text,
  time,
} from './core';
import { correct, sendAndRead } from './request-operations';
import { CreateResult, documentMap, option, optionList } from './shared';

/** How many people work at which time of the day. */
const staff = () => ({
  femaleAdministratorNumberMorning: number(),
  maleAdministratorNumberMorning: number(),
  femaleAdministratorNumberEvening: number(),
  maleAdministratorNumberEvening: number(),
  femaleAffiliaterNumberMorning: number(),
  maleAffiliateNumberMorning: number(),
  femaleAffiliaterNumberEvening: number(),
  maleAffiliateNumberEvening: number(),
});

export class LicensingIslamicInstitutionRequestDetail extends record({
  reviewComment: text(),
  mainRequestId: key(),
  id: key(),
  isRenewed: flag(),
  isCanceled: flag(),
  itemId: key(),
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
  ...staff(),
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

/** The working times of a body are the dates of the form. */
const formTime = () => plain<Date | string>();

const people = () => ({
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
  websiteSocialMedia: emptyList(),
});

const finances = () => ({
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

const licence = () => ({
  organizationCategory: code(),
  workingDays: emptyList(),
  workingStartTimeMorning: formTime(),
  workingEndTimeMorning: formTime(),
  workingStartTimeEvening: formTime(),
  workingEndTimeEvening: formTime(),
  ...staff(),
  ...people(),
  workingTime: emptyList(),
  associateWorkingTime: emptyList(),
  administratorWorkingTime: emptyList(),
  ...finances(),
  passportCopy: dateMap(),
  documents: emptyList(),
  previousDocuments: plainList(),
});

export class LicensingIslamicInstitutionRequest extends record({
  mainRequestId: key(),
  requesterId: key(),
  accountId: key(),
  actionNeeded: code(),
  ...licence(),
}) {}

export class LicensingIslamicInstitutionReviewRequest extends record({
  actionNeeded: code(),
  organizationCategory: code(),
  workingDays: emptyList(),
  workingStartTimeMorning: formTime(),
  workingStartTimeEvening: formTime(),
  workingEndTimeMorning: formTime(),
  workingEndTimeEvening: formTime(),
  ...staff(),
  ...people(),
  ...finances(),
  requesterId: key(),
  accountId: key(),
  documents: emptyList(),
  passportCopy: dateMap(),
  workingTime: emptyList(),
  associateWorkingTime: emptyList(),
  administratorWorkingTime: emptyList(),
}) {}

export class LicensingIslamicInstitutionCancelRequest extends record({
  permitNumber: text(),
  mainRequestId: key(),
  cancellationReason: text(),
  actionNeeded: code(),
  requesterId: key(),
  accountId: key(),
  ...licence(),
}) {}

@Injectable({ providedIn: 'root' })
export class LicensingIslamicInstitutionClient extends client({
  ...sendAndRead(
    '/licensingislamicinstitution',
    LicensingIslamicInstitutionRequestDetail,
    LicensingIslamicInstitutionRequest,
  ),
  ...correct('/licensingislamicinstitution', LicensingIslamicInstitutionReviewRequest),
  cancelRequest: post('/licensingislamicinstitution/cancel', CreateResult, {
    body: LicensingIslamicInstitutionCancelRequest,
  }),
}) {}
