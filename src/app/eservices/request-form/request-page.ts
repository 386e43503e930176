import { afterNextRender, computed, Directive, ElementRef, inject, Injector, signal } from '@angular/core';
import { defer, from, Observable, of, skip, switchMap } from 'rxjs';
import { CreateResult, isAccepted, UpdateResult } from '../../api/shared';
import { AppConstants, ServiceKey } from '../../common/app-constants';
import { normalizeNumber } from '../../common/input-normalization';
import { HappinessMeterService } from '../../common/happiness-meter/happiness-meter.service';
import { trackUnsavedChanges, UnsavedForms } from '../../common/navigation/unsaved-forms';
import { PageFocus } from '../../common/navigation/page-focus';
import type { Fact } from '../../common/page/facts.component';
import { Model, retainFiles } from '../../forms/form-definition';
import { preventSubmitOnEnter } from '../../forms/enter-key';
import { FindResult, RequestAccessPage, SUBMIT_MESSAGES } from './request-access-page';
import { omitUnchangedEmptyFields } from './request-data';
import {
  apiCallFailed,
  cancellationPending,
  notFound,
  RequestError,
  RequestMode,
  StoredRequest,
  SubmitClient,
} from './request-config';
import type { RowList } from './row-list';
import { SubmitCounter } from './submit-counter';

/** Why nothing is sent over a newer request. */
const changedElsewhere: RequestError = { message: 'changedElsewhere' };
/** Only what the department writes about it is newer. */
const commentChanged: RequestError = { message: 'commentChanged' };

type SubmitResponse = CreateResult | UpdateResult | null;

/** Shows the user why the app has not submitted the form. */
type ShowConflict = () => Promise<void>;

/**
 * The life of a request page: it opens, reads what its address names, draws its form, sends it and starts again.
 *
 * A page declares what it is in `request`, and overrides the steps in which it goes its own way. An answer of the
 * back office reaches the page only while it is shown.
 */
@Directive()
export abstract class RequestPage<Stored extends StoredRequest = StoredRequest> extends RequestAccessPage<Stored> {
  private readonly survey = inject(HappinessMeterService);
  private readonly submitCounter = inject(SubmitCounter);
  private readonly unsavedForms = inject(UnsavedForms);

  protected readonly successTitle: string = 'successMessageTitle';
  readonly searchLabel: string = 'forms.buttons.search.label';
  /** What the page is for when its address names no other mode. */
  protected readonly defaultMode: RequestMode = 'new';
  readonly title = computed(() => {
    const mode = this.mode();
    return this.config.titles[mode === 'completion' ? 'preview' : mode] ?? '';
  });
  /**
   * Code of the action that a submitted request asks for, such as a renewal. Undefined if the form shows a permit or a new
   * request.
   */
  protected readonly requestedAction = computed(() => {
    if (!this.isSubmittedRequest()) return undefined;
    const actionCode = String(this.storedRequest()?.actionNeeded?.value ?? '');
    return actionCode || undefined;
  });

  protected readonly pageFocus = inject(PageFocus);
  private readonly injector = inject(Injector);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;
  /** The permit that is being looked for. The search goes on when the person has been elsewhere meanwhile. */
  private searchedNumber?: string;
  /** By which number the permit was found that is followed up. */
  private foundPermitNumber = '';
  /** What is on show has been accepted. */
  private isSubmitted = false;
  /** The person knows that the request has changed since. */
  private hasShownConflict = false;
  /** What was sent may have arrived all the same. */
  private isSubmitUnconfirmed = false;
  /** What somebody has entered into a request that has changed meanwhile: he can read and copy it until he leaves. */
  readonly unsavedEntries = signal<Fact[]>([]);
  private readonly hasUnsavedChanges = trackUnsavedChanges(() =>
    this.phase() === 'form' && !this.isSubmitted ? this.form() : undefined,
  );

  // --- the steps in which pages may differ

  /** Whether nothing shows before the choice lists are there. The box for a permit's number needs none, and who reads can begin. */
  protected shouldWaitForOptions(): boolean {
    return this.mode() === 'new' || this.mode() === 'correction';
  }

  /** The text in the bar above the form. */
  getHeader(): string {
    return 'forms.headers.applyRequest';
  }

  /** The page's row in the table of services; without one, the survey asks about the app as a whole. */
  protected getSurveyService(): ServiceKey | undefined {
    const { service, followUpServices } = this.config;
    return followUpServices?.[this.mode()] ?? service;
  }

