import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { FilterComponent } from '../../forms/filter.component';
import { dateField, Model } from '../../forms/form-definition';
import { DATE_LABEL, getThreeYearBounds } from '../hijri-today';
import { DayPrayerTimes } from './day-prayer-times';

/** Prayer times of a day that the user selects in the Gregorian calendar. */
@Component({
  selector: 'app-gregorian-date',
  imports: [FilterComponent, LoadedDirective, TranslatePipe],
  templateUrl: './day-prayer-times.html',
  styleUrl: './day-prayer-times.css',
})
export class GregorianDateComponent extends DayPrayerTimes {
  protected createDateFields() {
    return [dateField('date', DATE_LABEL, { hideRequiredMarker: true, ...getThreeYearBounds() })];
  }

  protected getDateFilterForToday() {
    return { date: new Date().toISOString() };
  }

  protected getGregorianDate({ date }: Model) {
    return new Date(date);
  }
}
