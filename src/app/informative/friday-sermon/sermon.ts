import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { withNonBreakingSpaces } from '../../common/hijri-names';

/**
 * Returns the title, Hijri date and text of a sermon in the given language. A missing one is replaced with the one in
 * the other language, because some sermons exist only in Arabic.
 */
export function getSermonTexts(language: string | null, sermon: FridayKhotbaRecord) {
  const selectText = (arabic?: string, english?: string) => (language === 'ar' ? arabic || english : english || arabic);
  return {
    title: selectText(sermon.arabicTitle, sermon.englishTitle),
    hijriDate: withNonBreakingSpaces(selectText(sermon.hijriDateArabic, sermon.hijriDate)),
    text: selectText(sermon.arabicKhotba, sermon.englishKhotba),
  };
}
