import { dateText, daysIn, momentOf, noonOf, partsOf, readMoment } from '../../src/app/api/core/clock';
import { daysInHijriMonth, toGregorian, toHijri, type HijriDate } from '../../src/app/common/hijri';
import { t, written } from '../text';

/** Karsa: degrees, and hours ahead of UTC. */
const place = { latitude: 25.2, longitude: 55.3, zone: 4 };

/** How far the sun stands below the horizon, in degrees. */
const below = { fajr: 18.2, sunrise: 0.833, isha: 18.2 };

/** The cities, and how many minutes after Karsa they pray. */
export const cities = [
  { value: '1', name: t('كارسا', 'Karsa'), later: 0 },
  { value: '2', name: t('تارنو', 'Tarno'), later: -1 },
  { value: '3', name: t('فيلمو', 'Velmo'), later: 4 },
  { value: '4', name: t('الواحة الغربية', 'Western Oasis'), later: 11 },
];

const prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;
type Times = Record<(typeof prayers)[number], string>;

const radians = (degrees: number) => (degrees * Math.PI) / 180;
const degrees = (radians: number) => (radians * 180) / Math.PI;
const sin = (angle: number) => Math.sin(radians(angle));
const cos = (angle: number) => Math.cos(radians(angle));

/** Where the sun stands at noon: its declination in degrees, and how many hours its noon comes before 12 o'clock. */
function sun(date: Date) {
  const days = (+noonOf(date) - +momentOf(2000, 0)) / 86400000;
  const anomaly = 357.529 + 0.98560028 * days;
  const mean = 280.459 + 0.98564736 * days;
  const longitude = mean + 1.915 * sin(anomaly) + 0.02 * sin(2 * anomaly);
  const tilt = 23.439 - 0.00000036 * days;
  const ascension = degrees(Math.atan2(cos(tilt) * sin(longitude), cos(longitude)));
  return {
    declination: degrees(Math.asin(sin(tilt) * sin(longitude))),
    ahead: ((((mean - ascension + 180) % 360) + 360) % 360) / 15 - 12,
  };
}

const two = (part: number) => String(part).padStart(2, '0');
const isoDay = (date: Date) => dateText(date, 'YYYY-MM-DD');

/** A time of day in the city's own time, without a zone. */
const at = (date: Date, minutes: number) => `${isoDay(date)}T${two(Math.floor(minutes / 60))}:${two(minutes % 60)}:00`;

function minutesOf(date: Date) {
  const { declination, ahead } = sun(date);
  const { latitude, longitude, zone } = place;
  const noon = 12 + zone - longitude / 15 - ahead;
  /** Hours between noon and the moment when the sun stands at this height. */
  const from = (height: number) =>
    degrees(Math.acos((sin(height) - sin(latitude) * sin(declination)) / (cos(latitude) * cos(declination)))) / 15;
  // a thing's shadow has grown by its own length since noon
  const afternoon = degrees(Math.atan(1 / (1 + Math.tan(radians(latitude - declination)))));
  const hours = {
    fajr: noon - from(-below.fajr),
    sunrise: noon - from(-below.sunrise),
    dhuhr: noon,
    asr: noon + from(afternoon),
    maghrib: noon + from(-below.sunrise),
    isha: noon + from(-below.isha),
  };
  return (prayer: keyof Times) => Math.round(hours[prayer] * 60);
}

const laterBy = (city: string) => cities.find(({ value }) => value === city)?.later ?? 0;

const timesOf = (date: Date, city: string): Times => {
  const minutes = minutesOf(date);
  return Object.fromEntries(prayers.map((prayer) => [prayer, at(date, minutes(prayer) + laterBy(city))])) as Times;
};

/** The first of a day's times that is still to come; once it is over, its last. */
const next = (times: Times, now: Date) =>
  prayers.map((prayer) => times[prayer]).find((time) => readMoment(time)! > now) ?? times.isha;

const slashed = (...parts: number[]) => parts.join('/');
const hijriText = ({ year, month, day }: HijriDate) => slashed(year, month, day);
const gregorianText = (date: Date) => {
  const { year, month, day } = partsOf(date);
  return slashed(year, month + 1, day);
};

const day = (date: Date, city: string, now: Date) => {
  const times = timesOf(date, city);
  return {
    ...times,
    cityId: city,
    countryId: '1',
    nextPrayTime: next(times, now),
    hijriDateString: hijriText(toHijri(date)),
    listDateGreg: `${isoDay(date)}T00:00:00`,
    cityTime: gregorianText(date).split('/').reverse().join('/'),
  };
};

const count = (days: number) => Array.from({ length: days }, (_, index) => index + 1);
const hijriDays = (year: number, month: number) =>
  count(daysInHijriMonth(year, month)).map((day) => toGregorian({ year, month, day }));

export const gregorianMonth = (month: number, year: number, city: string, now: Date) =>
  count(daysIn(year, month - 1)).map((number) => day(momentOf(year, month - 1, number), city, now));