  /** Asks the person once more before a complete form is sent. */
  protected async confirmSubmit(): Promise<boolean> {
    return true;
  }

  /** Whether a line above the buttons says that fields are missing, beside the fields' own messages. */
  protected hasMissingFieldsMessage(): boolean {
    return true;
  }

  /** What is told before anything that the fields lack: the key of its message. */
  protected getPriorityError(): string | undefined {
    return undefined;
  }

  /** Returns the translation key of an error that blocks the submit although all fields are valid, if there is one. */
  protected getSubmitError(): string | undefined {
    for (const list of this.rowLists) {
      const countError = list.getCountError();
      if (countError !== undefined) return countError;
    }
    return undefined;
  }

  /** Returns the last part of the translation key of an error if the back office has rejected the submit. */
  protected getResponseError(response?: CreateResult | UpdateResult | null): string | undefined {
    if (isAccepted(response)) return undefined;
    const isAlreadyBooked = this.config.isBooking && response?.requestNumber === '-1';
    return isAlreadyBooked ? 'errorMessageDetailsBookingError' : 'errorMessageDetails';
  }

  /** Whether something is sent that the back office has had before. The person then goes on at the dashboard. */
  protected isResubmit(): boolean {
    return this.isSubmittedRequest();
  }

  /** What is asked after the survey, where it is not the usual question. */
  protected getSurveyQuestion(): string | undefined {
    return undefined;
  }

  /** Shows the form of a stored request or permit. Its status decides whether the user can correct or complete it. */
  protected showStoredRequest(stored: Stored) {
    this.storedRequest.set(stored);
    const isCorrectionClosed = this.mode() === 'correction' && this.getReturnStatus(stored) === 'notReturned';
    if (isCorrectionClosed) this.mode.set('preview');
    const needsCompletion = this.mode() === 'preview' && this.config.needsCompletion?.(stored);
    if (needsCompletion) this.mode.set('completion');
    this.createForm(stored);
  }

  /** Submits the form data. Corrections use the review operation if the API client has one. */
  protected sendRequest(body: Model, client: SubmitClient = this.config.client): Observable<SubmitResponse> {
    if (this.isSubmittedRequest() && client.reviewRequest) return client.reviewRequest(this.requestNumber, body);
    return client.createOrModifyOrRenewRequest(body);
  }

  /** Whether the user can submit the form. Except for a new request, this needs a loaded request or permit. */
  canSubmitForm(): boolean {
    if (this.mode() === 'new') return true;
    return this.mode() !== 'preview' && !!this.storedRequest();
  }

  /** Whether there is something to press: a search, or the form that is sent. */
  hasSubmitButton(): boolean {
    return this.phase() === 'search' ? !this.isReadOnly() : this.canSubmitForm();
  }

  /** Returns the comment of the department on the request. Some services show it only if the request is returned. */
  getReviewComment(): string | undefined {
    const request = this.submittedRequest();
    const isReturned = this.isCorrectionUrl() || (request && this.isReturned(request));
    if (this.config.hidesComment && !isReturned) return undefined;
    return this.model()['reviewComment']?.trim();
  }

  /** Whether a way back stands below the form. */
  hasCancelButton(): boolean {
    return this.phase() === 'search' || this.canSubmitForm() || this.mode() === 'correction';
  }

  // --- entering and leaving

  protected load(): Promise<void> {
    this.takeUntilLeave(this.auth.contact.pipe(skip(1))).subscribe(() => this.prefillForm());
    this.refreshAccount();
    const isResubmitDone = this.isSubmitted && this.isResubmit();
    if (isResubmitDone) return this.history.returnTo('/dashboard').then(() => undefined);
    if (this.shouldKeepForm()) return this.resumeForm();
    this.unsavedEntries.set([]);
    this.readRouteParams();
    const accessCheck = this.checkAccess();
    const optionsLoad = this.reloadOptionLists();
    return this.loadForm(Promise.all([this.shouldWaitForOptions() && optionsLoad, accessCheck]));
  }

  /** Updates the form that the user left unfinished. Resolves when the options are loaded. */
  private resumeForm(): Promise<void> {
    // The user may have signed in or submitted another request since they left the page.
    this.checkAccess();
    const optionsLoad = this.reloadOptionLists();
    this.prefillForm();
    this.checkForUpdates();
    this.confirmUnsavedForm();
    return optionsLoad;
  }

  /** Asks whether to continue the unsaved form, because another user may have filled it in, and resets it if not. */
  private async confirmUnsavedForm() {
    if (!this.element) return;
    const shouldResume = await this.unsavedForms.confirmResume(this.element);
    if (!shouldResume) this.restart();
  }

