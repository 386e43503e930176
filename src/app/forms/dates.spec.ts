/*
 * Checks how typed dates, months and times are parsed, in Arabic and English, and which error they
 * give. The clock is fixed, because the accepted range and the century of a two-digit year depend
 * on today. Results are compared as formatted text, which also shows that day and month were not
 * swapped.
 */
import { createUaeDate, formatUaeDate } from '../api/core/uae-time';
import {
  addYearsToNow,
  formatTime,
  parseDate,
  parseDayMonthYear,
  parseMonth,
  parseTime,
  pastDateBounds,
} from './dates';

describe('Typed dates and times', () => {
  // Months count from 0 here, so today is 29/12/2026. That makes 30/12/2026 one day too late for a
  // date of birth.
  beforeEach(() => void vi.setSystemTime(createUaeDate(2026, 11, 29)));
  afterEach(() => void vi.useRealTimers());

  // The bounds are functions, because the body of `describe` runs before `beforeEach` has set the
  // clock.
  const getPastBounds = () => [pastDateBounds().minDate, new Date()] as const;
  const getFutureBounds = () => [new Date(), addYearsToNow(50)] as const;
  // Ends of the error keys. `later` is expected for a date before the minimum, since the message
  // asks for a later day, and `earlier` for one after the maximum.
  const [no, later, earlier] = ['enter.date', 'chooseLaterDay', 'chooseEarlierDay'];

  it.each([
    ['12/05/1990', '12/05/1990'],
    ['12.5.1990', '12/05/1990'],
    ['12-5-1990 ', '12/05/1990'],
    ['12 May 1990', '12/05/1990'],
    ['May 12, 1990', '12/05/1990'],
    ['12sep90', '12/09/1990'],
    ['12th of May 1990', '12/05/1990'],
    ['March 1st, 2015', '01/03/2015'],
    ['May 5th', no],
    ['5 12 May', no],
    ['١٢ مايو ١٩٩٠', '12/05/1990'],
    ['١٢/٥/١٩٩٠', '12/05/1990'],
    ['12/5/1990م', '12/05/1990'],
    ['12/5/1990 هـ', no],
    ['1990-05-12', '12/05/1990'],
    ['1/2/26', '01/02/2026'],
    ['1/2/40', '01/02/1940'],
    ['29/2/2000', '29/02/2000'],
    ['29/2/2001', no],
    ['31/2/1990', no],
    ['12/13/1990', no],
    ['12/5', no],
    ['12 Mau 1990', no],
    ['12/5/1990 13/5/1990', no],
    ['30/12/2026', earlier],
    ['1/1/1890', later],
  ])('parses the date of birth "%s" to "%s"', (text, expected) => {
    const { value, errorKey } = parseDate(text, ...getPastBounds());
    // An error key takes precedence over the value, so one column of the table can hold either the
    // expected date or the expected error.
    expect(errorKey?.replace('forms.validations.', '') ?? formatUaeDate(value)).toBe(expected);
  });

  it('parses a Hijri date with Arabic digits and rejects the suffix of Gregorian years', () => {
    // The callback joins the parts instead of creating a date, so the test sees day, month and
    // year just as they were read.
    const read = (text: string) =>
      parseDayMonthYear(
        text,
        'hijri',
        1448,
        (...parts) => parts.join('/'),
        () => undefined,
      );
    expect(read('١/٩/١٤٤٨ هـ').value).toBe('1/9/1448');
    expect(read('1/9/1448 م').errorKey).toContain('hijri');
  });

  it('parses dates and months in the future', () => {
    // With past bounds, the same text gives 1940 in the table above. Here 2040 lies within the
    // next 50 years.
    expect(formatUaeDate(parseDate('1/2/40', addYearsToNow(0), addYearsToNow(50)).value)).toBe('01/02/2040');
    // A month is returned as its first day.
    expect(formatUaeDate(parseMonth('3/2027', ...getFutureBounds()).value)).toBe('01/03/2027');
    expect(formatUaeDate(parseMonth('مارس ٢٠٢٧', ...getFutureBounds()).value)).toBe('01/03/2027');
    for (const typed of ['13/2027', 'May 5th', '5 May'])
      expect(parseMonth(typed, ...getFutureBounds()).errorKey).toContain('month');
  });

  // A 24-hour time may carry a matching suffix, as in "14:30 PM", but a contradicting one makes it
  // invalid, as in "14:30 AM".
  it.each([
    ['9:30 AM', '9:30 AM'],
    ['9:30 p.m.', '9:30 PM'],
    ['9.30 م', '9:30 PM'],
    ['٩:٣٠ ص', '9:30 AM'],
    ['21:30', '9:30 PM'],
    ['12:05 am', '12:05 AM'],
    ['12 PM', '12:00 PM'],
    ['14:30 PM', '2:30 PM'],
    ['14:30 AM', undefined],
    ['24:00', undefined],
    ['9:75', undefined],
    ['noon', undefined],
  ])('parses the time "%s" to "%s"', (text, expected) => {
    const { value } = parseTime(text, createUaeDate(2027, 1, 3));
    // `formatTime` puts a non-breaking space before the day period, while the table uses a normal
    // one.
    expect(value && formatTime(value, 'en').replace('\u00a0', ' ')).toBe(expected);
    // The text supplies only the time; the day comes from the date passed in, 3 February 2027.
    if (value) expect(formatUaeDate(value)).toBe('03/02/2027');
  });
});
