import {
  code,
  date,
  flag,
  id,
  isEmptyJson,
  nested,
  number,
  record,
  RecordClass,
  recordList,
  recordMap,
  text,
} from './core';

/** An option of a select field. The form submits only its `value`. */
export class OptionItem extends record({
  value: code(),
  label: text(),
}) {}

export const option = () => nested(() => OptionItem);
export const optionList = () => recordList(() => OptionItem);

/** A type of document that users attach to a request, for example a passport copy. */
export class DocumentType extends record({
  documentConfigurationId: id(),
  documentConfigurationName: text(),
  /** The key of the document type. The file field in the form has the same key. */
  documentConfigurationInternalName: text(),
}) {}

/** A file that the back office has stored. */
export class DocumentRecord extends record({
  id: id(),
  fileName: text(),
  lastModified: date(),
  base64Content: text(),
  /** The absolute download URL of the file. */
  downloadUrl: text(),
  expDate: date(),
  documentType: nested(() => DocumentType),
}) {}

/** Defines a property that contains documents by document type, for example "passportcopy". */
export const documentMap = () => recordMap(() => DocumentRecord);

/** The result of an API call that creates a request, a support ticket or other data. */
export class CreateResult extends record({
  guid: text(),
  errorMessage: text(),
  isSuccess: flag(),
  /** The number of the submitted request, or "-1" if a booking was rejected. */
  requestNumber: text(),
  workingDays: number(),
}) {}

/** The result of an API call that corrects or updates a request. */
export class UpdateResult extends record({
  guid: text(),
  errorMessage: text(),
  isSuccess: flag(),
  workingDays: number(),
  requestNumber: text(),
}) {}

/** The query parameters of API calls that return one page of a list. */
export const pageQuery = ['pageIndex', 'pageSize'] as const;

/** Whether the back office has accepted a submitted request. A response with only empty values is a rejection. */
export const isAccepted = (response: { isSuccess?: boolean } | null | undefined): boolean =>
  !isEmptyJson(response) && response?.isSuccess !== false;

/**
 * Whether the API has probably sent a one-time code to the user. Returns false if `response` is undefined, because the
 * API call has failed.
 */
export const isCodeSent = (response: { isSuccess?: boolean } | null | undefined): boolean =>
  response !== undefined && response?.isSuccess !== false;

/** One page of a list. */
export interface Page<T> {
  items?: T[];
  totalCountRecords?: number;
  pageIndex?: number;
  pageSize?: number;
}

/** Returns the properties of a response that contains one page of a list. */
export const pagedListProperties = <C extends RecordClass>(type: () => C) => ({
  items: recordList(type),
  /** The number of items on all pages. */
  totalCountRecords: number(),
  totalCount: number(),
  pageSize: number(),
  /** The page number, starting at 1. */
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

/** Returns the properties of a request or support ticket in the list on the dashboard. */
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
  /** The name of the Angular route that opens the request form. */
  itemUrl: text(),
  requestType: option(),
  serviceName: text(),
});

export class RequestSummary extends record({
  ...submissionProperties(),
  /** The type of a tent permit: "266990001" is for meals distribution, all other values are for a tent. */
  requestTypes: text(),
}) {}

export class SubmittedRequestsPage extends record({
  ...pagedListProperties(() => RequestSummary),
  error: text(),
  /**
   * Why the search has failed: "4" means that the one-time code has expired, "5" that it is wrong, "6" that there are
   * no requests.
   */
  errorId: text(),
  ...statusCountProperties(),
}) {}

/** Returns the API properties for the name and contact data of the applicant. */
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

/** Whether the user has cancelled a permit (`isFound`), and whether the department has approved the cancellation. */
export class CancelApproval extends record({ isCancelApproved: flag(), isFound: flag() }) {}

/** Returns the properties of the request body with which the app cancels a permit. */
export const cancellationProperties = () => ({
  permitNumber: text(),
  mainRequestId: id(),
  cancellationReason: text(),
  actionNeeded: code(),
  requesterId: id(),
  accountId: id(),
});

/** Returns the properties of a submitted request that cancels a permit. */
export const storedCancellationProperties = () => ({
  id: id(),
  itemId: id(),
  permitNumber: text(),
  mainRequestId: id(),
  cancellationReason: text(),
  isFound: flag(),
  isApproved: flag(),
});
