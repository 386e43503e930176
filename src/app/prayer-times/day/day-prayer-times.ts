import { computed, Directive } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { interval, map } from 'rxjs';
import { createUaeDate, formatUaeDate, getUaeDateParts } from '../../api/core/uae-time';
import { PrayerTimePrayerItem } from '../../api/prayer-time';
import { skipEmptyResponse } from '../../common/page/data-page';
import { Model } from '../../forms/form-definition';
import { PrayerTimesTab } from '../prayer-times-tab';

const PRAYERS = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

/** Base class of the tabs that show the prayer times of one day and the time until the next prayer. */
@Directive()
export abstract class DayPrayerTimes extends PrayerTimesTab<PrayerTimePrayerItem[]> {
  readonly prayers = PRAYERS;

  /** Prayer times of the month that contains the selected date. */
  readonly rows = this.createLoader((year: number, month: number, cityId: string) =>
    this.client.getPrayerFromLink(month, String(year), cityId).pipe(skipEmptyResponse()),
  );
  private readonly visibleDate = computed(() => {
    const filter = this.appliedFilter();
    return filter && this.getGregorianDate(filter);
  });
  readonly visibleTimes = computed(() => {
    const date = this.visibleDate();
    return date && this.rows.value()?.[getUaeDateParts(date).day - 1];
  });

  private readonly currentTime = toSignal(interval(1000).pipe(map(() => new Date())), { initialValue: new Date() });
  /** The next prayer of today, unless the page shows another day. */
  readonly nextPrayer = computed(() => {
    const isToday = formatUaeDate(this.visibleDate()) === formatUaeDate(this.currentTime());
    return isToday ? PRAYERS.find((prayer) => this.getTimeUntilPrayer(prayer) > 0) : undefined;
  });
  /** Time until the next prayer, such as "01:24:36". */
  readonly remainingTime = computed(() => {
    const nextPrayer = this.nextPrayer();
    return nextPrayer && new Date(this.getTimeUntilPrayer(nextPrayer)).toISOString().slice(11, 19);
  });

  protected loadPrayerTimes(filter: Model) {
    const { year, month } = getUaeDateParts(this.getGregorianDate(filter));
    return this.rows.load(year, month + 1, filter['city'].value);
  }

  /** Converts the selected date to a Gregorian date. */
  protected abstract getGregorianDate(filter: Model): Date;

  /**
   * Returns the milliseconds until a prayer of today. The number is negative after the prayer, and 0 if its time is
   * unknown. Only used while the page shows the times of today.
   */
  private getTimeUntilPrayer(prayer: (typeof PRAYERS)[number]): number {
    const prayerTime = this.visibleTimes()?.[prayer];
    if (!prayerTime) return 0;
    // Combines today's date with the hour and minute of the prayer, because its stored date can be another one.
    const { hour, minute } = getUaeDateParts(prayerTime);
    const { year, month, day } = getUaeDateParts(this.currentTime());
    const prayerToday = createUaeDate(year, month, day, hour, minute);
    return prayerToday.getTime() - this.currentTime().getTime();
  }
}
