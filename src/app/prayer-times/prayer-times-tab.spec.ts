/*
 * Tests the classes of the day and month tabs with a fake client, a fake clock and empty
 * templates. Each test creates tabs through `createTab`, moves the clock or sends a resume event,
 * and then checks the visible prayer times or the arguments of the last request. The clock must be
 * set before a tab is created, because the tab reads today's date at once.
 */
import { ElementRef, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Observable, of, Subject, throwError } from 'rxjs';
import en from '../../../public/assets/i18n/en.json';
import { createUaeDate } from '../api/core/uae-time';
import { PrayerTimeClient, PrayerTimeHijriMonthItem, PrayerTimePrayerItem } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { CommonService } from '../common/common.service';
import { PlatformService } from '../device/platform.service';
import { DayPrayerTimes } from './day/day-prayer-times';
import { GregorianDateComponent } from './day/gregorian-date.component';
import { HijriDateComponent } from './day/hijri-date.component';
import { storeOfficialHijriToday } from './hijri-today';
import { GregorianMonthComponent } from './month/gregorian-month.component';
import { HijriMonthsComponent } from './month/hijri-months.component';

const MINUTE = 60_000;
/**
 * Noon in the UAE on 11 March 2024, which is 1445/9/1 in the calculated Hijri calendar. The
 * expected countdowns start from this time.
 */
const now = createUaeDate(2024, 2, 11);
/**
 * The first city is the default, so a request for "6" proves that a selection was used.
 */
const cities = [new OptionItem({ value: '5', label: 'Karsa' }), new OptionItem({ value: '6', label: 'Tarno' })];
/** Only the time of day matters here, not the date. */
const [fajr, dhuhr, isha] = [
  createUaeDate(2024, 0, 1, 5),
  createUaeDate(2024, 0, 1, 12, 30),
  createUaeDate(2024, 0, 1, 19, 30),
];
/**
 * `cityId` serves as a marker for the day of the month, so that a test can tell which row is
 * visible. Sunrise, asr and maghrib are missing, so isha follows dhuhr.
 */
const days = Array.from(
  { length: 31 },
  (_, index) => new PrayerTimePrayerItem({ cityId: index + 1, fajr, dhuhr, isha }),
);

