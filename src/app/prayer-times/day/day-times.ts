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
/** Value of `expiresAt` in the filter if the user has selected another day than today. */
const NEVER = Infinity;
const getEndOfDay = (date: Date) => +toUaeNoon(date) + DAY / 2;
const formatMonth = (date: Date) => formatUaeDate(date, 'MM/YYYY');

/**
 * The times of one day, and the time left until the next prayer. The back office sends the whole month, with which the
 * page goes on by itself; it asks again only for a new month, and after a failure.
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
  /** "01:24:36"; nothing in the last second. */
  readonly remainingTime = computed(() => {
    const nextPrayer = this.nextPrayer();
    const remainingTime = nextPrayer ? this.getTimeUntil(nextPrayer) : 0;
    return remainingTime >= SECOND ? new Date(remainingTime).toISOString().slice(11, 19) : undefined;
  });

  /** How long after the end of a month this page asks for the next one: not all do so at once. */
  private readonly requestDelay = Math.random() * 5 * MINUTE;
  /** When a question that has failed is repeated: at random, and ever more rarely. */
  private retryAt = 0;
  private failureCount = 0;

  constructor() {
    super();
    interval(SECOND)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.onTick());
  }

  /** On another day the one that was looked up gives way to today. What somebody is just choosing stays. */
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

  /** Today moves on at midnight, in what is shown and in what is asked. */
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

  /** The same day has another date in the calendar of the back office. */
  protected onHijriDateChange() {
    const [city, filter] = this.rows.valueArgs() ?? [];
    if (!city || !filter) return;
    const isToday = filter['expiresAt'] !== NEVER;
    if (isToday) this.rows.reuseValueFor(city, this.withCurrentDate({ ...filter, expiresAt: 0 }));
  }

  private withCurrentDate(filter: Model): Model {
    const isCurrent = Date.now() < filter['expiresAt'];
    if (isCurrent) return filter;
    const today = this.getToday();
    const hasSelectedOtherDate = this.model()['date'] !== filter['date'];
    // what has been picked meanwhile waits for the search
    if (!hasSelectedOtherDate) this.model.update((model) => ({ ...model, ...today }));
    return { ...filter, ...today, expiresAt: getEndOfDay(new Date()) };
  }

  /** The Gregorian day that the filter names. */
  protected abstract getFilterDate(filter: Model): Date;

  /** The day that is asked for. Today stays today where the back office counts the Hijri days otherwise than the app. */
  private getRequestedDate(filter: Model): Date {
    const isOtherDay = filter['expiresAt'] === NEVER;
    return isOtherDay ? this.getFilterDate(filter) : new Date(filter['expiresAt'] - DAY / 2);
  }

  private loadTimes(city: string, filter: Model) {
    const { year, month } = getUaeDateParts(this.getRequestedDate(filter));
    return this.client.getPrayerFromLink(month + 1, String(year), city).pipe(
      tap(() => (this.failureCount = 0)),
      skipEmptyResponse(),
    );
  }

  /** How long it is until a prayer of today, whose time of day the answer tells; nothing on other days. */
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