  /** Whoever goes on with another form finds its top. */
  private restart() {
    // somebody may have signed in elsewhere since a visitor has begun
    this.auth.syncWithOtherTabs();
    this.refreshAccount();
    this.scrollToTop();
    this.loadForm();
  }

  /** Whether the form stays as it is when the user returns to the page. A stored request stays only if the user has changed it. */
  shouldKeepForm(): boolean {
    if (this.isSubmitted) return false;
    if (this.isSubmittedRequest()) return this.hasUnsavedChanges();
    return this.phase() === 'form' || this.phase() === 'search';
  }

  /** Loads the latest version of the visible request and shows what has changed. */
  private async checkForUpdates() {
    if (!this.isSubmittedRequest() || this.phase() !== 'form') return;
    const loadBeforeCall = this.currentLoad;
    const latestRequest = await this.firstValueUntilLeave(this.loadLatestRequest());
    const isStaleResponse = this.currentLoad !== loadBeforeCall;
    const isSubmitting = this.isSubmitted || this.commonService.isSending;
    if (!latestRequest?.isFound || isStaleResponse || isSubmitting) return;
    const isFormCurrent = this.storedRequest() && !this.isFormStale(latestRequest);
    if (isFormCurrent) await this.updateReviewComment(latestRequest, this.shouldKeepForm());
    else await this.replaceStaleForm(latestRequest);
  }

  /** Shows the latest version of the request. If the user has unsaved changes, the form stays and an error message appears once. */
  private async replaceStaleForm(latestRequest: Stored) {
    const hasUserChanges = this.shouldKeepForm();
    if (!hasUserChanges) return this.loadForm(undefined, latestRequest);
    if (this.containsUnconfirmedSubmit(latestRequest)) return this.showLatestRequest(latestRequest);
    if (this.hasShownConflict || !this.storedRequest()) return;
    this.hasShownConflict = true;
    await this.showError(changedElsewhere);
  }

  /** Updates the comment of the department. A user with unsaved changes gets a message if the department has changed it. */
  private async updateReviewComment(latestRequest: Stored, hasUserChanges = true) {
    const isCommentNew = this.requestChanges.hasNewComment(latestRequest);
    const { reviewComment } = latestRequest as Model;
    if (isCommentNew) Object.assign(this.storedRequest()!, { reviewComment });
    // The comment may also be the same one in another language.
    this.patchModel({ reviewComment });
    if (isCommentNew && hasUserChanges) await this.showError(commentChanged);
  }

  /** Whether the back office has stored the form data of a submit that got no response. */
  private containsUnconfirmedSubmit(latestRequest: Stored): boolean {
    if (!this.isSubmitUnconfirmed) return false;
    const needsUserInput =
      this.mode() === 'correction' ? this.isReturned(latestRequest) : this.config.needsCompletion?.(latestRequest);
    return !needsUserInput && !this.requestChanges.getUnsavedEntries(latestRequest).length;
  }

  /** Replaces a stale form with the latest version of the request, and lists the user's unsaved entries above it. */
  private async showLatestRequest(latestRequest: Stored) {
    if (!latestRequest.isFound) return this.showError(changedElsewhere);
    if (this.containsUnconfirmedSubmit(latestRequest))
      return this.showSuccess(new UpdateResult({ requestNumber: this.requestNumber }));
    const newEntries = this.requestChanges.getUnsavedEntries();
    this.unsavedEntries.update((earlierEntries) => [...newEntries, ...earlierEntries]);
    await this.loadForm(undefined, latestRequest);
    this.scrollToTop();
    await this.showError(changedElsewhere);
  }

  /** Reloads a page that failed to load. Otherwise updates the account and the visible request. */
  protected override refresh() {
    super.refresh(false);
    if (this.phase() === 'failed') {
      this.ionViewWillLeave();
      this.ionViewWillEnter();
      return;
    }
    this.auth.setUserContact();
    this.checkForUpdates();
  }

  private readRouteParams() {
    const { type, idRequestNumberForm } = this.route.snapshot.params;
    this.mode.set(this.getMode(type, idRequestNumberForm));
    this.requestNumber = this.isSubmittedRequest() ? idRequestNumberForm : '';
  }

  /** Gives the form up. */
  goBack() {
    this.commonService.goBackPage();
  }

