import { ElementRef, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Observable } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { dispatchInputEvent } from '../../common/navigation/unsaved-forms';
import { getOptionValue } from '../../forms/option-lists.service';
import { Condition, FormDefinition, FormField, htmlText, Model, row } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { FieldFocusService } from '../../forms/field-focus.service';
import type { FormPage } from './form-page';
import { getComparisonKey } from './request-data';
import type { RequestMode } from './request-config';

/** What a cell of a row says. It may hold a number. */
export const getCellText = (value: Model | string | number | undefined) =>
  String((typeof value === 'object' ? value?.['label'] : value) || '');

/** Tells a row from the others: by what its first two cells say. */
export const getRowName = (row: Model, cells: Record<string, string>): string =>
  Object.keys(cells)
    .slice(0, 2)
    .map((key) => getCellText(row[key]))
    .filter(Boolean)
    .join(' – ');

const rowIds = new WeakMap<Model, string>();
let lastRowNumber = 0;

/** Names a row on the page. */
export function getRowId(row: Model): string {
  if (!rowIds.has(row)) rowIds.set(row, `row-${++lastRowNumber}`);
  return rowIds.get(row)!;
}

/** The key of what is said about a row that somebody has added. */
export const ROW_ADDED = 'forms.validations.itemWasSuccessfulyAdded';

export interface RowListConfig {
  /** The list in the model. */
  key: string;
  /** The key of its title, unless the page shows that itself. */
  titleKey?: string;
  /** The fields in which the next row is typed, and the captions under which the table shows them. */
  columns: Record<string, string>;
  /** The fields for the files that a row brings. */
  fileFields?: readonly string[];
  /** Those of the fields that may stay empty. */
  optionalFields?: readonly string[];
  /** Those whose own checks keep a row from being added; all, unless they are listed. A refused entry does so in any field. */
  validatedFields?: readonly string[];
  minRows: number;
  maxRows?: number;
  /** Whether nobody can add a row now: those that are there are enough then. */
  isFixed?: Condition;
  /**
   * The keys of its messages: a row lacks something, there are too few or too many rows, remove this row? `full` stands in
   * the place of the fields once there are `most` rows, and stored rows are never too many then; with `repeated` no row
   * can be added twice; `invalid` speaks where a field's own words are not enough.
   */
  messages: { incomplete: string; count: string; remove: string; full?: string; duplicate?: string; invalid?: string };
  /** The question before a row is removed is a small one. */
  hasSmallDialog?: boolean;
  /** Whether a row that is added now counts as new at the back office. */
  isNew?: (mode: RequestMode) => boolean;
  /** Deletes a stored row from a returned request. */
  deleteStoredRow: (id: string) => Observable<unknown>;
}

/** Rows that belong to a request: board members, sponsors, employees. They are typed, listed and removed one by one. */
export class RowList {
  protected readonly commonService = inject(CommonService);
  protected readonly formService = inject(FormService);
  private readonly dialogs = inject(DialogService);
  private readonly fieldFocus = inject(FieldFocusService);
  private readonly translate = inject(TranslateService);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;
  private nextRowId = 0;
  /** Somebody has heard what his row lacks: its fields say so until it is whole, or until nothing is left of it. */
  private hasShownErrors = false;
  private clearedAt = -Infinity;

  constructor(
    protected readonly page: FormPage,
    readonly config: RowListConfig,
  ) {
    page.rowLists.push(this);
  }

  get rows(): Model[] {
    return this.page.model()[this.config.key] ?? [];
  }

  get isEditable(): boolean {
    return !this.page.isReadOnly();
  }

  /** Whether there is no place for another row. */
  protected get isFull(): boolean {
    return this.isEditable && this.rows.length >= (this.config.maxRows ?? Infinity);
  }

  /** Whether something stands in the fields. */
  get hasInput(): boolean {
    return this.isEditable && Object.values(this.getInput()).some((value) => value !== null);
  }

  /** The fields in which a row is typed. */
  get fieldKeys(): string[] {
    const { columns, fileFields = [] } = this.config;
    return [...Object.keys(columns), ...fileFields];
  }

