import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { FormDefinition, FormField, getDataFields } from './form-definition';

/** Scrolls to a form field and focuses it. */
@Injectable({ providedIn: 'root' })
export class FieldFocusService {
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);

  /** Focuses the first field with a validation error. */
  focusFirstInvalidField(fields: FormDefinition) {
    this.focusField(() => this.findVisibleField(fields, ({ formControl }) => !!formControl?.invalid));
  }

  /** Focuses the first field that the user can edit. */
  focusFirstEditableField(fields: FormDefinition) {
    const isEditable = ({ formControl, props }: FormField) => !!formControl && !props?.disabled && !props?.readonly;
    this.focusField(() => this.findVisibleField(fields, isEditable));
  }

  /**
   * Focuses the first attachment field with a missing or rejected upload, and returns the translation key of its error.
   * Checks only the fields with the given keys, or all.
   */
  focusFirstUploadError(fields: FormDefinition, fieldKeys?: string[]): string | undefined {
    const checkedFields = getDataFields(fields).filter(({ key }) => !fieldKeys || fieldKeys.includes(key));
    // Does not stop at the first error, because checkUploads() also retries the failed uploads of each field.
    const results = checkedFields.map((field) => ({ field, errorKey: field.props.checkUploads?.() }));
    const firstError = results.find(({ errorKey }) => errorKey);
    if (firstError) this.focusField(() => firstError.field);
    return firstError?.errorKey;
  }

  /** Focuses a field after the next render. Calls `getField` only then, because the field may not exist before. */
  focusField(getField: () => FormField | undefined) {
    const scrollAndFocus = () => {
      const element = this.getFocusableElement(getField());
      // Also shows the label above the input and the validation error below.
      element?.closest('.velmo-field')?.scrollIntoView({ block: 'center' });
      element?.focus();
    };
    afterNextRender(scrollAndFocus, { injector: this.injector });
  }

  /** Returns the first input or button of a field. Returns undefined if the field is not visible. */
  getFocusableElement(field?: FormField): HTMLElement | undefined {
    const element = this.document.getElementById(field?.id ?? '');
    const control = element?.querySelector<HTMLElement>('input, button') ?? element;
    const isVisible = !!control?.getClientRects().length;
    return isVisible ? control : undefined;
  }

  /** Returns the first visible field that matches. Searches groups, too. */
  private findVisibleField(fields: FormDefinition, matches: (field: FormField) => boolean): FormField | undefined {
    for (const field of fields) {
      const match = field.fieldGroup ? this.findVisibleField(field.fieldGroup, matches) : field;
      const isVisible = !!this.getFocusableElement(match);
      if (match && isVisible && matches(match)) return match;
    }
    return undefined;
  }
}
