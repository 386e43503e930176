/**
 * The department's clock and calendar. Every day and every time of day that the app reads, shows and sends is the one in
 * the Emirates, wherever the phone is: a day that was picked stays that day.
 */
const ZONE = '+04:00';
const AHEAD = 4 * 60 * 60 * 1000;

/** What the back office writes where there is no date. */
const NO_DATE = /^0001-01-01T00:00/;
const DAY_FIRST = /^(\d\d?)[/-](\d\d?)[/-](\d{4})(?!\d)/;
const WITHOUT_ZONE = /^(\d{4})[/-](\d\d?)[/-](\d\d?)(?:[T ]+(\d\d?)(:[\d:.]+))?$/;

/** What a text without a zone shows there: "2027-02-01T00:00" for "1/2/2027". */
export function localText(text: string): string | undefined {
  const [isLocal, year, month, day, hour = '0', rest = ':00'] =
    WITHOUT_ZONE.exec(text.replace(DAY_FIRST, '$3-$2-$1')) ?? [];
  return isLocal && `${year}-${twoDigits(month)}-${twoDigits(day)}T${twoDigits(hour)}${rest}`;
}

/** A date or its text as a moment; nothing for what is none. */
export function readMoment(value: unknown): Date | undefined {
  const local = localText(String(value));
  if (!value || NO_DATE.test(local ?? String(value))) return undefined;
  const moment = new Date(local ? local + ZONE : (value as string));
  // a browser makes the 3rd of March of the 31st of February
  const exists = !local || new Date(+moment + AHEAD).getUTCDate() === +local.slice(8, 10);
  return Number.isNaN(+moment) || !exists ? undefined : moment;
}

/** What the clock and the calendar show at a moment. Months and weekdays count from 0. */
export function partsOf(moment: Date | string | number) {
  const shown = new Date(Number(readMoment(moment)) + AHEAD);
  return {
    year: shown.getUTCFullYear(),
    month: shown.getUTCMonth(),
    day: shown.getUTCDate(),
    weekday: shown.getUTCDay(),
    hour: shown.getUTCHours(),
    minute: shown.getUTCMinutes(),
    second: shown.getUTCSeconds(),
  };
}

/** The moment at which they show this. A day alone is its noon, as which it is held and sent. */
export const momentOf = (year: number, month: number, day = 1, hour = 12, minute = 0) =>
  new Date(Date.UTC(year, month, day, hour, minute) - AHEAD);

/** The same day alone. */
export function noonOf(moment: Date | string): Date {
  const { year, month, day } = partsOf(moment);
  return momentOf(year, month, day);
}

export const daysIn = (year: number, month: number) => partsOf(momentOf(year, month + 1, 0)).day;

export const twoDigits = (part: number | string) => String(part).padStart(2, '0');

/** Writes a date in the tokens DD, MM, MMMM and YYYY; nothing for none. */
export function dateText(date?: Date | string, format = 'DD/MM/YYYY', monthNames: string[] = []): string {
  if (!date) return '';
  const { year, month, day } = partsOf(date);
  return format
    .replace('DD', twoDigits(day))
    .replace('YYYY', String(year))
    .replace(/MMMM|MM/, (token) => (token === 'MM' ? twoDigits(month + 1) : monthNames[month]));
}
