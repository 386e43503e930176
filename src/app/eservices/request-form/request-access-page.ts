import { Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { catchError, defer, from, map, NEVER, Observable, of, switchMap, tap, timeout } from 'rxjs';
import { AccountOrContactInfo, AuthClient, CaseSummary } from '../../api/auth';
import { OptionItem, Page } from '../../api/shared';
import { HistoryService } from '../../common/navigation/history.service';
import { RETURNED_FOR_CORRECTION } from '../../common/request-status';
import { hasValue } from '../../forms/option-lists.service';
import { getDataFields, isOptionSelected } from '../../forms/form-definition';
import { FormPage } from './form-page';
import { apiCallFailed, notFound, RequestError, RequestMode, StoredRequest } from './request-config';

export const SUBMIT_MESSAGES = 'forms.notifications.submit';
/** The requests that begin with a permit. */
const FOLLOW_UP_MODES: readonly RequestMode[] = ['renew', 'modify', 'cancel'];
/** So many requests are looked through for one. */
const MAX_LISTED_REQUESTS = 200;
/** Nobody waits longer to hear how far a request is, which its record mostly tells. */
const REQUEST_LIST_TIMEOUT = 10_000;

/** What became of the question for a request or permit. */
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

  /** The list in which such requests stand. */
  protected loadRequestList(
    ...args: [filter: object, page: number, size: number]
  ): Observable<Page<CaseSummary> | null> {
    return this.authClient.getFilterSubmittedServices(...args);
  }

  // --- who may go on

  /** What speaks against the person now: another window may have sent the same since he came, or his licence has ended. */
  protected loadEligibilityError(): Promise<RequestError | undefined> {
    return this.firstValueUntilLeave(runCheck(() => this.checkEligibility(this.auth.contact.value)));
  }

  /**
   * Ends when the person may go on; never for whoever is led elsewhere. When the question itself fails, the form stays: the
   * press asks again.
   */
  protected async checkAccess() {
    await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    const error = await this.loadEligibilityError();
    if (error && !this.isReadOnly()) await this.showError(error);
  }

  /**
   * Tells the reason. Where it leads to another page nothing goes on here, and nobody finds a form when he steps back.
   */
  protected async showError({ message, redirectTo }: RequestError) {
    const key = message.includes('.') ? message : `${SUBMIT_MESSAGES}.${message}`;
    if (!redirectTo) return void (await this.dialogs.showError(key));
    this.currentLoad = undefined;
    this.phase.set('loading');
    await this.firstValueUntilLeave(from(this.dialogs.showError(key)));
    this.history.returnTo(redirectTo);
    await this.firstValueUntilLeave(NEVER);
  }

  /** Whether nobody is signed in, and the form is about somebody's permit or shows a field that only an account can fill. */
  shouldSignIn(): boolean {
    if (this.auth.isAuth.value || this.phase() !== 'form') return false;
    if (this.mode() !== 'new' && !this.isSubmittedRequest()) return true;
    const accountFields = this.getAccountFields();
    return getDataFields(this.fields()).some(
      ({ key, hide, props }) =>
        accountFields.includes(key) &&
        !hide &&
        (props['disabled'] || props['readonly']) &&
        !hasValue(this.model()[key]),
    );
  }

  askToSignIn() {
    return this.runExclusive(() => this.auth.askToSignIn());
  }

  // --- stored requests and permits

  /** Reads a request or permit. Where something is to be sent about it, looks for a reason against that. */
  protected async findStoredRequest(number: string, numberType: 'request' | 'permit'): Promise<FindResult<Stored>> {
    const stored = await this.firstValueUntilLeave(defer(() => this.loadStoredRequest(number, numberType)));
    if (stored === undefined) return { error: apiCallFailed };
    if (!stored?.isFound) return { error: notFound };
    if (this.isSubmittedRequest() && !(await this.canRead(stored)))
      return { error: { ...notFound, redirectTo: '/dashboard' } };
    return this.validateStoredRequest(stored);
  }

  /** Looks for a reason against what is to be sent. */
  protected async validateStoredRequest(stored: Stored): Promise<FindResult<Stored>> {
    await this.firstValueUntilLeave(this.loadRelatedData(stored));
    const error = this.isReadOnly() ? undefined : await this.firstValueUntilLeave(this.findBlockingError(stored));
    return error ? { error } : { stored };
  }

  /** What speaks against a correction, or against a request that follows up a permit. */
  protected findBlockingError(stored: Stored): Observable<RequestError | undefined> {
    const blockingError = this.config.blockingErrors?.find(
      ({ appliesTo, modes = FOLLOW_UP_MODES }) => modes.includes(this.mode()) && appliesTo(stored),
    );
    return blockingError ? of(blockingError) : runCheck(() => this.loadBlockingError(stored));
  }

  /**
   * Whether the account may read a request, as far as anything tells. What the record does not say the list knows: whose the
   * request is, who of his colleagues has sent it, and how far it is.
   */
  private async canRead(stored: Stored): Promise<boolean> {
    const account = await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    const senderId = (this.senderId = this.getSenderId(stored));
    const ownerIds = [stored.customerId, senderId].map(normalizeId);
    const { contact, loggedInUser, organization } = { ...account };
    const matchesAccount =
      !account ||
      [contact, loggedInUser, organization].some((part) => part?.id && ownerIds.includes(normalizeId(part.id)));
    const isOwnerKnown = matchesAccount && (senderId || !organization || !this.getPersonFields().length);
    if (isOwnerKnown && this.hasMatchingStatus(stored)) return true;
    const listEntry = await this.firstValueUntilLeave(
      isOwnerKnown ? this.findInRequestListWithTimeout() : this.findInRequestList(),
    );
    this.senderId ??= listEntry?.contactId;
    this.keepListedStatus(stored, listEntry);
    return matchesAccount || listEntry !== null;
  }

  /**
   * What the list says of the request: null where it does not stand there, nothing where the list does not tell. It brings
   * all numbers that contain this one.
   */
  private findInRequestList(): Observable<CaseSummary | null | undefined> {
    const { requestNumber: number } = this;
    return this.loadRequestList({ requestNumber: number }, 1, MAX_LISTED_REQUESTS).pipe(
      map((response) => {
        const { items, totalCountRecords = 0 } = { ...response };
        const listEntry = items?.find(({ requestNumber }) => normalizeId(requestNumber) === normalizeId(number));
        return listEntry ?? (items && items.length >= totalCountRecords ? null : undefined);
      }),
    );
  }

  private findInRequestListWithTimeout() {
    return this.findInRequestList().pipe(timeout(REQUEST_LIST_TIMEOUT));
  }

  /** Leads whoever reads a returned request on to its correction, unless something speaks against that. */
  protected async switchToCorrection(stored: Stored) {
    if (!this.isReadOnly() || !this.config.titles.correction || !this.isReturned(stored)) return;
    this.phase.set('loading');
    this.mode.set('correction');
    const isBlocked = 'error' in (await this.validateStoredRequest(stored)) || (await this.loadEligibilityError());
    if (!isBlocked) return this.optionsLoader.whenLoaded;
    this.mode.set('preview');
    await this.firstValueUntilLeave(this.loadRelatedData(stored));
  }

  /** Whether the department waits for a correction, as far as anything tells. */
  protected isReturned(stored: Stored): boolean | undefined {
    const { statusReason, status, statusCode } = stored;
    const listedStatus = this.listedStatuses.get(stored);
    if (!listedStatus && !this.getStatusLabel(stored)) return undefined;
    return (listedStatus ? [listedStatus] : [statusReason, status, statusCode]).some((state) =>
      isOptionSelected(state, RETURNED_FOR_CORRECTION),
    );
  }

  /** Whether the address is that of a correction. */
  protected isCorrectionUrl(): boolean {
    return this.route.snapshot.params['type'] === 'update';
  }

  /**
   * Whether a record and the address agree in whether the request is returned. Where they do not, the list decides: some
   * records number their states in ways of their own.
   */
  private hasMatchingStatus(stored: Stored): boolean {
    return !!this.isReturned(stored) === this.isCorrectionUrl() || !this.auth.isAuth.value;
  }

  private keepListedStatus(stored: Stored, listEntry?: CaseSummary | null) {
    if (listEntry?.statusReason && !this.hasMatchingStatus(stored))
      this.listedStatuses.set(stored, listEntry.statusReason);
  }

  /** The request as it is now, also where there is none any more: some corrections come as new requests. */
  protected loadLatestRequest(): Observable<Stored> {
    return defer(() => this.loadStoredRequest(this.requestNumber, 'request')).pipe(
      switchMap((stored) => {
        if (!stored) throw new Error(`Nothing tells of request ${this.requestNumber}.`);
        if (!stored.isFound || this.hasMatchingStatus(stored)) return of(stored);
        // A correction needs the list, because only the list knows whether the request is still returned. There are two
        // exceptions: the record itself says so, or it has changed since the form was loaded, so nothing is submitted.
        const isListOptional =
          this.mode() !== 'correction' || this.isReturned(stored) || this.requestChanges.hasNewValues(stored);
        const listEntry = isListOptional
          ? this.findInRequestListWithTimeout().pipe(catchError(() => of(undefined)))
          : this.findInRequestList();
        return listEntry.pipe(
          tap((listEntry) => this.keepListedStatus(stored, listEntry)),
          map(() => stored),
        );
      }),
    );
  }

  /** Whether a request has changed since it was drawn, or waits for no correction any more. */
  protected isFormStale(latestRequest: Stored): boolean {
    const isCorrectionClosed =
      !latestRequest.isFound || (this.mode() === 'correction' && this.isReturned(latestRequest) === false);
    return isCorrectionClosed || this.requestChanges.hasNewValues(latestRequest);
  }
}

/** A question that fails is a reason too. */
const runCheck = (check: () => Observable<RequestError | undefined>): Observable<RequestError | undefined> =>
  defer(check).pipe(catchError(() => of(apiCallFailed)));

/** The back office writes one identifier in small letters here and in capital ones there. */
const normalizeId = (text?: unknown) => String(text ?? '').toLowerCase();
