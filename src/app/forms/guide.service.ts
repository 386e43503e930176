import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { Definition, fieldsOf, FormField } from './definition';

/** Leads the person to the field that needs him next. */
@Injectable({ providedIn: 'root' })
export class GuideService {
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  /** Where this press is to lead, the most needed first. */
  private readonly aims: (() => FormField | undefined)[] = [];

  /** To the first field that is wrong. */
  toFault(fields: Definition) {
    this.toFirst(fields, ({ formControl }) => !!formControl?.invalid);
  }

  /** To the first field that can be filled. */
  toOpenField(fields: Definition) {
    this.toFirst(fields, ({ formControl, props }) => !!formControl && !props?.disabled && !props?.readonly);
  }

  /** To the first field, of all or of these, whose files cannot be sent yet: the key of the message that says why. */
  toWaitingFile(fields: Definition, keys?: string[]): string | undefined {
    const asked = fieldsOf(fields).filter(({ key }) => keys?.includes(key) ?? true);
    // all of them: each one sends again what it has lost
    const reasons = asked.map(({ props }) => props.waits?.());
    const first = reasons.findIndex(Boolean);
    if (first >= 0) this.to(() => asked[first]);
    return reasons[first];
  }

  /**
   * Once everything is drawn that the field has to say. At a press only the first leads whose field can be seen: what a
   * page misses first is needed more than the first fault, which its form looks for afterwards.
   */
  to(field: () => FormField | undefined) {
    if (this.aims.push(field) > 1) return;
    const lead = () => {
      const controls = this.aims.splice(0).map((aim) => this.controlOf(aim()));
      const control = controls.find(Boolean);
      (control?.closest('.velmo-field') ?? control)?.scrollIntoView({ block: 'center' });
      control?.focus({ preventScroll: true });
    };
    afterNextRender(lead, { injector: this.injector });
  }

  /** What takes the focus for a field that can be seen: the box itself, or the first choice or button in it. */
  controlOf(field?: FormField): HTMLElement | null {
    const element = field?.id ? this.document.getElementById(field.id) : null;
    const control = element?.querySelector<HTMLElement>('input, button') ?? element;
    return control?.getClientRects().length ? control : null;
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
