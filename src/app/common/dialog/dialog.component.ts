import { Component, computed, ElementRef, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { DialogData, DialogResult } from './dialog-data';

/** Milliseconds for which a new dialog ignores the Enter key, because the user may still be typing on the page. */
const MIN_VISIBLE_TIME = 500;

/** Dialog that shows a message or asks a question. */
@Component({
  selector: 'app-dialog-module',
  host: { '(document:keydown.enter)': 'onEnterKey($event)' },
  imports: [IonButton, TranslatePipe],
  template: `
    <div class="velmo-message">
      <!-- The icon is a button that closes the dialog. The Tab key skips it and moves to the buttons below the
           message. -->
      <button
        class="velmo-icon-button"
        type="button"
        tabindex="-1"
        [disabled]="!!data().code || data().needsAnswer"
        [attr.aria-label]="'identity.' + icon() + '-icon.title' | translate"
        (click)="close()"
      >
        <span class="velmo-sign is-{{ icon() }}" [class.velmo-mirror]="icon() === 'question'"></span>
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
      }
      <!-- The buttons stay visible while the user scrolls a long message. -->
      <div class="answers">
        @if (data().code) {
          <ion-button (click)="close()">{{ 'forms.buttons.Ok.label' | translate }}</ion-button>
        } @else {
          <ion-button (click)="close('onConfirm')">{{ buttonLabels()[0] | translate }}</ion-button>
          @if (data().confirm) {
            <ion-button fill="outline" (click)="close()">{{ buttonLabels()[1] | translate }}</ion-button>
          }
        }
      </div>
    </div>
  `,
  styles: `
    /* Uses no grid, because a sticky element cannot leave its own grid row. */
    .velmo-message {
      display: flex;
      flex-direction: column;
      align-items: center;
    }
    .side {
      width: 100%;
      text-align: start;
    }
    .answers {
      display: grid;
      position: sticky;
      inset-block-end: 0;
      gap: var(--velmo-space-3);
      width: 100%;
      margin-block-end: calc(-1 * var(--velmo-space-4));
      padding-block-end: var(--velmo-space-4);
      background: var(--velmo-surface);
    }
    /* Shows a shadow above the buttons until the user has scrolled to the end of the message. */
    .answers::before {
      position: absolute;
      inset: auto calc(-1 * var(--velmo-space-4)) 100%;
      height: var(--velmo-space-3);
      border-block-end: 1px solid var(--velmo-field-line);
      background: linear-gradient(transparent, var(--velmo-line));
      opacity: 0;
      animation: go-on linear;
      animation-timeline: scroll();
      pointer-events: none;
      content: '';
    }
    @keyframes go-on {
      0%,
      95% {
        opacity: 1;
      }
    }
    @media (max-height: 500px) {
      .answers {
        grid-auto-columns: 1fr;
        grid-auto-flow: column;
      }
    }
    /* On very low screens, hides the icon so that the message has more space. */
    @media (max-height: 300px) {
      .velmo-icon-button {
        display: none;
      }
      .velmo-message {
        gap: var(--velmo-space-1);
        padding-block: var(--velmo-space-2);
      }
      .answers {
        margin-block-end: calc(-1 * var(--velmo-space-2));
        padding-block-end: var(--velmo-space-2);
      }
    }
  `,
})
export class DialogComponent {
  private readonly modals = inject(ModalController);
  private readonly dialog: HTMLElement = inject(ElementRef).nativeElement;

  readonly data = input.required<DialogData>();
  private openedAt = Infinity;
  protected readonly icon = computed(() => {
    const { error, confirm } = this.data();
    if (error) return 'error';
    return confirm ? 'question' : 'tick';
  });

  protected readonly buttonLabels = computed(() => {
    switch (this.data().confirm) {
      case 'yes':
        return ['forms.labels.yes', 'forms.labels.no'];
      case 'tryAgain':
        return ['generic-error.tryAgain', 'forms.buttons.cancel.label'];
      default:
        return ['forms.buttons.confirm.label', 'forms.buttons.cancel.label'];
    }
  });

  ionViewDidEnter() {
    this.openedAt = performance.now();
  }

  /** Closes the dialog when the user presses Enter, unless the dialog asks a question. */
  protected onEnterKey({ target }: Event) {
    const isDialogFocused = target === this.dialog.closest('ion-modal');
    const isVisibleLongEnough = performance.now() - this.openedAt > MIN_VISIBLE_TIME;
    const needsButton = !!this.data().confirm;
    if (isDialogFocused && isVisibleLongEnough && !needsButton) this.close('onConfirm');
  }

  close(result?: DialogResult) {
    this.modals.dismiss(result);
  }
}