  /**
   * Prepares the fields of a form. A row cannot do without them, but the request can be sent while they are empty. A list
   * that is full closes them, and its title asks for nothing any more.
   */
  prepareFields(fields: FormDefinition) {
    const { optionalFields = [], messages } = this.config;
    const { fieldKeys } = this;
    for (const name of fieldKeys) {
      const field = this.formService.getField(name, fields);
      if (!field) continue;
      const starred = !optionalFields.includes(name);
      Object.assign(field.props!, { required: false, requiredInRow: starred });
      if (starred)
        field.expressions = { ...field.expressions, 'props.required': () => this.hasShownErrors && this.hasInput };
    }
    const siblings = fields.find(({ fieldGroup }) => fieldGroup?.some(({ key }) => key === fieldKeys[0]))?.fieldGroup;
    if (!siblings) return;
    const isInputField = ({ key, type }: FormField) => type === 'button' || fieldKeys.includes(String(key));
    const inputFields = siblings.filter(isInputField);
    const otherFields = siblings.filter((one) => !isInputField(one));
    const position = siblings.indexOf(inputFields[0]);
    const titleField = otherFields[position - 1];
    if (titleField) titleField.expressions = { ...titleField.expressions, 'props.isAnswered': () => this.isFull };
    const getFullMessage = () => this.translate.instant(messages.full ?? messages.count);
    otherFields.splice(
      position,
      0,
      row(inputFields, { hide: () => this.isFull }),
      htmlText(getFullMessage, { hide: () => !this.isFull }),
    );
    siblings.splice(0, siblings.length, ...otherFields);
  }

  /** Adds what has been typed, and leads to the next row. */
  addRow() {
    const { duplicate } = this.config.messages;
    // the second one of two quick taps
    if (!this.hasInput && Date.now() - this.clearedAt < 500) return;
    const newRow = this.getValidRow();
    if (!newRow) return;
    if (duplicate && this.containsRow(newRow)) return this.showMessage(duplicate);
    this.focusNextRow(this.insertRow(newRow));
    this.showMessage(ROW_ADDED);
  }

  /** Whether what still stands in the fields can go along with the request. It stays there, and the person hears what it lacks. */
  isInputComplete(): boolean {
    return !this.hasInput || this.containsRow(this.getInput()) || !!this.getValidRow();
  }

  /** Moves a whole row out of the fields into the list. */
  commitInput() {
    if (!this.hasInput) return;
    const row = this.getInput();
    if (this.containsRow(row)) this.clearFields();
    else this.insertRow(row);
  }

  /** Whether the fields hold one row more than the list. */
  protected get hasPendingRow(): boolean {
    return this.hasInput && !this.containsRow(this.getInput());
  }

  /** Puts a typed row into the list. */
  protected insertRow(newRow: Model): Model {
    const { key, isNew } = this.config;
    const addedRow = { id: this.nextRowId++, ...newRow, isNew: isNew?.(this.page.mode()) ?? true };
    this.page.patchModel({ [key]: [...this.rows, addedRow] });
    this.clearFields();
    return addedRow;
  }

  /** Leads to the fields of the next row; where they are closed, to one that is there. */
  private focusNextRow(row: Model) {
    if (this.isFull) this.focusRow(row);
    else this.page.focusField(this.fieldKeys[0]);
  }

  protected focusRow(row: Model) {
    this.fieldFocus.focusField(() => ({ id: getRowId(row) }));
  }

  /** What the fields for a row hold. */
  private getInput(): Model {
    return Object.fromEntries(this.fieldKeys.map((name) => [name, this.getFieldValue(name) ?? null]));
  }

  /** The first field that a row cannot do without, and that is empty. */
  protected findMissingField(row: Model): string | undefined {
    const { optionalFields = [] } = this.config;
    return Object.keys(row).find(
      (name) => row[name] === null && !optionalFields.includes(name) && !this.isFieldDisabled(name),
    );
  }

  /** What nobody can fill in may be missing. */
  protected isFieldDisabled(name: string): boolean {
    return !!this.formService.getField(name, this.page.fields())?.props?.disabled;
  }

  private containsRow(row: Model): boolean {
    return this.rows.some((other) =>
      Object.keys(row).every((name) => getComparisonKey(other[name]) === getComparisonKey(row[name])),
    );
  }