export const hijriMonth = (month: number, year: number, city: string, now: Date) =>
  hijriDays(year, month).map((date) => day(date, city, now));

/** This year's Ramadan; the fast begins ten minutes before Fajr. */
export function ramadan(city: string, now: Date) {
  const { year } = toHijri(now);
  return hijriDays(year, 9).map((date, index) => ({
    ...timesOf(date, city),
    ramadanDate: slashed(index + 1, 9, year),
    gregDate: `${isoDay(date)}T00:00:00`,
    fasting: at(date, minutesOf(date)('fajr') + laterBy(city) - 10),
    cityId: city,
    countryId: '1',
  }));
}

const months = [
  t('المحرم', 'Muharram'),
  t('صفر', 'Safar'),
  t('ربيع الأول', 'Rabi Al-Awwal'),
  t('ربيع الآخر', 'Rabi Al-Aakhir'),
  t('جمادى الأولى', 'Jumada Al-Uola'),
  t('جمادى الآخرة', 'Jamada Al-Aakhirah'),
  t('رجب', 'Rajab'),
  t('شعبان', 'Sha’ban'),
  t('رمضان', 'Ramadan'),
  t('شوال', 'Shawwal'),
  t('ذو القعدة', 'Thul-Qidah'),
  t('ذو الحجة', 'Thul-Hijjah'),
];

/** The first days of this year's Hijri months. */
export function monthBeginnings(now: Date) {
  const { year } = toHijri(now);
  return months.map((name, index) => {
    const first = toGregorian({ year, month: index + 1, day: 1 });
    const day = written(first, 'gregory');
    const weekday = written(first, 'gregory', { weekday: 'long' });
    const both = (language: 'ar' | 'en') => `1 ${name[language]} ${year} - ${day[language]}`;
    return {
      id: index + 1,
      hijriYear: year,
      hijriMonthId: index + 1,
      serialNumber: index + 1,
      numberOfDays: daysInHijriMonth(year, index + 1),
      startDayOfMonthId: partsOf(first).weekday + 1,
      hijriMonthArabicName: name.ar,
      hijriMonthEnglishName: name.en,
      startDayOfMonthArabicName: weekday.ar,
      startDayOfMonthEnglishName: weekday.en,
      dateInGregorian: `${isoDay(first)}T00:00:00`,
      hijriAndGregorianDateAr: both('ar'),
      hijriAndGregorianDateEn: both('en'),
    };
  });
}

const byHijri = (month: number, day: number) => (now: Date) => toGregorian({ year: toHijri(now).year, month, day });
const byGregorian = (month: number, day: number) => (now: Date) => momentOf(partsOf(now).year, month - 1, day);

const holidays = [
  { name: t('رأس السنة الهجرية', 'Hijri New Year'), on: byHijri(1, 1), days: 1 },
  { name: t('المولد النبوي الشريف', 'Birthday of the Prophet'), on: byHijri(3, 12), days: 1 },
  { name: t('أول أيام رمضان', 'First day of Ramadan'), on: byHijri(9, 1) },
  { name: t('عيد الفطر', 'Eid al-Fitr'), on: byHijri(10, 1), days: 3 },
  { name: t('يوم عرفة', 'Day of Arafah'), on: byHijri(12, 9), days: 1 },
  { name: t('عيد الأضحى', 'Eid al-Adha'), on: byHijri(12, 10), days: 3 },
  { name: t('رأس السنة الميلادية', 'New Year’s Day'), on: byGregorian(1, 1), days: 1 },
  { name: t('عيد الاتحاد', 'Union Day'), on: byGregorian(12, 2), days: 2 },
];

const duration = (days?: number) =>
  days && t(['يوم واحد', 'يومان', 'ثلاثة أيام'][days - 1], days === 1 ? '1 day' : `${days} days`);

/** The holidays of the current Hijri year and of the current Gregorian one, in the order of one of the calendars. */
export function occasions(calendar: string, now: Date) {
  const all = holidays.map(({ name, on, days }) => {
    const date = on(now);
    const hijri = toHijri(date);
    return {
      occasionName: name,
      gregorianDate: gregorianText(date),
      hijriDate: hijriText(hijri),
      hijriDay: hijri.day,
      hijriMonth: hijri.month,
      duration: duration(days),
      orderDate: `${isoDay(date)}T00:00:00`,
    };
  });
  const place = ({ orderDate, hijriMonth, hijriDay }: (typeof all)[number]) =>
    calendar === 'H' ? hijriMonth * 100 + hijriDay : +new Date(orderDate);
  return all.sort((one, other) => place(one) - place(other));
}

/** The same day in the other calendar; nothing for what is no date. */
export function convert(text: string, to: 'hijri' | 'gregorian') {
  const [year, month, day] = text.split('/').map(Number);
  if (![year, month, day].every((part) => part > 0)) return undefined;
  if (to === 'hijri') return hijriText(toHijri(momentOf(year, month - 1, day)));
  return gregorianText(toGregorian({ year, month, day }));
}
