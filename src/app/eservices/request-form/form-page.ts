import { computed, Directive, inject, signal } from '@angular/core';
import { AbstractControl, FormGroup } from '@angular/forms';
import { defer, tap } from 'rxjs';
import { AccountOrContactInfo } from '../../api/auth';
import { OptionItem } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { DataPage, Load } from '../../common/page/data-page';
import type { Fact } from '../../common/page/facts.component';
import { ChoiceListService, isMade } from '../../forms/choice-lists.service';
import { todayText } from '../../forms/dates';
import { chosen, Definition, fieldsOf, FormField, FormState, Model, row, text } from '../../forms/definition';
import { AttachmentEntry, entriesOf, FormService } from '../../forms/form.service';
import { GuideService } from '../../forms/guide.service';
import { telephoneFor } from '../../forms/validators';
import { applicantOf, ORGANISATION_ALONE, readAccount, senderOf } from './applicant';
import { Offers } from './offers';
import {
  bodyOf,
  dayOf,
  fileFieldsOf,
  keepTold,
  modelOf,
  openGaps,
  passedDays,
  reworded,
  statusOf,
} from './request-data';
import { Mode, RequestDeclaration, StoredRequest } from './request-declaration';
import { Rewriting } from './rewriting';
import type { RowList } from './row-list';
import { ServiceTerms } from './service-terms';
import { ToldValues } from './told-values';

/** Whoever could sign in. */
const ANYBODY = new AccountOrContactInfo({ contact: {}, loggedInUser: {}, organization: {} });

/** Something that the page reads, and can read again. */
type Reading = Pick<Load<unknown>, 'isOpen' | 'complete'>;

/** What the page shows: a placeholder, the question for a permit's number, its form, or that it has none to show. */
export type Phase = 'loading' | 'search' | 'form' | 'failed';

/**
 * The form of a request page: what it offers, what it holds by itself, and what of it is sent. When it is drawn and
 * sent is up to `RequestPage`.
 */
@Directive()
export abstract class FormPage<Stored extends StoredRequest = StoredRequest> extends DataPage {
  protected readonly formService = inject(FormService);
  protected readonly guide = inject(GuideService);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly auth = inject(AuthService);
  protected readonly choiceLists = inject(ChoiceListService);

  abstract readonly request: RequestDeclaration<Stored>;
  readonly mode = signal<Mode>('new');
  readonly phase = signal<Phase>('loading');
  readonly form = signal(new FormGroup({}));
  readonly fields = signal<Definition>([]);
  readonly model = signal<Model>({});
  readonly state = signal<FormState>({});
  readonly termsAndConditions = new ServiceTerms();
  readonly submitted = signal(false);
  /** The request or permit that the form shows. What follows it up is sent only once it has been read. */
  readonly stored = signal<Stored | undefined>(undefined);
  /** What the form held when it was drawn. */
  drawn: Model = {};
  /** By which the request is known that the page was opened for. */
  protected number = '';
  /** Who has sent the request, as far as that is known. */
  protected sender?: string;
  /** The request itself, and not a permit that is followed up. */
  readonly submission = computed(() => (this.opensStored() ? this.stored() : undefined));
  /** The permit or certificate that was issued for a request, beside which its page may show it. */
  readonly issued = computed(() => (this.isLocked() ? this.filesOf(this.stored(), 'permitdocument') : []));

  /** What is read in silence and sent along, or chosen from, each by the member of the model that it serves. */
  private readonly needed: { key: string; reading: Reading }[] = [];
  /** The lists whose rows are typed in the form. */
  readonly rowLists: RowList[] = [];
  protected readonly offers = new Offers(this);
  private readonly termsRead = this.loads(() =>
    this.termsAndConditions
      .ask(this.request.termsAndConditions!)
      .pipe(tap((texts) => this.termsAndConditions.texts.set(texts ?? []))),
  );
  told = new ToldValues();
  protected readonly rewriting = new Rewriting(this);

  // --- the steps in which pages may differ

  /** What the account fills into the form that is drawn. */
  protected prefill(account: AccountOrContactInfo): Model {
    return readAccount(this.request.account ?? {}, account, this.commonService);
  }

  /** The fields that an account should fill. Where it does not, the person does. */
  protected accountFields(): string[] {
    return Object.keys(this.prefill(ANYBODY));
  }

  /** Those of them that tell of the person who acts for an organisation. */
  protected personFields(): string[] {
    const told = this.prefill(ORGANISATION_ALONE);
    return Object.keys(told).filter((key) => !isMade(told[key]));
  }

  /** What a new request begins with. What only a list tells may come later, with the list. */
  protected firstValues(): Model {
    return {};
  }

  /** What a stored request brings into the form beside its own members. */
  protected fromStored(_stored: Stored): Model {
    return {};
  }

  /** What the number of a permit is called. */
  protected numberCaption(): string {
    return 'forms.labels.permitNumber';
  }

  /** The last touch to what is sent; `body` is the page's own copy. */
  protected shape(body: Model): Model {
    return body;
  }

