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
import { omitFieldsThatStayedEmpty } from './request-data';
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

/** Error message for a request that has changed in the back office since the form was loaded. */
const requestHasChanged: RequestError = { message: 'changedElsewhere' };
/** Error message for a request to which the department has written a new comment. */
const reviewCommentHasChanged: RequestError = { message: 'commentChanged' };

type SubmitResponse = CreateResult | UpdateResult | null;

/** Function that shows the user why the app has not submitted the form. */
type ShowReason = () => Promise<void>;

/**
 * Base class of the request pages of all services. Loads and shows the form, submits it and shows the result.
 *
 * A service page defines its `config` and can override single steps.
 */
@Directive()
export abstract class RequestPage<Stored extends StoredRequest = StoredRequest> extends RequestAccessPage<Stored> {
  private readonly survey = inject(HappinessMeterService);
  private readonly submitCounter = inject(SubmitCounter);
  private readonly unsavedForms = inject(UnsavedForms);

  protected readonly successTitle: string = 'successMessageTitle';
  readonly searchLabel: string = 'forms.buttons.search.label';
  /** Mode of the page if its URL does not contain one. */
  protected readonly defaultMode: RequestMode = 'new';
  readonly title = computed(() => {
    const mode = this.mode();
    return this.config.titles[mode === 'completion' ? 'preview' : mode] ?? '';
  });
  /**
   * Code of the action that the user has requested, such as the renewal of a permit. Only submitted requests have one.
   */
  protected readonly requestedAction = computed(() => {
    if (!this.isSubmittedRequest()) return undefined;
    const actionCode = String(this.storedRequest()?.actionNeeded?.value ?? '');
    return actionCode || undefined;
  });

  protected readonly pageFocus = inject(PageFocus);
  private readonly injector = inject(Injector);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;
  /**
   * Number of the permit that the app is searching for. The search starts again if the user leaves the page and
   * returns.
   */
  private searchedNumber?: string;
  /** Number that the user entered to find the permit. */
  private enteredPermitNumber = '';
  /** Whether the visible form was submitted successfully. */
  private isSubmitted = false;
  /** Whether the user has seen the message that the request has changed in the back office. */
  private hasShownChangeMessage = false;
  /** Whether the response to a submit was lost, so that the back office may have stored the request. */
  private isSubmitResponseMissing = false;
  /**
   * Values that the user entered before the request changed in the back office. The page shows them, so that the user
   * can copy them.
   */
  readonly unsavedInput = signal<Fact[]>([]);
  private readonly hasUnsavedChanges = trackUnsavedChanges(() =>
    this.phase() === 'form' && !this.isSubmitted ? this.form() : undefined,
  );

  // --- Methods that service pages override

  /**
   * Whether the form appears only after its options are loaded. The permit search and read-only requests do not need
   * them.
   */
  protected shouldWaitForOptions(): boolean {
    return this.mode() === 'new' || this.mode() === 'correction';
  }

  /** Returns the translation key of the text in the page header. */
  getHeader(): string {
    return 'forms.headers.applyRequest';
  }

  /** Returns the service that the satisfaction survey is about. Without one, the survey is about the whole app. */
  protected getSurveyService(): ServiceKey | undefined {
    const { service, followUpServices } = this.config;
    return followUpServices?.[this.mode()] ?? service;
  }

  /** Asks the user to confirm the submit. By default, no confirmation is necessary. */
  protected async confirmSubmit(): Promise<boolean> {
    return true;
  }

  /** Whether a message above the submit button says that required fields are missing. */
  protected hasMissingFieldsMessage(): boolean {
    return true;
  }

  /** Returns the translation key of an error that is more important than missing fields, or undefined. */
  protected getPriorityError(): string | undefined {
    return undefined;
  }

  /** Returns the translation key of an error that prevents the submit although all fields are valid, or undefined. */
  protected getSubmitError(): string | undefined {
    for (const list of this.rowLists) {
      const countError = list.getRowCountError();
      if (countError !== undefined) return countError;
    }
    return undefined;
  }

  /** Returns the key of the error message if the back office has rejected the request, or undefined. */
  protected getResponseError(submitResponse?: CreateResult | UpdateResult | null): string | undefined {
    if (isAccepted(submitResponse)) return undefined;
    const isAlreadyBooked = this.config.isBooking && submitResponse?.requestNumber === '-1';
    return isAlreadyBooked ? 'errorMessageDetailsBookingError' : 'errorMessageDetails';
  }

