/*
 * Describes requests for permission to hold a religious activity and checks whether a mosque is
 * booked at the wanted time. Loaded requests arrive as a detail record with options, whereas the
 * two request bodies carry codes for the same choices. One function supplies the fields that both
 * bodies share. The client combines the common request operations, the correction operation and
 * the booking check, all under one base path.
 */
import { Injectable } from '@angular/core';
import {
  client,
  code,
  codeList,
  date,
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
import { applicantProperties, documentMap, option, optionList } from './shared';

/**
 * Not directly usable as a request body. Choices such as `region` are `option()` here but `code()`
 * in the bodies, `activityDays` is an `optionList()` here, and the start and end times are
 * `time()` here but `text()` there. Convert these fields when a loaded request fills a form that
 * is sent again. `passportNumber` and `address` follow the spread, so they win over applicant
 * properties of the same name.
 */
export class EstablishReligiousActivityRequestDetail extends record({
  reviewComment: text(),
  mainRequestId: id(),
  id: id(),
  itemId: id(),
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
  ...applicantProperties(),
  passportNumber: text(),
  address: text(),
}) {}

/**
 * Shared by the first submission and the correction, so a field added here reaches both bodies. It
 * is a function so that each class gets its own newly built property objects instead of sharing
 * one set.
 */
const activityProperties = () => ({
  aboutTheActivity: text(),
  actionNeeded: text(),
  activityDays: listDefaultingToEmpty(),
  activityEndDate: date(),
  activityEndTime: text(),
  activityLanguage: code(),
  activityPlace: code(),
  activityStartDate: date(),
  activityStartTime: text(),
  activitySubscriptionFees: code(),
  activityTitle: text(),
  activityType: code(),
  advertisementType: listDefaultingToEmpty(),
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

/**
 * Unlike the correction body, it has `mainRequestId` and `previousDocuments`, which refer to
 * something that was submitted before.
 */
export class EstablishReligiousActivityRequest extends record({
  id: id(),
  mainRequestId: id(),
  ...activityProperties(),
  documents: listDefaultingToEmpty(),
  previousDocuments: plainList(),
  requesterId: id(),
  accountId: id(),
}) {}

/**
 * The body that `correctionOperation` receives. It repeats the activity fields in full and has no
 * `previousDocuments`, so documents can only go into `documents`.
 */
export class EstablishReligiousActivityReviewRequest extends record({
  requesterId: id(),
  accountId: id(),
  id: id(),
  ...activityProperties(),
  documents: listDefaultingToEmpty(),
}) {}

/** The mosque and time for which the app checks whether an event is possible. */
export class EstablishReligiousActivityFilter extends record({
  mosqueNameNumber: code(),
  activityStartTime: text(),
  id: id(),
  activityEndTime: text(),
  activityStartDate: date(),
  activityEndDate: date(),
  activityDays: codeList(),
}) {}

/**
 * For a free mosque the flag is false, so a caller goes on when it is false and stops when it is
 * true.
 */
export class EstablishReligiousActivityResult extends record({
  /** Whether the mosque is already booked. The name of this API field is misleading. */
  mosqueIsAvailable: flag(),
  errorMessage: text(),
}) {}

/**
 * `mosqueAvailabity` is spelled this way in both the method name and the path. The path has to
 * match the server, so do not correct the spelling in the path alone.
 */
@Injectable({ providedIn: 'root' })
export class EstablishReligiousActivityClient extends client({
  ...requestOperations(
    '/establishreligiousactivity',
    EstablishReligiousActivityRequestDetail,
    EstablishReligiousActivityRequest,
  ),
  ...correctionOperation('/establishreligiousactivity', EstablishReligiousActivityReviewRequest),
  mosqueAvailabity: post('/establishreligiousactivity/getmosqueavailabity', EstablishReligiousActivityResult, {
    body: EstablishReligiousActivityFilter,
  }),
}) {}
