import { Directive, inject, input } from '@angular/core';
import { FieldType, FormlyAttributes, FormlyFieldConfig } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';

const lockedMark = (field: FormlyFieldConfig) => (field.props?.disabled ? ' disabled' : '');

const showsError = (field: FormlyFieldConfig) =>
  !!field.options?.showError?.({ field, options: field.options, formControl: field.formControl } as FieldType);

const errorId = (field: FormlyFieldConfig) => (showsError(field) ? `${field.id}-error` : null);

/** What every input of the forms has: the field's attributes, its name, its error. */
@Directive({
  selector: '[appFieldInput]',
  hostDirectives: [{ directive: FormlyAttributes, inputs: ['formlyAttributes: appFieldInput'] }],
  host: {
    '[attr.aria-label]': 'name',
    '[attr.aria-description]': 'translate.instant(description())',
    '[attr.aria-invalid]': '!!error',
    '[attr.aria-describedby]': 'error',
  },
})
export class FieldInputDirective {
  readonly description = input('forms.labels.input');

  protected readonly translate = inject(TranslateService);
  private readonly attributes = inject(FormlyAttributes, { self: true });

  protected get name() {
    return this.attributes.field.props?.label + lockedMark(this.attributes.field);
  }

  protected get error() {
    return errorId(this.attributes.field);
  }
}

/** A box that opens a wheel or a list; its name tells the choice too. */
@Directive({
  selector: 'button[appFieldButton]',
  host: {
    type: 'button',
    class: 'velmo-box',
    'aria-haspopup': 'dialog',
    '[id]': 'field().id',
    '[disabled]': 'field().props?.disabled',
    '[attr.aria-label]': 'name',
    '[attr.aria-describedby]': 'error',
  },
})
export class FieldButtonDirective {
  readonly field = input.required<FormlyFieldConfig>({ alias: 'appFieldButton' });
  readonly choice = input<string>();

  protected get name() {
    return [this.field().props?.label, this.choice()].filter(Boolean).join(' ') + lockedMark(this.field());
  }

  protected get error() {
    return errorId(this.field());
  }
}
