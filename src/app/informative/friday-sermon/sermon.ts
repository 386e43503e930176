import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { withNonBreakingSpaces } from '../../common/hijri-names';
import { isEmptyMarkup } from '../../common/page/markup';

/**
 * Returns the title, Hijri date and text of a sermon in the given language. If one of them is missing, returns it in the
 * other language, because some sermons exist only in Arabic.
 */
export function getSermonTexts(language: string | null, sermon: FridayKhotbaRecord) {
  const selectText = (arabic?: string, english?: string) => {
    const [text, otherText] = language === 'ar' ? [arabic, english] : [english, arabic];
    return isEmptyMarkup(text ?? '') ? otherText : text;
  };
  return {
    title: selectText(sermon.arabicTitle, sermon.englishTitle),
    hijriDate: withNonBreakingSpaces(selectText(sermon.hijriDateArabic, sermon.hijriDate)),
    text: selectText(sermon.arabicKhotba, sermon.englishKhotba),
  };
}
