import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { withNonBreakingSpaces } from '../../common/hijri-names';

/** The texts of a sermon in one of its languages. Where its title is written in the other one alone, that names it. */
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
