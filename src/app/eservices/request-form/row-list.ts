import { ElementRef, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Observable } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { getOptionValue } from '../../forms/option-lists.service';
import { Condition, FormField, htmlText, Model, row } from '../../forms/form-definition';
import { FieldFocusService } from '../../forms/field-focus.service';
import { SubmitError } from '../../forms/submit-error';
import type { FormPage } from './form-page';
import { getComparisonKey } from './request-data';

/** Returns the text of a form value. For an option, this is its label. */
export const getDisplayText = (value: Model | string | number | undefined) =>
  String((typeof value === 'object' ? value?.['label'] : value) || '');

/** Returns the texts of the first two columns, which identify a row in dialogs and button labels. */
export const getRowName = (row: Model, columns: Record<string, string>): string =>
  Object.keys(columns)
    .slice(0, 2)
    .map((key) => getDisplayText(row[key]))
    .filter(Boolean)
    .join(' – ');

/** Whether the user has selected no file or option, or has entered nothing but spaces. */
function isEmptyInput(value: unknown): boolean {
  if (Array.isArray(value)) return !value.length;
  return !String(getOptionValue(value) ?? '').trim();
}

const rowIds = new WeakMap<Model, string>();
let lastRowNumber = 0;

/** Returns a unique HTML element ID for a row. */
export function getRowId(row: Model): string {
  if (!rowIds.has(row)) rowIds.set(row, `row-${++lastRowNumber}`);
  return rowIds.get(row)!;
}

export interface RowListConfig {
  /** Key of this list in the form data. */
  key: string;
  /** Translation key of the title above the rows. Undefined if the form has its own title. */
  titleKey?: string;
  /** Keys of the input fields for a new row, each with the translation key of its column header. */
  columns: Record<string, string>;
  /** Keys of the form fields in which the user uploads files for a new row. */
  fileFields?: readonly string[];
  /** Keys of the input fields that must be valid before the user can add a row. By default, these are all columns. */
  validatedFields?: readonly string[];
  minRows: number;
  maxRows?: number;
  /** Whether the number of rows is fixed, so that the user cannot add rows. */
  isRowCountFixed?: Condition;
  /** Translation keys of the messages. */
  messages: {
    incomplete: string;
    /** Message if the list has too few rows. */
    count: string;
    remove: string;
    /** Message that replaces the input fields if the list is full. By default, this is `count`. */
    full?: string;
    /** Message if the user adds the same row twice. If undefined, the list accepts duplicate rows. */
    duplicate?: string;
    invalid?: string;
  };
  /** Whether the dialog that confirms the removal of a row is narrow. */
  hasNarrowDialog?: boolean;
  /**
   * Whether the back office expects `isNew: true` for all rows that the user adds. By default, it expects this only for
   * rows that the user adds in a correction.
   */
  marksAllAddedRowsAsNew?: true;
  /** Deletes a row of the submitted request in the back office. */
  deleteStoredRow: (id: string) => Observable<unknown>;
}

/** Why the entered row cannot be added to the list. */
interface RowError {
  /** Translation key of the message. Undefined if the field itself shows the error. */
  messageKey?: string;
  /** Key of the input field that the user must correct. */
  fieldKey?: string;
}

/** List in a request form to which the user adds rows, such as board members. They fill in one row at a time. */
export class RowList {
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  protected readonly fieldFocus = inject(FieldFocusService);
  private readonly translate = inject(TranslateService);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;

  constructor(
    protected readonly page: FormPage,
    readonly config: RowListConfig,
  ) {
    page.rowLists.push(this);
  }

  get rows(): Model[] {
    return this.page.model()[this.config.key] ?? [];
  }

  /** Rows of the stored request, including those that the user has removed from the form. */
  private get storedRows(): Model[] {
    return this.page.initialModel[this.config.key] ?? [];
  }

  protected setRows(rows: Model[]) {
    this.page.patchModel({ [this.config.key]: rows });
  }

  get isEditable(): boolean {
    return !this.page.isReadOnly();
  }

  /** Whether the list has reached its maximum number of rows. */
  protected get isFull(): boolean {
    return this.rows.length >= (this.config.maxRows ?? Infinity);
  }

  /** Keys of all input fields for a new row, including file fields. */
  get inputFieldKeys(): string[] {
    const { columns, fileFields = [] } = this.config;
    return [...Object.keys(columns), ...fileFields];
  }

  protected get inputFields(): FormField[] {
    return this.inputFieldKeys.flatMap((key) => this.page.getField(key) ?? []);
  }

  /** Whether the HTML element with this ID is an input field for a new row. */
  hasInput(elementId: string): boolean {
    return this.inputFields.some(({ id }) => id === elementId);
  }

