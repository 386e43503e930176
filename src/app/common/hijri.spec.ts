import { momentOf, noonOf } from '../api/core/clock';
import { daysInHijriMonth, toGregorian, toHijri } from './hijri';

describe('Hijri dates', () => {
  it.each([
    [momentOf(2024, 2, 11), { year: 1445, month: 9, day: 1 }],
    [momentOf(2023, 6, 19, 23, 59), { year: 1445, month: 1, day: 1 }],
    [momentOf(1990, 3, 26), { year: 1410, month: 10, day: 1 }],
  ])('%s', (gregorian, hijri) => {
    expect(toHijri(gregorian)).toEqual(hijri);
    expect(toGregorian(hijri)).toEqual(noonOf(gregorian));
  });

  it('knows the months of 29 and of 30 days', () => {
    expect([1, 9, 12].map((month) => daysInHijriMonth(1445, month))).toEqual([29, 30, 30]);
  });
});
