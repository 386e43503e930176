import { ElementRef, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Observable, of, Subject, throwError } from 'rxjs';
import en from '../../../public/assets/i18n/en.json';
import { createUaeDate, getUaeDateParts } from '../api/core/uae-time';
import { PrayerTimeClient, PrayerTimeHijriMonthItem, PrayerTimePrayerItem } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { CommonService } from '../common/common.service';
import { PlatformService } from '../device/platform.service';
import { DayPrayerTimes } from './day/day-prayer-times';
import { GregorianDateComponent } from './day/gregorian-date.component';
import { HijriDateComponent } from './day/hijri-date.component';
import { getGregorianToday, storeHijriDate } from './hijri-today';
import { GregorianMonthComponent } from './month/gregorian-month.component';
import { HijriMonthsComponent } from './month/hijri-months.component';
import { PrayerTimePage } from './prayer-time.page';

const MINUTE = 60_000;
const now = createUaeDate(2024, 2, 11);
const cities = [new OptionItem({ value: '5', label: 'Karsa' }), new OptionItem({ value: '6', label: 'Tarno' })];
/** Only the time of day matters here, not the date. */
const [fajr, dhuhr, isha] = [
  createUaeDate(2024, 0, 1, 5),
  createUaeDate(2024, 0, 1, 12, 30),
  createUaeDate(2024, 0, 1, 19, 30),
];
const days = Array.from(
  { length: 31 },
  (_, index) => new PrayerTimePrayerItem({ cityId: index + 1, fajr, dhuhr, isha }),
);

