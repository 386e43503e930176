import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { withNonBreakingSpaces } from '../../common/hijri-names';

/**
 * Returns the title, Hijri date and text of a sermon in the given language. If the title is missing, returns that of
 * the other language.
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
