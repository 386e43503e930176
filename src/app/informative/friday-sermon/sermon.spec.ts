import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { getSermonTexts } from './sermon';

it.each([
  ['ar', 'الأمانة', 'Work is a trust', 'الأمانة'],
  ['en', 'الأمانة', 'Work is a trust', 'Work is a trust'],
  ['en', 'الأمانة', undefined, 'الأمانة'],
  ['ar', '', 'Work is a trust', 'Work is a trust'],
])(
  'getSermonTexts() returns the title in the language "%s", or in the other language if it is missing',
  (language, arabicTitle, englishTitle, title) => {
    expect(getSermonTexts(language, new FridayKhotbaRecord({ arabicTitle, englishTitle })).title).toBe(title);
  },
);