describe('Prayer times', () => {
  let response: Observable<unknown>;
  const client = {
    getPrayerFromLink: vi.fn((..._: unknown[]) => response),
    getHijriMonth: vi.fn((..._: unknown[]) => response),
    converterGregorianDatesToHijriFromLink: () => response,
  };
  const resume = new Subject<void>();

  function createTab<T>(type: Type<T>, availableCities = cities): T {
    const fixture = TestBed.createComponent(type);
    fixture.componentRef.setInput('cities', availableCities);
    fixture.detectChanges();
    return fixture.componentInstance;
  }

  beforeEach(() => {
    vi.useFakeTimers({ now });
    vi.clearAllMocks();
    localStorage.clear();
    response = of(days);
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: PrayerTimeClient, useValue: client },
        { provide: CommonService, useValue: { withLoadingOverlay: <T>(request: T) => request } },
        { provide: PlatformService, useValue: { resumeEvents: resume } },
        { provide: ElementRef, useValue: new ElementRef(document.createElement('div')) },
      ],
    });
    for (const type of [GregorianDateComponent, HijriDateComponent, GregorianMonthComponent, HijriMonthsComponent])
      TestBed.overrideComponent(type as Type<unknown>, { set: { template: '', imports: [] } });
    TestBed.inject(TranslateService).setTranslation('en', en);
    TestBed.inject(TranslateService).use('en');
  });
  afterEach(() => {
    vi.unstubAllEnvs();
    vi.restoreAllMocks();
    vi.useRealTimers();
  });

  const advanceMinutes = (minutes: number) => {
    TestBed.tick();
    vi.advanceTimersByTime(minutes * MINUTE);
  };

  it.each([
    ['a Gregorian date', GregorianDateComponent, ''],
    ['a Hijri date', HijriDateComponent, '1445/9/1'],
    ['a Hijri date if the back office is one day behind', HijriDateComponent, '1445/8/29'],
    ['a Hijri date if the back office is one day ahead', HijriDateComponent, '1445/9/2'],
  ])('shows the next day after midnight without a new request if the user has selected %s', (_, type, hijriToday) => {
    vi.stubEnv('TZ', 'America/Los_Angeles');
    storeHijriDate(hijriToday, getGregorianToday());
    const tab = createTab<DayPrayerTimes>(type);
    tab.model.update((model) => ({ ...model, city: cities[1] }));
    tab.searchPrayerTimes();
    const shown = () => [tab.visibleTimes()?.cityId, tab.nextPrayer()];
    expect(shown()).toEqual([11, 'dhuhr']);
    advanceMinutes(31);
    expect(shown()).toEqual([11, 'isha']);
    advanceMinutes(8 * 60);
    expect(shown()).toEqual([11, undefined]);
    advanceMinutes(4 * 60);
    expect(shown()).toEqual([12, 'fajr']);

    // A selected city applies only after the next search.
    for (const city of [cities[0], null]) {
      Object.assign(tab.model(), { city });
      advanceMinutes(24 * 60);
    }
    expect([tab.visibleTimes()?.cityId, localStorage.getItem('prayerTimesCity')]).toEqual([14, '6']);
    expect(tab.model()).toMatchObject({ city: null });
    expect(client.getPrayerFromLink).toHaveBeenCalledTimes(2);
  });

  it('loads a new month after a random delay, or when the user returns to the app', () => {
    vi.spyOn(Math, 'random').mockReturnValue(0.5);
    vi.setSystemTime(createUaeDate(2024, 2, 31, 23, 59));
    const tab = createTab(GregorianDateComponent);
    advanceMinutes(3);
    expect(client.getPrayerFromLink).toHaveBeenCalledTimes(1);
    expect(tab.visibleTimes()).toBe(days[30]);
    advanceMinutes(1);
    expect(client.getPrayerFromLink.mock.calls.slice(1)).toEqual([[4, '2024', '5']]);
    expect([tab.visibleTimes(), getUaeDateParts(tab.model()['date'])]).toEqual([
      days[0],
      expect.objectContaining({ month: 3, day: 1 }),
    ]);

    vi.setSystemTime(createUaeDate(2024, 4, 2, 6));
    resume.next();
    expect(client.getPrayerFromLink.mock.calls.slice(2)).toEqual([[5, '2024', '5']]);
    expect([tab.visibleTimes(), tab.nextPrayer()]).toEqual([days[1], 'dhuhr']);
  });

  it('repeats a failed request after increasing delays, and immediately when the device is online again', () => {
    vi.spyOn(Math, 'random').mockReturnValue(0.5);
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false);
    response = throwError(() => new Error('no connection'));
    const tab = createTab(GregorianDateComponent);
    const countCallsWithin = (minutes: number) => {
      client.getPrayerFromLink.mockClear();
      advanceMinutes(minutes);
      return client.getPrayerFromLink.mock.calls.length;
    };
    expect([
      countCallsWithin(1.1),
      countCallsWithin(2.1),
      countCallsWithin(3),
      countCallsWithin(1.1),
      countCallsWithin(7),
    ]).toEqual([1, 1, 0, 1, 0]);
    hidden.mockReturnValue(true);
    expect(countCallsWithin(600)).toBe(0);
    hidden.mockReturnValue(false);
    resume.next();
    window.dispatchEvent(new Event('online'));
    expect(client.getPrayerFromLink).toHaveBeenCalledTimes(2);
    expect(countCallsWithin(30)).toBe(0);
    response = of(days);
    window.dispatchEvent(new Event('online'));
    expect(tab.visibleTimes()).toBe(days[10]);
    expect(countCallsWithin(600)).toBe(0);
  });

  it("cancels the request for today's Hijri date when the user leaves the page", () => {
    const responses = [new Subject(), new Subject()];
    const page = TestBed.runInInjectionContext(() => new PrayerTimePage());
    response = responses[0];
    page.ionViewWillEnter();
    // The device was asleep at midnight.
    vi.setSystemTime(+now + 24 * 60 * MINUTE);
    response = responses[1];
    resume.next();
    expect(responses.map(({ observed }) => observed)).toEqual([false, true]);
    page.ionViewWillLeave();
    expect(responses[1].observed).toBe(false);
  });

  it('keeps the selected tab when the language changes', () => {
    const page = TestBed.runInInjectionContext(() => new PrayerTimePage());
    page.ionViewWillEnter();
    page.tabIndex.set(1);
    TestBed.inject(TranslateService).use('en');
    expect(page.tabIndex()).toBe(1);
  });

  it('replaces today with the new day at midnight, but keeps any other date that the user has selected', () => {
    const day = createTab(GregorianDateComponent);
    const selectDate = (date: string) => Object.assign(day.model(), { date });
    selectDate('2024-03-05T08:00:00Z');
    day.searchPrayerTimes();
    advanceMinutes(24 * 60);
    expect([day.visibleTimes(), day.model()['date']]).toEqual([days[4], '2024-03-05T08:00:00Z']);

    day.resetFilter();
    selectDate('2024-02-20T08:00:00Z');
    advanceMinutes(24 * 60);
    expect([day.visibleTimes(), getUaeDateParts(day.rows.valueArgs()![1]['date']).day]).toEqual([days[12], 13]);
    expect(day.model()['date']).toBe('2024-02-20T08:00:00Z');

    // A failed request for another city does not stop the updates.
    response = throwError(() => new Error('no connection'));
    day.model.update((model) => ({ ...model, ...day.rows.valueArgs()![1], city: cities[1] }));
    day.searchPrayerTimes();
    advanceMinutes(24 * 60);
    expect([day.visibleTimes(), day.rows.valueArgs()![1]['city']]).toEqual([days[13], cities[0]]);
    response = of(days);
    resume.next();
    expect([day.visibleTimes(), day.rows.valueArgs()![1]['city']]).toEqual([days[13], cities[1]]);
  });

  it('uses the selected city in all tabs until the user resets the filter', () => {
    const month = createTab(GregorianMonthComponent);
    month.model.update((model) => ({ ...model, city: cities[1] }));
    month.searchPrayerTimes();
    const day = createTab(GregorianDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '6');
    day.resetFilter();
    createTab(GregorianDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '5');
  });

  it.each([
    ['shows the remaining time until a prayer in 30 minutes', 30, '00:30:00'],
    ['shows no remaining time for a prayer on another day', 26 * 60, undefined],
    ['shows no remaining time for a prayer that has begun', -1, undefined],
  ])('%s', (_, minutes, shown) => {
    const asr = new Date(+now + minutes * MINUTE);
    response = of(days.map(() => new PrayerTimePrayerItem({ asr })));
    const day = createTab(GregorianDateComponent);
    Object.assign(day.model(), { date: asr.toISOString() });
    day.searchPrayerTimes();
    expect([day.nextPrayer(), day.remainingTime()]).toEqual([shown && 'asr', shown]);
  });

  it('keeps showing the prayer times of the selected day when the next request fails', () => {
    const day = createTab(GregorianDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '5');
    expect(day.visibleTimes()).toBe(days[10]);

    day.model.update((model) => ({ ...model, date: '2024-01-31T08:00:00Z', city: cities[1] }));
    day.searchPrayerTimes();
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(1, '2024', '6');
    expect(day.visibleTimes()).toBe(days[30]);

    response = throwError(() => new Error('no connection'));
    day.resetFilter();
    expect([day.visibleTimes(), day.rows.isLoading()]).toEqual([days[30], false]);
    day.model.update((model) => ({ ...model, city: null }));
    day.searchPrayerTimes();
    expect(client.getPrayerFromLink).toHaveBeenCalledTimes(3);
  });

  it.each([
    ['1445/9/2', 9, 2],
    ['', 9, 1],
    ['1445/13/1', 9, 1],
  ])(
    'starts with the stored Hijri date "%s", or with the calculated date if the stored one is invalid',
    (stored, month, day) => {
      storeHijriDate(stored, getGregorianToday());
      const tab = createTab(HijriDateComponent);
      expect([tab.model()['date'], tab.visibleTimes()]).toEqual([{ year: 1445, month, day }, days[10]]);
    },
  );

  it('shows the new month when a Hijri or Gregorian month begins', () => {
    vi.setSystemTime(createUaeDate(2024, 2, 10, 20));
    storeHijriDate('1445/8/29', getGregorianToday());
    createTab(HijriMonthsComponent);
    const gregorian = createTab(GregorianMonthComponent);
    gregorian.model.update((model) => ({ ...model, date: '2024-01-31T08:00:00Z' }));
    gregorian.searchPrayerTimes();
    client.getPrayerFromLink.mockClear();
    // The back office announces the new month.
    storeHijriDate('1445/9/1', getGregorianToday());
    TestBed.tick();
    expect(client.getHijriMonth.mock.calls).toEqual([
      [8, 1445, '5'],
      [9, 1445, '5'],
    ]);
    vi.setSystemTime(createUaeDate(2024, 2, 31));
    resume.next();
    vi.setSystemTime(createUaeDate(2024, 3, 1));
    window.dispatchEvent(new Event('online'));
    expect(client.getPrayerFromLink.mock.calls).toEqual([
      [1, '2024', '5'],
      [4, '2024', '5'],
    ]);
  });

  it('sends no request if the list of cities is empty', () => {
    expect(createTab(GregorianMonthComponent, []).rows.value()).toBeNull();
    expect(client.getPrayerFromLink).not.toHaveBeenCalled();
  });

  it('shows the Gregorian and the Hijri date of each day, whatever the time zone of the device', () => {
    vi.stubEnv('TZ', 'America/New_York');
    const texts = (cells: { text?: string }[]) => cells.slice(0, 5).map(({ text }) => text);
    const gregorian = createTab(GregorianMonthComponent);
    const day = { listDateGreg: '2024-03-01', fajr: createUaeDate(2024, 2, 1, 5, 24) };
    const row = (hijriDateString?: string) => texts(gregorian.createTimetableCells({ ...day, hijriDateString }));
    expect(row('1445/8/20')).toEqual(['1', 'Friday', '20', "Sha'ban", '5:24\u00a0AM']);
    expect(row('1445/13/20').slice(2, 4)).toEqual(['20', '']);
    expect(row().slice(2, 4)).toEqual([undefined, undefined]);

    const hijri = createTab(HijriMonthsComponent);
    expect(client.getHijriMonth).toHaveBeenLastCalledWith(9, 1445, '5');
    expect(texts(hijri.createTimetableCells(new PrayerTimeHijriMonthItem({ cityTime: '1/4/2024' }), 22))).toEqual([
      ...['22', 'Monday', '01', 'April', undefined],
    ]);

    response = throwError(() => new Error('no connection'));
    hijri.model.update((model) => ({ ...model, months: 1 }));
    hijri.searchPrayerTimes();
    expect([hijri.rows.value(), hijri.rows.valueArgs()![1]['months']]).toEqual([days, 9]);
  });
});
