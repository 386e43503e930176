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
const PERMIT_MODES: readonly RequestMode[] = ['renew', 'modify', 'cancel'];
/** Maximum number of requests that the app loads to find one in the request list. */
const MAX_LISTED_REQUESTS = 200;
/** Timeout in milliseconds for loading the status of a request from the request list. */
const REQUEST_LIST_TIMEOUT = 10_000;

/** Whether the department has returned a request for correction. */
type ReturnStatus = 'returned' | 'notReturned' | 'unknown';

/** Result of a search in the request list of the account. */
interface ListSearchResult {
  listedRequest?: CaseSummary;
  /** Whether the request is missing in the list. False if the response contains only a part of the list. */
  isMissingInList: boolean;
}

/** A loaded request or permit, or the error that prevents the user from using it. */
export type FindResult<Stored> = { storedRequest: Stored } | { error: RequestError };

/** Base class of `RequestPage`. Checks whether the user may submit a request, and loads stored requests and permits. */
@Directive()
export abstract class RequestAccessPage<Stored extends StoredRequest = StoredRequest> extends FormPage<Stored> {
  protected readonly history = inject(HistoryService);
  protected readonly authClient = inject(AuthClient);
  protected readonly route = inject(ActivatedRoute);
  /** Statuses from the request list. They have priority over the status in the record. */
  private readonly statusesFromList = new WeakMap<StoredRequest, OptionItem>();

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

  protected loadStoredRequest(
    requestOrPermitNumber: string,
    numberType: 'request' | 'permit',
  ): Observable<Stored | null> {
    return this.config.client.getRequest(requestOrPermitNumber, numberType);
  }

  /** Returns the ID of the user who submitted the request, if the record contains it. */
  protected getSubmitterId({ requesterId, contactId }: Stored): string | undefined {
    return requesterId ?? contactId;
  }

  /** Loads additional data that the form of a request or permit needs. */
  protected loadRelatedData(_stored: Stored): Observable<unknown> {
    return of(undefined);
  }

  /** Loads one page of the request list of the account. */
  protected loadRequestList(
    filter: object,
    pageNumber: number,
    pageSize: number,
  ): Observable<Page<CaseSummary> | null> {
    return this.authClient.getFilterSubmittedServices(filter, pageNumber, pageSize);
  }

  // --- Access

  /**
   * Returns the error that prevents the user from submitting a request now. It can change while the page is open, for
   * example when a licence expires.
   */
  protected getEligibilityError(): Promise<RequestError | undefined> {
    return this.firstValueUntilLeave(runCheck(() => this.checkEligibility(this.auth.contact.value)));
  }

