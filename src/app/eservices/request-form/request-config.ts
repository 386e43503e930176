import { Observable } from 'rxjs';
import { CreateResult, DocumentRecord, OptionItem, UpdateResult } from '../../api/shared';
import { ServiceKey } from '../../common/app-constants';
import { OptionSource } from '../../forms/option-lists.service';
import { FormDefinition } from '../../forms/form-definition';
import type { AccountMapping } from './applicant';

/**
 * What a page is opened for; its address says so. Only the preview of a request that waits for something more, such as a
 * report, is its completion, and where the department waits for no correction any more, the request is only read.
 */
export type RequestMode = 'new' | 'renew' | 'modify' | 'cancel' | 'preview' | 'correction' | 'completion';

/** A request or permit that was read by its number. */
export interface StoredRequest {
  id?: string;
  permitNumber?: string;
  isFound?: boolean;
  isApproved?: boolean;
  isRenewed?: boolean;
  isCanceled?: boolean;
  actionNeeded?: OptionItem;
  /** Who has sent it: the records name him in one of two ways. */
  requesterId?: string;
  contactId?: string;
  /** The account for which he has sent it. */
  customerId?: string;
  /** The request whose permit this one renews or changes. */
  mainRequestId?: string;
  /** How far a request is: the records name it in one of three ways. */
  statusReason?: OptionItem;
  status?: unknown;
  statusCode?: unknown;
  documents?: Record<string, DocumentRecord[]>;
}

/** Why somebody cannot go on. */
export interface RequestError {
  /** The key of its text, of which the last word is enough below "forms.notifications.submit". */
  message: string;
  /** The address to which the person is led once he has read the reason. It takes the place of the refused page. */
  redirectTo?: string;
}

/** The back office cannot be asked. */
export const apiCallFailed: RequestError = { message: 'generic-error.text' };

/** No request or permit has this number. */
export const notFound: RequestError = { message: 'invalidPermitRequestNumber' };

/** A cancellation waits for its approval. */
export const cancellationPending: RequestError = { message: 'errorMessageNotApproved' };

/** Why nothing can be sent about a request or permit that was found; the first reason that holds is shown. */
export interface BlockingError<Stored> extends RequestError {
  appliesTo(stored: Stored): unknown;
  /** Without modes it holds for every request that begins with a permit. What only is read is never refused. */
  modes?: readonly RequestMode[];
}

/** The usual reasons against following up a permit. */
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

/** A controller that takes requests. One without a review takes corrections as new requests. */
export interface SubmitClient {
  createOrModifyOrRenewRequest(body: unknown): Observable<CreateResult | null>;
  reviewRequest?(number: string, body: unknown): Observable<UpdateResult | null>;
}

export interface RequestClient<Stored> extends SubmitClient {
  getRequest(number: string, numberType: 'request' | 'permit'): Observable<Stored | null>;
  /** Reads a permit for the form that cancels it. */
  getRequestByRequestOrPermitNumberfoCancelForm?(number: string, kind: 'permit'): Observable<Stored | null>;
}

/** The title of what has been sent, to read or to correct it. */
export const submittedTitles = (title: string) => ({ preview: title, correction: title });

/** All that makes a request page this page. */
export interface RequestConfig<Stored extends StoredRequest = StoredRequest> {
  /** Its row in the table of services, for the satisfaction survey. */
  service?: ServiceKey;
  /** The rows of what follows up a permit, where it has its own. */
  followUpServices?: Partial<Record<RequestMode, ServiceKey>>;
  /** The back office's name of the request; it keys choice lists, kinds of attachments and uploads. */
  entityName: string;
  client: RequestClient<Stored>;
  /** Where the catalogue keeps the service's terms; a service without terms has none. */
  termsAndConditions?: { audience: string; group: string; card: string };
  /** The keys of the form's title. A mode without a title does not exist here: its address opens the first one. */
  titles: Partial<Record<RequestMode, string>>;
  /** What the address says for the modes that follow up a permit. */
  slugs?: Partial<Record<'renew' | 'modify', string>>;
  /** One definition serves all modes unless there is another one for stored requests. */
  definitions: { new: () => FormDefinition; stored?: () => FormDefinition };
  /** What the account fills in: the places where it tells that, by the keys of the fields. */
  accountMapping?: AccountMapping;
  /** Choices that belong to no field. */
  extraOptionLists?: Record<string, OptionSource>;
  /** The body has no list of files that come from an earlier permit. */
  omitsPreviousDocuments?: true;
  /** Asks for a place or a time, which may be taken. */
  isBooking?: true;
  /** Reminds the person that the department does not answer for wrong information. */
  hasDisclaimer?: true;
  /** What the department writes about a request is shown here only when the request has come back. */
  hidesComment?: true;
  blockingErrors?: readonly BlockingError<Stored>[];
  /** Whether a sent request waits for something that the person adds now. */
  needsCompletion?(stored: Stored): boolean;
  /**
   * The code that tells the back office what is asked for, where the request carries one: by mode, or always the same.
   * With it goes the identifier of the request or permit that was read.
   */
  actionNeeded?: Partial<Record<RequestMode, string>> | number;
}
