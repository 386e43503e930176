import { Component, ElementRef, inject, input, linkedSignal, Signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';

/** The frame of a wheel: a title, the wheel, and what to do with it. */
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
      <ion-button expand="block" (click)="confirm()">{{ 'forms.buttons.select.label' | translate }}</ion-button>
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
    /* there is room for it: no wheel moves under the finger that turns it */
    p {
      min-height: calc(1em * var(--velmo-leading-tight));
      margin-block: var(--velmo-space-1) var(--velmo-space-2);
    }
    /* they stay in reach where the screen is too low for the sheet */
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
  /** What the wheels show, and why that cannot be taken: as it is at the press, which may come before the app draws. */
  readonly value = input.required<Signal<unknown>>();
  readonly error = input<Signal<string | undefined>>();
  /** Whether the choice can be taken back. */
  readonly clearable = input(false);

  protected readonly modals = inject(ModalController);
  private readonly sheet: HTMLElement = inject(ElementRef).nativeElement;
  /** The refusal of what stands there, once somebody has tried to take it. */
  protected readonly visibleError = linkedSignal<string | undefined>(() => void this.value()());

  constructor() {
    // a swipe down closes a sheet that is higher than the screen only from its top
    const keepSheetOpen = (event: Event) => this.sheet.parentElement!.scrollTop > 0 && event.stopPropagation();
    this.sheet.addEventListener('touchstart', keepSheetOpen, { passive: true });
  }

  confirm() {
    this.visibleError.set(this.error()?.());
    if (!this.visibleError()) this.modals.dismiss(this.value()());
  }

  /** Enter takes what the wheels show. Whoever has just opened the sheet means the first one with his arrows. */
  protected onKeydown(event: KeyboardEvent) {
    const target = event.target as HTMLElement;
    const isPickerColumn = target.role === 'slider';
    if (isPickerColumn && /^(Enter| )$/.test(event.key)) this.confirm();
    else if (target.matches('h2') && event.key.startsWith('Arrow')) {
      const wheel = this.sheet.querySelector<HTMLElement>('[role=slider]');
      wheel?.focus();
      wheel?.dispatchEvent(new KeyboardEvent('keydown', event));
    } else return;
    event.preventDefault();
  }
}
