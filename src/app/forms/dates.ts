/** A date or its text as a date; nothing for what is none. A day without a time is that day in every time zone. */
export function readDate(value: unknown): Date | undefined {
  const isDay = typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value);
  const date = value ? new Date(isDay ? `${value}T00:00` : (value as string)) : undefined;
  return date && !Number.isNaN(+date) ? date : undefined;
}

/** The same day at noon, so that it stays this day wherever it is read. */
export function noonOf(day: Date): Date {
  const noon = new Date(day);
  noon.setHours(12, 0, 0, 0);
  return noon;
}

/** This moment so many years from now, or ago. */
export function inYears(years: number): Date {
  const date = new Date();
  date.setFullYear(date.getFullYear() + years);
  return date;
}

const two = (part: number) => String(part).padStart(2, '0');

/** Writes a date in the tokens DD, MM, MMMM and YYYY. */
export const dateText = (date: Date, format = 'DD/MM/YYYY', monthNames: string[] = []) =>
  format
    .replace('DD', two(date.getDate()))
    .replace('YYYY', String(date.getFullYear()))
    .replace(/MMMM|MM/, (token) => (token === 'MM' ? two(date.getMonth() + 1) : monthNames[date.getMonth()]));

/** This day as the forms show it: "07/03/2026". */
export const todayText = () => dateText(new Date());

const clock = { hour: 'numeric', minute: '2-digit', hour12: true, timeZone: 'UTC' } as const;
const clocks = {
  ar: new Intl.DateTimeFormat('ar-u-nu-latn', clock),
  en: new Intl.DateTimeFormat('en-US', clock),
};

/** "AM" or "PM" in the language, for an hour of 24. */
export const halfOfDay = (hours: number, language: string | null) =>
  clocks[language === 'ar' ? 'ar' : 'en']
    .formatToParts(Date.UTC(2000, 0, 1, hours))
    .find(({ type }) => type === 'dayPeriod')!.value;

/** "9:30 AM", with the day mark of the language. The typeface draws the blank of some platforms almost without width. */
export const timeText = (date: Date, language: string | null) =>
  clocks[language === 'ar' ? 'ar' : 'en']
    .format(Date.UTC(2000, 0, 1, date.getHours(), date.getMinutes()))
    .replace(/\s/, '\u00a0');

const half = (moment: Date) => (moment.getHours() < 12 ? 'AM' : 'PM');

/** A time of day as the back office reads it, whatever the device's language: " 9:30:00 AM". */
export function clockText(time: Date | string): string {
  const moment = new Date(time);
  return ` ${moment.getHours() % 12 || 12}:${two(moment.getMinutes())}:${two(moment.getSeconds())} ${half(moment)}`;
}

/** The same for those who read no seconds: " 09:30 AM". */
export function shortClockText(time: Date | string): string {
  const moment = new Date(time);
  return ` ${two(moment.getHours() % 12 || 12)}:${two(moment.getMinutes())} ${half(moment)}`;
}

/** This time of day as the forms tell it beside the day: "09:30AM". */
export const nowText = () => shortClockText(new Date()).replaceAll(' ', '');
export const isNowText = (value: unknown) => /^\d\d:\d\d[AP]M$/.test(String(value));
