import { Injectable } from '@angular/core';
import { client, flag, get, key, plain, record, text } from './core';
import { correct, readForCancelForm, sendAndRead } from './request-operations';
import { documentMap, option, optionList } from './shared';

export class NewModifyCooperationWithExternalCharitiesRequestDetail extends record({
  id: key(),
  permitNumber: text(),
  itemId: key(),
  remark: text(),
  mainRequestId: key(),
  requesterId: key(),
  customerId: key(),
  buildingProjects: optionList(),
  sponsor: optionList(),
  seasonalProjects: optionList(),
  bankNameCooperation: text(),
  accountNumberTransferredForBeneficiary: text(),
  nameOfAssociationCenterOrFoundation: option(),
  statusReason: option(),
  comments: text(),
  documents: documentMap(),
  actionNeeded: option(),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  canRenew: flag(),
  statusCode: plain(),
  cancellationReason: text(),
}) {}

export class NewModifyCooperationWithExternalCharitiesResult extends record({ canUploadReports: flag() }) {}

@Injectable({ providedIn: 'root' })
export class NewModifyCooperationWithExternalCharitiesClient extends client({
  ...sendAndRead('/newmodifycooperationwithexternalcharities', NewModifyCooperationWithExternalCharitiesRequestDetail),
  ...correct('/newmodifycooperationwithexternalcharities'),
  ...readForCancelForm(
    '/newmodifycooperationwithexternalcharities',
    NewModifyCooperationWithExternalCharitiesRequestDetail,
  ),
  uploadReportsResponse: get(
    '/newmodifycooperationwithexternalcharities/uploadreportsresponse/{id}',
    NewModifyCooperationWithExternalCharitiesResult,
  ),
}) {}