  /** How far a submitted request is, in words. */
  protected progressOf(stored: StoredRequest): string | undefined {
    return statusOf(stored, this.translate.currentLang());
  }

  /** Whether the number of the permit stands, locked, above the form. */
  protected showsNumber(): boolean {
    return !this.opensStored();
  }

  // --- what the form is for

  protected opensStored(): boolean {
    return this.isLocked() || this.mode() === 'correction';
  }

  /** Whether the request can only be read, but for what completes it. */
  isLocked(): boolean {
    return this.mode() === 'preview' || this.mode() === 'completion';
  }

  /**
   * Whether a returned request renews or changes a permit: its files and rows may be those of the permit in force. Where a
   * record does not say what was asked for, it names the request that it follows.
   */
  sharesPermit(): boolean {
    const { actionNeeded, mainRequestId } = { ...this.stored() };
    return isMade(actionNeeded) ? !chosen(actionNeeded, this.formService.actionNeeded.New) : isMade(mainRequestId);
  }

  /** What tells a submitted request from others, and how far it is. */
  readonly facts = (stored: StoredRequest): Fact[] => [
    ['forms.labels.orderNumber', this.number],
    ['forms.labels.requestStatus', this.progressOf(stored)],
    // a request that is not decided yet may name the permit that it follows up
    ['forms.labels.permitNumber', stored.isApproved && !this.showsNumber() ? stored.permitNumber : undefined],
  ];

  // --- lists, kinds of attachments, terms

  protected readLists(): Promise<void> {
    if (this.request.termsAndConditions) this.termsRead.ask();
    return this.offers.read(this.define());
  }

  /** Lets a request wait for something that the form cannot tell without it: what `key` holds, or what is chosen for it. */
  needs<R extends Reading>(key: string, reading: R): R {
    this.needed.push({ key, reading });
    return reading;
  }

  private get missing() {
    return this.needed.filter(({ key, reading }) => reading.isOpen && !isMade(this.model()[key]));
  }

  /** Asks again for what is needed and could not be read. Where that fails, too, the person hears of it. */
  protected async complete(): Promise<boolean> {
    const { missing } = this;
    if (!missing.length) return true;
    const question = defer(() => Promise.all(missing.map(({ reading }) => reading.complete())));
    await this.ask(this.commonService.covered(question));
    if (!this.missing.length) return true;
    this.dialogs.error('generic-error.text');
    return false;
  }

  choicesOf(key: string): OptionItem[] | undefined {
    return this.offers.lists[key] ?? this.formService.getField(key, this.fields())?.props?.options;
  }

  async refreshLists() {
    await this.readLists();
    this.offers.fill(this.fields());
    this.prefillForm();
    this.model.update((model) => reworded(model, this.offers.lists));
  }

  // --- drawing

  protected drawSearch(number?: string) {
    this.show([row([this.numberField()])], { permitNumber: number });
    this.phase.set('search');
  }

  /** A permit that does not name its number was found by the one that has been typed. */
  private numberOf({ permitNumber }: Stored): string | undefined {
    return permitNumber || this.model()['permitNumber'];
  }

  private numberField(locked = false): FormField {
    return text('permitNumber', this.numberCaption(), { disabled: locked });
  }

  private define(): Definition {
    const { definitions } = this.request;
    return ((this.opensStored() && definitions.stored) || definitions.new)();
  }

  protected draw(stored?: Stored) {
    const { actionNeeded } = this.request;
    const fields = this.define();
    if (stored && this.showsNumber()) fields.unshift(row([this.numberField(true)]));
    for (const list of this.rowLists) list.require(fields);
    for (const { props } of fieldsOf(fields)) props.repeat = () => this.complete();
    const own = stored && this.fromStored(stored);
    const held: Model = { ...own, ...stored };
    if (stored) for (const { key, props } of fieldsOf(fields)) props.held = held[key] ?? null;
    this.offers.fill(fields);
    // a list that could not be read still names what is known
    const named: Model = { ...this.auth.contact.value?.contact, ...held };
    for (const { key, props } of fieldsOf(fields))
      if ((props.again || !props.options) && named[key]?.label) props.options = [named[key]];
    const model: Model = {
      ...Object.fromEntries(fileFieldsOf(fields).map(({ key }) => [key, this.filesOf(stored, key)])),
      ...(stored && modelOf(fields, stored)),
      ...(stored && this.showsNumber() && { permitNumber: this.numberOf(stored) }),
      ...(actionNeeded && {
        actionNeeded: typeof actionNeeded === 'number' ? actionNeeded : actionNeeded[this.mode()],
        mainRequestId: stored?.id,
      }),
      ...own,
    };
    this.drawn = { ...model };
    this.rewriting.begin();
    if (this.mode() === 'renew') for (const key of passedDays(fields, model, this.stateOf())) model[key] = undefined;
    else if (stored)
      for (const { key, type, props } of fieldsOf(fields)) if (type === 'calendar') props.inTime = model[key];
    this.show(fields, model);
    openGaps(fields, this.accountFields());
    if (this.ofColleague()) keepTold(fields, this.personFields());
    this.phase.set('form');
    this.told = new ToldValues();
    this.prefillForm();
    // the little that is open may stand far below
    if (this.state()['completion']) this.guide.toOpenField(fields);
  }

