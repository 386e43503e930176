import { Directive, inject, signal, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { forkJoin, map, Observable, of } from 'rxjs';
import { CreateResult, OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { TrackedForm } from '../../common/navigation/drafts';
import { PageHistory } from '../../common/navigation/page-history';
import { DataLoader, DataPage } from '../../common/page/data-page';
import { FieldFocusService } from '../../forms/field-focus.service';
import { FormDefinition, FormState, Model } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { OptionLists, OptionListService, OptionSource, withCurrentLabels } from '../../forms/option-lists.service';
import { findFileError, prepareFiles } from '../../forms/submit-error';
import { AccountFormComponent } from './account-form.component';

/** Base class of the pages with a form for account data, such as the registration. */
@Directive()
export abstract class AccountPage extends DataPage {
  protected readonly formService = inject(FormService);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly fieldFocus = inject(FieldFocusService);
  protected readonly optionListService = inject(OptionListService);
  protected readonly router = inject(Router);
  protected readonly history = inject(PageHistory);
  private readonly formComponent = viewChild(AccountFormComponent);

  /** Field definitions of the form, imported from a JSON file. */
  protected abstract readonly form: unknown;
  /** Maps the path of each select field, such as "contact.nationality", to the source of its options. */
  protected readonly optionSources: Record<string, OptionSource> = {};
  /** Knows whether a long form has unsaved changes. Short forms, such as the sign-in, do not need it. */
  protected readonly trackedForm?: TrackedForm<Model>;

  readonly model = signal<Model>({});
  /** Data for the conditions in the form definition. */
  readonly state: FormState = {};
  /** Loads the options of the select fields and the initial values. Then fills in the values and creates the fields. */
  readonly fields: DataLoader<FormDefinition> = this.createLoader(() =>
    forkJoin([this.loadOptions(), this.loadInitialValues()]).pipe(
      map(([optionLists, initialValues]) => {
        this.model.set(translateSelectedOptions(this.takeUnsavedInput() ?? initialValues, optionLists));
        return this.createFields(optionLists);
      }),
    ),
  );

  get isLongForm(): boolean {
    return !!this.trackedForm;
  }

  constructor() {
    super();
    this.runAfterInactivity(() => this.onInactivity());
  }

  /** Clears the passwords after 15 minutes without activity, because another person may use the device then. */
  protected onInactivity() {
    this.formComponent()?.clearPasswords();
  }

  protected loadPageData() {
    // Shows the placeholder, because the user would lose what they type into the old form before the response.
    this.fields.clear();
    this.fields.load();
  }

  protected override refreshPageData() {
    this.reloadFailedData();
  }

  /** Loads the values with which the form opens, such as the stored account. */
  protected loadInitialValues(): Observable<Model> {
    return of({});
  }

  private loadOptions(): Observable<OptionLists> {
    return this.optionListService.loadOptions(this.optionSources, 'contact');
  }

  private createFields(optionLists: OptionLists): FormDefinition {
    const fields = this.formService.getForm(this.form);
    this.optionListService.setOptionsOfFields(fields, optionLists);
    return fields;
  }

  /** Clears a short form, such as the sign-in, because the next person on the device must not see the password. */
  override ionViewWillLeave() {
    super.ionViewWillLeave();
    if (!this.trackedForm) this.resetForm();
  }

  /** Returns the input that must survive when the form is created again, for example in another language. */
  private takeUnsavedInput(): Model | undefined {
    const isShortForm = !this.trackedForm;
    if (isShortForm || this.trackedForm.isUnsaved) return this.model();
    return this.trackedForm.takeDraft();
  }

  /** Sends the valid form to the back office. */
  protected abstract submitForm(): unknown;

  submit() {
    prepareFiles(this.fields.value() ?? []);
    return this.runUnlessActionIsRunning(() => this.submitForm());
  }

  /** Returns whether all selected files are uploaded. If not, shows an error and focuses the file field. */
  protected validateUploads(): boolean {
    const error = findFileError(this.fields.value() ?? []);
    if (!error) return true;
    this.commonService.showMessageBar(this.translate.instant(error.messageKey));
    this.fieldFocus.focusField(() => error.field);
    return false;
  }

  /** Shows an error message. `errorKey` is the part of the translation key after "forms.notifications.submit.". */
  protected showSubmitError(errorKey = 'errorMessageDetails') {
    return this.dialogs.showError(`forms.notifications.submit.${errorKey}`);
  }

  /**
   * Explains why the back office has rejected the form data. `defaultErrorKey` is the error if the email address is not
   * already taken.
   */
  protected showRejection(response: CreateResult | null | undefined, defaultErrorKey?: string) {
    const isEmailTaken = response?.errorMessage === 'emailAlreadyExist';
    return this.showSubmitError(isEmailTaken ? 'emailAlreadyExist' : defaultErrorKey);
  }

  /** Shows the success message, then clears the form and opens the next page. */
  protected async showSuccessAndNavigate(titleKey: string, messageKey: string, nextUrl: string) {
    this.trackedForm?.markAsSaved();
    await this.dialogs.showMessage(titleKey, messageKey);
    this.resetForm();
    await this.history.closeVisiblePage(nextUrl);
  }

  /**
   * Returns the URL of the sign-in page from which the user has come. If they have come from another page, returns that of
   * the ordinary sign-in page, with the return URL of this page.
   */
  protected getSignInUrl(): string {
    const { previousUrl } = this.history;
    if (previousUrl.startsWith('/sign-in')) return previousUrl;
    return this.router.createUrlTree(['/sign-in'], { queryParamsHandling: 'preserve' }).toString();
  }

  navigateBack() {
    this.commonService.goBackPage();
  }

  /** Clears the form. It then has no unsaved changes. */
  resetForm() {
    this.formComponent()?.reset();
    this.model.set({});
    this.trackedForm?.markAsSaved();
  }
}

/** Returns a copy of the form values in which the selected options have the labels of the current language. */
function translateSelectedOptions(values: Model, optionLists: OptionLists): Model {
  let translatedValues = { ...values };
  for (const [path, options] of Object.entries(optionLists))
    translatedValues = translateSelectedOption(translatedValues, path, options);
  return translatedValues;
}

/** Translates the selected option of one field. `path` is the path of the field, such as "contact.nationality". */
function translateSelectedOption(values: Model, path: string, options: OptionItem[]): Model {
  const [key, childKey] = path.split('.');
  const value = values[key];
  if (!value) return values;
  if (childKey) return { ...values, [key]: translateSelectedOption(value, childKey, options) };
  return { ...values, [key]: withCurrentLabels(value, options) };
}
