import { Directive, inject } from '@angular/core';
import { Router } from '@angular/router';
import { CasesClient, CasesRequestDetail } from '../../api/cases';
import { OptionItem } from '../../api/shared';
import { RequestConfig, submittedTitles } from '../../eservices/request-form/request-config';
import { RequestPage } from '../../eservices/request-form/request-page';
import { optionalList, optionSet, records } from '../../forms/option-lists.service';
import {
  Condition,
  disabledUntilSelected,
  dropdown,
  FormDefinition,
  FormField,
  getDataFields,
  growingText,
  isOptionSelected,
  Model,
  optionalCheckbox,
  picker,
  text,
} from '../../forms/form-definition';

const SERVICE_CATEGORY = '1';
const MOSQUE_CATEGORY = '2';
/** Type and category of a ticket with which users request the deletion of their account. */
const ACCOUNT_DELETION = { caseType: '2', caseCategory: '3' };

const isAccountDeletion: Condition = ({ deleteAccountForm }) => deleteAccountForm;
const unlessCategory =
  (category: string): Condition =>
  (_, { caseCategory }) =>
    !isOptionSelected(caseCategory, category);

/** Returns the fields of the ticket form. Signed-in users and visitors see different labels. */
export const caseFields = (labels: Record<'type' | 'subject' | 'details', string>): FormField[] => [
  dropdown('caseType', labels.type, { from: optionSet('Type'), search: true, hide: isAccountDeletion }),
  dropdown('caseCategory', 'forms.labels.caseCategory', {
    from: optionSet('Category'),
    search: true,
    disabled: isAccountDeletion,
  }),
  dropdown('service', 'forms.labels.serviceName', {
    from: optionalList(records('qz_velmoservice', undefined, 'getEntityNameAndId')),
    search: true,
    hide: unlessCategory(SERVICE_CATEGORY),
  }),
  picker('region', 'forms.labels.region', {
    from: optionalList(records('qz_region')),
    hide: unlessCategory(MOSQUE_CATEGORY),
  }),
  dropdown('mosqueName', 'forms.labels.mosqueName', {
    search: true,
    ...disabledUntilSelected('region'),
    hide: unlessCategory(MOSQUE_CATEGORY),
  }),
  dropdown('problem', 'forms.labels.problem', {
    from: optionalList(records('qz_mosqueproblem', 'qz_name', 'getEntityNameAndId')),
    search: true,
    hide: unlessCategory(MOSQUE_CATEGORY),
  }),
  text('caseSubject', labels.subject),
  growingText('caseDetails', labels.details),
  optionalCheckbox('urgent', 'forms.labels.urgent'),
];

/** Base class of the ticket forms for signed-in users and for visitors. */
@Directive()
export abstract class TicketFormPage extends RequestPage<CasesRequestDetail> {
  private readonly cases = inject(CasesClient);
  private readonly router = inject(Router);

  /**
   * Whether the user requests the deletion of their account. For such a ticket, the app sets the type, category,
   * subject and details.
   */
  private get isAccountDeletion(): boolean {
    return this.route.snapshot.queryParams['typeOfRequest'] === 'deleteAccount';
  }

  protected override loadPageData() {
    // Ionic ignores query parameters, so it shows the same page for an ordinary ticket and for an account deletion.
    this.trackedForm.switchToUrl(this.router.url);
    super.loadPageData();
  }

  /** Creates the config of a ticket form with the given fields. Visitors have other fields than signed-in users. */
  protected createTicketFormConfig(createFields: () => FormDefinition): RequestConfig<CasesRequestDetail> {
    const title = 'forms.headers.createATicket';
    return {
      // The API calls a ticket "incident" or "case", and the form treats it like a service request.
      entityName: 'incident',
      client: {
        getRequest: (number, kind) => this.cases.getRequest(number, kind),
        createOrModifyOrRenewRequest: (body) => this.cases.createNewCase(body),
        reviewRequest: (number, body) => this.cases.reviewRequest(number, body),
      },
      titles: { new: title, ...submittedTitles(title) },
      // Fills in the field `requestorName` with the name of the user.
      accountMapping: { requestorName: 'person.fullName' },
      definitions: { new: createFields },
    };
  }

  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), deleteAccountForm: this.isAccountDeletion };
  }

  /** Searches the list of the user's tickets, because the list of requests does not contain them. */
  protected override searchInRequestList(ticketNumber: string) {
    return this.authClient.getFilterSubmittedCase({ requestNumber: ticketNumber }, 1, 10);
  }

  /** Fills in the ticket if the user requests the deletion of their account. */
  protected override getDefaultFormValues(): Model {
    if (!this.isAccountDeletion) return {};
    return {
      caseType: this.getOption('caseType', ACCOUNT_DELETION.caseType),
      caseCategory: this.getOption('caseCategory', ACCOUNT_DELETION.caseCategory),
      caseSubject: this.translate.instant('forms.labels.deleteAccountSubject'),
      caseDetails: this.translate.instant('forms.labels.deleteAccountDetails'),
    };
  }

  /** Returns the option with this code. If the back office does not have it, the option has no label. */
  private getOption(fieldKey: string, code: string): OptionItem {
    const option = this.getOptions(fieldKey)?.find(({ value }) => String(value) === code);
    return option ?? new OptionItem({ value: code });
  }

  /**
   * Keeps only the values of the form's fields, because a ticket that is sent back for correction also contains other
   * properties.
   */
  protected override adaptRequestBodyToApi(body: Model): Model {
    const formFields = getDataFields(this.fields());
    return Object.fromEntries(formFields.map(({ key }) => [key, body[key]]));
  }
}
