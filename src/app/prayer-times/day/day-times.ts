import { computed, Directive, DOCUMENT, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { interval, tap } from 'rxjs';
import { formatUaeDate, getUaeDateParts, toUaeNoon } from '../../api/core/uae-time';
import { PrayerTimePrayerItem } from '../../api/prayer-time';
import { skipEmptyResponse } from '../../common/page/data-page';
import { Model } from '../../forms/form-definition';
import { TimesTab } from '../times-tab';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const DAY = 24 * 60 * MINUTE;
/** Value of `expiresAt` if the user has selected another day than today. */
const NEVER = Infinity;
const getEndOfDay = (date: Date) => +toUaeNoon(date) + DAY / 2;
const formatMonth = (date: Date) => formatUaeDate(date, 'MM/YYYY');

/**
 * Base class for the prayer times of one day, with the time until the next prayer.
 *
 * Each response contains a whole month, so the page shows the next day at midnight without a new request. The filter
 * has an additional property `expiresAt`: the end of today, or `NEVER` for another day.
 */
@Directive()
export abstract class DayTimes extends TimesTab<PrayerTimePrayerItem[]> {
  private readonly document = inject(DOCUMENT);

  readonly prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

  readonly rows = this.createLoader(
    (city: string, filter: Model) => this.loadTimes(city, filter),
    () => this.scheduleRetry(),
  );
  private readonly currentTime = signal(Date.now());
  readonly visibleTimes = computed(() => {
    const [, filter] = this.rows.valueArgs() ?? [];
    if (!filter) return undefined;
    const { day } = getUaeDateParts(this.getRequestedDate(filter));
    return this.rows.value()?.[day - 1];
  });
  readonly nextPrayer = computed(() => this.prayers.find((prayer) => this.getTimeUntil(prayer) > 0));
  /** Time until the next prayer, such as "01:24:36". */
  readonly remainingTime = computed(() => {
    const nextPrayer = this.nextPrayer();
    const remainingTime = nextPrayer ? this.getTimeUntil(nextPrayer) : 0;
    return remainingTime >= SECOND ? new Date(remainingTime).toISOString().slice(11, 19) : undefined;
  });

  /** Random delay before a new month is loaded, so that not all devices send the request at midnight. */
  private readonly requestDelay = Math.random() * 5 * MINUTE;
  /** Earliest time of the next attempt after a failed request. */
  private retryAt = 0;
  private failureCount = 0;

  constructor() {
    super();
    interval(SECOND)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.onTick());
  }

  /** Updates the prayer times when the user returns. If `all` is true, replaces another selected day with today. */
  protected override refresh(all: boolean) {
    this.retryAt = 0;
    const [, latestFilter] = this.rows.latestArgs ?? [];
    const isOtherDay = latestFilter?.['expiresAt'] === NEVER;
    if (all && isOtherDay) this.loadRows(this.withCurrentDate({ ...latestFilter, expiresAt: 0 }));
    this.onTick();
  }

  protected override loadRows(filter: Model) {
    const selectedDay = this.getFilterDate(filter);
    const today = this.getFilterDate(this.getToday());
    const isToday = getEndOfDay(selectedDay) === getEndOfDay(today);
    super.loadRows({ ...filter, expiresAt: isToday ? getEndOfDay(new Date()) : NEVER });
  }

  /** Updates the remaining time every second, and the date after midnight. */
  private onTick() {
    if (this.isHidden) return;
    this.currentTime.set(Date.now());
    this.showNextDay();
    const [, latestFilter] = this.rows.latestArgs ?? [];
    if (latestFilter && this.needsReload(latestFilter)) this.loadRows(this.withCurrentDate(latestFilter));
  }

  /** Shows the times of the new day after midnight, if the loaded month contains them. */
  private showNextDay() {
    const [city, filter] = this.rows.valueArgs() ?? [];
    const hasTimes = !!this.rows.value()?.length;
    if (!city || !filter || !hasTimes) return;
    const currentFilter = this.withCurrentDate(filter);
    const isSameDay = currentFilter === filter;
    if (isSameDay) return;
    const visibleMonth = formatMonth(this.getRequestedDate(filter));
    const currentMonth = formatMonth(this.getRequestedDate(currentFilter));
    if (currentMonth === visibleMonth) this.rows.reuseValueFor(city, currentFilter);
  }

  private needsReload(latestFilter: Model): boolean {
    if (this.rows.isLoading() || this.document.hidden) return false;
    const reloadAt = this.rows.hasFailed() ? this.retryAt : latestFilter['expiresAt'] + this.requestDelay;
    return Date.now() >= reloadAt;
  }

  private scheduleRetry() {
    this.failureCount++;
    const longestDelay = MINUTE * 2 ** this.failureCount;
    this.retryAt = Date.now() + Math.random() * longestDelay;
  }

  /** Updates today's date in the filter when the back office sends another Hijri date for it. */
  protected onHijriDateChange() {
    const [city, filter] = this.rows.valueArgs() ?? [];
    if (!city || !filter) return;
    const isToday = filter['expiresAt'] !== NEVER;
    if (isToday) this.rows.reuseValueFor(city, this.withCurrentDate({ ...filter, expiresAt: 0 }));
  }

  /** Returns the filter, with the date of the new day after midnight. Then, also updates the date in the form. */
  private withCurrentDate(filter: Model): Model {
    const isCurrent = Date.now() < filter['expiresAt'];
    if (isCurrent) return filter;
    const today = this.getToday();
    const hasSelectedOtherDate = this.model()['date'] !== filter['date'];
    // If the user has already selected another date, it stays in the form until they search for it.
    if (!hasSelectedOtherDate) this.model.update((model) => ({ ...model, ...today }));
    return { ...filter, ...today, expiresAt: getEndOfDay(new Date()) };
  }

  /** Returns the selected date in the Gregorian calendar. */
  protected abstract getFilterDate(filter: Model): Date;

  /**
   * Returns the Gregorian date to load. For today, this does not depend on the Hijri date, which may differ between the
   * app and the back office.
   */
  private getRequestedDate(filter: Model): Date {
    const isOtherDay = filter['expiresAt'] === NEVER;
    return isOtherDay ? this.getFilterDate(filter) : new Date(filter['expiresAt'] - DAY / 2);
  }

  /** Loads the prayer times of the whole month that contains the requested day. */
  private loadTimes(city: string, filter: Model) {
    const { year, month } = getUaeDateParts(this.getRequestedDate(filter));
    return this.client.getPrayerFromLink(month + 1, String(year), city).pipe(
      tap(() => (this.failureCount = 0)),
      skipEmptyResponse(),
    );
  }

  /**
   * Returns the milliseconds until a prayer, or 0 if the visible day is not today. The result is negative after the
   * prayer.
   */
  private getTimeUntil(prayer: (typeof this.prayers)[number]): number {
    const time = this.visibleTimes()?.[prayer];
    const endOfDay = this.rows.valueArgs()?.[1]['expiresAt'];
    const isOtherDay = endOfDay === NEVER;
    if (!time || isOtherDay) return 0;
    const { hour, minute } = getUaeDateParts(time);
    const startOfDay = endOfDay - DAY;
    const prayerTime = startOfDay + (hour * 60 + minute) * MINUTE;
    return prayerTime - this.currentTime();
  }
}