  /** Returns the mode that the URL asks for. `type` and `requestNumber` are its path parameters. */
  protected getMode(type?: string, requestNumber?: string): RequestMode {
    const { titles, slugs } = this.config;
    if (requestNumber && type === 'update' && titles.correction) return 'correction';
    if (requestNumber && titles.preview) return 'preview';
    if (type && type === slugs?.modify) return 'modify';
    if (type && type === slugs?.renew) return 'renew';
    return this.defaultMode;
  }

  /**
   * Loads the request in the URL, if there is one, and then shows the form or the permit search. `latestRequest` is a newer
   * version of the visible request that is already loaded.
   */
  private async loadForm(dependencies?: Promise<unknown>, latestRequest?: Stored) {
    const thisLoad = {};
    this.currentLoad = thisLoad;
    // A read-only request stays visible while it reloads, and also if that fails.
    const visibleRequest = this.isReadOnly() && !this.isSubmitted ? this.storedRequest() : undefined;
    this.resetState(visibleRequest, latestRequest);
    const requestLoad = this.findInitialRequest(latestRequest);
    await dependencies;
    const account = await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    const result = await requestLoad;
    if (result && 'stored' in result) await this.switchToCorrection(result.stored);

    const isStale = this.currentLoad !== thisLoad;
    if (isStale) return;
    const isAccountMissing = this.auth.isAuth.value && !account;
    if (isAccountMissing) return this.phase.set('failed');
    const hasRequestFailed = result && 'error' in result && result.error === apiCallFailed;
    if (visibleRequest && hasRequestFailed) return this.showError(apiCallFailed);
    this.storedRequest.set(undefined);
    await this.showInitialForm(result);
  }

  /** Resets the state of the previous form before the next one loads. */
  private resetState(visibleRequest?: Stored, latestRequest?: Stored) {
    this.isSubmitted = false;
    this.hasShownConflict = false;
    this.isSubmitUnconfirmed = false;
    this.storedRequest.set(visibleRequest);
    if (!visibleRequest) this.phase.set('loading');
    // The loaded request decides whether the page switches to a correction or completion again.
    const hasKnownStatus = latestRequest && this.getReturnStatus(latestRequest) !== 'unknown';
    if (this.mode() === 'completion' || hasKnownStatus) this.mode.set('preview');
  }

  /** Finds the request that the page opens with. Undefined for a new request and for the permit search. */
  private findInitialRequest(latestRequest?: Stored): Promise<FindResult<Stored>> | undefined {
    if (latestRequest) return this.validateStoredRequest(latestRequest);
    if (this.requestNumber) return this.findStoredRequest(this.requestNumber, 'request');
    return undefined;
  }

  /** Shows the loaded request, an empty form, or the permit search. */
  private async showInitialForm(result?: FindResult<Stored>) {
    if (result) return this.showFindResult(result, (error) => this.handleLoadError(error));
    if (this.mode() === 'new' || this.isSubmittedRequest()) return this.createForm();
    this.showPermitSearch(this.searchedNumber);
    // The user left the page during a search.
    if (this.searchedNumber) await this.submit();
  }

  /** Translates the page. A form that the user can submit keeps its data, a read-only request loads again. */
  protected override async onLanguageChange() {
    if (this.isSubmitted) return;
    const isPreview = this.isSubmittedRequest() && !this.canSubmitForm();
    if (isPreview) return this.loadForm(this.loadOptionLists());
    await this.reloadOptionLists();
  }

  /**
   * Handles a request that cannot be shown, and returns the error for the user. After a failed API call the page stays open
   * and can load again. Other errors redirect to the dashboard.
   */
  protected handleLoadError(error: RequestError): RequestError {
    if (error !== apiCallFailed) return { ...error, redirectTo: '/dashboard' };
    this.phase.set('failed');
    return error;
  }

  /** The form opens with what is known of the account. What has changed since arrives later. */
  private refreshAccount() {
    if (this.auth.contact.value) this.auth.setUserContact();
  }

  // --- stored requests and permits

  /** Shows the form of a request or permit, or its error. `onError` handles errors without a redirect of their own. */
  private async showFindResult(result: FindResult<Stored>, onError: (error: RequestError) => RequestError) {
    if ('stored' in result) return this.showStoredRequest(result.stored);
    const { error } = result;
    await this.showError(error.redirectTo ? error : onError(error));
  }

