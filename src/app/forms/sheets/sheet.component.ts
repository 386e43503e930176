import { Component, ElementRef, inject, input, linkedSignal, Signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';

/** Layout of a sheet modal: a title, the projected picker, and buttons to confirm, clear and cancel. */
@Component({
  selector: 'app-sheet',
  host: { '(keydown)': 'onKeydown($event)' },
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <h2>{{ title() }}</h2>
    <ng-content />
    @if (clearable()) {
      <ion-button expand="block" fill="clear" (click)="modals.dismiss(null)">
        {{ 'forms.buttons.clear.label' | translate }}
      </ion-button>
    }
    @if (error() || visibleError()) {
      <p class="velmo-error" role="alert">
        @if (visibleError(); as reason) {
          <ion-icon name="alert-circle" aria-hidden="true" />{{ reason | translate }}
        }
      </p>
    }
    <div class="buttons">
      <ion-button expand="block" (click)="confirmValue()">{{ 'forms.buttons.select.label' | translate }}</ion-button>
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
  /**
   * The selected value. This input contains a signal, because the user can confirm before change detection updates the
   * inputs.
   */
  readonly value = input.required<Signal<unknown>>();
  readonly error = input<Signal<string | undefined>>();
  /** Whether the user can clear the value. */
  readonly clearable = input(false);

  protected readonly modals = inject(ModalController);
  private readonly sheet: HTMLElement = inject(ElementRef).nativeElement;
  /**
   * Translation key of the error below the picker. It appears when the user confirms an invalid value and disappears
   * when they select another value.
   */
  protected readonly visibleError = linkedSignal<unknown, string | undefined>({
    source: () => this.value()(),
    computation: () => undefined,
  });

  constructor() {
    // If the user has scrolled down in the sheet, a swipe down must scroll back up instead of closing the sheet.
    const keepSheetOpen = (event: Event) => {
      const isScrolled = this.sheet.parentElement!.scrollTop > 0;
      if (isScrolled) event.stopPropagation();
    };
    this.sheet.addEventListener('touchstart', keepSheetOpen, { passive: true });
  }

  /** Closes the sheet with the current value, or shows the error if the value is not valid. */
  confirmValue() {
    const error = this.error()?.();
    this.visibleError.set(error);
    if (!error) this.modals.dismiss(this.value()());
  }

  protected onKeydown(event: KeyboardEvent) {
    const { key } = event;
    const target = event.target as HTMLElement;
    const isInPickerColumn = target.role === 'slider';
    const confirmsValue = isInPickerColumn && (key === 'Enter' || key === ' ');
    // The title has the focus when the sheet opens, but the arrow keys must already change the first column.
    const isForFirstColumn = target.matches('h2') && key.startsWith('Arrow');
    if (confirmsValue || isForFirstColumn) event.preventDefault();
    if (confirmsValue) this.confirmValue();
    if (isForFirstColumn) this.forwardKeyToFirstColumn(event);
  }

  private forwardKeyToFirstColumn(event: KeyboardEvent) {
    const pickerColumn = this.sheet.querySelector<HTMLElement>('[role=slider]');
    pickerColumn?.focus();
    pickerColumn?.dispatchEvent(new KeyboardEvent('keydown', event));
  }
}
