import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { withNonBreakingSpaces } from '../../common/hijri-names';
import { isEmptyMarkup } from '../../common/page/markup';

/**
 * Returns the title and the Hijri date of a sermon in the given language. If one of them is missing, returns it in the
 * other language, because some sermons exist only in Arabic.
 */
export const getSermonHeading = (language: string | null, sermon: FridayKhotbaRecord) => ({
  title: selectText(language, sermon.arabicTitle, sermon.englishTitle),
  hijriDate: withNonBreakingSpaces(selectText(language, sermon.hijriDateArabic, sermon.hijriDate)),
});

/** Returns the text of a sermon in the given language or, if it is empty, in the other one. Parses both texts. */
export const getSermonText = (language: string | null, { arabicKhotba, englishKhotba }: FridayKhotbaRecord) =>
  selectText(language, withoutEmptyMarkup(arabicKhotba), withoutEmptyMarkup(englishKhotba));

const selectText = (language: string | null, arabic?: string, english?: string) =>
  language === 'ar' ? arabic || english : english || arabic;

/** Returns an empty text for HTML that contains only empty paragraphs. */
const withoutEmptyMarkup = (html?: string) => (html && !isEmptyMarkup(html) ? html : '');