describe('Prayer times', () => {
  let response: Observable<unknown>;
  // The functions read `response` at each call, so a test can replace it after a tab has loaded.
  const client = {
    getPrayerFromLink: vi.fn((..._: unknown[]) => response),
    getHijriMonth: vi.fn((..._: unknown[]) => response),
  };
  const resume = new Subject<void>();

  // The cities are a required input, so they must be set before the first change detection.
  function createTab<T>(type: Type<T>, availableCities = cities): T {
    const fixture = TestBed.createComponent(type);
    fixture.componentRef.setInput('cities', availableCities);
    fixture.detectChanges();
    return fixture.componentInstance;
  }

  beforeEach(() => {
    vi.useFakeTimers({ now });
    vi.clearAllMocks();
    // The selected city and the stored Hijri date would otherwise carry over to the next test.
    localStorage.clear();
    response = of(days);
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: PrayerTimeClient, useValue: client },
        { provide: CommonService, useValue: {} },
        { provide: PlatformService, useValue: { resumeEvents: resume } },
        { provide: ElementRef, useValue: new ElementRef(document.createElement('div')) },
      ],
    });
    // Only the classes are tested, so the timetable and its dependencies are left out.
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

  it.each([
    ['a Gregorian date', GregorianDateComponent, ''],
    ['a Hijri date', HijriDateComponent, '1445/9/1'],
    ['a Hijri date if the back office is one day behind', HijriDateComponent, '1445/8/29'],
    ['a Hijri date if the back office is one day ahead', HijriDateComponent, '1445/9/2'],
    ['a Hijri date if the back office has sent an invalid date', HijriDateComponent, '1445/13/1'],
  ])('shows the time until the next prayer of today for %s', (_, type, hijriToday) => {
    // Los Angeles is 11 hours behind the UAE on this date, so a countdown by device time would be
    // wrong.
    vi.stubEnv('TZ', 'America/Los_Angeles');
    // Must come before the tab is created, which reads the stored date for its first filter.
    storeOfficialHijriToday(hijriToday);
    const tab = createTab<DayPrayerTimes>(type);
    const getVisibleState = () => [tab.visibleTimes()?.cityId, tab.nextPrayer(), tab.remainingTime()];
    // Row 11 is expected for each Hijri date, because the official date counts as today even if it
    // is a day off. From 12:00 to dhuhr at 12:30 it is 30 minutes.
    expect(getVisibleState()).toEqual([11, 'dhuhr', '00:30:00']);
    vi.advanceTimersByTime(30 * MINUTE);
    expect(getVisibleState()).toEqual([11, 'isha', '07:00:00']);
    // The clock moves from 12:30 to 20:30, past isha at 19:30. The row stays, but no prayer of the
    // day is left.
    vi.advanceTimersByTime(8 * 60 * MINUTE);
    expect(getVisibleState()).toEqual([11, undefined, undefined]);
  });

  it('shows a selected date without a countdown, and selects the new date when the user returns on the next day', () => {
    const tab = createTab(GregorianDateComponent);
    tab.model.update((model) => ({ ...model, city: cities[1], date: '2024-01-31T08:00:00Z' }));
    tab.searchPrayerTimes();
    // On the same day, a resume event reloads the selected date and doesn't go back to today.
    resume.next();
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(1, '2024', '6');
    expect([tab.visibleTimes(), tab.nextPrayer()]).toEqual([days[30], undefined]);

    // Now it is 12 March, so the tab selects today again, but keeps city "6" from storage.
    vi.advanceTimersByTime(24 * 60 * MINUTE);
    resume.next();
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '6');
    expect([tab.visibleTimes(), tab.nextPrayer()]).toEqual([days[11], 'dhuhr']);
  });

  it('shows the prayer times of the next day without a connection, because the whole month is loaded', () => {
    const day = createTab(GregorianDateComponent);
    const month = createTab(GregorianMonthComponent);
    // Set after both tabs have loaded, so only the requests after the resume event fail.
    response = throwError(() => new Error('no connection'));
    vi.advanceTimersByTime(24 * 60 * MINUTE);
    resume.next();
    expect([day.visibleTimes(), month.rows.value()]).toEqual([days[11], days]);
  });

  it('uses the selected city in all tabs until the user resets the filter', () => {
    const month = createTab(GregorianMonthComponent);
    month.model.update((model) => ({ ...model, city: cities[1] }));
    month.searchPrayerTimes();
    const day = createTab(GregorianDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '6');
    // The reset also stores the first city, so the next tab starts with "5".
    day.resetFilter();
    createTab(GregorianDateComponent);
    expect(client.getPrayerFromLink).toHaveBeenLastCalledWith(3, '2024', '5');
  });

  it('shows the Gregorian and the Hijri date of each day, whatever the time zone of the device', () => {
    vi.stubEnv('TZ', 'America/New_York');
    const texts = (cells: { text?: string }[]) => cells.slice(0, 5).map(({ text }) => text);
    const gregorian = createTab(GregorianMonthComponent);
    // The date text could mean 5 March or 3 May. The cells must follow the row number 5 in the
    // loaded month, which gives Tuesday, 5 March.
    const day = { listDateGreg: '3/5/2024', fajr: createUaeDate(2024, 2, 5, 5, 24) };
    const row = (hijriDateString?: string) => texts(gregorian.createTimetableCells({ ...day, hijriDateString }, 5));
    expect(row('1445/8/24')).toEqual(['5', 'Tuesday', '24', "Sha'ban", '5:24\u00a0AM']);
    // Month 13 has no name, but the day is still shown.
    expect(row('1445/13/20').slice(2, 4)).toEqual(['20', undefined]);
    expect(row().slice(2, 4)).toEqual([undefined, undefined]);

    const hijri = createTab(HijriMonthsComponent);
    // Nothing is stored here, so the month and year come from the calculated Hijri date.
    expect(client.getHijriMonth).toHaveBeenLastCalledWith(9, 1445, '5');
    // The date in the response has the day first: "1/4/2024" is Monday, 1 April. The last value is
    // undefined because the item has no fajr time.
    expect(texts(hijri.createTimetableCells(new PrayerTimeHijriMonthItem({ cityTime: '1/4/2024' }), 22))).toEqual([
      ...['22', 'Monday', '01', 'April', undefined],
    ]);
  });
});
