/*
 * Turns the current and the last page of a loader into four moves, and emits the target page when
 * the user taps one. It does not load anything itself: the parent has to react to `pageChange`,
 * and the buttons follow when the signals of the loader change. A list with a single page shows no
 * buttons.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import type { PagedDataLoader } from './data-page';

/** Buttons for the first, previous, next and last page of a list. */
@Component({
  selector: 'app-pager',
  imports: [IonButton, TranslatePipe],
  template: `
    @if (loader().lastPage() > 1) {
      <div class="pager">
        @for (move of buttons(); track move.sign) {
          <ion-button
            fill="clear"
            [class.absent]="move.atEnd && move.sign.length === 2"
            [disabled]="move.atEnd"
            [attr.aria-label]="'forms.buttons.' + move.label + '.label' | translate"
            (click)="pageChange.emit(move.page)"
            >{{ move.sign }}</ion-button
          >
          @if (move.sign === '<') {
            <bdi dir="ltr">{{ loader().pageIndex() }} / {{ loader().lastPage() }}</bdi>
          }
        }
      </div>
    }
  `,
  styles: `
    .pager {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
      gap: var(--velmo-space-1);
      padding-block: var(--velmo-space-2);
    }
    ion-button {
      --padding-start: var(--velmo-space-2);
      --padding-end: var(--velmo-space-2);
      min-width: 44px;
    }
    bdi {
      min-width: 6ch;
      text-align: center;
    }
    .absent {
      visibility: hidden;
    }
  `,
})
export class PagerComponent {
  readonly loader = input.required<Pick<PagedDataLoader<unknown>, 'pageIndex' | 'lastPage'>>();
  readonly pageChange = output<number>();

  /**
   * Pages count from 1. On page 1 of 5, "<<" and "<" are at their end, ">" leads to 2 and ">>" to
   * 5. The target of "<" is then 0, but it is not emitted, because the template disables a button
   * whose `atEnd` is true.
   */
  readonly buttons = computed(() => {
    const [page, last] = [this.loader().pageIndex(), this.loader().lastPage()];
    return [
      { sign: '<<', label: 'firstPage', page: 1, atEnd: page <= 1 },
      { sign: '<', label: 'previous', page: page - 1, atEnd: page <= 1 },
      { sign: '>', label: 'next', page: page + 1, atEnd: page >= last },
      { sign: '>>', label: 'lastPage', page: last, atEnd: page >= last },
    ];
  });
}
