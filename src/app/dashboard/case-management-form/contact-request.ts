import { Directive, inject } from '@angular/core';
import { CasesClient, CasesRequestDetail } from '../../api/cases';
import { RequestDeclaration, sent } from '../../eservices/request-form/request-declaration';
import { RequestPage } from '../../eservices/request-form/request-page';
import { isMade, optionSet, records } from '../../forms/choice-lists.service';
import {
  optionalCheckbox,
  after,
  chosen,
  Condition,
  Definition,
  fieldsOf,
  FormField,
  Model,
  picker,
  pickList,
  sentences,
  text,
} from '../../forms/definition';

/** What a case is about, and the type and category under which a person asks for the end of his account. */
const SERVICE = '1';
const MOSQUE = '2';
const DELETION = { caseType: '2', caseCategory: '3' };

const deletesAccount: Condition = ({ deleteAccountForm }) => deleteAccountForm;
const unlessAbout =
  (category: string): Condition =>
  (_, { caseCategory }) =>
    !chosen(caseCategory, category);

/** The fields of the case itself; the two forms call some of them by different names. */
export const caseFields = (captions: Record<'type' | 'subject' | 'details', string>): FormField[] => [
  pickList('caseType', captions.type, { from: optionSet('Type'), search: true, hide: deletesAccount }),
  pickList('caseCategory', 'forms.labels.caseCategory', {
    from: optionSet('Category'),
    search: true,
    disabled: deletesAccount,
  }),
  pickList('service', 'forms.labels.serviceName', {
    from: records('qz_velmoservice', undefined, 'getEntityNameAndId'),
    search: true,
    hide: unlessAbout(SERVICE),
  }),
  picker('region', 'forms.labels.region', { from: records('qz_region'), hide: unlessAbout(MOSQUE) }),
  pickList('mosqueName', 'forms.labels.mosqueName', { search: true, ...after('region'), hide: unlessAbout(MOSQUE) }),
  pickList('problem', 'forms.labels.problem', {
    from: records('qz_mosqueproblem', 'qz_name', 'getEntityNameAndId'),
    search: true,
    hide: unlessAbout(MOSQUE),
  }),
  text('caseSubject', captions.subject),
  sentences('caseDetails', captions.details),
  optionalCheckbox('urgent', 'forms.labels.urgent'),
];

/** A ticket to the department, from a signed-in person or from a visitor. */
@Directive()
export abstract class ContactRequestPage extends RequestPage<CasesRequestDetail> {
  private readonly cases = inject(CasesClient);

  /** The person asks for the end of his account: type and category are fixed, the texts are a proposal. */
  private readonly deletesAccount = this.route.snapshot.queryParams['typeOfRequest'] === 'deleteAccount';

  constructor() {
    super();
    for (const key of Object.keys(DELETION)) this.needs(key, this.offers);
  }

  protected declare(definition: () => Definition): RequestDeclaration<CasesRequestDetail> {
    const title = 'forms.headers.createATicket';
    return {
      entityName: 'incident',
      client: {
        getRequest: (number, kind) => this.cases.getRequest(number, kind),
        createOrModifyOrRenewRequest: (body) => this.cases.createNewCase(body),
        reviewRequest: (number, body) => this.cases.reviewRequest(number, body),
      },
      titles: { new: title, ...sent(title) },
      account: { requestorName: 'person.fullName' },
      definitions: { new: definition },
    };
  }

  protected override listed(...asked: [filter: object, page: number, size: number]) {
    return this.accounts.getFilterSubmittedCase(...asked);
  }

  protected override stateOf() {
    return { ...super.stateOf(), deleteAccountForm: this.deletesAccount };
  }

  protected override firstValues(): Model {
    if (!this.deletesAccount) return {};
    const choices = Object.entries(DELETION).map(([key, value]) => [
      key,
      this.choicesOf(key)?.find((choice) => String(choice.value) === value),
    ]);
    return {
      ...Object.fromEntries(choices),
      caseSubject: this.translate.instant('forms.labels.deleteAccountSubject'),
      caseDetails: this.translate.instant('forms.labels.deleteAccountDetails'),
    };
  }

  protected override objection() {
    const { caseType, caseCategory } = this.model();
    return isMade(caseType) && isMade(caseCategory) ? undefined : 'forms.validations.formMissingFields';
  }

  /** The department takes what the form asks for; what a returned ticket tells beside that is its own. */
  protected override shape(body: Model): Model {
    return Object.fromEntries(fieldsOf(this.fields()).map(({ key }) => [key, body[key]]));
  }
}
