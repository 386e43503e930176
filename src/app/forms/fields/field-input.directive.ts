import { Directive, inject, input } from '@angular/core';
import { FieldType, FormlyAttributes } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';

/** What every input of the forms has: the field's attributes, its name, its error. */
@Directive({
  selector: '[appFieldInput]',
  hostDirectives: [{ directive: FormlyAttributes, inputs: ['formlyAttributes: appFieldInput'] }],
  host: {
    '[attr.aria-label]': 'name',
    '[attr.aria-description]': 'translate.instant(description())',
    '[attr.aria-invalid]': 'invalid',
    '[attr.aria-describedby]': 'invalid ? field.id + "-error" : null',
  },
})
export class FieldInputDirective {
  readonly description = input('forms.labels.input');

  protected readonly translate = inject(TranslateService);
  private readonly attributes = inject(FormlyAttributes, { self: true });

  protected get field() {
    return this.attributes.field;
  }

  protected get name() {
    return this.field.props?.label + (this.field.props?.disabled ? ' disabled' : '');
  }

  protected get invalid() {
    const { options, formControl } = this.field;
    return !!options?.showError?.({ field: this.field, options, formControl } as unknown as FieldType);
  }
}
