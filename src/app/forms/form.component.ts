import { AfterViewChecked, Component, inject, input, OnChanges, output, SimpleChanges } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup, FormGroupDirective } from '@angular/forms';
import { FormlyForm, FormlyFormOptions } from '@ngx-formly/core';
import { FormDefinition, FormState, Model } from './form-definition';
import { FieldFocusService } from './field-focus.service';
import { DeferredBlurService } from './deferred-blur.service';
import { provideFormlyConfig } from './formly-config';

/**
 * Draws a form from its definition.
 *
 *     <form [formGroup]="form" (ngSubmit)="submit()">
 *       <app-form [form]="form" [fields]="fields()" [model]="model()" [state]="state()" />
 *     </form>
 *
 * A press on the form's button leads to the first field that is wrong. What the user enters goes into the model record
 * itself. To fill fields, hand over a new record. Flags of the form state may be changed in place, as long as the record
 * held them from the start.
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
export class FormComponent implements OnChanges, AfterViewChecked {
  readonly form = input.required<FormGroup>();
  readonly fields = input.required<FormDefinition>();
  readonly model = input.required<Model>();
  readonly state = input<FormState>({});
  /** A copy of the model after every change by the user. */
  readonly modelChange = output<Model>();

  protected readonly options: FormlyFormOptions = {};
  /** What the model held at the last look at it. */
  private lastModel: Model = {};

  constructor() {
    inject(DeferredBlurService);
    const fieldFocus = inject(FieldFocusService);
    inject(FormGroupDirective, { optional: true })
      ?.ngSubmit.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.form().invalid) return;
        this.form().markAllAsTouched();
        fieldFocus.focusFirstInvalid(this.fields());
      });
  }

  ngOnChanges({ form, model }: SimpleChanges) {
    this.options.formState = this.state();
    if (model && !form) this.keepRecentInput(model.previousValue);
  }

  ngAfterViewChecked() {
    this.lastModel = { ...this.model() };
  }

  /** What was entered after a page has copied the record to fill it, and before the copy has come here, goes on with it. */
  private keepRecentInput(previousModel: Model) {
    const model = this.model();
    for (const [key, value] of Object.entries(previousModel))
      if (value !== this.lastModel[key] && model[key] === this.lastModel[key]) model[key] = value;
  }
}
