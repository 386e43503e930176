import { Component, ElementRef, input, linkedSignal, output, signal, viewChild } from '@angular/core';
import { FormGroup, FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadedDirective, LoadState } from '../../common/page/loaded.directive';
import { FormDefinition, FormState, getDataFields, Model } from '../../forms/form-definition';
import { preventSubmitOnEnter } from '../../forms/enter-key';
import { FormComponent } from '../../forms/form.component';

/**
 * A form with its buttons, which stand in its content. It sends itself only when it is valid:
 *
 *     <app-account-form [fields]="fields" [model]="model()" (send)="submit()">
 *       <ion-button type="submit">…</ion-button>
 *     </app-account-form>
 *
 * An input in its content goes before the fields.
 */
@Component({
  selector: 'app-account-form',
  imports: [FormComponent, IonIcon, LoadedDirective, ReactiveFormsModule, TranslatePipe],
  template: `
    <form [formGroup]="form()" (ngSubmit)="submit()" (keydown.enter)="onEnter($event)">
      <ng-container *appLoaded="fields(); skeleton: skeleton(); keepContent: true; let fields">
        <ng-content select="input" />
        <app-form [form]="form()" [fields]="fields ?? []" [model]="model()" [state]="state()" />
        @if (submitted() && form().invalid) {
          <p class="velmo-notice is-error" role="alert">
            <ion-icon name="alert-circle" aria-hidden="true" />{{ 'forms.validations.formMissingFields' | translate }}
          </p>
        }
        <ng-content />
      </ng-container>
    </form>
  `,
})
export class AccountFormComponent {
  /** A new definition is drawn with new controls, over the same model. The kit's buttons stay with their first form. */
  readonly fields = input.required<LoadState<FormDefinition>>();
  readonly model = input.required<Model>();
  readonly state = input<FormState>({});
  /** When fields are missing, a note below the form says so: after every submit, or only after one that was sent. */
  readonly missingFieldsNote = input<'always' | 'sent'>();
  /** Whether Enter in the last box sends. */
  readonly submitOnEnterInLastField = input(false);
  /** The kind of placeholder that stands in for a form whose choices are awaited too. */
  readonly skeleton = input('');
  readonly send = output();

  protected readonly form = linkedSignal({
    source: () => this.fields().value(),
    computation: () => new FormGroup({}),
  });
  protected readonly submitted = signal(false);
  private readonly formElement = viewChild<FormGroupDirective, ElementRef<Element>>(FormGroupDirective, {
    read: ElementRef,
  });

  /** Empties the form, as if nobody had touched it. */
  reset() {
    this.submitted.set(false);
    // the page hears of it, too
    this.formElement()?.nativeElement.dispatchEvent(new Event('reset', { bubbles: true }));
  }

  /** Empties the boxes for passwords, as if nobody had touched them. */
  clearPasswords() {
    const passwords = getDataFields(this.fields().value() ?? []).filter(({ type }) => type === 'password');
    for (const { key } of passwords) this.form().get(key)?.reset();
  }

  /** Enter sends what somebody knows by heart, such as a sign-in. Where something may be missing, only the button sends. */
  protected onEnter(event: Event) {
    const inputs = this.formElement()!.nativeElement.querySelectorAll('input');
    const isLastInput = event.target === inputs[inputs.length - 1];
    const canSubmit = !this.missingFieldsNote() || (this.submitOnEnterInLastField() && isLastInput);
    if (!canSubmit) preventSubmitOnEnter(event);
  }

  protected submit() {
    const isValid = this.form().valid;
    const noteMode = this.missingFieldsNote();
    if (noteMode === 'always' || (noteMode === 'sent' && isValid)) this.submitted.set(true);
    if (isValid) this.send.emit();
  }
}
