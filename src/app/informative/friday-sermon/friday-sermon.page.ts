import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { formatUaeDate } from '../../api/core/uae-time';
import { FridayKhotbaClient, FridayKhotbaRecord } from '../../api/friday-khotba';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { StarsComponent } from '../../common/page/stars.component';
import { optionSet } from '../../forms/option-lists.service';
import { addYearsToNow } from '../../forms/dates';
import { dateField, picker, row, text } from '../../forms/form-definition';
import { FilteredListPage, ListConfig } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';
import { getSermonHeading } from './sermon';

/** Page that lists the Friday sermons as cards. */
@Component({
  selector: 'app-friday-sermon',
  imports: [
    InformativePageComponent,
    IonRouterLinkWithHref,
    ListComponent,
    RouterLink,
    RowDirective,
    StarsComponent,
    TranslatePipe,
  ],
  template: `
    <app-informative-page title="header.fridaySermon.label">
      <app-list [page]="this" [cards]="true">
        <ng-container *appRow="let sermon of this">
          @let heading = getHeading(sermon);
          <h2>
            <a [routerLink]="['/friday-sermon/details', sermon.id]">{{ heading.title }}</a>
          </h2>
          <p>
            <bdi>{{ heading.hijriDate }}</bdi>
            <bdi>{{ formatUaeDate(sermon.khotbaDate) }}</bdi>
          </p>
          <app-stars [label]="'forms.labels.rateHere' | translate" [value]="sermon.rating?.value" />
        </ng-container>
      </app-list>
    </app-informative-page>
  `,
  styles: `
    h2 {
      font-size: var(--velmo-text-lg);
    }
    /* Shows the two dates side by side either in all cards or in none. */
    p {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(14rem, max-content));
      justify-items: start;
      justify-self: stretch;
      gap: var(--velmo-space-1) var(--velmo-space-4);
      font-size: var(--velmo-text-sm);
    }
    /* Makes the whole card a link to the sermon. */
    a::after {
      position: absolute;
      inset: 0;
      background: inherit;
      content: '';
    }
  `,
})
export class FridaySermonPage extends FilteredListPage<FridayKhotbaRecord> {
  private readonly client = inject(FridayKhotbaClient);

  private readonly dates = { minDate: addYearsToNow(-100), maxDate: addYearsToNow(100) };
  protected readonly formatUaeDate = formatUaeDate;

  override readonly config: ListConfig<FridayKhotbaRecord> = {
    createFilterFields: () => [
      row([
        text('wordsearch', 'forms.labels.search', { required: false }),
        picker('category', 'forms.labels.catagory', {
          required: false,
          from: optionSet('Category', 'qz_fridaykhotba'),
        }),
        dateField('khotbaDate', 'forms.labels.khotbaDate', { required: false, ...this.dates }),
      ]),
    ],
    loadAll: (page, size) => this.client.getRequest(page, size),
    loadFiltered: (filter, page, size) => this.client.filterFridayKhotba(page, size, filter),
    keepPageOnReset: true,
  };

  protected getHeading(sermon: FridayKhotbaRecord) {
    return getSermonHeading(this.translate.getCurrentLang(), sermon);
  }
}

export const FridaySermonPageModule: Routes = [
  { path: '', component: FridaySermonPage },
  {
    path: 'friday-sermon-details',
    loadChildren: () =>
      import('../friday-sermon-details/friday-sermon-details.page').then((page) => page.FridaySermonDetailsPageModule),
  },
];
