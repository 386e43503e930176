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

/** A stored request that is written again: what it has become since it was drawn, and what is to be deleted from it. */
export class RequestChanges {
  private readonly documents = inject(DocumentsClient);
  private readonly translate = inject(TranslateService);
  private language: string | null = null;
  /** What was to be deleted from here, whether or not an answer has said that it is. */
  private deletedIds = new Set<unknown>();

  constructor(private readonly page: FormPage) {}

  /** A request is drawn. */
  reset() {
    this.language = this.translate.currentLang();
    this.deletedIds = new Set();
  }

  /** Whether a record says something else than the one that was drawn, of all that the form shows and sends back. */
  hasNewValues(latestRequest: StoredRequest): boolean {
    const [storedValues, latestValues] = [this.page.storedRequest()!, latestRequest].map((record) =>
      this.toFormValues(record),
    );
    const fields = getDataFields(this.page.fields()).filter(({ key }) => !(key in this.page.prefilled.values));
    const timeKeys = fields.filter(({ props }) => props['timeOnly']).map(({ key }) => key);
    const listKeys = Object.keys({ ...storedValues, ...latestValues }).filter((key) =>
      Array.isArray(storedValues[key] ?? latestValues[key]),
    );
    // the department may write in both languages, but not what people have typed
    const comparableListKeys =
      this.language === this.translate.currentLang() ? listKeys : this.page.rowLists.map(({ config }) => config.key);
    const keys = new Set([...fields.map(({ key }) => key), ...comparableListKeys, ...STATUS_KEYS]);
    const toComparisonKey = (value: unknown, name: string) => {
      if (Array.isArray(value)) return getComparisonKey(value.filter((item) => !this.deletedIds.has(Object(item).id)));
      // it comes as a moment of any day
      return timeKeys.includes(name) && value ? formatApiTime(value as string) : getComparisonKey(value);
    };
    return [...keys].some(
      (name) => toComparisonKey(storedValues[name], name) !== toComparisonKey(latestValues[name], name),
    );
  }

  /** Whether the department has written something else about the request since. In another language it reads otherwise. */
  hasNewComment(latestRequest: StoredRequest): boolean {
    const [storedComment, latestComment] = [this.page.storedRequest()!, latestRequest].map((record) =>
      cleanText((record as Model)['reviewComment'] ?? ''),
    );
    return this.language === this.translate.currentLang() && storedComment !== latestComment;
  }

  /** What a record says, in the form in which the fields hold it. */
  private toFormValues(record: StoredRequest): Model {
    const fields = this.page.fields();
    const files = getFileFields(fields).map(({ key }) => [key, record.documents?.[key.toLowerCase()]]);
    return { ...createFormModel(fields, record), ...Object.fromEntries(files) };
  }

  /** Deletes what the person has taken out and the record still holds. What a permit in force may hold, too, is only left out. */
  deleteRemovedItems(latestRequest: StoredRequest): Observable<unknown> {
    const { initialModel, rowLists } = this.page;
    if (this.page.mode() !== 'correction' || this.page.isPermitFollowUp()) return of(null);
    const getIds = (list: Model[] = []) => list.map(({ guid, id }) => guid ?? id);
    const storedFileIds = getIds(Object.values(latestRequest.documents ?? {}).flat());
    const model = this.page.model();
    const fileDeletions = getFileFields(this.page.fields())
      .filter(({ hide }) => !hide)
      .flatMap(({ key }) => getIds(initialModel[key]).filter((id) => !getIds(model[key]).includes(id)))
      .filter((id) => storedFileIds.includes(id))
      .map((id) => this.deleteItem(id, () => this.documents.deleteAttachment(id)));
    const rowDeletions = rowLists.flatMap((list) => {
      const storedRowIds = getIds((latestRequest as Model)[list.config.key]);
      const removedRowIds = list.getRemovedIds().filter((id) => storedRowIds.includes(id));
      return removedRowIds.map((id) => this.deleteItem(id, () => list.config.deleteStoredRow(id)));
    });
    return concat(of(null), ...fileDeletions, ...rowDeletions).pipe(last());
  }

  private deleteItem(id: string, call: () => Observable<unknown>): Observable<unknown> {
    return defer(() => {
      this.deletedIds.add(id);
      return call();
    });
  }

  /**
   * What somebody has entered, in plain lines: whoever cannot send it can read and copy it. Of what a newer request says,
   * too, there is none.
   */
  getUnsavedEntries(latestRequest?: StoredRequest): Fact[] {
    const { initialModel, rowLists, prefilled } = this.page;
    const knownValues = [initialModel, prefilled.values, ...(latestRequest ? [this.toFormValues(latestRequest)] : [])];
    const model = this.page.model();
    const isUserInput = ({ key, type, hide, props }: DataField) =>
      !hide &&
      // a pledge is given anew
      !(type === 'checkbox' && props.required) &&
      !knownValues.some((values) => getComparisonKey(values[key]) === getComparisonKey(model[key]));
    const fields = getDataFields(this.page.fields()).filter(isUserInput);
    const rows = rowLists.flatMap(({ config: { key, columns }, rows }) => {
      const getRowKey = (row: Model) => String(Object.keys(columns).map((name) => getComparisonKey(row[name])));
      const knownRowKeys = knownValues.flatMap((values) => (values[key] ?? []).map(getRowKey));
      const newRows = rows.filter((row) => !knownRowKeys.includes(getRowKey(row)));
      return newRows.flatMap((row) =>
        Object.entries(columns).map(([name, label]): Fact => [label, getCellText(row[name])]),
      );
    });
    return [
      ...fields.map((field): Fact => [field.props.label!, this.getDisplayText(model[field.key], field)]),
      ...rows,
    ];
  }

  private getDisplayText(value: unknown, field: DataField): string {
    const { type, props } = field;
    if (Array.isArray(value)) return value.map((item) => this.getDisplayText(item, field)).join('\n');
    if (typeof value === 'boolean') return this.translate.instant(`forms.labels.${value ? 'yes' : 'no'}`);
    if (type === 'calendar' && value)
      return props['timeOnly']
        ? formatTime(new Date(String(value)), this.translate.currentLang())
        : formatShortDate(new Date(String(value)));
    const options = (props.options ?? []) as Model[];
    const selectedOption = options.find((option) => String(option['value']) === String(getOptionValue(value)));
    const { label, name, address } = Object(selectedOption ?? value);
    if (typeof value !== 'object' || !value) return String(label ?? value ?? '');
    return (
      label ??
      name ??
      address ??
      Object.values(value)
        .map((item) => this.getDisplayText(item, { ...field, props: {} }))
        .join(' – ')
    );
  }
}
