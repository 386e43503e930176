/*
 * Shows Ramadan as a timetable for one city: the search fetches the rows, and the timetable
 * component then asks this tab for the date and the cells of each row. The city is the only search
 * value, because the request takes no date.
 */
import { Component } from '@angular/core';
import { PrayerTimeRamadanTimeItem } from '../../api/prayer-time';
import { Model } from '../../forms/form-definition';
import { TimetableCell, TimetableTab } from '../timetable-tab';
import { TimetableComponent } from '../timetable.component';

/** Tab with the prayer times and the start of the fast for each day of Ramadan. */
@Component({
  selector: 'app-ramadan-schedule',
  imports: [TimetableComponent],
  template: `<app-timetable [tab]="this" />`,
})
export class RamadanScheduleComponent extends TimetableTab<PrayerTimeRamadanTimeItem> {
  readonly rows = this.createSearchLoader((cityId: string) => this.client.ramadanTimesFromLink(cityId));

  /**
   * Only the city is taken from the filter model.
   */
  protected loadPrayerTimes({ city }: Model) {
    return this.rows.load(city.value);
  }

  protected createDateFields() {
    return [];
  }

  protected getDateFilterForToday() {
    return {};
  }

  /**
   * The timetable formats this date as YYYY/MM/DD and compares it with today to find the position
   * of today's row.
   */
  getGregorianDate({ gregDate }: Partial<PrayerTimeRamadanTimeItem>) {
    return gregDate;
  }

  /**
   * Also called with an empty row to get the headings of the printed table, so every field may be
   * undefined, and the number, order and labels of the cells must not depend on the row.
   */
  createTimetableCells(row: Partial<PrayerTimeRamadanTimeItem>): TimetableCell[] {
    const createTimeCell = (labelKey: string, time: Date | undefined) => ({
      label: `prayerTime.${labelKey}`,
      text: this.formatTime(time),
    });
    // The Hijri date has the format "1/9/1446".
    const dayOfRamadan = row.ramadanDate?.split('/')[0];
    return [
      { label: 'prayerTime.ramadan', text: dayOfRamadan },
      { label: 'prayerTime.day', text: this.formatDateParts(row.gregDate, { weekday: 'long' }) },
      {
        label: 'prayerTime.greg',
        text: this.formatDateParts(row.gregDate, { day: '2-digit', month: 'long', year: 'numeric' }),
      },
      // The start and the end of the daily fast are marked.
      { ...createTimeCell('imsak', row.fasting), isMarked: true },
      createTimeCell('fajr', row.fajr),
      createTimeCell('sunrise', row.sunrise),
      createTimeCell('duhurPray', row.dhuhr),
      createTimeCell('asr', row.asr),
      { ...createTimeCell('maghrib', row.maghrib), isMarked: true },
      createTimeCell('isha', row.isha),
    ];
  }
}
