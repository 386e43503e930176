import { Component, inject } from '@angular/core';
import { dateText, partsOf } from '../../api/core/clock';
import { PrayerTimePrayerItem } from '../../api/prayer-time';
import { HijriDatepickerI18n } from '../../common/hijri-names';
import { dateField, Model } from '../../forms/definition';
import { aroundThisYear } from '../hijri-today';
import { Cell } from '../timetable-tab';
import { TimetableComponent } from '../timetable.component';
import { MonthTimes } from './month-times';

/** The prayer times of a month of the Gregorian calendar, from last year to the next. */
@Component({
  selector: 'app-gregorian-month',
  imports: [TimetableComponent],
  template: `<app-timetable [tab]="this" />`,
})
export class GregorianMonthComponent extends MonthTimes<PrayerTimePrayerItem> {
  private readonly names = inject(HijriDatepickerI18n);

  protected read(city: string, { date }: Model) {
    const { year, month } = partsOf(date);
    return this.client.getPrayerFromLink(month + 1, String(year), city);
  }

  protected dateFields() {
    return [
      dateField('date', 'forms.labels.dateOfSermon', {
        hideRequiredMarker: true,
        displayFormat: 'MM/YYYY',
        pickerFormat: 'MMMM YYYY',
        ...aroundThisYear(),
      }),
    ];
  }

  protected thisMonth() {
    return dateText(new Date(), 'MM/YYYY');
  }

  protected today() {
    return { date: new Date().toISOString() };
  }

  dateOf({ listDateGreg }: Partial<PrayerTimePrayerItem>) {
    return listDateGreg;
  }

  cells(row: Partial<PrayerTimePrayerItem>): Cell[] {
    const [, month, day] = row.hijriDateString?.split('/') ?? [];
    return [
      { caption: 'prayerTime.monthTab.gregorian', text: this.write(row.listDateGreg, { day: 'numeric' }) },
      { caption: 'prayerTime.monthTab.day', text: this.write(row.listDateGreg, { weekday: 'long' }) },
      { caption: 'prayerTime.monthTab.hijri', text: day },
      { caption: 'prayerTime.monthTab.month', text: month && (this.names.getMonthFullName(Number(month)) ?? '') },
      ...this.prayerCells(row),
    ];
  }
}
