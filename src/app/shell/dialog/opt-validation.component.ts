import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { alertCircle } from 'ionicons/icons';

/** Asks for the six characters of a one-time code. */
@Component({
  selector: 'app-opt-validation',
  imports: [IonButton, IonIcon, IonInput, TranslatePipe],
  template: `
    <form class="velmo-message" (submit)="$event.preventDefault(); confirm()">
      <h2 id="code-heading">{{ 'otpValidation' | translate }}</h2>
      <div class="field" [class.velmo-invalid]="showError()">
        <ion-input
          fill="outline"
          dir="ltr"
          autocomplete="one-time-code"
          aria-labelledby="code-heading"
          [placeholder]="'forms.labels.verificationCode' | translate"
          (ionInput)="code.set($event.detail.value ?? '')"
        />
        @if (showError()) {
          <p class="velmo-error" role="alert">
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

  readonly code = signal('');
  private readonly confirmed = signal(false);
  private readonly valid = computed(() => this.code().length === 6);
  readonly showError = computed(() => this.confirmed() && !this.valid());

  constructor() {
    addIcons({ alertCircle });
  }

  confirm() {
    this.confirmed.set(true);
    if (this.valid()) this.modals.dismiss({ value: 'onConfirm', data: this.code() });
  }

  close() {
    this.modals.dismiss();
  }
}
