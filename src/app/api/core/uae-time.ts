/**
 * The department's clock and calendar. Every day and every time of day that the app reads, shows and sends is the one in
 * the Emirates, wherever the phone is: a day that was picked stays that day.
 */
const UAE_OFFSET = '+04:00';
const UAE_OFFSET_MS = 4 * 60 * 60 * 1000;

/** What the back office writes where there is no date. */
const NO_DATE = /^0001-01-01T00:00/;
const DAY_FIRST = /^(\d\d?)[/-](\d\d?)[/-](\d{4})(?!\d)/;
const WITHOUT_TIME_ZONE = /^(\d{4})[/-](\d\d?)[/-](\d\d?)(?:[T ]+(\d\d?)(:[\d:.]+))?$/;

/** What a text without a zone shows there: "2027-02-01T00:00" for "1/2/2027". */
export function toLocalIsoText(text: string): string | undefined {
  const yearFirstText = text.replace(DAY_FIRST, '$3-$2-$1');
  const match = WITHOUT_TIME_ZONE.exec(yearFirstText);
  if (!match) return undefined;
  const [, year, month, day, hour = '0', minutes = ':00'] = match;
  return `${year}-${padTwoDigits(month)}-${padTwoDigits(day)}T${padTwoDigits(hour)}${minutes}`;
}

/** A date or its text as a moment; nothing for what is none. */
export function parseDateTime(value: unknown): Date | undefined {
  if (!value) return undefined;
  const localText = toLocalIsoText(String(value));
  if (NO_DATE.test(localText ?? String(value))) return undefined;
  const date = new Date(localText ? localText + UAE_OFFSET : (value as string));
  if (Number.isNaN(date.getTime())) return undefined;
  // a browser makes the 3rd of March of the 31st of February
  const isDayMissing = localText && shiftToUaeTime(date).getUTCDate() !== Number(localText.slice(8, 10));
  return isDayMissing ? undefined : date;
}

/** The UTC methods of the returned date give the date and time in the Emirates. */
const shiftToUaeTime = (date?: Date) => new Date(Number(date) + UAE_OFFSET_MS);

/** What the clock and the calendar show at a moment. Months and weekdays count from 0. */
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

/** The moment at which they show this. A day alone is its noon, as which it is held and sent. */
export const createUaeDate = (year: number, month: number, day = 1, hour = 12, minute = 0) =>
  new Date(Date.UTC(year, month, day, hour, minute) - UAE_OFFSET_MS);

/** The same day alone. */
export function toUaeNoon(date: Date | string): Date {
  const { year, month, day } = getUaeDateParts(date);
  return createUaeDate(year, month, day);
}

export const getDaysInMonth = (year: number, month: number) => getUaeDateParts(createUaeDate(year, month + 1, 0)).day;

export const padTwoDigits = (part: number | string) => String(part).padStart(2, '0');

/** Writes a date in the tokens DD, MM, MMMM and YYYY; nothing for none. */
export function formatUaeDate(date?: Date | string, format = 'DD/MM/YYYY', monthNames: string[] = []): string {
  if (!date) return '';
  const { year, month, day } = getUaeDateParts(date);
  return format
    .replace('DD', padTwoDigits(day))
    .replace('YYYY', String(year))
    .replace(/MMMM|MM/, (token) => (token === 'MM' ? padTwoDigits(month + 1) : monthNames[month]));
}