  /** Creates the part of the form in which the user enters a new row. When the list is full, a message replaces it. */
  createInputFields(fields: FormField[]): FormField[] {
    for (const field of fields) this.requireOnlyInRow(field);
    const { full, count } = this.config.messages;
    const getMessage = () => this.translate.instant(full ?? count);
    return [row(fields, { hide: () => this.isFull }), htmlText(getMessage, { hide: () => !this.isFull })];
  }

  /** Makes an input field optional while the user has not entered anything for a new row. */
  private requireOnlyInRow({ props, expressions }: FormField) {
    const isRequired = !!props!.required;
    Object.assign(props!, { required: false, requiredInRow: isRequired });
    expressions!['props.required'] = () => isRequired && this.hasEnteredRow;
  }

  /** Whether the user has entered something in the input fields for a new row. */
  private get hasEnteredRow(): boolean {
    return Object.values(this.getEnteredRow()).some((value) => value !== null);
  }

  /** Whether the list has rows and the input fields are empty. */
  protected get hasNothingToAdd(): boolean {
    return this.rows.length > 0 && !this.hasEnteredRow;
  }

  /** Returns the row that the user has entered. Empty input fields are null. */
  private getEnteredRow(): Model {
    return Object.fromEntries(this.inputFieldKeys.map((key) => [key, this.getInputValue(key)]));
  }

  /** Returns the value of an input field, or null if the field is empty. For a picker, this is the selected option. */
  private getInputValue(fieldKey: string): unknown {
    const value = this.page.model()[fieldKey];
    if (isEmptyInput(value)) return null;
    const selectedOption = this.page.getOptions(fieldKey)?.find((option) => String(option.value) === String(value));
    return selectedOption ?? value;
  }

  /**
   * Adds the row that the user has entered to the list. Returns false and shows an error if the row is incomplete or
   * invalid. If the list has rows and the input fields are empty, only focuses the first field.
   */
  addEnteredRow(): boolean {
    // After a double tap on "Add", the row is already in the list.
    if (this.hasNothingToAdd) {
      this.focusFirstInputField();
      return false;
    }
    const newRow = this.getEnteredRow();
    const error = this.findRowError(newRow);
    if (error) this.showRowError(error);
    else this.saveRow(newRow);
    return !error;
  }

  /** Adds the entered row, if there is one. Returns false and shows an error if the row is incomplete or invalid. */
  addPendingRow(): boolean {
    if (!this.hasEnteredRow) return true;
    if (this.isDuplicate(this.getEnteredRow())) {
      // The list already contains what the user wants to submit.
      this.clearInputFields();
      return true;
    }
    return this.addEnteredRow();
  }

  /** Returns why the entered row cannot be added to the list. Undefined if the row is complete and valid. */
  private findRowError(enteredRow: Model): RowError | undefined {
    const { incomplete, invalid, duplicate } = this.config.messages;
    const missingField = this.findMissingField(enteredRow);
    if (missingField) return { messageKey: incomplete, fieldKey: missingField };
    // The input fields of the row are part of the request form, which has validated them.
    const invalidField = this.getValidatedFields().find((key) => this.page.form().get(key)?.invalid);
    if (invalidField) return { messageKey: invalid, fieldKey: invalidField };
    if (this.isDuplicate(enteredRow)) return { messageKey: duplicate };
    return undefined;
  }

  /** Returns the key of the first input field that the user must still fill in. Undefined if the row is complete. */
  protected findMissingField(row: Model): string | undefined {
    return this.inputFieldKeys.find((key) => row[key] === null && this.isRequiredInRow(key));
  }

  /** Whether a row needs a value for this input field. A disabled field can stay empty. */
  protected isRequiredInRow(fieldKey: string): boolean {
    const { requiredInRow, disabled } = this.page.getField(fieldKey)?.props ?? {};
    return !!requiredInRow && !disabled;
  }

  /** Returns the keys of the input fields that must be valid before the row can be added. */
  protected getValidatedFields(): readonly string[] {
    return this.config.validatedFields ?? Object.keys(this.config.columns);
  }

  /** Whether the list already contains a row with the same values. False if the list accepts duplicate rows. */
  private isDuplicate(row: Model): boolean {
    if (!this.config.messages.duplicate) return false;
    const isSameRow = (listedRow: Model) =>
      Object.keys(row).every((key) => getComparisonKey(listedRow[key]) === getComparisonKey(row[key]));
    return this.rows.some(isSameRow);
  }

  /** Shows why the entered row cannot be added, and focuses the field that the user must correct. */
  private showRowError({ messageKey, fieldKey }: RowError) {
    if (messageKey) this.showMessageBar(messageKey);
    if (!fieldKey) return;
    for (const key of this.inputFieldKeys) this.page.form().get(key)?.markAsTouched();
    this.page.focusField(fieldKey);
  }

