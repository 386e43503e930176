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
    () => (this.retryAt = Date.now() + Math.random() * MINUTE * 2 ** ++this.failureCount),
  );
  private readonly currentTime = signal(Date.now());
  readonly visibleTimes = computed(() => {
    const [, filter] = this.rows.valueArgs() ?? [];
    return filter && this.rows.value()?.[getUaeDateParts(this.getRequestedDate(filter)).day - 1];
  });
  readonly nextPrayer = computed(() => this.prayers.find((prayer) => this.getTimeUntil(prayer) > 0));
  /** "01:24:36"; nothing in the last second. */
  readonly remainingTime = computed(() => {
    const next = this.nextPrayer();
    const remaining = next ? this.getTimeUntil(next) : 0;
    return remaining >= SECOND ? new Date(remaining).toISOString().slice(11, 19) : undefined;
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
    if (all && latestFilter?.['expiresAt'] === Infinity)
      this.loadRows(this.withCurrentDate({ ...latestFilter, expiresAt: 0 }));
    this.onTick();
  }

  protected override loadRows(filter: Model) {
    const isToday = getEndOfDay(this.getFilterDate(filter)) === getEndOfDay(this.getFilterDate(this.getToday()));
    super.loadRows({ ...filter, expiresAt: isToday ? getEndOfDay(new Date()) : Infinity });
  }

  /** Today moves on at midnight, in what is shown and in what is asked. */
  private onTick() {
    if (this.isHidden) return;
    const now = Date.now();
    this.currentTime.set(now);
    const { rows } = this;
    const visibleArgs = rows.valueArgs();
    if (visibleArgs && rows.value()?.length) {
      const [city, filter] = visibleArgs;
      const currentFilter = this.withCurrentDate(filter);
      if (
        currentFilter !== filter &&
        formatMonth(this.getRequestedDate(currentFilter)) === formatMonth(this.getRequestedDate(filter))
      )
        rows.reuseValueFor(city, currentFilter);
    }
    if (!rows.latestArgs || rows.isLoading() || this.document.hidden) return;
    const [, latestFilter] = rows.latestArgs;
    if (now >= (rows.hasFailed() ? this.retryAt : latestFilter['expiresAt'] + this.requestDelay))
      this.loadRows(this.withCurrentDate(latestFilter));
  }

  /** The same day has another date in the calendar of the back office. */
  protected onHijriDateChange() {
    const [city, filter] = this.rows.valueArgs() ?? [];
    if (city && filter && filter['expiresAt'] !== Infinity)
      this.rows.reuseValueFor(city, this.withCurrentDate({ ...filter, expiresAt: 0 }));
  }

  private withCurrentDate(filter: Model): Model {
    if (Date.now() < filter['expiresAt']) return filter;
    const today = this.getToday();
    // what has been picked meanwhile waits for the search
    if (this.model()['date'] === filter['date']) this.model.update((model) => ({ ...model, ...today }));
    return { ...filter, ...today, expiresAt: getEndOfDay(new Date()) };
  }

  /** The Gregorian day that the filter names. */
  protected abstract getFilterDate(filter: Model): Date;

  /** The day that is asked for. Today stays today where the back office counts the Hijri days otherwise than the app. */
  private getRequestedDate(filter: Model): Date {
    return filter['expiresAt'] === Infinity ? this.getFilterDate(filter) : new Date(filter['expiresAt'] - DAY / 2);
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
    if (!time || endOfDay === Infinity) return 0;
    const { hour, minute } = getUaeDateParts(time);
    return endOfDay - DAY + (hour * 60 + minute) * MINUTE - this.currentTime();
  }
}
