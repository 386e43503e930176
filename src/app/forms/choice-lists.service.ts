import { inject, Injectable } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defer, filter, firstValueFrom, forkJoin, map, Observable, of, takeUntil } from 'rxjs';
import { LookupQuery, LookupsClient, LookupsOptionSetItem } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { clean } from '../common/entries';
import type { Definition, FormField } from './definition';
import { FormService } from './form.service';

/** The operations of the lookups client that list the records of an entity. */
type RecordList = 'getLookups' | 'getEntityNameAndId' | 'getApproveCharity' | 'getApproveEmployee';

/** The field that holds the names of records, or the two that hold them by language. */
type NameField = string | { ar: string; en: string };
const NAMES: NameField = { ar: 'qz_arabicname', en: 'qz_englishname' };

type ReadSource = (source: ListSource) => Observable<OptionItem[] | null | undefined>;

/**
 * Where the choices of a field come from: an option set, the records of an entity, or an operation of the service, which
 * may `read` another source.
 */
export type ListSource =
  | { optionSet: string; entity?: string; without?: string }
  | { records: string; label?: NameField; operation: RecordList }
  | ((read: ReadSource) => ReturnType<ReadSource>);

/** The option set with this English name, of the request's own entity unless another is given; one may be left out. */
export const optionSet = (name: string, entity?: string, without?: string): ListSource => ({
  optionSet: name,
  entity,
  without,
});

/** The one option set of an entity, whatever its name. */
export const onlyOptionSet = (entity: string): ListSource => ({ optionSet: '', entity });

export const records = (entity: string, label?: NameField, operation: RecordList = 'getLookups'): ListSource => ({
  records: entity,
  label,
  operation,
});

export const nationalities = records('qz_nationality');

export type ChoiceLists = Record<string, OptionItem[]>;

const plain = (name?: string | null) => clean(name ?? '').toLowerCase();

/** The option set with this name, with whatever capitals and outer blanks somebody has typed it. */
export const setNamed = (name: string, sets: LookupsOptionSetItem[] | null) =>
  sets?.find(({ fieldName }) => plain(fieldName) === plain(name));

/** Reads the choice lists of a form. */
@Injectable({ providedIn: 'root' })
export class ChoiceListService {
  private readonly lookups = inject(LookupsClient);
  private readonly translate = inject(TranslateService);
  private readonly formService = inject(FormService);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  /** Nobody waits for choices on a page that he has left. */
  readonly leaving = inject(Router).events.pipe(filter((event) => event instanceof NavigationStart));

  /**
   * Gives the fields their choices. What a request holds stays on offer though its list has lost it. A field whose list is
   * missing keeps the choices that it has, and asks again when it is opened; the person hears when that fails too.
   */
  offer(fields: Definition, sources: Record<string, ListSource>, lists: ChoiceLists, entityName = '') {
    for (const [key, source] of Object.entries(sources)) {
      const read = () => this.load({ [key]: source }, entityName).pipe(map((again) => again[key]));
      this.offerOne(fields, key, lists[key], read);
    }
  }

  offerOne(
    fields: Definition,
    key: string,
    list: OptionItem[] | undefined,
    read: () => Observable<OptionItem[] | null | undefined>,
  ) {
    const props = this.formService.getField(key, fields)?.props;
    if (!props) return;
    const choices = list ?? (props.options as OptionItem[] | undefined) ?? [];
    const held = [props.held ?? []].flat() as OptionItem[];
    const lost = held.filter(
      ({ label, value }) => label && !choices.some((one) => String(one.value) === String(value)),
    );
    if (list || lost.length) props.options = [...choices, ...lost];
    const again = async (): Promise<unknown> => {
      const answer = this.commonService.covered(defer(read)).pipe(
        map((found) => found ?? null),
        catchError(() => of(null)),
        takeUntil(this.leaving),
      );
      const found = await firstValueFrom(answer, { defaultValue: undefined });
      // by now the field may have a newer list, or wait for one
      if (props.again !== again) return props.again ? props.again() : props.options;
      if (found) this.offerOne(fields, key, found, read);
      else if (found === null) await this.dialogs.error();
      return found;
    };
    props.again = list ? undefined : again;
  }

  /** Reads all lists side by side; a list that could not be read is missing in the answer. */
  load(sources: Record<string, ListSource>, entityName = ''): Observable<ChoiceLists> {
    const keys = Object.keys(sources);
    if (!keys.length) return of({});
    const language = this.translate.getCurrentLang() === 'en' ? 'en' : 'ar';
    const nameOf = (field = NAMES) => (typeof field === 'string' ? field : field[language]);
    const read: ReadSource = (source) => {
      if (typeof source === 'function') return source(read);
      if ('records' in source)
        return this.lookups[source.operation](
          new LookupQuery({ entityName: source.records, englishField: nameOf(source.label) }),
        );
      return this.lookups.getAllTranslatedOptionSetByEntityName(source.entity ?? entityName).pipe(
        map((sets) => {
          const set = source.optionSet ? setNamed(source.optionSet, sets) : sets?.[0];
          if (!set && sets?.length)
            console.error(`${source.entity ?? entityName} has no option set "${source.optionSet}".`);
          if (!set) throw new Error();
          return set.dropdownValues?.filter(({ value }) => String(value) !== source.without);
        }),
      );
    };
    const questions = keys.map((key) =>
      defer(() => read(sources[key])).pipe(
        map((list) => [[key, list ?? []] as const]),
        catchError(() => of([])),
      ),
    );
    return forkJoin(questions).pipe(map((lists) => Object.fromEntries(lists.flat())));
  }
}

/**
 * Whether a field has something to choose from. A list that could not be read is asked for again; whoever leaves the
 * page meanwhile chooses nothing.
 */
export async function hasChoices(props: FormField['props'] = {}): Promise<boolean> {
  if (!props.again) return true;
  const found = await props.again();
  return !!found || (found === null && !!(props.options as OptionItem[] | undefined)?.length);
}

/** The same choice or choices, in the words of a newer list. */
export function renamed<T>(held: T, list: OptionItem[]): T {
  if (Array.isArray(held)) return held.map((item) => renamed(item, list)) as T;
  const value = (held as OptionItem | undefined)?.value;
  if (value === undefined) return held;
  return (list.find((item) => String(item.value) === String(value)) as T | undefined) ?? held;
}

/** Whether anything has been chosen: a code may be 0, and a choice without a value is none. */
export const isMade = (choice: unknown): boolean => [choice].flat().some((one) => (valueOf(one) ?? '') !== '');

/** The value of a choice, or the values of several; a choice that was not made has none. Anything else is its own value. */
export function valueOf(choice: unknown): unknown {
  if (Array.isArray(choice)) return choice.length ? choice.map(valueOf) : undefined;
  const isItem = choice && typeof choice === 'object' && !(choice instanceof Date);
  return isItem ? (choice as { value?: unknown }).value : choice;
}
