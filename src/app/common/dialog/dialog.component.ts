import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import tick from './blue-tick-icon.svg' with { loader: 'dataurl' };
import error from './circle-close-icon.svg' with { loader: 'dataurl' };
import question from './question-icon.svg' with { loader: 'dataurl' };
import { DialogData, DialogResult } from './dialog-data';

/** The app's message and confirmation dialog, pictures and all: one about a lost connection can fetch none. */
@Component({
  selector: 'app-dialog-module',
  imports: [IonButton, TranslatePipe],
  template: `
    <div class="velmo-message">
      <button
        class="velmo-icon-button"
        type="button"
        [attr.aria-label]="'identity.' + sign() + '-icon.title' | translate"
        (click)="close()"
      >
        <img alt="" width="56" height="56" [class.velmo-mirror]="sign() === 'question'" [src]="pictures[sign()]" />
      </button>
      <h2 [innerHTML]="data().title"></h2>
      <div [class.side]="data().isSideAlignment" [innerHTML]="data().message"></div>
      @if (data().subject; as subject) {
        <p class="velmo-number">
          <bdi>{{ subject }}</bdi>
        </p>
      }
      @if (data().code; as code) {
        <p class="velmo-number">
          {{ 'forms.labels.orderNumber' | translate }}: &nbsp; <bdi dir="ltr">{{ code }}</bdi>
        </p>
        <ion-button (click)="close()">{{ 'forms.buttons.Ok.label' | translate }}</ion-button>
      } @else {
        <ion-button (click)="close('onConfirm')">{{ 'forms.buttons.confirm.label' | translate }}</ion-button>
        @if (data().confirm) {
          <ion-button fill="outline" (click)="close()">{{ 'forms.buttons.cancel.label' | translate }}</ion-button>
        }
      }
    </div>
  `,
  styles: '.side { width: 100%; text-align: start; }',
})
export class DialogComponent {
  private readonly modals = inject(ModalController);

  readonly data = input.required<DialogData>();
  protected readonly pictures = { error, question, tick };
  protected readonly sign = computed(() => {
    const { error, confirm } = this.data();
    return error ? 'error' : confirm ? 'question' : 'tick';
  });

  close(result?: DialogResult) {
    this.modals.dismiss(result);
  }
}
