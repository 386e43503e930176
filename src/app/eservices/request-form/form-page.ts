import { computed, Directive, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { defer, tap } from 'rxjs';
import { AccountOrContactInfo } from '../../api/auth';
import { OptionItem } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { DataPage } from '../../common/page/data-page';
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
  serializeFormData,
  translateOptions,
  unlockMissingAccountFields,
} from './request-data';
import { RequestConfig, RequestMode, StoredRequest } from './request-config';
import { RequestChanges } from './request-changes';
import type { RowList } from './row-list';
import { ServiceTerms } from './service-terms';
import { PrefilledValues } from './prefilled-values';

/** Account without data. The app uses it to find out which form fields an account can prefill. */
const EMPTY_ACCOUNT = new AccountOrContactInfo({ contact: {}, loggedInUser: {}, organization: {} });

/** Loader whose data the submit needs. */
interface RequiredLoader {
  state(): 'idle' | 'loading' | 'loaded' | 'failed';
  reload(): Promise<void>;
}

/** What the page currently shows: a loading placeholder, the permit search, the form or an error message. */
export type Phase = 'loading' | 'search' | 'form' | 'failed';

/** Base class of `RequestPage` that creates and prefills the form, and converts the form data into a request body. */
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
  /** Submitted request or permit whose data the form shows. Undefined for a new request. */
  readonly storedRequest = signal<Stored | undefined>(undefined);
  /** Form data when the form opened, without the user's changes. */
  initialModel: Model = {};
  /** Number of the submitted request that the page shows. Empty for a new request. */
  protected requestNumber = '';
  /** ID of the user who submitted the request. Undefined if the API does not return it. */
  protected submitterId?: string;
  /** Submitted request that the form shows. Undefined if the form is for a new request or shows a permit. */
  readonly submittedRequest = computed(() => (this.isSubmittedRequest() ? this.storedRequest() : undefined));
  /** Files that the department issued for the request, such as the permit. */
  readonly issuedDocuments = computed(() =>
    this.isReadOnly() ? this.getStoredFiles(this.storedRequest(), 'permitdocument') : [],
  );

  /** Loaders that must fill in a form field before the user can submit the form. `key` is the field key. */
  private readonly requiredLoaders: { key: string; loader: RequiredLoader }[] = [];
  /** Lists to which the user adds rows in the form, such as a list of board members. */
  readonly rowLists: RowList[] = [];
  protected readonly optionsLoader = new OptionsLoader(this);
  private readonly termsLoader = this.createLoader(() =>
    this.termsAndConditions
      .loadTerms(this.config.termsAndConditions!)
      .pipe(tap((texts) => this.termsAndConditions.texts.set(texts ?? []))),
  );
  prefilledValues = new PrefilledValues();
  protected readonly requestChanges = new RequestChanges(this);

  // --- Methods that service pages override

  /** Returns the account data that prefills the form. The keys are the field keys. */
  protected getFormValuesFromAccount(account: AccountOrContactInfo): Model {
    return mapAccount(this.config.accountMapping ?? {}, account, this.commonService);
  }

  /** Returns the keys of the form fields that the account can prefill. */
  protected getAccountFieldKeys(): string[] {
    return Object.keys(this.getFormValuesFromAccount(EMPTY_ACCOUNT));
  }

  /** Returns the keys of the prefilled form fields with personal data, such as the name of the signed-in user. */
  protected getPersonalDataFieldKeys(): string[] {
    const values = this.getFormValuesFromAccount(ORGANISATION_ONLY);
    return Object.keys(values).filter((key) => !hasValue(values[key]));
  }

  /** Returns the default values for the form fields of a new request. */
  protected getDefaultFormValues(): Model {
    return {};
  }

  /** Returns additional form data that the page computes from the stored request. */
  protected getFormValuesFromStoredRequest(_storedRequest: Stored): Model {
    return {};
  }

  protected getPermitNumberLabelKey(): string {
    return 'forms.labels.permitNumber';
  }

  /**
   * Adapts the request body to the API of the service. Overrides can change `requestBody` directly, because it is a
   * copy.
   */
  protected adaptRequestBodyToApi(requestBody: Model): Model {
    return requestBody;
  }

  /** Returns the translated status of a submitted request, such as "Approved". */
  protected getStatusLabel(storedRequest: StoredRequest): string | undefined {
    return getStatusLabel(storedRequest, this.translate.currentLang());
  }

  /** Whether the form starts with a disabled field that shows the permit number. */
  protected hasPermitNumberField(): boolean {
    return !this.isSubmittedRequest();
  }

  // --- Type of the request

  protected isSubmittedRequest(): boolean {
    return this.isReadOnly() || this.mode() === 'correction';
  }

  /**
   * Whether the user can read the submitted request, but not correct it. In the mode `completion`, they can still add
   * missing data, such as a report.
   */
  isReadOnly(): boolean {
    return this.mode() === 'preview' || this.mode() === 'completion';
  }

  /** Whether the submitted request renews or changes an existing permit, instead of requesting a new one. */
  isPermitFollowUp(): boolean {
    const { actionNeeded, mainRequestId } = { ...this.storedRequest() };
    if (!hasValue(actionNeeded)) return hasValue(mainRequestId);
    return !isOptionSelected(actionNeeded, this.formService.actionNeeded.New);
  }

  /** Returns the number, the status and the permit number of a submitted request, each with its label. */
  readonly facts = (storedRequest: StoredRequest): Fact[] => {
    // Before the approval, `permitNumber` can be the number of the old permit that the request renews or changes.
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
    return this.optionsLoader.loadFieldOptions(this.createFormDefinition());
  }

  /** Prevents the submit until `loader` or the user has filled in the form field with the given key. */
  requireBeforeSubmit<R extends RequiredLoader>(key: string, loader: R): R {
    this.requiredLoaders.push({ key, loader });
    return loader;
  }

  private get unfinishedLoaders() {
    return this.requiredLoaders.filter(({ key, loader }) => {
      const isMissing = loader.state() === 'loading' || loader.state() === 'failed';
      return isMissing && !hasValue(this.model()[key]);
    });
  }

  /** Waits for the data that the submit needs, and repeats failed API calls. Returns false if a call fails again. */
  protected async finishLoadsRequiredForSubmit(): Promise<boolean> {
    const { unfinishedLoaders } = this;
    if (!unfinishedLoaders.length) return true;
    const retryCall = defer(() => Promise.all(unfinishedLoaders.map(({ loader }) => loader.reload())));
    await this.firstValueUntilLeave(this.commonService.withLoadingOverlay(retryCall));
    const isComplete = !this.unfinishedLoaders.length;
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

  // --- Creating and changing the form

  protected showPermitSearch(permitNumber?: string) {
    this.showFormFields([row([this.createPermitNumberField()])], { permitNumber });
    this.phase.set('search');
  }

  /** Returns the permit number from the stored permit, or the number that the user has entered in the permit search. */
  private getPermitNumber(storedPermit: Stored): string | undefined {
    return storedPermit.permitNumber || this.model()['permitNumber'];
  }

  private createPermitNumberField(isDisabled = false): FormField {
    return text('permitNumber', this.getPermitNumberLabelKey(), { disabled: isDisabled });
  }

  private createFormDefinition(): FormDefinition {
    const { definitions } = this.config;
    if (this.isSubmittedRequest() && definitions.stored) return definitions.stored();
    return definitions.new();
  }

  /** Creates and shows the form. Fills in the data of a stored request or permit if there is one. */
  protected createForm(storedRequest?: Stored) {
    const fields = this.createFormFields(storedRequest);
    const additionalValues = storedRequest && this.getFormValuesFromStoredRequest(storedRequest);
    this.prepareFieldOptions(fields, storedRequest, additionalValues);
    const model = this.createInitialModel(fields, storedRequest, additionalValues);
    this.initialModel = { ...model };
    this.requestChanges.resetForNewForm();
    this.allowOrClearPastDates(fields, model, storedRequest);
    this.showFormFields(fields, model);
    unlockMissingAccountFields(fields, this.getAccountFieldKeys());
    if (this.getRequestSubmittedByColleague()) lockColleagueFields(fields, this.getPersonalDataFieldKeys());
    this.phase.set('form');
    this.prefilledValues = new PrefilledValues();
    this.prefillForm();
    // Focuses the first field that the user must complete, because it may be far down in the form.
    if (this.state()['completion']) this.fieldFocus.focusFirstEditableField(fields);
  }

  private createFormFields(storedRequest?: Stored): FormDefinition {
    const fields = this.createFormDefinition();
    if (storedRequest && this.hasPermitNumberField()) fields.unshift(row([this.createPermitNumberField(true)]));
    // If the user selects the same option again, the page repeats failed API calls.
    for (const { props } of getDataFields(fields)) props.onReselect = () => this.finishLoadsRequiredForSubmit();
    return fields;
  }

  /** Sets the options and the stored value of each form field. */
  private prepareFieldOptions(fields: FormDefinition, storedRequest?: Stored, additionalValues?: Model) {
    const storedValues: Model = { ...additionalValues, ...storedRequest };
    if (storedRequest)
      for (const { key, props } of getDataFields(fields)) props.storedValue = storedValues[key] ?? null;
    this.optionsLoader.setFieldOptions(fields);
    // Until the options are loaded, the selected option is the only one, so that the field can show its label.
    const selectedOptions: Model = { ...this.auth.contact.value?.contact, ...storedValues };
    for (const { key, props } of getDataFields(fields)) {
      const areOptionsMissing = props.reloadOptions || !props.options;
      if (areOptionsMissing && selectedOptions[key]?.label) props.options = [selectedOptions[key]];
    }
  }

  /** Returns the form data before the user changes anything. */
  private createInitialModel(fields: FormDefinition, storedRequest?: Stored, additionalValues?: Model): Model {
    const { actionNeeded } = this.config;
    const model: Model = {};
    for (const { key } of getFileFields(fields)) model[key] = this.getStoredFiles(storedRequest, key);
    if (storedRequest) Object.assign(model, createFormModel(fields, storedRequest));
    if (storedRequest && this.hasPermitNumberField()) model['permitNumber'] = this.getPermitNumber(storedRequest);
    if (actionNeeded) {
      model['actionNeeded'] = typeof actionNeeded === 'number' ? actionNeeded : actionNeeded[this.mode()];
      model['mainRequestId'] = storedRequest?.id;
    }
    return Object.assign(model, additionalValues);
  }

  /**
   * In a renewal, clears dates that have become too early. In other forms, stored dates stay valid until the user
   * changes them.
   */
  private allowOrClearPastDates(fields: FormDefinition, model: Model, storedRequest?: Stored) {
    if (this.mode() === 'renew') {
      for (const key of findPastDates(fields, model, this.getFormlyFormState())) model[key] = undefined;
      return;
    }
    if (!storedRequest) return;
    const dateFields = getDataFields(fields).filter(({ type }) => type === 'calendar');
    // The validation accepts the stored date, even if it is now earlier than the minimum date.
    for (const { key, props } of dateFields) props.storedDate = model[key];
  }

  private showFormFields(fields: FormDefinition, model: Model) {
    this.showsMissingFields.set(false);
    this.form.set(new FormGroup({}));
    this.state.set(this.getFormlyFormState());
    this.model.set(model);
    this.fields.set(fields);
  }

  /** Shows a validation error for each date that has become too early since the user selected it. */
  protected validateDates() {
    for (const key of findPastDates(this.fields(), this.model(), this.state())) {
      const control = this.form().get(key);
      control?.updateValueAndValidity();
      if (control?.valid) control.setErrors({ chooseLaterDay: true });
      control?.markAsTouched();
    }
  }

  /** Changes values in the form data. Formly then updates which fields are visible, disabled or required. */
  patchModel(changedValues: Model) {
    this.model.update((model) => ({ ...model, ...changedValues }));
    Object.assign(this.state(), this.getFormlyFormState());
  }

  /** Scrolls to a form field and focuses it. */
  focusField(fieldKey: string) {
    this.fieldFocus.focusField(() => this.formService.getField(fieldKey, this.fields()));
  }

  /** Returns the data that form definitions can use in conditions, for example to hide a field in a renewal. */
  protected getFormlyFormState(): FormState {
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
      known: this.prefilledValues.values,
    };
  }

  // --- Prefilled values

  /** Fills in the latest account data and default values. Values that the user has changed stay as they are. */
  protected prefillForm() {
    if (this.phase() !== 'form') return;
    const newValues = this.getPrefilledValues();
    // Does not prefill an empty field that has the focus, because the user may be about to type.
    const focusedField = getDataFields(this.fields()).find(({ id }) => id && id === document.activeElement?.id);
    if (focusedField && !hasValue(this.model()[focusedField.key])) newValues[focusedField.key] = undefined;
    this.patchModel(this.prefilledValues.updatePrefilledValues(newValues, this.model()));
  }

  /** Returns the visible request if a colleague of the user has submitted it. Otherwise, returns undefined. */
  private getRequestSubmittedByColleague(): Stored | undefined {
    const { organization, loggedInUser } = { ...this.auth.contact.value };
    const isFromColleague = this.submitterId && normalizeId(this.submitterId) !== normalizeId(loggedInUser?.id);
    return organization && isFromColleague ? this.submittedRequest() : undefined;
  }

  /** Returns all values that the app fills in for the user: default values, account data and the current date. */
  protected getPrefilledValues(): Model {
    const defaultValues = this.storedRequest() ? {} : this.getDefaultFormValues();
    const values: Model = { ...defaultValues, ...this.getAccountValues() };
    this.addCurrentDateAndTime(values);
    this.formatPhoneNumbers(values);
    return values;
  }

  /**
   * Returns the account data for the form. If a colleague has submitted the request, the form shows the colleague's
   * personal data instead of the user's.
   */
  private getAccountValues(): Model {
    const account = this.auth.contact.value;
    if (!account) return {};
    const colleagueRequest = this.getRequestSubmittedByColleague();
    return this.getFormValuesFromAccount(colleagueRequest ? getColleagueAccount(account, colleagueRequest) : account);
  }

  /**
   * Adds the current date and time for fields that show them. A read-only request shows its submission date instead.
   */
  private addCurrentDateAndTime(prefilledValues: Model) {
    const date = this.isReadOnly() ? getSubmissionDate(this.storedRequest()) : new Date();
    for (const { key, props } of getDataFields(this.fields())) {
      const formatDate = key === 'date' ? formatShortDate : props['formatNow'];
      if (formatDate) prefilledValues[key] = date && formatDate(date);
    }
  }

  /** Converts prefilled phone numbers into the format of the phone number fields. */
  private formatPhoneNumbers(prefilledValues: Model) {
    const fieldsByNumber = new Map<unknown, DataField>();
    for (const field of getDataFields(this.fields()))
      if (field.props.isPhoneNumber) fieldsByNumber.set(prefilledValues[field.key], field);
    for (const [key, value] of Object.entries(prefilledValues)) {
      // Fields with the same phone number get the same format.
      const field = fieldsByNumber.get(value);
      if (value && field) prefilledValues[key] = formatPhoneNumber(field, String(value));
    }
  }

  // --- Stored files and request body

  protected getStoredFiles(storedRequest: Stored | undefined, documentType: string): AttachmentEntry[] {
    return toAttachmentEntries(storedRequest?.documents?.[documentType.toLowerCase()], this.mode() !== 'correction');
  }

  /**
   * Focuses the first file field with an upload error and returns the translation key of the error. Checks only
   * `fieldKeys` if given.
   */
  focusFirstUploadError(fieldKeys?: string[]): string | undefined {
    return this.fieldFocus.focusFirstUploadError(this.fields(), fieldKeys);
  }

  protected createRequestBody(model: Model): Model {
    const body = serializeFormData(this.fields(), model, !!this.storedRequest());
    if (this.config.omitsPreviousDocuments) delete body['previousDocuments'];
    for (const list of this.rowLists) body[list.config.key] = list.toRequestBody();
    return this.adaptRequestBodyToApi(body);
  }
}
