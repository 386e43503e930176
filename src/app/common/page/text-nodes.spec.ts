import { getDirectionMark, toTextNodes } from './text-nodes';

/** Returns the HTML of a text, with "<" and ">" around each number that always reads from left to right. */
function markNumbers(text: string): string {
  const paragraph = document.createElement('p');
  paragraph.append(...toTextNodes(text));
  return paragraph.innerHTML.replace(/<(\/?)bdo[^>]*>/g, (_, slash) => (slash ? '>' : '<'));
}

it.each([
  'هاتف <04-608-7777> أو <+20 2 2590-3101> أو <+1 (202) 555-0147>',
  'رقم <٧٨٤-١٩٨٥-١٢٣٤٥٦٧-١>، مكاني <30032 95320>',
  'من 8 - 2، أيام 12-14، في 12/05/2026 10:30، المبلغ 5,000-10,000',
  'في <12-05-2026> 10:30',
])('keeps the order of the digits in "%s"', (text) => {
  expect(markNumbers(text.replace(/[<>]/g, ''))).toBe(text);
});

it.each([
  ['CV غير مرفق', true],
  ['Emirates ID / Passport Copy غير واضح', true],
  ['9:00 - 14:00', true],
  ['8:00-14:00 يوميًا', true],
  ['9:00 AM - 2:00 PM من الأحد إلى الخميس', false],
  ['Villa ١٢', false],
  ['Please call أحمد on Sunday.', false],
  ['Opens 9:00 - 14:00', false],
  // A pasted timetable. The time limit finds a regular expression that needs minutes for it.
  [`${'04:30 12:25 '.repeat(3000)}مواقيت`, true],
])('an Arabic app corrects the direction of a line such as "%.40s": %s', { timeout: 5000 }, (line, needsMark) => {
  expect(getDirectionMark(line)).toBe(needsMark ? '\u061C' : '');
});
