import { Component, ElementRef, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';

/** Layout of a sheet modal: a title, the projected picker, and buttons to confirm, clear and cancel. */
@Component({
  selector: 'app-sheet',
  host: { '(document:ionModalDidPresent)': 'focusPicker()' },
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <h2>{{ title() }}</h2>
    <ng-content />
    @if (clearable()) {
      <ion-button expand="block" fill="clear" (click)="modals.dismiss(null)">
        {{ 'forms.buttons.clear.label' | translate }}
      </ion-button>
    }
    <p class="velmo-error" role="alert" translate="no">
      @if (errorKey(); as key) {
        <ion-icon name="alert-circle" aria-hidden="true" />{{ key | translate }}
      }
    </p>
    <div class="buttons">
      <ion-button expand="block" (click)="confirmed.emit()">{{ 'forms.buttons.select.label' | translate }}</ion-button>
      <ion-button expand="block" fill="clear" (click)="modals.dismiss()">
        {{ 'forms.buttons.cancel.label' | translate }}
      </ion-button>
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--velmo-space-5) var(--velmo-space-4) 0;
    }
    h2 {
      margin-block-end: var(--velmo-space-3);
      font-size: var(--velmo-text-lg);
    }
    /* Reserves space for the error message, so that the picker columns do not move when it appears. */
    p {
      min-height: calc(1em * var(--velmo-leading-tight));
      margin-block: var(--velmo-space-1) var(--velmo-space-2);
    }
    /* The buttons stay visible if the sheet is higher than the screen. */
    .buttons {
      position: sticky;
      inset-block-end: 0;
      padding-block-end: calc(var(--velmo-space-4) + var(--velmo-bar-below));
      background: var(--velmo-surface);
    }
    @media (max-height: 500px) {
      .buttons {
        display: flex;
        padding-block-start: var(--velmo-space-2);
      }
      ion-button {
        flex: 1;
      }
    }
  `,
})
export class SheetComponent {
  readonly title = input.required<string>();
  /** Whether the user can clear the value. */
  readonly clearable = input(false);
  /** Translation key of the error below the picker. */
  readonly errorKey = input<string>();
  /** Emits when the user clicks "Select". */
  readonly confirmed = output();

  protected readonly modals = inject(ModalController);
  private readonly sheet: HTMLElement = inject(ElementRef).nativeElement;

  /** Focuses the first control of the picker, so that the user can type the value at once. */
  protected focusPicker() {
    this.sheet.querySelector<HTMLElement>('[role=slider], select')?.focus();
  }
}
