import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { Definition, FormField } from './definition';

/** Leads the person to the field that needs him next. */
@Injectable({ providedIn: 'root' })
export class GuideService {
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);

  /** To the first field that is wrong. */
  toFault(fields: Definition) {
    this.toFirst(fields, ({ formControl }) => !!formControl?.invalid);
  }

  /** To the first field that can be filled. */
  toOpenField(fields: Definition) {
    this.toFirst(fields, ({ formControl, props }) => !!formControl && !props?.disabled && !props?.readonly);
  }

  /** To where somebody is needed more than at the first fault, which a form looks for at the same press. */
  to(field: () => FormField | undefined) {
    queueMicrotask(() => this.lead(field));
  }

  /** Once everything is drawn that the field has to say. */
  private lead(field: () => FormField | undefined) {
    const lead = () => {
      const control = this.controlOf(field());
      (control?.closest('.velmo-field') ?? control)?.scrollIntoView({ block: 'center' });
      control?.focus({ preventScroll: true });
    };
    afterNextRender(lead, { injector: this.injector });
  }

  /** What takes the focus for a field: the box itself, or the first choice or button in it. */
  controlOf(field?: FormField): HTMLElement | null {
    const element = field?.id ? this.document.getElementById(field.id) : null;
    return element?.querySelector<HTMLElement>('input, button') ?? element;
  }

  private toFirst(fields: Definition, matches: (field: FormField) => boolean) {
    this.lead(() => firstOf(fields, (field) => matches(field) && !!this.controlOf(field)));
  }
}

function firstOf(fields: Definition, matches: (field: FormField) => boolean): FormField | undefined {
  for (const field of fields) {
    if (field.hide) continue;
    const found = field.fieldGroup ? firstOf(field.fieldGroup, matches) : matches(field) && field;
    if (found) return found;
  }
  return undefined;
}
