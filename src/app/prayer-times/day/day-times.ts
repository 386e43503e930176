import { computed, Directive, effect } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { interval, map } from 'rxjs';
import { noonOf, partsOf, readMoment } from '../../api/core/clock';
import { PrayerTimePrayerItem } from '../../api/prayer-time';
import { Model } from '../../forms/definition';
import { TimesTab } from '../times-tab';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const DAY = 24 * 60 * 60 * SECOND;
const endOf = (date: Date) => +noonOf(date) + DAY / 2;

/** The times of one day, of which the back office sends the whole month, and the time left until the next prayer. */
@Directive()
export abstract class DayTimes extends TimesTab<PrayerTimePrayerItem> {
  readonly prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

  private readonly nextPrayer = computed(() => Number(readMoment(this.times.answer()?.nextPrayTime)));
  private readonly second = toSignal(interval(SECOND));
  /** "01:24:36", without whole days; nothing once the time has come. */
  readonly remainingTime = computed(() => {
    this.second();
    const left = this.nextPrayer() - Date.now();
    const ofDay = left > 0 ? left % DAY : 0;
    return ofDay >= SECOND ? new Date(ofDay).toISOString().slice(11, 19) : undefined;
  });

  /** When the day ends on which the newest question was asked; its answer may come later. */
  private midnight = 0;
  /** It was about that day. */
  private isToday = false;

  constructor() {
    super();
    effect((onCleanup) => {
      if (this.times.loading() || !this.midnight) return;
      const now = Date.now();
      const next = this.nextPrayer() > now ? Math.min(this.nextPrayer(), this.midnight) : this.midnight;
      // a phone that wakes up may have no network yet, and the clock of the back office may be behind
      const isJustOver = this.nextPrayer() <= now && now < this.nextPrayer() + 5 * MINUTE;
      const isOutdated = isJustOver || (this.times.failed() && this.times.answer());
      const timer = setTimeout(() => this.goOn(), isOutdated ? MINUTE : Math.max(next - now, 0) + SECOND);
      onCleanup(() => clearTimeout(timer));
    });
  }

  protected override askFor(filter: Model) {
    this.midnight = endOf(new Date());
    // the back office may count the Hijri days otherwise than the app
    this.isToday = endOf(this.dateOf(filter)) === endOf(this.dateOf(this.today()));
    super.askFor(filter);
  }

  /** A prayer's time has come, so that another one is the next, or a new day has begun, to which only today moves on. */
  private goOn() {
    const [, asked] = this.times.newest!;
    const today = this.isToday && Date.now() >= this.midnight ? this.today() : {};
    if (this.model()['date'] === asked['date']) this.model.update((model) => ({ ...model, ...today }));
    this.askFor({ ...asked, ...today });
  }

  /** The Gregorian day that the filter names. */
  protected abstract dateOf(filter: Model): Date;

  protected read(city: string, filter: Model) {
    const { year, month, day } = partsOf(this.dateOf(filter));
    return this.client.getPrayerFromLink(month + 1, String(year), city).pipe(map((days) => days?.[day - 1]));
  }

  isNext(time: Date | undefined): boolean {
    return time?.getTime() === this.nextPrayer();
  }
}
