/*
 * Loads the prayer times of one Gregorian month and turns each day into a row of timetable cells.
 * The base class sets the filter and calls `loadPrayerTimes`, which splits the selected date into
 * year and month for the `rows` loader. The cells then take their dates from the arguments of that
 * loader, so a load must come before any cell is created.
 */
import { Component, inject } from '@angular/core';
import { createUaeDate, getUaeDateParts } from '../../api/core/uae-time';
import { PrayerTimePrayerItem } from '../../api/prayer-time';
import { HijriDatepickerI18n } from '../../common/hijri-names';
import { dateField, Model } from '../../forms/form-definition';
import { DATE_LABEL, getThreeYearBounds } from '../hijri-today';
import { TimetableCell, TimetableTab } from '../timetable-tab';
import { TimetableComponent } from '../timetable.component';

/** Timetable of a month that the user selects in the Gregorian calendar. */
@Component({
  selector: 'app-gregorian-month',
  imports: [TimetableComponent],
  template: `<app-timetable [tab]="this" />`,
})
export class GregorianMonthComponent extends TimetableTab<PrayerTimePrayerItem> {
  private readonly datepickerI18n = inject(HijriDatepickerI18n);

  /**
   * The client expects the month first and the year as text, unlike the order of the loader's own
   * arguments.
   */
  readonly rows = this.createSearchLoader((year: number, month: number, cityId: string) =>
    this.client.getPrayerFromLink(month, String(year), cityId),
  );

  protected loadPrayerTimes({ city, date }: Model) {
    // The month counts from 0 here but from 1 in the request: a date in March 2024 gives month 2
    // and loads (2024, 3, city).
    const { year, month } = getUaeDateParts(date);
    return this.rows.load(year, month + 1, city.value);
  }

  protected createDateFields() {
    return [
      dateField('date', DATE_LABEL, {
        hideRequiredMarker: true,
        displayFormat: 'MM/YYYY',
        pickerFormat: 'MMMM YYYY',
        ...getThreeYearBounds(),
      }),
    ];
  }

  protected getDateFilterForToday() {
    return { date: new Date().toISOString() };
  }

  /** Returns the date by the position of the row, because the dates in the response have no reliable format. */
  getGregorianDate(_: Partial<PrayerTimePrayerItem>, dayNumber: number) {
    // Uses the arguments of the loader instead of the filter, because the user can change the
    // filter before searching again. The assertion holds only after a load has begun.
    const [year, month] = this.rows.args()!;
    return createUaeDate(year, month - 1, dayNumber);
  }

  createTimetableCells(row: Partial<PrayerTimePrayerItem>, dayNumber: number): TimetableCell[] {
    const date = this.getGregorianDate(row, dayNumber);
    // The Hijri date has the format "1446/9/7".
    const [, hijriMonth, hijriDay] = row.hijriDateString?.split('/') ?? [];
    // Without a Hijri date, `hijriMonth` is undefined and becomes NaN, for which there is no month
    // name. The day and the month then stay empty, but the row keeps its Gregorian date and prayer
    // times.
    const hijriMonthName = this.datepickerI18n.getMonthFullName(Number(hijriMonth));
    return [
      { label: 'prayerTime.monthTab.gregorian', text: String(dayNumber) },
      { label: 'prayerTime.monthTab.day', text: this.formatDateParts(date, { weekday: 'long' }) },
      { label: 'prayerTime.monthTab.hijri', text: hijriDay },
      { label: 'prayerTime.monthTab.month', text: hijriMonthName },
      ...this.createPrayerTimeCells(row),
    ];
  }
}
