import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { Definition, FormField } from './definition';

/** Leads the person to the field that needs him next. */
@Injectable({ providedIn: 'root' })
export class GuideService {
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  private isLeading = false;

  /** To the first field that is wrong. */
  toFault(fields: Definition) {
    this.toFirst(fields, ({ formControl }) => !!formControl?.invalid);
  }

  /** To the first field that can be filled. */
  toOpenField(fields: Definition) {
    this.toFirst(fields, ({ formControl, props }) => !!formControl && !props?.disabled && !props?.readonly);
  }

  /**
   * Once everything is drawn that the field has to say. Whoever leads first at a press leads alone: what a page misses
   * first is needed more than the first fault, which its form looks for afterwards.
   */
  to(field: () => FormField | undefined) {
    if (this.isLeading) return;
    this.isLeading = true;
    const lead = () => {
      this.isLeading = false;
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
    this.to(() => firstOf(fields, (field) => matches(field) && !!this.controlOf(field)));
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
