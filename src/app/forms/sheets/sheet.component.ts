import { Component, ElementRef, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';

/** The frame of a wheel: a title, the wheel, and what to do with it. */
@Component({
  selector: 'app-sheet',
  host: { '(keydown.enter)': 'take($event)', '(keydown.space)': 'take($event)' },
  imports: [IonButton, TranslatePipe],
  template: `
    <h2>{{ title() }}</h2>
    <ng-content />
    <div class="buttons">
      <ion-button expand="block" (click)="choose.emit()">{{ 'forms.buttons.select.label' | translate }}</ion-button>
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
  readonly choose = output();

  protected readonly modals = inject(ModalController);

  constructor() {
    const sheet: HTMLElement = inject(ElementRef).nativeElement;
    // a swipe down closes a sheet that is higher than the screen only from its top
    const scroll = (event: Event) => sheet.parentElement!.scrollTop > 0 && event.stopPropagation();
    sheet.addEventListener('touchstart', scroll, { passive: true });
  }

  /** Whoever presses a wheel takes what it shows. */
  protected take(event: Event) {
    if (!(event.target as Element).matches('[role=slider]')) return;
    event.preventDefault();
    this.choose.emit();
  }
}
