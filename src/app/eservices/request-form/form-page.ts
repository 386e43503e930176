import { computed, Directive, inject, signal } from '@angular/core';
import { AbstractControl, FormGroup } from '@angular/forms';
import { defer, tap } from 'rxjs';
import { AccountOrContactInfo } from '../../api/auth';
import { OptionItem } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { DataLoader, DataPage } from '../../common/page/data-page';
import type { Fact } from '../../common/page/facts.component';
import { hasValue, OptionListService } from '../../forms/option-lists.service';
import { formatShortDate } from '../../forms/dates';
import {
  DataField,
  FormDefinition,
  FormField,
  FormState,
  getDataFields,
  isOptionSelected,
  Model,
  row,
  text,
} from '../../forms/form-definition';
import { AttachmentEntry, FormService, toAttachmentEntries } from '../../forms/form.service';
import { FieldFocusService } from '../../forms/field-focus.service';
import { formatPhoneNumber } from '../../forms/validators';
import { getApplicant, getColleagueAccount, mapAccount, ORGANISATION_ONLY } from './applicant';
import { OptionsLoader } from './options-loader';
import {
  createFormModel,
  findPastDates,
  getFileFields,
  getStatusLabel,
  getSubmissionDate,
  lockColleagueFields,
  normalizeId,
  createRequestBody,
  translateOptions,
  unlockMissingAccountFields,
} from './request-data';
import { RequestConfig, RequestMode, StoredRequest } from './request-config';
import { RequestChanges } from './request-changes';
import type { RowList } from './row-list';
import { ServiceTerms } from './service-terms';
import { PrefilledValues } from './prefilled-values';

/** Account without any values. The app uses it to find the fields that an account can prefill. */
const EMPTY_ACCOUNT = new AccountOrContactInfo({ contact: {}, loggedInUser: {}, organization: {} });

/** Loader that can repeat a failed API call. */
type RetryableLoader = Pick<DataLoader<unknown>, 'isPending' | 'settleWithRetry'>;

/** Visible part of the page: a loading placeholder, the permit search, the form or an error message. */
export type Phase = 'loading' | 'search' | 'form' | 'failed';

/** Base class of `RequestPage`. Creates the form, prefills it and creates the request body. */
@Directive()
export abstract class FormPage<Stored extends StoredRequest = StoredRequest> extends DataPage {
  protected readonly formService = inject(FormService);
  protected readonly fieldFocus = inject(FieldFocusService);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly auth = inject(AuthService);
  protected readonly optionListService = inject(OptionListService);

