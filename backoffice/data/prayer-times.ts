import {
  createUaeDate,
  formatUaeDate,
  getDaysInMonth,
  getUaeDateParts,
  parseDateTime,
  toUaeNoon,
} from '../../src/app/api/core/uae-time';
import { getDaysInHijriMonth, toGregorian, toHijri, type HijriDate } from '../../src/app/common/hijri';
import { DAY, formatLocalizedDate, t } from '../text';

/** The latitude and longitude of the city of Karsa in degrees, and its time zone in hours ahead of UTC. */
const location = { latitude: 25.2, longitude: 55.3, zone: 4 };

/** How many degrees the sun is below the horizon at Fajr, sunrise and Isha. */
const sunAngles = { fajr: 18.2, sunrise: 0.833, isha: 18.2 };

/**
 * The cities for which the app shows prayer times. `minutesAfterKarsa` is the difference to the prayer times of Karsa.
 */
export const cities = [
  { value: '1', name: t('كارسا', 'Karsa'), minutesAfterKarsa: 0 },
  { value: '2', name: t('تارنو', 'Tarno'), minutesAfterKarsa: -1 },
  { value: '3', name: t('فيلمو', 'Velmo'), minutesAfterKarsa: 4 },
  { value: '4', name: t('الواحة الغربية', 'Western Oasis'), minutesAfterKarsa: 11 },
];

const prayers = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;
type Times = Record<(typeof prayers)[number], string>;

const radians = (degrees: number) => (degrees * Math.PI) / 180;
const degrees = (radians: number) => (radians * 180) / Math.PI;
const sin = (angle: number) => Math.sin(radians(angle));
const cos = (angle: number) => Math.cos(radians(angle));

/** The angle in degrees by which the earth turns in one hour. */
const DEGREES_PER_HOUR = 15;

/** Converts an angle in degrees to the range from -180 to 180. For example, 350 becomes -10. */
const toSignedAngle = (angle: number) => ((((angle + 180) % 360) + 360) % 360) - 180;

/**
 * Calculates the position of the sun at noon. `declination` is in degrees. `equationOfTime` is the number of hours by
 * which a sundial is ahead of a clock.
 */
function getSunPosition(date: Date) {
  const daysSince2000 = (+toUaeNoon(date) - +createUaeDate(2000, 0)) / DAY;
  const meanAnomaly = 357.529 + 0.98560028 * daysSince2000;
  const meanLongitude = 280.459 + 0.98564736 * daysSince2000;
  const eclipticLongitude = meanLongitude + 1.915 * sin(meanAnomaly) + 0.02 * sin(2 * meanAnomaly);
  const axialTilt = 23.439 - 0.00000036 * daysSince2000;
  const rightAscension = degrees(Math.atan2(cos(axialTilt) * sin(eclipticLongitude), cos(eclipticLongitude)));
  return {
    declination: degrees(Math.asin(sin(axialTilt) * sin(eclipticLongitude))),
    equationOfTime: toSignedAngle(meanLongitude - rightAscension) / DEGREES_PER_HOUR,
  };
}

const padNumber = (part: number) => String(part).padStart(2, '0');
const formatIsoDate = (date: Date) => formatUaeDate(date, 'YYYY-MM-DD');

/**
 * Formats a date and time without a time zone, for example "2025-03-07T05:24:00". `minutes` is the number of minutes
 * after midnight.
 */
const formatLocalTime = (date: Date, minutes: number) =>
  `${formatIsoDate(date)}T${padNumber(Math.floor(minutes / 60))}:${padNumber(minutes % 60)}:00`;

