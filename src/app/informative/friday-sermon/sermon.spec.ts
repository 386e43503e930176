import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { getSermonTexts } from './sermon';

it.each([
  ['ar', 'الأمانة', 'Work is a trust', 'الأمانة'],
  ['en', 'الأمانة', 'Work is a trust', 'Work is a trust'],
  ['en', 'الأمانة', null, 'الأمانة'],
  ['ar', '', 'Work is a trust', 'Work is a trust'],
])(
  'getSermonTexts() returns the texts in the language "%s", or in the other language if they are missing',
  (language, arabic, english, expected) => {
    const sermon = new FridayKhotbaRecord({
      arabicTitle: arabic,
      englishTitle: english,
      arabicKhotba: arabic,
      englishKhotba: english,
    });
    expect(getSermonTexts(language, sermon)).toMatchObject({ title: expected, text: expected });
  },
);

it('getSermonTexts() returns the Arabic text if the English one contains only an empty paragraph', () => {
  const sermon = new FridayKhotbaRecord({ arabicKhotba: 'الأمانة', englishKhotba: '<p>&nbsp;</p>' });
  expect(getSermonTexts('en', sermon).text).toBe('الأمانة');
});
