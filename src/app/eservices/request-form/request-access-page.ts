import { Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { catchError, defer, from, map, NEVER, Observable, of, switchMap, tap, timeout } from 'rxjs';
import { AccountOrContactInfo, AuthClient, CaseSummary } from '../../api/auth';
import { OptionItem, Page } from '../../api/shared';
import { RETURNED_FOR_CORRECTION } from '../../common/request-status';
import { hasValue } from '../../forms/option-lists.service';
import { DataField, getDataFields, isOptionSelected } from '../../forms/form-definition';
import { FormPage } from './form-page';
import { apiCallFailed, BlockingError, notFound, RequestError, RequestMode, StoredRequest } from './request-config';
import { normalizeId } from './request-data';

export const SUBMIT_MESSAGES = 'forms.notifications.submit';
/** Modes in which the user renews, modifies or cancels an existing permit. */
const PERMIT_MODES: readonly RequestMode[] = ['renew', 'modify', 'cancel'];
/** Maximum number of requests that the app loads when it searches for a request in the user's request list. */
const MAX_LISTED_REQUESTS = 200;
/** Milliseconds after which the app stops waiting for the user's request list. */
const REQUEST_LIST_TIMEOUT = 10_000;

/** Whether the department has returned a request to the user for correction. */
type CorrectionStatus = 'returned' | 'notReturned' | 'unknown';

/** Result of a search for one request in the user's request list. */
interface ListSearchResult {
  listedRequest?: CaseSummary;
  /** Whether the request is certainly not in the list. False if only a part of the list was loaded. */
  isMissingInList: boolean;
}

/** Result of a search by number: the request or permit, or the error that prevents the user from opening it. */
export type FindResult<Stored> = { storedRequest: Stored } | { error: RequestError };

/**
 * Base class of `RequestPage` that loads submitted requests and permits, and checks whether the user may open or submit
 * them.
 */
@Directive()
export abstract class RequestAccessPage<Stored extends StoredRequest = StoredRequest> extends FormPage<Stored> {
  protected readonly authClient = inject(AuthClient);
  protected readonly route = inject(ActivatedRoute);
  /** Request statuses from the user's request list. They replace the status in the loaded request. */
  private readonly statusesFromList = new WeakMap<StoredRequest, OptionItem>();

  /** Identifies the latest page load, so that the page can ignore responses of earlier loads. */
  protected currentLoad?: object;

  // --- Methods that service pages override

  /** Emits an error if the account may not submit a request, and otherwise undefined. */
  protected checkEligibility(_account: AccountOrContactInfo | null): Observable<RequestError | undefined> {
    return of(undefined);
  }

  /**
   * Emits an error if the API does not allow the user to correct the request, or to renew, modify or cancel the permit.
   */
  protected checkIfChangeIsAllowed(_storedRequest: Stored): Observable<RequestError | undefined> {
    return of(undefined);
  }

  protected loadStoredRequest(
    requestOrPermitNumber: string,
    numberType: 'request' | 'permit',
  ): Observable<Stored | null> {
    return this.config.client.getRequest(requestOrPermitNumber, numberType);
  }

  /** Returns the ID of the user who submitted the request. Undefined if the request does not contain it. */
  protected getSubmitterId({ requesterId, contactId }: Stored): string | undefined {
    return requesterId ?? contactId;
  }

  /** Loads additional data that the form needs to show a request or permit. */
  protected loadRelatedData(_storedRequest: Stored): Observable<unknown> {
    return of(undefined);
  }

  /** Loads one page of the user's request list. */
  protected loadRequestList(
    filter: object,
    pageNumber: number,
    pageSize: number,
  ): Observable<Page<CaseSummary> | null> {
    return this.authClient.getFilterSubmittedServices(filter, pageNumber, pageSize);
  }

  // --- Eligibility and sign-in

  /**
   * Returns the error that currently prevents the account from submitting a request, for example an expired licence.
   */
  protected getEligibilityError(): Promise<RequestError | undefined> {
    return this.firstValueUntilLeave(runCheck(() => this.checkEligibility(this.auth.contact.value)));
  }

  /** Shows an error if the account may not submit a request. Never resolves if the app then redirects the user. */
  protected async showEligibilityError() {
    await this.firstValueUntilLeave(from(this.auth.waitForAccount()));
    const error = await this.getEligibilityError();
    if (error && !this.isReadOnly()) await this.showError(error);
  }

  /**
   * Shows an error message. If the error has a `redirectTo` URL, then opens this URL, and the promise never resolves.
   */
  protected async showError({ message, redirectTo }: RequestError) {
    const translationKey = message.includes('.') ? message : `${SUBMIT_MESSAGES}.${message}`;
    if (!redirectTo) {
      await this.dialogs.showError(translationKey);
      return;
    }
    // Stops the current page load, so that no form appears if the user navigates back.
    this.currentLoad = undefined;
    this.phase.set('loading');
    await this.firstValueUntilLeave(from(this.dialogs.showError(translationKey)));
    this.commonService.replacePage(redirectTo);
    // Never resolves, because the calling function must not continue after the redirect.
    await this.firstValueUntilLeave(NEVER);
  }

  /** Whether a visitor must sign in to submit the form, because the form needs a permit or data from an account. */
  needsSignIn(): boolean {
    if (this.auth.isAuth.value || this.phase() !== 'form') return false;
    const isFollowUp = this.mode() !== 'new' && !this.isSubmittedRequest();
    if (isFollowUp) return true;
    const accountFields = this.getAccountFieldKeys();
    const needsAccount = ({ key, hide, props }: DataField) => {
      const isLocked = props['disabled'] || props['readonly'];
      return accountFields.includes(key) && !hide && isLocked && !hasValue(this.model()[key]);
    };
    return getDataFields(this.fields()).some(needsAccount);
  }

  askToSignIn() {
    return this.runUnlessActionIsRunning(() => this.auth.askToSignIn());
  }

  // --- Stored requests and permits

  /** Loads a request or permit by its number. Returns an error instead if the user may not open it. */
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
    return this.checkIfSubmitIsAllowed(storedRequest);
  }

  /**
   * Returns the request or permit if the user may submit the form for it, and otherwise an error. Does not check
   * requests that the user can only read.
   */
  protected async checkIfSubmitIsAllowed(storedRequest: Stored): Promise<FindResult<Stored>> {
    await this.firstValueUntilLeave(this.loadRelatedData(storedRequest));
    if (this.isReadOnly()) return { storedRequest };
    const error = await this.firstValueUntilLeave(this.findErrorThatPreventsSubmit(storedRequest));
    return error ? { error } : { storedRequest };
  }

  /**
   * Emits the error that prevents the user from submitting the form for this request or permit, or undefined if there
   * is none.
   */
  protected findErrorThatPreventsSubmit(storedRequest: Stored): Observable<RequestError | undefined> {
    const isBlocking = ({ appliesTo, modes = PERMIT_MODES }: BlockingError<Stored>) =>
      modes.includes(this.mode()) && appliesTo(storedRequest);
    const blockingError = this.config.blockingErrors?.find(isBlocking);
    if (blockingError) return of(blockingError);
    return runCheck(() => this.checkIfChangeIsAllowed(storedRequest));
  }

  /**
   * Whether the user may read the request. If the user's account does not own the request, the app searches the user's
   * request list.
   */
  private async canReadRequest(storedRequest: Stored): Promise<boolean> {
    const account = await this.firstValueUntilLeave(from(this.auth.waitForAccount()));
    this.submitterId = this.getSubmitterId(storedRequest);
    const isOwner = !account || hasSameId(account, [storedRequest.customerId, this.submitterId]);
    // The form of an organisation shows which user submitted the request, so the page needs the ID of this user.
    const needsSubmitter = !this.submitterId && !!account?.organization && this.getPersonalDataFieldKeys().length > 0;
    const canDecideWithoutList = isOwner && !needsSubmitter;
    if (canDecideWithoutList && this.isStatusConsistentWithUrl(storedRequest)) return true;

    // Uses a timeout if the app needs only the request status from the list.
    const listSearch = canDecideWithoutList ? this.searchUserRequestListWithTimeout() : this.searchUserRequestList();
    const result = await this.firstValueUntilLeave(listSearch);
    this.submitterId ??= result?.listedRequest?.contactId;
    this.replaceStatusThatContradictsUrl(storedRequest, result?.listedRequest);
    return isOwner || !result?.isMissingInList;
  }

  /** Searches for the request of this page in the user's request list. */
  private searchUserRequestList(): Observable<ListSearchResult> {
    const { requestNumber } = this;
    return this.loadRequestList({ requestNumber }, 1, MAX_LISTED_REQUESTS).pipe(
      map((response) => {
        const items = response?.items;
        // A search for "V-1" also finds "V-10", so the app compares the whole number.
        const listedRequest = items?.find((item) => normalizeId(item.requestNumber) === normalizeId(requestNumber));
        const isListComplete = !!items && items.length >= (response?.totalCountRecords ?? 0);
        return { listedRequest, isMissingInList: !listedRequest && isListComplete };
      }),
    );
  }

  private searchUserRequestListWithTimeout() {
    return this.searchUserRequestList().pipe(timeout(REQUEST_LIST_TIMEOUT));
  }

  /** Opens the correction form if the department has returned the request and the user may correct it. */
  protected async openCorrectionFormIfReturned(storedRequest: Stored) {
    const isCorrectable =
      this.isReadOnly() && this.config.titles.correction && this.isReturnedForCorrection(storedRequest);
    if (!isCorrectable) return;
    this.phase.set('loading');
    this.mode.set('correction');
    const findResult = await this.checkIfSubmitIsAllowed(storedRequest);
    const hasError = 'error' in findResult || (await this.getEligibilityError());
    if (!hasError) return this.optionsLoader.whenLoaded;
    this.mode.set('preview');
    // Loads the related data again, because the preview can need other data than the correction form.
    await this.firstValueUntilLeave(this.loadRelatedData(storedRequest));
  }

  /**
   * Returns whether the user must correct the request. Uses the status from the user's request list if there is one.
   */
  protected getCorrectionStatus(storedRequest: Stored): CorrectionStatus {
    const listedStatus = this.statusesFromList.get(storedRequest);
    const hasStatus = listedStatus || this.getStatusLabel(storedRequest);
    if (!hasStatus) return 'unknown';
    const statuses = listedStatus
      ? [listedStatus]
      : [storedRequest.statusReason, storedRequest.status, storedRequest.statusCode];
    const isReturned = statuses.some((status) => isOptionSelected(status, RETURNED_FOR_CORRECTION));
    return isReturned ? 'returned' : 'notReturned';
  }

  /** Whether the user must correct the request. False if the status is unknown. */
  protected isReturnedForCorrection(storedRequest: Stored): boolean {
    return this.getCorrectionStatus(storedRequest) === 'returned';
  }

  /** Whether the user has opened the URL for correcting a request. */
  protected hasCorrectionUrl(): boolean {
    return this.route.snapshot.params['type'] === 'update';
  }

  /**
   * Whether the URL matches the request status. Only requests that were returned for correction should have the
   * correction URL.
   */
  private isStatusConsistentWithUrl(storedRequest: Stored): boolean {
    const isVisitor = !this.auth.isAuth.value;
    return isVisitor || this.isReturnedForCorrection(storedRequest) === this.hasCorrectionUrl();
  }

  /** Uses the status from the user's request list if the status in the request does not match the URL. */
  private replaceStatusThatContradictsUrl(storedRequest: Stored, requestInList?: CaseSummary) {
    const listedStatus = requestInList?.statusReason;
    if (listedStatus && !this.isStatusConsistentWithUrl(storedRequest))
      this.statusesFromList.set(storedRequest, listedStatus);
  }

  /** Loads the visible request again to find out whether it has changed. */
  protected loadLatestRequest(): Observable<Stored> {
    return defer(() => this.loadStoredRequest(this.requestNumber, 'request')).pipe(
      switchMap((storedRequest) => {
        if (!storedRequest) throw new Error(`The back office returned no data for request ${this.requestNumber}.`);
        if (!storedRequest.isFound || this.isStatusConsistentWithUrl(storedRequest)) return of(storedRequest);
        return this.loadStatusFromUserRequestList(storedRequest).pipe(map(() => storedRequest));
      }),
    );
  }

  private loadStatusFromUserRequestList(storedRequest: Stored): Observable<unknown> {
    // The app needs the user's request list only if nothing else shows whether the user can still correct the request.
    const isListOptional =
      this.mode() !== 'correction' ||
      this.isReturnedForCorrection(storedRequest) ||
      this.requestChanges.hasRequestChanged(storedRequest);
    const listSearch = isListOptional
      ? this.searchUserRequestListWithTimeout().pipe(catchError(() => of(undefined)))
      : this.searchUserRequestList();
    return listSearch.pipe(tap((result) => this.replaceStatusThatContradictsUrl(storedRequest, result?.listedRequest)));
  }

  /** Whether the form shows outdated data, or the request can no longer be corrected. */
  protected isFormStale(latestRequest: Stored): boolean {
    if (!latestRequest.isFound) return true;
    const isCorrectionClosed =
      this.mode() === 'correction' && this.getCorrectionStatus(latestRequest) === 'notReturned';
    return isCorrectionClosed || this.requestChanges.hasRequestChanged(latestRequest);
  }
}

/** Runs `check` and emits its error, if any. If an API call fails, emits `apiCallFailed`. */
const runCheck = (check: () => Observable<RequestError | undefined>): Observable<RequestError | undefined> =>
  defer(check).pipe(catchError(() => of(apiCallFailed)));

/** Whether one of the IDs is the ID of the account owner, the signed-in user or their organisation. */
function hasSameId({ contact, loggedInUser, organization }: AccountOrContactInfo, ids: unknown[]): boolean {
  const normalizedIds = ids.map(normalizeId);
  return [contact, loggedInUser, organization].some((part) => part?.id && normalizedIds.includes(normalizeId(part.id)));
}
