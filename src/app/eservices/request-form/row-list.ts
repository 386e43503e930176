import { ElementRef, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Observable } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { tellEntry } from '../../common/navigation/begun-forms';
import { valueOf } from '../../forms/choice-lists.service';
import { Condition, Definition, FormField, Model, note, row } from '../../forms/definition';
import { FormService } from '../../forms/form.service';
import { GuideService } from '../../forms/guide.service';
import type { FormPage } from './form-page';
import { signOf } from './request-data';
import type { Mode } from './request-declaration';

/** What a cell of a row says. It may hold a number. */
export const cellText = (value: Model | string | number | undefined) =>
  String((typeof value === 'object' ? value?.['label'] : value) || '');

/** Tells a row from the others: by what its first two cells say. */
export const nameOf = (row: Model, cells: Record<string, string>): string =>
  Object.keys(cells)
    .slice(0, 2)
    .map((key) => cellText(row[key]))
    .filter(Boolean)
    .join(' – ');

const ids = new WeakMap<Model, string>();
let named = 0;

/** Names a row on the page. */
export function idOf(row: Model): string {
  if (!ids.has(row)) ids.set(row, `row-${++named}`);
  return ids.get(row)!;
}

/** The key of what is said about a row that somebody has added. */
export const ADDED = 'forms.validations.itemWasSuccessfulyAdded';

export interface RowListDeclaration {
  /** The list in the model. */
  key: string;
  /** The key of its title, unless the page shows that itself. */
  caption?: string;
  /** The fields in which the next row is typed, and the captions under which the table shows them. */
  cells: Record<string, string>;
  /** The fields for the files that a row brings. */
  files?: readonly string[];
  /** Those of the fields that may stay empty. */
  optional?: readonly string[];
  /** Those whose own checks keep a row from being added; all, unless they are listed. A refused entry does so in any field. */
  checked?: readonly string[];
  least: number;
  most?: number;
  /** Whether nobody can add a row now: those that are there are enough then. */
  stays?: Condition;
  /**
   * The keys of its messages: a row lacks something, there are too few or too many rows, remove this row? `full` stands in
   * the place of the fields once there are `most` rows, and stored rows are never too many then; with `repeated` no row
   * can be added twice; `invalid` speaks where a field's own words are not enough.
   */
  texts: { incomplete: string; count: string; remove: string; full?: string; repeated?: string; invalid?: string };
  /** The question before a row is removed is a small one. */
  narrow?: boolean;
  /** Whether a row that is added now counts as new at the back office. */
  isNew?: (mode: Mode) => boolean;
  /** Deletes a stored row from a returned request. */
  delete: (id: string) => Observable<unknown>;
}

/** Rows that belong to a request: board members, sponsors, employees. They are typed, listed and removed one by one. */
export class RowList {
  protected readonly commonService = inject(CommonService);
  protected readonly formService = inject(FormService);
  private readonly dialogs = inject(DialogService);
  private readonly guide = inject(GuideService);
  private readonly translate = inject(TranslateService);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;
  private count = 0;
  /** Somebody has heard what his row lacks: its fields say so until it is whole, or until nothing is left of it. */
  private isTold = false;
  private clearedAt = -Infinity;

  constructor(
    protected readonly page: FormPage,
    readonly declaration: RowListDeclaration,
  ) {
    page.rowLists.push(this);
  }

  get rows(): Model[] {
    return this.page.model()[this.declaration.key] ?? [];
  }

  get editable(): boolean {
    return !this.page.isLocked();
  }

  /** Whether there is no place for another row. */
  protected get isFull(): boolean {
    return this.editable && this.rows.length >= (this.declaration.most ?? Infinity);
  }

  /** Whether something stands in the fields. */
  get isBegun(): boolean {
    return this.editable && Object.values(this.entered()).some((value) => value !== null);
  }

