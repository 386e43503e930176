import { Directive } from '@angular/core';
import { TimetableCell, TimetableTab } from '../timetable-tab';

const prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

/** Base class of the tabs that show the prayer times of one month. */
@Directive()
export abstract class MonthPrayerTimes<
  T extends Partial<Record<(typeof prayers)[number], Date>>,
> extends TimetableTab<T> {
  /** The month that was current when the filter was last reset. */
  private loadedMonth?: string;

  protected abstract getCurrentMonth(): string;

  protected override loadPageData() {
    this.loadedMonth = this.getCurrentMonth();
    super.loadPageData();
  }

  protected override refreshPageData(includesLoadedData: boolean) {
    const isNewMonth = this.loadedMonth !== this.getCurrentMonth();
    if (isNewMonth) this.loadPageData();
    else super.refreshPageData(includesLoadedData);
  }

  protected createPrayerTimeCells(row: Partial<T>): TimetableCell[] {
    return prayers.map((prayer) => ({
      label: `prayerTime.monthTab.${prayer}`,
      text: this.formatTime(row[prayer]),
    }));
  }
}
