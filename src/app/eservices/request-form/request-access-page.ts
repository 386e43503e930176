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
/** Modes in which the user renews, modifies or cancels a permit. */
const FOLLOW_UP_MODES: readonly RequestMode[] = ['renew', 'modify', 'cancel'];
/** Maximum number of requests that the app loads to find one in the request list. */
const MAX_LISTED_REQUESTS = 200;
/** Timeout in milliseconds for loading the status of a request from the request list. */
const REQUEST_LIST_TIMEOUT = 10_000;

/** Whether the department has returned a request for correction. */
type ReturnStatus = 'returned' | 'notReturned' | 'unknown';

/** Result of a search in the request list of the account. */
interface ListSearchResult {
  entry?: CaseSummary;
  /** Whether the request is missing in the list. False if the response contains only a part of the list. */
  isUnlisted: boolean;
}

/** A loaded request or permit, or the error that prevents the user from using it. */
export type FindResult<Stored> = { stored: Stored } | { error: RequestError };

/** Base class of `RequestPage`. Checks whether the user may submit a request, and loads stored requests and permits. */
@Directive()
export abstract class RequestAccessPage<Stored extends StoredRequest = StoredRequest> extends FormPage<Stored> {
  protected readonly history = inject(HistoryService);
  protected readonly authClient = inject(AuthClient);
  protected readonly route = inject(ActivatedRoute);
  /** Statuses from the request list. They have priority over the status in the record. */
  private readonly listedStatuses = new WeakMap<StoredRequest, OptionItem>();

  /** Identifies the latest page load. Responses of earlier loads are ignored. */
  protected currentLoad?: object;

  // --- Methods that service pages override

  /** Emits the error that prevents the account from submitting a request, or undefined. */
  protected checkEligibility(_account: AccountOrContactInfo | null): Observable<RequestError | undefined> {
    return of(undefined);
  }

  /** Emits the error that prevents a correction of this request or a follow-up of this permit, or undefined. */
  protected loadBlockingError(_stored: Stored): Observable<RequestError | undefined> {
    return of(undefined);
  }

  protected loadStoredRequest(number: string, numberType: 'request' | 'permit'): Observable<Stored | null> {
    return this.config.client.getRequest(number, numberType);
  }

  /** Returns the ID of the user who submitted the request, if the record contains it. */
  protected getSenderId({ requesterId, contactId }: Stored): string | undefined {
    return requesterId ?? contactId;
  }

  /** Loads additional data that the form of a request or permit needs. */
  protected loadRelatedData(_stored: Stored): Observable<unknown> {
    return of(undefined);
  }

  /** Loads one page of the request list of the account. */
  protected loadRequestList(filter: object, page: number, size: number): Observable<Page<CaseSummary> | null> {
    return this.authClient.getFilterSubmittedServices(filter, page, size);
  }

  // --- Access

  /**
   * Returns the error that prevents the user from submitting a request now. It can change while the page is open, for
   * example when a licence expires.
   */
  protected loadEligibilityError(): Promise<RequestError | undefined> {
    return this.firstValueUntilLeave(runCheck(() => this.checkEligibility(this.auth.contact.value)));
  }

  /** Shows an error if the account may not submit a request. Never resolves if the error redirects to another page. */
  protected async showEligibilityError() {
    await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    const error = await this.loadEligibilityError();
    if (error && !this.isReadOnly()) await this.showError(error);
  }

  /**
   * Shows an error message. If the error has a redirect, the user then leaves the page, and the promise never resolves.
   */
  protected async showError({ message, redirectTo }: RequestError) {
    const translationKey = message.includes('.') ? message : `${SUBMIT_MESSAGES}.${message}`;
    if (!redirectTo) {
      await this.dialogs.showError(translationKey);
      return;
    }
    // Without a current load, the user finds no form when they navigate back.
    this.currentLoad = undefined;
    this.phase.set('loading');
    await this.firstValueUntilLeave(from(this.dialogs.showError(translationKey)));
    this.history.returnTo(redirectTo);
    // This promise never resolves, so that the caller does not continue on the page that the user leaves.
    await this.firstValueUntilLeave(NEVER);
  }

  /** Whether a visitor must sign in before the submit, because the form is about a permit or needs account data. */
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

  // --- Stored requests and permits

  /** Loads a request or permit by its number, and checks whether the user may open it. */
  protected async findStoredRequest(number: string, numberType: 'request' | 'permit'): Promise<FindResult<Stored>> {
    const stored = await this.firstValueUntilLeave(defer(() => this.loadStoredRequest(number, numberType)));
    const hasFailed = stored === undefined;
    if (hasFailed) return { error: apiCallFailed };
    if (!stored?.isFound) return { error: notFound };
    const isForbidden = this.isSubmittedRequest() && !(await this.canRead(stored));
    if (isForbidden) return { error: { ...notFound, redirectTo: '/dashboard' } };
    return this.validateStoredRequest(stored);
  }

  /**
   * Loads related data of a request or permit, and checks whether the user may submit the form. Read-only requests need
   * no check.
   */
  protected async validateStoredRequest(stored: Stored): Promise<FindResult<Stored>> {
    await this.firstValueUntilLeave(this.loadRelatedData(stored));
    if (this.isReadOnly()) return { stored };
    const error = await this.firstValueUntilLeave(this.findBlockingError(stored));
    return error ? { error } : { stored };
  }