  abstract readonly config: RequestConfig<Stored>;
  readonly mode = signal<RequestMode>('new');
  readonly phase = signal<Phase>('loading');
  readonly form = signal(new FormGroup({}));
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});
  readonly state = signal<FormState>({});
  readonly termsAndConditions = new ServiceTerms();
  readonly showsMissingFields = signal(false);
  /** Submitted request or permit that the form shows. */
  readonly storedRequest = signal<Stored | undefined>(undefined);
  /** Form data before the first change by the user. */
  initialModel: Model = {};
  /** Number of the submitted request that the page shows. */
  protected requestNumber = '';
  /** ID of the user who submitted the request, if known. */
  protected submitterId?: string;
  /** Submitted request that the form shows. Undefined if the form shows a permit or a new request. */
  readonly submittedRequest = computed(() => (this.isSubmittedRequest() ? this.storedRequest() : undefined));
  /** Permits and certificates that the department issued for the request. */
  readonly issuedDocuments = computed(() =>
    this.isReadOnly() ? this.getFiles(this.storedRequest(), 'permitdocument') : [],
  );

  /** Loaders that must finish before the submit, each with the key of the field that it fills in. */
  private readonly requiredLoaders: { key: string; loader: RetryableLoader }[] = [];
  /** Lists to which the user adds rows in the form, such as board members. */
  readonly rowLists: RowList[] = [];
  protected readonly optionsLoader = new OptionsLoader(this);
  private readonly termsLoader = this.createLoader(() =>
    this.termsAndConditions
      .load(this.config.termsAndConditions!)
      .pipe(tap((texts) => this.termsAndConditions.texts.set(texts ?? []))),
  );
  prefilled = new PrefilledValues();
  protected readonly requestChanges = new RequestChanges(this);

  // --- Methods that service pages override

  /** Returns the account data that prefills the form, by field key. */
  protected getAccountValues(account: AccountOrContactInfo): Model {
    return mapAccount(this.config.accountMapping ?? {}, account, this.commonService);
  }

  /** Returns the keys of the fields that the account can prefill. */
  protected getAccountFields(): string[] {
    return Object.keys(this.getAccountValues(EMPTY_ACCOUNT));
  }

  /** Returns the keys of the fields that show the user of an organisation, and not the organisation itself. */
  protected getPersonFieldKeys(): string[] {
    const values = this.getAccountValues(ORGANISATION_ONLY);
    return Object.keys(values).filter((key) => !hasValue(values[key]));
  }

  /** Returns the default values of a new request. They can depend on options that load later. */
  protected getDefaultValues(): Model {
    return {};
  }

  /** Returns form data that is not a property of the stored request but follows from it. */
  protected getDerivedValues(_storedRequest: Stored): Model {
    return {};
  }

  /** Returns the translation key of the label for the permit number. */
  protected getPermitNumberLabel(): string {
    return 'forms.labels.permitNumber';
  }

  /** Changes the request body before the submit. `body` is a copy of the form data. */
  protected prepareBody(requestBody: Model): Model {
    return requestBody;
  }

  /** Returns the translated status of a submitted request. */
  protected getStatusLabel(storedRequest: StoredRequest): string | undefined {
    return getStatusLabel(storedRequest, this.translate.currentLang());
  }

  /** Whether the form shows the permit number in a disabled field. */
  protected hasPermitNumberField(): boolean {
    return !this.isSubmittedRequest();
  }

  // --- Purpose of the form

  protected isSubmittedRequest(): boolean {
    return this.isReadOnly() || this.mode() === 'correction';
  }

  /** Whether the request is read-only. In a completion, the user can still fill in the missing fields. */
  isReadOnly(): boolean {
    return this.mode() === 'preview' || this.mode() === 'completion';
  }

  /** Whether a returned request renews or changes a permit. Its files and rows may then belong to the permit, too. */
  isPermitFollowUp(): boolean {
    const { actionNeeded, mainRequestId } = { ...this.storedRequest() };
    if (!hasValue(actionNeeded)) return hasValue(mainRequestId);
    return !isOptionSelected(actionNeeded, this.formService.actionNeeded.New);
  }

  /** Returns the labels and values that identify a submitted request: its number, status and permit number. */
  readonly facts = (storedRequest: StoredRequest): Fact[] => {
    // A pending request can contain the number of the permit that it renews or changes.
    const isPermitIssued = storedRequest.isApproved && !this.hasPermitNumberField();
    return [
      ['forms.labels.orderNumber', this.requestNumber],
      ['forms.labels.requestStatus', this.getStatusLabel(storedRequest)],
      ['forms.labels.permitNumber', isPermitIssued ? storedRequest.permitNumber : undefined],
    ];
  };

  // --- Options and other data from the API

  protected loadOptionLists(): Promise<void> {
    if (this.config.termsAndConditions) this.termsLoader.load();
    return this.optionsLoader.loadFieldOptions(this.createDefinition());
  }

  /** Prevents the submit until the loader has finished, unless the field with this key already has a value. */
  requireBeforeSubmit<R extends RetryableLoader>(key: string, loader: R): R {
    this.requiredLoaders.push({ key, loader });
    return loader;
  }

  private get pendingLoaders() {
    return this.requiredLoaders.filter(({ key, loader }) => loader.isPending && !hasValue(this.model()[key]));
  }

  /** Repeats failed API calls that the submit needs. Returns false and shows an error if one fails again. */
  protected async finishRequiredLoads(): Promise<boolean> {
    const { pendingLoaders } = this;
    if (!pendingLoaders.length) return true;
    const retryCall = defer(() => Promise.all(pendingLoaders.map(({ loader }) => loader.settleWithRetry())));
    await this.firstValueUntilLeave(this.commonService.withLoadingOverlay(retryCall));
    const isComplete = !this.pendingLoaders.length;
    if (!isComplete) this.dialogs.showError('generic-error.text');
    return isComplete;
  }

  getOptions(fieldKey: string): OptionItem[] | undefined {
    return (
      this.optionsLoader.optionLists[fieldKey] ?? this.formService.getField(fieldKey, this.fields())?.props?.options
    );
  }

  async reloadOptionLists() {
    await this.loadOptionLists();
    this.optionsLoader.setFieldOptions(this.fields());
    this.prefillForm();
    this.model.update((model) => translateOptions(model, this.optionsLoader.optionLists));
  }

  // --- Form

  protected showPermitSearch(permitNumber?: string) {
    this.showFields([row([this.createPermitNumberField()])], { permitNumber });
    this.phase.set('search');
  }

  /** Returns the number of the permit. If the record has none, returns the number that the user searched for. */
  private getPermitNumber({ permitNumber }: Stored): string | undefined {
    return permitNumber || this.model()['permitNumber'];
  }

  private createPermitNumberField(isDisabled = false): FormField {
    return text('permitNumber', this.getPermitNumberLabel(), { disabled: isDisabled });
  }

  private createDefinition(): FormDefinition {
    const { definitions } = this.config;
    if (this.isSubmittedRequest() && definitions.stored) return definitions.stored();
    return definitions.new();
  }

  /** Creates and shows the form, with the data of a stored request or permit if there is one. */
  protected createForm(storedRequest?: Stored) {
    const fields = this.createFields(storedRequest);
    const additionalValues = storedRequest && this.getDerivedValues(storedRequest);
    this.prepareFieldOptions(fields, storedRequest, additionalValues);
    const model = this.createModel(fields, storedRequest, additionalValues);
    this.initialModel = { ...model };
    this.requestChanges.startComparison();
    this.prepareStoredDates(fields, model, storedRequest);
    this.showFields(fields, model);
    unlockMissingAccountFields(fields, this.getAccountFields());
    if (this.getColleagueRequest()) lockColleagueFields(fields, this.getPersonFieldKeys());
    this.phase.set('form');
    this.prefilled = new PrefilledValues();
    this.prefillForm();
    // The fields that the user must complete may be far down in the form.
    if (this.state()['completion']) this.fieldFocus.focusFirstEditable(fields);
  }

  private createFields(storedRequest?: Stored): FormDefinition {
    const fields = this.createDefinition();
    if (storedRequest && this.hasPermitNumberField()) fields.unshift(row([this.createPermitNumberField(true)]));
    for (const list of this.rowLists) list.prepareFields(fields);
    for (const { props } of getDataFields(fields)) props.onReselect = () => this.finishRequiredLoads();
    return fields;
  }

  /** Sets the options and the stored value of each field. */
  private prepareFieldOptions(fields: FormDefinition, storedRequest?: Stored, additionalValues?: Model) {
    const storedValues: Model = { ...additionalValues, ...storedRequest };
    if (storedRequest)
      for (const { key, props } of getDataFields(fields)) props.storedValue = storedValues[key] ?? null;
    this.optionsLoader.setFieldOptions(fields);
    // If the options fail to load, the field still needs the selected option to show its label.
    const selectedOptions: Model = { ...this.auth.contact.value?.contact, ...storedValues };
    for (const { key, props } of getDataFields(fields)) {
      const areOptionsMissing = props.reloadOptions || !props.options;
      if (areOptionsMissing && selectedOptions[key]?.label) props.options = [selectedOptions[key]];
    }
  }

  /** Returns the initial form data. */
  private createModel(fields: FormDefinition, storedRequest?: Stored, additionalValues?: Model): Model {
    const { actionNeeded } = this.config;
    const model: Model = {};
    for (const { key } of getFileFields(fields)) model[key] = this.getFiles(storedRequest, key);
    if (storedRequest) Object.assign(model, createFormModel(fields, storedRequest));
    if (storedRequest && this.hasPermitNumberField()) model['permitNumber'] = this.getPermitNumber(storedRequest);
    if (actionNeeded) {
      model['actionNeeded'] = typeof actionNeeded === 'number' ? actionNeeded : actionNeeded[this.mode()];
      model['mainRequestId'] = storedRequest?.id;
    }
    return Object.assign(model, additionalValues);
  }

  /** Clears past dates in a renewal. In other forms, stored dates stay valid until the user changes them. */
  private prepareStoredDates(fields: FormDefinition, model: Model, storedRequest?: Stored) {
    if (this.mode() === 'renew') {
      for (const key of findPastDates(fields, model, this.getFormState())) model[key] = undefined;
    } else if (storedRequest) {
      const dateFields = getDataFields(fields).filter(({ type }) => type === 'calendar');
      for (const { key, props } of dateFields) props.storedDate = model[key];
    }
  }

  private showFields(fields: FormDefinition, model: Model) {
    this.showsMissingFields.set(false);
    this.form.set(new FormGroup({}));
    this.state.set(this.getFormState());
    this.model.set(model);
    this.fields.set(fields);
  }

  /** Shows a validation error for dates that were valid when the user selected them, but are too early now. */
  protected validateDates() {
    for (const key of findPastDates(this.fields(), this.model(), this.state())) {
      const control = this.form().get(key);
      control?.updateValueAndValidity();
      if (control?.valid) control.setErrors({ chooseLaterDay: true });
      control?.markAsTouched();
    }
  }

  /**
   * Whether the form has a validation error. Fields for a new row count only if they have rejected the input, because
   * `RowList` validates them.
   */
  protected hasValidationErrors(): boolean {
    const rowFieldKeys = this.rowLists.flatMap(({ inputFieldKeys }) => inputFieldKeys);
    const { controls, errors } = this.form() as FormGroup;
    const hasError = ([key, control]: [string, AbstractControl]) => {
      const isRowField = rowFieldKeys.includes(key);
      return control.invalid && (!isRowField || control.hasError('rejectedInput'));
    };
    return !!errors || Object.entries(controls).some(hasError);
  }

  /** Updates the form data. Formly then evaluates the conditions of the fields again. */
  patchModel(changedValues: Model) {
    this.model.update((model) => ({ ...model, ...changedValues }));
    Object.assign(this.state(), this.getFormState());
  }

  /** Scrolls to a field and focuses it after the next rendering. */
  focusField(fieldKey: string) {
    this.fieldFocus.focusField(() => this.formService.getField(fieldKey, this.fields()));
  }

  /** Returns the state that the conditions in form definitions can use. */
  protected getFormState(): FormState {
    const mode = this.mode();
    const account = this.auth.contact.value;
    return {
      entityName: this.config.entityName,
      viewForm: this.isReadOnly(),
      completion: mode === 'completion',
      returnForCorrection: mode === 'correction',
      renew: mode === 'renew',
      modify: mode === 'modify',
      cancelation: mode === 'cancel',
      signedIn: !!account,
      anonymous: !account || !getApplicant(account),
      known: this.prefilled.values,
    };
  }

  // --- Prefilled values

  /** Updates the prefilled values in the form. */
  protected prefillForm() {
    if (this.phase() !== 'form') return;
    const newValues = this.getPrefilledValues();
    // The user may be about to type into the focused field.
    const focusedField = getDataFields(this.fields()).find(({ id }) => id && id === document.activeElement?.id);
    if (focusedField && !hasValue(this.model()[focusedField.key])) newValues[focusedField.key] = undefined;
    this.patchModel(this.prefilled.updateValues(newValues, this.model()));
  }

  /** Returns the visible request if a colleague of the user has submitted it for their organisation. */
  private getColleagueRequest(): Stored | undefined {
    const { organization, loggedInUser } = { ...this.auth.contact.value };
    const isFromColleague = this.submitterId && normalizeId(this.submitterId) !== normalizeId(loggedInUser?.id);
    return organization && isFromColleague ? this.submittedRequest() : undefined;
  }

  /** Returns all prefilled values: default values, account data, dates and times. */
  protected getPrefilledValues(): Model {
    const defaultValues = this.storedRequest() ? {} : this.getDefaultValues();
    const values: Model = { ...defaultValues, ...this.getAccountOrColleagueValues() };
    this.addCurrentDates(values);
    this.formatPhoneNumbers(values);
    return values;
  }

  /** Returns the account data for the form. For the request of a colleague, this is the data of the colleague. */
  private getAccountOrColleagueValues(): Model {
    const account = this.auth.contact.value;
    if (!account) return {};
    const colleagueRequest = this.getColleagueRequest();
    return this.getAccountValues(colleagueRequest ? getColleagueAccount(account, colleagueRequest) : account);
  }

  /** Adds the current date and time. A read-only request shows the date of its submit. */
  private addCurrentDates(prefilledValues: Model) {
    const date = this.isReadOnly() ? getSubmissionDate(this.storedRequest()) : new Date();
    for (const { key, props } of getDataFields(this.fields())) {
      const formatDate = key === 'date' ? formatShortDate : props['formatNow'];
      if (formatDate) prefilledValues[key] = date && formatDate(date);
    }
  }

  /** Formats phone numbers as their fields require. Another value with the same number gets the same format. */
  private formatPhoneNumbers(prefilledValues: Model) {
    const fieldsByNumber = new Map<unknown, DataField>();
    for (const field of getDataFields(this.fields()))
      if (field.props.isPhoneNumber) fieldsByNumber.set(prefilledValues[field.key], field);
    for (const [key, value] of Object.entries(prefilledValues)) {
      const field = fieldsByNumber.get(value);
      if (value && field) prefilledValues[key] = formatPhoneNumber(field, String(value));
    }
  }

  // --- Files and request body

  protected getFiles(storedRequest: Stored | undefined, documentType: string): AttachmentEntry[] {
    return toAttachmentEntries(storedRequest?.documents?.[documentType.toLowerCase()], this.mode() !== 'correction');
  }

  /**
   * Returns the translation key of the first upload error and focuses its field. Without `fieldKeys`, checks all file
   * fields.
   */
  findFileError(fieldKeys?: string[]): string | undefined {
    return this.fieldFocus.focusFirstUploadError(this.fields(), fieldKeys);
  }

  protected createBody(model: Model): Model {
    const body = createRequestBody(this.fields(), model, !!this.storedRequest());
    if (this.config.omitsPreviousDocuments) delete body['previousDocuments'];
    for (const list of this.rowLists) body[list.config.key] = list.toBody();
    return this.prepareBody(body);
  }
}
