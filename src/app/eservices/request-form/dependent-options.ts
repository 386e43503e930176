import { effect, untracked } from '@angular/core';
import { Observable } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { getOptionValue, withCurrentLabels, withFallback, withStoredOptions } from '../../forms/option-lists.service';
import type { FormPage } from './form-page';

/** Option that is selected in a form field. */
export interface Selection {
  /** ID of the option. Empty if no option is selected. */
  selectedId: string;
  /** Whether the user has just selected the option. False if the form opens with it. */
  isUserChange: boolean;
}

/**
 * Calls `onSelection` with the selected option of a field, for example to load the mosques of the selected region. This
 * happens when the form opens, and each time the user selects another option. Must be called in the constructor of the
 * page, and only once for each field.
 */
export function watchSelection(page: FormPage, fieldKey: string, onSelection: (selection: Selection) => void) {
  onFormShown(page, () => {
    const props = page.getField(fieldKey)?.props;
    if (!props) return;
    // The field calls `onChange` when the user selects an option.
    props['onChange'] = ({ value }: { value: unknown }) =>
      onSelection({ selectedId: getOptionId(value), isUserChange: true });
    // The form can open with a selected option, for example in a correction.
    onSelection({ selectedId: getOptionId(page.model()[fieldKey]), isUserChange: false });
  });
}

const getOptionId = (option: unknown) => String(getOptionValue(option) ?? '');

/** Calls `callback` each time the page shows a form, and again after its options have been translated. */
function onFormShown(page: FormPage, callback: () => void) {
  effect(() => {
    const isFormOpen = page.phase() === 'form';
    // The effect also runs when these signals change: after the form was created again, and after a language change.
    page.fields();
    page.optionLists();
    // The callback reads the input of the user. Without `untracked`, each input would run the effect again.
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
 * Offers other options in a field each time the user selects an option in its parent field. For example, the field for
 * the mosque offers the mosques of the selected region. Must be called in the constructor of the page.
 */
export function loadDependentOptions(page: FormPage, { key, parentKey, loadOptions }: DependentOptions) {
  watchSelection(page, parentKey, ({ selectedId: parentId, isUserChange }) => {
    const isStoredParent = getOptionId(page.getField(parentKey)?.props?.storedValue) === parentId;
    const showOptions = (options?: OptionItem[] | null) => setOptions(page, key, options ?? [], isStoredParent);
    // The selected mosque is not in the new region.
    if (isUserChange) clearSelection(page, key);
    if (parentId) {
      // The user must not select a mosque of the previous region during the API call.
      if (isUserChange) showOptions([]);
      // A correction keeps its region, even if the mosques of this region fail to load.
      const keepsSelection = !isUserChange;
      const optionsCall = loadOptions(parentId);
      // The user can read a submitted request without these options.
      const apiCall = page.isReadOnly() ? optionsCall.pipe(withFallback([])) : optionsCall;
      page.loadForSelection(parentKey, apiCall, showOptions, { keepsSelection });
    } else {
      // Some fields offer the mosques of all regions until the user selects a region.
      showOptions(page.optionLists()[key]);
    }
  });
}

/**
 * Sets the options of a field. With `offersStoredOption`, the field also offers the option of the stored request, even if the
 * back office has removed it since.
 */
function setOptions(page: FormPage, fieldKey: string, options: OptionItem[], offersStoredOption: boolean) {
  const props = page.getField(fieldKey)?.props;
  if (props) props.options = offersStoredOption ? withStoredOptions(options, props.storedValue) : options;
  // The selected option of a stored request may have its name in another language.
  page.patchModel({ [fieldKey]: withCurrentLabels(page.model()[fieldKey], options) });
}

/** Clears a field as if the user did it, so that the fields that depend on it are cleared, too. */
function clearSelection(page: FormPage, fieldKey: string) {
  page.patchModel({ [fieldKey]: undefined });
  page.getField(fieldKey)?.props?.['onChange']?.({ value: undefined });
}
