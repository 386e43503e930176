import { Observable, of, throwError } from 'rxjs';
import type { ApiException } from '../../api/core';
import { CreateResult, DocumentRecord, OptionItem, UpdateResult } from '../../api/shared';
import { ServiceKey } from '../../common/app-constants';
import { OptionSource } from '../../forms/option-lists.service';
import { FormDefinition } from '../../forms/form-definition';
import type { AccountMapping } from './applicant';

/**
 * What the user does on the page. In the mode `preview`, they read a submitted request. In `correction`, they correct a
 * request that the department has returned. In `completion`, they add missing data, such as a report.
 */
export type RequestMode = 'new' | 'renew' | 'modify' | 'cancel' | 'preview' | 'correction' | 'completion';

/** Modes in which the user renews, modifies or cancels an existing permit. */
export const PERMIT_MODES: readonly RequestMode[] = ['renew', 'modify', 'cancel'];

/** Request that a user has submitted, or permit that the department has issued. */
export interface StoredRequest {
  id?: string;
  permitNumber?: string;
  isFound?: boolean;
  isApproved?: boolean;
  isRenewed?: boolean;
  isCanceled?: boolean;
  actionNeeded?: OptionItem;
  /** ID of the user who submitted the request. Some API responses contain it as `contactId` instead. */
  requesterId?: string;
  contactId?: string;
  /** ID of the account that owns the request. */
  customerId?: string;
  /** ID of the original permit request, if this request renews or changes the permit. */
  mainRequestId?: string;
  /** Status of the request. Some API responses contain it as `status` or `statusCode` instead. */
  statusReason?: OptionItem;
  status?: unknown;
  statusCode?: unknown;
  /** Comment of the department, for example what the user must correct. */
  reviewComment?: string;
  documents?: Record<string, DocumentRecord[]>;
}

/** Error that prevents the user from opening a request page or submitting its form. */
export interface RequestError {
  /** Translation key of the error message. Keys without a dot belong to "forms.notifications.submit". */
  message: string;
  /** URL of the page that opens after the user has closed the error message. */
  redirectTo?: string;
}

/** Error message for a failed API call. */
export const apiCallFailed: RequestError = { message: 'generic-error.text' };

/** Error message if there is no request or permit with the entered number. */
export const notFound: RequestError = { message: 'invalidPermitRequestNumber' };

/** Handles the error of an API call that loads a permit. The API can respond with status 400 or 404 to an unknown number. */
export const toNullIfNotFound = (error: ApiException): Observable<null> =>
  [400, 404].includes(error.status) ? of(null) : throwError(() => error);

/** Error message if the cancellation of a permit already waits for approval. */
export const cancellationPending: RequestError = { message: 'errorMessageNotApproved' };

/**
 * Error that appears if the user may not submit the form for a request or permit, for example because the permit is
 * cancelled.
 */
export interface BlockingError<Stored> extends RequestError {
  appliesTo(storedRequest: Stored): unknown;
  /**
   * Modes in which the error can apply. By default, these are the renewal, modification and cancellation of a permit.
   */
  modes?: readonly RequestMode[];
}

/** Prevents the renewal, modification and cancellation of a permit that is not approved. */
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

/**
 * API client that submits requests. Without `reviewRequest`, corrections are submitted in the same way as new requests.
 */
export interface SubmitClient {
  createOrModifyOrRenewRequest(body: unknown): Observable<CreateResult | null>;
  reviewRequest?(number: string, body: unknown): Observable<UpdateResult | null>;
}

export interface RequestClient<Stored> extends SubmitClient {
  getRequest(number: string, numberType: 'request' | 'permit'): Observable<Stored | null>;
  /** Loads the permit that the user wants to cancel. */
  getRequestByRequestOrPermitNumberfoCancelForm?(number: string, kind: 'permit'): Observable<Stored | null>;
}

/** Returns the same page title for viewing and correcting a submitted request. */
export const submittedTitles = (title: string) => ({ preview: title, correction: title });

/** Config of a service's request page: its API client, titles, form fields and rules. */
export interface RequestConfig<Stored extends StoredRequest = StoredRequest> {
  /** Service that the satisfaction survey is about. */
  service?: ServiceKey;
  /**
   * Services that the satisfaction survey is about after a renewal, modification or cancellation, if they differ from
   * `service`.
   */
  followUpServices?: Partial<Record<RequestMode, ServiceKey>>;
  /**
   * Name of the request type in the back office. The API needs it to load the options and document types of the form.
   */
  entityName: string;
  client: RequestClient<Stored>;
  /** Path to the terms and conditions in the service catalogue: target group, service group and service. */
  termsAndConditions?: { audience: string; group: string; card: string };
  /** Translation keys of the page titles by mode. Modes without a title are not available. */
  titles: Partial<Record<RequestMode, string>>;
  /** URL segments for renewing and modifying a permit. */
  slugs?: Partial<Record<'renew' | 'modify', string>>;
  /** Functions that create the form fields. Submitted requests use `stored` if it exists, and otherwise `new`. */
  definitions: { new: () => FormDefinition; stored?: () => FormDefinition };
  /** Maps form fields to the account data that prefills them. */
  accountMapping?: AccountMapping;
  /**
   * Whether a correction by an individual contains the current data of their account, and not that of the request. The
   * department may have returned the request because of this data, which the user can change only in their profile.
   */
  correctsAccountData?: true;
  /** Option lists for parts of the page that are not form fields. */
  extraOptionLists?: Record<string, OptionSource>;
  /** Whether the request body omits the files of the previous permit. */
  omitsPreviousDocuments?: true;
  /** Whether the back office does not set `isFound` in the requests of this service. Existing requests have an ID. */
  lacksIsFound?: true;
  /** Whether the user books a place or time that can already be taken. */
  isBooking?: true;
  /** Whether the page shows a note that the department is not responsible for incorrect information. */
  hasDisclaimer?: true;
  blockingErrors?: readonly BlockingError<Stored>[];
  /** Whether the user must add data to the request after submitting it, such as a report. */
  needsCompletion?(storedRequest: Stored): boolean;
  /**
   * Code that tells the back office whether the user requests, renews or modifies a permit. An object contains one code
   * for each mode.
   */
  actionNeeded?: Partial<Record<RequestMode, string>> | number;
}
