import { Component, effect, inject, untracked } from '@angular/core';
import { PrayerTimeHijriMonthItem } from '../../api/prayer-time';
import { OptionItem } from '../../api/shared';
import { HijriDatepickerI18n } from '../../common/hijri-names';
import { Model, picker } from '../../forms/definition';
import { hijriNews, storedHijriToday } from '../hijri-today';
import { Cell } from '../timetable-tab';
import { TimetableComponent } from '../timetable.component';
import { MonthTimes } from './month-times';

const months = Array.from({ length: 12 }, (_, index) => index + 1);

/** The prayer times of a month of the Hijri calendar, from last year to the next. */
@Component({
  selector: 'app-hijri-months',
  imports: [TimetableComponent],
  template: `<app-timetable [tab]="this" />`,
})
export class HijriMonthsComponent extends MonthTimes<PrayerTimeHijriMonthItem> {
  private readonly names = inject(HijriDatepickerI18n);

  constructor() {
    super();
    // the back office may have begun another month
    effect(() => hijriNews() && untracked(() => this.refresh(false)));
  }

  protected read(city: string, { months, year }: Model) {
    return this.client.getHijriMonth(months, year, city);
  }

  protected dateFields() {
    const { year } = storedHijriToday();
    const option = (value: number, label = String(value)) => new OptionItem({ value, label });
    return [
      picker('months', 'forms.labels.month', {
        hideRequiredMarker: true,
        options: months.map((month) => option(month, this.names.getMonthFullName(month))),
      }),
      picker('year', 'forms.labels.year', {
        hideRequiredMarker: true,
        options: [year - 1, year, year + 1].map((value) => option(value)),
      }),
    ];
  }

  protected thisMonth() {
    return String(storedHijriToday().month);
  }

  protected today() {
    const { month, year } = storedHijriToday();
    return { months: month, year };
  }

  dateOf({ cityTime }: Partial<PrayerTimeHijriMonthItem>) {
    return cityTime;
  }

  cells(row: Partial<PrayerTimeHijriMonthItem>, position: number): Cell[] {
    const date = this.dateOf(row);
    return [
      { caption: 'prayerTime.monthTab.hijri', text: date && String(position) },
      { caption: 'prayerTime.monthTab.day', text: this.write(date, { weekday: 'long' }) },
      { caption: 'prayerTime.monthTab.gregorian', text: this.write(date, { day: '2-digit' }) },
      { caption: 'prayerTime.monthTab.month', text: this.write(date, { month: 'long' }) },
      ...this.prayerCells(row),
    ];
  }
}
