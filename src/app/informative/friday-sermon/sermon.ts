import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { withNonBreakingSpaces } from '../../common/hijri-names';

/**
 * Returns the title, Hijri date and text of a sermon in the given language. A missing title is replaced with the title
 * in the other language.
 */
export function getSermonTexts(language: string | null, sermon: FridayKhotbaRecord) {
  if (language === 'ar') {
    return {
      title: sermon.arabicTitle || sermon.englishTitle,
      hijriDate: withNonBreakingSpaces(sermon.hijriDateArabic),
      text: sermon.arabicKhotba,
    };
  }
  return {
    title: sermon.englishTitle || sermon.arabicTitle,
    hijriDate: withNonBreakingSpaces(sermon.hijriDate),
    text: sermon.englishKhotba,
  };
}
