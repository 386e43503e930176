import { Observable } from 'rxjs';
import { CreateResult, DocumentRecord, OptionItem, UpdateResult } from '../../api/shared';
import { ServiceKey } from '../../common/app-constants';
import { OptionSource } from '../../forms/option-lists.service';
import { FormDefinition } from '../../forms/form-definition';
import type { AccountMapping } from './applicant';

/**
 * What the user does on the request page. In `preview` they read a submitted request, in `correction` they change a
 * returned one, and in `completion` they add missing data, such as a report.
 */
export type RequestMode = 'new' | 'renew' | 'modify' | 'cancel' | 'preview' | 'correction' | 'completion';

/** Submitted request or permit from the API. */
export interface StoredRequest {
  id?: string;
  permitNumber?: string;
  isFound?: boolean;
  isApproved?: boolean;
  isRenewed?: boolean;
  isCanceled?: boolean;
  actionNeeded?: OptionItem;
  /** ID of the user who submitted the request. Some records have it in `contactId` instead. */
  requesterId?: string;
  contactId?: string;
  /** ID of the account that owns the request. */
  customerId?: string;
  /** ID of the request whose permit this request renews or changes. */
  mainRequestId?: string;
  /** Status of the request. Some records have it in `status` or `statusCode` instead. */
  statusReason?: OptionItem;
  status?: unknown;
  statusCode?: unknown;
  documents?: Record<string, DocumentRecord[]>;
}

/** Error that prevents the user from opening or submitting a form. */
export interface RequestError {
  /** Translation key of the error message. A key without a dot belongs to "forms.notifications.submit". */
  message: string;
  /** URL that opens after the error message and replaces the current history entry. */
  redirectTo?: string;
}

/** Error message for a failed API call. */
export const apiCallFailed: RequestError = { message: 'generic-error.text' };

/** Error message for a number that no request or permit has. */
export const notFound: RequestError = { message: 'invalidPermitRequestNumber' };

/** Error message for a permit whose cancellation waits for approval. */
export const cancellationPending: RequestError = { message: 'errorMessageNotApproved' };

/** Error that depends on the stored request or permit. If several errors apply, the page shows the first one. */
export interface BlockingError<Stored> extends RequestError {
  appliesTo(storedRequest: Stored): unknown;
  /** Modes in which the error applies. By default, these are the renewal, modification and cancellation of a permit. */
  modes?: readonly RequestMode[];
}

/** Blocks a follow-up if the permit is not approved. */
export const notApproved: BlockingError<StoredRequest> = {
  appliesTo: ({ isApproved }) => !isApproved,
  message: 'errorMessageNotApproved',
};
export const alreadyRenewed: BlockingError<StoredRequest> = {
  appliesTo: ({ isRenewed }) => isRenewed,
  message: 'errorRenewdRequest',
};
export const alreadyCancelled: BlockingError<StoredRequest> = {
  appliesTo: ({ isCanceled }) => isCanceled,
  message: 'errorMessageWasCanceled',
};

/** API client that submits requests. A client without `reviewRequest` submits a correction like a new request. */
export interface SubmitClient {
  createOrModifyOrRenewRequest(body: unknown): Observable<CreateResult | null>;
  reviewRequest?(number: string, body: unknown): Observable<UpdateResult | null>;
}

export interface RequestClient<Stored> extends SubmitClient {
  getRequest(number: string, numberType: 'request' | 'permit'): Observable<Stored | null>;
  /** Loads a permit for the form that cancels it. */
  getRequestByRequestOrPermitNumberfoCancelForm?(number: string, kind: 'permit'): Observable<Stored | null>;
}

/** Returns the same page title for the preview and the correction of a request. */
export const submittedTitles = (title: string) => ({ preview: title, correction: title });

/** Configures the request page of a service. */
export interface RequestConfig<Stored extends StoredRequest = StoredRequest> {
  /** Key of the service for the satisfaction survey. */
  service?: ServiceKey;
  /** Keys for the satisfaction survey in modes that count as services of their own, such as renewals. */
  followUpServices?: Partial<Record<RequestMode, ServiceKey>>;
  /**
   * Entity of the request in the back office. Its name identifies the option sets, document types and uploads of the
   * form.
   */
  entityName: string;
  client: RequestClient<Stored>;
  /** Path of the service in the catalogue that contains the terms and conditions. */
  termsAndConditions?: { audience: string; group: string; card: string };
  /** Translation keys of the page titles. A mode without a title is not available. */
  titles: Partial<Record<RequestMode, string>>;
  /** URL segments that open the renewal or modification of a permit. */
  slugs?: Partial<Record<'renew' | 'modify', string>>;
  /** Create the form fields. Submitted requests use `stored` if it exists. */
  definitions: { new: () => FormDefinition; stored?: () => FormDefinition };
  /** Account properties that prefill the form, by field key. */
  accountMapping?: AccountMapping;
  /** Options that the page loads although no field uses them directly. */
  extraOptionLists?: Record<string, OptionSource>;
  /** Removes `previousDocuments` from the request body. */
  omitsPreviousDocuments?: true;
  /** Whether the user books a place or time, which can already be taken. */
  isBooking?: true;
  /** Shows a note that the department is not responsible for incorrect information. */
  hasDisclaimer?: true;
  /** Hides the comment of the department unless the request is returned for correction. */
  hidesComment?: true;
  blockingErrors?: readonly BlockingError<Stored>[];
  /** Whether the user must add data to the submitted request, such as a report. */
  needsCompletion?(storedRequest: Stored): boolean;
  /**
   * Code that tells the back office whether the user requests, renews or modifies a permit. Either one code per mode or
   * the same code for all modes.
   */
  actionNeeded?: Partial<Record<RequestMode, string>> | number;
}
