/*
 * Loads the prayer times of one Hijri month and turns each day into a row of timetable cells. The
 * filter holds month and year as two separate numbers, which go to the `rows` loader together with
 * the city. The Gregorian date of a row comes from the response, so nothing is converted between
 * the calendars here.
 */
import { Component, inject } from '@angular/core';
import { PrayerTimeHijriMonthItem } from '../../api/prayer-time';
import { OptionItem } from '../../api/shared';
import { HijriDatepickerI18n } from '../../common/hijri-names';
import { range } from '../../forms/dates';
import { Model, picker } from '../../forms/form-definition';
import { getOfficialHijriToday } from '../hijri-today';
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

  /**
   * The client expects the month before the year, so the two numbers must swap places here. Both
   * have the same type, so the compiler can't notice a mix-up.
   */
  readonly rows = this.createSearchLoader((year: number, month: number, cityId: string) =>
    this.client.getHijriMonth(month, year, cityId),
  );

  protected loadPrayerTimes({ city, months, year }: Model) {
    return this.rows.load(year, months, city.value);
  }

  /** Creates the fields for the Hijri month and year. Users can select last year, this year and next year. */
  protected createDateFields() {
    // Follows the official Hijri date each time the filter is created. In 1446 the choices are
    // 1445, 1446 and 1447.
    const currentYear = getOfficialHijriToday().year;
    const months = range(1, 12).map(
      (month) => new OptionItem({ value: month, label: this.datepickerI18n.getMonthFullName(month) }),
    );
    const years = range(currentYear - 1, currentYear + 1).map(
      (year) => new OptionItem({ value: year, label: String(year) }),
    );
    return [
      picker('months', 'forms.labels.month', { hideRequiredMarker: true, options: months }),
      picker('year', 'forms.labels.year', { hideRequiredMarker: true, options: years }),
    ];
  }

  protected getDateFilterForToday() {
    // Both values are plain numbers from 1, like the values of the options, so that the pickers
    // can match them.
    const { month, year } = getOfficialHijriToday();
    return { months: month, year };
  }

  /**
   * Returns the date as the response has it. It can be missing, and `formatDateParts` parses it
   * later.
   */
  getGregorianDate({ cityTime }: Partial<PrayerTimeHijriMonthItem>) {
    return cityTime;
  }

  createTimetableCells(row: Partial<PrayerTimeHijriMonthItem>, hijriDay: number): TimetableCell[] {
    const date = this.getGregorianDate(row);
    // The month column shows the Gregorian month, because the Hijri month is the same in all rows.
    return [
      // If the back office has no Gregorian date for a day, the timetable shows only the prayer times.
      { label: 'prayerTime.monthTab.hijri', text: date && String(hijriDay) },
      { label: 'prayerTime.monthTab.day', text: this.formatDateParts(date, { weekday: 'long' }) },
      { label: 'prayerTime.monthTab.gregorian', text: this.formatDateParts(date, { day: '2-digit' }) },
      { label: 'prayerTime.monthTab.month', text: this.formatDateParts(date, { month: 'long' }) },
      ...this.createPrayerTimeCells(row),
    ];
  }
}
