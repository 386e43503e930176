import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { concat, defer, last, Observable, of } from 'rxjs';
import { DocumentsClient } from '../../api/documents';
import { clean } from '../../common/entries';
import type { Fact } from '../../common/page/facts.component';
import { valueOf } from '../../forms/choice-lists.service';
import { clockText, timeText, todayText } from '../../forms/dates';
import { DataField, fieldsOf, Model } from '../../forms/definition';
import type { FormPage } from './form-page';
import { cellText } from './row-list';
import { fileFieldsOf, modelOf, signOf } from './request-data';
import { StoredRequest } from './request-declaration';

const STATES = ['statusReason', 'status', 'statusCode'];

/** A stored request that is written again: what it has become since it was drawn, and what is to be deleted from it. */
export class Rewriting {
  private readonly documents = inject(DocumentsClient);
  private readonly translate = inject(TranslateService);
  private language: string | null = null;
  /** What was to be deleted from here, whether or not an answer has said that it is. */
  private deleted = new Set<unknown>();

  constructor(private readonly page: FormPage) {}

  /** A request is drawn. */
  begin() {
    this.language = this.translate.currentLang();
    this.deleted = new Set();
  }

  /** Whether a record says something else than the one that was drawn, of all that the form shows and sends back. */
  isNewer(now: StoredRequest): boolean {
    const [drawn, newest] = [this.page.stored()!, now].map((record) => this.heldIn(record));
    const fields = fieldsOf(this.page.fields()).filter(({ key }) => !(key in this.page.told.values));
    const times = fields.filter(({ props }) => props['timeOnly']).map(({ key }) => key);
    const lists = Object.keys({ ...drawn, ...newest }).filter((key) => Array.isArray(drawn[key] ?? newest[key]));
    // the department may write in both languages, but not what people have typed
    const others =
      this.language === this.translate.currentLang()
        ? lists
        : this.page.rowLists.map(({ declaration }) => declaration.key);
    const names = new Set([...fields.map(({ key }) => key), ...others, ...STATES]);
    const sign = (value: unknown, name: string) => {
      if (Array.isArray(value)) return signOf(value.filter((one) => !this.deleted.has(Object(one).id)));
      // it comes as a moment of any day
      return times.includes(name) && value ? clockText(value as string) : signOf(value);
    };
    return [...names].some((name) => sign(drawn[name], name) !== sign(newest[name], name));
  }

  /** Whether the department has written something else about the request since. In another language it reads otherwise. */
  hasNewComment(now: StoredRequest): boolean {
    const [drawn, newest] = [this.page.stored()!, now].map((record) => clean((record as Model)['reviewComment'] ?? ''));
    return this.language === this.translate.currentLang() && drawn !== newest;
  }

  /** What a record says, in the form in which the fields hold it. */
  private heldIn(record: StoredRequest): Model {
    const fields = this.page.fields();
    const files = fileFieldsOf(fields).map(({ key }) => [key, record.documents?.[key.toLowerCase()]]);
    return { ...modelOf(fields, record), ...Object.fromEntries(files) };
  }

  /** Deletes what the person has taken out and the record still holds. What a permit in force may hold, too, is only left out. */
  clear(now: StoredRequest): Observable<unknown> {
    const { drawn, rowLists } = this.page;
    if (this.page.mode() !== 'correction' || this.page.sharesPermit()) return of(null);
    const idsOf = (list: Model[] = []) => list.map(({ guid, id }) => guid ?? id);
    const files = idsOf(Object.values(now.documents ?? {}).flat());
    const model = this.page.model();
    const papers = fileFieldsOf(this.page.fields())
      .filter(({ hide }) => !hide)
      .flatMap(({ key }) => idsOf(drawn[key]).filter((id) => !idsOf(model[key]).includes(id)))
      .filter((id) => files.includes(id))
      .map((id) => this.delete(id, () => this.documents.deleteAttachment(id)));
    const rows = rowLists.flatMap((list) => {
      const there = idsOf((now as Model)[list.declaration.key]);
      const gone = list.takenOut().filter((id) => there.includes(id));
      return gone.map((id) => this.delete(id, () => list.declaration.delete(id)));
    });
    return concat(of(null), ...papers, ...rows).pipe(last());
  }

  private delete(id: string, call: () => Observable<unknown>): Observable<unknown> {
    return defer(() => {
      this.deleted.add(id);
      return call();
    });
  }

  /**
   * What somebody has entered, in plain lines: whoever cannot send it can read and copy it. Of what a newer request says,
   * too, there is none.
   */
  entered(newer?: StoredRequest): Fact[] {
    const { drawn, rowLists, told } = this.page;
    const known = [drawn, told.values, ...(newer ? [this.heldIn(newer)] : [])];
    const model = this.page.model();
    const isEntered = ({ key, type, hide, props }: DataField) =>
      !hide &&
      // a pledge is given anew
      !(type === 'checkbox' && props.required) &&
      !known.some((values) => signOf(values[key]) === signOf(model[key]));
    const fields = fieldsOf(this.page.fields()).filter(isEntered);
    const rows = rowLists.flatMap(({ declaration: { key, cells }, rows }) => {
      const textOf = (row: Model) => String(Object.keys(cells).map((name) => signOf(row[name])));
      const texts = known.flatMap((values) => (values[key] ?? []).map(textOf));
      const news = rows.filter((row) => !texts.includes(textOf(row)));
      return news.flatMap((row) =>
        Object.entries(cells).map(([name, caption]): Fact => [caption, cellText(row[name])]),
      );
    });
    return [...fields.map((field): Fact => [field.props.label!, this.textOf(model[field.key], field)]), ...rows];
  }

  private textOf(value: unknown, field: DataField): string {
    const { type, props } = field;
    if (Array.isArray(value)) return value.map((one) => this.textOf(one, field)).join('\n');
    if (typeof value === 'boolean') return this.translate.instant(`forms.labels.${value ? 'yes' : 'no'}`);
    if (type === 'calendar' && value)
      return props['timeOnly']
        ? timeText(new Date(String(value)), this.translate.currentLang())
        : todayText(new Date(String(value)));
    const options = (props.options ?? []) as Model[];
    const choice = options.find((option) => String(option['value']) === String(valueOf(value)));
    const { label, name, address } = Object(choice ?? value);
    if (typeof value !== 'object' || !value) return String(label ?? value ?? '');
    return (
      label ??
      name ??
      address ??
      Object.values(value)
        .map((one) => this.textOf(one, { ...field, props: {} }))
        .join(' – ')
    );
  }
}