/** Calculates the prayer times in Karsa on a date, in minutes after midnight. */
function getPrayerMinutes(date: Date): Record<keyof Times, number> {
  const { declination, equationOfTime } = getSunPosition(date);
  const { latitude, longitude, zone } = location;
  const noon = 12 + zone - longitude / DEGREES_PER_HOUR - equationOfTime;
  const getHoursFromNoon = (sunHeight: number) => getHoursBetweenNoonAndHeight(sunHeight, latitude, declination);
  // Asr begins when the shadow of an object is longer than at noon by the height of the object.
  const asrHeight = degrees(Math.atan(1 / (1 + Math.tan(radians(latitude - declination)))));
  const toMinutes = (hours: number) => Math.round(hours * 60);
  return {
    fajr: toMinutes(noon - getHoursFromNoon(-sunAngles.fajr)),
    sunrise: toMinutes(noon - getHoursFromNoon(-sunAngles.sunrise)),
    dhuhr: toMinutes(noon),
    asr: toMinutes(noon + getHoursFromNoon(asrHeight)),
    maghrib: toMinutes(noon + getHoursFromNoon(-sunAngles.sunrise)),
    isha: toMinutes(noon + getHoursFromNoon(-sunAngles.isha)),
  };
}

/** Returns the number of hours between noon and the time at which the sun is `sunHeight` degrees above the horizon. */
function getHoursBetweenNoonAndHeight(sunHeight: number, latitude: number, declination: number): number {
  const cosineOfHourAngle = (sin(sunHeight) - sin(latitude) * sin(declination)) / (cos(latitude) * cos(declination));
  return degrees(Math.acos(cosineOfHourAngle)) / DEGREES_PER_HOUR;
}

const getCityOffset = (city: string) => cities.find(({ value }) => value === city)?.minutesAfterKarsa ?? 0;

function getPrayerTimes(date: Date, city: string): Times {
  const minutes = getPrayerMinutes(date);
  const cityOffset = getCityOffset(city);
  const times = prayers.map((prayer) => [prayer, formatLocalTime(date, minutes[prayer] + cityOffset)]);
  return Object.fromEntries(times) as Times;
}

/** Returns the time of the next prayer, or the time of Isha if all prayers of the day are over. */
const getNextPrayerTime = (times: Times, now: Date) =>
  prayers.map((prayer) => times[prayer]).find((time) => parseDateTime(time)! > now) ?? times.isha;

const joinWithSlashes = (...parts: number[]) => parts.join('/');
const formatHijriDate = ({ year, month, day }: HijriDate) => joinWithSlashes(year, month, day);
const formatGregorianDate = (date: Date) => {
  const { year, month, day } = getUaeDateParts(date);
  return joinWithSlashes(year, month + 1, day);
};

/** Formats 5 January as "1/5/2027", which looks like 1 May. So the app must not parse this date. */
const formatUsDate = (date: Date) => {
  const { year, month, day } = getUaeDateParts(date);
  return joinWithSlashes(month + 1, day, year);
};

const getDayRecord = (date: Date, city: string, now: Date) => {
  const times = getPrayerTimes(date, city);
  return {
    ...times,
    cityId: city,
    countryId: '1',
    nextPrayTime: getNextPrayerTime(times, now),
    hijriDateString: formatHijriDate(toHijri(date)),
    listDateGreg: formatUsDate(date),
    cityTime: formatGregorianDate(date).split('/').reverse().join('/'),
  };
};

const countFromOne = (days: number) => Array.from({ length: days }, (_, index) => index + 1);
const getHijriMonthDates = (year: number, month: number) =>
  countFromOne(getDaysInHijriMonth(year, month)).map((day) => toGregorian({ year, month, day }));

export const getGregorianMonth = (month: number, year: number, city: string, now: Date) =>
  countFromOne(getDaysInMonth(year, month - 1)).map((number) =>
    getDayRecord(createUaeDate(year, month - 1, number), city, now),
  );

export const getHijriMonth = (month: number, year: number, city: string, now: Date) =>
  getHijriMonthDates(year, month).map((date) => getDayRecord(date, city, now));

/**
 * Returns the prayer times for each day of Ramadan in the current Hijri year. The fast begins ten minutes before Fajr.
 */
