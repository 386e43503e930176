import { computed, Directive, inject, signal, viewChild } from '@angular/core';
import { map, Observable } from 'rxjs';
import { CreateResult, OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { TrackedForm } from '../../common/navigation/drafts';
import { DataLoader, DataPage } from '../../common/page/data-page';
import { OptionLists, OptionListService, OptionSource, withCurrentLabels } from '../../forms/option-lists.service';
import { FormDefinition, Model, retainFiles } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { FieldFocusService } from '../../forms/field-focus.service';
import { AccountFormComponent } from './account-form.component';

/**
 * Base class of the pages with a form for account data, such as the registration. The entered values stay when the user
 * navigates back to the page or changes the language.
 */
@Directive()
export abstract class AccountPage extends DataPage {
  protected readonly formService = inject(FormService);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly optionListService = inject(OptionListService);
  protected readonly fieldFocus = inject(FieldFocusService);
  protected readonly formComponent = viewChild(AccountFormComponent);

  /** Field definitions of the form, imported from a JSON file. */
  protected abstract readonly form: unknown;
  /** Maps the path of each select field, such as "contact.nationality", to the source of its options. */
  protected readonly optionSources: Record<string, OptionSource> = {};
  /** Knows whether the form has unsaved changes. Undefined if the user may leave the form without confirmation. */
  protected readonly trackedForm?: TrackedForm<Model>;

  readonly model = signal<Model>({});
  private readonly definition = computed(() => this.formService.getForm(this.form));
  readonly fields: DataLoader<FormDefinition> = this.createLoader(() => {
    const fields = this.definition();
    return this.optionListService.loadOptions(this.optionSources, 'contact').pipe(
      map((lists) => {
        this.setSelectOptions(fields, lists);
        return fields;
      }),
    );
  });

  protected loadPageData() {
    this.fields.load();
  }

  protected override refreshPageData() {
    this.reloadFailedData();
  }

  /** Sends the valid form to the back office. */
  protected abstract submitForm(): unknown;

  submit() {
    return this.runUnlessActionIsRunning(() => this.submitForm());
  }

  /** Sets the options of the select fields, and updates the labels of selected options after a language change. */
  protected setSelectOptions(fields: FormDefinition, optionLists: OptionLists) {
    this.optionListService.setOptionsOfFields(fields, this.optionSources, optionLists, 'contact');
    const model = { ...this.model() };
    for (const [path, options] of Object.entries(optionLists)) updateSelectedLabels(model, path, options);
    this.model.set(model);
  }

  /**
   * Adds the selected options of a stored record to the select fields, so that they are visible even if the other
   * options fail to load.
   */
  protected addStoredOptionsToSelectFields(storedRecord: object) {
    for (const path of Object.keys(this.optionSources)) {
      const storedOption = getValueAtPath(storedRecord, path.split('.'));
      const props = this.formService.getField(path, this.definition())?.props;
      if (!props || !storedOption?.['label']) continue;
      props.storedValue = storedOption;
      const options = (props.options ?? []) as OptionItem[];
      // `withCurrentLabels()` returns the same object if `options` does not contain the stored option.
      const isMissing = withCurrentLabels(storedOption, options) === storedOption;
      if (isMissing) props.options = [...options, storedOption];
    }
  }

  /** Returns the values of `editedBody` that differ from `initialBody`. */
  protected getChangedValues(initialBody: Model, editedBody: Model): Model {
    const serialize = (value: unknown) => JSON.stringify(value ?? '');
    const changes: Model = {};
    for (const [key, value] of Object.entries(editedBody)) {
      const hasChanged = serialize(value) !== serialize(initialBody[key]);
      if (hasChanged) changes[key] = value;
    }
    return changes;
  }

  /** Returns whether all selected files are uploaded. If not, shows an error and focuses the file field. */
  protected validateUploads(): boolean {
    const errorKey = this.fieldFocus.focusFirstUploadError(this.definition());
    if (errorKey) this.commonService.showMessageBar(this.translate.instant(errorKey));
    return !errorKey;
  }

  /**
   * Sends an API call whose body refers to uploaded files. If there is no response, keeps the files, because the back
   * office may have received the data anyway.
   */
  protected async sendRequestWithFiles<T>(request: Observable<T>): Promise<T | undefined> {
    const response = await this.commonService.send(request);
    if (!response) retainFiles(this.definition(), this.model());
    return response;
  }

  /** Shows an error message. `errorKey` is the part of the translation key after "forms.notifications.submit.". */
  protected showSubmitError(errorKey = 'errorMessageDetails') {
    return this.dialogs.showError(`forms.notifications.submit.${errorKey}`);
  }

  /**
   * Shows an error after the back office has rejected the form data. `defaultErrorKey` applies unless the email address
   * is already taken.
   */
  protected showResponseError(response: CreateResult | null | undefined, defaultErrorKey?: string) {
    const isEmailTaken = response?.errorMessage === 'emailAlreadyExist';
    return this.showSubmitError(isEmailTaken ? 'emailAlreadyExist' : defaultErrorKey);
  }

  /** Shows the success message, then clears the form and opens the next page. */
  protected async showSuccessAndNavigate(titleKey: string, messageKey: string, nextUrl: string) {
    this.trackedForm?.markAsSaved();
    await this.dialogs.showMessage(titleKey, messageKey);
    this.resetForm();
    this.commonService.replacePage(nextUrl);
  }

  /** Fills in the input that the user has left unsaved on their last visit, if any. */
  protected restoreDraft() {
    const draft = this.trackedForm?.takeDraft();
    if (draft) this.model.set(draft);
  }

  navigateBack() {
    this.commonService.goBackPage();
  }

  resetForm() {
    this.formComponent()?.reset();
    this.model.set({});
  }
}

/** Returns the value at a path of property names, such as ['contact', 'nationality']. */
function getValueAtPath(record: Model, path: string[]): Model | undefined {
  return path.reduce<Model | undefined>((value, key) => value?.[key], record);
}

/**
 * Updates the label of a selected option after a language change. `path` is the path of the select field, such as
 * "contact.nationality".
 */
function updateSelectedLabels(model: Model, path: string, options: OptionItem[]) {
  const parentPath = path.split('.');
  const key = parentPath.pop()!;
  const parent = getValueAtPath(model, parentPath);
  if (parent?.[key]) parent[key] = withCurrentLabels(parent[key], options);
}
