import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { getSermonHeading, getSermonText } from './sermon';

it.each([
  ['ar', 'الأمانة', 'Work is a trust', 'الأمانة'],
  ['en', 'الأمانة', 'Work is a trust', 'Work is a trust'],
  ['en', 'الأمانة', null, 'الأمانة'],
  ['ar', '', 'Work is a trust', 'Work is a trust'],
])(
  'a sermon appears in the language "%s", or in the other language if its texts are missing',
  (language, arabic, english, expected) => {
    const sermon = new FridayKhotbaRecord({
      arabicTitle: arabic,
      englishTitle: english,
      arabicKhotba: arabic,
      englishKhotba: english,
    });
    expect(getSermonHeading(language, sermon).title).toBe(expected);
    expect(getSermonText(language, sermon)).toBe(expected);
  },
);

it('getSermonText() returns the Arabic text if the English one contains only an empty paragraph', () => {
  const sermon = new FridayKhotbaRecord({ arabicKhotba: 'الأمانة', englishKhotba: '<p>&nbsp;</p>' });
  expect(getSermonText('en', sermon)).toBe('الأمانة');
});
