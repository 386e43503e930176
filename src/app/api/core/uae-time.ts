/**
 * The time zone of the Emirates. The app uses it for all dates, so that a selected date is the same on every device.
 */
const UAE_OFFSET = '+04:00';
const UAE_OFFSET_MS = 4 * 60 * 60 * 1000;

/** Matches the start of a text such as "1/2/2027" or "01-02-2027 09:30". */
const DAY_FIRST = /^(\d\d?)[/-](\d\d?)[/-](\d{4})(?!\d)/;
/** Matches a text such as "2027-02-01", "2027/2/1 9:30" or "2027-02-01T09:30:15.5". */
const WITHOUT_TIME_ZONE =
  /^(?<year>\d{4})[/-](?<month>\d\d?)[/-](?<day>\d\d?)(?:[T ]+(?<hour>\d\d?):(?<minutesAndSeconds>[\d:.]+))?$/;

/**
 * Converts a date without a time zone to ISO format. Returns undefined for any other text.
 *
 * - "1/2/2027" (1 February) → "2027-02-01T00:00"
 * - "2027-02-01 9:30" → "2027-02-01T09:30"
 * - "2027-02-01T09:30Z" → undefined, because the text has a time zone
 */
export function toUaeIsoText(text: string): string | undefined {
  const yearFirstText = text.replace(DAY_FIRST, '$3-$2-$1');
  const parts = WITHOUT_TIME_ZONE.exec(yearFirstText)?.groups;
  if (!parts) return undefined;
  const { year, month, day, hour = '0', minutesAndSeconds = '00' } = parts;
  return `${year}-${padTwoDigits(month)}-${padTwoDigits(day)}T${padTwoDigits(hour)}:${minutesAndSeconds}`;
}

/**
 * Parses a date, a timestamp or a text. A text without a time zone is a time in the Emirates. Returns undefined for an
 * invalid date.
 */
export function parseDateTime(value: unknown): Date | undefined {
  if (!value) return undefined;
  const uaeIsoText = typeof value === 'string' ? toUaeIsoText(value) : undefined;
  const date = uaeIsoText ? parseUaeIsoText(uaeIsoText) : new Date(value as Date | number | string);
  const isInvalid = !date || Number.isNaN(date.getTime());
  if (isInvalid) return undefined;
  // The back office sends a date in the year 1 instead of an empty value.
  const isEmptyDate = date.getUTCFullYear() <= 1;
  return isEmptyDate ? undefined : date;
}

/** Parses a time in the Emirates, such as "2027-02-01T09:30". Returns undefined if the day does not exist. */
function parseUaeIsoText(uaeIsoText: string): Date | undefined {
  const date = new Date(uaeIsoText + UAE_OFFSET);
  // Browsers parse 31 February as 3 March.
  const dayExists = uaeIsoText.startsWith(formatUaeDate(date, 'YYYY-MM-DD'));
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