  /** Adds a complete row to the list, and focuses the input fields for the next row. */
  protected saveRow(newRow: Model) {
    // `isNew` marks rows that a correction adds to a submitted request. A few lists also need it in a new request.
    const isNew = this.config.marksAllAddedRowsAsNew || this.page.mode() === 'correction';
    const addedRow = { id: this.getNextRowId(), ...newRow, isNew };
    this.setRows([...this.rows, addedRow]);
    this.clearInputFields();
    this.showMessageBar('forms.validations.itemWasSuccessfulyAdded');
    // A full list has no input fields.
    if (this.isFull) this.focusRow(addedRow);
    else this.focusFirstInputField();
  }

  private focusFirstInputField() {
    this.page.focusField(this.inputFieldKeys[0]);
  }

  /**
   * Returns the ID for an added row: a number that no other row has. Also avoids the IDs of removed rows, because
   * `getRemovedRowIds()` would not find a removed row if another row had its ID.
   */
  private getNextRowId(): number {
    const usedIds = [...this.rows, ...this.storedRows].map(({ id }) => id);
    return Math.max(-1, ...usedIds.filter((id) => typeof id === 'number')) + 1;
  }

  protected focusRow(row: Model) {
    this.fieldFocus.focusField(() => ({ id: getRowId(row) }));
  }

  /** Empties the input fields, so that the user can enter the next row. */
  clearInputFields() {
    this.makeInputFieldsOptional();
    const { fileFields = [] } = this.config;
    const emptyValues = this.inputFieldKeys.map((key) => [key, fileFields.includes(key) ? [] : null]);
    this.setInputValues(Object.fromEntries(emptyValues));
  }

  /**
   * Lets the user submit the form without another row. `requireOnlyInRow()` makes the fields required again when the user
   * enters a row. Its condition also makes them optional, but too late for a submit that follows immediately.
   */
  private makeInputFieldsOptional() {
    for (const { props } of this.inputFields) props!.required = false;
  }

  /** Shows other values in the input fields, without the validation errors of the previous values. */
  protected setInputValues(values: Model) {
    this.page.patchModel(values);
    for (const [fieldKey, value] of Object.entries(values)) this.page.getField(fieldKey)?.formControl?.reset(value);
  }

  /**
   * Asks for confirmation and removes a row from the form. The back office deletes the row only when the user submits
   * the form.
   */
  async removeRowAfterConfirmation(row: Model): Promise<void> {
    const { columns, messages, hasNarrowDialog } = this.config;
    const title = 'forms.notifications.submit.removeItemMessageTitle';
    const dialogOptions = { confirm: true, subject: getRowName(row, columns), isNarrow: hasNarrowDialog };
    const result = await this.dialogs.showMessage(title, messages.remove, dialogOptions);
    const isConfirmed = result === 'onConfirm';
    if (!isConfirmed) return;
    const removedIndex = this.rows.findIndex(({ id }) => id === row['id']);
    this.setRows(this.rows.filter(({ id }) => id !== row['id']));
    this.focusRowNextTo(removedIndex);
    // The form detects unsaved changes by input events, and the browser fires none for a removed row.
    dispatchInputEvent(this.element);
  }

  /** Focuses the row after a removed one, or else the row before it. In an empty list, focuses the first input field. */
  private focusRowNextTo(removedIndex: number) {
    const nextRow = this.rows[removedIndex] ?? this.rows[removedIndex - 1];
    if (nextRow) this.focusRow(nextRow);
    else this.focusFirstInputField();
  }

  /** Returns the IDs of rows that the user has removed from the submitted request. */
  getRemovedRowIds(): string[] {
    const remainingIds = this.rows.map(({ id }) => id);
    return this.storedRows.map(({ id }) => id).filter((id) => !remainingIds.includes(id));
  }

  /** Returns an error if the user must add more rows before they can submit the form. */
  findSubmitError(): SubmitError | undefined {
    const { minRows, isRowCountFixed, messages } = this.config;
    const canAddRows = !isRowCountFixed?.(this.page.state(), this.page.model());
    const needsMoreRows = canAddRows && this.rows.length < minRows;
    return needsMoreRows ? { messageKey: messages.count, field: this.inputFields[0] } : undefined;
  }

  /** Returns the rows for the request body. Replaces selected options by their values. */
  toRequestBody(): Model[] {
    return this.rows.map((row) => {
      const serializedRow = { ...row };
      for (const key of Object.keys(this.config.columns)) serializedRow[key] = getOptionValue(row[key]);
      return serializedRow;
    });
  }

  protected showMessageBar(messageKey: string) {
    this.commonService.showMessageBar(this.translate.instant(messageKey));
  }
}
