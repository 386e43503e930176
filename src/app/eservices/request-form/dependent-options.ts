import { effect, inject, untracked } from '@angular/core';
import { Observable } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { getOptionValue, withCurrentLabels } from '../../forms/option-lists.service';
import { FormService } from '../../forms/form.service';
import type { FormPage } from './form-page';

/**
 * Calls `onSelection` when the form opens, after a language change, and when the user selects another option in a field.
 * The ID is empty if no option is selected. Must be called in the constructor of the page. Replaces the `onChange`
 * callback of the field.
 */
export function watchSelection(
  page: FormPage,
  key: string,
  onSelection: (selectedId: string, isUserChange: boolean) => void,
) {
  const formService = inject(FormService);
  const toId = (fieldValue: unknown) => String(getOptionValue(fieldValue) ?? '');
  effect(() => {
    // Reads this signal, so that the effect runs again when the options are loaded in another language.
    page.optionLists();
    const isFormOpen = page.phase() === 'form';
    const props = formService.getField(key, page.fields())?.props;
    if (!isFormOpen || !props) return;
    props['onChange'] = ({ value }: { value: unknown }) => onSelection(toId(value), true);
    untracked(() => onSelection(toId(page.model()[key]), false));
  });
}

interface DependentOptions {
  /** Key of the field whose options change. */
  key: string;
  /** Key of the field in which the user selects an option first, such as the region. */
  parentKey: string;
  loadOptions: (parentId: string) => Observable<OptionItem[] | null>;
}

/**
 * Loads the options of a field that depend on the selected option of another field, such as the mosques of a region.
 * Must be called in the constructor of the page.
 */
export function loadDependentOptions(page: FormPage, { key, parentKey, loadOptions }: DependentOptions) {
  const formService = inject(FormService);
  const clearField = () => {
    page.patchModel({ [key]: undefined });
    // Clears the fields that depend on this field in turn, such as the type of the mosque.
    formService.getField(key, page.fields())?.props?.['onChange']?.({ value: undefined });
  };
  watchSelection(page, parentKey, async (parentId, isUserChange) => {
    if (isUserChange) clearField();
    // Some fields already have options before the user selects an option in the parent field.
    const initialOptions = page.optionLists()[key];
    const options = parentId ? await page.loadForSelection(parentKey, loadOptions(parentId)) : initialOptions;
    const props = formService.getField(key, page.fields())?.props;
    if (props) props.options = options ?? [];
    page.patchModel({ [key]: withCurrentLabels(page.model()[key], options ?? []) });
  });
}