  /** The fields in which a row is typed. */
  get names(): string[] {
    const { cells, files = [] } = this.declaration;
    return [...Object.keys(cells), ...files];
  }

  /**
   * Prepares the fields of a form. A row cannot do without them, but the request can be sent while they are empty. A list
   * that is full closes them, and its title asks for nothing any more.
   */
  require(fields: Definition) {
    const { optional = [], texts } = this.declaration;
    const { names } = this;
    for (const name of names) {
      const field = this.formService.getField(name, fields);
      if (!field) continue;
      const starred = !optional.includes(name);
      Object.assign(field.props!, { required: false, starred });
      if (starred) field.expressions = { ...field.expressions, 'props.required': () => this.isTold && this.isBegun };
    }
    const group = fields.find(({ fieldGroup }) => fieldGroup?.some(({ key }) => key === names[0]))?.fieldGroup;
    if (!group) return;
    const isTyped = ({ key, type }: FormField) => type === 'button' || names.includes(String(key));
    const typed = group.filter(isTyped);
    const others = group.filter((one) => !isTyped(one));
    const place = group.indexOf(typed[0]);
    const title = others[place - 1];
    if (title) title.expressions = { ...title.expressions, 'props.isAnswered': () => this.isFull };
    const reason = () => this.translate.instant(texts.full ?? texts.count);
    others.splice(place, 0, row(typed, { hide: () => this.isFull }), note(reason, { hide: () => !this.isFull }));
    group.splice(0, group.length, ...others);
  }

  /** Adds what has been typed, and leads to the next row. */
  add() {
    const { repeated } = this.declaration.texts;
    // the second one of two quick taps
    if (!this.isBegun && Date.now() - this.clearedAt < 500) return;
    const typed = this.typed();
    if (!typed) return;
    if (repeated && this.holds(typed)) return this.say(repeated);
    this.lead(this.take(typed));
    this.say(ADDED);
  }

  /** Whether what still stands in the fields can go along with the request. It stays there, and the person hears what it lacks. */
  isWhole(): boolean {
    return !this.isBegun || this.holds(this.entered()) || !!this.typed();
  }

  /** Moves a whole row out of the fields into the list. */
  settle() {
    if (!this.isBegun) return;
    const row = this.entered();
    if (this.holds(row)) this.clear();
    else this.take(row);
  }

  /** Whether the fields hold one row more than the list. */
  protected get holdsAnother(): boolean {
    return this.isBegun && !this.holds(this.entered());
  }

  /** Puts a typed row into the list. */
  protected take(typed: Model): Model {
    const { key, isNew } = this.declaration;
    const added = { id: this.count++, ...typed, isNew: isNew?.(this.page.mode()) ?? true };
    this.page.fill({ [key]: [...this.rows, added] });
    this.clear();
    return added;
  }

  /** Leads to the fields of the next row; where they are closed, to one that is there. */
  private lead(row: Model) {
    if (this.isFull) this.leadTo(row);
    else this.page.leadTo(this.names[0]);
  }

  protected leadTo(row: Model) {
    this.guide.to(() => ({ id: idOf(row) }));
  }

  /** What the fields for a row hold. */
  private entered(): Model {
    return Object.fromEntries(this.names.map((name) => [name, this.valueOf(name) ?? null]));
  }

  /** The first field that a row cannot do without, and that is empty. */
  protected missing(row: Model): string | undefined {
    const { optional = [] } = this.declaration;
    return Object.keys(row).find((name) => row[name] === null && !optional.includes(name) && !this.isLocked(name));
  }

  /** What nobody can fill in may be missing. */
  protected isLocked(name: string): boolean {
    return !!this.formService.getField(name, this.page.fields())?.props?.disabled;
  }

  private holds(row: Model): boolean {
    return this.rows.some((other) => Object.keys(row).every((name) => signOf(other[name]) === signOf(row[name])));
  }

