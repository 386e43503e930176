import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { concat, defer, last, Observable, of } from 'rxjs';
import { DocumentsClient } from '../../api/documents';
import { cleanText } from '../../common/input-normalization';
import type { Fact } from '../../common/page/facts.component';
import { getOptionValue } from '../../forms/option-lists.service';
import { formatApiTime, formatShortDate, formatTime } from '../../forms/dates';
import { DataField, getDataFields, Model } from '../../forms/form-definition';
import type { FormPage } from './form-page';
import { getCellText } from './row-list';
import { createFormModel, getComparisonKey, getFileFields } from './request-data';
import { StoredRequest } from './request-config';

const STATUS_KEYS = ['statusReason', 'status', 'statusCode'];

/** Returns the IDs of files or rows. Files have their ID in `guid`, rows in `id`. */
const getItemIds = (items: Model[] = []) => items.map(({ guid, id }) => guid ?? id);

/** Returns the label, name or address of a record. */
const getRecordName = (record: Model): string | null | undefined =>
  record['label'] ?? record['name'] ?? record['address'];

const getReviewComment = (request: StoredRequest) => cleanText((request as Model)['reviewComment'] ?? '');

/** Finds out whether a request has changed in the back office, and what the user has changed in the form. */
export class RequestChanges {
  private readonly documents = inject(DocumentsClient);
  private readonly translate = inject(TranslateService);
  private language: string | null = null;
  /** IDs of removed files and rows that the app has started to delete in the back office. */
  private deletedIds = new Set<unknown>();

  constructor(private readonly page: FormPage) {}

  /**
   * Stores the language of a new form, and clears the IDs of the files and rows that were deleted in the previous form.
   */
  resetForNewForm() {
    this.language = this.translate.currentLang();
    this.deletedIds = new Set();
  }

  /** Whether the request has changed in the back office since the form was loaded. */
  hasRequestChanged(latestRequest: StoredRequest): boolean {
    const storedValues = this.toFormValues(this.page.storedRequest()!);
    const latestValues = this.toFormValues(latestRequest);
    const hasChanged = (key: string, isTime = false) =>
      this.toComparableText(storedValues[key], isTime) !== this.toComparableText(latestValues[key], isTime);
    // Ignores prefilled fields, because they show the latest account data and not the data of the request.
    const fields = getDataFields(this.page.fields()).filter(({ key }) => !(key in this.page.prefilledValues.values));
    const hasFieldChanged = fields.some(({ key, props }) => hasChanged(key, props['timeOnly']));
    const hasStatusChanged = STATUS_KEYS.some((key) => hasChanged(key));
    const hasListChanged = this.getComparableListKeys(storedValues, latestValues).some((key) => hasChanged(key));
    return hasFieldChanged || hasStatusChanged || hasListChanged;
  }

  /**
   * Returns the form data keys of the lists to compare. After a language change, omits lists that the API may
   * translate.
   */
  private getComparableListKeys(storedValues: Model, latestValues: Model): string[] {
    const isSameLanguage = this.language === this.translate.currentLang();
    if (!isSameLanguage) return this.page.rowLists.map(({ config }) => config.key);
    const keys = Object.keys({ ...storedValues, ...latestValues });
    return keys.filter((key) => Array.isArray(storedValues[key] ?? latestValues[key]));
  }

  /** Converts a field value into a text for comparisons. Ignores files and rows that the app has already deleted. */
  private toComparableText(fieldValue: unknown, isTimeField: boolean): string {
    if (Array.isArray(fieldValue))
      return getComparisonKey(fieldValue.filter((item) => !this.deletedIds.has(Object(item).id)));
    // The API returns times with an arbitrary date, so only the time is compared.
    return isTimeField && fieldValue ? formatApiTime(fieldValue as string) : getComparisonKey(fieldValue);
  }

  /**
   * Whether the department has written a new comment. False after a language change, because a different text can be a
   * translation.
   */
  hasNewReviewComment(latestRequest: StoredRequest): boolean {
    const isSameLanguage = this.language === this.translate.currentLang();
    return isSameLanguage && getReviewComment(this.page.storedRequest()!) !== getReviewComment(latestRequest);
  }

  /** Converts a submitted request into form data, including its files. */
  private toFormValues(storedRequest: StoredRequest): Model {
    const fields = this.page.fields();
    const files = getFileFields(fields).map(({ key }) => [key, storedRequest.documents?.[key.toLowerCase()]]);
    return { ...createFormModel(fields, storedRequest), ...Object.fromEntries(files) };
  }

  /**
   * Deletes the files and rows in the back office that the user has removed in a correction. Keeps files and rows that
   * can also belong to an existing permit.
   */
  deleteFilesAndRowsRemovedByUser(latestRequest: StoredRequest): Observable<unknown> {
    const canDelete = this.page.mode() === 'correction' && !this.page.isPermitFollowUp();
    if (!canDelete) return of(null);
    const deletions = [...this.createFileDeleteCalls(latestRequest), ...this.createRowDeleteCalls(latestRequest)];
    return concat(of(null), ...deletions).pipe(last());
  }

