import { afterNextRender, Directive, inject, Injector } from '@angular/core';
import { defer, Observable } from 'rxjs';
import { CommonService } from '../common/common.service';
import { Model } from '../forms/form-definition';
import { PrayerTimesTab } from './prayer-times-tab';

/** One value in the timetable, such as the time of a prayer. `label` is the translation key of its column heading. */
export interface TimetableCell {
  label: string;
  text?: string;
  isMarked?: boolean;
}

/** Base class for timetables that show the prayer times of several days and can be printed. */
@Directive()
export abstract class TimetableTab<T> extends PrayerTimesTab<T[]> {
  private readonly commonService = inject(CommonService);
  private readonly injector = inject(Injector);

  readonly rows = this.createSearchLoader((city: string, filter: Model) => this.loadTimetable(city, filter));

  protected abstract loadTimetable(cityId: string, filter: Model): Observable<T[] | null>;

  /** Returns the Gregorian date of a row in the timetable. */
  abstract getGregorianDate(row: Partial<T>): Date | string | undefined;

  /**
   * Prints the timetable. If the user has changed the filter since the last search, loads the matching timetable first.
   */
  async print() {
    const visibleFilter = this.rows.args()?.[1];
    const hasFilterChanged = JSON.stringify(visibleFilter) !== JSON.stringify(this.model());
    if (hasFilterChanged) await this.commonService.send(defer(() => this.searchPrayerTimes()));
    if (!this.rows.value()) return;
    afterNextRender(() => this.commonService.printData(), { injector: this.injector });
  }

  /** Returns the date and the prayer times of one day. The first day of the timetable has the number 1. */
  abstract createTimetableCells(row: Partial<T>, dayNumber: number): TimetableCell[];
}
