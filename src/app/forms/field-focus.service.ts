import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { FormDefinition, FormField } from './form-definition';

/** Height in pixels that a toast and the tab bar can cover at the bottom of the screen. */
const COVERED_HEIGHT = 130;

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

  /** Focuses a field after the next render. Calls `getField` only then, because the field may not exist before. */
  focusField(getField: () => FormField | undefined) {
    const scrollAndFocus = () => {
      const element = this.getFocusableElement(getField());
      const field = element?.closest('.velmo-field');
      // Otherwise, the buttons would move, and a second tap on "Submit" could hit "Cancel".
      if (field && !isWholeFieldVisible(field)) field.scrollIntoView({ block: 'center' });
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

  private findVisibleField(fields: FormDefinition, matches: (field: FormField) => boolean): FormField | undefined {
    return getFieldsInGroups(fields).find((field) => matches(field) && this.getFocusableElement(field));
  }
}

/** Whether the page shows a whole field, with the label above the input and the validation error below. */
function isWholeFieldVisible(field: Element): boolean {
  const { top, bottom } = field.getBoundingClientRect();
  const topOfPage = field.closest('ion-content')!.getBoundingClientRect().top;
  return top >= topOfPage && bottom <= window.innerHeight - COVERED_HEIGHT;
}

/** Returns the single fields of a form, also those in groups and rows. */
const getFieldsInGroups = (fields: FormDefinition): FormField[] =>
  fields.flatMap((field) => (field.fieldGroup ? getFieldsInGroups(field.fieldGroup) : [field]));
