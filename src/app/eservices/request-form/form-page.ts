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
import { getApplicant, getSenderAccount, mapAccount, ORGANISATION_ONLY } from './applicant';
import { OptionsLoader } from './options-loader';
import {
  createFormModel,
  createRequestBody,
  findPastDates,
  getFileFields,
  getStatusLabel,
  getSubmissionDate,
  lockSenderFields,
  normalizeId,
  translateOptions,
  unlockMissingAccountFields,
} from './request-data';
import { RequestConfig, RequestMode, StoredRequest } from './request-config';
import { RequestChanges } from './request-changes';
import type { RowList } from './row-list';
import { ServiceTerms } from './service-terms';
import { PrefilledValues } from './prefilled-values';

/** Whoever could sign in. */
const EMPTY_ACCOUNT = new AccountOrContactInfo({ contact: {}, loggedInUser: {}, organization: {} });

/** Something that the page reads, and can read again. */
type RetryableLoader = Pick<DataLoader<unknown>, 'isPending' | 'settleWithRetry'>;

/** What the page shows: a placeholder, the question for a permit's number, its form, or that it has none to show. */
export type Phase = 'loading' | 'search' | 'form' | 'failed';

/**
 * The form of a request page: what it offers, what it holds by itself, and what of it is sent. When it is drawn and
 * sent is up to `RequestPage`.
 */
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
  /** The request or permit that the form shows. What follows it up is sent only once it has been read. */
  readonly storedRequest = signal<Stored | undefined>(undefined);
  /** What the form held when it was drawn. */
  initialModel: Model = {};
  /** By which the request is known that the page was opened for. */
  protected requestNumber = '';
  /** Who has sent the request, as far as that is known. */
  protected senderId?: string;
  /** The request itself, and not a permit that is followed up. */
  readonly submittedRequest = computed(() => (this.isSubmittedRequest() ? this.storedRequest() : undefined));
  /** The permit or certificate that was issued for a request, beside which its page may show it. */
  readonly issuedDocuments = computed(() =>
    this.isReadOnly() ? this.getFiles(this.storedRequest(), 'permitdocument') : [],
  );

  /** What is read in silence and sent along, or chosen from, each by the member of the model that it serves. */
  private readonly requiredLoaders: { key: string; loader: RetryableLoader }[] = [];
  /** The lists whose rows are typed in the form. */
  readonly rowLists: RowList[] = [];
  protected readonly optionsLoader = new OptionsLoader(this);
  private readonly termsLoader = this.createLoader(() =>
    this.termsAndConditions
      .load(this.config.termsAndConditions!)
      .pipe(tap((texts) => this.termsAndConditions.texts.set(texts ?? []))),
  );
  prefilled = new PrefilledValues();
  protected readonly requestChanges = new RequestChanges(this);

  // --- the steps in which pages may differ

  /** What the account fills into the form that is drawn. */
  protected getAccountValues(account: AccountOrContactInfo): Model {
    return mapAccount(this.config.accountMapping ?? {}, account, this.commonService);
  }

  /** The fields that an account should fill. Where it does not, the person does. */
  protected getAccountFields(): string[] {
    return Object.keys(this.getAccountValues(EMPTY_ACCOUNT));
  }

  /** Those of them that tell of the person who acts for an organisation. */
  protected getPersonFields(): string[] {
    const values = this.getAccountValues(ORGANISATION_ONLY);
    return Object.keys(values).filter((key) => !hasValue(values[key]));
  }

  /** What a new request begins with. What only a list tells may come later, with the list. */
  protected getDefaultValues(): Model {
    return {};
  }

  /** What a stored request brings into the form beside its own members. */
  protected getAdditionalValues(_stored: Stored): Model {
    return {};
  }

  /** What the number of a permit is called. */
  protected getNumberLabel(): string {
    return 'forms.labels.permitNumber';
  }

  /** The last touch to what is sent; `body` is the page's own copy. */
  protected prepareBody(body: Model): Model {
    return body;
  }

  /** How far a submitted request is, in words. */
  protected getStatusLabel(stored: StoredRequest): string | undefined {
    return getStatusLabel(stored, this.translate.currentLang());
  }

  /** Whether the number of the permit stands, locked, above the form. */
  protected hasNumberField(): boolean {
    return !this.isSubmittedRequest();
  }

  // --- what the form is for

  protected isSubmittedRequest(): boolean {
    return this.isReadOnly() || this.mode() === 'correction';
  }

  /** Whether the request can only be read, but for what completes it. */
  isReadOnly(): boolean {
    return this.mode() === 'preview' || this.mode() === 'completion';
  }

  /**
   * Whether a returned request renews or changes a permit, so that its files and rows may belong to the valid permit. Records
   * without an action contain the ID of the main request instead.
   */
  isPermitFollowUp(): boolean {
    const { actionNeeded, mainRequestId } = { ...this.storedRequest() };
    if (!hasValue(actionNeeded)) return hasValue(mainRequestId);
    return !isOptionSelected(actionNeeded, this.formService.actionNeeded.New);
  }

  /** Returns the number, status and permit number of a submitted request, each with its label. */
  readonly facts = (stored: StoredRequest): Fact[] => {
    // A pending request may contain the number of the permit that it renews or changes.
    const isPermitIssued = stored.isApproved && !this.hasNumberField();
    return [
      ['forms.labels.orderNumber', this.requestNumber],
      ['forms.labels.requestStatus', this.getStatusLabel(stored)],
      ['forms.labels.permitNumber', isPermitIssued ? stored.permitNumber : undefined],
    ];
  };

  // --- lists, kinds of attachments, terms

  protected loadOptionLists(): Promise<void> {
    if (this.config.termsAndConditions) this.termsLoader.load();
    return this.optionsLoader.load(this.createDefinition());
  }

  /** Lets a request wait for something that the form cannot tell without it: what `key` holds, or what is chosen for it. */
  requireBeforeSubmit<R extends RetryableLoader>(key: string, loader: R): R {
    this.requiredLoaders.push({ key, loader });
    return loader;
  }

  private get pendingLoaders() {
    return this.requiredLoaders.filter(({ key, loader }) => loader.isPending && !hasValue(this.model()[key]));
  }

  /** Reloads required data that has failed to load. Returns false and shows an error if it fails again. */
  protected async retryPendingLoads(): Promise<boolean> {
    const { pendingLoaders } = this;
    if (!pendingLoaders.length) return true;
    const retryCall = defer(() => Promise.all(pendingLoaders.map(({ loader }) => loader.settleWithRetry())));
    await this.firstValueUntilLeave(this.commonService.withLoadingOverlay(retryCall));
    const isComplete = !this.pendingLoaders.length;
    if (!isComplete) this.dialogs.showError('generic-error.text');
    return isComplete;
  }

  getOptions(key: string): OptionItem[] | undefined {
    return this.optionsLoader.lists[key] ?? this.formService.getField(key, this.fields())?.props?.options;
  }

  async reloadOptionLists() {
    await this.loadOptionLists();
    this.optionsLoader.applyTo(this.fields());
    this.prefillForm();
    this.model.update((model) => translateOptions(model, this.optionsLoader.lists));
  }

  // --- drawing

  protected showPermitSearch(number?: string) {
    this.setForm([row([this.createNumberField()])], { permitNumber: number });
    this.phase.set('search');
  }

  /** A permit that does not name its number was found by the one that has been typed. */
  private getPermitNumber({ permitNumber }: Stored): string | undefined {
    return permitNumber || this.model()['permitNumber'];
  }

  private createNumberField(isDisabled = false): FormField {
    return text('permitNumber', this.getNumberLabel(), { disabled: isDisabled });
  }

  private createDefinition(): FormDefinition {
    const { definitions } = this.config;
    if (this.isSubmittedRequest() && definitions.stored) return definitions.stored();
    return definitions.new();
  }

  /** Shows the form, with the values of a stored request or permit if there is one. */
  protected createForm(stored?: Stored) {
    const fields = this.createFields(stored);
    const additionalValues = stored && this.getAdditionalValues(stored);
    this.prepareOptions(fields, stored, additionalValues);
    const model = this.createModel(fields, stored, additionalValues);
    this.initialModel = { ...model };
    this.requestChanges.reset();
    this.prepareDates(fields, model, stored);
    this.setForm(fields, model);
    unlockMissingAccountFields(fields, this.getAccountFields());
    if (this.getColleagueRequest()) lockSenderFields(fields, this.getPersonFields());
    this.phase.set('form');
    this.prefilled = new PrefilledValues();
    this.prefillForm();
    // The few enabled fields of a completion may be far below the visible part of the form.
    if (this.state()['completion']) this.fieldFocus.focusFirstEditable(fields);
  }

  private createFields(stored?: Stored): FormDefinition {
    const fields = this.createDefinition();
    if (stored && this.hasNumberField()) fields.unshift(row([this.createNumberField(true)]));
    for (const list of this.rowLists) list.prepareFields(fields);
    for (const { props } of getDataFields(fields)) props.onReselect = () => this.retryPendingLoads();
    return fields;
  }

  /** Sets the options and stored values of the fields. */
  private prepareOptions(fields: FormDefinition, stored?: Stored, additionalValues?: Model) {
    const storedValues: Model = { ...additionalValues, ...stored };
    if (stored) for (const { key, props } of getDataFields(fields)) props.storedValue = storedValues[key] ?? null;
    this.optionsLoader.applyTo(fields);
    // If the options failed to load, the selected option is the only one, so that its label is visible.
    const selectedOptions: Model = { ...this.auth.contact.value?.contact, ...storedValues };
    for (const { key, props } of getDataFields(fields)) {
      const areOptionsMissing = props.reloadOptions || !props.options;
      if (areOptionsMissing && selectedOptions[key]?.label) props.options = [selectedOptions[key]];
    }
  }

  /** Returns the initial form data. Later values replace earlier ones with the same key. */
  private createModel(fields: FormDefinition, stored?: Stored, additionalValues?: Model): Model {
    const { actionNeeded } = this.config;
    const model: Model = {};
    for (const { key } of getFileFields(fields)) model[key] = this.getFiles(stored, key);
    if (stored) Object.assign(model, createFormModel(fields, stored));
    if (stored && this.hasNumberField()) model['permitNumber'] = this.getPermitNumber(stored);
    if (actionNeeded) {
      model['actionNeeded'] = typeof actionNeeded === 'number' ? actionNeeded : actionNeeded[this.mode()];
      model['mainRequestId'] = stored?.id;
    }
    return Object.assign(model, additionalValues);
  }

  /** Clears past dates for a renewal. Other stored dates stay valid as long as the user does not change them. */
  private prepareDates(fields: FormDefinition, model: Model, stored?: Stored) {
    if (this.mode() === 'renew') {
      for (const key of findPastDates(fields, model, this.getFormState())) model[key] = undefined;
    } else if (stored) {
      const dateFields = getDataFields(fields).filter(({ type }) => type === 'calendar');
      for (const { key, props } of dateFields) props.storedDate = model[key];
    }
  }

  private setForm(fields: FormDefinition, model: Model) {
    this.showsMissingFields.set(false);
    this.form.set(new FormGroup({}));
    this.state.set(this.getFormState());
    this.model.set(model);
    this.fields.set(fields);
  }

  /** A day that was right when it was chosen may come too early by now. Its field says so until another one is chosen. */
  protected validateDates() {
    for (const key of findPastDates(this.fields(), this.model(), this.state())) {
      const control = this.form().get(key);
      control?.updateValueAndValidity();
      if (control?.valid) control.setErrors({ chooseLaterDay: true });
      control?.markAsTouched();
    }
  }

  /**
   * Whether the form has a validation error. In the fields for a new row only rejected input counts, because the row list
   * validates them itself.
   */
  protected hasErrors(): boolean {
    const rowFieldKeys = this.rowLists.flatMap(({ fieldKeys }) => fieldKeys);
    const { controls, errors } = this.form() as FormGroup;
    const hasError = ([key, control]: [string, AbstractControl]) => {
      const isRowField = rowFieldKeys.includes(key);
      return control.invalid && (!isRowField || control.hasError('rejectedInput'));
    };
    return !!errors || Object.entries(controls).some(hasError);
  }

  /** Puts values into the drawn form, which looks at its conditions again. */
  patchModel(values: Model) {
    this.model.update((model) => ({ ...model, ...values }));
    Object.assign(this.state(), this.getFormState());
  }

  /** Brings a field into sight and gives it the focus, once it has been drawn. */
  focusField(key: string) {
    this.fieldFocus.focusField(() => this.formService.getField(key, this.fields()));
  }

  /** What the conditions of the definitions may ask for. */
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

  // --- what the person need not fill in

  /** Fills in the latest values of the account and the default values. */
  protected prefillForm() {
    if (this.phase() !== 'form') return;
    const newValues = this.getPrefilledValues();
    // The user may be about to type into the focused field, so it stays empty.
    const focusedField = getDataFields(this.fields()).find(({ id }) => id && id === document.activeElement?.id);
    if (focusedField && !hasValue(this.model()[focusedField.key])) newValues[focusedField.key] = undefined;
    this.patchModel(this.prefilled.update(newValues, this.model()));
  }

  /** Returns the visible request if another member of the user's organisation has submitted it. */
  private getColleagueRequest(): Stored | undefined {
    const { organization, loggedInUser } = { ...this.auth.contact.value };
    const isFromColleague = this.senderId && normalizeId(this.senderId) !== normalizeId(loggedInUser?.id);
    return organization && isFromColleague ? this.submittedRequest() : undefined;
  }

  /** Returns the values that the app fills in: default values, account data and the current date. */
  protected getPrefilledValues(): Model {
    const defaultValues = this.storedRequest() ? {} : this.getDefaultValues();
    const values: Model = { ...defaultValues, ...this.getApplicantValues() };
    this.addDates(values);
    this.formatPhoneNumbers(values);
    return values;
  }

  /** Returns the account data for the form. If a colleague has submitted the request, their data replaces the user's. */
  private getApplicantValues(): Model {
    const account = this.auth.contact.value;
    if (!account) return {};
    const colleagueRequest = this.getColleagueRequest();
    return this.getAccountValues(colleagueRequest ? getSenderAccount(account, colleagueRequest) : account);
  }

  /** Adds the current date and time, or the submission date of a read-only request. */
  private addDates(values: Model) {
    const date = this.isReadOnly() ? getSubmissionDate(this.storedRequest()) : new Date();
    for (const { key, props } of getDataFields(this.fields())) {
      const formatDate = key === 'date' ? formatShortDate : props['formatNow'];
      if (formatDate) values[key] = date && formatDate(date);
    }
  }

  /** Formats phone numbers as their fields require. Some requests contain the same number again under a key without a field. */
  private formatPhoneNumbers(values: Model) {
    const fieldsByNumber = new Map<unknown, DataField>();
    for (const field of getDataFields(this.fields()))
      if (field.props.isPhoneNumber) fieldsByNumber.set(values[field.key], field);
    for (const [key, value] of Object.entries(values)) {
      const field = fieldsByNumber.get(value);
      if (value && field) values[key] = formatPhoneNumber(field, String(value));
    }
  }

  // --- files, and what is sent

  protected getFiles(stored: Stored | undefined, documentType: string): AttachmentEntry[] {
    return toAttachmentEntries(stored?.documents?.[documentType.toLowerCase()], this.mode() !== 'correction');
  }

  /** Leads to files that cannot be sent yet, in any field or in these: the key of the message that says why. */
  findFileError(keys?: string[]): string | undefined {
    return this.fieldFocus.focusFirstUploadError(this.fields(), keys);
  }

  protected createBody(model: Model): Model {
    const body = createRequestBody(this.fields(), model, !!this.storedRequest());
    if (this.config.omitsPreviousDocuments) delete body['previousDocuments'];
    for (const list of this.rowLists) body[list.config.key] = list.toBody();
    return this.prepareBody(body);
  }
}
