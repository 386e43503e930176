/*
 * Passes calls for prayer times and calendar data on to the functions that work out the results.
 * Months and years are converted to numbers here. Functions that need the present date receive
 * `currentTime` from the back office, so their answers follow its time and not a clock read here.
 */
import { PrayerTimeClient } from '../../src/app/api/prayer-time';
import { createController } from '../controller';
import {
  cities,
  convertDate,
  getGregorianMonth,
  getHijriMonth,
  getHijriMonthStarts,
  getHolidays,
  getRamadanTimes,
} from '../data/prayer-times';

/** Handles the API calls for prayer times, holidays and the Hijri calendar. */
export const prayerTimeController = createController(PrayerTimeClient, {
  // Every language other than "en" gets the Arabic city names.
  getAllCitiesFromLink: ({ params }) =>
    cities.map(({ value, name }) => ({ value, text: name[params.language === 'en' ? 'en' : 'ar'] })),
  getPrayerFromLink: ({ backOffice, params }) =>
    getGregorianMonth(Number(params.month), Number(params.year), params.cityid, backOffice.currentTime),
  getHijriMonth: ({ backOffice, params }) =>
    getHijriMonth(Number(params.month), Number(params.year), params.cityid, backOffice.currentTime),
  ramadanTimesFromLink: ({ backOffice, params }) => getRamadanTimes(params.cityId, backOffice.currentTime),
  occasionsURLFromLink: ({ backOffice, params }) => getHolidays(params.h_G, backOffice.currentTime),
  earlyHijriMonthsFromLink: ({ backOffice }) => getHijriMonthStarts(backOffice.currentTime),
  // The second argument of `convertDate` names the calendar to convert to, which is the main
  // difference between this handler and the next.
  converterGregorianDatesToHijriFromLink: ({ params }) => ({ hijriDate: convertDate(params.gregorianDate, 'hijri') }),
  converterHijriToGregorianDatesFromLink: ({ params }) => ({
    gregorianDate: convertDate(params.hijriDate, 'gregorian'),
  }),
});
