import { FridayKhotbaRecord } from '../../api/friday-khotba';

/** The texts of a sermon in one of its languages. */
export const sermonIn = (language: string | null, sermon: FridayKhotbaRecord) =>
  language === 'ar'
    ? { title: sermon.arabicTitle, hijriDate: sermon.hijriDateArabic, text: sermon.arabicKhotba }
    : { title: sermon.englishTitle, hijriDate: sermon.hijriDate, text: sermon.englishKhotba };
