import { Component, inject } from '@angular/core';
import { PrayerTimeHijriMonthItem } from '../../api/prayer-time';
import { OptionItem } from '../../api/shared';
import { HijriDatepickerI18n } from '../../common/hijri-names';
import { Model, picker } from '../../forms/form-definition';
import { getStoredHijriToday } from '../hijri-today';
import { TimetableCell } from '../timetable-tab';
import { TimetableComponent } from '../timetable.component';
import { MonthPrayerTimes } from './month-prayer-times';

const months = Array.from({ length: 12 }, (_, index) => index + 1);

/** Timetable of a month that the user selects in the Hijri calendar. */
@Component({
  selector: 'app-hijri-months',
  imports: [TimetableComponent],
  template: `<app-timetable [tab]="this" />`,
})
export class HijriMonthsComponent extends MonthPrayerTimes<PrayerTimeHijriMonthItem> {
  private readonly datepickerI18n = inject(HijriDatepickerI18n);

  protected loadTimetable(cityId: string, { months, year }: Model) {
    return this.client.getHijriMonth(months, year, cityId);
  }

  protected createDateFilterFields() {
    const { year } = getStoredHijriToday();
    const createOption = (value: number, label = String(value)) => new OptionItem({ value, label });
    return [
      picker('months', 'forms.labels.month', {
        hideRequiredMarker: true,
        options: months.map((month) => createOption(month, this.datepickerI18n.getMonthFullName(month))),
      }),
      picker('year', 'forms.labels.year', {
        hideRequiredMarker: true,
        options: [year - 1, year, year + 1].map((value) => createOption(value)),
      }),
    ];
  }

  protected getFilterForToday() {
    const { month, year } = getStoredHijriToday();
    return { months: month, year };
  }

  getGregorianDate({ cityTime }: Partial<PrayerTimeHijriMonthItem>) {
    return cityTime;
  }

  createTimetableCells(row: Partial<PrayerTimeHijriMonthItem>, dayNumber: number): TimetableCell[] {
    const date = this.getGregorianDate(row);
    return [
      { label: 'prayerTime.monthTab.hijri', text: date && String(dayNumber) },
      { label: 'prayerTime.monthTab.day', text: this.formatDateParts(date, { weekday: 'long' }) },
      { label: 'prayerTime.monthTab.gregorian', text: this.formatDateParts(date, { day: '2-digit' }) },
      { label: 'prayerTime.monthTab.month', text: this.formatDateParts(date, { month: 'long' }) },
      ...this.createPrayerTimeCells(row),
    ];
  }
}
