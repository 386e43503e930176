import { computed, Directive, DOCUMENT, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { interval, tap } from 'rxjs';
import { formatUaeDate, getUaeDateParts, toUaeNoon } from '../../api/core/uae-time';
import { PrayerTimePrayerItem } from '../../api/prayer-time';
import { skipEmptyResponse } from '../../common/page/data-page';
import { Model } from '../../forms/form-definition';
import { PrayerTimesTab } from '../prayer-times-tab';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const DAY = 24 * 60 * MINUTE;
/** Value of `expiresAt` for a selected date that the app must not replace at midnight. */
const NEVER = Infinity;
const PRAYERS = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;
type Prayer = (typeof PRAYERS)[number];

const getEndOfDay = (date: Date) => +toUaeNoon(date) + DAY / 2;
const formatMonth = (date: Date) => formatUaeDate(date, 'MM/YYYY');

/** Base class of the tabs that show the prayer times of one day and the time until the next prayer. */
@Directive()
export abstract class DayPrayerTimes extends PrayerTimesTab<PrayerTimePrayerItem[]> {
  private readonly document = inject(DOCUMENT);

  readonly prayers = PRAYERS;

  readonly rows = this.createLoader(
    (city: string, filter: Model) => this.loadPrayerTimesOfMonth(city, filter),
    () => this.scheduleRequestRetry(),
  );
  private readonly currentTime = signal(Date.now());
  readonly visibleTimes = computed(() => {
    const [, filter] = this.rows.valueArgs() ?? [];
    if (!filter) return undefined;
    const { day } = getUaeDateParts(this.getDateOfPrayerTimes(filter));
    return this.rows.value()?.[day - 1];
  });
  readonly nextPrayer = computed(() => this.prayers.find((prayer) => this.getTimeUntilPrayer(prayer) > 0));
  /** Time until the next prayer, such as "01:24:36". */
  readonly remainingTime = computed(() => {
    const nextPrayer = this.nextPrayer();
    const remainingTime = nextPrayer ? this.getTimeUntilPrayer(nextPrayer) : 0;
    return remainingTime >= SECOND ? new Date(remainingTime).toISOString().slice(11, 19) : undefined;
  });

  /**
   * Random delay before a new month is loaded, in milliseconds. It prevents all devices from sending the request at
   * midnight.
   */
  private readonly requestDelay = Math.random() * 5 * MINUTE;
  /** Timestamp from which a failed API call may be repeated. */
  private retryAt = 0;
  private failureCount = 0;

  constructor() {
    super();
    interval(SECOND)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.updateVisibleTimes());
  }

  /** Updates the prayer times when the user returns to the page. */
  protected override refreshPageData(includesLoadedData: boolean) {
    this.retryAt = 0;
    const [, latestFilter] = this.rows.latestArgs ?? [];
    const showsOtherDay = latestFilter?.['expiresAt'] === NEVER;
    if (latestFilter && showsOtherDay && includesLoadedData) this.loadPrayerTimes(this.toFilterForToday(latestFilter));
    this.updateVisibleTimes();
  }

  protected override loadPrayerTimes(filter: Model) {
    const selectedDay = this.getGregorianDate(filter);
    const today = this.getGregorianDate(this.getFilterForToday());
    const isToday = getEndOfDay(selectedDay) === getEndOfDay(today);
    super.loadPrayerTimes({ ...filter, expiresAt: isToday ? getEndOfDay(new Date()) : NEVER });
  }

  /** Runs every second. Updates the remaining time and, after midnight, the visible day. */
  private updateVisibleTimes() {
    if (this.isHidden) return;
    this.currentTime.set(Date.now());
    this.showNextDay();
    const [, latestFilter] = this.rows.latestArgs ?? [];
    if (latestFilter && this.mustReloadPrayerTimes(latestFilter))
      this.loadPrayerTimes(this.replaceExpiredDate(latestFilter));
  }

  /** After midnight, shows the prayer times of the new day if they have already been loaded. */
  private showNextDay() {
    const [city, filter] = this.rows.valueArgs() ?? [];
    const hasTimes = !!this.rows.value()?.length;
    if (!city || !filter || !hasTimes) return;
    // `replaceExpiredDate()` returns the same object until midnight.
    const currentFilter = this.replaceExpiredDate(filter);
    const isSameDay = currentFilter === filter;
    if (isSameDay) return;
    const visibleMonth = formatMonth(this.getDateOfPrayerTimes(filter));
    const currentMonth = formatMonth(this.getDateOfPrayerTimes(currentFilter));
    if (currentMonth === visibleMonth) this.rows.reuseValueForArgs(city, currentFilter);
  }

  private mustReloadPrayerTimes(latestFilter: Model): boolean {
    if (this.rows.isLoading() || this.document.hidden) return false;
    const reloadAt = this.rows.hasFailed() ? this.retryAt : latestFilter['expiresAt'] + this.requestDelay;
    return Date.now() >= reloadAt;
  }

  private scheduleRequestRetry() {
    this.failureCount++;
    const longestDelay = MINUTE * 2 ** this.failureCount;
    this.retryAt = Date.now() + Math.random() * longestDelay;
  }

  /** Updates the filter when the back office sends a different Hijri date for today. */
  protected onHijriDateChange() {
    const [city, filter] = this.rows.valueArgs() ?? [];
    if (!city || !filter) return;
    const isToday = filter['expiresAt'] !== NEVER;
    if (isToday) this.rows.reuseValueForArgs(city, this.toFilterForToday(filter));
  }

  /** After midnight, replaces yesterday's date in the filter and in the form with today's date. */
  private replaceExpiredDate(filter: Model): Model {
    const isCurrent = Date.now() < filter['expiresAt'];
    if (isCurrent) return filter;
    const today = this.getFilterForToday();
    const hasSelectedOtherDate = this.model()['date'] !== filter['date'];
    // Keeps a date that the user has selected but not yet searched for.
    if (!hasSelectedOtherDate) this.model.update((model) => ({ ...model, ...today }));
    return { ...filter, ...today, expiresAt: getEndOfDay(new Date()) };
  }

  /** Returns the filter with today's date instead of the selected date. */
  private toFilterForToday(filter: Model): Model {
    return this.replaceExpiredDate({ ...filter, expiresAt: 0 });
  }

  /** Converts the selected date to a Gregorian date. */
  protected abstract getGregorianDate(filter: Model): Date;

  /**
   * Returns the Gregorian date for which to load the prayer times. Today's date comes from the clock of the app,
   * because the Hijri date of the back office may differ.
   */
  private getDateOfPrayerTimes(filter: Model): Date {
    const endOfDay = filter['expiresAt'];
    if (endOfDay === NEVER) return this.getGregorianDate(filter);
    const noonOfToday = endOfDay - DAY / 2;
    return new Date(noonOfToday);
  }

  /** Loads the prayer times of a whole month, so that the page can show the next day without another API call. */
  private loadPrayerTimesOfMonth(cityId: string, filter: Model) {
    const { year, month } = getUaeDateParts(this.getDateOfPrayerTimes(filter));
    return this.client.getPrayerFromLink(month + 1, String(year), cityId).pipe(
      tap(() => (this.failureCount = 0)),
      skipEmptyResponse(),
    );
  }

  /**
   * Returns the time until a prayer in milliseconds. It is negative after the prayer, and 0 if the page shows another
   * day.
   */
  private getTimeUntilPrayer(prayer: Prayer): number {
    const time = this.visibleTimes()?.[prayer];
    const [, visibleFilter] = this.rows.valueArgs() ?? [];
    const endOfDay = visibleFilter?.['expiresAt'];
    const isOtherDay = endOfDay === NEVER;
    if (!time || isOtherDay) return 0;
    // Uses only the hour and the minute of `time`, not its date.
    const { hour, minute } = getUaeDateParts(time);
    const startOfDay = endOfDay - DAY;
    const prayerTime = startOfDay + (hour * 60 + minute) * MINUTE;
    return prayerTime - this.currentTime();
  }
}
