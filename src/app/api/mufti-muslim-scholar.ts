/*
 * Handles requests for a mufti or scholar to appear at an activity. The client consists entirely
 * of the shared request and correction operations, so this code supplies just the path and the
 * shape of the details.
 */
import { Injectable } from '@angular/core';
import { client, date, flag, id, nested, number, record, text, time } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { applicantProperties, option, optionList } from './shared';

/**
 * Used as the nested executionPlace of the request details, which also have a separate address
 * field at the top level.
 */
export class MuftiMuslimScholarExecutionPlace extends record({
  lat: number(),
  long: number(),
  address: text(),
  locationLink: text(),
}) {}

/**
 * The activity dates and the execution times are separate fields, so a start needs both
 * activityStartDate and executionStartTime. The passportNumber entry follows the spread applicant
 * properties, and would replace an entry of that name in them.
 */
export class MuftiMuslimScholarRequestDetail extends record({
  itemId: id(),
  id: id(),
  serviceName: text(),
  proposedMufti: text(),
  appointmentDate: date(),
  activityEndDate: date(),
  activityStartDate: date(),
  address: text(),
  estimatedAttendeesNumber: text(),
  executionEndTime: time(),
  permitNumber: text(),
  executionPlace: nested(() => MuftiMuslimScholarExecutionPlace),
  landLine: text(),
  executionStartTime: time(),
  materialNeeded: optionList(),
  sessionSubject: text(),
  sessionType: option(),
  target: option(),
  targetGender: option(),
  customer: text(),
  requester: text(),
  submissionDate: date(),
  requesterAddress: text(),
  isFound: flag(),
  isApproved: flag(),
  activityDays: optionList(),
  remarks: text(),
  executiveMufti: text(),
  reviewComment: text(),
  ...applicantProperties(),
  passportNumber: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class MuftiMuslimScholarClient extends client({
  ...requestOperations('/muftimuslimscholar', MuftiMuslimScholarRequestDetail),
  ...correctionOperation('/muftimuslimscholar'),
}) {}