  /** Creates the API calls that delete the files that the user has removed. Skips files that no longer exist. */
  private createFileDeleteCalls(latestRequest: StoredRequest): Observable<unknown>[] {
    const { initialModel } = this.page;
    const model = this.page.model();
    const storedIds = getItemIds(Object.values(latestRequest.documents ?? {}).flat());
    const visibleFields = getFileFields(this.page.fields()).filter(({ hide }) => !hide);
    const removedIds = visibleFields.flatMap(({ key }) => {
      const remainingIds = getItemIds(model[key]);
      return getItemIds(initialModel[key]).filter((id) => !remainingIds.includes(id));
    });
    return removedIds
      .filter((id) => storedIds.includes(id))
      .map((id) => this.createDeleteCall(id, () => this.documents.deleteAttachment(id)));
  }

  /** Creates the API calls that delete the rows that the user has removed. Skips rows that no longer exist. */
  private createRowDeleteCalls(latestRequest: StoredRequest): Observable<unknown>[] {
    return this.page.rowLists.flatMap((list) => {
      const storedIds = getItemIds((latestRequest as Model)[list.config.key]);
      const removedIds = list.getRemovedRowIds().filter((id) => storedIds.includes(id));
      return removedIds.map((id) => this.createDeleteCall(id, () => list.config.deleteStoredRow(id)));
    });
  }

  private createDeleteCall(fileOrRowId: string, callApi: () => Observable<unknown>): Observable<unknown> {
    return defer(() => {
      this.deletedIds.add(fileOrRowId);
      return callApi();
    });
  }

  /**
   * Returns the labels and texts of everything that the user has entered. Omits values that `latestRequest` already
   * contains.
   */
  getUnsavedInput(latestRequest?: StoredRequest): Fact[] {
    const valuesToOmit = [this.page.initialModel, this.page.prefilledValues.values];
    if (latestRequest) valuesToOmit.push(this.toFormValues(latestRequest));
    return [...this.getUnsavedFieldTexts(valuesToOmit), ...this.getUnsavedRowTexts(valuesToOmit)];
  }

  /** Returns the labels and texts of form fields that the user has filled in. Omits values in `valuesToOmit`. */
  private getUnsavedFieldTexts(valuesToOmit: Model[]): Fact[] {
    const model = this.page.model();
    const isUserInput = ({ key, type, hide, props }: DataField) => {
      // A required checkbox is a declaration, which the user must accept again with every submit.
      const isDeclaration = type === 'checkbox' && props.required;
      const isKnown = valuesToOmit.some((values) => getComparisonKey(values[key]) === getComparisonKey(model[key]));
      return !hide && !isDeclaration && !isKnown;
    };
    return getDataFields(this.page.fields())
      .filter(isUserInput)
      .map((field) => [field.props.label!, this.getDisplayText(model[field.key], field)]);
  }

  /** Returns the labels and texts of all cells in rows that the user has added. Omits rows in `valuesToOmit`. */
  private getUnsavedRowTexts(valuesToOmit: Model[]): Fact[] {
    return this.page.rowLists.flatMap(({ config: { key, columns }, rows }) => {
      const getRowKey = (row: Model) => String(Object.keys(columns).map((column) => getComparisonKey(row[column])));
      const knownRowKeys = valuesToOmit.flatMap((values) => (values[key] ?? []).map(getRowKey));
      const newRows = rows.filter((row) => !knownRowKeys.includes(getRowKey(row)));
      return newRows.flatMap((row) =>
        Object.entries(columns).map(([column, label]): Fact => [label, getCellText(row[column])]),
      );
    });
  }

  /** Returns the text that the form shows for a field value. */
  private getDisplayText(fieldValue: unknown, field: DataField): string {
    const { type, props } = field;
    if (Array.isArray(fieldValue)) return fieldValue.map((item) => this.getDisplayText(item, field)).join('\n');
    if (typeof fieldValue === 'boolean') return this.translate.instant(`forms.labels.${fieldValue ? 'yes' : 'no'}`);
    if (type === 'calendar' && fieldValue) {
      const date = new Date(String(fieldValue));
      return props['timeOnly'] ? formatTime(date, this.translate.currentLang()) : formatShortDate(date);
    }
    const options = (props.options ?? []) as Model[];
    const selectedOption = options.find((option) => String(option['value']) === String(getOptionValue(fieldValue)));
    const isRecord = typeof fieldValue === 'object' && fieldValue !== null;
    if (!isRecord) return String(selectedOption?.['label'] ?? fieldValue ?? '');
    return getRecordName(selectedOption ?? fieldValue) ?? this.joinPropertyTexts(fieldValue, field);
  }

  private joinPropertyTexts(record: object, field: DataField): string {
    const propertyTexts = Object.values(record).map((item) => this.getDisplayText(item, { ...field, props: {} }));
    return propertyTexts.join(' – ');
  }
}