  /** Whether the user submits a request that the back office already has. The dashboard opens after such a submit. */
  protected isResubmit(): boolean {
    return this.isSubmittedRequest();
  }

  /** Returns the key of the question that follows the satisfaction survey, or undefined for the default question. */
  protected getSurveyQuestion(): string | undefined {
    return undefined;
  }

  /** Shows the form of a submitted request or permit, in the mode that its status requires. */
  protected showStoredRequest(storedRequest: Stored) {
    this.storedRequest.set(storedRequest);
    const isCorrectionClosed = this.mode() === 'correction' && this.getReturnStatus(storedRequest) === 'notReturned';
    if (isCorrectionClosed) this.mode.set('preview');
    const needsCompletion = this.mode() === 'preview' && this.config.needsCompletion?.(storedRequest);
    if (needsCompletion) this.mode.set('completion');
    this.createForm(storedRequest);
  }

  /** Submits the request body to the back office. */
  protected sendRequest(requestBody: Model, client: SubmitClient = this.config.client): Observable<SubmitResponse> {
    if (this.isSubmittedRequest() && client.reviewRequest) return client.reviewRequest(this.requestNumber, requestBody);
    return client.createOrModifyOrRenewRequest(requestBody);
  }

  /** Whether the form can be submitted. Read-only requests, and permits that are not loaded yet, cannot. */
  canSubmitForm(): boolean {
    if (this.mode() === 'new') return true;
    return this.mode() !== 'preview' && !!this.storedRequest();
  }

  /** Whether the page has a button that submits the form or starts the permit search. */
  hasSubmitButton(): boolean {
    return this.phase() === 'search' ? !this.isReadOnly() : this.canSubmitForm();
  }

  /** Returns the comment of the department, unless the service hides it. */
  getReviewComment(): string | undefined {
    const request = this.submittedRequest();
    const isReturned = this.isCorrectionUrl() || (request && this.isReturned(request));
    if (this.config.hidesComment && !isReturned) return undefined;
    return this.model()['reviewComment']?.trim();
  }

  hasCancelButton(): boolean {
    return this.phase() === 'search' || this.canSubmitForm() || this.mode() === 'correction';
  }

  // --- Opening and leaving the page

  protected load(): Promise<void> {
    this.takeUntilLeave(this.auth.contact.pipe(skip(1))).subscribe(() => this.prefillForm());
    this.refreshAccount();
    const isResubmitDone = this.isSubmitted && this.isResubmit();
    if (isResubmitDone) return this.history.returnTo('/dashboard').then(() => undefined);
    if (this.shouldKeepForm()) return this.resumeForm();
    this.unsavedInput.set([]);
    this.readRouteParams();
    const eligibilityCheck = this.showEligibilityError();
    const optionsLoad = this.reloadOptionLists();
    const requiredLoads: Promise<void>[] = [eligibilityCheck];
    if (this.shouldWaitForOptions()) requiredLoads.push(optionsLoad);
    return this.loadForm(Promise.all(requiredLoads));
  }

  /** Updates the existing form when the user returns to the page. */
  private resumeForm(): Promise<void> {
    // The user may have signed in or submitted another request in the meantime.
    this.showEligibilityError();
    const optionsLoad = this.reloadOptionLists();
    this.prefillForm();
    this.checkForRequestChanges();
    this.askToResumeUnsavedForm();
    return optionsLoad;
  }

  /**
   * Asks the user whether they want to continue an unsaved form that a previous user may have left, and otherwise
   * resets it.
   */
  private async askToResumeUnsavedForm() {
    if (!this.element) return;
    const shouldResume = await this.unsavedForms.confirmResume(this.element);
    if (!shouldResume) this.showNewForm();
  }

  /** Shows a new form and scrolls to its top. */
  private showNewForm() {
    // The user may have signed in in another browser tab.
    this.auth.syncWithOtherTabs();
    this.refreshAccount();
    this.scrollToTop();
    this.loadForm();
  }

  /**
   * Whether the form stays open when the user returns to the page. A submitted request stays only if it has unsaved
   * changes.
   */
  shouldKeepForm(): boolean {
    if (this.isSubmitted) return false;
    if (this.isSubmittedRequest()) return this.hasUnsavedChanges();
    return this.phase() === 'form' || this.phase() === 'search';
  }

