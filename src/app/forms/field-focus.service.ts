import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { FormDefinition, FormField, getDataFields } from './form-definition';

/** Leads the person to the field that needs him next. */
@Injectable({ providedIn: 'root' })
export class FieldFocusService {
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  /** Where this press is to lead, the most needed first. */
  private readonly targets: (() => FormField | undefined)[] = [];

  /** To the first field that is wrong. */
  focusFirstInvalid(fields: FormDefinition) {
    this.focusFirst(fields, ({ formControl }) => !!formControl?.invalid);
  }

  /** To the first field that can be filled. */
  focusFirstEditable(fields: FormDefinition) {
    this.focusFirst(fields, ({ formControl, props }) => !!formControl && !props?.disabled && !props?.readonly);
  }

  /** To the first field, of all or of these, whose files cannot be sent yet: the key of the message that says why. */
  focusFirstUploadError(fields: FormDefinition, keys?: string[]): string | undefined {
    const checkedFields = getDataFields(fields).filter(({ key }) => keys?.includes(key) ?? true);
    // all of them: each one sends again what it has lost
    const errors = checkedFields.map(({ props }) => props.checkUploads?.());
    const firstErrorIndex = errors.findIndex(Boolean);
    if (firstErrorIndex >= 0) this.focusField(() => checkedFields[firstErrorIndex]);
    return errors[firstErrorIndex];
  }

  /**
   * Once everything is drawn that the field has to say. At a press only the first leads whose field can be seen: what a
   * page misses first is needed more than the first fault, which its form looks for afterwards.
   */
  focusField(getField: () => FormField | undefined) {
    if (this.targets.push(getField) > 1) return;
    const focusTarget = () => {
      const controls = this.targets.splice(0).map((getTarget) => this.getControlElement(getTarget()));
      const control = controls.find(Boolean);
      (control?.closest('.velmo-field') ?? control)?.scrollIntoView({ block: 'center' });
      control?.focus({ preventScroll: true });
    };
    afterNextRender(focusTarget, { injector: this.injector });
  }

  /** What takes the focus for a field that can be seen: the box itself, or the first choice or button in it. */
  getControlElement(field?: FormField): HTMLElement | null {
    const element = field?.id ? this.document.getElementById(field.id) : null;
    const control = element?.querySelector<HTMLElement>('input, button') ?? element;
    return control?.getClientRects().length ? control : null;
  }

  private focusFirst(fields: FormDefinition, matches: (field: FormField) => boolean) {
    this.focusField(() => findField(fields, (field) => matches(field) && !!this.getControlElement(field)));
  }
}

function findField(fields: FormDefinition, matches: (field: FormField) => boolean): FormField | undefined {
  for (const field of fields) {
    if (field.hide) continue;
    const found = field.fieldGroup ? findField(field.fieldGroup, matches) : matches(field) && field;
    if (found) return found;
  }
  return undefined;
}
