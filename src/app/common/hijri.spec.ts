/*
 * Checks Hijri conversion in both directions and the lengths of months. `createUaeDate` counts
 * months from 0, so 2024, 2, 11 is 11 March 2024.
 */
import { createUaeDate, toUaeNoon } from '../api/core/uae-time';
import { getDaysInHijriMonth, toGregorian, toHijri } from './hijri';

describe('Hijri dates', () => {
  it.each([
    [createUaeDate(2024, 2, 11), { year: 1445, month: 9, day: 1 }],
    [createUaeDate(2023, 6, 19, 23, 59), { year: 1445, month: 1, day: 1 }],
    [createUaeDate(1990, 3, 26), { year: 1410, month: 10, day: 1 }],
  ])('converts %s to the Hijri calendar and back', (gregorian, hijri) => {
    expect(toHijri(gregorian)).toEqual(hijri);
    // A Hijri date has no time, so 23:59 does not survive the way back.
    expect(toGregorian(hijri)).toEqual(toUaeNoon(gregorian));
  });

  it('returns 29 or 30 as the number of days in a Hijri month', () => {
    expect([1, 9, 12].map((month) => getDaysInHijriMonth(1445, month))).toEqual([29, 30, 30]);
  });
});