  /** Shows an error if the account may not submit a request. Never resolves if the error redirects to another page. */
  protected async showEligibilityError() {
    await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    const error = await this.getEligibilityError();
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
  protected async findStoredRequest(
    requestOrPermitNumber: string,
    numberType: 'request' | 'permit',
  ): Promise<FindResult<Stored>> {
    const storedRequest = await this.firstValueUntilLeave(
      defer(() => this.loadStoredRequest(requestOrPermitNumber, numberType)),
    );
    const hasFailed = storedRequest === undefined;
    if (hasFailed) return { error: apiCallFailed };
    if (!storedRequest?.isFound) return { error: notFound };
    const isForbidden = this.isSubmittedRequest() && !(await this.canReadRequest(storedRequest));
    if (isForbidden) return { error: { ...notFound, redirectTo: '/dashboard' } };
    return this.validateStoredRequest(storedRequest);
  }

  /**
   * Loads related data of a request or permit, and checks whether the user may submit the form. Read-only requests need
   * no check.
   */
  protected async validateStoredRequest(storedRequest: Stored): Promise<FindResult<Stored>> {
    await this.firstValueUntilLeave(this.loadRelatedData(storedRequest));
    if (this.isReadOnly()) return { storedRequest };
    const error = await this.firstValueUntilLeave(this.findErrorThatPreventsSubmit(storedRequest));
    return error ? { error } : { storedRequest };
  }

  /**
   * Emits the error that prevents a correction or follow-up, or undefined. Checks the config before it calls the API.
   */
  protected findErrorThatPreventsSubmit(storedRequest: Stored): Observable<RequestError | undefined> {
    const isBlocking = ({ appliesTo, modes = PERMIT_MODES }: BlockingError<Stored>) =>
      modes.includes(this.mode()) && appliesTo(storedRequest);
    const blockingError = this.config.blockingErrors?.find(isBlocking);
    if (blockingError) return of(blockingError);
    return runCheck(() => this.loadBlockingError(storedRequest));
  }

  /**
   * Whether the account may read the request. Checks the request list if the record alone does not contain enough data.
   */
  private async canReadRequest(storedRequest: Stored): Promise<boolean> {
    const account = await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    this.submitterId = this.getSubmitterId(storedRequest);
    const isOwner = !account || hasSameId(account, [storedRequest.customerId, this.submitterId]);
    // Only the form of an organisation shows the user who submitted the request.
    const needsSubmitter = !this.submitterId && !!account?.organization && this.getPersonFieldKeys().length > 0;
    const canDecideWithoutList = isOwner && !needsSubmitter;
    if (canDecideWithoutList && this.isStatusConsistentWithUrl(storedRequest)) return true;

    // If only the status is unknown, the form opens after a timeout even without it.
    const listSearch = canDecideWithoutList ? this.findRequestInListWithTimeout() : this.findRequestInList();
    const result = await this.firstValueUntilLeave(listSearch);
    this.submitterId ??= result?.listedRequest?.contactId;
    this.rememberStatusFromList(storedRequest, result?.listedRequest);
    return isOwner || !result?.isMissingInList;
  }

  /** Searches for the request of this page in the request list of the account. */
  private findRequestInList(): Observable<ListSearchResult> {
    const { requestNumber } = this;
    return this.loadRequestList({ requestNumber }, 1, MAX_LISTED_REQUESTS).pipe(
      map((response) => {
        const items = response?.items;
        // The response also contains requests whose number only includes the searched number.
        const entry = items?.find((item) => normalizeId(item.requestNumber) === normalizeId(requestNumber));
        const isListComplete = !!items && items.length >= (response?.totalCountRecords ?? 0);
        return { listedRequest: entry, isMissingInList: !entry && isListComplete };
      }),
    );
  }

  private findRequestInListWithTimeout() {
    return this.findRequestInList().pipe(timeout(REQUEST_LIST_TIMEOUT));
  }

  /** Opens the correction instead of the preview if the request is returned and the user may correct it. */
  protected async openCorrectionIfReturned(storedRequest: Stored) {
    const isCorrectable = this.isReadOnly() && this.config.titles.correction && this.isReturned(storedRequest);
    if (!isCorrectable) return;
    this.phase.set('loading');
    this.mode.set('correction');
    const result = await this.validateStoredRequest(storedRequest);
    const isBlocked = 'error' in result || (await this.getEligibilityError());
    if (!isBlocked) return this.optionsLoader.whenLoaded;
    this.mode.set('preview');
    await this.firstValueUntilLeave(this.loadRelatedData(storedRequest));
  }

  /**
   * Returns whether the request is returned for correction. A status from the request list has priority over the
   * record.
   */
  protected getReturnStatus(storedRequest: Stored): ReturnStatus {
    const listedStatus = this.statusesFromList.get(storedRequest);
    const hasStatus = listedStatus || this.getStatusLabel(storedRequest);
    if (!hasStatus) return 'unknown';
    const statuses = listedStatus
      ? [listedStatus]
      : [storedRequest.statusReason, storedRequest.status, storedRequest.statusCode];
    const isReturned = statuses.some((status) => isOptionSelected(status, RETURNED_FOR_CORRECTION));
    return isReturned ? 'returned' : 'notReturned';
  }

  /** Whether the request is known to be returned for correction. */
  protected isReturned(storedRequest: Stored): boolean {
    return this.getReturnStatus(storedRequest) === 'returned';
  }

  /** Whether the URL opens the correction of a request. */
  protected isCorrectionUrl(): boolean {
    return this.route.snapshot.params['type'] === 'update';
  }

  /**
   * Whether the record and the URL agree that the request is returned or not. If they disagree, the status in the
   * request list decides, because some records have their own status codes.
   */
  private isStatusConsistentWithUrl(storedRequest: Stored): boolean {
    const isVisitor = !this.auth.isAuth.value;
    return isVisitor || this.isReturned(storedRequest) === this.isCorrectionUrl();
  }

  /** Stores the status from the request list if the record and the URL disagree. */
  private rememberStatusFromList(storedRequest: Stored, listedRequest?: CaseSummary) {
    const listedStatus = listedRequest?.statusReason;
    if (listedStatus && !this.isStatusConsistentWithUrl(storedRequest))
      this.statusesFromList.set(storedRequest, listedStatus);
  }

  /** Loads the latest version of the visible request. */
  protected loadLatestRequest(): Observable<Stored> {
    return defer(() => this.loadStoredRequest(this.requestNumber, 'request')).pipe(
      switchMap((storedRequest) => {
        if (!storedRequest) throw new Error(`The back office returned no data for request ${this.requestNumber}.`);
        if (!storedRequest.isFound || this.isStatusConsistentWithUrl(storedRequest)) return of(storedRequest);
        return this.loadStatusFromList(storedRequest).pipe(map(() => storedRequest));
      }),
    );
  }

  /** Loads the status of a request from the request list. */
  private loadStatusFromList(storedRequest: Stored): Observable<unknown> {
    // A correction needs the list, because only the list knows whether the request is still returned. There are two
    // exceptions: the record itself says so, or it has changed since the form was loaded, so nothing is submitted.
    const isListOptional =
      this.mode() !== 'correction' ||
      this.isReturned(storedRequest) ||
      this.requestChanges.hasRequestChanged(storedRequest);
    const listSearch = isListOptional
      ? this.findRequestInListWithTimeout().pipe(catchError(() => of(undefined)))
      : this.findRequestInList();
    return listSearch.pipe(tap((result) => this.rememberStatusFromList(storedRequest, result?.listedRequest)));
  }

  /** Whether the visible request has changed in the back office or can no longer be corrected. */
  protected isFormStale(latestRequest: Stored): boolean {
    if (!latestRequest.isFound) return true;
    const isCorrectionClosed = this.mode() === 'correction' && this.getReturnStatus(latestRequest) === 'notReturned';
    return isCorrectionClosed || this.requestChanges.hasRequestChanged(latestRequest);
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