  /** Loads the latest version of the visible request and updates the page if something has changed. */
  private async checkForRequestChanges() {
    if (!this.isSubmittedRequest() || this.phase() !== 'form') return;
    const loadBeforeCall = this.currentLoad;
    const latestRequest = await this.firstValueUntilLeave(this.loadLatestRequest());
    const isStaleResponse = this.currentLoad !== loadBeforeCall;
    const isSubmitting = this.isSubmitted || this.commonService.isSending;
    if (!latestRequest?.isFound || isStaleResponse || isSubmitting) return;
    const isFormCurrent = this.storedRequest() && !this.isFormStale(latestRequest);
    if (isFormCurrent) await this.updateReviewComment(latestRequest, this.shouldKeepForm());
    else await this.updateStaleForm(latestRequest);
  }

  /** Shows the latest version of a changed request. If the user has unsaved changes, shows only a message. */
  private async updateStaleForm(latestRequest: Stored) {
    const hasUnsavedChanges = this.shouldKeepForm();
    if (!hasUnsavedChanges) return this.loadForm(undefined, latestRequest);
    if (this.containsSubmittedData(latestRequest)) return this.replaceFormWithLatestRequest(latestRequest);
    if (this.hasShownChangeMessage || !this.storedRequest()) return;
    this.hasShownChangeMessage = true;
    await this.showError(requestHasChanged);
  }

  /** Updates the comment of the department, and shows a message if it is new and the user has unsaved changes. */
  private async updateReviewComment(latestRequest: Stored, hasUnsavedChanges = true) {
    const isCommentNew = this.requestChanges.hasNewReviewComment(latestRequest);
    const { reviewComment } = latestRequest as Model;
    if (isCommentNew) Object.assign(this.storedRequest()!, { reviewComment });
    // The form also needs the comment if it is only a translation of the previous one.
    this.patchModel({ reviewComment });
    if (isCommentNew && hasUnsavedChanges) await this.showError(reviewCommentHasChanged);
  }

  /** Whether an earlier submit without a response was successful, because the latest request contains its data. */
  private containsSubmittedData(latestRequest: Stored): boolean {
    if (!this.isSubmitResponseMissing) return false;
    const needsUserInput =
      this.mode() === 'correction' ? this.isReturned(latestRequest) : this.config.needsCompletion?.(latestRequest);
    return !needsUserInput && !this.requestChanges.getUnsavedInput(latestRequest).length;
  }

  /** Shows the latest version of the request, with the user's unsaved entries above the form. */
  private async replaceFormWithLatestRequest(latestRequest: Stored) {
    if (!latestRequest.isFound) return this.showError(requestHasChanged);
    if (this.containsSubmittedData(latestRequest))
      return this.showSuccess(new UpdateResult({ requestNumber: this.requestNumber }));
    const newInput = this.requestChanges.getUnsavedInput();
    this.unsavedInput.update((earlierInput) => [...newInput, ...earlierInput]);
    await this.loadForm(undefined, latestRequest);
    this.scrollToTop();
    await this.showError(requestHasChanged);
  }

  /** Loads the page again if it has failed. Otherwise, checks for updates of the account and the request. */
  protected override refresh() {
    super.refresh(false);
    if (this.phase() === 'failed') {
      this.ionViewWillLeave();
      this.ionViewWillEnter();
      return;
    }
    this.auth.setUserContact();
    this.checkForRequestChanges();
  }

  private readRouteParams() {
    const { type, idRequestNumberForm } = this.route.snapshot.params;
    this.mode.set(this.getMode(type, idRequestNumberForm));
    this.requestNumber = this.isSubmittedRequest() ? idRequestNumberForm : '';
  }

  goBack() {
    this.commonService.goBackPage();
  }

  /** Returns the mode of the page for the path parameters of its URL. */
  protected getMode(urlType?: string, requestNumber?: string): RequestMode {
    const { titles, slugs } = this.config;
    if (requestNumber && urlType === 'update' && titles.correction) return 'correction';
    if (requestNumber && titles.preview) return 'preview';
    if (urlType && urlType === slugs?.modify) return 'modify';
    if (urlType && urlType === slugs?.renew) return 'renew';
    return this.defaultMode;
  }