export function getRamadanTimes(city: string, now: Date) {
  const { year } = toHijri(now);
  const ramadan = 9;
  return getHijriMonthDates(year, ramadan).map((date, index) => {
    const fajrMinutes = getPrayerMinutes(date).fajr + getCityOffset(city);
    return {
      ...getPrayerTimes(date, city),
      ramadanDate: joinWithSlashes(index + 1, ramadan, year),
      gregDate: `${formatIsoDate(date)}T00:00:00`,
      fasting: formatLocalTime(date, fajrMinutes - 10),
      cityId: city,
      countryId: '1',
    };
  });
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

/** Returns the Gregorian date on which each month of the current Hijri year starts. */
export function getHijriMonthStarts(now: Date) {
  const { year } = toHijri(now);
  return months.map((name, index) => {
    const first = toGregorian({ year, month: index + 1, day: 1 });
    const day = formatLocalizedDate(first, 'gregory');
    const weekday = formatLocalizedDate(first, 'gregory', { weekday: 'long' });
    const formatBothDates = (language: 'ar' | 'en') => `1 ${name[language]} ${year} - ${day[language]}`;
    return {
      id: index + 1,
      hijriYear: year,
      hijriMonthId: index + 1,
      serialNumber: index + 1,
      numberOfDays: getDaysInHijriMonth(year, index + 1),
      startDayOfMonthId: getUaeDateParts(first).weekday + 1,
      hijriMonthArabicName: name.ar,
      hijriMonthEnglishName: name.en,
      startDayOfMonthArabicName: weekday.ar,
      startDayOfMonthEnglishName: weekday.en,
      dateInGregorian: `${formatIsoDate(first)}T00:00:00`,
      hijriAndGregorianDateAr: formatBothDates('ar'),
      hijriAndGregorianDateEn: formatBothDates('en'),
    };
  });
}

const onHijriDate = (month: number, day: number) => (now: Date) => toGregorian({ year: toHijri(now).year, month, day });
const onGregorianDate = (month: number, day: number) => (now: Date) =>
  createUaeDate(getUaeDateParts(now).year, month - 1, day);

const holidays = [
  { name: t('رأس السنة الهجرية', 'Hijri New Year'), on: onHijriDate(1, 1), days: 1 },
  { name: t('المولد النبوي الشريف', 'Birthday of the Prophet'), on: onHijriDate(3, 12), days: 1 },
  { name: t('أول أيام رمضان', 'First day of Ramadan'), on: onHijriDate(9, 1) },
  { name: t('عيد الفطر', 'Eid al-Fitr'), on: onHijriDate(10, 1), days: 3 },
  { name: t('يوم عرفة', 'Day of Arafah'), on: onHijriDate(12, 9), days: 1 },
  { name: t('عيد الأضحى', 'Eid al-Adha'), on: onHijriDate(12, 10), days: 3 },
  { name: t('رأس السنة الميلادية', 'New Year’s Day'), on: onGregorianDate(1, 1), days: 1 },
  { name: t('عيد الاتحاد', 'Union Day'), on: onGregorianDate(12, 2), days: 2 },
];

const formatDuration = (days?: number) =>
  days && t(['يوم واحد', 'يومان', 'ثلاثة أيام'][days - 1], days === 1 ? '1 day' : `${days} days`);

/**
 * Returns the holidays of the current year, sorted by their Hijri date if `calendar` is "H", otherwise by their
 * Gregorian date.
 */
export function getHolidays(calendar: string, now: Date) {
  const holidayRecords = holidays.map(({ name, on, days }) => {
    const date = on(now);
    const hijriDate = toHijri(date);
    return {
      occasionName: name,
      gregorianDate: formatGregorianDate(date),
      hijriDate: formatHijriDate(hijriDate),
      hijriDay: hijriDate.day,
      hijriMonth: hijriDate.month,
      duration: formatDuration(days),
      orderDate: `${formatIsoDate(date)}T00:00:00`,
    };
  });
  if (calendar === 'H')
    return holidayRecords.sort((one, other) => one.hijriMonth - other.hijriMonth || one.hijriDay - other.hijriDay);
  return holidayRecords.sort((one, other) => +new Date(one.orderDate) - +new Date(other.orderDate));
}

/** Converts a date such as "2025/3/7" to the other calendar. Returns undefined if the text is not a date. */
export function convertDate(text: string, targetCalendar: 'hijri' | 'gregorian') {
  const [year, month, day] = text.split('/').map(Number);
  const isDate = [year, month, day].every((part) => part > 0);
  if (!isDate) return undefined;
  if (targetCalendar === 'hijri') return formatHijriDate(toHijri(createUaeDate(year, month - 1, day)));
  return formatGregorianDate(toGregorian({ year, month, day }));
}
