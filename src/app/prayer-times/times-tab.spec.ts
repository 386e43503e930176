/*
 * Checks how the prayer time tabs load, keep and refresh their answers, with fake timers and a
 * stubbed client instead of the network. A test typically sets `answer`, opens a tab, searches or
 * moves the clock, and then compares the client calls with the answer on show. The client reads
 * `answer` at each call, so a new value reaches only later requests. The item for day n of a month
 * carries n as its `cityId`, which tells a test which day is shown.
 */
import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Observable, of, Subject, throwError } from 'rxjs';
import en from '../../../public/assets/i18n/en.json';
import { momentOf, partsOf } from '../api/core/clock';
import { PrayerTimeClient, PrayerTimeHijriMonthItem, PrayerTimePrayerItem } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { CommonService } from '../common/common.service';
import { PlatformService } from '../device/platform.service';
import { DayTimes } from './day/day-times';
import { GregorianDateComponent } from './day/gregorian-date.component';
import { HijriDateComponent } from './day/hijri-date.component';
import { gregorianToday, storeHijriDate } from './hijri-today';
import { GregorianMonthComponent } from './month/gregorian-month.component';
import { HijriMonthsComponent } from './month/hijri-months.component';
import { PrayerTimePage } from './prayer-time.page';

const MINUTE = 60_000;
/**
 * The month counts from zero here but from one in the client calls: 2 is March, which is requested
 * as 3.
 */
const now = momentOf(2024, 2, 11);
const cities = [new OptionItem({ value: '5', label: 'Karsa' }), new OptionItem({ value: '6', label: 'Tarno' })];
/**
 * Enough items for the longest month. Day n is at index n - 1, so 11 March is `days[10]`.
 */
const days = Array.from({ length: 31 }, (_, index) => new PrayerTimePrayerItem({ cityId: index + 1 }));