  /**
   * Loads the request in the URL, if there is one, and shows the form or the permit search. With `latestRequest`, shows
   * this request instead of loading it.
   */
  private async loadForm(requiredLoads?: Promise<unknown>, latestRequest?: Stored) {
    const thisLoad = {};
    this.currentLoad = thisLoad;
    // A read-only request stays visible while it reloads.
    const visibleRequest = this.isReadOnly() && !this.isSubmitted ? this.storedRequest() : undefined;
    this.resetPageState(visibleRequest, latestRequest);
    // Starts before the dependencies are loaded, so that the API calls run in parallel.
    const requestLoad = this.findInitialRequest(latestRequest);
    await requiredLoads;
    const account = await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    const findResult = await requestLoad;
    if (findResult && 'storedRequest' in findResult) await this.openCorrectionIfReturned(findResult.storedRequest);

    const hasNewerLoad = this.currentLoad !== thisLoad;
    if (hasNewerLoad) return;
    const isAccountMissing = this.auth.isAuth.value && !account;
    if (isAccountMissing) return this.phase.set('failed');
    const hasApiCallFailed = findResult && 'error' in findResult && findResult.error === apiCallFailed;
    if (visibleRequest && hasApiCallFailed) return this.showError(apiCallFailed);
    this.storedRequest.set(undefined);
    await this.showInitialForm(findResult);
  }

  /** Resets the page before another form or request loads. */
  private resetPageState(requestToKeepVisible?: Stored, latestRequest?: Stored) {
    this.isSubmitted = false;
    this.hasShownChangeMessage = false;
    this.isSubmitResponseMissing = false;
    this.storedRequest.set(requestToKeepVisible);
    if (!requestToKeepVisible) this.phase.set('loading');
    // The status of the request can then change the mode to `correction` or `completion`.
    const hasKnownStatus = latestRequest && this.getReturnStatus(latestRequest) !== 'unknown';
    if (this.mode() === 'completion' || hasKnownStatus) this.mode.set('preview');
  }

  /**
   * Returns the request that the page opens with. Undefined if the page opens with an empty form or the permit search.
   */
  private findInitialRequest(latestRequest?: Stored): Promise<FindResult<Stored>> | undefined {
    if (latestRequest) return this.validateStoredRequest(latestRequest);
    if (this.requestNumber) return this.findStoredRequest(this.requestNumber, 'request');
    return undefined;
  }

  /** Shows the loaded request, an empty form or the permit search. */
  private async showInitialForm(findResult?: FindResult<Stored>) {
    if (findResult) return this.showRequestOrError(findResult, (error) => this.handleLoadError(error));
    if (this.mode() === 'new' || this.isSubmittedRequest()) return this.createForm();
    this.showPermitSearch(this.searchedNumber);
    // The user has left the page during a search, so it starts again.
    if (this.searchedNumber) await this.submit();
  }

  /** Translates the page. A read-only request is loaded again, because its texts come from the API. */
  protected override async onLanguageChange() {
    if (this.isSubmitted) return;
    const isPreview = this.isSubmittedRequest() && !this.canSubmitForm();
    if (isPreview) return this.loadForm(this.loadOptionLists());
    await this.reloadOptionLists();
  }

  /** Decides what happens if the request cannot be opened, and returns the error for the user. */
  protected handleLoadError(error: RequestError): RequestError {
    if (error !== apiCallFailed) return { ...error, redirectTo: '/dashboard' };
    this.phase.set('failed');
    return error;
  }

  /** Reloads the account data. Until the response arrives, the form uses the data that is already loaded. */
  private refreshAccount() {
    if (this.auth.contact.value) this.auth.setUserContact();
  }

  // --- Stored requests and permits

  /** Shows the form of the request or permit, or an error. `onError` can replace errors that do not redirect. */
  private async showRequestOrError(findResult: FindResult<Stored>, onError: (error: RequestError) => RequestError) {
    if ('storedRequest' in findResult) return this.showStoredRequest(findResult.storedRequest);
    const { error } = findResult;
    await this.showError(error.redirectTo ? error : onError(error));
  }

