/**
 * The time zone of the Emirates. The app uses it for all dates, so that a selected date is the same on every device.
 */
const UAE_OFFSET = '+04:00';
const UAE_OFFSET_MS = 4 * 60 * 60 * 1000;

const DAY_FIRST = /^(\d\d?)[/-](\d\d?)[/-](\d{4})(?!\d)/;
const WITHOUT_TIME_ZONE = /^(\d{4})[/-](\d\d?)[/-](\d\d?)(?:[T ]+(\d\d?)(:[\d:.]+))?$/;

/**
 * Converts a date without a time zone to ISO format, for example "1/2/2027" to "2027-02-01T00:00". Returns undefined
 * for any other text.
 */
export function toLocalIsoText(text: string): string | undefined {
  const yearFirstText = text.replace(DAY_FIRST, '$3-$2-$1');
  const match = WITHOUT_TIME_ZONE.exec(yearFirstText);
  if (!match) return undefined;
  const [, year, month, day, hour = '0', minutes = ':00'] = match;
  return `${year}-${padTwoDigits(month)}-${padTwoDigits(day)}T${padTwoDigits(hour)}${minutes}`;
}

/**
 * Parses a date, a timestamp or a text. A text without a time zone is a time in the Emirates. Returns undefined for an
 * invalid date.
 */
export function parseDateTime(value: unknown): Date | undefined {
  if (!value) return undefined;
  const localText = toLocalIsoText(String(value));
  const date = localText ? parseLocalIsoText(localText) : new Date(value as string);
  // The back office sends a date in the year 1 instead of an empty value. An invalid date has the year NaN.
  const isRealDate = !!date && date.getUTCFullYear() > 1;
  return isRealDate ? date : undefined;
}

/** Parses a date and time in the Emirates. Returns undefined for a day that does not exist, such as 31 February. */
function parseLocalIsoText(localText: string): Date | undefined {
  const date = new Date(localText + UAE_OFFSET);
  const dayInText = Number(localText.slice(8, 10));
  // Browsers parse 31 February as 3 March.
  const dayExists = shiftToUaeTime(date).getUTCDate() === dayInText;
  return dayExists ? date : undefined;
}

/** Shifts a date by the time zone offset, so that `getUTCHours()` returns the hour in the Emirates. */
const shiftToUaeTime = (date?: Date) => new Date(Number(date) + UAE_OFFSET_MS);

/** Returns the date and time in the Emirates as numbers. `month` and `weekday` start at 0, as in `Date`. */
export function getUaeDateParts(date: Date | string | number) {
  const shiftedDate = shiftToUaeTime(parseDateTime(date));
  return {
    year: shiftedDate.getUTCFullYear(),
    month: shiftedDate.getUTCMonth(),
    day: shiftedDate.getUTCDate(),
    weekday: shiftedDate.getUTCDay(),
    hour: shiftedDate.getUTCHours(),
    minute: shiftedDate.getUTCMinutes(),
    second: shiftedDate.getUTCSeconds(),
  };
}

/** Creates a date from a local date and time in the Emirates. The default time is noon. */
export const createUaeDate = (year: number, month: number, day = 1, hour = 12, minute = 0) =>
  new Date(Date.UTC(year, month, day, hour, minute) - UAE_OFFSET_MS);

/** Returns noon in the Emirates on the given date. */
export function toUaeNoon(date: Date | string): Date {
  const { year, month, day } = getUaeDateParts(date);
  return createUaeDate(year, month, day);
}

export const getDaysInMonth = (year: number, month: number) => getUaeDateParts(createUaeDate(year, month + 1, 0)).day;

export const padTwoDigits = (part: number | string) => String(part).padStart(2, '0');

/** Formats a date, for example as "07/03/2025". The format can contain DD, MM, MMMM and YYYY. */
export function formatUaeDate(date?: Date | string, format = 'DD/MM/YYYY', monthNames: string[] = []): string {
  if (!date) return '';
  const { year, month, day } = getUaeDateParts(date);
  return format
    .replace('DD', padTwoDigits(day))
    .replace('YYYY', String(year))
    .replace(/MMMM|MM/, (token) => (token === 'MM' ? padTwoDigits(month + 1) : monthNames[month]));
}
