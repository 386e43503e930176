import { ElementRef, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Observable } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { getOptionValue } from '../../forms/option-lists.service';
import { Condition, FormDefinition, FormField, htmlText, Model, row } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { FieldFocusService } from '../../forms/field-focus.service';
import type { FormPage } from './form-page';
import { getComparisonKey } from './request-data';
import type { RequestMode } from './request-config';

/** Returns the text of a table cell. */
export const getCellText = (value: Model | string | number | undefined) =>
  String((typeof value === 'object' ? value?.['label'] : value) || '');

/** Returns the texts of the first two columns, which identify a row in dialogs and button labels. */
export const getRowName = (row: Model, columns: Record<string, string>): string =>
  Object.keys(columns)
    .slice(0, 2)
    .map((key) => getCellText(row[key]))
    .filter(Boolean)
    .join(' – ');

const rowIds = new WeakMap<Model, string>();
let lastRowNumber = 0;

/** Returns a unique HTML element ID for a row. */
export function getRowId(row: Model): string {
  if (!rowIds.has(row)) rowIds.set(row, `row-${++lastRowNumber}`);
  return rowIds.get(row)!;
}

/** Translation key of the message that appears after the user has added a row. */
export const ROW_ADDED = 'forms.validations.itemWasSuccessfulyAdded';

/** Milliseconds after adding a row during which another tap on the "Add" button is ignored. */
const DOUBLE_TAP_INTERVAL = 500;

export interface RowListConfig {
  /** Key of this list in the form data. */
  key: string;
  /** Translation key of the title above the rows. Undefined if the form has its own title. */
  titleKey?: string;
  /** Keys of the input fields for a new row, each with the translation key of its column header. */
  columns: Record<string, string>;
  /** Keys of the form fields in which the user uploads files for a new row. */
  fileFields?: readonly string[];
  /** Keys of the input fields that the user can leave empty. */
  optionalFields?: readonly string[];
  /** Keys of the input fields that must be valid before the user can add a row. By default, these are all columns. */
  validatedFields?: readonly string[];
  minRows: number;
  maxRows?: number;
  /** Whether the number of rows is fixed, so that the user cannot add rows. */
  isFixed?: Condition;
  /** Translation keys of the messages. */
  messages: {
    incomplete: string;
    /** Message if the list has too few or too many rows. */
    count: string;
    remove: string;
    /** Message that replaces the input fields if the list is full. */
    full?: string;
    /** Message if the user adds the same row twice. If undefined, the list accepts duplicate rows. */
    duplicate?: string;
    invalid?: string;
  };
  /** Whether the dialog that confirms the removal of a row is narrow. */
  hasNarrowDialog?: boolean;
  /** Returns the value of `isNew` for added rows in the request body. By default, this is `true`. */
  isNew?: (mode: RequestMode) => boolean;
  /** Deletes a row of the submitted request in the back office. */
  deleteStoredRow: (id: string) => Observable<unknown>;
}

/** List in a request form to which the user adds rows, such as board members. They fill in one row at a time. */
export class RowList {
  protected readonly commonService = inject(CommonService);
  protected readonly formService = inject(FormService);
  private readonly dialogs = inject(DialogService);
  private readonly fieldFocus = inject(FieldFocusService);
  private readonly translate = inject(TranslateService);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;
  private nextRowId = 0;
  /** Whether the user has tried to add an incomplete row. Its empty fields then show validation errors. */
  private hasShownErrors = false;
  private inputClearedAt = -Infinity;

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

  /** Whether the list has reached its maximum number of rows. */
  protected get isFull(): boolean {
    return this.isEditable && this.rows.length >= (this.config.maxRows ?? Infinity);
  }

  /** Whether the user has entered something in the input fields for a new row. */
  get hasInputForNewRow(): boolean {
    return this.isEditable && Object.values(this.getEnteredRow()).some((value) => value !== null);
  }

  /** Keys of all input fields for a new row, including file fields. */
  get inputFieldKeys(): string[] {
    const { columns, fileFields = [] } = this.config;
    return [...Object.keys(columns), ...fileFields];
  }

  /**
   * Makes the input fields for a new row optional while all of them are empty, so that the user can submit the form
   * without a new row.
   */
  prepareInputFields(fields: FormDefinition) {
    const { optionalFields = [] } = this.config;
    for (const key of this.inputFieldKeys) {
      const field = this.formService.getField(key, fields);
      if (!field) continue;
      const isRequired = !optionalFields.includes(key);
      Object.assign(field.props!, { required: false, requiredInRow: isRequired });
      if (isRequired)
        field.expressions = {
          ...field.expressions,
          'props.required': () => this.hasShownErrors && this.hasInputForNewRow,
        };
    }
    this.hideInputFieldsWhenListIsFull(fields);
  }

