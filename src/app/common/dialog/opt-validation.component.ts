import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { normalizeOneTimeCode } from '../input-normalization';

/** Dialog in which the user enters a one-time code of six characters. */
@Component({
  selector: 'app-opt-validation',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <form class="velmo-message" (submit)="$event.preventDefault(); confirm()">
      <h2 id="code-heading">{{ 'otpValidation' | translate }}</h2>
      <div class="field" [class.velmo-invalid]="showError()">
        <div class="velmo-box">
          <input
            #field
            type="text"
            inputmode="numeric"
            dir="ltr"
            autocomplete="one-time-code"
            aria-labelledby="code-heading"
            aria-describedby="code-error"
            [attr.aria-invalid]="showError()"
            [placeholder]="'forms.labels.verificationCode' | translate"
            (input)="code.set(normalizeOneTimeCode(field.value))"
          />
        </div>
        @if (showError()) {
          <p id="code-error" class="velmo-error" role="alert">
            <ion-icon name="alert-circle" aria-hidden="true" />{{ 'forms.validations.otpValidation' | translate }}
          </p>
        }
      </div>
      <ion-button type="submit">{{ 'forms.buttons.confirm.label' | translate }}</ion-button>
      <ion-button fill="outline" (click)="close()">{{ 'forms.buttons.cancel.label' | translate }}</ion-button>
    </form>
  `,
  styles: '.field { width: 100%; text-align: start; }',
})
export class OptValidationComponent {
  private readonly modals = inject(ModalController);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected readonly normalizeOneTimeCode = normalizeOneTimeCode;
  readonly code = signal('');
  private readonly isSubmitted = signal(false);
  private readonly isValid = computed(() => this.code().length === 6);
  readonly showError = computed(() => this.isSubmitted() && !this.isValid());

  ionViewDidEnter() {
    this.field().nativeElement.focus();
  }

  confirm() {
    this.isSubmitted.set(true);
    if (this.isValid()) this.modals.dismiss(this.code());
    else this.field().nativeElement.focus();
  }

  close() {
    this.modals.dismiss();
  }
}
