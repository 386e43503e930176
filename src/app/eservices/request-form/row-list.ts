import { ElementRef, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Observable } from 'rxjs';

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

/** Interval in milliseconds in which a second tap on the add button is ignored. */
const DOUBLE_TAP_INTERVAL = 500;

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

  /** Prepares the fields for a new row. They are required for the row, but not for the submit of the request. */
  prepareFields(fields: FormDefinition) {
    const { optionalFields = [] } = this.config;
    for (const key of this.fieldKeys) {
      const field = this.formService.getField(key, fields);
      if (!field) continue;
      const isRequired = !optionalFields.includes(key);
      Object.assign(field.props!, { required: false, requiredInRow: isRequired });
      if (isRequired)
        field.expressions = { ...field.expressions, 'props.required': () => this.hasShownErrors && this.hasInput };
    }
    this.hideFieldsWhenFull(fields);
  }

  /** Shows a message instead of the fields for a new row when the list is full. */
  private hideFieldsWhenFull(fields: FormDefinition) {
    const { fieldKeys } = this;
    const { messages } = this.config;
    const siblings = fields.find(({ fieldGroup }) => fieldGroup?.some(({ key }) => key === fieldKeys[0]))?.fieldGroup;
    if (!siblings) return;
    const isInputField = ({ key, type }: FormField) => type === 'button' || fieldKeys.includes(String(key));
    const inputFields = siblings.filter(isInputField);
    const otherFields = siblings.filter((field) => !isInputField(field));
    const position = siblings.indexOf(inputFields[0]);
    const titleField = otherFields[position - 1];
    if (titleField) titleField.expressions = { ...titleField.expressions, 'props.isAnswered': () => this.isFull };
    const inputRow = row(inputFields, { hide: () => this.isFull });
    const getFullMessage = () => this.translate.instant(messages.full ?? messages.count);
    const fullMessage = htmlText(getFullMessage, { hide: () => !this.isFull });
    otherFields.splice(position, 0, inputRow, fullMessage);

    siblings.splice(0, siblings.length, ...otherFields);
  }

  /** Adds the row that the user has filled in, and focuses the first field of the next one. */
  addRow() {
    const { duplicate } = this.config.messages;
    const isDoubleTap = !this.hasInput && Date.now() - this.clearedAt < DOUBLE_TAP_INTERVAL;
    if (isDoubleTap) return;
    const newRow = this.getValidRow();
    if (!newRow) return;
    if (duplicate && this.containsRow(newRow)) return this.showMessage(duplicate);
    const addedRow = this.insertRow(newRow);
    this.focusNextRow(addedRow);
    this.showMessage(ROW_ADDED);
  }

  /** Whether the request can be submitted with the values in the fields for a new row. Shows an error if not. */
  isInputComplete(): boolean {
    if (!this.hasInput || this.containsRow(this.getInput())) return true;
    return !!this.getValidRow();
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

  /** Returns the key of the first required field that is empty. Disabled fields may be empty, because the user cannot change them. */
  protected findMissingField(row: Model): string | undefined {
    const { optionalFields = [] } = this.config;
    const isMissing = (key: string) => row[key] === null && !optionalFields.includes(key) && !this.isFieldDisabled(key);
    return Object.keys(row).find(isMissing);
  }

  protected isFieldDisabled(key: string): boolean {
    return !!this.formService.getField(key, this.page.fields())?.props?.disabled;
  }

  private containsRow(row: Model): boolean {
    const isSameRow = (other: Model) =>
      Object.keys(row).every((key) => getComparisonKey(other[key]) === getComparisonKey(row[key]));
    return this.rows.some(isSameRow);
  }

  /** Returns the row that the user has filled in. If it is incomplete or invalid, shows an error and returns undefined. */
  protected getValidRow(
    validatedFields = this.config.validatedFields ?? Object.keys(this.config.columns),
  ): Model | undefined {
    const row = this.getInput();
    const missingField = this.findMissingField(row);
    if (missingField) {
      this.showMissingFields();
      this.page.focusField(missingField);
      return undefined;
    }
    const isInvalid = (key: string) => {
      const control = this.page.form().get(key);
      return !!control?.invalid && (validatedFields.includes(key) || control.hasError('rejectedInput'));
    };
    const invalidField = this.fieldKeys.find(isInvalid);
    if (!invalidField) return row;
    if (this.config.messages.invalid) this.showMessage(this.config.messages.invalid);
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

  /** Clears the fields for the next row. */
  clearFields() {
    const { fileFields = [] } = this.config;
    this.clearedAt = Date.now();
    const emptyValues: Model = {};
    for (const key of this.fieldKeys) emptyValues[key] = fileFields.includes(key) ? [] : null;
    this.resetFields(emptyValues);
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

  /** Removes a row if the user confirms. The stored row of a returned request is deleted when the user submits the correction. */
  async removeRow(row: Model): Promise<void> {
    const { key, columns, messages, hasSmallDialog } = this.config;
    const title = 'forms.notifications.submit.removeItemMessageTitle';
    const dialogOptions = { confirm: true, subject: getRowName(row, columns), isNarrow: hasSmallDialog };
    const result = await this.dialogs.showMessage(title, messages.remove, dialogOptions);
    if (result !== 'onConfirm') return;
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

  /** Returns the message if the request has too few or too many rows, and focuses the place where the user can change that. */
  getCountError(): string | undefined {
    const { minRows, maxRows = Infinity, isFixed, messages } = this.config;
    if (isFixed?.(this.page.state(), this.page.model())) return undefined;
    const count = this.rows.length + Number(this.hasPendingRow);
    const hasTooFewRows = count < minRows;
    const hasTooManyRows = count > maxRows && !messages.full;
    if (!hasTooFewRows && !hasTooManyRows) return undefined;
    this.focusNextRow(this.rows[0]);
    return messages.count;
  }

  /** Returns the rows for the request body, with the values of selected options instead of the options. */
  toBody(): Model[] {
    return this.rows.map((row) => {
      const serializedRow = { ...row };
      for (const key of Object.keys(this.config.columns)) serializedRow[key] = getOptionValue(row[key]);
      return serializedRow;
    });
  }

  /** Returns the value of a field, with the whole option if one is selected. Undefined if the field is empty or blank. */
  private getFieldValue(key: string): unknown {
    const value = this.page.model()[key];
    if (Array.isArray(value)) return value.length ? value : undefined;
    const isBlank = !String(getOptionValue(value) ?? '').trim();
    if (isBlank) return undefined;
    const selectedOption = this.page.getOptions(key)?.find((option) => String(option.value) === String(value));
    return selectedOption ?? value;
  }

  protected showMessage(key: string) {
    this.commonService.showMessageBar(this.translate.instant(key));
  }
}
