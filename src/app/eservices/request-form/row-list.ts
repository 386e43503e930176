import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { defer, Observable } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { valueOf } from '../../forms/choice-lists.service';
import { Condition, Definition, Model } from '../../forms/definition';
import { FormService } from '../../forms/form.service';
import type { Mode } from './request-declaration';
import type { RequestPage } from './request-page';

/** What a cell of a row says. */
export const textOf = (value: Model | string | undefined) => (typeof value === 'object' ? value?.['label'] : value);

/** Tells a row from the others: by what its first two cells say. */
export const nameOf = (row: Model, cells: Record<string, string>): string =>
  Object.keys(cells)
    .slice(0, 2)
    .map((key) => textOf(row[key]))
    .filter(Boolean)
    .join(' – ');

export interface RowListDeclaration {
  /** The list in the model. */
  key: string;
  /** The key of its title, unless the page shows that itself. */
  caption?: string;
  /** The fields in which the next row is typed, and the captions under which the table shows them. */
  cells: Record<string, string>;
  /** Those of the fields that may stay empty. */
  optional?: readonly string[];
  /** Those whose own checks keep a row from being added; all, unless they are listed. */
  checked?: readonly string[];
  least: number;
  most?: number;
  /** Whether nobody can add a row now: those that are there are enough then. */
  stays?: Condition;
  /**
   * The keys of its messages: a row lacks something, there are too few or too many rows, remove this row? With `full`
   * nothing can be added to a full list, but stored rows are never too many; with `repeated` no row can be added twice;
   * `invalid` speaks where a field's own words are not enough.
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
  private readonly translate = inject(TranslateService);
  private count = 0;

  constructor(
    protected readonly page: RequestPage,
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

  add() {
    const { key, texts, isNew, most = Infinity } = this.declaration;
    if (texts.full && this.rows.length >= most) return this.say(texts.full);
    const typed = this.typed();
    if (!typed) return;
    if (texts.repeated && this.holds(typed)) return this.say(texts.repeated);
    const row = { id: this.count++, ...typed, isNew: isNew?.(this.page.mode()) ?? true };
    this.page.fill({ [key]: [...this.rows, row] });
    this.clear();
    this.say('forms.validations.itemWasSuccessfulyAdded');
  }

  /** Whether a whole row has been typed that is not in the list yet. */
  get isPending(): boolean {
    const { most = Infinity } = this.declaration;
    const row = this.entered();
    const isTyped = Object.values(row).some((value) => value !== null) && !this.missing(row);
    return this.editable && this.rows.length < most && isTyped && !this.holds(row);
  }

  /** A row cannot do without its fields, but the request can be sent while they are empty. */
  require(fields: Definition) {
    const { cells, optional = [] } = this.declaration;
    for (const name of Object.keys(cells)) {
      const { props } = this.formService.getField(name, fields) ?? {};
      if (props) Object.assign(props, { required: false, starred: !optional.includes(name) });
    }
  }

  /** What the fields for a row hold. */
  private entered(): Model {
    return Object.fromEntries(Object.keys(this.declaration.cells).map((name) => [name, this.valueOf(name) ?? null]));
  }

  /** The first field that a row cannot do without, and that is empty. */
  private missing(row: Model): string | undefined {
    const { optional = [] } = this.declaration;
    return Object.keys(row).find((name) => row[name] === null && !optional.includes(name) && !this.isLocked(name));
  }

  /** What nobody can fill in may be missing. */
  protected isLocked(name: string): boolean {
    return !!this.formService.getField(name, this.page.fields())?.props?.disabled;
  }

  private holds(row: Model): boolean {
    const text = (value: unknown) => String(valueOf(value) ?? '');
    return this.rows.some((other) => Object.keys(row).every((name) => text(other[name]) === text(row[name])));
  }

  /** Asks a field anew, as a page may have set the errors of its rows aside. */
  private isFaulty(name: string): boolean {
    const control = this.page.form().get(name);
    control?.updateValueAndValidity();
    return !!control?.invalid;
  }

  /** The next row; nothing when the fields make none yet. */
  protected typed(checked = this.declaration.checked ?? Object.keys(this.declaration.cells)): Model | undefined {
    const { texts } = this.declaration;
    const row = this.entered();
    const missing = this.missing(row);
    const faulty = missing ?? checked.find((name) => this.isFaulty(name));
    if (!faulty) return row;
    if (missing) this.say(texts.incomplete);
    else if (texts.invalid) this.say(texts.invalid);
    this.page.leadTo(faulty);
    return undefined;
  }

  /** Empties the fields for the next row. */
  clear() {
    const names = Object.keys(this.declaration.cells);
    this.page.fill(Object.fromEntries(names.map((name) => [name, null])));
    names.forEach((name) => this.page.form().get(name)?.reset());
  }

  /**
   * Removes a row after a question. A row that was read with a returned request leaves the list once the back office has
   * deleted it; meanwhile nothing can be sent.
   */
  async remove(row: Model) {
    const { key, cells, texts, narrow } = this.declaration;
    const title = 'forms.notifications.submit.removeItemMessageTitle';
    const question = { confirm: true, subject: nameOf(row, cells), narrow };
    if ((await this.dialogs.message(title, texts.remove, question)) !== 'onConfirm') return;
    if (this.page.mode() === 'correction' && this.isStored(row)) {
      const answer = await this.commonService.send(defer(() => this.declaration.delete(row['id'])));
      if (answer === undefined) return void this.dialogs.error();
    }
    this.page.fill({ [key]: this.rows.filter((other) => other !== row) });
  }

  protected isStored(row: Model): boolean {
    const stored = (this.page.stored() as Model | undefined)?.[this.declaration.key] as Model[] | undefined;
    return !!stored?.includes(row);
  }

  /** Why the request cannot be sent with these rows; the person is led to the fields of the next one. */
  objection(): string | undefined {
    const { cells, least, most = Infinity, stays, texts } = this.declaration;
    if (stays?.(this.page.state(), this.page.model())) return undefined;
    if (this.rows.length >= least && (texts.full || this.rows.length <= most)) return undefined;
    this.page.leadTo(Object.keys(cells)[0]);
    return texts.count;
  }

  /** The rows as the request brings them: what was chosen in them goes by its value. */
  sent(): Model[] {
    const names = Object.keys(this.declaration.cells);
    return this.rows.map((row) => ({ ...row, ...Object.fromEntries(names.map((name) => [name, valueOf(row[name])])) }));
  }

  /** What a field holds: a text that says something, or the chosen item of a wheel or a list. */
  private valueOf(name: string): unknown {
    const value = this.page.model()[name];
    if (!String(valueOf(value) ?? '').trim()) return undefined;
    return this.page.choicesOf(name)?.find((item: OptionItem) => String(item.value) === String(value)) ?? value;
  }

  protected say(key: string) {
    this.commonService.showMessageBar(this.translate.instant(key));
  }
}
