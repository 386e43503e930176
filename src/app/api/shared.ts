import { code, date, flag, id, nested, number, record, RecordClass, recordList, recordMap, text } from './core';

/** One choice of the back office. Request bodies carry only its value. */
export class OptionItem extends record({
  value: code(),
  label: text(),
}) {}

export const option = () => nested(() => OptionItem);
export const optionList = () => recordList(() => OptionItem);

/** One kind of attachment that an entity asks for. */
export class DocumentType extends record({
  documentConfigurationId: id(),
  documentConfigurationName: text(),
  /** Also the key of the file field that collects the kind, and of its files in a map of documents. */
  documentConfigurationInternalName: text(),
}) {}

/** One stored attachment. */
export class DocumentRecord extends record({
  id: id(),
  fileName: text(),
  lastModified: date(),
  base64Content: text(),
  /** Absolute. */
  downloadUrl: text(),
  expDate: date(),
  documentType: nested(() => DocumentType),
}) {}

/** Attachments by the internal name of their kind. */
export const documentMap = () => recordMap(() => DocumentRecord);

/** The answer of every operation that creates something. */
export class CreateResult extends record({
  guid: text(),
  errorMessage: text(),
  isSuccess: flag(),
  /** Shown to the user as the reference; "-1" marks a refused booking. */
  requestNumber: text(),
  workingDays: number(),
}) {}

/** The answer of every review or update: a `CreateResult` with another order on the wire. */
export class UpdateResult extends record({
  guid: text(),
  errorMessage: text(),
  isSuccess: flag(),
  workingDays: number(),
  requestNumber: text(),
}) {}

/** The query values that choose one page of a longer list. */
export const pageQuery = ['pageIndex', 'pageSize'] as const;

/** An answer without any member is none. */
export const isEmptyResponse = (response: object | null | undefined): boolean =>
  !response || Object.keys(response).length === 0;

/** Whether the back office has taken over what was sent to it. */
export const isAccepted = (response: { isSuccess?: boolean } | null | undefined): boolean =>
  !isEmptyResponse(response) && response?.isSuccess !== false;

/** Whether a one-time code may be on its way: the back office has answered, and has not refused it. */
export const isCodeSent = (response: { isSuccess?: boolean } | null | undefined): boolean =>
  response !== undefined && response?.isSuccess !== false;

/** One page of a longer list. */
export interface Page<T> {
  items?: T[];
  totalCountRecords?: number;
  pageIndex?: number;
  pageSize?: number;
}

/** The members with which every page of a longer list begins. */
export const pagedListProperties = <C extends RecordClass>(type: () => C) => ({
  items: recordList(type),
  /** The entries on all pages together. */
  totalCountRecords: number(),
  totalCount: number(),
  pageSize: number(),
  /** Counts from 1. */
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

/** What the dashboard lists of a submitted request or case. */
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
  /** The route name of the request's form. */
  itemUrl: text(),
  requestType: option(),
  serviceName: text(),
});

export class RequestSummary extends record({
  ...submissionProperties(),
  /** Tells a meals-distribution permit ("266990001") from a tent permit. */
  requestTypes: text(),
}) {}

export class SubmittedRequestsPage extends record({
  ...pagedListProperties(() => RequestSummary),
  error: text(),
  /** "4": the one-time code has expired, "5": it is wrong, "6": nothing found. */
  errorId: text(),
  ...statusCountProperties(),
}) {}

/** The person who applies, as the details of many requests end. */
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

/** Whether a cancellation of a request is on file, and approved. */
export class CancelApproval extends record({ isCancelApproved: flag(), isFound: flag() }) {}

/** The body that cancels an issued permit. */
export const cancellationProperties = () => ({
  permitNumber: text(),
  mainRequestId: id(),
  cancellationReason: text(),
  actionNeeded: code(),
  requesterId: id(),
  accountId: id(),
});

/** A cancellation as it is read back. */
export const storedCancellationProperties = () => ({
  id: id(),
  itemId: id(),
  permitNumber: text(),
  mainRequestId: id(),
  cancellationReason: text(),
  isFound: flag(),
  isApproved: flag(),
});
