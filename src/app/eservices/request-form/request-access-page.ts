import { Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { catchError, defer, from, map, NEVER, Observable, of, switchMap, tap, timeout } from 'rxjs';
import { AccountOrContactInfo, AuthClient, CaseSummary } from '../../api/auth';
import { OptionItem, Page } from '../../api/shared';
import { HistoryService } from '../../common/navigation/history.service';
import { RETURNED_FOR_CORRECTION } from '../../common/request-status';
import { hasValue } from '../../forms/option-lists.service';
import { DataField, getDataFields, isOptionSelected } from '../../forms/form-definition';
import { FormPage } from './form-page';
import { apiCallFailed, BlockingError, notFound, RequestError, RequestMode, StoredRequest } from './request-config';
import { normalizeId } from './request-data';

export const SUBMIT_MESSAGES = 'forms.notifications.submit';
/** The requests that begin with a permit. */
const FOLLOW_UP_MODES: readonly RequestMode[] = ['renew', 'modify', 'cancel'];
/** So many requests are looked through for one. */
const MAX_LISTED_REQUESTS = 200;
/** Nobody waits longer to hear how far a request is, which its record mostly tells. */
const REQUEST_LIST_TIMEOUT = 10_000;

/** Whether a request is returned for correction. Unknown if neither its record nor the request list has a status. */
type ReturnStatus = 'returned' | 'notReturned' | 'unknown';

/** Result of the search for a request in the request list of the account. */
interface ListSearchResult {
  entry?: CaseSummary;
  /** False if the request is in the list or the response does not contain the whole list. */
  isUnlisted: boolean;
}

/** A loaded request or permit, or the error that blocks it. */
export type FindResult<Stored> = { stored: Stored } | { error: RequestError };

/** What a request page asks before somebody may go on: about him, and about the request or permit that he names. */
@Directive()
export abstract class RequestAccessPage<Stored extends StoredRequest = StoredRequest> extends FormPage<Stored> {
  protected readonly history = inject(HistoryService);
  protected readonly authClient = inject(AuthClient);
  protected readonly route = inject(ActivatedRoute);
  /** How far the requests are of which the list decides. */
  private readonly listedStatuses = new WeakMap<StoredRequest, OptionItem>();

  /** The newest start of the page; what an earlier one still waits for comes too late. */
  protected currentLoad?: object;

  // --- the steps in which pages may differ

  /** A question about whoever enters; answers the reason why this account may send nothing now. */
  protected checkEligibility(_account: AccountOrContactInfo | null): Observable<RequestError | undefined> {
    return of(undefined);
  }

  /** A last question about what is to be followed up or corrected; answers the reason against it, if there is one. */
  protected loadBlockingError(_stored: Stored): Observable<RequestError | undefined> {
    return of(undefined);
  }

  protected loadStoredRequest(number: string, numberType: 'request' | 'permit'): Observable<Stored | null> {
    return this.config.client.getRequest(number, numberType);
  }

  /** Who has sent a request, where its record says so. */
  protected getSenderId({ requesterId, contactId }: Stored): string | undefined {
    return requesterId ?? contactId;
  }

  /** Reads what else the form needs of a request or permit. */
  protected loadRelatedData(_stored: Stored): Observable<unknown> {
    return of(undefined);
  }

  /** Loads a page of the request list that contains the requests of this service. */
  protected loadRequestList(filter: object, page: number, size: number): Observable<Page<CaseSummary> | null> {
    return this.authClient.getFilterSubmittedServices(filter, page, size);
  }

  // --- who may go on

  /** What speaks against the person now: another window may have sent the same since he came, or his licence has ended. */
  protected loadEligibilityError(): Promise<RequestError | undefined> {
    return this.firstValueUntilLeave(runCheck(() => this.checkEligibility(this.auth.contact.value)));
  }

  /**
   * Shows an error if the account may not submit a request now. Never resolves if the error redirects the user to another
   * page.
   */
  protected async checkAccess() {
    await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    const error = await this.loadEligibilityError();
    if (error && !this.isReadOnly()) await this.showError(error);
  }

  /** Shows an error message. If the error has a redirect, leaves the page afterwards and never resolves. */
  protected async showError({ message, redirectTo }: RequestError) {
    const translationKey = message.includes('.') ? message : `${SUBMIT_MESSAGES}.${message}`;
    if (!redirectTo) {
      await this.dialogs.showError(translationKey);
      return;
    }
    // Cancels the current load, so that the user finds no form when they navigate back.
    this.currentLoad = undefined;
    this.phase.set('loading');
    await this.firstValueUntilLeave(from(this.dialogs.showError(translationKey)));
    this.history.returnTo(redirectTo);
    // The caller must not continue on a page that the user leaves.
    await this.firstValueUntilLeave(NEVER);
  }

  /**
   * Whether a visitor must sign in to submit the form: it changes a permit, or it has an empty field that only the account
   * can fill in.
   */
  shouldSignIn(): boolean {
    if (this.auth.isAuth.value || this.phase() !== 'form') return false;
    const isFollowUp = this.mode() !== 'new' && !this.isSubmittedRequest();
    if (isFollowUp) return true;
    const accountFields = this.getAccountFields();
    const needsAccount = ({ key, hide, props }: DataField) => {
      const isLocked = props['disabled'] || props['readonly'];
      return accountFields.includes(key) && !hide && isLocked && !hasValue(this.model()[key]);
    };
    return getDataFields(this.fields()).some(needsAccount);
  }

  askToSignIn() {
    return this.runExclusive(() => this.auth.askToSignIn());
  }

  // --- stored requests and permits

  /** Loads a request or permit by its number. Returns an error if the account may not read it or submit a change to it. */
  protected async findStoredRequest(number: string, numberType: 'request' | 'permit'): Promise<FindResult<Stored>> {
    const stored = await this.firstValueUntilLeave(defer(() => this.loadStoredRequest(number, numberType)));
    const hasFailed = stored === undefined;
    if (hasFailed) return { error: apiCallFailed };
    if (!stored?.isFound) return { error: notFound };
    const isForbidden = this.isSubmittedRequest() && !(await this.canRead(stored));
    if (isForbidden) return { error: { ...notFound, redirectTo: '/dashboard' } };
    return this.validateStoredRequest(stored);
  }

  /** Loads the related data of a request or permit. Returns an error if the user may not submit the form for it. */
  protected async validateStoredRequest(stored: Stored): Promise<FindResult<Stored>> {
    await this.firstValueUntilLeave(this.loadRelatedData(stored));
    if (this.isReadOnly()) return { stored };
    const error = await this.firstValueUntilLeave(this.findBlockingError(stored));
    return error ? { error } : { stored };
  }

  /** Emits the error that blocks a correction or a follow-up, if there is one. Errors from the config come first. */
  protected findBlockingError(stored: Stored): Observable<RequestError | undefined> {
    const isBlocking = ({ appliesTo, modes = FOLLOW_UP_MODES }: BlockingError<Stored>) =>
      modes.includes(this.mode()) && appliesTo(stored);
    const blockingError = this.config.blockingErrors?.find(isBlocking);
    if (blockingError) return of(blockingError);
    return runCheck(() => this.loadBlockingError(stored));
  }

  /**
   * Whether the account may read a request. Checks the owner in the record first, and then the request list. The list also
   * provides the sender and the status if the record lacks them.
   */
  private async canRead(stored: Stored): Promise<boolean> {
    const account = await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    this.senderId = this.getSenderId(stored);
    const isOwner = !account || hasSameId(account, [stored.customerId, this.senderId]);
    // The form shows the sender only if the account belongs to an organisation.
    const needsSender = !this.senderId && !!account?.organization && this.getPersonFields().length > 0;
    const isRecordComplete = isOwner && !needsSender;
    if (isRecordComplete && this.hasMatchingStatus(stored)) return true;

    const listSearch = isRecordComplete ? this.findInRequestListWithTimeout() : this.findInRequestList();
    const result = await this.firstValueUntilLeave(listSearch);
    this.senderId ??= result?.entry?.contactId;
    this.keepListedStatus(stored, result?.entry);
    return isOwner || !result?.isUnlisted;
  }

  /** Searches the request list of the account for the request of this page. */
  private findInRequestList(): Observable<ListSearchResult> {
    const { requestNumber } = this;
    return this.loadRequestList({ requestNumber }, 1, MAX_LISTED_REQUESTS).pipe(
      map((response) => {
        const items = response?.items;
        // The response also contains longer numbers that include this one.
        const entry = items?.find((item) => normalizeId(item.requestNumber) === normalizeId(requestNumber));
        const isListComplete = !!items && items.length >= (response?.totalCountRecords ?? 0);
        return { entry, isUnlisted: !entry && isListComplete };
      }),
    );
  }

  private findInRequestListWithTimeout() {
    return this.findInRequestList().pipe(timeout(REQUEST_LIST_TIMEOUT));
  }

  /** Changes the preview of a returned request into its correction, unless the user may not submit one. */
  protected async switchToCorrection(stored: Stored) {
    const isCorrectable = this.isReadOnly() && this.config.titles.correction && this.isReturned(stored);
    if (!isCorrectable) return;
    this.phase.set('loading');
    this.mode.set('correction');
    const result = await this.validateStoredRequest(stored);
    const isBlocked = 'error' in result || (await this.loadEligibilityError());
    if (!isBlocked) return this.optionsLoader.whenLoaded;
    this.mode.set('preview');
    await this.firstValueUntilLeave(this.loadRelatedData(stored));
  }

  /** Returns whether the department waits for a correction. The status in the request list has priority over the record. */
  protected getReturnStatus(stored: Stored): ReturnStatus {
    const listedStatus = this.listedStatuses.get(stored);
    const hasStatus = listedStatus || this.getStatusLabel(stored);
    if (!hasStatus) return 'unknown';
    const statuses = listedStatus ? [listedStatus] : [stored.statusReason, stored.status, stored.statusCode];
    const isReturned = statuses.some((status) => isOptionSelected(status, RETURNED_FOR_CORRECTION));
    return isReturned ? 'returned' : 'notReturned';
  }

  /** Whether the department waits for a correction. Undefined if the status is unknown. */
  protected isReturned(stored: Stored): boolean | undefined {
    const returnStatus = this.getReturnStatus(stored);
    return returnStatus === 'unknown' ? undefined : returnStatus === 'returned';
  }

  /** Whether the address is that of a correction. */
  protected isCorrectionUrl(): boolean {
    return this.route.snapshot.params['type'] === 'update';
  }

  /**
   * Whether the record and the URL agree on whether the request is returned. If not, the request list decides, because some
   * records use status codes of their own. Visitors have no request list.
   */
  private hasMatchingStatus(stored: Stored): boolean {
    const isVisitor = !this.auth.isAuth.value;
    return isVisitor || !!this.isReturned(stored) === this.isCorrectionUrl();
  }

  /** Stores the status from the request list if the record and the URL disagree. */
  private keepListedStatus(stored: Stored, listEntry?: CaseSummary) {
    const listedStatus = listEntry?.statusReason;
    if (listedStatus && !this.hasMatchingStatus(stored)) this.listedStatuses.set(stored, listedStatus);
  }

  /** Loads the latest version of the request. `isFound` is false if it no longer exists under its number. */
  protected loadLatestRequest(): Observable<Stored> {
    return defer(() => this.loadStoredRequest(this.requestNumber, 'request')).pipe(
      switchMap((stored) => {
        if (!stored) throw new Error(`The back office returned no data for request ${this.requestNumber}.`);
        if (!stored.isFound || this.hasMatchingStatus(stored)) return of(stored);
        return this.loadListedStatus(stored).pipe(map(() => stored));
      }),
    );
  }

  /** Loads the status of a request from the request list. */
  private loadListedStatus(stored: Stored): Observable<unknown> {
    // A correction needs the list, because only the list knows whether the request is still returned. There are two
    // exceptions: the record itself says so, or it has changed since the form was loaded, so nothing is submitted.
    const isListOptional =
      this.mode() !== 'correction' || this.isReturned(stored) || this.requestChanges.hasNewValues(stored);
    const listSearch = isListOptional
      ? this.findInRequestListWithTimeout().pipe(catchError(() => of(undefined)))
      : this.findInRequestList();
    return listSearch.pipe(tap((result) => this.keepListedStatus(stored, result?.entry)));
  }

  /** Whether the request has changed since the form was loaded, or no longer waits for a correction. */
  protected isFormStale(latestRequest: Stored): boolean {
    if (!latestRequest.isFound) return true;
    const isCorrectionClosed = this.mode() === 'correction' && this.getReturnStatus(latestRequest) === 'notReturned';
    return isCorrectionClosed || this.requestChanges.hasNewValues(latestRequest);
  }
}

/** A question that fails is a reason too. */
const runCheck = (check: () => Observable<RequestError | undefined>): Observable<RequestError | undefined> =>
  defer(check).pipe(catchError(() => of(apiCallFailed)));

/** Whether one of the IDs belongs to the account: to its person, its signed-in user or its organisation. */
function hasSameId({ contact, loggedInUser, organization }: AccountOrContactInfo, ids: unknown[]): boolean {
  const normalizedIds = ids.map(normalizeId);
  return [contact, loggedInUser, organization].some((part) => part?.id && normalizedIds.includes(normalizeId(part.id)));
}
