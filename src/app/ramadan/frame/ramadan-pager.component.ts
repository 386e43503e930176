import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { PagedDataLoader } from '../../common/page/data-page';

/** Buttons for the previous and the next page of a list. They are hidden if the list has only one page. */
@Component({
  selector: 'app-ramadan-pager',
  imports: [IonButton, TranslatePipe],
  template: `
    @let page = loader().pageIndex();
    @let last = loader().lastPage();
    @if (last > 1) {
      @for (direction of ['previous', 'next']; track direction) {
        @let targetPage = direction === 'next' ? page + 1 : page - 1;
        @let isDisabled = targetPage < 1 || targetPage > last;
        @let label = 'forms.buttons.' + direction + '.label' | translate;
        <ion-button fill="clear" [disabled]="isDisabled" (click)="pageChange.emit(targetPage)">
          <span [attr.aria-hidden]="isDisabled || null">{{ label }}</span>
          @if (isDisabled) {
            <span class="velmo-unseen">{{ label }}arrow disabled</span>
          }
        </ion-button>
        @if (direction === 'previous') {
          <bdi dir="ltr">{{ page }} / {{ last }}</bdi>
        }
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
  `,
})
export class RamadanPagerComponent {
  readonly loader = input.required<Pick<PagedDataLoader<unknown>, 'pageIndex' | 'lastPage'>>();
  readonly pageChange = output<number>();
}