  /**
   * Emits the error that prevents a correction or follow-up, or undefined. Checks the config before it calls the API.
   */
  protected findBlockingError(stored: Stored): Observable<RequestError | undefined> {
    const isBlocking = ({ appliesTo, modes = FOLLOW_UP_MODES }: BlockingError<Stored>) =>
      modes.includes(this.mode()) && appliesTo(stored);
    const blockingError = this.config.blockingErrors?.find(isBlocking);
    if (blockingError) return of(blockingError);
    return runCheck(() => this.loadBlockingError(stored));
  }

  /**
   * Whether the account may read the request. Checks the request list if the record alone does not contain enough data.
   */
  private async canRead(stored: Stored): Promise<boolean> {
    const account = await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    this.senderId = this.getSenderId(stored);
    const isOwner = !account || hasSameId(account, [stored.customerId, this.senderId]);
    // Only the form of an organisation shows the user who submitted the request.
    const needsSender = !this.senderId && !!account?.organization && this.getPersonFields().length > 0;
    const needsStatus = !this.hasMatchingStatus(stored);
    if (isOwner && !needsSender && !needsStatus) return true;

    const needsOnlyStatus = isOwner && !needsSender;
    const listSearch = needsOnlyStatus ? this.findInRequestListWithTimeout() : this.findInRequestList();
    const result = await this.firstValueUntilLeave(listSearch);
    this.senderId ??= result?.entry?.contactId;
    this.keepListedStatus(stored, result?.entry);
    return isOwner || !result?.isUnlisted;
  }

  /** Searches for the request of this page in the request list of the account. */
  private findInRequestList(): Observable<ListSearchResult> {
    const { requestNumber } = this;
    return this.loadRequestList({ requestNumber }, 1, MAX_LISTED_REQUESTS).pipe(
      map((response) => {
        const items = response?.items;
        // The response also contains requests whose number only includes the searched number.
        const entry = items?.find((item) => normalizeId(item.requestNumber) === normalizeId(requestNumber));
        const isListComplete = !!items && items.length >= (response?.totalCountRecords ?? 0);
        return { entry, isUnlisted: !entry && isListComplete };
      }),
    );
  }

  private findInRequestListWithTimeout() {
    return this.findInRequestList().pipe(timeout(REQUEST_LIST_TIMEOUT));
  }

  /** Opens the correction instead of the preview if the request is returned and the user may correct it. */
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

  /**
   * Returns whether the request is returned for correction. A status from the request list has priority over the
   * record.
   */
  protected getReturnStatus(stored: Stored): ReturnStatus {
    const listedStatus = this.listedStatuses.get(stored);
    const hasStatus = listedStatus || this.getStatusLabel(stored);
    if (!hasStatus) return 'unknown';
    const statuses = listedStatus ? [listedStatus] : [stored.statusReason, stored.status, stored.statusCode];
    const isReturned = statuses.some((status) => isOptionSelected(status, RETURNED_FOR_CORRECTION));
    return isReturned ? 'returned' : 'notReturned';
  }

  /** Whether the request is known to be returned for correction. */
  protected isReturned(stored: Stored): boolean {
    return this.getReturnStatus(stored) === 'returned';
  }

  /** Whether the URL opens the correction of a request. */
  protected isCorrectionUrl(): boolean {
    return this.route.snapshot.params['type'] === 'update';
  }

  /**
   * Whether the record and the URL agree that the request is returned or not. If they disagree, the status in the
   * request list decides, because some records have their own status codes.
   */
  private hasMatchingStatus(stored: Stored): boolean {
    const isVisitor = !this.auth.isAuth.value;
    return isVisitor || this.isReturned(stored) === this.isCorrectionUrl();
  }

  /** Stores the status from the request list if the record and the URL disagree. */
  private keepListedStatus(stored: Stored, listEntry?: CaseSummary) {
    const listedStatus = listEntry?.statusReason;
    if (listedStatus && !this.hasMatchingStatus(stored)) this.listedStatuses.set(stored, listedStatus);
  }

  /** Loads the latest version of the visible request. */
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

  /** Whether the visible request has changed in the back office or can no longer be corrected. */
  protected isFormStale(latestRequest: Stored): boolean {
    if (!latestRequest.isFound) return true;
    const isCorrectionClosed = this.mode() === 'correction' && this.getReturnStatus(latestRequest) === 'notReturned';
    return isCorrectionClosed || this.requestChanges.hasNewValues(latestRequest);
  }
}

/** Runs a check that emits an error or undefined. A failed API call counts as an error, too. */
const runCheck = (check: () => Observable<RequestError | undefined>): Observable<RequestError | undefined> =>
  defer(check).pipe(catchError(() => of(apiCallFailed)));

/** Whether one of the IDs belongs to the account, its signed-in user or its organisation. */
function hasSameId({ contact, loggedInUser, organization }: AccountOrContactInfo, ids: unknown[]): boolean {
  const normalizedIds = ids.map(normalizeId);
  return [contact, loggedInUser, organization].some((part) => part?.id && normalizedIds.includes(normalizeId(part.id)));
}
