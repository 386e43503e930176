import { effect, inject, untracked } from '@angular/core';
import { Observable } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { getOptionValue, withCurrentLabels } from '../../forms/option-lists.service';
import { FormDefinition, Model } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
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
  const formService = inject(FormService);
  const toId = (fieldValue: unknown) => String(getOptionValue(fieldValue) ?? '');
  whenFormOpensOrIsTranslated(page, (fields) => {
    const props = formService.getField(fieldKey, fields)?.props;
    if (!props) return;
    // The field calls `onChange` after the user has selected an option.
    props['onChange'] = ({ value }: { value: unknown }) => onSelection({ selectedId: toId(value), isUserChange: true });
    onSelection({ selectedId: toId(page.model()[fieldKey]), isUserChange: false });
  });
}

/** Calls `callback` with the form fields when the form opens, and when its options are loaded in another language. */
function whenFormOpensOrIsTranslated(page: FormPage, callback: (fields: FormDefinition) => void) {
  effect(() => {
    const isFormOpen = page.phase() === 'form';
    const fields = page.fields();
    // The page loads new option lists after a language change. Reading the signal here runs the effect again.
    page.optionLists();
    // The input of the user must not run the effect again, although the callback reads it.
    if (isFormOpen) untracked(() => callback(fields));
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
  const getFieldProps = (): Model | undefined => formService.getField(key, page.fields())?.props;

  const showOptions = (options: OptionItem[]) => {
    const props = getFieldProps();
    if (props) props['options'] = options;
    // The selected option of a stored request may have its name in another language.
    page.patchModel({ [key]: withCurrentLabels(page.model()[key], options) });
  };

  watchSelection(page, parentKey, async ({ selectedId: parentId, isUserChange }) => {
    // A mosque of the previous region is not valid in the new region.
    if (isUserChange) clearSelection(page, key, getFieldProps());
    // Some fields already have options before the user selects an option in the parent field.
    const initialOptions = page.optionLists()[key];
    const options = parentId ? await page.loadForSelection(parentKey, loadOptions(parentId)) : initialOptions;
    showOptions(options ?? []);
  });
}

/** Clears a field as if the user did it, so that the fields that depend on it are cleared, too. */
function clearSelection(page: FormPage, fieldKey: string, fieldProps?: Model) {
  page.patchModel({ [fieldKey]: undefined });
  fieldProps?.['onChange']?.({ value: undefined });
}
