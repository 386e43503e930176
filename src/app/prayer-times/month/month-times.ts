import { Directive } from '@angular/core';
import { Cell, TimetableTab } from '../timetable-tab';

const prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

/** The prayer times of a month. */
@Directive()
export abstract class MonthTimes<T extends Partial<Record<(typeof prayers)[number], Date>>> extends TimetableTab<T> {
  protected prayerCells(row: Partial<T>): Cell[] {
    return prayers.map((prayer) => ({
      caption: `prayerTime.monthTab.${prayer}`,
      text: this.writeTime(row[prayer]),
    }));
  }
}
