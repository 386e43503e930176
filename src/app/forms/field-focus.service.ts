import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { FormDefinition, FormField, getDataFields } from './form-definition';

/** Returns the field to focus. Called only after the next render, because the field may not exist before. */
type FieldGetter = () => FormField | undefined;

/** Scrolls to a form field and focuses it. */
@Injectable({ providedIn: 'root' })
export class FieldFocusService {
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  /** The fields that focusField() has received since the last render. The first visible one gets the focus. */
  private readonly targets: FieldGetter[] = [];

  /** Focuses the first field with a validation error. */
  focusFirstInvalidField(fields: FormDefinition) {
    this.focusFirstMatchingField(fields, ({ formControl }) => !!formControl?.invalid);
  }

  /** Focuses the first field that the user can edit. */
  focusFirstEditableField(fields: FormDefinition) {
    this.focusFirstMatchingField(
      fields,
      ({ formControl, props }) => !!formControl && !props?.disabled && !props?.readonly,
    );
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
    if (!firstError) return undefined;
    this.focusField(() => firstError.field);
    return firstError.errorKey;
  }

  /**
   * Focuses a field after the next render, when its validation error is visible. After several calls, only the first
   * visible field gets the focus.
   */
  focusField(getField: FieldGetter) {
    this.targets.push(getField);
    const isAlreadyScheduled = this.targets.length > 1;
    if (isAlreadyScheduled) return;
    afterNextRender(() => this.focusFirstVisibleField(), { injector: this.injector });
  }

  private focusFirstVisibleField() {
    // Empties the list, so that the next call of focusField() schedules a new focus.
    const fields = this.targets.splice(0).map((getField) => getField());
    const control = fields.map((field) => this.getFocusableElement(field)).find(Boolean);
    if (!control) return;
    const fieldElement = control.closest('.velmo-field') ?? control;
    fieldElement.scrollIntoView({ block: 'center' });
    control.focus({ preventScroll: true });
  }

  /** Returns the focusable element of a field: its first input or button. Returns null if the field is not visible. */
  getFocusableElement(field?: FormField): HTMLElement | null {
    const element = field?.id ? this.document.getElementById(field.id) : null;
    const control = element?.querySelector<HTMLElement>('input, button') ?? element;
    const isVisible = !!control?.getClientRects().length;
    return isVisible ? control : null;
  }

  private focusFirstMatchingField(fields: FormDefinition, matches: (field: FormField) => boolean) {
    this.focusField(() => findField(fields, (field) => matches(field) && !!this.getFocusableElement(field)));
  }
}

/** Returns the first field that matches. Searches nested groups and skips hidden fields. */
function findField(fields: FormDefinition, matches: (field: FormField) => boolean): FormField | undefined {
  for (const field of fields) {
    if (field.hide) continue;
    if (field.fieldGroup) {
      const match = findField(field.fieldGroup, matches);
      if (match) return match;
    } else if (matches(field)) return field;
  }
  return undefined;
}
