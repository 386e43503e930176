import { effect, untracked } from '@angular/core';
import { Observable } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { getOptionValue, withCurrentLabels } from '../../forms/option-lists.service';
import type { FormPage } from './form-page';

/** Option that is selected in a form field. */
export interface Selection {
  /** ID of the option. Empty if no option is selected. */
  selectedId: string;
  /** Whether the user has just selected the option. False if the form opens with it. */
  isUserChange: boolean;
}

/**
 * Lets a page react to the selected option of a field, for example to load the mosques of the selected region. Calls
 * `onSelection` when the form opens, when the user selects another option, and after a language change, because the
 * loaded data is translated. Must be called in the constructor of the page.
 */
export function watchSelection(page: FormPage, fieldKey: string, onSelection: (selection: Selection) => void) {
  const toId = (fieldValue: unknown) => String(getOptionValue(fieldValue) ?? '');
  whenFormOpensOrIsTranslated(page, () => {
    const props = page.getField(fieldKey)?.props;
    if (!props) return;
    // The field calls `onChange` each time the user selects an option. It has only one such handler.
    props['onChange'] = ({ value }: { value: unknown }) => onSelection({ selectedId: toId(value), isUserChange: true });
    // The form can open with a selected option, for example in a correction.
    onSelection({ selectedId: toId(page.model()[fieldKey]), isUserChange: false });
  });
}

/** Calls `callback` each time the form opens, and each time its options have been loaded in another language. */
function whenFormOpensOrIsTranslated(page: FormPage, callback: () => void) {
  effect(() => {
    const isFormOpen = page.phase() === 'form';
    // Reading these signals runs the effect again when the form has new fields or new options.
    page.fields();
    page.optionLists();
    // The input of the user must not run the effect again, although the callback reads it.
    if (isFormOpen) untracked(callback);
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
  watchSelection(page, parentKey, async ({ selectedId: parentId, isUserChange }) => {
    // A mosque of the previous region is not valid in the new region.
    if (isUserChange) clearSelection(page, key);
    // Some fields offer all options until the user selects a region.
    if (!parentId) return showOptions(page, key, page.optionLists()[key] ?? []);
    // If the API call fails, the user sees an error and must select the region again.
    const loadedOptions = await page.loadForSelection(parentKey, loadOptions(parentId));
    showOptions(page, key, loadedOptions ?? []);
  });
}

function showOptions(page: FormPage, fieldKey: string, options: OptionItem[]) {
  const props = page.getField(fieldKey)?.props;
  if (props) props.options = options;
  // The selected option of a stored request may have its name in another language.
  page.patchModel({ [fieldKey]: withCurrentLabels(page.model()[fieldKey], options) });
}

/** Clears a field as if the user did it, so that the fields that depend on it are cleared, too. */
function clearSelection(page: FormPage, fieldKey: string) {
  page.patchModel({ [fieldKey]: undefined });
  page.getField(fieldKey)?.props?.['onChange']?.({ value: undefined });
}
