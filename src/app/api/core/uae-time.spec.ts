/*
 * Checks that parsing and building dates gives Emirates results whatever the time zone of the
 * device. The whole suite runs once per zone, with `TZ` set before each test and restored
 * afterwards.
 */
import { createUaeDate, getUaeDateParts, parseDateTime, toUaeNoon } from './uae-time';

// The signs of `Etc/GMT` names are inverted: the list runs from 12 hours behind UTC to 14 ahead.
describe.each(['Etc/GMT+12', 'America/Los_Angeles', 'Europe/London', 'Asia/Dubai', 'Pacific/Auckland', 'Etc/GMT-14'])(
  'Date parser on a device with the time zone %s',
  (zone) => {
    beforeEach(() => vi.stubEnv('TZ', zone));
    afterEach(() => vi.unstubAllEnvs());

    it('parses dates in all formats of the back office as noon in the Emirates', () => {
      const birthday = { year: 1990, month: 4, day: 2 };
      // The first two are the first and last second of 2 May in the Emirates: 20:00Z is midnight
      // there.
      const instants = ['1990-05-01T20:00:00Z', '1990-05-02T19:59:59Z', '1990-05-02T08:00:00.000Z'];
      for (const text of [...instants, '1990-05-02', '1990/05/02', '2/5/1990', '02-05-1990 23:59']) {
        expect(getUaeDateParts(parseDateTime(text)!)).toMatchObject(birthday);
        expect(toUaeNoon(parseDateTime(text)!).toISOString()).toBe('1990-05-02T08:00:00.000Z');
      }
      expect(createUaeDate(1990, 4, 2).toISOString()).toBe('1990-05-02T08:00:00.000Z');
    });

    it('parses the time of day in the time zone of the Emirates', () => {
      // Texts without a zone already show Emirates time; 05:30Z becomes 09:30.
      for (const text of ['2026-03-07T09:30:00', '2026-03-07T05:30:00Z', '07/03/2026 09:30', '2026/3/7 9:30:00'])
        expect(getUaeDateParts(parseDateTime(text)!)).toMatchObject({ day: 7, hour: 9, minute: 30 });
    });

    it('returns undefined for a date that does not exist, such as 31 February', () => {
      // `Date` may roll 31 February over to 3 March instead of rejecting it.
      for (const text of ['31/2/2026', '2026-02-31', '2026-02-31T09:30:00'])
        expect(parseDateTime(text)).toBeUndefined();
    });

    it('returns undefined for 0001-01-01, which the back office sends instead of an empty date', () => {
      for (const text of ['0001-01-01', '0001-01-01T00:00:00Z', '0001/01/01', '01/01/0001 00:00:00', '31/02/x', ''])
        expect(parseDateTime(text)).toBeUndefined();
    });
  },
);
