import { inject } from '@angular/core';
import {
  RegisterModifyExternalCharitysBoardOfDirectorsCooperating as BoardMember,
  RegisterModifyExternalCharitysClient,
} from '../../../api/register-modify-external-charitys';
import { DocumentRecord } from '../../../api/shared';
import { keepFiles, Model } from '../../../forms/definition';
import { AttachmentEntry, entriesOf } from '../../../forms/form.service';
import type { FormPage } from '../../request-form/form-page';
import { ADDED, RowList } from '../../request-form/row-list';

const SUBMIT = 'forms.notifications.submit';
const UPDATED = 'forms.validations.itemWasUpdated';
const kinds = ['passportcopy', 'cv'];

/** The board of an external charity. A member has passport copies and CVs, and can be opened to change him. */
export class Board extends RowList {
  /** Members who were added here, and of whom the back office knows nothing yet. */
  private readonly added = new WeakSet<Model>();
  private opened?: Model;

  constructor(page: FormPage) {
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
      files: kinds,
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

  /** Whether the fields hold a member of the list. */
  get isOpen(): boolean {
    return !!this.opened && this.rows.includes(this.opened);
  }

  protected override get isFull(): boolean {
    return !this.isOpen && super.isFull;
  }

  /** The members of a record with their files. They come as two lists, of which only the passport copies expire. */
  read(members: BoardMember[] = []): Model[] {
    return members.map((member) => {
      const lists = (member.documents ?? []) as (object[] | null)[];
      const [first = [], second = []] = lists.map((files) => (files ?? []).map((file) => DocumentRecord.fromJS(file)));
      const [passports, resumes] = first[0]?.expDate ? [first, second] : [second, first];
      return changed(member, { passportcopy: entriesOf(passports, true), cv: entriesOf(resumes, true) });
    });
  }

  /** Adds a member, or puts what the fields hold in the place of the open one. */
  override add() {
    if (this.isWaiting()) return;
    if (!this.isOpen) return super.add();
    const typed = this.typed();
    if (!typed) return;
    this.leadTo(this.take(typed));
    this.say(UPDATED);
  }

  override isWhole(): boolean {
    return !this.isWaiting() && super.isWhole();
  }

  protected override get holdsAnother(): boolean {
    return !this.isOpen && super.holdsAnother;
  }

  /** Leads to a file that has not arrived: it belongs to the member in the fields. */
  private isWaiting(): boolean {
    const waiting = this.page.checkFiles(kinds);
    if (waiting) this.say(waiting);
    return !!waiting;
  }

  /** Takes a member into the fields. His files are only left out there: until he is updated, he keeps them. */
  open(member: Model) {
    if (member !== this.opened) {
      const { rows } = this;
      if (!this.isWhole()) return;
      this.settle();
      if (this.rows !== rows) this.say(this.rows.length > rows.length ? ADDED : UPDATED);
      this.opened = member;
      const texts = Object.keys(this.declaration.cells).map((key) => [key, member[key]]);
      const files = kinds.map((kind) => [kind, filesOf(member, kind)]);
      this.write(Object.fromEntries([...texts, ...files]));
      keepFiles(this.page.fields(), Object.fromEntries(files));
    }
    this.page.leadTo('boardOfDirectorsEmployeeName');
  }

  protected override take(typed: Model): Model {
    const member = this.isOpen ? this.opened : undefined;
    if (!member) {
      const added = super.take(typed);
      this.added.add(added);
      return added;
    }
    const updated = { id: member['id'], ...typed, isNew: this.added.has(member) && member['isNew'] };
    if (this.added.has(member)) this.added.add(updated);
    this.page.fill({ [this.declaration.key]: this.rows.map((other) => (other === member ? updated : other)) });
    this.clear();
    return updated;
  }

  /** Who is on the board already keeps the number and the address that he had. */
  protected override typed(): Model | undefined {
    return super.typed(this.isOpen ? [] : undefined);
  }

  override clear() {
    this.opened = undefined;
    super.clear();
  }

  /** A member who is removed while he is open leaves the fields as well. */
  override async remove(member: Model) {
    const { isOpen } = this;
    await super.remove(member);
    if (isOpen && !this.isOpen) this.clear();
  }

  protected override isStored(member: Model): boolean {
    return !this.added.has(member);
  }

  /** Why the members cannot be sent with these files. Those of the open one stand in the fields. */
  filesObjection(): string | undefined {
    const isComplete = (member: Model) => {
      const asked = kinds.filter((kind) => filesOf(member, kind).length || !this.isLocked(kind));
      return member['documents'].length >= asked.length && member['documents'].every(Boolean);
    };
    const others = this.sent().filter((_, index) => this.rows[index] !== this.opened);
    return others.every(isComplete) ? undefined : `${SUBMIT}.boardAttachmentsError`;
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
