import { afterNextRender, computed, Directive, ElementRef, inject, Injector, signal } from '@angular/core';
import { defer, from, Observable, of, skip, switchMap } from 'rxjs';
import { CreateResult, isAccepted, UpdateResult } from '../../api/shared';
import { AppConstants, ServiceKey } from '../../common/app-constants';
import { normalizeNumber } from '../../common/input-normalization';
import { HappinessMeterService } from '../../common/happiness-meter/happiness-meter.service';
import { trackForm } from '../../common/navigation/drafts';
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

/** Error message if the request has changed in the back office while the user was editing it. */
const requestHasChanged: RequestError = { message: 'changedElsewhere' };
/** Error message if the department has written a new comment while the user was editing the request. */
const reviewCommentHasChanged: RequestError = { message: 'commentChanged' };

type SubmitResponse = CreateResult | UpdateResult | null;

/** Function that shows the user why the app has not submitted the form. */
type ShowReason = () => Promise<void>;

/**
 * Base class of all request pages. It shows the form of a service, submits it and shows the result.
 *
 * A service page defines its `config` and can override single steps.
 */
@Directive()
export abstract class RequestPage<Stored extends StoredRequest = StoredRequest> extends RequestAccessPage<Stored> {
  private readonly survey = inject(HappinessMeterService);
  private readonly submitCounter = inject(SubmitCounter);

  protected readonly successTitle: string = 'successMessageTitle';
  readonly searchLabel: string = 'forms.buttons.search.label';
  /** Mode of the page if the URL does not specify one. */
  protected readonly defaultMode: RequestMode = 'new';
  readonly title = computed(() => {
    const mode = this.mode();
    return this.config.titles[mode === 'completion' ? 'preview' : mode] ?? '';
  });
  /** Code of the action that the user has requested, such as the renewal of a permit. Undefined before the submit. */
  protected readonly requestedAction = computed(() => {
    if (!this.isSubmittedRequest()) return undefined;
    const actionCode = String(this.storedRequest()?.actionNeeded?.value ?? '');
    return actionCode || undefined;
  });

  protected readonly pageFocus = inject(PageFocus);
  private readonly injector = inject(Injector);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;
  /**
   * Number of the permit that the app is searching for. If the user leaves the page, the search restarts when they
   * return.
   */
  private searchedNumber?: string;
  /** Permit number that the user entered in the permit search. */
  private enteredPermitNumber = '';
  /** Whether the user has submitted the form successfully. */
  private isSubmitted = false;
  /** Whether the app has already told the user that the request has changed in the back office. */
  private hasShownChangeMessage = false;
  /** Whether the app got no response to an earlier submit. The back office may still have received the request. */
  private isSubmitResponseMissing = false;
  /**
   * Values that the user had entered when the request changed in the back office. The page shows them above the new
   * form, so that the user can copy them.
   */
  readonly unsavedInput = signal<Fact[]>([]);
  private readonly trackedForm = trackForm(() => this.model());
  private readonly hasUnsavedChanges = () => this.trackedForm.isUnsaved;

  // --- Methods that service pages override

  /** Whether the form must wait until its options are loaded. */
  protected shouldWaitForOptions(): boolean {
    return this.mode() === 'new' || this.mode() === 'correction';
  }

  getHeaderKey(): string {
    return 'forms.headers.applyRequest';
  }

  /** Returns the service that the satisfaction survey is about. If undefined, the survey is about the whole app. */
  protected getSurveyedService(): ServiceKey | undefined {
    const { service, followUpServices } = this.config;
    return followUpServices?.[this.mode()] ?? service;
  }

  /** Asks the user for confirmation before the submit. By default, no confirmation is necessary. */
  protected async confirmSubmit(): Promise<boolean> {
    return true;
  }

  /** Whether the page shows a message above the submit button if required fields are empty. */
  protected shouldShowMissingFieldsMessage(): boolean {
    return true;
  }

  /** Returns the translation key of the error that the page shows before all other validation errors, if any. */
  protected getErrorKeyShownFirst(): string | undefined {
    return undefined;
  }

