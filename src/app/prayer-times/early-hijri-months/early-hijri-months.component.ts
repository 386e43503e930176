/*
 * Loads the list of Hijri months from the back office and shows each month as a card of label and
 * value pairs. The loader fills `earlyHijriMonths`, the template waits for it, and `facts` turns
 * each record into the rows of its card. The heading takes its year from today's official Hijri
 * date, not from the loaded list.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { formatUaeDate } from '../../api/core/uae-time';
import { PrayerTimeClient, PrayerTimeEarlyHijriMonthItem } from '../../api/prayer-time';
import { DataTab } from '../../common/page/data-page';
import { Facts, FactsComponent } from '../../common/page/facts.component';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { getOfficialHijriToday } from '../hijri-today';

/** Tab that lists the first day of each month in the current Hijri year. */
@Component({
  selector: 'app-early-hijri-months',
  imports: [FactsComponent, LoadedDirective, TranslatePipe],
  template: `
    <ng-container *appLoaded="earlyHijriMonths; let months">
      <h2 class="velmo-heading">{{ 'forms.labels.earlyHijriDescription' | translate: { param: year } }}</h2>
      <div role="list">
        @for (month of months; track $index) {
          <app-facts class="velmo-card" role="listitem" missingText=" " [record]="month" [facts]="facts" />
        }
      </div>
      @if (!months?.length) {
        <p class="velmo-card velmo-empty" role="status">{{ 'not-found.noItemsFound' | translate }}</p>
      }
    </ng-container>
  `,
  styles: `
    /* Breaks the text with the Hijri and the Gregorian date between them, if both have the usual length. */
    app-facts {
      text-wrap: balance;
    }
  `,
})
export class EarlyHijriMonthsComponent extends DataTab {
  private readonly client = inject(PrayerTimeClient);

  /**
   * Read once when the tab is created, so the heading keeps this year for as long as the instance
   * exists.
   */
  readonly year = getOfficialHijriToday().year;
  readonly earlyHijriMonths = this.createLoader(() => this.client.earlyHijriMonthsFromLink());

  /**
   * An arrow function, because the template passes it to the facts component as a value and it
   * still needs `this` for the language.
   */
  readonly facts: Facts<PrayerTimeEarlyHijriMonthItem> = (month) => {
    // Each record carries its names in both languages, so the choice is made here and the request
    // needs no language.
    const isArabic = this.translate.currentLang() === 'ar';
    return [
      ['prayerTime.hijriMonth', isArabic ? month.hijriMonthArabicName : month.hijriMonthEnglishName],
      ['prayerTime.numberOfDays', month.numberOfDays],
      ['prayerTime.startDay', isArabic ? month.startDayOfMonthArabicName : month.startDayOfMonthEnglishName],
      ['prayerTime.gregorianDate', formatUaeDate(month.dateInGregorian)],
      ['prayerTime.hijri&GregorianDates', isArabic ? month.hijriAndGregorianDateAr : month.hijriAndGregorianDateEn],
    ];
  };

  protected loadPageData() {
    this.earlyHijriMonths.load();
  }
}
