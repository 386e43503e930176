import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { withNonBreakingSpaces } from '../../common/hijri-names';
import { isEmptyMarkup } from '../../common/page/markup';

/**
 * Returns the title, Hijri date and text of a sermon in the given language. If one of them is missing, returns it in the
 * other language, because some sermons exist only in Arabic.
 */
export function getSermonTexts(language: string | null, sermon: FridayKhotbaRecord) {
  const selectText = (arabic?: string, english?: string) => (language === 'ar' ? arabic || english : english || arabic);
  return {
    title: selectText(sermon.arabicTitle, sermon.englishTitle),
    hijriDate: withNonBreakingSpaces(selectText(sermon.hijriDateArabic, sermon.hijriDate)),
    // A getter, because the list of sermons does not need the text, and a long one takes time to parse.
    get text() {
      return selectText(withoutEmptyMarkup(sermon.arabicKhotba), withoutEmptyMarkup(sermon.englishKhotba));
    },
  };
}

/** Returns an empty text for HTML that contains only empty paragraphs. */
const withoutEmptyMarkup = (html?: string) => (html && !isEmptyMarkup(html) ? html : '');
