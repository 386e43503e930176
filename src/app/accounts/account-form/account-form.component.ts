import { Component, input, linkedSignal, viewChild } from '@angular/core';
import { FormGroup, FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { preventSubmitOnEnter } from '../../forms/enter-key';
import { getDataFields } from '../../forms/form-definition';
import { FormComponent } from '../../forms/form.component';
import type { AccountPage } from './account-page';

/**
 * Form of an `AccountPage`, such as the registration:
 *
 *     <app-account-form [page]="this">
 *       <ion-button type="submit">…</ion-button>
 *     </app-account-form>
 *
 * Its content is placed below the fields, except for `<input>` elements, which are placed above them.
 */
@Component({
  selector: 'app-account-form',
  imports: [FormComponent, IonIcon, LoadedDirective, ReactiveFormsModule, TranslatePipe],
  // The `<form>` element exists before its fields have loaded, because Ionic's submit buttons keep a reference to it.
  template: `
    <form #formDirective="ngForm" [formGroup]="form()" (ngSubmit)="submit()" (keydown.enter)="onEnterKey($event)">
      <ng-container *appLoaded="page().fields; skeleton: skeleton(); let fields">
        <ng-content select="input" />
        <app-form [form]="form()" [fields]="fields ?? []" [model]="page().model()" [state]="page().state" />
        @if (hasMissingFieldsNote() && formDirective.submitted && form().invalid) {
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
  readonly page = input.required<AccountPage>();
  /** Whether an invalid submit shows a note about missing fields below the form. */
  readonly hasMissingFieldsNote = input(true);
  /** Name of the skeleton placeholder that is visible while the form loads. */
  readonly skeleton = input('');

  protected readonly form = linkedSignal({
    source: () => this.page().fields.value(),
    computation: () => new FormGroup({}),
  });
  private readonly formDirective = viewChild(FormGroupDirective);

  /** Clears all values and validation errors of the form. */
  reset() {
    this.formDirective()?.resetForm();
  }

  /** Clears the password fields and their validation errors. */
  clearPasswords() {
    const passwords = getDataFields(this.page().fields.value() ?? []).filter(({ type }) => type === 'password');
    // Without an argument, `reset()` restores the value with which the form was created, such as the user's earlier input.
    for (const { key } of passwords) this.form().get(key)?.reset(null);
  }

  /** The Enter key submits only short forms, because users of long forms often close the on-screen keyboard with it. */
  protected onEnterKey(event: Event) {
    if (this.page().isLongForm) preventSubmitOnEnter(event);
  }

  protected submit() {
    if (this.form().valid) this.page().submit();
  }
}
