import { computed, Directive, inject, signal, viewChild } from '@angular/core';
import { map, Observable } from 'rxjs';
import { CreateResult, OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { trackUnsavedChanges } from '../../common/navigation/unsaved-forms';
import { HistoryService } from '../../common/navigation/history.service';
import { DataLoader, DataPage } from '../../common/page/data-page';
import { OptionLists, OptionListService, OptionSource, withCurrentLabels } from '../../forms/option-lists.service';
import { FormDefinition, Model, retainFiles } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { FieldFocusService } from '../../forms/field-focus.service';
import { AccountFormComponent } from './account-form.component';

/**
 * A page around an account: it shows a form, sends it and tells how that ended.
 *
 * Whoever returns to the page finds the form as he left it. A change of language renews its choices; what was typed,
 * picked or attached stays.
 */
@Directive()
export abstract class AccountPage extends DataPage {
  protected readonly formService = inject(FormService);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly optionListService = inject(OptionListService);
  protected readonly history = inject(HistoryService);
  protected readonly fieldFocus = inject(FieldFocusService);
  protected readonly formComponent = viewChild(AccountFormComponent);

  /** The file with the form's definition. */
  protected abstract readonly form: unknown;
  /** Where the choices of the fields come from. */
  protected readonly optionSources: Record<string, OptionSource> = {};
  /** Whether somebody loses something who leaves the page before he has sent it. */
  protected readonly warnsAboutUnsavedChanges: boolean = false;
  private isSaved = false;
  protected readonly hasUnsavedChanges = trackUnsavedChanges(() =>
    this.warnsAboutUnsavedChanges && !this.isSaved ? this.formComponent() : undefined,
  );

  readonly model = signal<Model>({});
  private readonly definition = computed(() => this.formService.getForm(this.form));
  readonly fields: DataLoader<FormDefinition> = this.createLoader(() => {
    const fields = this.definition();
    return this.optionListService.loadOptions(this.optionSources, 'contact').pipe(
      map((lists) => {
        this.setOptions(fields, lists);
        return fields;
      }),
    );
  });

  protected load() {
    this.fields.load();
  }

  /** What was read once has been filled in, and belongs to the person now. */
  protected override refresh() {
    super.refresh(false);
  }

  /** Sends the complete form. */
  protected abstract submitForm(): unknown;

  submit() {
    return this.runExclusive(() => this.submitForm());
  }

  /** Gives the fields their choices, and what is chosen already its new name. */
  protected setOptions(fields: FormDefinition, lists: OptionLists) {
    this.optionListService.setOptions(fields, this.optionSources, lists, 'contact');
    const model = { ...this.model() };
    for (const [path, options] of Object.entries(lists)) updateSelectedLabels(model, path, options);
    this.model.set(model);
  }

  /** What a stored record names stays on offer, also where the list of its choices could not be read. */
  protected keepStoredOptions(record: object) {
    for (const path of Object.keys(this.optionSources)) {
      const storedOption = getValueAtPath(record, path.split('.'));
      const props = this.formService.getField(path, this.definition())?.props;
      if (!props || !storedOption?.['label']) continue;
      props.storedValue = storedOption;
      const options = (props.options ?? []) as OptionItem[];
      const isMissing = withCurrentLabels(storedOption, options) === storedOption;
      if (isMissing) props.options = [...options, storedOption];
    }
  }

  /** What the person has changed of the record that his form was filled with; both in the form in which they are sent. */
  protected getChanges(initialBody: Model, body: Model): Model {
    const serialize = (value: unknown) => JSON.stringify(value ?? '');
    const changes: Model = {};
    for (const [key, value] of Object.entries(body)) {
      const hasChanged = serialize(value) !== serialize(initialBody[key]);
      if (hasChanged) changes[key] = value;
    }
    return changes;
  }

  /** Whether all files have arrived; the person hears of it otherwise, and is led there. */
  protected validateUploads(): boolean {
    const errorKey = this.fieldFocus.focusFirstUploadError(this.definition());
    if (errorKey) this.commonService.showMessageBar(this.translate.instant(errorKey));
    return !errorKey;
  }

  /** Sends the form with its files. Without an answer they may have arrived all the same. */
  protected async sendWithFiles<T>(request: Observable<T>): Promise<T | undefined> {
    const response = await this.commonService.send(request);
    if (!response) retainFiles(this.definition(), this.model());
    return response;
  }

  /** Tells why what was sent is not taken over, by a key below "forms.notifications.submit". */
  protected showSubmitError(errorKey = 'errorMessageDetails') {
    return this.dialogs.showError(`forms.notifications.submit.${errorKey}`);
  }

  /** The same of an address that may have an account already, which the back office tells. */
  protected showResponseError(response: CreateResult | null | undefined, defaultErrorKey?: string) {
    const isEmailTaken = response?.errorMessage === 'emailAlreadyExist';
    return this.showSubmitError(isEmailTaken ? 'emailAlreadyExist' : defaultErrorKey);
  }

  /** Tells that it is done. Then the form is empty, and the next page opens. */
  protected async showSuccess(title: string, message: string, nextUrl: string) {
    this.isSaved = true;
    await this.dialogs.showMessage(title, message);
    this.resetForm();
    this.isSaved = false;
    this.history.returnTo(nextUrl);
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

/** Updates the labels of the selected options at a path such as "contact.nationality" to those in `options`. */
function updateSelectedLabels(model: Model, path: string, options: OptionItem[]) {
  const parentPath = path.split('.');
  const key = parentPath.pop()!;
  const parent = getValueAtPath(model, parentPath);
  if (parent?.[key]) parent[key] = withCurrentLabels(parent[key], options);
}
