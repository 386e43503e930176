import { Injectable } from '@angular/core';
import { client, date, flag, get, key, number, plain, post, record, recordList, text, time } from './core';
import { deleteRow, readForCancelForm, sendAndRead } from './request-operations';
import { applicant, documentMap, option, optionList, UpdateResult } from './shared';

export class RequestToIssueNewPermitHoldCharityEventSponsors extends record({
  id: key(),
  name: text(),
  type: option(),
  isNew: flag(),
}) {}

export class RequestToIssueNewPermitHoldCharityEventRequestDetail extends record({
  actionNeeded: option(),
  reasonForCancellation: text(),
  itemId: key(),
  id: key(),
  serviceName: text(),
  permitNumber: text(),
  remark: text(),
  creationDate: date(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  comment: text(),
  requestType: option(),
  advertisingBy: optionList(),
  bankAccountNumber: text(),
  bankName: text(),
  beneficiaryAddress: text(),
  beneficiaryEmail: text(),
  beneficiaryMobileNo: text(),
  beneficiaryName: text(),
  beneficiaryPOBox: text(),
  companyAddress: text(),
  companyEmail: text(),
  companyMobileNo: text(),
  companyName: text(),
  companyPOBox: text(),
  companyTelNo: text(),
  canUpdate: flag(),
  eventDetails: text(),
  eventEndDate: date(),
  eventName: text(),
  eventOfficialEmail: text(),
  eventOfficialMobileNo: text(),
  eventOfficialName: text(),
  eventStartDate: date(),
  eventTimeFrom: time(),
  eventTimeTo: time(),
  eventType: option(),
  rentRatio: number(),
  documents: documentMap(),
  sponsors: recordList(() => RequestToIssueNewPermitHoldCharityEventSponsors),
  mainRequestId: key(),
  reviewComment: text(),
  revenues: number(),
  statusReason: option(),
  ...applicant(),
  passportNumber: text(),
  address: text(),
}) {}

/** Whether the charity may ask for another event now. */
export class RequestToIssueNewPermitHoldCharityEventResult extends record({
  canCreate: flag(),
  pendingUpload: flag(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestToIssueNewPermitHoldCharityEventClient extends client({
  ...sendAndRead('/requesttoissuenewpermitholdcharityevent', RequestToIssueNewPermitHoldCharityEventRequestDetail),
  review: post('/requesttoissuenewpermitholdcharityevent/review/{requestNumber}', UpdateResult),
  ...readForCancelForm(
    '/requesttoissuenewpermitholdcharityevent',
    RequestToIssueNewPermitHoldCharityEventRequestDetail,
  ),
  canCreateHoldCharityEvent: get(
    '/requesttoissuenewpermitholdcharityevent/cancreateholdcharityevent',
    RequestToIssueNewPermitHoldCharityEventResult,
  ),
  updateToDelete: post('/requesttoissuenewpermitholdcharityevent/updatetodelete/{requestNumber}', UpdateResult, {
    body: false,
  }),
  deletBoardOfSponsor: deleteRow('/requesttoissuenewpermitholdcharityevent'),
}) {}
