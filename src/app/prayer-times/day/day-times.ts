import { computed, Directive, DOCUMENT, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { interval, tap } from 'rxjs';
import { dateText, noonOf, partsOf } from '../../api/core/clock';
import { PrayerTimePrayerItem } from '../../api/prayer-time';
import { answered } from '../../common/page/data-page';
import { Model } from '../../forms/definition';
import { TimesTab } from '../times-tab';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const DAY = 24 * 60 * MINUTE;
const endOf = (date: Date) => +noonOf(date) + DAY / 2;
const monthOf = (date: Date) => dateText(date, 'MM/YYYY');

/**
 * The times of one day, and the time left until the next prayer. The back office sends the whole month, with which the
 * page goes on by itself; it asks again only for a new month, and after a failure.
 */
@Directive()
export abstract class DayTimes extends TimesTab<PrayerTimePrayerItem[]> {
  private readonly document = inject(DOCUMENT);

  readonly prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

  readonly rows = this.loads(
    (city: string, filter: Model) => this.read(city, filter),
    () => (this.again = Date.now() + Math.random() * MINUTE * 2 ** ++this.failures),
  );
  private readonly now = signal(Date.now());
  readonly day = computed(() => {
    const [, filter] = this.rows.question() ?? [];
    return filter && this.rows.answer()?.[partsOf(this.dayOf(filter)).day - 1];
  });
  readonly next = computed(() => this.prayers.find((prayer) => this.timeUntil(prayer) > 0));
  /** "01:24:36"; nothing in the last second. */
  readonly remainingTime = computed(() => {
    const next = this.next();
    const left = next ? this.timeUntil(next) : 0;
    return left >= SECOND ? new Date(left).toISOString().slice(11, 19) : undefined;
  });

  /** How long after the end of a month this page asks for the next one: not all do so at once. */
  private readonly lag = Math.random() * 5 * MINUTE;
  /** When a question that has failed is repeated: at random, and ever more rarely. */
  private again = 0;
  private failures = 0;

  constructor() {
    super();
    interval(SECOND)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.goOn());
  }

  /** On another day the one that was looked up gives way to today. What somebody is just choosing stays. */
  protected override refresh(all: boolean) {
    this.again = 0;
    const [, asked] = this.rows.newest ?? [];
    if (all && asked?.['until'] === Infinity) this.askFor(this.renewed({ ...asked, until: 0 }));
    this.goOn();
  }

  protected override askFor(filter: Model) {
    const isToday = endOf(this.dateOf(filter)) === endOf(this.dateOf(this.today()));
    super.askFor({ ...filter, until: isToday ? endOf(new Date()) : Infinity });
  }

  /** Today moves on at midnight, in what is shown and in what is asked. */
  private goOn() {
    if (this.isLeft) return;
    const now = Date.now();
    this.now.set(now);
    const { rows } = this;
    const shown = rows.question();
    if (shown && rows.answer()?.length) {
      const [city, filter] = shown;
      const renewed = this.renewed(filter);
      if (renewed !== filter && monthOf(this.dayOf(renewed)) === monthOf(this.dayOf(filter))) rows.serve(city, renewed);
    }
    if (!rows.newest || rows.loading() || this.document.hidden) return;
    const [, asked] = rows.newest;
    if (now >= (rows.failed() ? this.again : asked['until'] + this.lag)) this.askFor(this.renewed(asked));
  }

  /** The same day has another date in the calendar of the back office. */
  protected renameToday() {
    const [city, filter] = this.rows.question() ?? [];
    if (city && filter && filter['until'] !== Infinity) this.rows.serve(city, this.renewed({ ...filter, until: 0 }));
  }

  private renewed(filter: Model): Model {
    if (Date.now() < filter['until']) return filter;
    const today = this.today();
    // what has been picked meanwhile waits for the search
    if (this.model()['date'] === filter['date']) this.model.update((model) => ({ ...model, ...today }));
    return { ...filter, ...today, until: endOf(new Date()) };
  }

  /** The Gregorian day that the filter names. */
  protected abstract dateOf(filter: Model): Date;

  /** The day that is asked for. Today stays today where the back office counts the Hijri days otherwise than the app. */
  private dayOf(filter: Model): Date {
    return filter['until'] === Infinity ? this.dateOf(filter) : new Date(filter['until'] - DAY / 2);
  }

  private read(city: string, filter: Model) {
    const { year, month } = partsOf(this.dayOf(filter));
    return this.client.getPrayerFromLink(month + 1, String(year), city).pipe(
      tap(() => (this.failures = 0)),
      answered(),
    );
  }

  /** How long it is until a prayer of today, whose time of day the answer tells; nothing on other days. */
  private timeUntil(prayer: (typeof this.prayers)[number]): number {
    const time = this.day()?.[prayer];
    const until = this.rows.question()?.[1]['until'];
    if (!time || until === Infinity) return 0;
    const { hour, minute } = partsOf(time);
    return until - DAY + (hour * 60 + minute) * MINUTE - this.now();
  }
}