  /** The next row; nothing when the fields make none yet. */
  protected typed(checked = this.declaration.checked ?? Object.keys(this.declaration.cells)): Model | undefined {
    const { texts } = this.declaration;
    const row = this.entered();
    const missing = this.missing(row);
    const isFaulty = (name: string) => {
      const control = this.page.form().get(name);
      return !!control?.invalid && (checked.includes(name) || control.hasError('refused'));
    };
    const faulty = missing ?? this.names.find(isFaulty);
    if (!faulty) return row;
    if (missing) this.tellMissing();
    else if (texts.invalid) this.say(texts.invalid);
    this.page.leadTo(faulty);
    return undefined;
  }

  /** Says that the row lacks something. Each field that is missing says it, too. */
  private tellMissing() {
    this.say(this.declaration.texts.incomplete);
    if (!this.isBegun) return;
    this.isTold = true;
    this.names.forEach((name) => this.page.form().get(name)?.markAsTouched());
    this.page.fill({});
  }

  /** Empties the fields for the next row. */
  clear() {
    const { files = [] } = this.declaration;
    this.clearedAt = Date.now();
    this.write(Object.fromEntries(this.names.map((name) => [name, files.includes(name) ? [] : null])));
  }

  /** Writes into the fields, of which nobody knows yet whether they lack something. */
  protected write(values: Model) {
    this.isTold = false;
    this.page.fill(values);
    for (const [name, value] of Object.entries(values)) {
      const { formControl, props } = this.formService.getField(name, this.page.fields()) ?? {};
      // the request may go out before the form is drawn anew
      if (props) props.required = false;
      formControl?.reset(value);
    }
  }

  /** Removes a row after a question. One of a returned request is deleted when the correction is sent. */
  async remove(row: Model): Promise<void> {
    const { key, cells, texts, narrow } = this.declaration;
    const title = 'forms.notifications.submit.removeItemMessageTitle';
    const question = { confirm: true, subject: nameOf(row, cells), narrow };
    if ((await this.dialogs.message(title, texts.remove, question)) !== 'onConfirm') return;
    this.page.fill({ [key]: this.rows.filter((other) => other !== row) });
    tellEntry(this.element);
  }

  /** The rows that were read, and are not in the list any more: by their identifiers. */
  takenOut(): string[] {
    const kept = this.rows.filter((row) => this.isStored(row)).map(({ id }) => id);
    return this.stored.map(({ id }) => id).filter((id) => !kept.includes(id));
  }

  private get stored(): Model[] {
    return this.page.drawn[this.declaration.key] ?? [];
  }

  protected isStored(row: Model): boolean {
    return this.stored.includes(row);
  }

  /** Why the request cannot be sent with these rows; the person is led to the fields of the next one. */
  objection(): string | undefined {
    const { least, most = Infinity, stays, texts } = this.declaration;
    if (stays?.(this.page.state(), this.page.model())) return undefined;
    const count = this.rows.length + Number(this.holdsAnother);
    if (count >= least && (texts.full || count <= most)) return undefined;
    this.lead(this.rows[0]);
    return texts.count;
  }

  /** The rows as the request brings them: what was chosen in them goes by its value. */
  sent(): Model[] {
    const names = Object.keys(this.declaration.cells);
    return this.rows.map((row) => ({ ...row, ...Object.fromEntries(names.map((name) => [name, valueOf(row[name])])) }));
  }

  /** What a field holds: a text that says something, the chosen item of a wheel or a list, or files. */
  private valueOf(name: string): unknown {
    const value = this.page.model()[name];
    if (Array.isArray(value)) return value.length ? value : undefined;
    if (!String(valueOf(value) ?? '').trim()) return undefined;
    return this.page.choicesOf(name)?.find((item: OptionItem) => String(item.value) === String(value)) ?? value;
  }

  protected say(key: string) {
    this.commonService.showMessageBar(this.translate.instant(key));
  }
}
