import { Injectable } from '@angular/core';
import {
  client,
  code,
  codeList,
  date,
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
import { applicant, documentMap, option, optionList } from './shared';

export class EstablishReligiousActivityRequestDetail extends record({
  reviewComment: text(),
  mainRequestId: key(),
  id: key(),
  itemId: key(),
  createdOn: date(),
  permitNumber: text(),
  cancellationReason: text(),
  guideName: text(),
  activityType: option(),
  otherActivityType: text(),
  activityTitle: text(),
  activityLanguage: option(),
  otherActivityLanguage: text(),
  aboutTheActivity: text(),
  lecturersName: text(),
  activityPlace: option(),
  otherPlace: text(),
  region: option(),
  mosqueNameNumber: option(),
  activityStartDate: date(),
  activityEndDate: date(),
  activityDays: optionList(),
  activityStartTime: time(),
  activityEndTime: time(),
  activitySubscriptionFees: option(),
  subscriptionFees: number(),
  attendeesGender: option(),
  invitationType: option(),
  advertisementType: optionList(),
  otherAdvertisementType: text(),
  specifySocialMedia: text(),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  isRenewed: flag(),
  canUpdate: flag(),
  statusCode: plain(),
  invitationTo: text(),
  ...applicant(),
  passportNumber: text(),
  address: text(),
}) {}

const activity = () => ({
  aboutTheActivity: text(),
  actionNeeded: text(),
  activityDays: emptyList(),
  activityEndDate: date(),
  activityEndTime: text(),
  activityLanguage: code(),
  activityPlace: code(),
  activityStartDate: date(),
  activityStartTime: text(),
  activitySubscriptionFees: code(),
  activityTitle: text(),
  activityType: code(),
  advertisementType: emptyList(),
  attendeesGender: code(),
  guideName: text(),
  invitationTo: text(),
  invitationType: code(),
  lecturersName: text(),
  mosqueNameNumber: code(),
  otherActivityLanguage: text(),
  otherActivityType: text(),
  otherAdvertisementType: text(),
  otherPlace: text(),
  region: code(),
  specifySocialMedia: text(),
  subscriptionFees: number(),
});

export class EstablishReligiousActivityRequest extends record({
  id: key(),
  mainRequestId: key(),
  ...activity(),
  documents: emptyList(),
  previousDocuments: plainList(),
  requesterId: key(),
  accountId: key(),
}) {}

export class EstablishReligiousActivityReviewRequest extends record({
  requesterId: key(),
  accountId: key(),
  id: key(),
  ...activity(),
  documents: emptyList(),
}) {}

/** Asks whether a mosque is free. */
export class EstablishReligiousActivityFilter extends record({
  mosqueNameNumber: code(),
  activityStartTime: text(),
  id: key(),
  activityEndTime: text(),
  activityStartDate: date(),
  activityEndDate: date(),
  activityDays: codeList(),
}) {}

export class EstablishReligiousActivityResult extends record({
  /** True when the mosque is taken. */
  mosqueIsAvailable: flag(),
  errorMessage: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class EstablishReligiousActivityClient extends client({
  ...sendAndRead(
    '/establishreligiousactivity',
    EstablishReligiousActivityRequestDetail,
    EstablishReligiousActivityRequest,
  ),
  ...correct('/establishreligiousactivity', EstablishReligiousActivityReviewRequest),
  mosqueAvailabity: post('/establishreligiousactivity/getmosqueavailabity', EstablishReligiousActivityResult, {
    body: EstablishReligiousActivityFilter,
  }),
}) {}
