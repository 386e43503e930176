import { Injectable } from '@angular/core';
import { client, code, date, get, list, nested, plain, post, record, recordList, text, time } from './core';
import { option } from './shared';

export class PrayerTimeCityItem extends record({
  disabled: plain(),
  selected: plain(),
  text: text(),
  value: text(),
}) {}

/** The prayer times of a day in a Gregorian month. */
export class PrayerTimePrayerItem extends record({
  nextPray: plain(),
  cityTime: plain(),
  countryId: plain(),
  listDateHijri: plain(),
  cityId: plain(),
  sohailId: plain(),
  fajr: time(),
  sunrise: time(),
  dhuhr: time(),
  asr: time(),
  maghrib: time(),
  isha: time(),
  /** The time of the next prayer on this day. */
  nextPrayTime: text(),
  cityName: plain(),
  listDateGreg: text(),
  hijriDateString: text(),
}) {}

/** The prayer times of a day in a Hijri month. */
export class PrayerTimeHijriMonthItem extends record({
  cityTime: text(),
  countryId: plain(),
  cityId: plain(),
  sohailId: plain(),
  fajr: time(),
  sunrise: time(),
  dhuhr: time(),
  asr: time(),
  maghrib: time(),
  isha: time(),
  nextPrayTime: time(),
  cityName: plain(),
  hijriDateString: plain(),
}) {}

/** The prayer times and the start of the fast on a day in Ramadan. */
export class PrayerTimeRamadanTimeItem extends record({
  ramadanDate: text(),
  dayName: plain(),
  countryId: plain(),
  cityId: plain(),
  gregDate: date(),
  fasting: time(),
  sunrise: time(),
  fajr: time(),
  dhuhr: time(),
  asr: time(),
  maghrib: time(),
  isha: time(),
}) {}

export class PrayerTimeOccasionItem extends record({
  occasionName: text(),
  hijriDay: plain(),
  hijriMonth: plain(),
  gregorianDate: text(),
  hijriDate: text(),
  duration: code(),
  orderDate: date(),
}) {}

/** The Gregorian date on which a Hijri month starts. */
export class PrayerTimeEarlyHijriMonthItem extends record({
  id: plain(),
  hijriYear: plain(),
  hijriMonthId: plain(),
  numberOfDays: code(),
  startDayOfMonthId: plain(),
  serialNumber: plain(),
  hijriMonthArabicName: text(),
  hijriMonthEnglishName: text(),
  startDayOfMonthArabicName: text(),
  startDayOfMonthEnglishName: text(),
  dateInGregorian: date(),
  hijriAndGregorianDateAr: text(),
  hijriAndGregorianDateEn: text(),
  hijriAndGregorianDate: plain(),
}) {}

/** The result of the conversion from a Hijri date. The Gregorian date has the format "2025/3/7". */
export class PrayerTimeHijriToGregorianResult extends record({ gregorianDate: text() }) {}

/** The result of the conversion from a Gregorian date. The Hijri date has the format "1446/9/7". */
export class PrayerTimeGregorianToHijriResult extends record({ hijriDate: text() }) {}

export class PrayerTimeHijriCalendarResult extends record({ hijriCalenderURL: text() }) {}

export class PrayerTimeItem extends record({
  id: plain(),
  city: option(),
  country: option(),
  date: date(),
  daysOfTheMonth: option(),
  hijriDate: plain(),
  hijriMonths: option(),
  hour: plain(),
  remainingTime: plain(),
  time: option(),
}) {}

export class PrayerTimeFilter extends record({
  id: code(),
  city: code(),
  country: code(),
  year: code(),
  months: code(),
  day: code(),
}) {}

export class PrayerTimePray extends record({
  asr: plain(),
  city: plain(),
  cityE: plain(),
  date: plain(),
  duhr: plain(),
  fajr: plain(),
  hDate: plain(),
  hDay: plain(),
  hMonth: plain(),
  hMonthE: plain(),
  hYear: plain(),
  isha: plain(),
  maghrib: plain(),
  shorooq: plain(),
}) {}

export class PrayerTimeCountry extends record({
  nameE: plain(),
  name: plain(),
  pray: recordList(() => PrayerTimePray),
}) {}

export class PrayerTimeMonthlyItem extends record({ country: nested(() => PrayerTimeCountry) }) {}

const monthQuery = { query: ['month', 'year', 'cityid'] } as const;

@Injectable({ providedIn: 'root' })
export class PrayerTimeClient extends client({
  getRequest: get('/prayertime/getallprayertime', list(PrayerTimeItem)),
  filterFridayKhotba: post('/prayertime/filterprayertime', list(PrayerTimeItem), { body: PrayerTimeFilter }),
  getAllCitiesFromLink: get('/prayertime/getallcitiesfromlink', list(PrayerTimeCityItem), {
    query: ['countryId', 'language'],
    isCacheable: true,
  }),
  getPTMonthlyAPIFromLink: get('/prayertime/getptmonthlyapifromlink', list(PrayerTimeMonthlyItem), monthQuery),
  getPrayerFromLink: get('/prayertime/getprayerfromlink', list(PrayerTimePrayerItem), monthQuery),
  converterHijriToGregorianDatesFromLink: get(
    '/prayertime/converterhijritogregoriandatesfromlink',
    PrayerTimeHijriToGregorianResult,
    { query: ['hijriDate'] },
  ),
  converterGregorianDatesToHijriFromLink: get(
    '/prayertime/convertergregoriandatestohijrifromlink',
    PrayerTimeGregorianToHijriResult,
    { query: ['gregorianDate'] },
  ),
  earlyHijriMonthsFromLink: get('/prayertime/earlyhijrimonthsfromlink', list(PrayerTimeEarlyHijriMonthItem)),
  /** Loads the holidays of a calendar. The parameter `h_G` is "G" for the Gregorian and "H" for the Hijri calendar. */
  occasionsURLFromLink: get('/prayertime/occasionsurlfromlink', list(PrayerTimeOccasionItem), {
    query: ['language', 'h_G'],
  }),
  ramadanTimesFromLink: get('/prayertime/ramadantimesfromlink', list(PrayerTimeRamadanTimeItem), {
    query: ['cityId'],
  }),
  hijriCalenderFromLink: get('/prayertime/hijricalenderfromlink', PrayerTimeHijriCalendarResult),
  getHijriMonth: get('/prayertime/gethijrimonth', list(PrayerTimeHijriMonthItem), monthQuery),
}) {}
