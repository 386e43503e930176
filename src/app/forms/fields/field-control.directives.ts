import { Directive, ElementRef, inject, input, OnInit } from '@angular/core';
import { FieldType, FormlyFieldConfig } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';

const lockedMark = (field: FormlyFieldConfig) => (field.props?.disabled ? ' disabled' : '');

const showsError = (field: FormlyFieldConfig) =>
  !!field.options?.showError?.({ field, options: field.options, formControl: field.formControl } as FieldType);

const errorId = (field: FormlyFieldConfig) => (showsError(field) ? `${field.id}-error` : null);

/** What every input of the forms has: its name, its error, and what the definition says of it. */
@Directive({
  selector: '[appFieldInput]',
  host: {
    '[id]': 'field().id',
    '[attr.placeholder]': 'placeholder() || field().props?.placeholder || null',
    '[attr.required]': 'field().props?.required || null',
    '[attr.readonly]': 'field().props?.readonly || null',
    '[attr.aria-label]': 'name',
    '[attr.aria-description]': 'translate.instant(description())',
    '[attr.aria-invalid]': '!!error',
    '[attr.aria-describedby]': 'error',
  },
})
export class FieldInputDirective implements OnInit {
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly translate = inject(TranslateService);

  readonly field = input.required<FormlyFieldConfig>({ alias: 'appFieldInput' });
  readonly placeholder = input<string>();
  readonly description = input('forms.labels.input');

  ngOnInit() {
    const attributes = Object.entries(this.field().props?.attributes ?? {});
    for (const [name, value] of attributes) this.element.setAttribute(name, String(value));
  }

  protected get name() {
    return this.field().props?.label + lockedMark(this.field());
  }

  protected get error() {
    return errorId(this.field());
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
    const { label, placeholder } = this.field().props ?? {};
    return [label, this.choice() || placeholder].filter(Boolean).join(' ') + lockedMark(this.field());
  }

  protected get error() {
    return errorId(this.field());
  }
}
