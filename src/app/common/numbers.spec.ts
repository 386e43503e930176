import { getPhoneUrl, splitAtFullPhoneNumbers, splitAtPhoneNumbers } from './numbers';

/** Texts as people write them, with the phone numbers that their links must call. */
it.each([
  ['04 6087777-8', '046087777'],
  ['04-6087777/050 123 4567', '046087777', '0501234567'],
  ['0501234567-0557654321', '0501234567', '0557654321'],
  ['+971 50 012 3456 00971 4 608 7777', '+971500123456', '+97146087777'],
  ['+971 (0)4 608 7777 (ext. 12)', '+97146087777'],
  ['+9710501234567، ٠٤ ٦٠٨ ٧٧٧٧ أو (04) 608–7777', '+971501234567', '046087777', '046087777'],
  ['600 500 006 800 22 55 800 8008 24/7', '600500006', '8002255', '8008008'],
  ['800 555 55 800 555 800 555 24/7 800 555 24 ساعة', '80055555', '800555', '800555', '800555'],
  ['+20 2 2590 3101 050 1234567', '+20225903101', '0501234567'],
  ['+39 02 1234567', '+39021234567'],
])('the links in "%s" call the right phone numbers', (typed, ...numbers) => {
  for (const split of [splitAtFullPhoneNumbers, splitAtPhoneNumbers]) {
    const parts = split(typed);
    expect(parts.filter((_, index) => index % 2).map(getPhoneUrl)).toEqual(numbers.map((number) => `tel:${number}`));
    expect(parts.join('')).toBe(typed);
  }
});

it('numbers without an area code, and short numbers, count as phone numbers only in a phone number field', () => {
  for (const typed of ['608 7777', '999']) {
    expect(splitAtPhoneNumbers(typed)).toEqual(['', typed, '']);
    expect(splitAtFullPhoneNumbers(typed)).toEqual([typed]);
  }
  expect(splitAtPhoneNumbers('لا يوجد')).toHaveLength(1);
});