describe('prayer times', () => {
  let answer: Observable<unknown>;
  const client = {
    getPrayerFromLink: vi.fn((..._: unknown[]) => answer),
    getHijriMonth: vi.fn((..._: unknown[]) => answer),
    converterGregorianDatesToHijriFromLink: () => answer,
  };
  const resume = new Subject<void>();

  // The required cities must be set before the first change detection, which starts the first
  // search. `of(...)` answers synchronously, so the tab already has its answer when this returns.
  function open<T>(type: Type<T>, offered = cities): T {
    const fixture = TestBed.createComponent(type);
    fixture.componentRef.setInput('cities', offered);
    fixture.detectChanges();
    return fixture.componentInstance;
  }

  beforeEach(() => {
    vi.useFakeTimers({ now });
    // Resets the recorded calls but keeps the implementations, so call counts start at zero in
    // each test.
    vi.clearAllMocks();
    localStorage.clear();
    answer = of(days);
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: PrayerTimeClient, useValue: client },
        { provide: CommonService, useValue: { covered: <T>(question: T) => question } },
        { provide: PlatformService, useValue: { resume } },
      ],
    });
    // Empty templates keep the filter and the timetable out of the tests, which talk to the
    // component classes directly.
    for (const type of [GregorianDateComponent, HijriDateComponent, GregorianMonthComponent, HijriMonthsComponent])
      TestBed.overrideComponent(type as Type<unknown>, { set: { template: '', imports: [] } });
    TestBed.inject(TranslateService).setTranslation('en', en);
    TestBed.inject(TranslateService).use('en');
  });
  afterEach(() => {
    vi.unstubAllEnvs();
    vi.useRealTimers();
  });

  it.each([
    ['Gregorian date', GregorianDateComponent, ''],
    ['Hijri date', HijriDateComponent, '1445/9/1'],
    ['Hijri date of a back office that is a day behind', HijriDateComponent, '1445/8/29'],
  ])('go on at each prayer and at midnight, by the %s', (_, type, hijriToday) => {
    const answerWith = (minutes: number) => {
      const nextPrayTime = new Date(Date.now() + minutes * MINUTE).toISOString();
      // Copies each day, so that its `cityId` survives and still tells which day is shown.
      answer = of(days.map((day) => new PrayerTimePrayerItem({ ...day, nextPrayTime })));
    };
    const advance = (minutes: number) => {
      // Runs pending effects first, so that a timer they set exists before the clock moves.
      TestBed.tick();
      vi.advanceTimersByTime(minutes * MINUTE);
    };
    storeHijriDate(hijriToday, gregorianToday());
    answerWith(30);
    const tab = open<DayTimes>(type);
    tab.model.update((model) => ({ ...model, city: cities[1] }));
    tab.search();
    answerWith(60 * 24 * 30);
    // Opening and searching made two calls. The prayer after 30 minutes brings the third, and its
    // answer names a prayer 30 days ahead, so the next hour adds none.
    advance(31);
    advance(60);
    expect(client.getPrayerFromLink).toHaveBeenCalledTimes(3);
    // Midnight falls within these eleven hours. It brings the fourth call and moves the answer
    // from day 11 to day 12.
    advance(11 * 60);
    expect(client.getPrayerFromLink).toHaveBeenCalledTimes(4);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '6');
    expect(tab.times.answer()?.cityId).toBe(12);

    // This response is still open when the next midnight passes. Once it arrives, the tab must
    // move on to day 13 and not stay with the day that was searched.
    const late = new Subject<PrayerTimePrayerItem[]>();
    answer = late;
    tab.search();
    advance(24 * 60);
    answerWith(60 * 24 * 30);
    late.next(days);
    advance(1);
    expect(tab.times.answer()?.cityId).toBe(13);

    // what is only picked waits for the search
    for (const city of [cities[0], null]) {
      // Changes the model object in place, without a search or a signal update. Two more midnights
      // lead from day 13 to day 15, still for the city searched last, which also stays in the
      // storage.
      Object.assign(tab.model(), { city });
      advance(24 * 60);
    }
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '6');
    expect([tab.times.answer()?.cityId, localStorage.getItem('prayerTimesCity')]).toEqual([15, '6']);
    expect(tab.model()).toMatchObject({ city: null });
  });

  it('go on after a prayer also when the clock of the back office is behind', () => {
    // Counts from the fixed start and not from the moving clock, so the same prayer time can be
    // returned after it has passed.
    const next = (minutes: number) => new Date(+now + minutes * MINUTE).toISOString();
    const answerWith = (nextPrayTime: string) =>
      (answer = of(days.map(() => new PrayerTimePrayerItem({ nextPrayTime }))));
    answerWith(next(1));
    const day = open(GregorianDateComponent);
    // The first round passes the prayer at one minute, while the client still returns that same
    // prayer. Only then does the answer change, so the second round passes only if the tab asks
    // again.
    for (const minutes of [1.5, 1.5]) {
      TestBed.tick();
      vi.advanceTimersByTime(minutes * MINUTE);
      answerWith(next(60));
    }
    expect(day.times.answer()?.nextPrayTime).toBe(next(60));
  });

  it('wait for one conversion at a time, and for none once the page is left', () => {
    const questions = [new Subject(), new Subject()];
    const page = TestBed.runInInjectionContext(() => new PrayerTimePage());
    answer = questions[0];
    page.ionViewWillEnter();
    // a phone that has slept over midnight
    vi.setSystemTime(+now + 24 * 60 * MINUTE);
    // Setting the system time fires no timers, so only the resume event can start the second
    // conversion.
    answer = questions[1];
    resume.next();
    // `observed` tells whether a subject has a subscriber: the first conversion must be dropped as
    // soon as the second begins.
    expect(questions.map(({ observed }) => observed)).toEqual([false, true]);
    page.ionViewWillLeave();
    expect(questions[1].observed).toBe(false);
  });

  it('of a past day stay, and so does a day that is only picked', () => {
    const day = open(GregorianDateComponent);
    const pick = (date: string) => Object.assign(day.model(), { date });
    const pass = (hours: number) => {
      TestBed.tick();
      vi.advanceTimersByTime(hours * 60 * MINUTE);
    };
    pick('2024-03-05T08:00:00Z');
    day.search();
    pass(24);
    expect([day.times.answer(), day.model()['date']]).toEqual([days[4], '2024-03-05T08:00:00Z']);

    // A day has passed, so the reset leads to 12 March. The February date picked next is never
    // searched and must not affect the refresh.
    day.resetFilter();
    pick('2024-02-20T08:00:00Z');
    answer = throwError(() => new Error('no connection'));
    // The refresh for 13 March fails, so the answer and the question both stay at day 12. They
    // must change together, or the date would not match the times.
    pass(24);
    const shown = () => [day.times.answer(), partsOf(day.times.question()![1]['date']).day];
    expect(shown()).toEqual([days[11], 12]);
    answer = of(days);
    // Six minutes are enough for a retry, with no action by the user.
    pass(0.1);
    expect(shown()).toEqual([days[12], 13]);
    expect(day.model()['date']).toBe('2024-02-20T08:00:00Z');
  });

  it('keep the city for all tabs until the filter is reset', () => {
    const month = open(GregorianMonthComponent);
    month.model.update((model) => ({ ...model, city: cities[1] }));
    month.search();
    const day = open(GregorianDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '6');
    // The reset also replaces the stored city, so the next tab starts with the first city, 5, and
    // no longer with 6.
    day.resetFilter();
    open(GregorianDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '5');
  });

  // Whole days are dropped: 26 hours leave 2. Nothing is shown when no full second is left, which
  // also holds for exactly one day.
  it.each([
    ['30 minutes ahead', 30 * 60, '00:30:00'],
    ['26 hours ahead', 26 * 3600, '02:00:00'],
    ['a whole day ahead', 24 * 3600, undefined],
    ['less than a second ahead', 0.9, undefined],
    ['that has begun', -60, undefined],
  ])('count down to a prayer %s', (_, seconds, shown) => {
    const nextPrayTime = new Date(+now + seconds * 1000).toISOString();
    answer = of(days.map(() => new PrayerTimePrayerItem({ nextPrayTime, asr: new Date(nextPrayTime) })));
    const day = open(GregorianDateComponent);
    expect(day.remainingTime()).toBe(shown);
    // The next prayer is a string and asr a Date, so they must be compared as moments. The match
    // holds even when no countdown is shown.
    expect([day.isNext(day.times.answer()?.asr), day.isNext(undefined)]).toEqual([true, false]);
  });

  it('of a day are found in its month, and stay when there is nothing new', () => {
    const day = open(GregorianDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '5');
    expect(day.times.answer()).toBe(days[10]);

    day.model.update((model) => ({ ...model, date: '2024-01-31T08:00:00Z', city: cities[1] }));
    day.search();
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(1, '2024', '6');
    expect(day.times.answer()).toBe(days[30]);

    // The failed request must end the loading state and keep the previous answer, here 31 January.
    answer = throwError(() => new Error('no connection'));
    day.resetFilter();
    expect([day.times.answer(), day.times.loading()]).toEqual([days[30], false]);
    day.model.update((model) => ({ ...model, city: null }));
    day.search();
    // Opening, searching and resetting make three calls. The search without a city adds none.
    expect(client.getPrayerFromLink).toHaveBeenCalledTimes(3);
  });

  // The stored 1445/10/1 is 10 April 2024. An empty date or a month 13 falls back to the current
  // day, 11 March.
  it.each([
    ['1445/10/1', 4, 10],
    ['', 3, 11],
    ['1445/13/1', 3, 11],
  ])('of a Hijri day begin with the stored one, "%s"', (stored, month, day) => {
    storeHijriDate(stored, gregorianToday());
    const { times } = open(HijriDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(month, '2024', '5');
    expect(times.answer()).toBe(days[day - 1]);
  });

  it('are asked for only when there is a city', () => {
    // Null, unlike undefined, tells that the search is over although nothing was requested.
    expect(open(GregorianMonthComponent, []).times.answer()).toBeNull();
    expect(client.getPrayerFromLink).not.toHaveBeenCalled();
  });

  it('of a month tell the days of both calendars, in every time zone', () => {
    // West of UTC, midnight UTC on 1 March is still 29 February in local time. The expected "1"
    // and "Friday" fail if the date is read that way.
    vi.stubEnv('TZ', 'America/New_York');
    const texts = (cells: { text?: string }[]) => cells.slice(0, 5).map(({ text }) => text);
    const gregorian = open(GregorianMonthComponent);
    const day = { listDateGreg: '2024-03-01', fajr: momentOf(2024, 2, 1, 5, 24) };
    const row = (hijriDateString?: string) => texts(gregorian.cells({ ...day, hijriDateString }));
    expect(row('1445/8/20')).toEqual(['1', 'Friday', '20', "Sha'ban", '5:24\u00a0AM']);
    // An unknown Hijri month keeps its day and gets an empty name, while a missing Hijri date
    // leaves both texts undefined.
    expect(row('1445/13/20').slice(2, 4)).toEqual(['20', '']);
    expect(row().slice(2, 4)).toEqual([undefined, undefined]);

    const hijri = open(HijriMonthsComponent);
    expect(client.getHijriMonth).toHaveBeenLastCalledWith(9, 1445, '5');
    // The date is read with the day first: 1/4/2024 is Monday, 1 April. The 22 comes from the day
    // number, and the last text is undefined because the item has no fajr.
    expect(texts(hijri.cells(new PrayerTimeHijriMonthItem({ cityTime: '1/4/2024' }), 22))).toEqual([
      ...['22', 'Monday', '01', 'April', undefined],
    ]);

    // After a failed search the question still names month 9, the month on show, and not the
    // requested month 1.
    answer = throwError(() => new Error('no connection'));
    hijri.model.update((model) => ({ ...model, months: 1 }));
    hijri.search();
    expect([hijri.times.answer(), hijri.times.question()![1]['months']]).toEqual([days, 9]);
  });
});
