import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import type { PagedLoad } from './data-page';

/** Leads through a list of which the back office sends one page at a time. */
@Component({
  selector: 'app-pager',
  imports: [IonButton, TranslatePipe],
  template: `
    @if (of().lastPage() > 1) {
      <div class="pager">
        @for (move of moves(); track move.sign) {
          <ion-button
            fill="clear"
            [class.absent]="move.atEnd && move.sign.length === 2"
            [disabled]="move.atEnd"
            [attr.aria-label]="'forms.buttons.' + move.label + '.label' | translate"
            (click)="turn(move.page)"
            >{{ move.sign }}</ion-button
          >
          @if (move.sign === '<') {
            <bdi dir="ltr">{{ of().pageIndex() }} / {{ of().lastPage() }}</bdi>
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
  readonly of = input.required<Pick<PagedLoad<unknown>, 'pageIndex' | 'lastPage' | 'tellIfFailed'>>();
  readonly pageChange = output<number>();

  readonly moves = computed(() => {
    const [page, last] = [this.of().pageIndex(), this.of().lastPage()];
    return [
      { sign: '<<', label: 'firstPage', page: 1, atEnd: page <= 1 },
      { sign: '<', label: 'previous', page: page - 1, atEnd: page <= 1 },
      { sign: '>', label: 'next', page: page + 1, atEnd: page >= last },
      { sign: '>>', label: 'lastPage', page: last, atEnd: page >= last },
    ];
  });

  protected turn(page: number) {
    this.pageChange.emit(page);
    this.of().tellIfFailed();
  }
}
