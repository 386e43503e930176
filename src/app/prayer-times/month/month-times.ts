import { Directive } from '@angular/core';
import { Cell, TimetableTab } from '../timetable-tab';

const prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

/** The prayer times of a month. With a new month they begin anew. */
@Directive()
export abstract class MonthTimes<T extends Partial<Record<(typeof prayers)[number], Date>>> extends TimetableTab<T> {
  /** The month with which the tab has begun. */
  private begun?: string;

  protected abstract thisMonth(): string;

  protected override load() {
    this.begun = this.thisMonth();
    super.load();
  }

  protected override refresh(all: boolean) {
    if (this.begun === this.thisMonth()) super.refresh(all);
    else this.load();
  }

  protected prayerCells(row: Partial<T>): Cell[] {
    return prayers.map((prayer) => ({
      caption: `prayerTime.monthTab.${prayer}`,
      text: this.writeTime(row[prayer]),
    }));
  }
}