  /**
   * Returns the translation key of an error that prevents the submit even if all fields are valid, such as too few
   * rows.
   */
  protected getSubmitErrorKey(): string | undefined {
    for (const list of this.rowLists) {
      const countError = list.getRowCountErrorKey();
      if (countError !== undefined) return countError;
    }
    return undefined;
  }

  /**
   * Returns the translation key of the error if the back office has rejected the submitted request. Undefined if it was
   * accepted.
   */
  protected getRejectionErrorKey(submitResponse?: CreateResult | UpdateResult | null): string | undefined {
    if (isAccepted(submitResponse)) return undefined;
    const isAlreadyBooked = this.config.isBooking && submitResponse?.requestNumber === '-1';
    return isAlreadyBooked ? 'errorMessageDetailsBookingError' : 'errorMessageDetails';
  }

  /** Whether the user submits an existing request again, for example after a correction. */
  protected isResubmission(): boolean {
    return this.isSubmittedRequest();
  }

  /**
   * Returns the translation key of the question that the app asks after the satisfaction survey. If undefined, the app
   * asks its default question.
   */
  protected getSurveyQuestionKey(): string | undefined {
    return undefined;
  }

  /**
   * Shows the form with the data of a submitted request or permit. The status of the request decides what the user can
   * edit.
   */
  protected showStoredRequest(storedRequest: Stored) {
    this.storedRequest.set(storedRequest);
    const isCorrectionClosed =
      this.mode() === 'correction' && this.getCorrectionStatus(storedRequest) === 'notReturned';
    if (isCorrectionClosed) this.mode.set('preview');
    const needsCompletion = this.mode() === 'preview' && this.config.needsCompletion?.(storedRequest);
    if (needsCompletion) this.mode.set('completion');
    this.createForm(storedRequest);
  }

  /** Sends the form data to the back office. */
  protected submitRequestBody(
    requestBody: Model,
    client: SubmitClient = this.config.client,
  ): Observable<SubmitResponse> {
    if (this.isSubmittedRequest() && client.reviewRequest) return client.reviewRequest(this.requestNumber, requestBody);
    return client.createOrModifyOrRenewRequest(requestBody);
  }

  /** Whether the user can submit the form. False for read-only requests, and before a permit is found. */
  canSubmitForm(): boolean {
    if (this.mode() === 'new') return true;
    return this.mode() !== 'preview' && !!this.storedRequest();
  }

  /** Whether the page has a button to submit the form or to search for a permit. */
  hasSubmitButton(): boolean {
    return this.phase() === 'search' ? !this.isReadOnly() : this.canSubmitForm();
  }

  /** Returns the comment of the department on the request. Undefined if the service hides it. */
  getReviewComment(): string | undefined {
    const request = this.submittedRequest();
    const isReturned = this.hasCorrectionUrl() || (request && this.isReturnedForCorrection(request));
    if (this.config.hidesComment && !isReturned) return undefined;
    return this.model()['reviewComment']?.trim();
  }

  hasCancelButton(): boolean {
    return this.phase() === 'search' || this.canSubmitForm() || this.mode() === 'correction';
  }

  // --- Opening and leaving the page

  protected loadPageData(): Promise<void> {
    // Updates the prefilled fields whenever the account changes. Skips the first value, because it is the current
    // account.
    this.takeUntilLeave(this.auth.contact.pipe(skip(1))).subscribe(() => this.prefillForm());
    this.reloadAccountInBackground();
    const isResubmitDone = this.isSubmitted && this.isResubmission();
    if (isResubmitDone) return this.commonService.replacePage('/dashboard').then(() => undefined);
    if (this.shouldKeepFormOnReturn()) return this.updateFormOnReturn();
    this.unsavedInput.set([]);
    this.setModeAndRequestNumberFromUrl();
    const eligibilityCheck = this.showEligibilityError();
    const optionsLoad = this.reloadOptionLists();
    const requiredLoads: Promise<void>[] = [eligibilityCheck];
    if (this.shouldWaitForOptions()) requiredLoads.push(optionsLoad);
    return this.loadForm(Promise.all(requiredLoads));
  }

