import { effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { catchError, EMPTY, map, Observable, switchMap, takeUntil } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { getOptionValue, hasValue, OptionListService, withCurrentLabels } from '../../forms/option-lists.service';
import { FormService } from '../../forms/form.service';
import type { FormPage } from './form-page';

export type FormHost = Pick<
  FormPage,
  'fields' | 'model' | 'patchModel' | 'isReadOnly' | 'createLoader' | 'requireBeforeSubmit'
>;

/**
 * Calls `onValue` with the value of a field when the form opens, after a language change, and when the user changes the
 * field. Must be called in the constructor of the page.
 */
export function watchField(page: FormHost, key: string, onValue: (id: string, isUserChange: boolean) => void) {
  const formService = inject(FormService);
  const language = toSignal(inject(TranslateService).onLangChange);
  const notify = (fieldValue: unknown, isUserChange: boolean) =>
    onValue(String(getOptionValue(fieldValue) ?? ''), isUserChange);
  effect(() => {
    // Reads the signal, so that this effect runs again after a language change.
    language();
    const props = formService.getField(key, page.fields())?.props;
    if (!props) return;
    untracked(() => notify(page.model()[key], false));
    props['onChange'] = ({ value }: { value: unknown }) => notify(value, true);
  });
}

/**
 * Loads the options of a field that depend on the value of another field, such as the mosques of a region. Must be
 * called in the constructor of the page.
 */
export function loadDependentOptions(
  page: FormHost,
  key: string,
  parentValues: Observable<string>,
  loadOptions: (parentValue: string) => Observable<OptionItem[] | null | undefined>,
) {
  const optionListService = inject(OptionListService);
  const formService = inject(FormService);
  let previousValue: string | undefined;
  const loadNewOptions = (optionsCall: Observable<OptionItem[] | null | undefined>) => {
    // If the user opens the field while its options are missing, the field loads them itself.
    optionListService.setFieldOptions(page.fields(), key, undefined, () => optionsCall);
    return optionsCall.pipe(
      map((newOptions) => ({ optionsCall, newOptions })),
      takeUntil(optionListService.navigationStart),
      catchError(() => EMPTY),
    );
  };
  const onParentChange = (parentValue: string) => {
    const { props = {} } = formService.getField(key, page.fields()) ?? {};
    const currentOptions = (props.options ?? []) as OptionItem[];
    const selected = page.model()[key];
    // A read-only field needs no options if the label of its value is known.
    const canShowLabel = currentOptions.length > 0 || [selected ?? []].flat().every(({ label }) => label);
    if (page.isReadOnly() && canShowLabel) return EMPTY;

    const isSameParent = parentValue === previousValue;
    previousValue = parentValue;
    props.options = isSameParent ? currentOptions : [];
    if (!hasValue(selected)) props.storedValue = undefined;
    return loadNewOptions(loadOptions(parentValue));
  };
  parentValues.pipe(switchMap(onParentChange), takeUntilDestroyed()).subscribe(({ optionsCall, newOptions }) => {
    if (newOptions === undefined) return;
    const options = newOptions ?? [];
    optionListService.setFieldOptions(page.fields(), key, options, () => optionsCall);
    page.patchModel({ [key]: withCurrentLabels(page.model()[key], options) });
  });
}
