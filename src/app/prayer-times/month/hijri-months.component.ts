import { Component, inject } from '@angular/core';
import { PrayerTimeHijriMonthItem } from '../../api/prayer-time';
import { OptionItem } from '../../api/shared';
import { HijriDatepickerI18n } from '../../common/hijri-names';
import { range } from '../../forms/dates';
import { Model, picker } from '../../forms/form-definition';
import { getStoredHijriToday } from '../hijri-today';
import { TimetableCell, TimetableTab } from '../timetable-tab';
import { TimetableComponent } from '../timetable.component';

/** Timetable of a month that the user selects in the Hijri calendar. */
@Component({
  selector: 'app-hijri-months',
  imports: [TimetableComponent],
  template: `<app-timetable [tab]="this" />`,
})
export class HijriMonthsComponent extends TimetableTab<PrayerTimeHijriMonthItem> {
  private readonly datepickerI18n = inject(HijriDatepickerI18n);

  readonly rows = this.createSearchLoader(({ city, months, year }: Model) =>
    this.client.getHijriMonth(months, year, city.value),
  );

  protected createDateFields() {
    const { year } = getStoredHijriToday();
    const months = range(1, 12).map(
      (month) => new OptionItem({ value: month, label: this.datepickerI18n.getMonthFullName(month) }),
    );
    const years = range(year - 1, year + 1).map((value) => new OptionItem({ value, label: String(value) }));
    return [
      picker('months', 'forms.labels.month', { hideRequiredMarker: true, options: months }),
      picker('year', 'forms.labels.year', { hideRequiredMarker: true, options: years }),
    ];
  }

  protected getDateOfToday() {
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