  /** Updates the data of an open form when the user returns to the page. */
  private updateFormOnReturn(): Promise<void> {
    // Repeats the eligibility check, because the user may have signed in or submitted another request since they left
    // the page.
    this.showEligibilityError();
    const optionsLoad = this.reloadOptionLists();
    this.prefillForm();
    this.checkForRequestChanges();
    return optionsLoad;
  }

  private showNewForm() {
    this.reloadAccountInBackground();
    this.scrollToTop();
    this.loadForm();
  }

  /**
   * Whether the form keeps its data when the user navigates back to the page. A submitted request without unsaved
   * changes is loaded again.
   */
  shouldKeepFormOnReturn(): boolean {
    if (this.isSubmitted) return false;
    if (this.isSubmittedRequest()) return this.hasUnsavedChanges();
    return this.phase() === 'form' || this.phase() === 'search';
  }

  /** Checks whether the visible request has changed in the back office, and updates the page if necessary. */
  private async checkForRequestChanges() {
    if (!this.isSubmittedRequest() || this.phase() !== 'form') return;
    const loadBeforeCall = this.currentLoad;
    const latestRequest = await this.firstValueUntilLeave(this.loadLatestRequest());
    const isStaleResponse = this.currentLoad !== loadBeforeCall;
    const isSubmitting = this.isSubmitted || this.commonService.isSubmitRunning;
    if (!latestRequest?.isFound || isStaleResponse || isSubmitting) return;
    const isFormCurrent = this.storedRequest() && !this.isFormStale(latestRequest);
    if (isFormCurrent) await this.updateReviewComment(latestRequest, this.shouldKeepFormOnReturn());
    else await this.updateStaleForm(latestRequest);
  }

  /**
   * Replaces outdated form data with the latest version of the request. If the user has unsaved changes, only shows a
   * message.
   */
  private async updateStaleForm(latestRequest: Stored) {
    const hasUnsavedChanges = this.shouldKeepFormOnReturn();
    if (!hasUnsavedChanges) return this.loadForm(undefined, latestRequest);
    if (this.hasBackOfficeReceivedForm(latestRequest)) return this.replaceFormWithLatestRequest(latestRequest);
    if (this.hasShownChangeMessage || !this.storedRequest()) return;
    this.hasShownChangeMessage = true;
    await this.showError(requestHasChanged);
  }

  /**
   * Shows the latest comment of the department. If it is new and the user has unsaved changes, also shows a message.
   */
  private async updateReviewComment(latestRequest: Stored, hasUnsavedChanges = true) {
    const isCommentNew = this.requestChanges.hasNewReviewComment(latestRequest);
    const { reviewComment } = latestRequest as Model;
    if (isCommentNew) Object.assign(this.storedRequest()!, { reviewComment });
    // Updates the department's comment even if only its language has changed.
    this.patchModel({ reviewComment });
    if (isCommentNew && hasUnsavedChanges) await this.showError(reviewCommentHasChanged);
  }

  /** Whether the back office has received the form, although the app got no response to the submit. */
  private hasBackOfficeReceivedForm(latestRequest: Stored): boolean {
    if (!this.isSubmitResponseMissing) return false;
    const isWaitingForUser =
      this.mode() === 'correction'
        ? this.isReturnedForCorrection(latestRequest)
        : this.config.needsCompletion?.(latestRequest);
    if (isWaitingForUser) return false;
    const missingInput = this.requestChanges.getUnsavedInput(latestRequest);
    return missingInput.length === 0;
  }

  /**
   * Replaces the form with the latest version of the request. Values that the user has entered appear above the new
   * form.
   */
  private async replaceFormWithLatestRequest(latestRequest: Stored) {
    if (!latestRequest.isFound) return this.showError(requestHasChanged);
    if (this.hasBackOfficeReceivedForm(latestRequest))
      return this.showSubmitSuccess(new UpdateResult({ requestNumber: this.requestNumber }));
    const newInput = this.requestChanges.getUnsavedInput();
    this.unsavedInput.update((earlierInput) => [...newInput, ...earlierInput]);
    await this.loadForm(undefined, latestRequest);
    this.scrollToTop();
    await this.showError(requestHasChanged);
  }