  /** Hides the input fields when the list is full, and shows a message instead. */
  private hideInputFieldsWhenListIsFull(fields: FormDefinition) {
    const group = fields.find(({ fieldGroup }) => fieldGroup?.some(({ key }) => key === this.inputFieldKeys[0]));
    if (!group?.fieldGroup) return;
    const isInputField = ({ key, type }: FormField) => type === 'button' || this.inputFieldKeys.includes(String(key));
    const isOtherField = (field: FormField) => !isInputField(field);
    const firstInputIndex = group.fieldGroup.findIndex(isInputField);
    const fieldsBefore = group.fieldGroup.slice(0, firstInputIndex);
    const fieldsAfter = group.fieldGroup.slice(firstInputIndex).filter(isOtherField);
    const inputRow = row(group.fieldGroup.filter(isInputField), { hide: () => this.isFull });
    group.fieldGroup = [...fieldsBefore, inputRow, this.createListFullMessage(), ...fieldsAfter];

    // Hides the number of missing rows in the title when the list is full.
    const titleField = fieldsBefore.at(-1);
    if (titleField) titleField.expressions = { ...titleField.expressions, 'props.isAnswered': () => this.isFull };
  }

  private createListFullMessage(): FormField {
    const { messages } = this.config;
    const getMessage = () => this.translate.instant(messages.full ?? messages.count);
    return htmlText(getMessage, { hide: () => !this.isFull });
  }

  /** Adds the row that the user has entered to the list, and clears the input fields for the next row. */
  addEnteredRow() {
    const { duplicate } = this.config.messages;
    const isDoubleTap = !this.hasInputForNewRow && Date.now() - this.inputClearedAt < DOUBLE_TAP_INTERVAL;
    if (isDoubleTap) return;
    const newRow = this.getValidRowOrShowError();
    if (!newRow) return;
    if (duplicate && this.containsRow(newRow)) return this.showMessageBar(duplicate);
    const addedRow = this.insertRow(newRow);
    this.focusFirstInputField(addedRow);
    this.showMessageBar(ROW_ADDED);
  }

  /** Whether the input fields are empty or contain a complete row. If not, shows an error. */
  validateInputFields(): boolean {
    if (!this.hasInputForNewRow || this.containsRow(this.getEnteredRow())) return true;
    return !!this.getValidRowOrShowError();
  }

  /** Adds the entered row on submit, because the user may not have tapped the "Add" button. */
  addEnteredRowOnSubmit() {
    if (!this.hasInputForNewRow) return;
    const row = this.getEnteredRow();
    if (this.containsRow(row)) this.clearInputFields();
    else this.insertRow(row);
  }

  /** Whether the user has entered a row, but not added it to the list yet. */
  protected get hasEnteredNewRow(): boolean {
    return this.hasInputForNewRow && !this.containsRow(this.getEnteredRow());
  }

  /** Adds a row to the list and clears the input fields. */
  protected insertRow(newRow: Model): Model {
    const { key, isNew } = this.config;
    const addedRow = { id: this.nextRowId++, ...newRow, isNew: isNew?.(this.page.mode()) ?? true };
    this.page.patchModel({ [key]: [...this.rows, addedRow] });
    this.clearInputFields();
    return addedRow;
  }

  /**
   * Focuses the first input field, so that the user can enter the next row. If the list is full, focuses `rowToFocusIfFull`
   * instead.
   */
  private focusFirstInputField(rowToFocusIfFull: Model) {
    if (this.isFull) this.focusRow(rowToFocusIfFull);
    else this.page.focusField(this.inputFieldKeys[0]);
  }

  protected focusRow(row: Model) {
    this.fieldFocus.focusField(() => ({ id: getRowId(row) }));
  }

  /** Returns the row that the user has entered. Empty input fields are null. */
  private getEnteredRow(): Model {
    return Object.fromEntries(this.inputFieldKeys.map((key) => [key, this.getInputValue(key) ?? null]));
  }

  /** Returns the key of the first input field that the user must still fill in. Undefined if the row is complete. */
  protected findEmptyRequiredField(row: Model): string | undefined {
    const { optionalFields = [] } = this.config;
    const isMissing = (key: string) => row[key] === null && !optionalFields.includes(key) && !this.isFieldDisabled(key);
    return Object.keys(row).find(isMissing);
  }

  protected isFieldDisabled(fieldKey: string): boolean {
    return !!this.formService.getField(fieldKey, this.page.fields())?.props?.disabled;
  }

  private containsRow(row: Model): boolean {
    const isSameRow = (listedRow: Model) =>
      Object.keys(row).every((key) => getComparisonKey(listedRow[key]) === getComparisonKey(row[key]));
    return this.rows.some(isSameRow);
  }

