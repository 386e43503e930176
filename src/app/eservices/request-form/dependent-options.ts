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
 * Tells what a field holds: in every form that the page draws, in every new language, and when the user chooses something
 * else. Pages call it once, when they are made; so they do with the functions below.
 */
export function watchField(page: FormHost, key: string, callback: (id: string, byUser: boolean) => void) {
  const formService = inject(FormService);
  const language = toSignal(inject(TranslateService).onLangChange);
  const notify = (fieldValue: unknown, byUser: boolean) => callback(String(getOptionValue(fieldValue) ?? ''), byUser);
  effect(() => {
    language();
    const props = formService.getField(key, page.fields())?.props;
    if (!props) return;
    untracked(() => notify(page.model()[key], false));
    props['onChange'] = ({ value }: { value: unknown }) => notify(value, true);
  });
}

/**
 * Offers in a field the choices that belong to what another one holds, and calls what the field holds by its new name.
 * Until they have been read there are none: those that belong to something else go at once.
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
  const updateOptions = (parentValue: string) => {
    const { props = {} } = formService.getField(key, page.fields()) ?? {};
    const options = (props.options ?? []) as OptionItem[];
    const selected = page.model()[key];
    const hasLabels = options.length || [selected ?? []].flat().every(({ label }) => label);
    // nothing can be picked there: the list only names what the record does not
    if (page.isReadOnly() && hasLabels) return EMPTY;
    props.options = parentValue === previousValue ? options : [];
    if (!hasValue(selected)) props.storedValue = undefined;
    previousValue = parentValue;
    const optionsCall = loadOptions(parentValue);
    // whoever opens the field before the answer has come, or after none has come, asks anew
    optionListService.setFieldOptions(page.fields(), key, undefined, () => optionsCall);
    return optionsCall.pipe(
      map((newOptions) => ({ optionsCall, newOptions })),
      takeUntil(optionListService.navigationStart),
      catchError(() => EMPTY),
    );
  };
  parentValues.pipe(switchMap(updateOptions), takeUntilDestroyed()).subscribe(({ optionsCall, newOptions }) => {
    if (newOptions === undefined) return;
    optionListService.setFieldOptions(page.fields(), key, newOptions ?? [], () => optionsCall);
    page.patchModel({ [key]: withCurrentLabels(page.model()[key], newOptions ?? []) });
  });
}