  /** Finds the permit or request with the number in the search field and shows its form. */
  private async searchPermit() {
    const number = normalizeNumber(this.model()['permitNumber'] ?? '');
    if (!number) return;
    this.phase.set('loading');
    this.patchModel({ permitNumber: number });
    this.searchedNumber = number;
    const numberType = this.isSubmittedRequest() ? 'request' : 'permit';
    if (numberType === 'request') this.requestNumber = number;
    const result = await this.findStoredRequest(number, numberType);
    await this.optionsLoader.whenLoaded;
    this.searchedNumber = undefined;
    this.foundPermitNumber = number;
    await this.showFindResult(result, (error) => {
      this.showPermitSearch(number);
      return error;
    });
    this.focusNextField();
  }

  /** Leads the person on, to the form of a permit that was found or back to the box for its number. */
  protected focusNextField() {
    this.fieldFocus.focusFirstEditable(this.fields());
  }

  // --- sending

  /** Searches for the permit or submits the form, whichever the page shows. */
  submit() {
    return this.runExclusive(async () => {
      if (this.phase() === 'search') return this.searchPermit();
      if (this.canSubmitForm()) await this.submitForm();
    });
  }

  /** Handles the Enter key: it starts the permit search or adds the row that the user fills in, but never submits the form. */
  onEnterKey(event: Event) {
    if (this.phase() === 'search') return;
    const isInInput = preventSubmitOnEnter(event);
    if (!isInInput) return;
    const { id: inputId } = event.target as HTMLElement;
    const containsInput = ({ config }: RowList) =>
      Object.keys(config.columns).some((key) => this.formService.getField(key, this.fields())?.id === inputId);
    this.rowLists.find(containsInput)?.addRow();
  }

  /** Runs a check with the loading overlay and blocks the back button. Returns undefined if the check fails. */
  private runBeforeSubmit<T>(check: () => Promise<T>): Promise<T | undefined> {
    const checkCall = this.takeUntilLeave(defer(check));
    return this.firstValueUntilLeave(defer(() => this.commonService.send(checkCall)));
  }

  /** Loads the latest account data into the form. Returns false and shows an error if that fails. */
  private async updateApplicant(): Promise<boolean> {
    if (!this.auth.isAuth.value) return true;
    const account = await this.runBeforeSubmit(async () => {
      const latestAccount = await this.auth.reloadContact();
      // The form must render the new values before its validation.
      await new Promise<void>((resolve) => afterNextRender(resolve, { injector: this.injector }));
      return latestAccount;
    });
    if (account) return true;
    this.dialogs.showError();
    return false;
  }

  /** Validates and submits the form. Each step shows its own error and ends the submit if it fails. */
  protected async submitForm() {
    if (!(await this.updateApplicant())) return;
    if (this.prefilled.isFromEarlierDay())
      this.patchModel(this.prefilled.updateDate(this.getPrefilledValues(), this.model()));
    this.validateDates();
    if (!(await this.validateForm())) return;
    if (!(await this.validateEligibility())) return;
    if (!(await this.confirmSubmit())) return;
    for (const list of this.rowLists) list.commitInput();
    await this.sendForm();
  }

  /** Returns whether the form can be submitted, and shows the first error if not. */
  private async validateForm(): Promise<boolean> {
    const priorityError = this.getPriorityError();
    const hasInvalidFields = !priorityError && this.hasInvalidFields();
    this.showsMissingFields.set(!!priorityError || this.hasMissingFieldsMessage());
    if (hasInvalidFields) {
      this.fieldFocus.focusFirstInvalid(this.fields());
      return false;
    }
    if (!(await this.retryPendingLoads())) return false;
    const submitError = priorityError ?? this.getSubmitError() ?? this.findFileError();
    if (!submitError) return true;
    this.commonService.showMessageBar(this.translate.instant(submitError));
    return false;
  }

  /** Whether a field or an unfinished row has a validation error. */
  private hasInvalidFields(): boolean {
    const areRowsComplete = this.rowLists.every((list) => list.isInputComplete());
    return !areRowsComplete || this.hasErrors();
  }

  /** Returns whether the account may submit a request now, and shows the error if not. */
  private async validateEligibility(): Promise<boolean> {
    const check = await this.runBeforeSubmit(async () => ({ error: await this.loadEligibilityError() }));
    const error = check ? check.error : apiCallFailed;
    if (!error) return true;
    // The redirect of the error is left out, because it would discard the form data.
    await this.showError({ message: error.message });
    return false;
  }