  /** Loads the page again if it has failed to load. Otherwise, updates the account data and the request. */
  protected override refreshPageData() {
    super.refreshPageData(false);
    if (this.phase() === 'failed') {
      this.ionViewWillLeave();
      this.ionViewWillEnter();
      return;
    }
    this.auth.setUserContact();
    this.checkForRequestChanges();
  }

  private setModeAndRequestNumberFromUrl() {
    const { type, idRequestNumberForm } = this.route.snapshot.params;
    this.mode.set(this.getModeFromUrl(type, idRequestNumberForm));
    this.requestNumber = this.isSubmittedRequest() ? idRequestNumberForm : '';
  }

  goBack() {
    this.commonService.goBackPage();
  }

  /** Returns the mode that the URL of the page specifies, such as `renew`. */
  protected getModeFromUrl(urlType?: string, requestNumber?: string): RequestMode {
    const { titles, slugs } = this.config;
    if (requestNumber && urlType === 'update' && titles.correction) return 'correction';
    if (requestNumber && titles.preview) return 'preview';
    if (urlType && urlType === slugs?.modify) return 'modify';
    if (urlType && urlType === slugs?.renew) return 'renew';
    return this.defaultMode;
  }

  /** Loads and shows the form. If `latestRequest` is given, uses it instead of an API call. */
  private async loadForm(loadsToWaitFor?: Promise<unknown>, latestRequest?: Stored) {
    // Identifies this page load, so that it stops when a newer page load has started.
    const thisLoad = {};
    this.currentLoad = thisLoad;
    // Keeps a read-only request visible until its latest version is loaded.
    const visibleRequest = this.isReadOnly() && !this.isSubmitted ? this.storedRequest() : undefined;
    this.resetPageState(visibleRequest, latestRequest);
    // Loads the request in parallel with the other API calls.
    const requestLoad = this.loadRequestFromUrl(latestRequest);
    await loadsToWaitFor;
    const account = await this.firstValueUntilLeave(from(this.auth.waitForAccount()));
    const findResult = await requestLoad;
    if (findResult && 'storedRequest' in findResult) await this.openCorrectionFormIfReturned(findResult.storedRequest);

    const hasNewerLoad = this.currentLoad !== thisLoad;
    if (hasNewerLoad) return;
    const isAccountMissing = this.auth.isAuth.value && !account;
    if (isAccountMissing) return this.phase.set('failed');
    const hasApiCallFailed = findResult && 'error' in findResult && findResult.error === apiCallFailed;
    if (visibleRequest && hasApiCallFailed) return this.showError(apiCallFailed);
    this.storedRequest.set(undefined);
    await this.showFormOrPermitSearch(findResult);
  }

  /** Resets the page before a form is loaded. `requestToKeepVisible` stays visible until then. */
  private resetPageState(requestToKeepVisible?: Stored, latestRequest?: Stored) {
    this.isSubmitted = false;
    this.hasShownChangeMessage = false;
    this.isSubmitResponseMissing = false;
    this.storedRequest.set(requestToKeepVisible);
    if (!requestToKeepVisible) this.phase.set('loading');
    // Sets the mode `preview` first, because the latest status of the request decides whether the user can edit it.
    const hasKnownStatus = latestRequest && this.getCorrectionStatus(latestRequest) !== 'unknown';
    if (this.mode() === 'completion' || hasKnownStatus) this.mode.set('preview');
  }

  /** Loads the request that the page opens with. Returns undefined if the URL contains no request number. */
  private loadRequestFromUrl(latestRequest?: Stored): Promise<FindResult<Stored>> | undefined {
    if (latestRequest) return this.checkIfSubmitIsAllowed(latestRequest);
    if (this.requestNumber) return this.findStoredRequest(this.requestNumber, 'request');
    return undefined;
  }

