import { inject } from '@angular/core';
import { FormGroup } from '@angular/forms';
import {
  RegisterModifyExternalCharitysBoardOfDirectorsCooperating as BoardMember,
  RegisterModifyExternalCharitysClient,
} from '../../../api/register-modify-external-charitys';
import { DocumentRecord } from '../../../api/shared';
import { Model } from '../../../forms/definition';
import { AttachmentEntry } from '../../../forms/form.service';
import type { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';

const SUBMIT = 'forms.notifications.submit';
const kinds = ['passportcopy', 'cv'];

/** The board of an external charity. A member has passport copies and CVs, and can be opened to change him. */
export class Board extends RowList {
  /** Members who were added here, and of whom the back office knows nothing yet. */
  private readonly added = new WeakSet<Model>();
  private opened?: { member: Model; form: FormGroup };

  constructor(page: RequestPage) {
    const charities = inject(RegisterModifyExternalCharitysClient);
    super(page, {
      key: 'boardOfDirectorsCooperating',
      caption: 'forms.labels.BoardofDirectors',
      cells: {
        boardOfDirectorsEmployeeName: 'forms.labels.fullName',
        jobTitleOfDirectors: 'forms.labels.jobTitle',
        phoneNumberOfDirectors: 'forms.labels.mobileNumber',
        emailAddressOfDirectors: 'forms.labels.email',
      },
      checked: ['phoneNumberOfDirectors', 'emailAddressOfDirectors'],
      least: 3,
      most: 25,
      stays: ({ modify }) => modify,
      texts: {
        incomplete: 'forms.validations.fillNessacryBoard',
        count: `${SUBMIT}.employeeError`,
        remove: `${SUBMIT}.removeEmplyoee`,
      },
      isNew: (mode) => mode === 'correction',
      delete: (id) => charities.deletBoardOfDirectors(id),
    });
  }

  /** Whether a member is open. A form that begins anew has none. */
  get isOpen(): boolean {
    return this.opened?.form === this.page.form();
  }

  /** The fields may still hold a member who has been removed; but a file that has been added there is somebody's. */
  override get isPending(): boolean {
    return !this.isOpen && this.holdsNewFile;
  }

  private get holdsNewFile(): boolean {
    const model = this.page.model();
    return kinds.some((kind) => filesOf(model, kind).some(({ uploaded }) => !uploaded));
  }

  /** The open member has not taken over a file that has been added for him. */
  private updateObjection(): string | undefined {
    return this.isOpen && this.holdsNewFile ? `${SUBMIT}.UpdateSelectedItemBeforeSubmit` : undefined;
  }

  /** The members of a record with their files. They come as two lists, of which only the passport copies expire. */
  read(members: BoardMember[] = []): Model[] {
    return members.map((member) => {
      const lists = (member.documents ?? []) as (object[] | null)[];
      const [first = [], second = []] = lists.map((files) => (files ?? []).map((file) => DocumentRecord.fromJS(file)));
      const [passports, resumes] = first[0]?.expDate ? [first, second] : [second, first];
      return changed(member, { passportcopy: this.entriesOf(passports), cv: this.entriesOf(resumes) });
    });
  }

  private entriesOf(documents: DocumentRecord[]): AttachmentEntry[] {
    const entries: AttachmentEntry[] = [];
    this.formService.setAttachemnts(documents, entries, true);
    return entries;
  }

  override add() {
    if (this.isOpen) return this.update();
    const former = this.rows;
    super.add();
    this.rows.filter((member) => !former.includes(member)).forEach((member) => this.added.add(member));
  }

  /**
   * Takes a member into the fields, unless a file of another one is there. His files are only left out there: until he
   * is updated, he keeps them.
   */
  open(member: Model) {
    if (this.isPending) return this.add();
    const objection = this.page.leadToWaitingFile(kinds) ?? this.updateObjection();
    if (objection) return this.say(objection);
    this.opened = { member, form: this.page.form() };
    const texts = Object.keys(this.declaration.cells).map((key) => [key, member[key]]);
    const files = kinds.map((kind) => [kind, filesOf(member, kind).map((file) => ({ ...file, uploaded: true }))]);
    this.page.fill(Object.fromEntries([...texts, ...files]));
    this.page.leadTo('boardOfDirectorsEmployeeName');
  }

  /** Puts what the fields hold in the place of the open member. */
  update() {
    const { member } = this.opened!;
    const isListed = this.rows.includes(member);
    const typed = isListed ? this.typed([]) : undefined;
    if (isListed && !typed) return;
    this.opened = undefined;
    if (!typed) {
      this.page.fill({});
      return this.say(this.declaration.texts.incomplete);
    }
    const updated = { id: member['id'], ...typed, isNew: this.added.has(member) && member['isNew'] };
    if (this.added.has(member)) this.added.add(updated);
    this.page.fill({ [this.declaration.key]: this.rows.map((other) => (other === member ? updated : other)) });
    this.clear();
  }

  protected override typed(checked?: readonly string[]): Model | undefined {
    const texts = super.typed(checked);
    if (!texts) return undefined;
    const waiting = this.page.leadToWaitingFile(kinds);
    if (waiting) return void this.say(waiting);
    const model = this.page.model();
    const files = Object.fromEntries(kinds.map((kind) => [kind, filesOf(model, kind)]));
    const missing = kinds.find((kind) => !files[kind].length && !this.isLocked(kind));
    if (missing) {
      this.say(this.declaration.texts.incomplete);
      this.page.leadTo(missing);
      return undefined;
    }
    const objection = this.formService.filesObjection(kinds, files);
    if (!objection) return { ...texts, ...files };
    this.say(objection);
    return undefined;
  }

  override clear() {
    super.clear();
    this.page.fill({ passportcopy: [], cv: [] });
  }

  protected override isStored(member: Model): boolean {
    return !this.added.has(member);
  }

  /** Why the members cannot be sent with these files. */
  filesObjection(): string | undefined {
    const isComplete = (member: Model) => {
      const asked = kinds.filter((kind) => filesOf(member, kind).length || !this.isLocked(kind));
      return member['documents'].length >= asked.length && member['documents'].every(Boolean);
    };
    return this.updateObjection() ?? (this.sent().every(isComplete) ? undefined : `${SUBMIT}.boardAttachmentsError`);
  }

  /** The members as they are sent: each names his files. */
  override sent(): Model[] {
    return this.rows.map((member) => {
      const [passportcopy, cv] = kinds.map((kind) =>
        filesOf(member, kind).map((file) => ({ ...file, uploaded: false })),
      );
      return changed(member, { passportcopy, cv, documents: [...passportcopy, ...cv].map(({ guid }) => guid) });
    });
  }
}

const filesOf = (record: Model, kind: string): AttachmentEntry[] => record[kind] ?? [];

/** A copy of a row; that of a record is such a record too. */
const changed = (row: Model, changes: Model): Model =>
  Object.assign(Object.create(Object.getPrototypeOf(row)), row, changes);
