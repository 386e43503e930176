import { PrayerTimeClient } from '../../src/app/api/prayer-time';
import { controller } from '../call';
import { cities, convert, gregorianMonth, hijriMonth, monthBeginnings, occasions, ramadan } from '../data/prayer-times';

/** Prayer times as the sun gives them, and the Hijri calendar. */
export const prayerTimeController = controller(PrayerTimeClient, {
  getAllCitiesFromLink: ({ values }) =>
    cities.map(({ value, name }) => ({ value, text: name[values.language === 'en' ? 'en' : 'ar'] })),
  getPrayerFromLink: ({ office, values }) =>
    gregorianMonth(Number(values.month), Number(values.year), values.cityid, office.now),
  getHijriMonth: ({ office, values }) =>
    hijriMonth(Number(values.month), Number(values.year), values.cityid, office.now),
  ramadanTimesFromLink: ({ office, values }) => ramadan(values.cityId, office.now),
  occasionsURLFromLink: ({ office, values }) => occasions(values.h_G, office.now),
  earlyHijriMonthsFromLink: ({ office }) => monthBeginnings(office.now),
  converterGregorianDatesToHijriFromLink: ({ values }) => ({ hijriDate: convert(values.gregorianDate, 'hijri') }),
  converterHijriToGregorianDatesFromLink: ({ values }) => ({ gregorianDate: convert(values.hijriDate, 'gregorian') }),
});