  /** Shows the loaded request. If there is none, shows an empty form or the permit search. */
  private async showFormOrPermitSearch(findResult?: FindResult<Stored>) {
    if (findResult) return this.showRequestOrError(findResult, (error) => this.handleRequestLoadError(error));
    if (this.mode() === 'new' || this.isSubmittedRequest()) return this.createForm();
    this.showPermitSearch(this.searchedNumber);
    // Restarts the permit search that the user interrupted when they left the page.
    if (this.searchedNumber) await this.submit();
  }

  /** Translates the form. Reloads a read-only request, because the API returns its texts in the current language. */
  protected override async onLanguageChange() {
    if (this.isSubmitted) return;
    const isPreview = this.isSubmittedRequest() && !this.canSubmitForm();
    if (isPreview) return this.loadForm(this.loadOptionLists());
    await this.reloadOptionLists();
  }

  /** Handles a request that failed to load. Returns the error that the page shows to the user. */
  protected handleRequestLoadError(error: RequestError): RequestError {
    if (error !== apiCallFailed) return { ...error, redirectTo: '/dashboard' };
    this.phase.set('failed');
    return error;
  }

  /** Loads the latest account data if the user is signed in. */
  private reloadAccountInBackground() {
    if (this.auth.contact.value) this.auth.setUserContact();
  }

  // --- Stored requests and permits

  /**
   * Shows the request or permit that the app has found, or the error that prevents the user from opening it.
   * `replaceError` can return another error.
   */
  private async showRequestOrError(
    findResult: FindResult<Stored>,
    replaceError: (error: RequestError) => RequestError,
  ) {
    if ('storedRequest' in findResult) return this.showStoredRequest(findResult.storedRequest);
    const { error } = findResult;
    await this.showError(error.redirectTo ? error : replaceError(error));
  }

  /** Searches for the permit with the number that the user has entered, and shows its form. */
  private async searchPermit() {
    const enteredNumber = normalizeNumber(this.model()['permitNumber'] ?? '');
    if (!enteredNumber) return;
    this.phase.set('loading');
    this.patchModel({ permitNumber: enteredNumber });
    this.searchedNumber = enteredNumber;
    const numberType = this.isSubmittedRequest() ? 'request' : 'permit';
    if (numberType === 'request') this.requestNumber = enteredNumber;
    const findResult = await this.findStoredRequest(enteredNumber, numberType);
    await this.optionsLoader.whenLoaded;
    this.searchedNumber = undefined;
    this.enteredPermitNumber = enteredNumber;
    const showSearchAgain = (error: RequestError) => {
      this.showPermitSearch(enteredNumber);
      return error;
    };
    await this.showRequestOrError(findResult, showSearchAgain);
    this.setFocusAfterPermitSearch();
  }

  /** Focuses the first form field that the user can edit, after the permit search has finished. */
  protected setFocusAfterPermitSearch() {
    this.fieldFocus.focusFirstEditableField(this.fields());
  }

  // --- Submitting the form

  /** Submits the form. If the page shows the permit search, starts the search instead. */
  submit() {
    return this.runUnlessActionIsRunning(async () => {
      if (this.phase() === 'search') return this.searchPermit();
      if (this.canSubmitForm()) await this.validateAndSubmitForm();
    });
  }

  /**
   * Adds the entered row to its list when the user presses Enter. Never submits the form, because the user may not have
   * finished.
   */
  addRowOnEnter(event: Event) {
    if (this.phase() === 'search') return;
    const isInInput = preventSubmitOnEnter(event);
    if (!isInInput) return;
    const { id: focusedId } = event.target as HTMLElement;
    const hasFocusedInput = ({ config }: RowList) =>
      Object.keys(config.columns).some((key) => this.formService.getField(key, this.fields())?.id === focusedId);
    this.rowLists.find(hasFocusedInput)?.addEnteredRow();
  }

  /**
   * Runs a check before the submit and shows a loading overlay in the meantime. Returns undefined if an API call fails.
   */
  private runCheckBeforeSubmit<T>(check: () => Promise<T>): Promise<T | undefined> {
    const checkUntilLeave = this.takeUntilLeave(defer(check));
    return this.firstValueUntilLeave(defer(() => this.commonService.send(checkUntilLeave)));
  }