  private show(fields: Definition, model: Model) {
    this.submitted.set(false);
    this.form.set(new FormGroup({}));
    this.state.set(this.stateOf());
    this.model.set(model);
    this.fields.set(fields);
  }

  /** A day that was right when it was chosen may come too early by now. Its field says so until another one is chosen. */
  protected checkDays() {
    for (const key of passedDays(this.fields(), this.model(), this.state())) {
      const control = this.form().get(key);
      control?.updateValueAndValidity();
      if (control?.valid) control.setErrors({ chooseLaterDay: true });
      control?.markAsTouched();
    }
  }

  /** Whether a field is wrong. Those in which a row is typed are up to its list, but for what they cannot take. */
  protected hasFaults(): boolean {
    const typed = this.rowLists.flatMap(({ names }) => names);
    const { controls, errors } = this.form() as FormGroup;
    const isFaulty = ([key, control]: [string, AbstractControl]) =>
      control.invalid && (!typed.includes(key) || control.hasError('refused'));
    return !!errors || Object.entries(controls).some(isFaulty);
  }

  /** Puts values into the drawn form, which looks at its conditions again. */
  fill(values: Model) {
    this.model.update((model) => ({ ...model, ...values }));
    Object.assign(this.state(), this.stateOf());
  }

  /** Brings a field into sight and gives it the focus, once it has been drawn. */
  leadTo(key: string) {
    this.guide.to(() => this.formService.getField(key, this.fields()));
  }

  /** What the conditions of the definitions may ask for. */
  protected stateOf(): FormState {
    const mode = this.mode();
    const account = this.auth.contact.value;
    return {
      entityName: this.request.entityName,
      viewForm: this.isLocked(),
      completion: mode === 'completion',
      returnForCorrection: mode === 'correction',
      renew: mode === 'renew',
      modify: mode === 'modify',
      cancelation: mode === 'cancel',
      signedIn: !!account,
      anonymous: !account || !applicantOf(account),
      known: this.told.values,
    };
  }

  // --- what the person need not fill in

  /** Fills in what the account tells now, and what a new request begins with. */
  protected prefillForm() {
    if (this.phase() !== 'form') return;
    const told = this.tell();
    // an empty box in which somebody is about to write stays his
    const entered = fieldsOf(this.fields()).find(({ id }) => id && id === document.activeElement?.id);
    if (entered && !isMade(this.model()[entered.key])) told[entered.key] = undefined;
    this.fill(this.told.update(told, this.model()));
  }

  /** What a colleague has sent for the organisation of whoever reads it. */
  private ofColleague(): Stored | undefined {
    const { organization, loggedInUser } = { ...this.auth.contact.value };
    // the back office writes one identifier in small letters here and in capital ones there
    const [sender, reader] = [this.sender, loggedInUser?.id].map((id) => String(id ?? '').toLowerCase());
    return organization && sender && sender !== reader ? this.submission() : undefined;
  }

  /** What the form says by itself: what day it is, what a new request begins with, and what the account tells. */
  protected tell(): Model {
    const account = this.auth.contact.value;
    const theirs = this.ofColleague();
    const fields = fieldsOf(this.fields());
    const told: Model = {
      ...(!this.stored() && this.firstValues()),
      ...(account && this.prefill(theirs ? senderOf(account, theirs) : account)),
    };
    // what is only read was written on its own day
    const moment = this.isLocked() ? dayOf(this.stored()) : new Date();
    for (const { key, props } of fields) {
      const write = key === 'date' ? todayText : props['now'];
      if (write) told[key] = moment && write(moment);
    }
    // some requests carry the same number twice
    const boxes = new Map(fields.filter(({ props }) => props.telephone).map((field) => [told[field.key], field]));
    for (const [key, value] of Object.entries(told))
      if (value && boxes.has(value)) told[key] = telephoneFor(boxes.get(value)!, String(value));
    return told;
  }

  // --- files, and what is sent

  protected filesOf(stored: Stored | undefined, kind: string): AttachmentEntry[] {
    return entriesOf(stored?.documents?.[kind.toLowerCase()], this.mode() !== 'correction');
  }

  /** Leads to files that cannot be sent yet, in any field or in these: the key of the message that says why. */
  checkFiles(keys?: string[]): string | undefined {
    return this.guide.toWaitingFile(this.fields(), keys);
  }

  protected bodyOf(model: Model): Model {
    const body = bodyOf(this.fields(), model, !!this.stored());
    if (this.request.onlyNewFiles) delete body['previousDocuments'];
    for (const list of this.rowLists) body[list.declaration.key] = list.sent();
    return this.shape(body);
  }
}
