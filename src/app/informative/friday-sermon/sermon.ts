import { FridayKhotbaRecord } from '../../api/friday-khotba';
import { unbroken } from '../../common/hijri-names';

/** The texts of a sermon in one of its languages. */
export const sermonIn = (language: string | null, sermon: FridayKhotbaRecord) =>
  language === 'ar'
    ? { title: sermon.arabicTitle, hijriDate: unbroken(sermon.hijriDateArabic), text: sermon.arabicKhotba }
    : { title: sermon.englishTitle, hijriDate: unbroken(sermon.hijriDate), text: sermon.englishKhotba };
