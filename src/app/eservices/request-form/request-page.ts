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
  /** What a submitted request asked for, in the codes of `actionNeeded`. A permit that is followed up says nothing. */
  protected readonly requestedAction = computed(
    () => (this.isSubmittedRequest() && String(this.storedRequest()?.actionNeeded?.value ?? '')) || undefined,
  );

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

  /** What keeps a complete form from being sent: the key of its message. */
  protected getSubmitError(): string | undefined {
    return this.rowLists.reduce<string | undefined>((error, list) => error ?? list.getCountError(), undefined);
  }

  /** Why the back office has not taken a request over, going by its answer. */
  protected getResponseError(response?: CreateResult | UpdateResult | null): string | undefined {
    if (isAccepted(response)) return undefined;
    return this.config.isBooking && response?.requestNumber === '-1'
      ? 'errorMessageDetailsBookingError'
      : 'errorMessageDetails';
  }

  /** Whether something is sent that the back office has had before. The person then goes on at the dashboard. */
  protected isResubmit(): boolean {
    return this.isSubmittedRequest();
  }

  /** What is asked after the survey, where it is not the usual question. */
  protected getSurveyQuestion(): string | undefined {
    return undefined;
  }

  /** Goes on with a request or permit against which nothing speaks. */
  protected showStoredRequest(stored: Stored) {
    this.storedRequest.set(stored);
    if (this.mode() === 'correction' && this.isReturned(stored) === false) this.mode.set('preview');
    if (this.mode() === 'preview' && this.config.needsCompletion?.(stored)) this.mode.set('completion');
    this.createForm(stored);
  }

  protected sendRequest(
    body: Model,
    client: SubmitClient = this.config.client,
  ): Observable<CreateResult | UpdateResult | null> {
    return this.isSubmittedRequest() && client.reviewRequest
      ? client.reviewRequest(this.requestNumber, body)
      : client.createOrModifyOrRenewRequest(body);
  }

  canSubmitForm(): boolean {
    return this.mode() === 'new' || (this.mode() !== 'preview' && !!this.storedRequest());
  }

  /** Whether there is something to press: a search, or the form that is sent. */
  hasSubmitButton(): boolean {
    return this.phase() === 'search' ? !this.isReadOnly() : this.canSubmitForm();
  }

  /** What the department writes about the request. */
  getReviewComment(): string | undefined {
    const stored = this.submittedRequest();
    const isReturned = this.isCorrectionUrl() || (stored && this.isReturned(stored));
    return isReturned || !this.config.hidesComment ? this.model()['reviewComment']?.trim() : undefined;
  }

  /** Whether a way back stands below the form. */
  hasCancelButton(): boolean {
    return this.phase() === 'search' || this.canSubmitForm() || this.mode() === 'correction';
  }

  // --- entering and leaving

  protected load(): Promise<void> {
    this.takeUntilLeave(this.auth.contact.pipe(skip(1))).subscribe(() => this.prefillForm());
    this.refreshAccount();
    if (this.isSubmitted && this.isResubmit()) return this.history.returnTo('/dashboard').then(() => undefined);
    const shouldKeep = this.shouldKeepForm();
    if (!shouldKeep) {
      this.unsavedEntries.set([]);
      this.readRouteParams();
    }
    // whoever comes back may have signed in, or sent another request, meanwhile
    const accessCheck = this.checkAccess();
    const optionsLoad = this.reloadOptionLists();
    if (!shouldKeep) return this.loadForm(Promise.all([this.shouldWaitForOptions() && optionsLoad, accessCheck]));
    this.prefillForm();
    this.checkForUpdates();
    this.confirmUnsavedForm();
    return optionsLoad;
  }

  /** What somebody has begun may be met by the next one. */
  private async confirmUnsavedForm() {
    if (this.element && !(await this.unsavedForms.confirmResume(this.element))) this.restart();
  }

  /** Whoever goes on with another form finds its top. */
  private restart() {
    // somebody may have signed in elsewhere since a visitor has begun
    this.auth.syncWithOtherTabs();
    this.refreshAccount();
    this.scrollToTop();
    this.loadForm();
  }

  /** Whether the page holds something that the person may want to go on with. */
  shouldKeepForm(): boolean {
    if (this.isSubmitted) return false;
    return this.isSubmittedRequest() ? this.hasUnsavedChanges() : this.phase() === 'form' || this.phase() === 'search';
  }

  /** Looks whether the request on show has changed. It gives way to the newer one, unless somebody has begun: he hears of it. */
  private async checkForUpdates() {
    const { currentLoad } = this;
    if (!this.isSubmittedRequest() || this.phase() !== 'form') return;
    const latestRequest = await this.firstValueUntilLeave(this.loadLatestRequest());
    const shouldIgnore = this.isSubmitted || this.currentLoad !== currentLoad || this.commonService.isSending;
    if (!latestRequest?.isFound || shouldIgnore) return;
    if (this.storedRequest() && !this.isFormStale(latestRequest))
      return this.updateReviewComment(latestRequest, this.shouldKeepForm());
    if (!this.shouldKeepForm()) return this.loadForm(undefined, latestRequest);
    if (this.hasArrived(latestRequest)) return this.showLatestRequest(latestRequest);
    if (this.hasShownConflict || !this.storedRequest()) return;
    this.hasShownConflict = true;
    this.showError(changedElsewhere);
  }

  /** What the department writes is read in the language of the app. Who has begun to answer hears that it has written anew. */
  private async updateReviewComment(latestRequest: Stored, hasChanges = true) {
    const isCommentNew = this.requestChanges.hasNewComment(latestRequest);
    const { reviewComment } = latestRequest as Model;
    if (isCommentNew) Object.assign(this.storedRequest()!, { reviewComment });
    this.patchModel({ reviewComment });
    if (isCommentNew && hasChanges) await this.showError(commentChanged);
  }

  /** Whether a newer request is what was sent from here: it waits for nothing any more, and says all that was entered. */
  private hasArrived(latestRequest: Stored): boolean {
    const needsUserInput =
      this.mode() === 'correction' ? this.isReturned(latestRequest) : this.config.needsCompletion?.(latestRequest);
    return this.isSubmitUnconfirmed && !needsUserInput && !this.requestChanges.getUnsavedEntries(latestRequest).length;
  }

  /** Shows the newer request, and above it what the person has entered into the former one. */
  private async showLatestRequest(latestRequest: Stored) {
    if (!latestRequest.isFound) return this.showError(changedElsewhere);
    if (this.hasArrived(latestRequest))
      return this.showSuccess(new UpdateResult({ requestNumber: this.requestNumber }));
    this.unsavedEntries.update((earlierEntries) => [...this.requestChanges.getUnsavedEntries(), ...earlierEntries]);
    await this.loadForm(undefined, latestRequest);
    this.scrollToTop();
    await this.showError(changedElsewhere);
  }

  /** A form that could not open opens anew. Whoever comes back to a request wants to know what became of it. */
  protected override refresh() {
    super.refresh(false);
    if (this.phase() !== 'failed') {
      this.auth.setUserContact();
      return void this.checkForUpdates();
    }
    this.ionViewWillLeave();
    this.ionViewWillEnter();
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

  protected getMode(type?: string, number?: string): RequestMode {
    const { titles, slugs } = this.config;
    if (number && type === 'update' && titles.correction) return 'correction';
    if (number && titles.preview) return 'preview';
    if (type && type === slugs?.modify) return 'modify';
    if (type && type === slugs?.renew) return 'renew';
    return this.defaultMode;
  }

  /** The page's first state: an empty form, the question for a permit, or the request that its address names. */
  private async loadForm(dependencies?: Promise<unknown>, latestRequest?: Stored) {
    const thisLoad = (this.currentLoad = {});
    // what can only be read stays on show while it is read again, and when that fails
    const previousRequest = this.isSubmitted || !this.isReadOnly() ? undefined : this.storedRequest();
    this.isSubmitted = this.hasShownConflict = this.isSubmitUnconfirmed = false;
    this.storedRequest.set(previousRequest);
    if (!previousRequest) this.phase.set('loading');
    // what a newer request waits for is still to be seen
    if (this.mode() === 'completion' || (latestRequest && this.isReturned(latestRequest) !== undefined))
      this.mode.set('preview');
    const pendingResult = latestRequest
      ? this.validateStoredRequest(latestRequest)
      : this.requestNumber
        ? this.findStoredRequest(this.requestNumber, 'request')
        : undefined;
    await dependencies;
    const account = await this.firstValueUntilLeave(from(this.auth.waitForContact()));
    const result = await pendingResult;
    if (result && 'stored' in result) await this.switchToCorrection(result.stored);
    if (this.currentLoad !== thisLoad) return;
    if (this.auth.isAuth.value && !account) return this.phase.set('failed');
    if (previousRequest && result && 'error' in result && result.error === apiCallFailed)
      return this.showError(apiCallFailed);
    this.storedRequest.set(undefined);
    if (result) await this.showFindResult(result, (error) => this.handleLoadError(error));
    else if (this.mode() === 'new' || this.isSubmittedRequest()) this.createForm();
    else {
      this.showPermitSearch(this.searchedNumber);
      if (this.searchedNumber) await this.submit();
    }
  }

  /** New words for what is on the page. What was typed, picked or attached stays. */
  protected override async onLanguageChange() {
    if (this.isSubmitted) return;
    if (this.isSubmittedRequest() && !this.canSubmitForm()) return this.loadForm(this.loadOptionLists());
    await this.reloadOptionLists();
  }

  /** What could not be read is asked for again once the person comes back. What is refused leads him to his requests. */
  protected handleLoadError(error: RequestError): RequestError | void {
    if (error !== apiCallFailed) return { ...error, redirectTo: '/dashboard' };
    this.phase.set('failed');
  }

  /** The form opens with what is known of the account. What has changed since arrives later. */
  private refreshAccount() {
    if (this.auth.contact.value) this.auth.setUserContact();
  }

  // --- stored requests and permits

  private async showFindResult(result: FindResult<Stored>, onError: (error: RequestError) => RequestError | void) {
    if ('stored' in result) return this.showStoredRequest(result.stored);
    const { error } = result;
    await this.showError((!error.redirectTo && onError(error)) || error);
  }

  private async searchPermit() {
    const number = normalizeNumber(this.model()['permitNumber'] ?? '');
    if (!number) return;
    this.phase.set('loading');
    this.patchModel({ permitNumber: number });
    this.searchedNumber = number;
    if (this.isSubmittedRequest()) this.requestNumber = number;
    const result = await this.findStoredRequest(number, this.isSubmittedRequest() ? 'request' : 'permit');
    await this.optionsLoader.whenLoaded;
    this.searchedNumber = undefined;
    this.foundPermitNumber = number;
    await this.showFindResult(result, () => this.showPermitSearch(number));
    this.focusNextField();
  }

  /** Leads the person on, to the form of a permit that was found or back to the box for its number. */
  protected focusNextField() {
    this.fieldFocus.focusFirstEditable(this.fields());
  }

  // --- sending

  submit() {
    return this.runExclusive(async () => {
      if (this.phase() === 'search') return this.searchPermit();
      if (this.canSubmitForm()) await this.submitForm();
    });
  }

  /** Enter searches for a permit, and adds the row in whose box it is pressed. Only the button sends a request. */
  onEnterKey(event: Event) {
    if (this.phase() === 'search' || !preventSubmitOnEnter(event)) return;
    const { id } = event.target as HTMLElement;
    const hasFocusedField = ({ config }: RowList) =>
      Object.keys(config.columns).some((key) => this.formService.getField(key, this.fields())?.id === id);
    this.rowLists.find(hasFocusedField)?.addRow();
  }

  /** What has to be known before the form goes out is a part of sending: no key leads away meanwhile. */
  private runBeforeSubmit<T>(check: () => Promise<T>): Promise<T | undefined> {
    return this.firstValueUntilLeave(defer(() => this.commonService.send(this.takeUntilLeave(defer(check)))));
  }

  /** Reads what the account tells by now, and lets the form draw it: nobody sends without that. */
  private async updateApplicant(): Promise<boolean> {
    if (!this.auth.isAuth.value) return true;
    const reloadAccount = async () => {
      const account = await this.auth.reloadContact();
      await new Promise<void>((resolve) => afterNextRender(resolve, { injector: this.injector }));
      return account;
    };
    const account = await this.runBeforeSubmit(reloadAccount);
    if (!account) this.dialogs.showError();
    return !!account;
  }

  protected async submitForm() {
    if (!(await this.updateApplicant())) return;
    if (this.prefilled.isFromEarlierDay())
      this.patchModel(this.prefilled.updateDate(this.getPrefilledValues(), this.model()));
    this.validateDates();
    const priorityError = this.getPriorityError();
    // the form itself has looked for faults at the press, which may have waited for an answer since
    const hasInvalidFields =
      !priorityError && (!this.rowLists.every((list) => list.isInputComplete()) || this.hasErrors());
    this.showsMissingFields.set(!!priorityError || this.hasMissingFieldsMessage());
    if (hasInvalidFields) return this.fieldFocus.focusFirstInvalid(this.fields());
    if (!(await this.retryPendingLoads())) return;
    const submitError = priorityError ?? this.getSubmitError() ?? this.findFileError();
    if (submitError) return void this.commonService.showMessageBar(this.translate.instant(submitError));

    const eligibility = await this.runBeforeSubmit(async () => ({
      eligibilityError: await this.loadEligibilityError(),
    }));
    const { eligibilityError } = eligibility ?? { eligibilityError: apiCallFailed };
    // where it would lead, what has been filled in would be lost
    if (eligibilityError) return this.showError({ message: eligibilityError.message });
    if (!(await this.confirmSubmit())) return;

    for (const list of this.rowLists) list.commitInput();
    const model = this.model();
    const body = this.createBody(
      this.mode() === 'correction' ? omitUnchangedEmptyFields(this.fields(), model, this.initialModel) : model,
    );
    let isSent = false;
    const submitCall = defer(() => {
      isSent = true;
      return this.sendRequest(body);
    });
    const result = await this.commonService.send(defer(() => this.sendUnlessStale(submitCall)));
    if (typeof result === 'function') return result();
    if (isSent && !result) {
      this.isSubmitUnconfirmed = true;
      retainFiles(this.fields(), this.model());
    }
    const responseError = this.getResponseError(result);
    if (responseError) this.dialogs.showError(`${SUBMIT_MESSAGES}.${responseError}`);
    else await this.showSuccess(result!);
  }

  /** Sends if what is written over, or followed up, is still as it was. Otherwise answers how the page goes on instead. */
  private sendUnlessStale(submitCall: Observable<SubmitResponse>): Observable<SubmitResponse | (() => Promise<void>)> {
    if (this.isSubmittedRequest())
      return this.loadLatestRequest().pipe(
        switchMap((latestRequest) => {
          if (this.isFormStale(latestRequest)) return of(() => this.showLatestRequest(latestRequest));
          if (this.requestChanges.hasNewComment(latestRequest))
            return of(() => this.updateReviewComment(latestRequest));
          return this.requestChanges.deleteRemovedItems(latestRequest).pipe(switchMap(() => submitCall));
        }),
      );
    if (!this.storedRequest()) return submitCall;
    return this.loadStoredRequest(this.foundPermitNumber, 'permit').pipe(
      switchMap((permit) => (permit?.isFound ? this.findBlockingError(permit) : of(notFound))),
      switchMap((error) => (error ? of(() => this.handleBlockedPermit(error)) : submitCall)),
    );
  }

  /** The permit cannot be followed up any more, perhaps because an earlier press has arrived after all. */
  private handleBlockedPermit(error: RequestError) {
    const isEarlierSubmit = this.isSubmitUnconfirmed && error === cancellationPending;
    // where it would lead, what has been filled in would be lost
    return isEarlierSubmit ? this.showSuccess(new UpdateResult()) : this.showError({ message: error.message });
  }

  /** An accepted request: its number, the survey, and the next one. */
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
    // where nothing else can be sent now, no next form is offered
    const isLast = !!(await nextEligibilityError)?.redirectTo;
    this.openHappinessMeter(isLast);
    if (isLast || this.isResubmit()) return;
    this.restart();
  }

  /** Also inside another page. */
  private scrollToTop() {
    (this.element?.querySelector('ion-content') ?? this.element?.closest('ion-content'))?.scrollToTop();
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
