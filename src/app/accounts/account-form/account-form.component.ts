import { Component, ElementRef, input, linkedSignal, output, signal, viewChild } from '@angular/core';
import { FormGroup, FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadedDirective, LoadState } from '../../common/page/loaded.directive';
import { FormDefinition, FormState, getDataFields, Model } from '../../forms/form-definition';
import { preventSubmitOnEnter } from '../../forms/enter-key';
import { FormComponent } from '../../forms/form.component';

/**
 * Form for account data, such as a registration or a profile. It emits `send` when the user submits valid values:
 *
 *     <app-account-form [fields]="fields" [model]="model()" (send)="submit()">
 *       <ion-button type="submit">…</ion-button>
 *     </app-account-form>
 *
 * Its content is placed below the fields, except for `<input>` elements, which are placed above them.
 */
@Component({
  selector: 'app-account-form',
  imports: [FormComponent, IonIcon, LoadedDirective, ReactiveFormsModule, TranslatePipe],
  template: `
    <form [formGroup]="form()" (ngSubmit)="submit()" (keydown.enter)="onEnterKey($event)">
      <ng-container *appLoaded="fields(); skeleton: skeleton(); let fields">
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
  /**
   * Loading state of the form's fields. If new fields load, the `<form>` element stays, because Ionic's submit buttons
   * keep a reference to it.
   */
  readonly fields = input.required<LoadState<FormDefinition>>();
  readonly model = input.required<Model>();
  readonly state = input<FormState>({});
  /**
   * When to show the note about missing fields: after every invalid submit (`always`), or only after the form has once
   * been submitted with valid values (`sent`).
   */
  readonly missingFieldsNote = input<'always' | 'sent'>();
  /** Whether Enter in the last field submits the form. */
  readonly submitOnEnterInLastField = input(false);
  /** Name of the skeleton placeholder that is visible while the form loads. */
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

  /** Clears all values and validation errors of the form. */
  reset() {
    this.submitted.set(false);
    // This event makes `FormGroupDirective` reset the form.
    this.formElement()?.nativeElement.dispatchEvent(new Event('reset', { bubbles: true }));
  }

  /** Clears the password fields and their validation errors. */
  clearPasswords() {
    const passwords = getDataFields(this.fields().value() ?? []).filter(({ type }) => type === 'password');
    for (const { key } of passwords) this.form().get(key)?.reset();
  }

  /**
   * Prevents the Enter key from submitting a form that uses `missingFieldsNote`. `submitOnEnterInLastField` allows it
   * in the last field.
   */
  protected onEnterKey(event: Event) {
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