  /** Sends the form data to the back office and shows the result. */
  private async sendForm() {
    const model = this.model();
    const isCorrection = this.mode() === 'correction';
    const body = this.createBody(
      isCorrection ? omitUnchangedEmptyFields(this.fields(), model, this.initialModel) : model,
    );
    let isSent = false;
    const submitCall = defer(() => {
      isSent = true;
      return this.sendRequest(body);
    });
    const result = await this.commonService.send(defer(() => this.submitUnlessStale(submitCall)));
    const hasConflict = typeof result === 'function';
    if (hasConflict) return result();
    const isUnconfirmed = isSent && !result;
    if (isUnconfirmed) {
      this.isSubmitUnconfirmed = true;
      retainFiles(this.fields(), this.model());
    }
    const responseError = this.getResponseError(result);
    if (responseError) this.dialogs.showError(`${SUBMIT_MESSAGES}.${responseError}`);
    else await this.showSuccess(result!);
  }

  /** Submits the form unless its request or permit has changed. In that case, emits a function that shows the conflict. */
  private submitUnlessStale(submitCall: Observable<SubmitResponse>): Observable<SubmitResponse | ShowConflict> {
    if (this.isSubmittedRequest()) return this.submitUnlessRequestChanged(submitCall);
    if (this.storedRequest()) return this.submitUnlessPermitBlocked(submitCall);
    return submitCall;
  }

  private submitUnlessRequestChanged(submitCall: Observable<SubmitResponse>) {
    return this.loadLatestRequest().pipe(
      switchMap((latestRequest): Observable<SubmitResponse | ShowConflict> => {
        if (this.isFormStale(latestRequest)) return of(() => this.showLatestRequest(latestRequest));
        const hasNewComment = this.requestChanges.hasNewComment(latestRequest);
        if (hasNewComment) return of(() => this.updateReviewComment(latestRequest));
        return this.requestChanges.deleteRemovedItems(latestRequest).pipe(switchMap(() => submitCall));
      }),
    );
  }

  private submitUnlessPermitBlocked(submitCall: Observable<SubmitResponse>) {
    return this.loadStoredRequest(this.foundPermitNumber, 'permit').pipe(
      switchMap((permit) => (permit?.isFound ? this.findBlockingError(permit) : of(notFound))),
      switchMap((error): Observable<SubmitResponse | ShowConflict> => {
        return error ? of(() => this.handleBlockedPermit(error)) : submitCall;
      }),
    );
  }

  /** Shows why the permit allows no follow-up. A pending cancellation means success if an earlier submit got no response. */
  private handleBlockedPermit(error: RequestError) {
    const hasReceivedCancellation = this.isSubmitUnconfirmed && error === cancellationPending;
    if (hasReceivedCancellation) return this.showSuccess(new UpdateResult());
    // The redirect of the error is left out, because it would discard the form data.
    return this.showError({ message: error.message });
  }

  /** Shows the success message and the survey, and then starts the next request if the account may submit one. */
  protected async showSuccess({ requestNumber, workingDays }: CreateResult | UpdateResult) {
    this.isSubmitted = true;
    this.unsavedEntries.set([]);
    this.submitCounter.count++;
    const nextEligibilityError = this.isResubmit() ? undefined : this.loadEligibilityError();
    const details = Number(workingDays) ? 'successMessageDetails' : 'successMessageWithoutDays';
    await this.dialogs.showMessage(
      `${SUBMIT_MESSAGES}.${this.successTitle}`,
      `${SUBMIT_MESSAGES}.${details}`,
      { code: requestNumber },
      { workDays: workingDays },
    );
    this.phase.set('loading');
    const isLastRequest = !!(await nextEligibilityError)?.redirectTo;
    this.openHappinessMeter(isLastRequest);
    const canStartNextRequest = !isLastRequest && !this.isResubmit();
    if (canStartNextRequest) this.restart();
  }

  /** Scrolls to the top of the page and focuses its heading. */
  private scrollToTop() {
    // The form may be part of another page, whose content then scrolls.
    const content = this.element?.querySelector('ion-content') ?? this.element?.closest('ion-content');
    content?.scrollToTop();
    this.pageFocus.focusHeading();
  }

  /** Asks the person what he thinks of the service. */
  protected openHappinessMeter(isLast = false) {
    const serviceKey = this.getSurveyService();
    const service = serviceKey && AppConstants.SERVICES[serviceKey];
    const isGlobal = !service || !this.auth.isAuth.value;
    const questionKey = this.getSurveyQuestion();
    const description = questionKey && this.translate.instant(`${SUBMIT_MESSAGES}.${questionKey}`);
    const target = { name: service?.Name, code: service?.Code, isGlobal, description, isLast };
    this.survey.openHappinessMeter(target, this.isResubmit());
  }
}
