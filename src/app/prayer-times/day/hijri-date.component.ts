import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getHijriToday } from '../../common/hijri';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { FilterComponent } from '../../forms/filter.component';
import { hijriDateField, Model } from '../../forms/form-definition';
import { DATE_LABEL, getOfficialHijriToday, toGregorianDate } from '../hijri-today';
import { DayPrayerTimes } from './day-prayer-times';

/** Prayer times of a day that the user selects in the Hijri calendar. */
@Component({
  selector: 'app-hijri-date',
  imports: [FilterComponent, LoadedDirective, TranslatePipe],
  templateUrl: './day-prayer-times.html',
  styleUrl: './day-prayer-times.css',
})
export class HijriDateComponent extends DayPrayerTimes {
  protected createDateFields() {
    const { year } = getHijriToday();
    const minDate = { year: year - 1, month: 1, day: 1 };
    const maxDate = { year: year + 1, month: 12, day: 29 };
    return [hijriDateField('date', DATE_LABEL, { hideRequiredMarker: true, minDate, maxDate })];
  }

  protected getDateFilterForToday() {
    return { date: getOfficialHijriToday() };
  }

  protected getGregorianDate({ date }: Model) {
    return toGregorianDate(date);
  }
}
