import { AfterViewChecked, Component, inject, input, OnChanges, output, SimpleChanges } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup, FormGroupDirective } from '@angular/forms';
import { FormlyForm, FormlyFormOptions } from '@ngx-formly/core';
import { Definition, FormState, Model } from './definition';
import { GuideService } from './guide.service';
import { LeavingService } from './leaving.service';
import { provideForms } from './registry';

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
  providers: [provideForms()],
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
  readonly fields = input.required<Definition>();
  readonly model = input.required<Model>();
  readonly state = input<FormState>({});
  /** A copy of the model after every change by the user. */
  readonly modelChange = output<Model>();

  protected readonly options: FormlyFormOptions = {};
  /** What the model held at the last look at it. */
  private seen: Model = {};

  constructor() {
    inject(LeavingService);
    const guide = inject(GuideService);
    inject(FormGroupDirective, { optional: true })
      ?.ngSubmit.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.form().invalid) return;
        this.form().markAllAsTouched();
        guide.toFault(this.fields());
      });
  }

  ngOnChanges({ form, model }: SimpleChanges) {
    this.options.formState = this.state();
    if (model && !form) this.keepEntries(model.previousValue);
  }

  ngAfterViewChecked() {
    this.seen = { ...this.model() };
  }

  /** What was entered after a page has copied the record to fill it, and before the copy has come here, goes on with it. */
  private keepEntries(former: Model) {
    const model = this.model();
    for (const [key, value] of Object.entries(former))
      if (value !== this.seen[key] && model[key] === this.seen[key]) model[key] = value;
  }
}
