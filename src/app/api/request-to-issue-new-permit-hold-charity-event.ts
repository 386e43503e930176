import { Injectable } from '@angular/core';
import { client, date, flag, get, id, number, plain, post, record, recordList, text, time } from './core';
import { cancelFormOperation, deleteRowOperation, requestOperations } from './request-operations';
import { applicantProperties, documentMap, option, optionList, UpdateResult } from './shared';

export class RequestToIssueNewPermitHoldCharityEventSponsors extends record({
  id: id(),
  name: text(),
  type: option(),
  isNew: flag(),
}) {}

export class RequestToIssueNewPermitHoldCharityEventRequestDetail extends record({
  actionNeeded: option(),
  reasonForCancellation: text(),
  itemId: id(),
  id: id(),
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
  mainRequestId: id(),
  reviewComment: text(),
  revenues: number(),
  statusReason: option(),
  ...applicantProperties(),
  passportNumber: text(),
  address: text(),
}) {}

/** Whether the charity may submit a request for another event. */
export class RequestToIssueNewPermitHoldCharityEventResult extends record({
  canCreate: flag(),
  pendingUpload: flag(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestToIssueNewPermitHoldCharityEventClient extends client({
  ...requestOperations(
    '/requesttoissuenewpermitholdcharityevent',
    RequestToIssueNewPermitHoldCharityEventRequestDetail,
  ),
  review: post('/requesttoissuenewpermitholdcharityevent/review/{requestNumber}', UpdateResult),
  ...cancelFormOperation(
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
  deletBoardOfSponsor: deleteRowOperation('/requesttoissuenewpermitholdcharityevent'),
}) {}