  /** Loads the latest account data and fills it into the form. Returns false and shows an error if this fails. */
  private async reloadAccountBeforeSubmit(): Promise<boolean> {
    if (!this.auth.isAuth.value) return true;
    const account = await this.runCheckBeforeSubmit(async () => {
      const latestAccount = await this.auth.reloadAccount();
      // Waits until the form shows the new account data, because the validation needs it.
      await new Promise<void>((resolve) => afterNextRender(resolve, { injector: this.injector }));
      return latestAccount;
    });
    if (account) return true;
    this.dialogs.showError();
    return false;
  }

  /** Runs all checks before the submit, and submits the form if they succeed. A failed check shows an error. */
  protected async validateAndSubmitForm() {
    if (!(await this.reloadAccountBeforeSubmit())) return;
    if (this.prefilledValues.wasPrefilledOnEarlierDay())
      this.patchModel(this.prefilledValues.updateDateAndTime(this.getPrefilledValues(), this.model()));
    this.validateDates();
    if (!(await this.validateForm())) return;
    if (!(await this.checkEligibilityBeforeSubmit())) return;
    if (!(await this.confirmSubmit())) return;
    for (const list of this.rowLists) list.addEnteredRowOnSubmit();
    await this.submitFormData();
  }

  /** Returns whether the form data is complete and valid. If not, shows the first error. */
  private async validateForm(): Promise<boolean> {
    const priorityError = this.getErrorKeyShownFirst();
    const hasInvalidFields = !priorityError && this.hasInvalidFieldsOrRows();
    this.showsMissingFields.set(!!priorityError || this.shouldShowMissingFieldsMessage());
    if (hasInvalidFields) {
      this.fieldFocus.focusFirstInvalidField(this.fields());
      return false;
    }
    if (!(await this.finishLoadsRequiredForSubmit())) return false;
    const submitError = priorityError ?? this.getSubmitErrorKey() ?? this.focusFirstUploadError();
    if (!submitError) return true;
    this.commonService.showMessageBar(this.translate.instant(submitError));
    return false;
  }

  /** Whether the form contains a validation error or an incomplete row. */
  private hasInvalidFieldsOrRows(): boolean {
    const areRowsComplete = this.rowLists.every((list) => list.validateInputFields());
    return !areRowsComplete || this.hasValidationErrors();
  }

  /** Returns whether the account may submit a request. If not, shows an error. */
  private async checkEligibilityBeforeSubmit(): Promise<boolean> {
    const checkResult = await this.runCheckBeforeSubmit(async () => ({ error: await this.getEligibilityError() }));
    const error = checkResult ? checkResult.error : apiCallFailed;
    if (!error) return true;
    // Does not redirect the user, because they would lose the form data.
    await this.showError({ message: error.message });
    return false;
  }

  /** Sends the form data to the back office, and shows a success message or an error. */
  private async submitFormData() {
    const body = this.createRequestBodyForSubmit();
    let hasCalledApi = false;
    const submitCall = defer(() => {
      hasCalledApi = true;
      return this.submitRequestBody(body);
    });
    const result = await this.commonService.send(defer(() => this.submitUnlessChangedInBackOffice(submitCall)));
    // If `result` is a function, the app has not submitted the form. The function shows the reason.
    if (typeof result === 'function') return result();
    const isResponseMissing = hasCalledApi && !result;
    if (isResponseMissing) {
      this.isSubmitResponseMissing = true;
      // The back office may have received the request with these files, so the app must not delete them.
      retainFiles(this.fields(), this.model());
    }
    const responseError = this.getRejectionErrorKey(result);
    if (responseError) this.dialogs.showError(`${SUBMIT_MESSAGES}.${responseError}`);
    else await this.showSubmitSuccess(result!);
  }

  private createRequestBodyForSubmit(): Model {
    const model = this.model();
    if (this.mode() !== 'correction') return this.createRequestBody(model);
    return this.createRequestBody(omitFieldsThatStayedEmpty(this.fields(), model, this.initialModel));
  }

