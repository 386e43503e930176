import { inject, Injectable } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defer, filter, firstValueFrom, forkJoin, map, Observable, of, takeUntil } from 'rxjs';
import { LookupQuery, LookupsClient, LookupsOptionSetItem } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { cleanText } from '../common/input-normalization';
import type { FormDefinition, FormField } from './form-definition';
import { FormService } from './form.service';

/** The operations of the lookups client that list the records of an entity. */
type RecordsOperation = 'getLookups' | 'getEntityNameAndId' | 'getApproveCharity' | 'getApproveEmployee';

/** The field that holds the names of records, or the two that hold them by language. */
type NameField = string | { ar: string; en: string };
const DEFAULT_NAME_FIELDS: NameField = { ar: 'qz_arabicname', en: 'qz_englishname' };

type LoadSource = (source: OptionSource) => Observable<OptionItem[] | null | undefined>;

/**
 * Where the choices of a field come from: an option set, the records of an entity, or an operation of the service, which
 * may `read` another source.
 */
export type OptionSource =
  | { optionSet: string; entity?: string; excludedValue?: string }
  | { records: string; label?: NameField; operation: RecordsOperation }
  | ((loadSource: LoadSource) => ReturnType<LoadSource>);

/** The option set with this English name, of the request's own entity unless another is given; one may be left out. */
export const optionSet = (name: string, entity?: string, excludedValue?: string): OptionSource => ({
  optionSet: name,
  entity,
  excludedValue,
});

/** The one option set of an entity, whatever its name. */
export const onlyOptionSet = (entity: string): OptionSource => ({ optionSet: '', entity });

export const records = (
  entity: string,
  label?: NameField,
  operation: RecordsOperation = 'getLookups',
): OptionSource => ({
  records: entity,
  label,
  operation,
});

export const nationalities = records('qz_nationality');

export type OptionLists = Record<string, OptionItem[]>;

const normalizeName = (name?: string | null) => cleanText(name ?? '').toLowerCase();

/** The option set with this name, with whatever capitals and outer blanks somebody has typed it. */
export const findOptionSet = (name: string, sets: LookupsOptionSetItem[] | null) =>
  sets?.find(({ fieldName }) => normalizeName(fieldName) === normalizeName(name));

/** Reads the choice lists of a form. */
@Injectable({ providedIn: 'root' })
export class OptionListService {
  private readonly lookups = inject(LookupsClient);
  private readonly translate = inject(TranslateService);
  private readonly formService = inject(FormService);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  /** Nobody waits for choices on a page that he has left. */
  readonly navigationStart = inject(Router).events.pipe(filter((event) => event instanceof NavigationStart));

  /**
   * Gives the fields their choices. What a request holds stays on offer though its list has lost it. A field whose list is
   * missing keeps the choices that it has, and asks again when it is opened; the person hears when that fails too.
   */
  setOptions(fields: FormDefinition, sources: Record<string, OptionSource>, optionLists: OptionLists, entityName = '') {
    for (const [key, source] of Object.entries(sources)) {
      const reload = () => this.loadOptions({ [key]: source }, entityName).pipe(map((newLists) => newLists[key]));
      this.setFieldOptions(fields, key, optionLists[key], reload);
    }
  }

  setFieldOptions(
    fields: FormDefinition,
    key: string,
    loadedOptions: OptionItem[] | undefined,
    loadNewOptions: () => Observable<OptionItem[] | null | undefined>,
  ) {
    const props = this.formService.getField(key, fields)?.props;
    if (!props) return;
    const currentOptions = loadedOptions ?? (props.options as OptionItem[] | undefined) ?? [];
    const storedOptions = [props.storedValue ?? []].flat() as OptionItem[];
    const removedOptions = storedOptions.filter(
      ({ label, value }) => label && !currentOptions.some((one) => String(one.value) === String(value)),
    );
    if (loadedOptions || removedOptions.length) props.options = [...currentOptions, ...removedOptions];
    const reloadOptions = async (): Promise<unknown> => {
      const response = this.commonService.withLoadingOverlay(defer(loadNewOptions)).pipe(
        map((newOptions) => newOptions ?? null),
        catchError(() => of(null)),
        takeUntil(this.navigationStart),
      );
      const newOptions = await firstValueFrom(response, { defaultValue: undefined });
      // by now the field may have a newer list, or wait for one
      if (props.reloadOptions !== reloadOptions) return props.reloadOptions ? props.reloadOptions() : props.options;
      if (newOptions) this.setFieldOptions(fields, key, newOptions, loadNewOptions);
      else if (newOptions === null) await this.dialogs.showError();
      return newOptions;
    };
    props.reloadOptions = loadedOptions ? undefined : reloadOptions;
  }

  /** Reads all lists side by side; a list that could not be read is missing in the answer. */
  loadOptions(sources: Record<string, OptionSource>, entityName = ''): Observable<OptionLists> {
    const keys = Object.keys(sources);
    if (!keys.length) return of({});
    const language = this.translate.getCurrentLang() === 'en' ? 'en' : 'ar';
    const getNameField = (field = DEFAULT_NAME_FIELDS) => (typeof field === 'string' ? field : field[language]);
    const loadSource: LoadSource = (source) => {
      if (typeof source === 'function') return source(loadSource);
      if ('records' in source)
        return this.lookups[source.operation](
          new LookupQuery({ entityName: source.records, englishField: getNameField(source.label) }),
        );
      return this.lookups.getAllTranslatedOptionSetByEntityName(source.entity ?? entityName).pipe(
        map((sets) => {
          const set = source.optionSet ? findOptionSet(source.optionSet, sets) : sets?.[0];
          if (!set && sets?.length)
            console.error(`${source.entity ?? entityName} has no option set "${source.optionSet}".`);
          if (!set) throw new Error();
          return set.dropdownValues?.filter(({ value }) => String(value) !== source.excludedValue);
        }),
      );
    };
    const requests = keys.map((key) =>
      defer(() => loadSource(sources[key])).pipe(
        map((list) => [[key, list ?? []] as const]),
        catchError(() => of([])),
      ),
    );
    return forkJoin(requests).pipe(map((lists) => Object.fromEntries(lists.flat())));
  }
}

/**
 * Whether a field has something to choose from. A list that could not be read is asked for again; whoever leaves the
 * page meanwhile chooses nothing.
 */
export async function ensureOptions(props: FormField['props'] = {}): Promise<boolean> {
  if (!props.reloadOptions) return true;
  const loadedOptions = await props.reloadOptions();
  return !!loadedOptions || (loadedOptions === null && !!(props.options as OptionItem[] | undefined)?.length);
}

/** The same choice or choices, in the words of a newer list. */
export function withCurrentLabels<T>(selected: T, list: OptionItem[]): T {
  if (Array.isArray(selected)) return selected.map((item) => withCurrentLabels(item, list)) as T;
  const value = (selected as OptionItem | undefined)?.value;
  if (value === undefined) return selected;
  return (list.find((item) => String(item.value) === String(value)) as T | undefined) ?? selected;
}

/** Whether anything has been chosen: a code may be 0, and a choice without a value is none. */
export const hasValue = (fieldValue: unknown): boolean =>
  [fieldValue].flat().some((one) => (getOptionValue(one) ?? '') !== '');

/** The value of a choice, or the values of several; a choice that was not made has none. Anything else is its own value. */
export function getOptionValue(option: unknown): unknown {
  if (Array.isArray(option)) return option.length ? option.map(getOptionValue) : undefined;
  const isItem = option && typeof option === 'object' && !(option instanceof Date);
  return isItem ? (option as { value?: unknown }).value : option;
}
