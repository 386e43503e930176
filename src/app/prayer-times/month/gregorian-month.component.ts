import { Component, inject } from '@angular/core';
import { getUaeDateParts } from '../../api/core/uae-time';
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

  readonly rows = this.createSearchLoader((year: number, month: number, cityId: string) =>
    this.client.getPrayerFromLink(month, String(year), cityId),
  );

  protected loadPrayerTimes({ city, date }: Model) {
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

  getGregorianDate({ listDateGreg }: Partial<PrayerTimePrayerItem>) {
    return listDateGreg;
  }

  createTimetableCells(row: Partial<PrayerTimePrayerItem>): TimetableCell[] {
    // The Hijri date has the format "1446/9/7".
    const [, hijriMonth, hijriDay] = row.hijriDateString?.split('/') ?? [];
    const hijriMonthName = this.datepickerI18n.getMonthFullName(Number(hijriMonth));
    return [
      { label: 'prayerTime.monthTab.gregorian', text: this.formatDateParts(row.listDateGreg, { day: 'numeric' }) },
      { label: 'prayerTime.monthTab.day', text: this.formatDateParts(row.listDateGreg, { weekday: 'long' }) },
      { label: 'prayerTime.monthTab.hijri', text: hijriDay },
      { label: 'prayerTime.monthTab.month', text: hijriMonthName },
      ...this.createPrayerTimeCells(row),
    ];
  }
}