  /**
   * Submits the form if the request or permit has not changed in the back office. Otherwise, emits a function that
   * shows the reason to the user.
   */
  private submitUnlessChangedInBackOffice(
    submitCall: Observable<SubmitResponse>,
  ): Observable<SubmitResponse | ShowReason> {
    if (this.isSubmittedRequest()) return this.submitIfRequestUnchanged(submitCall);
    if (this.storedRequest()) return this.submitIfPermitCanBeChanged(submitCall);
    return submitCall;
  }

  private submitIfRequestUnchanged(submitCall: Observable<SubmitResponse>) {
    return this.loadLatestRequest().pipe(
      switchMap((latestRequest): Observable<SubmitResponse | ShowReason> => {
        if (this.isFormStale(latestRequest)) return of(() => this.replaceFormWithLatestRequest(latestRequest));
        const hasNewComment = this.requestChanges.hasNewReviewComment(latestRequest);
        if (hasNewComment) return of(() => this.updateReviewComment(latestRequest));
        return this.requestChanges.deleteFilesAndRowsRemovedByUser(latestRequest).pipe(switchMap(() => submitCall));
      }),
    );
  }

  private submitIfPermitCanBeChanged(submitCall: Observable<SubmitResponse>) {
    return this.loadStoredRequest(this.enteredPermitNumber, 'permit').pipe(
      switchMap((permit) => (permit?.isFound ? this.findErrorThatPreventsSubmit(permit) : of(notFound))),
      switchMap((error): Observable<SubmitResponse | ShowReason> => {
        return error ? of(() => this.showWhyPermitCannotBeChanged(error)) : submitCall;
      }),
    );
  }

  /**
   * Shows why the user can no longer renew, modify or cancel the permit. If their own earlier cancellation is the
   * reason, shows a success message.
   */
  private showWhyPermitCannotBeChanged(error: RequestError) {
    const hasReceivedCancellation = this.isSubmitResponseMissing && error === cancellationPending;
    if (hasReceivedCancellation) return this.showSubmitSuccess(new UpdateResult());
    // Does not redirect the user, because they would lose the form data.
    return this.showError({ message: error.message });
  }

  /**
   * Shows the success message and the satisfaction survey. Afterwards, shows an empty form if the user may submit
   * another request.
   */
  protected async showSubmitSuccess({ requestNumber, workingDays }: CreateResult | UpdateResult) {
    this.isSubmitted = true;
    this.trackedForm.markAsSaved();
    this.unsavedInput.set([]);
    this.submitCounter.count++;
    // Starts the next eligibility check early, so that it runs while the user reads the success message.
    const nextEligibilityCheck = this.isResubmission() ? undefined : this.getEligibilityError();
    await this.showSuccessMessage(requestNumber, workingDays);
    this.phase.set('loading');
    const nextEligibilityError = await nextEligibilityCheck;
    // An error with a redirect means that the account may not submit another request.
    const isLastAllowedRequest = !!nextEligibilityError?.redirectTo;
    this.openHappinessMeter(isLastAllowedRequest);
    const canStartNextRequest = !isLastAllowedRequest && !this.isResubmission();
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
    // If another page contains the form, the scrollable element is outside of this component.
    const content = this.element?.querySelector('ion-content') ?? this.element?.closest('ion-content');
    content?.scrollToTop();
    this.pageFocus.focusHeading();
  }

  /** Opens the satisfaction survey. `isLastAllowedRequest` means that the account may not submit another request. */
  protected openHappinessMeter(isLastAllowedRequest = false) {
    const serviceKey = this.getSurveyedService();
    const service = serviceKey && AppConstants.SERVICES[serviceKey];
    const isGlobal = !service || !this.auth.isAuth.value;
    const questionKey = this.getSurveyQuestionKey();
    const description = questionKey && this.translate.instant(`${SUBMIT_MESSAGES}.${questionKey}`);
    const target = { name: service?.Name, code: service?.Code, isGlobal, description, isLast: isLastAllowedRequest };
    this.survey.openHappinessMeter(target, this.isResubmission());
  }
}
