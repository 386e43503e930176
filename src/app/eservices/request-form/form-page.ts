import { computed, Directive, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { firstValueFrom, map, Observable, of } from 'rxjs';
import { AccountOrContactInfo, AuthClient, ContactInfo } from '../../api/auth';
import { OptionItem, Page, RequestSummary } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { trackForm } from '../../common/navigation/drafts';
import { DataPage } from '../../common/page/data-page';
import type { Fact } from '../../common/page/facts.component';
import {
  getOptionValue,
  hasValue,
  optionalList,
  OptionLists,
  OptionListService,
  OptionSource,
} from '../../forms/option-lists.service';
import { getReturnedLabel } from '../../common/request-status';
import { formatShortDate } from '../../forms/dates';
import {
  DataField,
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
import { fillInMissingData, getApplicant, getApplicantOfRequest, mapAccount } from './applicant';
import {
  createFormModel,
  getComparisonKey,
  getEmptyListsForHiddenFiles,
  getFileFields,
  getStatusWithLabel,
  getSubmissionDate,
  isSameInField,
  isTooEarly,
  serializeFormData,
  unlockWithoutAccountValue,
  withTranslatedOptions,
} from './request-data';
import { PERMIT_MODES, RequestConfig, RequestMode, StoredRequest } from './request-config';
import type { RowList } from './row-list';
import { ServiceTerms } from './service-terms';

/** Account without data. The app uses it to find out which form fields an account can prefill. */
const EMPTY_ACCOUNT = new AccountOrContactInfo({ contact: {}, loggedInUser: {}, organization: {} });

/** Request or ticket in the list of the user's submissions. */
type RequestInList = Pick<RequestSummary, 'requestNumber' | 'statusReason'>;

/** What the page currently shows: a loading placeholder, the permit search, the form or an error message. */
export type Phase = 'loading' | 'search' | 'form' | 'failed';

/** An unsaved form, with everything that the page needs to show it again. */
export interface FormDraft<Stored> {
  storedRequest?: Stored;
  languageOfRequest: string | null;
  /** Form data, including what the user has entered. */
  model: Model;
  /** Values that the app had filled in. */
  prefilledValues: Model;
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
  protected readonly authClient = inject(AuthClient);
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
  /** Language of the texts in the stored request. */
  protected languageOfRequest: string | null = null;
  /** Submitted request that the form shows. Undefined if the form is for a new request or shows a permit. */
  readonly submittedRequest = computed(() => (this.isSubmittedRequest() ? this.storedRequest() : undefined));
  /** Status of the submitted request. Null if neither its record nor the list of requests contains it. */
  protected readonly status = this.createLoader(() => this.loadStatus(this.submittedRequest()));
  /** Files that the department issued for the request, such as the permit. */
  readonly issuedDocuments = computed(() =>
    this.isReadOnly() ? this.getStoredFiles(this.storedRequest(), 'permitdocument') : [],
  );
  /** Number of the submitted request that the page shows. Empty for a new request. */
  protected requestNumber = '';
  /** Data of the stored request or permit in the form, before the account has prefilled it and the user has changed it. */
  initialModel: Model = {};
  /** Default values and account data that the app has filled in. */
  private prefilledValues: Model = {};
  /** Keys of the form fields that show the current value of the account. */
  private fieldsWithAccountValue: string[] = [];
  /** Loaded options of the form fields. The keys are the field keys. */
  readonly optionLists = signal<OptionLists>({});
  private languageOfOptions: string | null = null;
  /** Lists to which the user adds rows in the form, such as a list of board members. */
  readonly rowLists: RowList[] = [];
  readonly termsAndConditions = new ServiceTerms();
  protected readonly termsLoader = this.createLoader(() =>
    this.termsAndConditions.loadTerms(this.config.termsAndConditions),
  );
  protected readonly trackedForm = trackForm(() => this.createDraft());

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

  /** Returns the code that tells the API what the user requests, such as "2" for the renewal of a permit. */
  protected getActionCode(): string | number | undefined {
    const { actionNeeded } = this.config;
    return typeof actionNeeded === 'number' ? actionNeeded : actionNeeded?.[this.mode()];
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

  /** Returns the status in the record of a submitted request. Undefined if it has no label, such as "Approved". */
  protected getStatusInRecord(submittedRequest: StoredRequest): OptionItem | undefined {
    return getStatusWithLabel(submittedRequest);
  }

  /** Searches the list of the user's requests for a request number. */
  protected searchInRequestList(requestNumber: string): Observable<Page<RequestInList> | null> {
    return this.authClient.getFilterSubmittedServices({ requestNumber }, 1, 10);
  }

  /**
   * Whether the form can only open with its option lists. The user can read a submitted request without them, because it
   * contains the names of its options.
   */
  protected needsOptionLists(): boolean {
    return !this.isReadOnly();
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
    const hasFollowUps = PERMIT_MODES.some((mode) => this.config.titles[mode]);
    // The requests of other services can also have a `mainRequestId`.
    if (!hasFollowUps) return false;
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
      ['forms.labels.requestStatus', this.getStatusLabel()],
      ['forms.labels.permitNumber', isPermitIssued ? storedRequest.permitNumber : undefined],
    ];
  };

  /** Returns the label of the status. Never returns an empty text, so that the form does not move when the status loads. */
  private getStatusLabel(): string {
    const label = this.status.value()?.label;
    if (label) return label;
    // The list of requests opens only returned requests for a correction.
    if (this.mode() === 'correction') return getReturnedLabel(this.translate.currentLang());
    return this.status.isPending() ? ' ' : '---';
  }

  /**
   * Loads the status of a submitted request from the list of requests, unless its record contains the label. Each service
   * has its own status codes, so a code without a label has no meaning. A correction always needs the status in the list,
   * because only this one says whether the request is still returned.
   */
  protected loadStatus(submittedRequest?: StoredRequest): Observable<OptionItem | null> {
    if (!submittedRequest) return of(null);
    const statusInRecord = this.getStatusInRecord(submittedRequest);
    if (statusInRecord && this.mode() !== 'correction') return of(statusInRecord);
    const isThisRequest = ({ requestNumber }: RequestInList) => requestNumber === this.requestNumber;
    return this.searchInRequestList(this.requestNumber).pipe(
      map((page) => page?.items?.find(isThisRequest)?.statusReason ?? null),
    );
  }

  // --- Options

  /** Loads the options of all form fields. Throws an error if a list fails to load that the form needs. */
  protected async loadOptions() {
    const sources = this.getSourcesOfOptionLists();
    // The user may change the language during the API calls.
    const language = this.translate.currentLang();
    this.optionLists.set(await firstValueFrom(this.optionListService.loadOptions(sources, this.config.entityName)));
    this.languageOfOptions = language;
  }

  /** Returns the sources from which the page loads its option lists, by field key. */
  private getSourcesOfOptionLists(): Record<string, OptionSource> {
    const sources = { ...getOptionSources(this.createDefinition()), ...this.config.extraOptionLists };
    if (this.needsOptionLists()) return sources;
    return Object.fromEntries(Object.entries(sources).map(([key, source]) => [key, optionalList(source)]));
  }

  getOptions(fieldKey: string): OptionItem[] | undefined {
    return this.optionLists()[fieldKey] ?? this.getField(fieldKey)?.props?.options;
  }

  /** Shows the options in the current language. Keeps everything that the user has entered. */
  protected async translateOptions() {
    const areTranslated = this.languageOfOptions === this.translate.currentLang();
    if (areTranslated) return;
    try {
      await this.loadOptions();
    } catch {
      this.commonService.showGenericError();
      return;
    }
    this.optionListService.setOptionsOfFields(this.fields(), this.optionLists());
    this.model.update((model) => withTranslatedOptions(model, this.optionLists()));
  }

  /**
   * Loads data for the selected option of a field, such as the mosques of a region, and passes it to `showData`. If the API
   * call fails, shows an error and clears the field, so that the user selects the option again. With `keepsSelection`, the
   * form then stays as it is. Ignores the response if the user has selected another option meanwhile.
   */
  async loadForSelection<T>(
    fieldKey: string,
    apiCall: Observable<T>,
    showData: (data?: T) => void,
    { keepsSelection = false } = {},
  ): Promise<void> {
    const getSelectedValue = () => String(getOptionValue(this.model()[fieldKey]));
    const selectedValue = getSelectedValue();
    const data = await this.commonService.send(apiCall);
    const isStale = getSelectedValue() !== selectedValue;
    if (isStale) return;
    if (data === undefined) {
      this.dialogs.showError();
      if (keepsSelection) return;
      this.patchModel({ [fieldKey]: undefined });
    }
    showData(data);
  }

  // --- Creating the form

  protected showPermitSearch() {
    this.storedRequest.set(undefined);
    this.showFields([row([this.createPermitNumberField({ disabled: false })])], {});
    this.phase.set('search');
  }

  private createPermitNumberField({ disabled }: { disabled: boolean }): FormField {
    return text('permitNumber', this.getPermitNumberLabelKey(), { disabled });
  }

  /** Shows the form for a new request, or with the data of the stored request or permit. Adds the account data. */
  protected createForm() {
    const fields = this.createFields();
    this.initialModel = this.createInitialModel(fields);
    // Must run before the fields get their options, because a select also offers its stored option.
    this.setStoredValues(fields);
    this.optionListService.setOptionsOfFields(fields, this.optionLists());
    const formData = this.mode() === 'renew' ? this.withoutPastDates(fields, this.initialModel) : this.initialModel;
    // The form gets a copy, because Formly changes its model.
    this.showFields(fields, { ...formData });
    this.addPrefilledValues();
    this.unlockAccountFields();
    this.phase.set('form');
  }

  /** Creates the form fields. The form for a permit starts with its number, which the user cannot change. */
  private createFields(): FormDefinition {
    const definition = this.createDefinition();
    const showsPermitNumber = !!this.storedRequest() && this.hasPermitNumberField();
    return showsPermitNumber ? [row([this.createPermitNumberField({ disabled: true })]), ...definition] : definition;
  }

  private createDefinition(): FormDefinition {
    const { definitions } = this.config;
    if (this.isSubmittedRequest() && definitions.stored) return definitions.stored();
    return definitions.new();
  }

  /** Returns the data of the stored request or permit for the form. The account data is added later. */
  private createInitialModel(fields: FormDefinition): Model {
    const storedRequest = this.storedRequest();
    const filesAndAction = { ...this.getFilesByField(fields), ...this.getActionAndPermitId() };
    if (!storedRequest) return filesAndAction;
    return {
      ...createFormModel(fields, storedRequest),
      ...filesAndAction,
      // Must come last, because some service pages replace the values above.
      ...this.getFormValuesFromStoredRequest(storedRequest),
    };
  }

  /** Returns the stored files for each file field. In a new request, these lists are empty. */
  private getFilesByField(fields: FormDefinition): Model {
    const files: Model = {};
    for (const { key } of getFileFields(fields)) files[key] = this.getStoredFiles(this.storedRequest(), key);
    return files;
  }

  /** Returns what the API needs to know in addition to the form fields: the action, and the permit that it concerns. */
  private getActionAndPermitId(): Model {
    if (this.config.actionNeeded === undefined) return {};
    return { actionNeeded: this.getActionCode(), mainRequestId: this.storedRequest()?.id };
  }

  /** Returns the data of a permit without the dates that have passed, so that the user selects new ones for the renewal. */
  private withoutPastDates(fields: FormDefinition, permitData: Model): Model {
    const renewalData = { ...permitData };
    for (const field of getDataFields(fields)) {
      const date = permitData[field.key];
      const mustSelectNewDate = field.props['mustBeRenewed'] && date && isTooEarly(field, date);
      if (mustSelectNewDate) renewalData[field.key] = undefined;
    }
    return renewalData;
  }

  /**
   * Sets `props.storedValue` of the fields to the value in the stored request or permit. The fields accept this value, also
   * if a new request could not contain it: an option that the back office has removed since, or a date in the past.
   */
  private setStoredValues(fields: FormDefinition) {
    const storedRequest: Model | undefined = this.storedRequest();
    if (!storedRequest) return;
    for (const { key, props } of getDataFields(fields)) {
      // For example the date of an event. It must be in the future again.
      const needsNewValue = this.mode() === 'renew' && props['mustBeRenewed'];
      // Some pages compute the value of a field that the stored request does not contain.
      if (!needsNewValue) props.storedValue = storedRequest[key] ?? this.initialModel[key];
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

  /**
   * Stores what the user enters. Formly also does this, but in the model that it has rendered last. After `patchModel()`,
   * the page has a new one.
   */
  storeInput(fieldKey: string, value: unknown) {
    this.model()[fieldKey] = value;
  }

  /** Returns the data that form definitions can use in conditions, for example to hide a field in a renewal. */
  protected getFormlyFormState(): FormState {
    const mode = this.mode();
    const account = this.auth.contact.value;
    const applicant = account ? getApplicant(account) : undefined;
    return {
      entityName: this.config.entityName,
      viewForm: this.isReadOnly(),
      completion: mode === 'completion',
      returnForCorrection: mode === 'correction',
      renew: mode === 'renew',
      modify: mode === 'modify',
      cancelation: mode === 'cancel',
      // An account without an applicant contains no personal data, so the user enters it as a visitor does.
      anonymous: !applicant,
      fieldsWithAccountValue: this.fieldsWithAccountValue,
    };
  }

  /** Returns a field of the visible form. Undefined if the form has no field with this key. */
  getField(fieldKey: string): FormField | undefined {
    return this.formService.getField(fieldKey, this.fields());
  }

  /** Scrolls to a form field and focuses it. */
  focusField(fieldKey: string) {
    this.fieldFocus.focusField(() => this.getField(fieldKey));
  }

  // --- Prefilled values

  /** Fills in the default values, the account data and the date of the request. */
  protected addPrefilledValues() {
    const defaultValues = this.storedRequest() ? {} : this.getDefaultFormValues();
    this.prefilledValues = { ...defaultValues, ...this.getAccountValues(), ...this.getSubmissionTimeValues() };
    this.fillIn(this.prefilledValues);
  }

  /**
   * Fills in values, and finds out which fields now show the value of the account. Must not run while the user types,
   * because a field would be locked as soon as its text equals the value of the account.
   */
  private fillIn(values: Model) {
    this.fieldsWithAccountValue = this.findFieldsWithAccountValue({ ...this.model(), ...values });
    this.patchModel(values);
  }

  /** Returns the keys of the form fields that show the current value of the account. */
  private findFieldsWithAccountValue(model: Model): string[] {
    const account = this.auth.contact.value;
    if (!account) return [];
    const accountValues = this.formatPhoneNumbers(this.getFormValuesFromAccount(account));
    const showsAccountValue = (field: DataField) => isSameInField(field, model[field.key], accountValues[field.key]);
    return this.getAccountFields()
      .filter(showsAccountValue)
      .map(({ key }) => key);
  }

  /** Returns the account data for the form, without empty values. A submitted request keeps the data that it contains. */
  private getAccountValues(): Model {
    const account = this.getAccountOfApplicant();
    if (!account) return {};
    const keepsRequestData = this.isSubmittedRequest() && !this.isCorrectionOfAccountData();
    const accountValues: Model = {};
    for (const [key, value] of Object.entries(this.getFormValuesFromAccount(account))) {
      const isInRequest = keepsRequestData && hasValue(this.initialModel[key]);
      if (hasValue(value) && !isInRequest) accountValues[key] = value;
    }
    return this.formatPhoneNumbers(accountValues);
  }

  /** Whether the form must show the current account data, because the user may correct the request by changing it. */
  private isCorrectionOfAccountData(): boolean {
    const isIndividual = !!this.auth.contact.value?.contact;
    return this.mode() === 'correction' && !!this.config.correctsAccountData && isIndividual;
  }

  /**
   * Loads the account again and updates its data in an unsaved form, because the user may have changed their profile since.
   * Does not create the form again, so that the user can continue to fill it in meanwhile.
   */
  protected async reloadAccountValues() {
    await this.auth.reloadAccount();
    this.updateAccountValues(this.prefilledValues);
  }

  /** Replaces the previously prefilled values by the current account data, unless the user has changed them. */
  private updateAccountValues(previousValues: Model) {
    const accountValues = this.getAccountValues();
    // If the account had no value, a correction shows that of the request.
    const previousModel: Model = { ...this.initialModel, ...previousValues };
    const isUnchanged = (key: string) => getComparisonKey(this.model()[key]) === getComparisonKey(previousModel[key]);
    const updatedEntries = Object.entries(accountValues).filter(([key]) => isUnchanged(key));
    this.prefilledValues = { ...this.prefilledValues, ...accountValues };
    this.fillIn(Object.fromEntries(updatedEntries));
  }

  /** Returns form data with its phone numbers in the format of their fields, such as "00971501234567". */
  private formatPhoneNumbers(values: Model): Model {
    const formattedValues = { ...values };
    for (const field of getDataFields(this.fields())) {
      const phoneNumber = field.props.isPhoneNumber && values[field.key];
      if (phoneNumber) formattedValues[field.key] = formatPhoneNumber(field, String(phoneNumber));
    }
    return formattedValues;
  }

  /**
   * Returns the account that prefills the form. The users of an organisation can open each other's requests. Such a
   * request shows the user who has submitted it, and not the signed-in user.
   */
  private getAccountOfApplicant(): AccountOrContactInfo | null {
    const account = this.auth.contact.value;
    const applicant = account?.organization && this.findSubmittingUser();
    if (!applicant) return account;
    // Forms for organisations show the person in `loggedInUser` as the applicant.
    return new AccountOrContactInfo({ ...account, emailAddress: applicant.emailAddress, loggedInUser: applicant });
  }

  /** Returns the person who has submitted the request in the form. Undefined if the signed-in user is the applicant. */
  private findSubmittingUser(): ContactInfo | undefined {
    const request = this.submittedRequest();
    if (!request) return undefined;
    const applicant = getApplicantOfRequest(request);
    if (this.mode() === 'preview') return applicant;
    // If the request does not name its applicant, the user who corrects or completes it becomes the applicant.
    if (!applicant.firstName) return undefined;
    return fillInMissingData(applicant, this.auth.contact.value?.loggedInUser);
  }

  /**
   * Returns the values of all fields that show the date or time of the submit. Before the submit, they show the current
   * date or time.
   */
  private getSubmissionTimeValues(): Model {
    const submissionTime = this.isReadOnly() ? getSubmissionDate(this.storedRequest()) : new Date();
    // In all forms, the field `date` shows the date of the submit.
    const isTimeField = ({ key, props }: DataField) => key === 'date' || props['formatSubmissionTime'];
    const values: Model = {};
    for (const { key, props } of getDataFields(this.fields()).filter(isTimeField)) {
      const format = props['formatSubmissionTime'] ?? formatShortDate;
      values[key] = submissionTime && format(submissionTime);
    }
    return values;
  }

  /**
   * Lets the user edit each required field that does not show the current value of their account, for example because the
   * account has no phone number. The form locks these fields, because the account usually fills them in.
   */
  private unlockAccountFields() {
    const isVisitor = !this.auth.contact.value;
    if (isVisitor || this.isReadOnly()) return;
    this.getAccountFields().forEach(unlockWithoutAccountValue);
  }

  /** Returns the form fields that an account can prefill. */
  protected getAccountFields(): DataField[] {
    const accountFieldKeys = this.getAccountFieldKeys();
    return getDataFields(this.fields()).filter(({ key }) => accountFieldKeys.includes(key));
  }

  // --- Drafts

  /** Returns the unsaved form, so that the user can continue with it after the page has been destroyed. */
  private createDraft(): FormDraft<Stored> {
    return {
      storedRequest: this.storedRequest(),
      languageOfRequest: this.languageOfRequest,
      model: this.model(),
      prefilledValues: this.prefilledValues,
      isFromVisitor: !this.auth.contact.value,
    };
  }

  /** Shows the form again, with the input of a draft. */
  protected createFormFromDraft({ model, prefilledValues, isFromVisitor }: FormDraft<Stored>) {
    // The page has already restored the stored request of the draft.
    this.createForm();
    // The user may have changed the language since.
    this.patchModel(withTranslatedOptions(model, this.optionLists()));
    // If the visitor has signed in since, the account data replaces the contact details that they entered before.
    if (isFromVisitor) this.fillIn(this.getAccountValues());
    else this.updateAccountValues(prefilledValues);
  }

  // --- Stored files and request body

  protected getStoredFiles(storedRequest: Stored | undefined, documentType: string): AttachmentEntry[] {
    return toAttachmentEntries(storedRequest?.documents?.[documentType.toLowerCase()], this.mode() !== 'correction');
  }

  /** Converts form data into the request body of this service. */
  protected createRequestBody(model: Model): Model {
    const requestBody = serializeFormData(this.fields(), model);
    // The stored request can still have files in fields that are hidden now. An empty list removes them.
    if (this.storedRequest()) Object.assign(requestBody, getEmptyListsForHiddenFiles(this.fields()));
    if (this.config.omitsPreviousDocuments) delete requestBody['previousDocuments'];
    for (const list of this.rowLists) requestBody[list.config.key] = list.toRequestBody();
    return this.adaptRequestBodyToApi(requestBody);
  }
}
