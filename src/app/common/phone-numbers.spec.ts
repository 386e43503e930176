import { getPhoneUrl, splitAtPhoneNumbers, splitPhoneField } from './phone-numbers';

/** Texts as people write them, with the phone numbers that their links must call. */
it.each([
  ['04 6087777-8', '046087777'],
  ['04-6087777/050 123 4567', '046087777', '0501234567'],
  ['0501234567-0557654321', '0501234567', '0557654321'],
  ['+971 50 012 3456 00971 4 608 7777', '+971500123456', '+97146087777'],
  ['+971 (0)4 608 7777 (ext. 12)', '+97146087777'],
  ['+9710501234567، ٠٤ ٦٠٨ ٧٧٧٧ أو (04) 608–7777', '+971501234567', '046087777', '046087777'],
  ['600 500 006 800 22 55, 800 555 24/7', '600500006', '8002255', '800555'],
])('the links in "%s" call the right phone numbers', (typed, ...numbers) => {
  const parts = splitAtPhoneNumbers(typed);
  expect(parts.filter((_, index) => index % 2).map(getPhoneUrl)).toEqual(numbers.map((number) => `tel:${number}`));
  expect(parts.join('')).toBe(typed);
});

it('other numbers count as phone numbers only in a phone number field', () => {
  for (const typed of ['608 7777', '999', '+20 2 2590 3101']) {
    expect(splitPhoneField(typed)).toEqual(['', typed, '']);
    expect(splitAtPhoneNumbers(typed)).toEqual([typed]);
  }
  expect(splitPhoneField('04 608 7777 / 050 123 4567')).toEqual(['', '04 608 7777', ' / ', '050 123 4567', '']);
  expect(splitPhoneField('لا يوجد')).toHaveLength(1);
});
