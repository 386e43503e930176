import { code, date, flag, id, nested, number, record, RecordClass, recordList, recordMap, text } from './core';

/** Option of a select field. Requests submit only its `value`. */
export class OptionItem extends record({
  value: code(),
  label: text(),
}) {}

export const option = () => nested(() => OptionItem);
export const optionList = () => recordList(() => OptionItem);

/** Type of document that users attach to a request. */
export class DocumentType extends record({
  documentConfigurationId: id(),
  documentConfigurationName: text(),
  /** Key of the form field for this document type, and of its files in `documentMap()`. */
  documentConfigurationInternalName: text(),
}) {}

/** Stored attachment. */
export class DocumentRecord extends record({
  id: id(),
  fileName: text(),
  lastModified: date(),
  base64Content: text(),
  /** Absolute URL of the file. */
  downloadUrl: text(),
  expDate: date(),
  documentType: nested(() => DocumentType),
}) {}

/** Property with lists of attachments by the internal name of their document type. */
export const documentMap = () => recordMap(() => DocumentRecord);

/** Result of API calls that create a request or another record. */
export class CreateResult extends record({
  guid: text(),
  errorMessage: text(),
  isSuccess: flag(),
  /** Reference number for the user. "-1" means that a booking was rejected. */
  requestNumber: text(),
  workingDays: number(),
}) {}

/** Result of API calls that correct or update a request. Has the properties of `CreateResult` in another order. */
export class UpdateResult extends record({
  guid: text(),
  errorMessage: text(),
  isSuccess: flag(),
  workingDays: number(),
  requestNumber: text(),
}) {}

/** Query parameters of paged lists. */
export const pageQuery = ['pageIndex', 'pageSize'] as const;

/** Whether a response has no properties. */
export const isEmptyResponse = (response: object | null | undefined): boolean =>
  !response || Object.keys(response).length === 0;

/** Whether the back office has accepted a submitted request. */
export const isAccepted = (response: { isSuccess?: boolean } | null | undefined): boolean =>
  !isEmptyResponse(response) && response?.isSuccess !== false;

/**
 * Whether a one-time code may have been sent. False if there is no response (`undefined`) or if the back office
 * rejected the request.
 */
export const isCodeSent = (response: { isSuccess?: boolean } | null | undefined): boolean =>
  response !== undefined && response?.isSuccess !== false;

/** One page of a paged list. */
export interface Page<T> {
  items?: T[];
  totalCountRecords?: number;
  pageIndex?: number;
  pageSize?: number;
}

/** Returns the properties that all paged lists share. */
export const pagedListProperties = <C extends RecordClass>(type: () => C) => ({
  items: recordList(type),
  /** Number of items on all pages. */
  totalCountRecords: number(),
  totalCount: number(),
  pageSize: number(),
  /** Number of the page, starting at 1. */
  pageIndex: number(),
});

export const statusCountProperties = () => ({
  newStatusCount: number(),
  awaitingCustomerUpdatesStatusCount: number(),
  inProgressStatusCount: number(),
  underExecutionStatusCount: number(),
  completedStatusCount: number(),
  rejectedStatusCount: number(),
});

/** Returns the properties of a submitted request or support ticket in the dashboard. */
export const submissionProperties = () => ({
  statusCode: option(),
  statusReason: option(),
  requestNumber: text(),
  submissionDate: date(),
  source: option(),
  contactId: id(),
  statusName: text(),
  completeionDate: date(),
  regardingObjectId: option(),
  permitNumber: text(),
  /** Name of the route that opens the request. */
  itemUrl: text(),
  requestType: option(),
  serviceName: text(),
});

export class RequestSummary extends record({
  ...submissionProperties(),
  /** "266990001" is a permit for meals distribution, other values are a permit for a tent. */
  requestTypes: text(),
}) {}

export class SubmittedRequestsPage extends record({
  ...pagedListProperties(() => RequestSummary),
  error: text(),
  /** "4" means that the one-time code has expired, "5" that it is wrong, "6" that there are no requests. */
  errorId: text(),
  ...statusCountProperties(),
}) {}

/** Returns the properties of the applicant, which many stored requests share. */
export const applicantProperties = () => ({
  contactId: id(),
  firstName: text(),
  lastName: text(),
  gender: option(),
  dateOfBirth: date(),
  maritalStatus: option(),
  nationality: option(),
  otherNationality: text(),
  email: text(),
  phoneNumber: text(),
  fullName: text(),
  mobileNumber: text(),
  jobTitle: text(),
  postOfficeBox: text(),
});

/** Whether a request has a cancellation (`isFound`), and whether the department has approved it. */
export class CancelApproval extends record({ isCancelApproved: flag(), isFound: flag() }) {}

/** Returns the properties of a request body that cancels a permit. */
export const cancellationProperties = () => ({
  permitNumber: text(),
  mainRequestId: id(),
  cancellationReason: text(),
  actionNeeded: code(),
  requesterId: id(),
  accountId: id(),
});

/** Returns the properties of a stored cancellation. */
export const storedCancellationProperties = () => ({
  id: id(),
  itemId: id(),
  permitNumber: text(),
  mainRequestId: id(),
  cancellationReason: text(),
  isFound: flag(),
  isApproved: flag(),
});
