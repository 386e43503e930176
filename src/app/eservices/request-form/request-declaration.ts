import { Observable } from 'rxjs';
import { CreateResult, DocumentRecord, OptionItem, UpdateResult } from '../../api/shared';
import { ServiceKey } from '../../common/app-constants';
import { ListSource } from '../../forms/choice-lists.service';
import { Definition } from '../../forms/definition';
import type { FilledIn } from './applicant';

/**
 * What a page is opened for; its address says so. Only the preview of a request that waits for something more, such as a
 * report, is its completion, and where the department waits for no correction any more, the request is only read.
 */
export type Mode = 'new' | 'renew' | 'modify' | 'cancel' | 'preview' | 'correction' | 'completion';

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
export interface Reason {
  /** The key of its text, of which the last word is enough below "forms.notifications.submit". */
  message: string;
  /** The address to which the person is led once he has read the reason. It takes the place of the refused page. */
  leadsTo?: string;
}

/** The back office cannot be asked. */
export const unanswered: Reason = { message: 'generic-error.text' };

/** No request or permit has this number. */
export const notFound: Reason = { message: 'invalidPermitRequestNumber' };

/** A cancellation waits for its approval. */
export const cancelling: Reason = { message: 'errorMessageNotApproved' };

/** Why nothing can be sent about a request or permit that was found; the first reason that holds is shown. */
export interface Refusal<Stored> extends Reason {
  when(stored: Stored): unknown;
  /** Without modes it holds for every request that begins with a permit. What only is read is never refused. */
  modes?: readonly Mode[];
}

/** The usual reasons against following up a permit. */
export const notApproved: Refusal<StoredRequest> = {
  when: ({ isApproved }) => !isApproved,
  message: 'errorMessageNotApproved',
};
export const renewed: Refusal<StoredRequest> = {
  when: ({ isRenewed }) => isRenewed,
  message: 'errorRenewdRequest',
};
export const cancelled: Refusal<StoredRequest> = {
  when: ({ isCanceled }) => isCanceled,
  message: 'errorMessageWasCanceled',
};

/** A controller that takes requests. One without a review takes corrections as new requests. */
export interface SendingClient {
  createOrModifyOrRenewRequest(body: unknown): Observable<CreateResult | null>;
  reviewRequest?(number: string, body: unknown): Observable<UpdateResult | null>;
}

export interface RequestClient<Stored> extends SendingClient {
  getRequest(number: string, kind: 'request' | 'permit'): Observable<Stored | null>;
  /** Reads a permit for the form that cancels it. */
  getRequestByRequestOrPermitNumberfoCancelForm?(number: string, kind: 'permit'): Observable<Stored | null>;
}

/** The title of what has been sent, to read or to correct it. */
export const sent = (title: string) => ({ preview: title, correction: title });

/** All that makes a request page this page. */
export interface RequestDeclaration<Stored extends StoredRequest = StoredRequest> {
  /** Its row in the table of services, for the satisfaction survey. */
  service?: ServiceKey;
  /** The rows of what follows up a permit, where it has its own. */
  followUps?: Partial<Record<Mode, ServiceKey>>;
  /** The back office's name of the request; it keys choice lists, kinds of attachments and uploads. */
  entityName: string;
  client: RequestClient<Stored>;
  /** Where the catalogue keeps the service's terms; a service without terms has none. */
  termsAndConditions?: { audience: string; group: string; card: string };
  /** The keys of the form's title. A mode without a title does not exist here: its address opens the first one. */
  titles: Partial<Record<Mode, string>>;
  /** What the address says for the modes that follow up a permit. */
  slugs?: Partial<Record<'renew' | 'modify', string>>;
  /** One definition serves all modes unless there is another one for stored requests. */
  definitions: { new: () => Definition; stored?: () => Definition };
  /** What the account fills in: the places where it tells that, by the keys of the fields. */
  account?: FilledIn;
  /** Choices that belong to no field. */
  lists?: Record<string, ListSource>;
  /** The body has no list of files that come from an earlier permit. */
  onlyNewFiles?: true;
  /** Asks for a place or a time, which may be taken. */
  books?: true;
  /** Reminds the person that the department does not answer for wrong information. */
  disclaims?: true;
  /** What the department writes about a request is shown here only when the request has come back. */
  hidesComment?: true;
  refusals?: readonly Refusal<Stored>[];
  /** Whether a sent request waits for something that the person adds now. */
  awaits?(stored: Stored): boolean;
  /**
   * The code that tells the back office what is asked for, where the request carries one: by mode, or always the same.
   * With it goes the identifier of the request or permit that was read.
   */
  actionNeeded?: Partial<Record<Mode, string>> | number;
}
