import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { unbroken } from '../../common/hijri-names';

/** The texts of a sermon in one of its languages. Where its title is written in the other one alone, that names it. */
export const sermonIn = (language: string | null, sermon: FridayKhotbaRecord) => {
  const { arabicTitle: ar, englishTitle: en } = sermon;
  return language === 'ar'
    ? { title: ar || en, hijriDate: unbroken(sermon.hijriDateArabic), text: sermon.arabicKhotba }
    : { title: en || ar, hijriDate: unbroken(sermon.hijriDate), text: sermon.englishKhotba };
};
