import { Directive } from '@angular/core';
import { TimetableCell, TimetableTab } from '../timetable-tab';

const prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

/** Base class of the tabs that show the prayer times of one month. */
@Directive()
export abstract class MonthPrayerTimes<
  T extends Partial<Record<(typeof prayers)[number], Date>>,
> extends TimetableTab<T> {
  protected createPrayerTimeCells(row: Partial<T>): TimetableCell[] {
    return prayers.map((prayer) => ({
      label: `prayerTime.monthTab.${prayer}`,
      text: this.formatTime(row[prayer]),
    }));
  }
}
