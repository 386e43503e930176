import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { withNonBreakingSpaces } from '../../common/hijri-names';

/** The texts of a sermon in one of its languages. Where its title is written in the other one alone, that names it. */
export const getSermonTexts = (language: string | null, sermon: FridayKhotbaRecord) => {
  const { arabicTitle: ar, englishTitle: en } = sermon;
  return language === 'ar'
    ? { title: ar || en, hijriDate: withNonBreakingSpaces(sermon.hijriDateArabic), text: sermon.arabicKhotba }
    : { title: en || ar, hijriDate: withNonBreakingSpaces(sermon.hijriDate), text: sermon.englishKhotba };
};
