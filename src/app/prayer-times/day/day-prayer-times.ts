import { computed, Directive, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { interval } from 'rxjs';
import { formatUaeDate, getUaeDateParts, toUaeNoon } from '../../api/core/uae-time';
import { PrayerTimePrayerItem } from '../../api/prayer-time';
import { Model } from '../../forms/form-definition';
import { PrayerTimesTab } from '../prayer-times-tab';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const PRAYERS = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;
type Prayer = (typeof PRAYERS)[number];

/** Base class of the tabs that show the prayer times of one day and the time until the next prayer. */
@Directive()
export abstract class DayPrayerTimes extends PrayerTimesTab<PrayerTimePrayerItem[]> {
  readonly prayers = PRAYERS;

  /** Loads the prayer times of the month that contains the selected date. */
  readonly rows = this.createLoader((city: string, filter: Model) => {
    const { year, month } = getUaeDateParts(this.getGregorianDate(filter));
    return this.client.getPrayerFromLink(month + 1, String(year), city);
  });
  private readonly currentTime = signal(Date.now());
  private readonly visibleDate = computed(() => {
    const filter = this.rows.args()?.[1];
    return filter && this.getGregorianDate(filter);
  });
  readonly visibleTimes = computed(() => {
    const date = this.visibleDate();
    return date && this.rows.value()?.[getUaeDateParts(date).day - 1];
  });
  readonly nextPrayer = computed(() => this.prayers.find((prayer) => this.getTimeUntilPrayer(prayer) > 0));
  /** Time until the next prayer, such as "01:24:36". */
  readonly remainingTime = computed(() => {
    const nextPrayer = this.nextPrayer();
    return nextPrayer && new Date(this.getTimeUntilPrayer(nextPrayer)).toISOString().slice(11, 19);
  });

  constructor() {
    super();
    interval(SECOND)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.currentTime.set(Date.now()));
  }

  /** Converts the selected date to a Gregorian date. */
  protected abstract getGregorianDate(filter: Model): Date;

  /** Returns the time until a prayer in milliseconds. It is 0 if the prayer has begun or is on another day. */
  private getTimeUntilPrayer(prayer: Prayer): number {
    const time = this.visibleTimes()?.[prayer];
    const now = new Date(this.currentTime());
    const isToday = formatUaeDate(this.visibleDate()) === formatUaeDate(now);
    if (!time || !isToday) return 0;
    // Uses only the hour and the minute of `time`, not its date.
    const { hour, minute } = getUaeDateParts(time);
    const prayerTime = +toUaeNoon(now) + (hour - 12) * HOUR + minute * MINUTE;
    return Math.max(0, prayerTime - this.currentTime());
  }
}
