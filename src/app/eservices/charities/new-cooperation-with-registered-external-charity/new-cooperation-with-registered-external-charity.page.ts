import { Component, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { catchError, EMPTY, forkJoin, Observable, of, tap } from 'rxjs';
import {
  NewModifyCooperationWithExternalCharitiesClient,
  NewModifyCooperationWithExternalCharitiesRequestDetail,
} from '../../../api/new-modify-cooperation-with-external-charities';
import {
  RegisterModifyExternalCharitysClient,
  RegisterModifyExternalCharitysRequestDetail,
} from '../../../api/register-modify-external-charitys';
import { CreateResult, OptionItem, UpdateResult } from '../../../api/shared';
import { isMade, valueOf } from '../../../forms/choice-lists.service';
import { chosen, Model } from '../../../forms/definition';
import { AttachmentEntry, entriesOf } from '../../../forms/form.service';
import { signOf } from '../../request-form/request-data';
import { cancelled, notApproved, RequestDeclaration, unanswered, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { Board } from '../external-charity/board';
import { BoardComponent } from '../external-charity/board.component';
import { fromCharity } from '../external-charity/from-charity';
import { charityFiles } from '../external-charity/external-charity.definition';
import { definition } from './new-cooperation-with-registered-external-charity.definition';

type Cooperation = NewModifyCooperationWithExternalCharitiesRequestDetail;
type Charity = RegisterModifyExternalCharitysRequestDetail;

const REPORTS_DUE = 266990003;
const CHARITY = 'nameOfAssociationCenterOrFoundation';
const projects = ['buildingProjects', 'sponsor', 'seasonalProjects'];
const title = 'forms.headers.cooperationWithRegisteredExternalCharity';
/** Reports are sent once the permit has ended. */
const tooEarly = { message: 'uploadReportsError', leadsTo: '/home' };

/**
 * A charity asks to work with a charity abroad that it has registered, whose registration fills most of the form. When the
 * cooperation has ended, the charity adds its reports, and may renew it.
 */
@Component({
  selector: 'app-new-cooperation-with-registered-external-charity',
  imports: [BoardComponent, RequestFormComponent],
  template: `<app-request-form [page]="this"><app-board [board]="board" /></app-request-form>`,
})
export class NewCooperationWithRegisteredExternalCharityPage extends RequestPage<Cooperation> {
  private readonly cooperations = inject(NewModifyCooperationWithExternalCharitiesClient);
  private readonly charities = inject(RegisterModifyExternalCharitysClient);

  protected readonly board = new Board(this);
  /** The charity whose registration the form holds. */
  private charity?: Charity;
  /** The registration of the charity that was chosen last. */
  private readonly registration = this.loads((id: unknown) => (isMade(id) ? this.register(String(id)) : EMPTY));
  private readonly showsReports = signal(false);
  private takesReports = true;

  override readonly request: RequestDeclaration<Cooperation> = {
    service: 'NewCooperationWithRegisteredExternalCharity',
    entityName: 'qz_nm_externalcooperation',
    client: this.cooperations,
    titles: { new: `${title}NewCooperation`, modify: `${title}RenewCooperation`, ...sent(title) },
    slugs: { modify: 'modify-cooperation-information' },
    account: {
      associationName: 'organization.name',
      addressCooperation: 'organization.addressInUae',
      telNo: 'loggedInUser.homeNumber',
      mobileNo: 'loggedInUser.mobileNumber',
      pOBox: 'loggedInUser.postOfficeBox',
      date: 'today',
    },
    definitions: {
      new: () =>
        definition(
          ({ value }) => this.registration.ask(valueOf(value)),
          () => this.board.add(),
        ),
    },
    actionNeeded: { new: '1', modify: '4', completion: '1', correction: '1' },
    refusals: [
      cancelled,
      { when: ({ canRenew }) => !canRenew, message: 'cantRenewCharity' },
      { when: ({ statusReason }) => chosen(statusReason, REPORTS_DUE), message: 'errorMessageFillReports' },
      notApproved,
      { when: (cooperation) => this.lacksCharity(cooperation), ...unanswered },
      { when: () => !this.takesReports, ...tooEarly, modes: ['correction'] },
    ],
    awaits: ({ documents }) => this.showsReports() && !!this.charity && !documents?.['report'],
  };

  protected override numberCaption() {
    return 'forms.labels.previousPermitNumber';
  }

  protected override stateOf() {
    return {
      ...super.stateOf(),
      pendingReports: this.showsReports(),
      modifyDisabledFields: this.action() === '4',
      updateMemberData: this.board.isOpen,
    };
  }

  // --- the charity abroad

  /** Fills the form. A charity that cannot be read gives way to the one whose data the form holds. */
  private register(id: string): Observable<unknown> {
    return this.commonService.covered(this.charities.getRequestById(id)).pipe(
      catchError(() => of(null)),
      tap((charity) => {
        this.fill(charity?.id ? this.valuesOf(charity) : { [CHARITY]: this.choiceOf(this.charity) });
        if (!charity?.id) this.dialogs.error();
      }),
    );
  }

  /** The stored request may name one that is not approved any more. */
  private choiceOf(charity?: Charity): OptionItem | undefined {
    const choices = [...(this.choicesOf(CHARITY) ?? []), this.stored()?.[CHARITY]];
    return choices.find((choice) => charity && String(choice?.value) === String(charity.id));
  }

  private valuesOf(charity: Charity): Model {
    this.charity = charity;
    const files = charityFiles.map((kind) => [kind, entriesOf(charity.documents?.[kind], true)]);
    return {
      ...fromCharity(charity, this.stored()),
      ...Object.fromEntries(files),
      boardOfDirectorsCooperating: this.board.read(charity.boardOfDirectorsCooperating),
      [CHARITY]: this.choiceOf(charity),
    };
  }

  /** The charity is read with the cooperation, before the form is drawn. */
  protected override accompany(cooperation: Cooperation) {
    return forkJoin([this.readCharity(cooperation), this.askForReports(cooperation)]);
  }

  private readCharity(cooperation: Cooperation): Observable<unknown> {
    const id = valueOf(cooperation[CHARITY]);
    const registration = isMade(id)
      ? this.charities.getRequestById(String(id)).pipe(catchError(() => of(null)))
      : of(null);
    return registration.pipe(tap((charity) => (this.charity = charity?.id ? charity : undefined)));
  }

  private lacksCharity(cooperation: Cooperation): boolean {
    return isMade(cooperation[CHARITY]) && !this.charity;
  }

  /** Without its charity a cooperation can be shown, but not renewed; a returned one waits for another choice. */
  protected override open(cooperation: Cooperation) {
    super.open(cooperation);
    if (this.lacksCharity(cooperation)) this.dialogs.error();
  }

  protected override fromStored(cooperation: Cooperation): Model {
    const values = this.charity ? this.valuesOf(this.charity) : {};
    const isOpen = this.mode() === 'correction' && !this.charity;
    return {
      ...values,
      [CHARITY]: values[CHARITY] ?? (isOpen ? undefined : cooperation[CHARITY]),
      permitdocument: [],
      report: this.showsReports() ? this.filesOf(cooperation, 'report') : [],
    };
  }

  // --- the reports

  /** The form shows the reports that were sent, or takes them once the permit has ended. */
  private askForReports({ id, statusReason, documents }: Cooperation): Observable<unknown> {
    const areSent = !!documents?.['report'];
    const areAdded = areSent ? this.mode() === 'correction' : chosen(statusReason, REPORTS_DUE);
    this.showsReports.set(this.opensStored() && areSent);
    this.takesReports = true;
    if (!this.opensStored() || !areAdded) return of(undefined);
    return this.cooperations.uploadReportsResponse(id!).pipe(
      tap((answer) => {
        this.takesReports = !!answer?.canUploadReports;
        this.showsReports.set(this.takesReports);
        if (!this.takesReports && this.isLocked())
          this.commonService.showMessageBar(this.translate.instant(`forms.notifications.submit.${tooEarly.message}`));
      }),
      catchError(() => of(this.commonService.tellFailure())),
    );
  }

  override canLeave() {
    return this.mode() === 'preview';
  }

  // --- sending

  /** The next request begins without a charity. */
  protected override finish(answer: CreateResult | UpdateResult) {
    this.charity = undefined;
    return super.finish(answer);
  }

  /** Nothing is said of a board before its charity has been read. */
  override async submit() {
    if (!this.registration.loading()) await super.submit();
  }

  /** Who only adds reports cannot choose another charity. */
  protected override firstObjection(): string | undefined {
    return this.isLocked() ? undefined : this.board.objection();
  }

  protected override objection(): string | undefined {
    return this.checkFiles() ?? (this.isLocked() ? undefined : this.board.filesObjection());
  }

  /** What a submitted request only read from the registration: what it has brought itself may be newer. */
  private untouched(): string[] {
    if (!this.opensStored() || !this.charity) return [];
    const read = [
      ...Object.keys(fromCharity(this.charity, this.stored())),
      ...charityFiles,
      this.board.declaration.key,
    ];
    return read.filter((key) => signOf(this.model()[key]) === signOf(this.drawn[key]));
  }

  /** The request brings its reports; a copy of it, for the charity abroad, that charity's documents. */
  protected override shape(body: Model): Model {
    const untouched = this.untouched();
    const kinds = [...charityFiles, 'report'];
    const files: Record<string, AttachmentEntry[]> = Object.fromEntries(
      kinds.map((kind) => [kind, (body[kind] ?? []).map((file: AttachmentEntry) => ({ ...file, uploaded: false }))]),
    );
    const sent: Model = {
      ...body,
      ...files,
      ...Object.fromEntries(projects.map((key) => [key, valueOf(body[key]) ?? null])),
      mainRequestId: body['id'],
      boardOfDirectorsCooperating: this.board.sent().map((member) => ({ ...member })),
      documents: files['report'].map(({ guid }) => guid),
      previousDocuments: [],
      ...(this.mode() === 'new' && { licenseDateExpiry: new Date() }),
    };
    for (const key of untouched) delete sent[key];
    const brought = charityFiles.filter((kind) => !untouched.includes(kind));
    const documents = brought.length ? brought.flatMap((kind) => files[kind].map(({ guid }) => guid)) : undefined;
    return { ...sent, externalCharities: { ...sent, documents } };
  }
}

export const NewCooperationWithRegisteredExternalCharityPageModule: Routes = [
  { path: '', component: NewCooperationWithRegisteredExternalCharityPage },
];