  /** The next row; nothing when the fields make none yet. */
  protected getValidRow(checked = this.config.validatedFields ?? Object.keys(this.config.columns)): Model | undefined {
    const { messages } = this.config;
    const row = this.getInput();
    const missingField = this.findMissingField(row);
    const isInvalid = (name: string) => {
      const control = this.page.form().get(name);
      return !!control?.invalid && (checked.includes(name) || control.hasError('rejectedInput'));
    };
    const invalidField = missingField ?? this.fieldKeys.find(isInvalid);
    if (!invalidField) return row;
    if (missingField) this.showMissingFields();
    else if (messages.invalid) this.showMessage(messages.invalid);
    this.page.focusField(invalidField);
    return undefined;
  }

  /** Says that the row lacks something. Each field that is missing says it, too. */
  private showMissingFields() {
    this.showMessage(this.config.messages.incomplete);
    if (!this.hasInput) return;
    this.hasShownErrors = true;
    this.fieldKeys.forEach((name) => this.page.form().get(name)?.markAsTouched());
    this.page.patchModel({});
  }

  /** Empties the fields for the next row. */
  clearFields() {
    const { fileFields = [] } = this.config;
    this.clearedAt = Date.now();
    this.resetFields(Object.fromEntries(this.fieldKeys.map((name) => [name, fileFields.includes(name) ? [] : null])));
  }

  /** Writes into the fields, of which nobody knows yet whether they lack something. */
  protected resetFields(values: Model) {
    this.hasShownErrors = false;
    this.page.patchModel(values);
    for (const [name, value] of Object.entries(values)) {
      const { formControl, props } = this.formService.getField(name, this.page.fields()) ?? {};
      // the request may go out before the form is drawn anew
      if (props) props.required = false;
      formControl?.reset(value);
    }
  }

  /** Removes a row after a question. One of a returned request is deleted when the correction is sent. */
  async removeRow(row: Model): Promise<void> {
    const { key, columns, messages, hasSmallDialog } = this.config;
    const title = 'forms.notifications.submit.removeItemMessageTitle';
    const dialogOptions = { confirm: true, subject: getRowName(row, columns), isNarrow: hasSmallDialog };
    if ((await this.dialogs.showMessage(title, messages.remove, dialogOptions)) !== 'onConfirm') return;
    this.page.patchModel({ [key]: this.rows.filter((other) => other !== row) });
    dispatchInputEvent(this.element);
  }

  /** The rows that were read, and are not in the list any more: by their identifiers. */
  getRemovedIds(): string[] {
    const remainingIds = this.rows.filter((row) => this.isStoredRow(row)).map(({ id }) => id);
    return this.storedRows.map(({ id }) => id).filter((id) => !remainingIds.includes(id));
  }

  private get storedRows(): Model[] {
    return this.page.initialModel[this.config.key] ?? [];
  }

  protected isStoredRow(row: Model): boolean {
    return this.storedRows.includes(row);
  }

  /** Why the request cannot be sent with these rows; the person is led to the fields of the next one. */
  getCountError(): string | undefined {
    const { minRows, maxRows = Infinity, isFixed, messages } = this.config;
    if (isFixed?.(this.page.state(), this.page.model())) return undefined;
    const count = this.rows.length + Number(this.hasPendingRow);
    if (count >= minRows && (messages.full || count <= maxRows)) return undefined;
    this.focusNextRow(this.rows[0]);
    return messages.count;
  }

  /** The rows as the request brings them: what was chosen in them goes by its value. */
  toBody(): Model[] {
    const names = Object.keys(this.config.columns);
    return this.rows.map((row) => ({
      ...row,
      ...Object.fromEntries(names.map((name) => [name, getOptionValue(row[name])])),
    }));
  }

  /** What a field holds: a text that says something, the chosen item of a wheel or a list, or files. */
  private getFieldValue(name: string): unknown {
    const value = this.page.model()[name];
    if (Array.isArray(value)) return value.length ? value : undefined;
    if (!String(getOptionValue(value) ?? '').trim()) return undefined;
    return this.page.getOptions(name)?.find((item: OptionItem) => String(item.value) === String(value)) ?? value;
  }

  protected showMessage(key: string) {
    this.commonService.showMessageBar(this.translate.instant(key));
  }
}