  /**
   * Returns the row that the user has entered. If it is incomplete or invalid, shows an error and returns undefined.
   */
  protected getValidRowOrShowError(
    validatedFields = this.config.validatedFields ?? Object.keys(this.config.columns),
  ): Model | undefined {
    const row = this.getEnteredRow();
    const missingField = this.findEmptyRequiredField(row);
    if (missingField) {
      this.showMissingFieldErrors();
      this.page.focusField(missingField);
      return undefined;
    }
    const preventsAdding = (key: string) => {
      const control = this.page.form().get(key);
      return !!control?.invalid && (validatedFields.includes(key) || control.hasError('rejectedInput'));
    };
    const invalidField = this.inputFieldKeys.find(preventsAdding);
    if (!invalidField) return row;
    if (this.config.messages.invalid) this.showMessageBar(this.config.messages.invalid);
    this.page.focusField(invalidField);
    return undefined;
  }

  /** Shows a message that the entered row is incomplete, and marks its empty fields. */
  private showMissingFieldErrors() {
    this.showMessageBar(this.config.messages.incomplete);
    if (!this.hasInputForNewRow) return;
    this.hasShownErrors = true;
    for (const key of this.inputFieldKeys) this.page.form().get(key)?.markAsTouched();
    // Updates the form, so that the empty fields show their validation errors.
    this.page.patchModel({});
  }

  clearInputFields() {
    const { fileFields = [] } = this.config;
    this.inputClearedAt = Date.now();
    const emptyValues: Model = {};
    for (const key of this.inputFieldKeys) emptyValues[key] = fileFields.includes(key) ? [] : null;
    this.setInputFieldValues(emptyValues);
  }

  /** Changes the values of the input fields and removes their validation errors. */
  protected setInputFieldValues(values: Model) {
    this.hasShownErrors = false;
    this.page.patchModel(values);
    for (const [key, value] of Object.entries(values)) {
      const { formControl, props } = this.formService.getField(key, this.page.fields()) ?? {};
      // Formly updates `required` later, but the user may submit the form before that.
      if (props) props.required = false;
      formControl?.reset(value);
    }
  }

  /**
   * Asks for confirmation and removes a row from the form. The back office deletes the row only when the user submits
   * the form.
   */
  async removeRowAfterConfirmation(row: Model): Promise<void> {
    const { key, columns, messages, hasNarrowDialog } = this.config;
    const title = 'forms.notifications.submit.removeItemMessageTitle';
    const dialogOptions = { confirm: true, subject: getRowName(row, columns), isNarrow: hasNarrowDialog };
    const result = await this.dialogs.showMessage(title, messages.remove, dialogOptions);
    if (result !== 'onConfirm') return;
    this.page.patchModel({ [key]: this.rows.filter((other) => other !== row) });
    dispatchInputEvent(this.element);
  }

  /** Returns the IDs of rows that the user has removed from the submitted request. */
  getRemovedRowIds(): string[] {
    const remainingIds = this.rows.filter((row) => this.isStoredRow(row)).map(({ id }) => id);
    return this.initialRows.map(({ id }) => id).filter((id) => !remainingIds.includes(id));
  }

  private get initialRows(): Model[] {
    return this.page.initialModel[this.config.key] ?? [];
  }

  protected isStoredRow(row: Model): boolean {
    return this.initialRows.includes(row);
  }

  /**
   * Returns the translation key of an error if the list has too few or too many rows. Undefined if the number is valid.
   */
  getRowCountErrorKey(): string | undefined {
    const { minRows, maxRows = Infinity, isFixed, messages } = this.config;
    if (isFixed?.(this.page.state(), this.page.model())) return undefined;
    // Counts the entered row, too, because the submit adds it to the list.
    const rowCount = this.hasEnteredNewRow ? this.rows.length + 1 : this.rows.length;
    const hasTooFewRows = rowCount < minRows;
    const hasTooManyRows = rowCount > maxRows && !messages.full;
    if (!hasTooFewRows && !hasTooManyRows) return undefined;
    this.focusFirstInputField(this.rows[0]);
    return messages.count;
  }

  /** Converts the rows into the format that the API expects. */
  toRequestBody(): Model[] {
    return this.rows.map((row) => {
      const serializedRow = { ...row };
      for (const key of Object.keys(this.config.columns)) serializedRow[key] = getOptionValue(row[key]);
      return serializedRow;
    });
  }

  /** Returns the value of an input field. For a dropdown, this is the selected option. */
  private getInputValue(fieldKey: string): unknown {
    const value = this.page.model()[fieldKey];
    if (Array.isArray(value)) return value.length ? value : undefined;
    const isBlank = !String(getOptionValue(value) ?? '').trim();
    if (isBlank) return undefined;
    const selectedOption = this.page.getOptions(fieldKey)?.find((option) => String(option.value) === String(value));
    return selectedOption ?? value;
  }

  protected showMessageBar(messageKey: string) {
    this.commonService.showMessageBar(this.translate.instant(messageKey));
  }
}
