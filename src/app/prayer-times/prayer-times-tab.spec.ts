import { ElementRef, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Observable, of, Subject } from 'rxjs';
import en from '../../../public/assets/i18n/en.json';
import { createUaeDate } from '../api/core/uae-time';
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
  ])('shows the prayer times of today and the next prayer for %s', (_, type, hijriToday) => {
    vi.stubEnv('TZ', 'America/Los_Angeles');
    storeHijriDate(hijriToday, getGregorianToday());
    const tab = createTab<DayPrayerTimes>(type);
    const shown = () => [tab.visibleTimes()?.cityId, tab.nextPrayer()];
    expect(shown()).toEqual([11, 'dhuhr']);
    advanceMinutes(31);
    expect(shown()).toEqual([11, 'isha']);
    advanceMinutes(8 * 60);
    expect(shown()).toEqual([11, undefined]);

    advanceMinutes(4 * 60);
    resume.next();
    expect(shown(), 'when the user returns after midnight').toEqual([12, 'fajr']);
  });

  it('keeps the selected tab when the language changes', () => {
    const page = TestBed.runInInjectionContext(() => new PrayerTimePage());
    page.ionViewWillEnter();
    page.tabIndex.set(1);
    TestBed.inject(TranslateService).use('en');
    expect(page.tabIndex()).toBe(1);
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
    createTab(GregorianMonthComponent);
    client.getPrayerFromLink.mockClear();
    // The back office announces the new month.
    storeHijriDate('1445/9/1', getGregorianToday());
    TestBed.tick();
    expect(client.getHijriMonth.mock.calls).toEqual([
      [8, 1445, '5'],
      [9, 1445, '5'],
    ]);
    vi.setSystemTime(createUaeDate(2024, 3, 1));
    window.dispatchEvent(new Event('online'));
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(4, '2024', '5');
  });

  it('sends no request if the list of cities is empty', () => {
    createTab(GregorianMonthComponent, []);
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
  });
});
