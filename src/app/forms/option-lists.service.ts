import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defaultIfEmpty, forkJoin, map, Observable, of, retry, switchMap } from 'rxjs';
import { LookupQuery, LookupsClient, LookupsOptionSetItem } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { cleanText } from '../common/input-normalization';
import type { FormDefinition } from './form-definition';
import { FormService } from './form.service';

/** The operations of `LookupsClient` that load the records of an entity. */
type RecordsOperation = 'getLookups' | 'getEntityNameAndId' | 'getApproveCharity' | 'getApproveEmployee';

/**
 * The API field that contains the name of a record. There can be one field for all languages, or one for each language.
 */
type NameField = string | { ar: string; en: string };
const DEFAULT_NAME_FIELDS: NameField = { ar: 'qz_arabicname', en: 'qz_englishname' };

type LoadSource = (source: OptionSource) => Observable<OptionItem[] | null | undefined>;

/**
 * The source of the options of a field: a list in the back office, all records of an entity, or a function that makes
 * an API call.
 */
export type OptionSource = OptionSetSource | RecordsSource | ((loadSource: LoadSource) => ReturnType<LoadSource>);

interface OptionSetSource {
  optionSet: string;
  entity?: string;
  /** The value of an option that the field does not offer. */
  excludedValue?: string;
}

interface RecordsSource {
  records: string;
  label?: NameField;
  operation: RecordsOperation;
}

/**
 * Loads the options from a list in the back office. `name` is the English name of the list. `entity` is the record type
 * that the list belongs to, by default the request.
 */
export const optionSet = (name: string, entity?: string, excludedValue?: string): OptionSource => ({
  optionSet: name,
  entity,
  excludedValue,
});

/** Loads the options of an entity that has only one list of options in the back office. */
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

/** Repeats a failed API call once. If it fails again, emits `fallback`, because the user can go on without the data. */
export const withFallback =
  <F>(fallback: F) =>
  <T>(apiCall: Observable<T>): Observable<T | F> =>
    apiCall.pipe(
      retry(1),
      catchError(() => of(fallback)),
    );

/** Options that the form can do without. If they fail to load, the field has no options, but the form still opens. */
export const optionalList =
  (source: OptionSource): OptionSource =>
  (loadSource) =>
    loadSource(source).pipe(withFallback([]));

export type OptionLists = Record<string, OptionItem[]>;

const normalizeName = (name?: string | null) => cleanText(name ?? '').toLowerCase();

/**
 * Finds a list of options by its name in the back office. If no list has exactly this name, ignores case and outer spaces,
 * because people type these names by hand.
 */
const findOptionSet = (name: string, sets: LookupsOptionSetItem[] | null) =>
  sets?.find(({ fieldName }) => fieldName === name) ??
  sets?.find(({ fieldName }) => normalizeName(fieldName) === normalizeName(name));

/** Loads the options of select fields and radio buttons, and adds them to the fields. */
@Injectable({ providedIn: 'root' })
export class OptionListService {
  private readonly lookups = inject(LookupsClient);
  private readonly translate = inject(TranslateService);
  private readonly formService = inject(FormService);

  /** Loads the options of several fields in parallel. Fails if one of the API calls fails. */
  loadOptions(optionSources: Record<string, OptionSource>, entityName = ''): Observable<OptionLists> {
    const apiCalls: Record<string, Observable<OptionItem[]>> = {};
    for (const [fieldKey, source] of Object.entries(optionSources)) {
      apiCalls[fieldKey] = this.loadSource(source, entityName);
    }
    // forkJoin() emits no value if there are no API calls.
    return forkJoin(apiCalls).pipe(defaultIfEmpty({}));
  }

  /** Sets the loaded options of the fields. The keys of `optionLists` are the field keys. */
  setOptionsOfFields(fields: FormDefinition, optionLists: OptionLists) {
    for (const [fieldKey, options] of Object.entries(optionLists)) {
      const props = this.formService.getField(fieldKey, fields)?.props;
      if (props) props.options = withStoredOptions(options, props.storedValue);
    }
  }

  private loadSource(source: OptionSource, entityName: string): Observable<OptionItem[]> {
    return this.callApi(source, entityName).pipe(map((options) => options ?? []));
  }