  /** Searches for the permit with the number that the user has entered. */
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
    this.enteredPermitNumber = number;
    await this.showRequestOrError(result, (error) => {
      this.showPermitSearch(number);
      return error;
    });
    this.setFocusAfterPermitSearch();
  }

  /** Focuses the first field that the user can edit. */
  protected setFocusAfterPermitSearch() {
    this.fieldFocus.focusFirstEditable(this.fields());
  }

  // --- Submit

  /** Submits the form, or starts the permit search if it is visible. */
  submit() {
    return this.runExclusive(async () => {
      if (this.phase() === 'search') return this.searchPermit();
      if (this.canSubmitForm()) await this.submitForm();
    });
  }

  /**
   * Adds a row if the user presses Enter in its fields. Enter never submits the form, because the user may not be
   * finished.
   */
  onEnterKey(event: Event) {
    if (this.phase() === 'search') return;
    const isInInput = preventSubmitOnEnter(event);
    if (!isInInput) return;
    const { id: inputId } = event.target as HTMLElement;
    const containsInput = ({ config }: RowList) =>
      Object.keys(config.columns).some((key) => this.formService.getField(key, this.fields())?.id === inputId);
    this.rowLists.find(containsInput)?.addRow();
  }

  /** Runs a check under the loading overlay. Returns undefined if the check fails. */
  private runCheckBeforeSubmit<T>(check: () => Promise<T>): Promise<T | undefined> {
    const checkUntilLeave = this.takeUntilLeave(defer(check));
    return this.firstValueUntilLeave(defer(() => this.commonService.send(checkUntilLeave)));
  }

  /** Loads the latest account data into the form. Returns false and shows an error if this fails. */
  private async reloadAccountData(): Promise<boolean> {
    if (!this.auth.isAuth.value) return true;
    const account = await this.runCheckBeforeSubmit(async () => {
      const latestAccount = await this.auth.reloadContact();
      // The validation needs the form with the new account data.
      await new Promise<void>((resolve) => afterNextRender(resolve, { injector: this.injector }));
      return latestAccount;
    });
    if (account) return true;
    this.dialogs.showError();
    return false;
  }

  /** Validates the form and submits it. Each step that fails shows an error to the user. */
  protected async submitForm() {
    if (!(await this.reloadAccountData())) return;
    if (this.prefilled.isFromEarlierDay())
      this.patchModel(this.prefilled.updateDateAndTime(this.getPrefilledValues(), this.model()));
    this.validateDates();
    if (!(await this.validateForm())) return;
    if (!(await this.validateEligibility())) return;
    if (!(await this.confirmSubmit())) return;
    for (const list of this.rowLists) list.addPendingRow();
    await this.submitFormData();
  }

  /** Returns whether the form can be submitted. If not, shows the first error. */
  private async validateForm(): Promise<boolean> {
    const priorityError = this.getPriorityError();
    const hasInvalidFields = !priorityError && this.hasInvalidFields();
    this.showsMissingFields.set(!!priorityError || this.hasMissingFieldsMessage());
    if (hasInvalidFields) {
      this.fieldFocus.focusFirstInvalid(this.fields());
      return false;
    }
    if (!(await this.finishRequiredLoads())) return false;
    const submitError = priorityError ?? this.getSubmitError() ?? this.findFileError();
    if (!submitError) return true;
    this.commonService.showMessageBar(this.translate.instant(submitError));
    return false;
  }

  /** Whether a field or an unfinished row is invalid. */
  private hasInvalidFields(): boolean {
    const areRowsComplete = this.rowLists.every((list) => list.isInputComplete());
    return !areRowsComplete || this.hasValidationErrors();
  }

  /** Returns whether the account may submit a request. If not, shows the error. */
  private async validateEligibility(): Promise<boolean> {
    const checkResult = await this.runCheckBeforeSubmit(async () => ({ error: await this.getEligibilityError() }));
    const error = checkResult ? checkResult.error : apiCallFailed;
    if (!error) return true;
    // Does not use the redirect of the error, because the user would lose the form data.
    await this.showError({ message: error.message });
    return false;
  }

  /** Submits the form data and shows the result. */
  private async submitFormData() {
    const body = this.createBodyForSubmit();
    let hasCalledApi = false;
    const submitCall = defer(() => {
      hasCalledApi = true;
      return this.sendRequest(body);
    });
    const result = await this.commonService.send(defer(() => this.submitIfUnchanged(submitCall)));
    const isReasonAgainstSubmit = typeof result === 'function';
    if (isReasonAgainstSubmit) return result();
    const isResponseMissing = hasCalledApi && !result;
    if (isResponseMissing) {
      this.isSubmitResponseMissing = true;
      retainFiles(this.fields(), this.model());
    }
    const responseError = this.getResponseError(result);
    if (responseError) this.dialogs.showError(`${SUBMIT_MESSAGES}.${responseError}`);
    else await this.showSuccess(result!);
  }

  private createBodyForSubmit(): Model {
    const model = this.model();
    if (this.mode() !== 'correction') return this.createBody(model);
    return this.createBody(omitFieldsThatStayedEmpty(this.fields(), model, this.initialModel));
  }

  /**
   * Submits the form, unless the request or permit has changed in the back office. In that case, emits a function that
   * shows the reason.
   */
  private submitIfUnchanged(submitCall: Observable<SubmitResponse>): Observable<SubmitResponse | ShowReason> {
    if (this.isSubmittedRequest()) return this.submitIfRequestUnchanged(submitCall);
    if (this.storedRequest()) return this.submitIfPermitStillAllowsIt(submitCall);
    return submitCall;
  }

  private submitIfRequestUnchanged(submitCall: Observable<SubmitResponse>) {
    return this.loadLatestRequest().pipe(
      switchMap((latestRequest): Observable<SubmitResponse | ShowReason> => {
        if (this.isFormStale(latestRequest)) return of(() => this.replaceFormWithLatestRequest(latestRequest));
        const hasNewComment = this.requestChanges.hasNewReviewComment(latestRequest);
        if (hasNewComment) return of(() => this.updateReviewComment(latestRequest));
        return this.requestChanges.deleteRemovedItems(latestRequest).pipe(switchMap(() => submitCall));
      }),
    );
  }

  private submitIfPermitStillAllowsIt(submitCall: Observable<SubmitResponse>) {
    return this.loadStoredRequest(this.enteredPermitNumber, 'permit').pipe(
      switchMap((permit) => (permit?.isFound ? this.findErrorThatPreventsSubmit(permit) : of(notFound))),
      switchMap((error): Observable<SubmitResponse | ShowReason> => {
        return error ? of(() => this.handlePermitError(error)) : submitCall;
      }),
    );
  }

  /**
   * Shows the error that prevents the follow-up of a permit. If an earlier cancellation had no response, the error
   * means that it was successful.
   */
  private handlePermitError(error: RequestError) {
    const hasReceivedCancellation = this.isSubmitResponseMissing && error === cancellationPending;
    if (hasReceivedCancellation) return this.showSuccess(new UpdateResult());
    // Does not use the redirect of the error, because the user would lose the form data.
    return this.showError({ message: error.message });
  }

  /**
   * Shows the success message and the satisfaction survey, and then a new form if the user may submit another request.
   */
  protected async showSuccess({ requestNumber, workingDays }: CreateResult | UpdateResult) {
    this.isSubmitted = true;
    this.unsavedInput.set([]);
    this.submitCounter.count++;
    // This check runs while the user reads the success message.
    const nextEligibilityCheck = this.isResubmit() ? undefined : this.getEligibilityError();
    await this.showSuccessMessage(requestNumber, workingDays);
    this.phase.set('loading');
    const nextEligibilityError = await nextEligibilityCheck;
    // Errors that redirect to another page mean that the account may not submit another request.
    const isLastRequest = !!nextEligibilityError?.redirectTo;
    this.openHappinessMeter(isLastRequest);
    const canStartNextRequest = !isLastRequest && !this.isResubmit();
    if (canStartNextRequest) this.showNewForm();
  }

  private showSuccessMessage(requestNumber: CreateResult['requestNumber'], workingDays: CreateResult['workingDays']) {
    const details = Number(workingDays) ? 'successMessageDetails' : 'successMessageWithoutDays';
    return this.dialogs.showMessage(
      `${SUBMIT_MESSAGES}.${this.successTitle}`,
      `${SUBMIT_MESSAGES}.${details}`,
      { code: requestNumber },
      { workDays: workingDays },
    );
  }

  private scrollToTop() {
    // The form can be a part of another page.
    const content = this.element?.querySelector('ion-content') ?? this.element?.closest('ion-content');
    content?.scrollToTop();
    this.pageFocus.focusHeading();
  }

  /** Opens the satisfaction survey. `isLastRequest` means that the account may not submit another request. */
  protected openHappinessMeter(isLastRequest = false) {
    const serviceKey = this.getSurveyService();
    const service = serviceKey && AppConstants.SERVICES[serviceKey];
    const isGlobal = !service || !this.auth.isAuth.value;
    const questionKey = this.getSurveyQuestion();
    const description = questionKey && this.translate.instant(`${SUBMIT_MESSAGES}.${questionKey}`);
    const target = { name: service?.Name, code: service?.Code, isGlobal, description, isLast: isLastRequest };
    this.survey.openHappinessMeter(target, this.isResubmit());
  }
}
