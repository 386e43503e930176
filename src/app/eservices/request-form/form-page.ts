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
   * Whether a returned request renews or changes a permit: its files and rows may be those of the permit in force. Where a
   * record does not say what was asked for, it names the request that it follows.
   */
  isPermitFollowUp(): boolean {
    const { actionNeeded, mainRequestId } = { ...this.storedRequest() };
    return hasValue(actionNeeded)
      ? !isOptionSelected(actionNeeded, this.formService.actionNeeded.New)
      : hasValue(mainRequestId);
  }

  /** What tells a submitted request from others, and how far it is. */
  readonly facts = (stored: StoredRequest): Fact[] => [
    ['forms.labels.orderNumber', this.requestNumber],
    ['forms.labels.requestStatus', this.getStatusLabel(stored)],
    // a request that is not decided yet may name the permit that it follows up
    ['forms.labels.permitNumber', stored.isApproved && !this.hasNumberField() ? stored.permitNumber : undefined],
  ];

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

  /** Asks again for what is needed and could not be read. Where that fails, too, the person hears of it. */
  protected async retryPendingLoads(): Promise<boolean> {
    const { pendingLoaders } = this;
    if (!pendingLoaders.length) return true;
    const retry = defer(() => Promise.all(pendingLoaders.map(({ loader }) => loader.settleWithRetry())));
    await this.firstValueUntilLeave(this.commonService.withLoadingOverlay(retry));
    if (!this.pendingLoaders.length) return true;
    this.dialogs.showError('generic-error.text');
    return false;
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
    return ((this.isSubmittedRequest() && definitions.stored) || definitions.new)();
  }

  protected createForm(stored?: Stored) {
    const { actionNeeded } = this.config;
    const fields = this.createDefinition();
    if (stored && this.hasNumberField()) fields.unshift(row([this.createNumberField(true)]));
    for (const list of this.rowLists) list.prepareFields(fields);
    for (const { props } of getDataFields(fields)) props.onReselect = () => this.retryPendingLoads();
    const additionalValues = stored && this.getAdditionalValues(stored);
    const storedValues: Model = { ...additionalValues, ...stored };
    if (stored) for (const { key, props } of getDataFields(fields)) props.storedValue = storedValues[key] ?? null;
    this.optionsLoader.applyTo(fields);
    // a list that could not be read still names what is known
    const knownValues: Model = { ...this.auth.contact.value?.contact, ...storedValues };
    for (const { key, props } of getDataFields(fields))
      if ((props.reloadOptions || !props.options) && knownValues[key]?.label) props.options = [knownValues[key]];
    const model: Model = {
      ...Object.fromEntries(getFileFields(fields).map(({ key }) => [key, this.getFiles(stored, key)])),
      ...(stored && createFormModel(fields, stored)),
      ...(stored && this.hasNumberField() && { permitNumber: this.getPermitNumber(stored) }),
      ...(actionNeeded && {
        actionNeeded: typeof actionNeeded === 'number' ? actionNeeded : actionNeeded[this.mode()],
        mainRequestId: stored?.id,
      }),
      ...additionalValues,
    };
    this.initialModel = { ...model };
    this.requestChanges.reset();
    if (this.mode() === 'renew')
      for (const key of findPastDates(fields, model, this.getFormState())) model[key] = undefined;
    else if (stored)
      for (const { key, type, props } of getDataFields(fields)) if (type === 'calendar') props.storedDate = model[key];
    this.setForm(fields, model);
    unlockMissingAccountFields(fields, this.getAccountFields());
    if (this.getColleagueRequest()) lockSenderFields(fields, this.getPersonFields());
    this.phase.set('form');
    this.prefilled = new PrefilledValues();
    this.prefillForm();
    // the little that is open may stand far below
    if (this.state()['completion']) this.fieldFocus.focusFirstEditable(fields);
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

  /** Whether a field is wrong. Those in which a row is typed are up to its list, but for what they cannot take. */
  protected hasErrors(): boolean {
    const rowFieldKeys = this.rowLists.flatMap(({ fieldKeys }) => fieldKeys);
    const { controls, errors } = this.form() as FormGroup;
    const isInvalid = ([key, control]: [string, AbstractControl]) =>
      control.invalid && (!rowFieldKeys.includes(key) || control.hasError('rejectedInput'));
    return !!errors || Object.entries(controls).some(isInvalid);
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

  /** Fills in what the account tells now, and what a new request begins with. */
  protected prefillForm() {
    if (this.phase() !== 'form') return;
    const newValues = this.getPrefilledValues();
    // an empty box in which somebody is about to write stays his
    const focusedField = getDataFields(this.fields()).find(({ id }) => id && id === document.activeElement?.id);
    if (focusedField && !hasValue(this.model()[focusedField.key])) newValues[focusedField.key] = undefined;
    this.patchModel(this.prefilled.update(newValues, this.model()));
  }

  /** What a colleague has sent for the organisation of whoever reads it. */
  private getColleagueRequest(): Stored | undefined {
    const { organization, loggedInUser } = { ...this.auth.contact.value };
    // the back office writes one identifier in small letters here and in capital ones there
    const [senderId, userId] = [this.senderId, loggedInUser?.id].map((id) => String(id ?? '').toLowerCase());
    return organization && senderId && senderId !== userId ? this.submittedRequest() : undefined;
  }

  /** What the form says by itself: what day it is, what a new request begins with, and what the account tells. */
  protected getPrefilledValues(): Model {
    const account = this.auth.contact.value;
    const colleagueRequest = this.getColleagueRequest();
    const fields = getDataFields(this.fields());
    const values: Model = {
      ...(!this.storedRequest() && this.getDefaultValues()),
      ...(account && this.getAccountValues(colleagueRequest ? getSenderAccount(account, colleagueRequest) : account)),
    };
    // what is only read was written on its own day
    const date = this.isReadOnly() ? getSubmissionDate(this.storedRequest()) : new Date();
    for (const { key, props } of fields) {
      const format = key === 'date' ? formatShortDate : props['formatNow'];
      if (format) values[key] = date && format(date);
    }
    // some requests carry the same number twice
    const phoneFields = new Map(
      fields.filter(({ props }) => props.isPhoneNumber).map((field) => [values[field.key], field]),
    );
    for (const [key, value] of Object.entries(values))
      if (value && phoneFields.has(value)) values[key] = formatPhoneNumber(phoneFields.get(value)!, String(value));
    return values;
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
