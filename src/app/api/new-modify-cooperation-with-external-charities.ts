/*
 * Handles requests for cooperation with external charities, whether new, corrected or cancelled.
 * Shared helpers provide those operations from the path and the detail record. One further GET
 * call asks whether reports can be uploaded for an ID, and its answer is a single flag.
 */
import { Injectable } from '@angular/core';
import { client, flag, get, id, plain, record, text } from './core';
import { cancelFormOperation, correctionOperation, requestOperations } from './request-operations';
import { documentMap, option, optionList } from './shared';

/**
 * Projects and sponsors are lists of options, so one request can cover several of each, while the
 * partner organisation is a single option.
 */
export class NewModifyCooperationWithExternalCharitiesRequestDetail extends record({
  id: id(),
  permitNumber: text(),
  itemId: id(),
  remark: text(),
  mainRequestId: id(),
  requesterId: id(),
  customerId: id(),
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

/**
 * Kept apart from the request details, so canUploadReports has to be read through
 * uploadReportsResponse.
 */
export class NewModifyCooperationWithExternalCharitiesResult extends record({ canUploadReports: flag() }) {}

/**
 * The ID for uploadReportsResponse is part of the path, not a query parameter.
 */
@Injectable({ providedIn: 'root' })
export class NewModifyCooperationWithExternalCharitiesClient extends client({
  ...requestOperations(
    '/newmodifycooperationwithexternalcharities',
    NewModifyCooperationWithExternalCharitiesRequestDetail,
  ),
  ...correctionOperation('/newmodifycooperationwithexternalcharities'),
  ...cancelFormOperation(
    '/newmodifycooperationwithexternalcharities',
    NewModifyCooperationWithExternalCharitiesRequestDetail,
  ),
  uploadReportsResponse: get(
    '/newmodifycooperationwithexternalcharities/uploadreportsresponse/{id}',
    NewModifyCooperationWithExternalCharitiesResult,
  ),
}) {}
