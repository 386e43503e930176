import { computed, Directive, ElementRef, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { catchError, firstValueFrom, forkJoin, from, Observable, of } from 'rxjs';
import { AccountOrContactInfo } from '../../api/auth';
import { DocumentsClient } from '../../api/documents';
import { CreateResult, isAccepted, UpdateResult } from '../../api/shared';
import { AppConstants, ServiceKey } from '../../common/app-constants';
import { normalizeNumber } from '../../common/input-normalization';
import { HappinessMeterService, HappinessMeterTarget } from '../../common/happiness-meter/happiness-meter.service';
import { PageFocus } from '../../common/navigation/page-focus';
import { DataLoader } from '../../common/page/data-page';
import { isReturned, RETURNED_FOR_CORRECTION } from '../../common/request-status';
import { Model } from '../../forms/form-definition';
import { preventSubmitOnEnter } from '../../forms/enter-key';
import { hasValue } from '../../forms/option-lists.service';
import { findFileError, prepareFiles, SubmitError } from '../../forms/submit-error';
import { FormPage } from './form-page';
import {
  clearFieldsThatBecameHidden,
  getFileFields,
  getRemovedFileIds,
  getStatusCode,
  omitFieldsThatStayedEmpty,
} from './request-data';
import {
  apiCallFailed,
  BlockingError,
  notFound,
  PERMIT_MODES,
  RequestError,
  RequestMode,
  StoredRequest,
  SubmitClient,
  toNullIfNotFound,
} from './request-config';

const SUBMIT_MESSAGES = 'forms.notifications.submit';
/** Keys of the file fields whose files a renewal or modification does not share with the existing permit. */
const OWN_FILE_FIELDS = ['report', 'financialreport'];

type SubmitResponse = CreateResult | UpdateResult | null;

/** Result of loading a form. */
interface LoadedForm<Stored> {
  /** Submitted request or permit that the form shows. Undefined for a new request. */
  storedRequest?: Stored;
  /** Reason why the user may not submit the form. */
  error?: RequestError;
}

/** Permit that the user has searched for, or the reason why they may not renew, modify or cancel it. */
interface PermitSearchResult<Stored> {
  permit?: Stored;
  error?: RequestError;
}

/**
 * Base class of all request pages. It shows the form of a service, submits it and shows the result.
 *
 * A service page defines its `config` and can override single steps.
 */
@Directive()
export abstract class RequestPage<Stored extends StoredRequest = StoredRequest> extends FormPage<Stored> {
  private readonly survey = inject(HappinessMeterService);
  protected readonly documentsClient = inject(DocumentsClient);
  private readonly pageFocus = inject(PageFocus);
  protected readonly route = inject(ActivatedRoute);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;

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
  /** Whether the page shows a message above the submit button while required fields are empty. */
  readonly showsMissingFields = signal(false);
  private readonly formLoader = new DataLoader(() => forkJoin([this.loadFormData(), this.loadOptions()]));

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

  /** Loads additional data that the form needs to show a request or permit. */
  protected loadRelatedData(_storedRequest: Stored): Observable<unknown> {
    return of(undefined);
  }

  getHeaderKey(): string {
    return 'forms.headers.applyRequest';
  }

  /** Returns the service that the satisfaction survey is about. If undefined, the survey is about the whole app. */
  protected getSurveyedService(): ServiceKey | undefined {
    const { service, followUpServices } = this.config;
    return followUpServices?.[this.mode()] ?? service;
  }

  /** Returns a text that replaces the question "Do you want to submit another form?" after the satisfaction survey. */
  protected getQuestionAfterSurvey(): string | undefined {
    return undefined;
  }

  /** Asks the user for confirmation before the submit. By default, no confirmation is necessary. */
  protected async confirmSubmit(): Promise<boolean> {
    return true;
  }

  /** Whether the page shows a message above the submit button if required fields are empty. */
  protected shouldShowMissingFieldsMessage(): boolean {
    return true;
  }

  /** Returns an error that prevents the submit, although all fields are valid. By default, checks the lists of the form. */
  protected findSubmitError(): SubmitError | undefined {
    // The user cannot change the lists of a read-only request, not even to add missing data.
    if (this.isReadOnly()) return undefined;
    for (const list of this.rowLists) {
      const error = list.findSubmitError();
      if (error) return error;
    }
    return undefined;
  }

  /**
   * Returns the translation key of the error if the back office has rejected the submitted request. Undefined if it was
   * accepted.
   */
  protected getRejectionErrorKey(submitResponse?: SubmitResponse): string | undefined {
    if (isAccepted(submitResponse)) return undefined;
    const isAlreadyBooked = this.config.isBooking && submitResponse?.requestNumber === '-1';
    return isAlreadyBooked ? 'errorMessageDetailsBookingError' : 'errorMessageDetails';
  }

  /** Whether the user submits an existing request again, for example after a correction. */
  protected isResubmission(): boolean {
    return this.isSubmittedRequest();
  }

  /**
   * Sends the form data to the back office. Some services have no `reviewRequest()` for corrections. They accept a
   * correction like a new request, but with the ID of the submitted request in the body.
   */
  protected submitRequestBody(
    requestBody: Model,
    client: SubmitClient = this.config.client,
  ): Observable<SubmitResponse> {
    if (this.isSubmittedRequest() && client.reviewRequest) return client.reviewRequest(this.requestNumber, requestBody);
    return client.createOrModifyOrRenewRequest(requestBody);
  }

  // --- What the page shows

  /** Whether the user can submit the form. False for read-only requests, and before a permit is found. */
  canSubmitForm(): boolean {
    if (this.mode() === 'new') return true;
    return this.mode() !== 'preview' && !!this.storedRequest();
  }

  /** Whether the page has a button to submit the form or to search for a permit. */
  hasSubmitButton(): boolean {
    return this.phase() === 'search' || this.canSubmitForm();
  }

  hasCancelButton(): boolean {
    return this.hasSubmitButton();
  }

  goBack() {
    this.commonService.goBackPage();
  }

  /** Returns the comment of the department on the request. Undefined if there is none. */
  getReviewComment(): string | undefined {
    // A permit can still contain the comment on its own request.
    if (PERMIT_MODES.includes(this.mode())) return undefined;
    return this.model()['reviewComment']?.trim();
  }

  /** Whether a visitor must sign in to submit the form, because the form needs a permit or data from an account. */
  needsSignIn(): boolean {
    if (this.auth.isAuth.value || this.phase() !== 'form') return false;
    const isPermitRequired = this.mode() !== 'new' && !this.isSubmittedRequest();
    return isPermitRequired || this.hasFieldThatNeedsAccount();
  }

  /** Whether the form has an empty field that a visitor cannot edit, because only the data of an account can fill it in. */
  private hasFieldThatNeedsAccount(): boolean {
    return this.getAccountFields().some(({ key, hide, props }) => {
      const isLocked = props['disabled'] || props['readonly'];
      return !hide && isLocked && !hasValue(this.model()[key]);
    });
  }

  askToSignIn() {
    return this.auth.askToSignIn();
  }

  /** Shows an error message, and then opens the page to which the error leads, if any. */
  private async showError({ message, redirectTo }: RequestError) {
    await this.dialogs.showError(message.includes('.') ? message : `${SUBMIT_MESSAGES}.${message}`);
    if (redirectTo) this.commonService.replacePage(redirectTo);
  }

  // --- Opening the page

  /**
   * Runs when the user enters the page or changes the language. Opens the form, but keeps a form with unsaved changes and
   * only updates its options and account data.
   */
  protected loadPageData() {
    this.termsLoader.load();
    const hasUnsavedForm = this.phase() === 'form' && this.trackedForm.isUnsaved;
    if (hasUnsavedForm) {
      this.status.load();
      this.translateOptions();
      this.reloadAccountValues();
    } else {
      this.loadForm();
    }
  }

  /** Repeats failed API calls, for example when the device is online again. */
  override refreshPageData() {
    this.reloadFailedData();
    if (this.phase() === 'failed') this.loadForm();
  }

  override ionViewWillLeave() {
    super.ionViewWillLeave();
    this.formLoader.clear();
  }

  /** Loads the data of the form and then shows the form. */
  async loadForm() {
    this.phase.set('loading');
    // Must run first, because the loaded data depends on the mode.
    this.setModeAndRequestNumberFromUrl();
    await this.formLoader.load();
    // If the user has left the page or changed the language meanwhile, the loader has another state, and the next call of
    // this method shows the form.
    const state = this.formLoader.state();
    if (state === 'failed') this.phase.set('failed');
    if (state === 'loaded') await this.showLoadedForm(this.formLoader.value()![0]);
  }

  /** Shows the form. If the user may not submit it, first explains why. Some of these errors then open another page. */
  private async showLoadedForm({ storedRequest, error }: LoadedForm<Stored>) {
    this.storedRequest.set(storedRequest);
    // The form does not wait for the status.
    this.status.load().then(() => this.makeReadOnlyIfNotReturned());
    const canOnlyRead = this.mode() === 'correction' && !!error;
    if (canOnlyRead) this.mode.set('preview');
    else if (this.needsCompletion()) this.mode.set('completion');
    if (error) await this.showError(error);
    const hasOpenedOtherPage = !!error?.redirectTo;
    if (!hasOpenedOtherPage) this.showForm();
  }

  /**
   * Makes a correction read-only if the list of requests says that the request is no longer returned. Does nothing if the
   * user has already begun to change or submit the form.
   */
  private makeReadOnlyIfNotReturned() {
    const isCorrectionOpen = this.mode() === 'correction' && this.phase() === 'form';
    const isEditing = this.trackedForm.isUnsaved || this.isActionRunning();
    const statusInList = this.status.state() === 'loaded' ? this.status.value() : undefined;
    const isNoLongerReturned = hasValue(statusInList) && !isReturned(statusInList);
    if (!isCorrectionOpen || isEditing || !isNoLongerReturned) return;
    this.mode.set('preview');
    if (this.needsCompletion()) this.mode.set('completion');
    // `hasArrived()` compares this status with that of the record, whose codes have another meaning than those of the list.
    this.status.load();
    this.showForm();
  }

  /** Whether the user must add missing data to the submitted request, such as a report. */
  private needsCompletion(): boolean {
    const storedRequest = this.storedRequest();
    return this.mode() === 'preview' && !!storedRequest && !!this.config.needsCompletion?.(storedRequest);
  }

  private setModeAndRequestNumberFromUrl() {
    const { type, idRequestNumberForm } = this.route.snapshot.params;
    this.mode.set(this.getModeFromUrl(type, idRequestNumberForm));
    this.requestNumber = idRequestNumberForm ?? '';
  }

  /** Returns the mode that the URL of the page specifies, such as `renew`. */
  protected getModeFromUrl(actionInUrl?: string, requestNumber?: string): RequestMode {
    const { slugs, titles } = this.config;
    if (requestNumber) {
      // Modes without a title are not available.
      const isCorrection = actionInUrl === 'update' && !!titles.correction;
      return isCorrection ? 'correction' : 'preview';
    }
    // Without this check, a URL without an action would match a service without slugs.
    if (!actionInUrl) return this.defaultMode;
    if (actionInUrl === slugs?.modify) return 'modify';
    if (actionInUrl === slugs?.renew) return 'renew';
    return this.defaultMode;
  }

  /** Loads the account and the request that the form shows, and checks whether the user may submit the form. */
  private async loadFormData(): Promise<LoadedForm<Stored>> {
    const account = await this.auth.reloadAccount();
    const isAccountMissing = this.auth.isAuth.value && !account;
    if (isAccountMissing) throw new Error('The account of the signed-in user has not loaded.');
    const { draft } = this.trackedForm;
    this.languageOfRequest = draft ? draft.languageOfRequest : this.translate.currentLang();
    const storedRequest = draft ? draft.storedRequest : await this.loadSubmittedRequest();
    const isRequestMissing = !!this.requestNumber && !storedRequest;
    if (isRequestMissing) return { error: { ...notFound, redirectTo: '/dashboard' } };
    // Must run before the checks, which use this data.
    if (storedRequest) await firstValueFrom(this.loadRelatedData(storedRequest));
    return { storedRequest, error: await this.findFormError(storedRequest) };
  }

  /** Loads the submitted request of this URL. Returns undefined if it does not exist, or if the URL is for a new request. */
  private async loadSubmittedRequest(): Promise<Stored | undefined> {
    if (!this.requestNumber) return undefined;
    const request = await firstValueFrom(this.loadStoredRequest(this.requestNumber, 'request'));
    const isFound = this.config.lacksIsFound ? !!request?.id : request?.isFound;
    return request && isFound ? request : undefined;
  }

  /** Returns the reason why the user may not submit the form. Undefined if they may do so, or if they only read a request. */
  private async findFormError(storedRequest?: Stored): Promise<RequestError | undefined> {
    if (this.mode() === 'preview') return undefined;
    if (this.mode() === 'correction') return this.findCorrectionError(storedRequest!);
    return this.findAccountError();
  }

  /** Returns the reason why the user may not correct the request. Undefined if they may do so. */
  private async findCorrectionError(request: Stored): Promise<RequestError | undefined> {
    const error = (await this.findAccountError()) ?? (await this.findErrorBlockingChange(request));
    // Without `redirectTo`, this page stays open after the error message, so that the user can read the request.
    return error && { ...error, redirectTo: undefined };
  }

  /** Returns the reason why the account may not submit any request of this service. Undefined if it may do so. */
  private findAccountError(): Promise<RequestError | undefined> {
    return firstValueFrom(this.checkEligibility(this.auth.contact.value));
  }

  /** Returns the reason why the user may not change this request or permit, for example because it is cancelled. */
  private async findErrorBlockingChange(storedRequest: Stored): Promise<RequestError | undefined> {
    const isBlocking = ({ appliesTo, modes = PERMIT_MODES }: BlockingError<Stored>) =>
      modes.includes(this.mode()) && appliesTo(storedRequest);
    const blockingError = this.config.blockingErrors?.find(isBlocking);
    return blockingError ?? firstValueFrom(this.checkIfChangeIsAllowed(storedRequest));
  }

  /** Shows the form with the loaded data. To renew, modify or cancel a permit, the user must first search for it. */
  protected showForm() {
    this.showsMissingFields.set(false);
    const mustSearchPermit = PERMIT_MODES.includes(this.mode()) && !this.storedRequest();
    if (mustSearchPermit) return this.showPermitSearch();
    const draft = this.trackedForm.takeDraft();
    if (draft) this.createFormFromDraft(draft);
    else this.createForm();
    // The user only has to add missing data, such as a report. Its field may be far down in the form.
    if (this.mode() === 'completion') this.fieldFocus.focusFirstEditableField(this.fields());
  }

  // --- Searching for a permit

  /** Searches for the permit with the entered number, and shows the form that renews, modifies or cancels it. */
  private async searchPermit() {
    const permitNumber = normalizeNumber(this.model()['permitNumber'] ?? '');
    if (!permitNumber) return;
    this.patchModel({ permitNumber });
    const result = await this.commonService.send(from(this.loadPermit(permitNumber)));
    if (!result) return this.showError(apiCallFailed);
    if (result.error) return this.showError(result.error);
    this.storedRequest.set(result.permit);
    this.showForm();
    this.fieldFocus.focusFirstEditableField(this.fields());
  }

  /** Loads a permit. Returns an error if it does not exist, or if the user may not renew, modify or cancel it. */
  private async loadPermit(permitNumber: string): Promise<PermitSearchResult<Stored>> {
    const permitCall = this.loadStoredRequest(permitNumber, 'permit');
    const permit = await firstValueFrom(permitCall.pipe(catchError(toNullIfNotFound)));
    if (!permit?.isFound) return { error: notFound };
    // Must run before `findErrorBlockingChange()`, which uses this data.
    await firstValueFrom(this.loadRelatedData(permit));
    const error = await this.findErrorBlockingChange(permit);
    if (error) return { error };
    // Some permits do not contain their own number.
    permit.permitNumber ||= permitNumber;
    return { permit };
  }

  // --- Submitting the form

  /** Submits the form. If the page shows the permit search, starts the search instead. */
  async submit() {
    if (this.phase() === 'search') await this.searchPermit();
    else if (this.phase() === 'form' && this.canSubmitForm())
      await this.runUnlessActionIsRunning(() => this.validateAndSubmitForm());
  }

  /**
   * Adds the entered row to its list when the user presses Enter. Never submits the form, because the user may not have
   * finished.
   */
  addRowOnEnter(event: Event) {
    // In the permit search, Enter starts the search.
    if (this.phase() === 'search') return;
    const { id, localName } = event.target as HTMLElement;
    // On buttons and in texts with several lines, Enter has its usual effect.
    if (localName !== 'input') return;
    preventSubmitOnEnter(event);
    this.rowLists.find((list) => list.hasInput(id))?.addEnteredRow();
  }

  /** Validates and submits the form, and shows the result. */
  protected async validateAndSubmitForm() {
    if (!this.addPendingRows() || !this.validateForm()) return;
    // Repeats failed uploads. The form cannot be submitted until they are complete.
    prepareFiles(this.fields());
    const fileError = findFileError(this.fields());
    if (fileError) return this.showSubmitError(fileError);
    if (!(await this.confirmSubmit())) return;
    const response = await this.commonService.send(from(this.sendForm()));
    await this.showSubmitResult(response);
  }

  /**
   * Adds rows that the user has entered without tapping the "Add" button. Returns false if such a row is incomplete. It
   * then shows an error.
   */
  private addPendingRows(): boolean {
    return this.rowLists.every((list) => list.addPendingRow());
  }

  /** Shows whether the back office has accepted the form. */
  private async showSubmitResult(response?: SubmitResponse | 'changedElsewhere') {
    // For example, the user has submitted the correction on another device.
    if (response === 'changedElsewhere') {
      // The input stays visible, but the page loads the current request when the user opens it again.
      this.trackedForm.markAsSaved();
      return this.showError({ message: 'changedElsewhere' });
    }
    // A failed API call has no response and counts as a rejection.
    const errorKey = this.getRejectionErrorKey(response);
    if (errorKey) await this.showError({ message: errorKey });
    else await this.showSubmitSuccess(response!);
  }

  /** Returns whether the user can submit the form. If not, shows the error. */
  private validateForm(): boolean {
    // The page shows this message only while required fields are empty.
    this.showsMissingFields.set(this.shouldShowMissingFieldsMessage());
    // Finds errors that concern no single field, such as a list with too few rows.
    const error = this.findSubmitError();
    if (error) this.showSubmitError(error);
    // An invalid field shows its own error, and `FormComponent` focuses it.
    const hasInvalidField = this.form().invalid;
    return !error && !hasInvalidField;
  }

  /** Shows an error and focuses the field in which the user can correct it. */
  private showSubmitError({ messageKey, field }: SubmitError) {
    this.commonService.showMessageBar(this.translate.instant(messageKey));
    this.fieldFocus.focusField(() => field);
  }

  /**
   * Sends a new request, or the correction or completion of a submitted request. Sends nothing and returns
   * "changedElsewhere" if the submitted request has changed since the form was opened.
   */
  private async sendForm(): Promise<SubmitResponse | 'changedElsewhere'> {
    const { token } = this.auth;
    const hasSessionEnded = () => this.auth.token !== token;
    if (this.isSubmittedRequest()) {
      const latestRequest = await this.loadSubmittedRequest();
      if (!latestRequest || this.hasNewStatusOrComment(latestRequest)) return 'changedElsewhere';
      const deletions = this.mode() === 'correction' ? this.createDeletions(latestRequest) : [];
      for (const deletion of deletions) {
        // The correction does not contain the deleted items, so it does not matter if a deletion fails.
        if (!hasSessionEnded()) await firstValueFrom(deletion).catch(() => undefined);
      }
    }
    // The session can end during the calls above. Neither a visitor nor the next user must submit this form.
    if (hasSessionEnded()) throw new Error('The session has ended.');
    const response = await firstValueFrom(this.submitRequestBody(this.createRequestBodyForSubmit()));
    // Some services never set this property.
    if (response?.isSuccess === false) response.isSuccess = await this.hasArrived(response);
    return response;
  }

  /**
   * Whether the submitted request has changed since the form was opened. If the department has returned it again for a
   * correction, only the comment is new.
   */
  private hasNewStatusOrComment(latestRequest: Stored): boolean {
    const storedRequest = this.storedRequest()!;
    const hasNewStatus = getStatusCode(latestRequest) !== getStatusCode(storedRequest);
    // The back office may translate the comment.
    const isInSameLanguage = this.languageOfRequest === this.translate.currentLang();
    const hasNewComment = latestRequest.reviewComment !== storedRequest.reviewComment;
    const isReturnedAgain = this.mode() === 'correction' && isInSameLanguage && hasNewComment;
    return hasNewStatus || isReturnedAgain;
  }

  /** Whether the back office has stored the submitted form: a new request has a number, and others a new status. */
  private async hasArrived({ requestNumber }: CreateResult | UpdateResult): Promise<boolean> {
    if (!this.isSubmittedRequest()) return !['', '0', '-1'].includes(requestNumber ?? '');
    // Only returned requests can be corrected, so this status is known even if the list of requests has not loaded.
    const defaultStatus = this.mode() === 'correction' ? RETURNED_FOR_CORRECTION : undefined;
    const previousStatus = this.status.value()?.value ?? defaultStatus;
    const latestRequest = await this.loadSubmittedRequest();
    // The corrected cancellation of a permit can replace the returned one.
    if (!latestRequest) return true;
    const hasNewCode = getStatusCode(latestRequest) !== getStatusCode(this.storedRequest()!);
    if (hasNewCode) return true;
    // Some records contain no status, and those of cancellations contain that of the permit.
    const latestStatus = (await firstValueFrom(this.loadStatus(latestRequest)))?.value;
    return !!previousStatus && !!latestStatus && String(latestStatus) !== String(previousStatus);
  }

  /** Returns the API calls that delete the files and rows which the user has removed from the form in a correction. */
  private createDeletions(latestRequest: Stored & Model): Observable<unknown>[] {
    const rowDeletions = this.rowLists.map((list) => {
      const { key, deleteStoredRow } = list.config;
      return findStoredIds(list.getRemovedRowIds(), latestRequest[key]).map((id) => deleteStoredRow(id));
    });
    return [...this.createFileDeletions(latestRequest), ...rowDeletions.flat()];
  }

  private createFileDeletions({ documents }: Stored): Observable<unknown>[] {
    const fileFields = getFileFields(this.fields());
    // A renewal or modification shares all other files with the existing permit, which must keep them.
    const deletableFields = this.isPermitFollowUp()
      ? fileFields.filter(({ key }) => OWN_FILE_FIELDS.includes(key))
      : fileFields;
    const removedFileIds = getRemovedFileIds(deletableFields, this.model(), this.initialModel);
    const storedFiles = Object.values(documents ?? {}).flat();
    return findStoredIds(removedFileIds, storedFiles).map((id) => this.documentsClient.deleteAttachment(id));
  }

  private createRequestBodyForSubmit(): Model {
    const submittedData = this.isSubmittedRequest()
      ? omitFieldsThatStayedEmpty(this.fields(), this.model())
      : clearFieldsThatBecameHidden(this.fields(), this.model(), this.initialModel);
    return this.createRequestBody(submittedData);
  }

  /** Shows the success message and the satisfaction survey. Then opens the form for another request, or the dashboard. */
  protected async showSubmitSuccess({ requestNumber, workingDays }: CreateResult | UpdateResult) {
    this.trackedForm.markAsSaved();
    // Hides the submitted form.
    this.phase.set('loading');
    await this.showSuccessMessage(requestNumber, workingDays);
    // The user may have left the page while the message was open.
    if (this.isHidden) return;
    this.scrollToTop();
    const wantsAnotherRequest = await this.openHappinessMeter();
    if (this.isHidden) return;
    if (wantsAnotherRequest) await this.openNextForm();
    else await this.leaveAfterSubmit();
  }

  /** Opens the form for another request after the submit. By default, this is the same page with an empty form. */
  protected openNextForm(): Promise<unknown> {
    return this.loadForm();
  }

  /** Opens the dashboard. First thanks the user if they have corrected a request. */
  private async leaveAfterSubmit() {
    const title = `${SUBMIT_MESSAGES}.successMessageTitle`;
    if (this.isResubmission()) await this.dialogs.showMessage(title, `${SUBMIT_MESSAGES}.resubmitSuccessMessage`);
    if (!this.isHidden) this.commonService.replacePage('/dashboard');
  }

  /** Whether the account may submit another request of this service. */
  private async canSubmitAnotherRequest(): Promise<boolean> {
    if (this.isResubmission()) return false;
    // If this check fails to load, the next form repeats it and shows the error.
    const error = await this.findAccountError().catch(() => undefined);
    // Without `redirectTo`, the form opens after the error message.
    return !error?.redirectTo;
  }

  private showSuccessMessage(requestNumber: CreateResult['requestNumber'], workingDays: CreateResult['workingDays']) {
    const titleKey = `${SUBMIT_MESSAGES}.${this.successTitle}`;
    const detailsKey = Number(workingDays) ? 'successMessageDetails' : 'successMessageWithoutDays';
    const dialogOptions = { code: requestNumber };
    const textParams = { workDays: workingDays };
    return this.dialogs.showMessage(titleKey, `${SUBMIT_MESSAGES}.${detailsKey}`, dialogOptions, textParams);
  }

  private scrollToTop() {
    // If another page contains the form, the scrollable element is outside of this component.
    const content = this.element?.querySelector('ion-content') ?? this.element?.closest('ion-content');
    content?.scrollToTop();
    this.pageFocus.focusHeading();
  }

  /**
   * Shows the satisfaction survey, and then a dialog that asks whether the user wants to submit another request. Returns
   * whether they want to. Users who may not submit another request see only the survey.
   */
  protected async openHappinessMeter(): Promise<boolean> {
    const surveyTarget = this.getSurveyTarget();
    if (!(await this.canSubmitAnotherRequest())) {
      await this.survey.openHappinessMeter({ ...surveyTarget, hideConfirmationPopup: true });
      return false;
    }
    const question = this.getQuestionAfterSurvey();
    const answer = await this.survey.openHappinessMeter({ ...surveyTarget, description: question });
    // If the survey fails to load, the form opens again without a question.
    return answer === 'yes' || answer === 'notAsked';
  }

  /** Returns what the satisfaction survey is about: the service of the request, or the whole app. */
  private getSurveyTarget(): HappinessMeterTarget {
    const serviceKey = this.getSurveyedService();
    // The survey about a service contains the contact data of the account, so visitors rate the whole app.
    const isVisitor = !this.auth.isAuth.value;
    if (!serviceKey || isVisitor) return { isGlobal: true };
    const { Name, Code } = AppConstants.SERVICES[serviceKey];
    return { name: Name, code: Code };
  }
}

/**
 * Returns the IDs of files or rows that the back office still has. An earlier submit may have deleted the others before it
 * failed, or they belong to another record.
 */
const findStoredIds = (ids: string[], storedItems: { id?: string }[] = []): string[] =>
  ids.filter((id) => storedItems.some((item) => item.id === id));