  private callApi(source: OptionSource, entityName: string): ReturnType<LoadSource> {
    if (typeof source === 'function') return source((otherSource) => this.loadSource(otherSource, entityName));
    if ('records' in source) return this.loadRecords(source);
    return this.loadOptionSet(source, entityName);
  }

  /**
   * Loads the names and IDs of all records of an entity, for example of all mosques. A record without a name in the current
   * language gets its name in the other language.
   */
  private loadRecords({ records: entityName, label = DEFAULT_NAME_FIELDS, operation }: RecordsSource) {
    const loadNames = (englishField: string) =>
      this.lookups[operation](new LookupQuery({ entityName, englishField })).pipe(map((options) => options ?? []));
    if (typeof label === 'string') return loadNames(label);
    const isEnglish = this.translate.getCurrentLang() === 'en';
    const [nameField, otherNameField] = isEnglish ? [label.en, label.ar] : [label.ar, label.en];
    return loadNames(nameField).pipe(
      switchMap((options) => {
        const hasAllNames = options.every(({ label }) => label);
        if (hasAllNames) return of(options);
        return loadNames(otherNameField).pipe(
          withFallback([]),
          map((optionsInOtherLanguage) => addMissingOptions(options, optionsInOtherLanguage)),
        );
      }),
    );
  }

  /**
   * Loads a list of options that the back office defines for an entity. Without a name, loads the only list of the entity.
   * Leaves out the option with `excludedValue`. If the list is missing, the field has no options, but the form still opens.
   */
  private loadOptionSet(source: OptionSetSource, requestEntity: string): Observable<OptionItem[] | undefined> {
    const { entity = requestEntity, optionSet: name, excludedValue } = source;
    return this.lookups.getAllTranslatedOptionSetByEntityName(entity).pipe(
      map((optionSets) => {
        const match = name ? findOptionSet(name, optionSets) : optionSets?.[0];
        if (!match) console.error(`${entity} has no option set "${name}".`);
        return match?.dropdownValues?.filter(({ value }) => String(value) !== excludedValue);
      }),
    );
  }
}

/**
 * Adds the options of a submitted request that the back office has removed since, or that have no name in the current
 * language, because the field must still show them.
 */
export const withStoredOptions = (currentOptions: OptionItem[], storedValue: unknown): OptionItem[] =>
  addMissingOptions(currentOptions, [storedValue ?? []].flat() as OptionItem[]);

/** Adds the options of another list that `options` lacks or contains without a name. Omits options without any name. */
function addMissingOptions(options: OptionItem[], otherOptions: OptionItem[]): OptionItem[] {
  const namedOptions = options.filter(({ label }) => label);
  const values = new Set(namedOptions.map(({ value }) => String(value)));
  const missingOptions = otherOptions.filter(({ label, value }) => label && !values.has(String(value)));
  return [...namedOptions, ...missingOptions];
}

/**
 * Replaces the options in a field value by the same options of a new list, because their labels depend on the language.
 * The field value can be an option or a list of options. Other values stay unchanged, and so does an option that has no
 * name in the new list.
 */
export function withCurrentLabels<T>(fieldValue: T, newOptions: OptionItem[]): T {
  if (Array.isArray(fieldValue)) return fieldValue.map((option) => withCurrentLabels(option, newOptions)) as T;
  if (!isOption(fieldValue)) return fieldValue;
  const newOption = newOptions.find(({ label, value }) => label && String(value) === String(fieldValue.value));
  return newOption ? (newOption as T) : fieldValue;
}

const isOption = (fieldValue: unknown): fieldValue is OptionItem =>
  (fieldValue as Partial<OptionItem> | null | undefined)?.value !== undefined;

/** Whether a field value is not empty. 0 is a value, but an option without a value is empty. */
export const hasValue = (fieldValue: unknown): boolean =>
  [fieldValue].flat().some((one) => (getOptionValue(one) ?? '') !== '');

/**
 * Returns the value of an option, or the values of a list of options. Returns undefined for an empty list, and any
 * other value unchanged.
 */
export function getOptionValue(option: unknown): unknown {
  if (Array.isArray(option)) return option.length ? option.map(getOptionValue) : undefined;
  const isItem = option && typeof option === 'object' && !(option instanceof Date);
  return isItem ? (option as { value?: unknown }).value : option;
}
