import { Component, inject, input, OnChanges, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup, FormGroupDirective } from '@angular/forms';
import { FormlyForm, FormlyFormOptions, FormlyValueChangeEvent } from '@ngx-formly/core';
import { Subject } from 'rxjs';
import { FormDefinition, FormState, Model } from './form-definition';
import { FieldFocusService } from './field-focus.service';
import { provideFormlyConfig } from './formly-config';

/**
 * Renders a form from its definition:
 *
 *     <form [formGroup]="form" (ngSubmit)="submit()">
 *       <app-form [form]="form" [fields]="fields()" [model]="model()" [state]="state()" />
 *     </form>
 *
 * An invalid submit focuses the first field with a validation error. User input changes the model object in place. To
 * fill fields from the page, pass a new model object. Properties of `state` may be changed in place if they existed
 * from the start.
 */
@Component({
  selector: 'app-form',
  imports: [FormlyForm],
  providers: [provideFormlyConfig()],
  template: `
    <formly-form
      [form]="form()"
      [fields]="fields()"
      [model]="model()"
      [options]="options"
      (modelChange)="modelChange.emit($event)"
    />
  `,
})
export class FormComponent implements OnChanges {
  readonly form = input.required<FormGroup>();
  readonly fields = input.required<FormDefinition>();
  readonly model = input.required<Model>();
  readonly state = input<FormState>({});
  /** Emits a copy of the model when the user changes a value. */
  readonly modelChange = output<Model>();

  /** Emits the key and the new value when the value of a field changes. Ignores the fields of repeated rows. */
  readonly fieldChange = output<{ key: string; value: unknown }>();

  private readonly fieldChanges = new Subject<FormlyValueChangeEvent>();
  protected readonly options: FormlyFormOptions = { fieldChanges: this.fieldChanges };

  constructor() {
    this.fieldChanges.pipe(takeUntilDestroyed()).subscribe(({ type, field, value }) => {
      const isInRepeatedRow = field.model !== this.model();
      if (type === 'valueChanges' && field.key && !isInRepeatedRow) {
        this.fieldChange.emit({ key: String(field.key), value });
      }
    });
    const fieldFocus = inject(FieldFocusService);
    inject(FormGroupDirective, { optional: true })
      ?.ngSubmit.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.form().invalid) return;
        this.form().markAllAsTouched();
        fieldFocus.focusFirstInvalidField(this.fields());
      });
  }

  ngOnChanges() {
    this.options.formState = this.state();
  }
}
