import { splitAtTelephones } from './numbers';

it.each([
  ['04-6087777 / 050-1234567', '04-6087777', '050-1234567'],
  ['0501234567-0557654321', '0501234567', '0557654321'],
  ['+971 (0)4 608 7777 (ext. 12)', '+971 (0)4 608 7777'],
  ['971 4 608 7777, 04.608.7777', '971 4 608 7777', '04.608.7777'],
  ['٠٤٦٠٨٧٧٧٧ أو 800 8008', '٠٤٦٠٨٧٧٧٧', '800 8008'],
  ['لا يوجد'],
])('finds each telephone number in "%s"', (typed, ...numbers) => {
  const parts = splitAtTelephones(typed);
  expect(parts.filter((_, index) => index % 2)).toEqual(numbers);
  expect(parts.join('')).toBe(typed);
});
