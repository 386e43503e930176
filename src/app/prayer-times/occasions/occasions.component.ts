/*
 * Loads the public holidays for one of two calendars and shows each as a card with its dates and
 * duration. `index` is the shared state: the choice tabs change it through `onTabChange`, and
 * `loadPageData` derives the calendar of the request from it. Each change of the choice therefore
 * starts a new request instead of sorting the loaded list.
 */
import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PrayerTimeClient, PrayerTimeOccasionItem } from '../../api/prayer-time';
import { DataTab } from '../../common/page/data-page';
import { Facts, FactsComponent, toTextOrSpace } from '../../common/page/facts.component';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { ChoiceTabsComponent } from '../choice-tabs.component';

/** Converts a date such as "2025/03/07" to "07/03/2025". */
const toDayMonthYear = (date?: string) => date?.replace(/^(\d{4})\/(\d+)\/(\d+)$/, '$3/$2/$1');

/** Tab that lists the public holidays by Gregorian or by Hijri date. */
@Component({
  selector: 'app-occasions',
  imports: [ChoiceTabsComponent, FactsComponent, LoadedDirective, TranslatePipe],
  template: `
    <h2 class="velmo-heading">{{ 'prayerTime.officialHolidiesDes' | translate }}</h2>
    <app-choice-tabs class="velmo-card" [labels]="labels" [index]="index()" (indexChange)="onTabChange($event)" />
    <ng-container *appLoaded="officialHolidays; let occasions">
      @for (occasion of occasions; track $index) {
        <div class="velmo-card">
          @if (occasion.occasionName; as name) {
            <p class="velmo-unseen">{{ 'prayerTime.officialHolidays' | translate }}</p>
            <h3 class="velmo-card-title">{{ name }}</h3>
          }
          <app-facts [record]="occasion" [facts]="facts" />
        </div>
      } @empty {
        <p class="velmo-card velmo-empty" role="status">{{ 'not-found.noItemsFound' | translate }}</p>
      }
    </ng-container>
  `,
  styles: `
    div {
      padding: var(--velmo-space-4);
    }
    .velmo-card-title {
      margin-block-end: var(--velmo-space-2);
    }
  `,
})
export class OccasionsComponent extends DataTab {
  private readonly client = inject(PrayerTimeClient);

  /**
   * The order matters: position 0 stands for the Gregorian and position 1 for the Hijri calendar
   * in `loadPageData`.
   */
  readonly labels = ['prayerTime.occasionsByGregorianDate', 'prayerTime.occasionsByHijriDate'];
  readonly index = signal(0);
  /**
   * The language is read at each load and sent with the request. The calendar is an argument, so
   * the loader can tell the two lists apart.
   */
  readonly officialHolidays = this.createLoader((calendar: 'G' | 'H') =>
    this.client.occasionsURLFromLink(this.translate.getCurrentLang(), calendar),
  );

  /**
   * The dates are only rearranged as text, without padding: "1446/10/1" becomes "1/10/1446". Text
   * in another format stays as it is, and a missing date stays undefined.
   */
  readonly facts: Facts<PrayerTimeOccasionItem> = (occasion) => [
    ['prayerTime.hijriDate', toDayMonthYear(occasion.hijriDate)],
    ['prayerTime.gregorianDate', toDayMonthYear(occasion.gregorianDate)],
    ['prayerTime.vacationDuration', toTextOrSpace(occasion.duration)],
  ];

  protected loadPageData() {
    this.officialHolidays.load(this.index() === 0 ? 'G' : 'H');
  }

  /**
   * The index must be set before the load, because `loadPageData` reads it. In the reverse order
   * the list would belong to the calendar selected before.
   */
  onTabChange(tabIndex: number) {
    this.index.set(tabIndex);
    this.loadPageData();
  }
}
