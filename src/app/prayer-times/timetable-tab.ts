import { afterNextRender, Directive, inject, Injector } from '@angular/core';
import { CommonService } from '../common/common.service';
import { PrayerTimesTab } from './prayer-times-tab';

/** One value in the timetable, such as the time of a prayer. `label` is the translation key of its column heading. */
export interface TimetableCell {
  label: string;
  text?: string;
  isMarked?: boolean;
}

const PRAYERS = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

/** Base class of the tabs with a timetable, which shows the prayer times of several days and can be printed. */
@Directive()
export abstract class TimetableTab<T> extends PrayerTimesTab<T[]> {
  private readonly commonService = inject(CommonService);
  private readonly injector = inject(Injector);

  /** Returns the Gregorian date of a row in the timetable. The first row has the day number 1. */
  abstract getGregorianDate(row: Partial<T>, dayNumber: number): Date | string | undefined;

  /** Returns the date and the prayer times of one row. The first row has the day number 1. */
  abstract createTimetableCells(row: Partial<T>, dayNumber: number): TimetableCell[];

  protected createPrayerTimeCells(times: Partial<Record<(typeof PRAYERS)[number], Date>>): TimetableCell[] {
    return PRAYERS.map((prayer) => ({
      label: `prayerTime.monthTab.${prayer}`,
      text: this.formatTime(times[prayer]),
    }));
  }

  /**
   * Prints the visible timetable. Searches first if the timetable is missing, or if the user has changed the filter since
   * the last search.
   */
  async print() {
    const hasFilterChanged = JSON.stringify(this.model()) !== JSON.stringify(this.appliedFilter());
    if (hasFilterChanged || !this.hasTimetable) await this.searchPrayerTimes();
    if (this.hasTimetable) afterNextRender(() => this.commonService.printData(), { injector: this.injector });
  }

  /** Whether the timetable has loaded. */
  private get hasTimetable(): boolean {
    return this.rows.value() !== undefined;
  }
}
