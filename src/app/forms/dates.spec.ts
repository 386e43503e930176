import { dateText, momentOf } from '../api/core/clock';
import { inYears, meantDay, past, readDay, readMonth, readTime, timeText } from './dates';

describe('What is typed for a moment', () => {
  beforeEach(() => void vi.setSystemTime(momentOf(2026, 11, 29)));
  afterEach(() => void vi.useRealTimers());

  const born = () => [past().minDate, new Date()] as const;
  const ahead = () => [new Date(), inYears(50)] as const;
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
  ])('a day of birth: %s is %s', (text, expected) => {
    const { value, reason } = readDay(text, ...born());
    expect(reason?.replace('forms.validations.', '') ?? dateText(value)).toBe(expected);
  });

  it('a Hijri day', () => {
    const read = (text: string) =>
      meantDay(
        text,
        'hijri',
        1448,
        (...parts) => parts.join('/'),
        () => undefined,
      );
    expect(read('١/٩/١٤٤٨ هـ').value).toBe('1/9/1448');
    expect(read('1/9/1448 م').reason).toContain('hijri');
  });

  it('a day to come, a month, and a time', () => {
    expect(dateText(readDay('1/2/40', inYears(0), inYears(50)).value)).toBe('01/02/2040');
    expect(dateText(readMonth('3/2027', ...ahead()).value)).toBe('01/03/2027');
    expect(dateText(readMonth('مارس ٢٠٢٧', ...ahead()).value)).toBe('01/03/2027');
    for (const typed of ['13/2027', 'May 5th', '5 May']) expect(readMonth(typed, ...ahead()).reason).toContain('month');
  });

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
  ])('a time: %s is %s', (text, expected) => {
    const { value } = readTime(text, momentOf(2027, 1, 3));
    expect(value && timeText(value, 'en').replace('\u00a0', ' ')).toBe(expected);
    if (value) expect(dateText(value)).toBe('03/02/2027');
  });
});
