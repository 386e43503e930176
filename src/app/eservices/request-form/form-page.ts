import { computed, Directive, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { firstValueFrom, Observable, tap } from 'rxjs';
import { AccountOrContactInfo } from '../../api/auth';
import { OptionItem } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { trackForm } from '../../common/navigation/drafts';
import { DataPage } from '../../common/page/data-page';
import type { Fact } from '../../common/page/facts.component';
import { hasValue, OptionLists, OptionListService } from '../../forms/option-lists.service';
import { formatShortDate } from '../../forms/dates';
import {
  FormDefinition,
  FormField,
  FormState,
  getDataFields,
  getOptionSources,
  isOptionSelected,
  Model,
  row,
  text,
} from '../../forms/form-definition';
import { AttachmentEntry, FormService, toAttachmentEntries } from '../../forms/form.service';
import { FieldFocusService } from '../../forms/field-focus.service';
import { formatPhoneNumber } from '../../forms/validators';
import { getApplicant, getApplicantOfRequest, mapAccount } from './applicant';
import {
  createFormModel,
  enableRequiredFields,
  findPastDates,
  getFileFields,
  getStatusLabel,
  getSubmissionDate,
  serializeFormData,
  translateOptions,
} from './request-data';
import { RequestConfig, RequestMode, StoredRequest } from './request-config';
import type { RowList } from './row-list';
import { ServiceTerms } from './service-terms';

/** Account without data. The app uses it to find out which form fields an account can prefill. */
const EMPTY_ACCOUNT = new AccountOrContactInfo({ contact: {}, loggedInUser: {}, organization: {} });

/** What the page currently shows: a loading placeholder, the permit search, the form or an error message. */
export type Phase = 'loading' | 'search' | 'form' | 'failed';

/** An unsaved form, with everything that the page needs to show it again. */
export interface FormDraft<Stored> {
  mode: RequestMode;
  storedRequest?: Stored;
  /** Form data before the user has changed anything. */
  initialModel: Model;
  /** Values that the user has entered or changed. */
  enteredValues: Model;
  /** Whether the user was not signed in. */
  isFromVisitor: boolean;
}

/** Base class of `RequestPage` that creates and prefills the form, and converts its data into a request body. */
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
  /** Submitted request or permit whose data the form shows. Undefined for a new request. */
  readonly storedRequest = signal<Stored | undefined>(undefined);
  /** Submitted request that the form shows. Undefined if the form is for a new request or shows a permit. */
  readonly submittedRequest = computed(() => (this.isSubmittedRequest() ? this.storedRequest() : undefined));
  /** Files that the department issued for the request, such as the permit. */
  readonly issuedDocuments = computed(() =>
    this.isReadOnly() ? this.getStoredFiles(this.storedRequest(), 'permitdocument') : [],
  );
  /** Number of the submitted request that the page shows. Empty for a new request. */
  protected requestNumber = '';
  /** Form data before the account has prefilled it and the user has changed it. */
  initialModel: Model = {};
  /** Default values and account data that the app has filled in. */
  private prefilledValues: Model = {};
  /** Loaded options of the form fields. The keys are the field keys. */
  readonly optionLists = signal<OptionLists>({});
  /** Lists to which the user adds rows in the form, such as a list of board members. */
  readonly rowLists: RowList[] = [];
  readonly termsAndConditions = new ServiceTerms();
  private readonly termsLoader = this.createLoader(() =>
    this.termsAndConditions
      .loadTerms(this.config.termsAndConditions!)
      .pipe(tap((texts) => this.termsAndConditions.texts.set(texts ?? []))),
  );
  /** Draft that the page is opening. Undefined when its form is visible. */
  protected draft?: FormDraft<Stored>;
  protected readonly trackedForm = trackForm(() => this.draft ?? this.createDraft());

  // --- Methods that service pages override

  /** Returns the account data that prefills the form. The keys are the field keys. */
  protected getFormValuesFromAccount(account: AccountOrContactInfo): Model {
    return mapAccount(this.config.accountMapping ?? {}, account, this.commonService);
  }

  /** Returns the keys of the form fields that the account can prefill. */
  protected getAccountFieldKeys(): string[] {
    return Object.keys(this.getFormValuesFromAccount(EMPTY_ACCOUNT));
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

  // --- Options

  /** Loads the options of all form fields. Throws an error if one of the API calls fails. */
  protected async loadOptions() {
    const { entityName, extraOptionLists, termsAndConditions } = this.config;
    if (termsAndConditions) this.termsLoader.load();
    const sources = { ...getOptionSources(this.createDefinition()), ...extraOptionLists };
    const optionLists = await firstValueFrom(this.optionListService.loadOptions(sources, entityName));
    this.optionLists.set(optionLists);
  }

  getOptions(fieldKey: string): OptionItem[] | undefined {
    return this.optionLists()[fieldKey] ?? this.formService.getField(fieldKey, this.fields())?.props?.options;
  }

  /** Shows the options in the current language. Keeps everything that the user has entered. */
  protected async translateOptions() {
    await this.loadOptions();
    this.optionListService.setOptionsOfFields(this.fields(), this.optionLists());
    this.model.update((model) => translateOptions(model, this.optionLists()));
  }

  /**
   * Loads data that depends on the selected option of a field, such as the mosques of a region. If the API call fails,
   * shows an error, clears the selection and returns undefined.
   */
  async loadForSelection<T>(fieldKey: string, apiCall: Observable<T>): Promise<T | undefined> {
    const data = await this.commonService.send(apiCall);
    if (data !== undefined) return data;
    this.patchModel({ [fieldKey]: undefined });
    this.dialogs.showError();
    return undefined;
  }

  // --- Creating the form

  protected showPermitSearch(permitNumber?: string) {
    this.storedRequest.set(undefined);
    this.showFields([row([this.createPermitNumberField()])], { permitNumber });
    this.phase.set('search');
  }

  private createPermitNumberField(isDisabled = false): FormField {
    return text('permitNumber', this.getPermitNumberLabelKey(), { disabled: isDisabled });
  }

  /** Creates and shows the form. Fills in the stored request or permit, if there is one, and the account data. */
  protected createForm() {
    const fields = this.createDefinition();
    const showsPermitNumber = !!this.storedRequest() && this.hasPermitNumberField();
    if (showsPermitNumber) fields.unshift(row([this.createPermitNumberField(true)]));
    this.initialModel = this.createInitialModel(fields);
    if (this.mode() === 'renew') this.clearPastDates(fields);
    this.setStoredValues(fields);
    this.optionListService.setOptionsOfFields(fields, this.optionLists());
    this.showFields(fields, { ...this.initialModel });
    this.prefillForm();
    this.enableFieldsWithMissingAccountData();
    this.phase.set('form');
  }

  private createDefinition(): FormDefinition {
    const { definitions } = this.config;
    if (this.isSubmittedRequest() && definitions.stored) return definitions.stored();
    return definitions.new();
  }

  /** Returns the form data of the stored request or permit. For a new request, nearly all fields are empty. */
  private createInitialModel(fields: FormDefinition): Model {
    const storedRequest = this.storedRequest();
    const files = getFileFields(fields).map(({ key }) => [key, this.getStoredFiles(storedRequest, key)]);
    return {
      ...Object.fromEntries(files),
      ...(storedRequest && createFormModel(fields, storedRequest)),
      ...this.getRequestedAction(),
      ...(storedRequest && this.getFormValuesFromStoredRequest(storedRequest)),
    };
  }

  /** Returns the code of the requested action, such as "renew", and the ID of the permit that the action changes. */
  private getRequestedAction(): Model {
    const { actionNeeded } = this.config;
    if (!actionNeeded) return {};
    const code = typeof actionNeeded === 'number' ? actionNeeded : actionNeeded[this.mode()];
    return { actionNeeded: code, mainRequestId: this.storedRequest()?.id };
  }

  /** Clears dates of the permit that are too early for a renewal. */
  private clearPastDates(fields: FormDefinition) {
    const pastDates = findPastDates(fields, this.initialModel, this.getFormlyFormState());
    for (const key of pastDates) this.initialModel[key] = undefined;
  }

  /** Stores the values of the submitted request or permit in the fields, because these values stay valid. */
  private setStoredValues(fields: FormDefinition) {
    const storedRequest: Model | undefined = this.storedRequest();
    if (!storedRequest) return;
    for (const { key, type, props } of getDataFields(fields)) {
      props.storedValue = storedRequest[key] ?? this.initialModel[key] ?? null;
      if (type === 'calendar') props.storedDate = this.initialModel[key];
    }
  }

  private showFields(fields: FormDefinition, model: Model) {
    this.form.set(new FormGroup({}));
    this.state.set(this.getFormlyFormState());
    this.model.set(model);
    this.fields.set(fields);
  }

  /** Changes values in the form data. Formly then updates which fields are visible, disabled or required. */
  patchModel(changedValues: Model) {
    this.model.update((model) => ({ ...model, ...changedValues }));
    Object.assign(this.state(), this.getFormlyFormState());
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
      known: this.prefilledValues,
    };
  }

  /** Scrolls to a form field and focuses it. */
  focusField(fieldKey: string) {
    this.fieldFocus.focusField(() => this.formService.getField(fieldKey, this.fields()));
  }

  // --- Prefilled values

  /** Fills in the default values, the account data and the date of the request. */
  protected prefillForm() {
    const defaultValues = this.storedRequest() ? {} : this.getDefaultFormValues();
    this.prefilledValues = { ...defaultValues, ...this.getAccountValues(), ...this.getDateAndTimeOfRequest() };
    this.patchModel(this.prefilledValues);
  }

  /** Returns the account data for the form, without empty values. A submitted request keeps the data that it contains. */
  private getAccountValues(): Model {
    const account = this.getAccountOfApplicant();
    const values = account ? this.getFormValuesFromAccount(account) : {};
    for (const field of getDataFields(this.fields())) {
      const phoneNumber = field.props.isPhoneNumber && values[field.key];
      if (phoneNumber) values[field.key] = formatPhoneNumber(field, String(phoneNumber));
    }
    const isInRequest = (key: string) => this.isSubmittedRequest() && hasValue(this.initialModel[key]);
    return Object.fromEntries(Object.entries(values).filter(([key, value]) => hasValue(value) && !isInRequest(key)));
  }

  /** Returns the account of the applicant. A colleague of the user may have submitted the request of an organisation. */
  private getAccountOfApplicant(): AccountOrContactInfo | null {
    const account = this.auth.contact.value;
    const request = this.submittedRequest();
    if (!account?.organization || !request) return account;
    const applicant = getApplicantOfRequest(request);
    const canUseOwnData = this.mode() === 'correction' && !applicant.firstName;
    if (canUseOwnData) return account;
    return new AccountOrContactInfo({ ...account, emailAddress: applicant.emailAddress, loggedInUser: applicant });
  }

  /** Returns the values of the fields that show the submission date of the request. For a new request, this is today. */
  private getDateAndTimeOfRequest(): Model {
    const date = this.isReadOnly() ? getSubmissionDate(this.storedRequest()) : new Date();
    const values: Model = {};
    for (const { key, props } of getDataFields(this.fields())) {
      const formatDate = key === 'date' ? formatShortDate : props['formatNow'];
      if (formatDate) values[key] = date && formatDate(date);
    }
    return values;
  }

  /** Lets the user fill in required fields for which neither the account nor the stored request has a value. */
  private enableFieldsWithMissingAccountData() {
    const { signedIn, viewForm } = this.state();
    if (!signedIn || viewForm) return;
    const accountFieldKeys = this.getAccountFieldKeys();
    const emptyFields = getDataFields(this.fields()).filter(({ key }) => !hasValue(this.model()[key]));
    const missingFields = emptyFields.filter(({ key }) => accountFieldKeys.includes(key));
    enableRequiredFields(missingFields, { canStayEmpty: !!this.storedRequest() });
  }

  // --- Drafts

  /** Returns the unsaved form, so that the user can continue with it after the page has been destroyed. */
  protected createDraft(): FormDraft<Stored> {
    const originalValues: Model = { ...this.initialModel, ...this.prefilledValues };
    // Formly changes empty values from undefined to null.
    const isEntered = ([key, value]: [string, unknown]) => (value ?? '') !== (originalValues[key] ?? '');
    return {
      mode: this.mode(),
      storedRequest: this.storedRequest(),
      initialModel: this.initialModel,
      enteredValues: Object.fromEntries(Object.entries(this.model()).filter(isEntered)),
      isFromVisitor: !this.state()['signedIn'],
    };
  }

  /** Shows the form of a draft. The draft has set `mode` and `storedRequest` before. */
  protected createFormFromDraft({ initialModel, enteredValues, isFromVisitor }: FormDraft<Stored>) {
    this.createForm();
    // The row lists compare the rows with these objects to find out which stored rows the user has removed.
    this.initialModel = initialModel;
    // After a sign-in, the account data replaces the contact details that the visitor has entered.
    const accountValues = isFromVisitor ? this.getAccountValues() : {};
    this.patchModel({ ...initialModel, ...this.prefilledValues, ...enteredValues, ...accountValues });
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
