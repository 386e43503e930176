import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import type { RamadanListPage } from './ramadan-list-page';

/** Leads through a list that is longer than one page. */
@Component({
  selector: 'app-ramadan-pager',
  imports: [IonButton, TranslatePipe],
  template: `
    @let page = listPage().rows.pageIndex();
    @let last = listPage().rows.lastPage();
    @if (last > 1) {
      @for (way of ['previous', 'next']; track way) {
        @let target = way === 'next' ? page + 1 : page - 1;
        @let atEnd = target < 1 || target > last;
        @let label = 'forms.buttons.' + way + '.label' | translate;
        <ion-button
          fill="clear"
          [disabled]="atEnd"
          (click)="listPage().onPaginationChange(target); listPage().rows.showErrorOnFailure()"
        >
          <span [attr.aria-hidden]="atEnd || null">{{ label }}</span>
          @if (atEnd) {
            <span class="velmo-unseen">{{ label }}arrow disabled</span>
          }
        </ion-button>
        @if (way === 'previous') {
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
  readonly listPage = input.required<RamadanListPage<unknown>>();
}
