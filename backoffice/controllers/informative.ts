/*
 * Answers searches in the directories of mosques, centres, circles, fatwas, sermons and
 * publications. Each entry pairs a `record`, which is what the app receives, with fields to filter
 * by. Search handlers first combine their filters, all of which must match, and then
 * `paginateRecords` reduces the entries to records and cuts out a page. Detail calls find a record
 * by its ID. Publications come from the back office instead of an imported list, and the handlers
 * for reads, downloads and ratings change their records in place, so later calls return the new
 * numbers.
 */
import { ElectronicPublicationClient } from '../../src/app/api/electronic-publication';
import { FatwaArchiveClient } from '../../src/app/api/fatwa-archive';
import { FridayKhotbaClient } from '../../src/app/api/friday-khotba';
import { MemorizationCentersAndIslamicInstitutionsClient } from '../../src/app/api/memorization-centers-and-islamic-institutions';
import { MosqueClient } from '../../src/app/api/mosque';
import { TolvaneCentersForQuranMemorizationClient } from '../../src/app/api/tolvane-centers-for-quran-memorization';
import { createController } from '../controller';
import { circles } from '../data/circles';
import { fatwas } from '../data/fatwas';
import { mosques, regions } from '../data/mosques';
import { organisations } from '../data/organisations';
import { sermons } from '../data/sermons';
import { paginate } from '../requests';
import type { LocalizedText } from '../text';

/** Returns one page of a list of records, or all records if the page size is "null". */
const paginateRecords = <T>(found: { record: T }[], { pageIndex, pageSize }: { pageIndex: string; pageSize: string }) =>
  paginate(
    found.map(({ record }) => record),
    pageIndex,
    pageSize === 'null' ? found.length : pageSize,
  );

/**
 * Returns the stored record itself and not a copy, which is what lets the publication handlers
 * update counters through it. The comparison is strict, so a record with a numeric ID would not be
 * found by the text from the path.
 */
const findById = <T extends { id?: unknown }>(all: { record: T }[], id: string) =>
  all.find(({ record }) => record.id === id)?.record;

/** Whether one of the texts contains the search text, in Arabic or English. An empty search text matches all texts. */
function containsText(searchText: unknown, ...texts: (LocalizedText | string | undefined)[]): boolean {
  // Has to come before the search below, because `some` returns false for an entry that has no
  // texts at all.
  if (!searchText) return true;
  const normalizedSearchText = String(searchText).trim().toLowerCase();
  // The JSON of a localized text contains its Arabic and its English version.
  const searchableTexts = texts.map((text) => JSON.stringify(text ?? '').toLowerCase());
  // For example, the search text " Noor " is reduced to "noor" and is found in {"en":"Al Noor"},
  // because that JSON has been lower-cased as well. A missing text counts as an empty one.
  return searchableTexts.some((text) => text.includes(normalizedSearchText));
}

/**
 * Whether a value matches the option that the user has selected as a filter. Without a selected option, all values
 * match.
 */
function matchesFilter(selectedValue: unknown, value: unknown): boolean {
  // Null, undefined and an empty text mean that nothing is selected. The values 0 and false are
  // real selections, as they become "0" and "false".
  const hasFilter = String(selectedValue ?? '') !== '';
  // Both sides are compared as text, so the number 3 in the data matches "3" from a path or form.
  return !hasFilter || String(selectedValue) === String(value);
}

const mosqueController = createController(MosqueClient, {
  // The option values for `femalPrayer` run against the usual order: "0" selects the mosques where
  // the field is set and "1" selects the others.
  filterMosque: ({ params, body }) =>
    paginateRecords(
      mosques.filter(
        ({ record, region }) =>
          containsText(body['code'], record.code) &&
          containsText(body['name'], record.name) &&
          matchesFilter(body['area'], region.value) &&
          matchesFilter(body['femalPrayer'], record.femalPrayer ? '0' : '1'),
      ),
      params,
    ),
  // Despite its name, this operation returns a mosque. The name comes from the API client and has
  // to stay the same as there.
  getFridayKhotbaById: ({ params }) => findById(mosques, params.id),
  listForAreaMosque: () => regions,
});

const centersController = createController(MemorizationCentersAndIslamicInstitutionsClient, {
  getRequest: ({ params }) =>
    paginateRecords(
      organisations.filter(({ type }) => matchesFilter(params.organizationType, type)),
      params,
    ),
  filterCenters: ({ params, body }) =>
    paginateRecords(
      organisations.filter(
        ({ type, name }) =>
          matchesFilter(body['organizationType'], type) && containsText(body['organizationName'], name),
      ),
      params,
    ),
  getCentersById: ({ params }) => findById(organisations, params.id),
});

const circlesController = createController(TolvaneCentersForQuranMemorizationClient, {
  getRequest: ({ params }) =>
    paginateRecords(
      circles.filter(({ gender }) => matchesFilter(params.gender, gender)),
      params,
    ),
  filterCenters: ({ params, body }) =>
    paginateRecords(
      circles.filter(
        ({ gender, time, searchTexts }) =>
          matchesFilter(body['gender'], gender) &&
          matchesFilter(body['memorizationTime'], time) &&
          containsText(body['wordsearch'], ...searchTexts),
      ),
      params,
    ),
});

const fatwaController = createController(FatwaArchiveClient, {
  getAllFatwaArchive: ({ params }) => paginateRecords(fatwas, params),
  // The search field is spelled `wordSearch` here, but `wordsearch` for circles, sermons and
  // publications. Property names are case-sensitive, and reading the wrong one would silently
  // return unfiltered results.
  filterFridayKhotba: ({ params, body }) =>
    paginateRecords(
      fatwas.filter(
        ({ category, subCategory, texts }) =>
          matchesFilter(body['classification'], category.value) &&
          matchesFilter(body['minorClassification'], subCategory.value) &&
          containsText(body['wordSearch'], ...texts),
      ),
      params,
    ),
  getElectronicPublicationById: ({ params }) => findById(fatwas, params.id),
});

const sermonController = createController(FridayKhotbaClient, {
  getRequest: ({ params }) => paginateRecords(sermons, params),
  // The date must be the complete ISO timestamp of the sermon, such as "2024-03-01T08:00:00.000Z".
  // A day alone, such as "2024-03-01", matches nothing.
  filterFridayKhotba: ({ params, body }) =>
    paginateRecords(
      sermons.filter(
        ({ record, category, texts }) =>
          containsText(body['wordsearch'], ...texts) &&
          matchesFilter(body['category'], category) &&
          matchesFilter(body['khotbaDate'], record.khotbaDate.toISOString()),
      ),
      params,
    ),
  getFridayKhotbaById: ({ params }) => findById(sermons, params.id),
});

const publicationController = createController(ElectronicPublicationClient, {
  getAllElectronicPublication: ({ backOffice, params }) => paginateRecords(backOffice.publications, params),
  filterElectronicPublication: ({ backOffice, params, body }) =>
    paginateRecords(
      backOffice.publications.filter(({ name, author }) => containsText(body['wordsearch'], name, author)),
      params,
    ),
  getElectronicPublicationById: ({ backOffice, params }) => findById(backOffice.publications, params.id),
  updateNumberOfRead({ backOffice, body }) {
    const book = findById(backOffice.publications, String(body['id']));
    // An unknown ID changes no counter and is reported through `isSuccess`.
    if (book) book.numberOfReadingTimes++;
    return { isSuccess: !!book };
  },
  updateNumberOfDownload({ backOffice, body }) {
    const book = findById(backOffice.publications, String(body['id']));
    if (book) book.downloadTimes++;
    return { isSuccess: !!book };
  },
  updateRating({ backOffice, body }) {
    const book = findById(backOffice.publications, String(body['id']));
    if (!book) return { isSuccess: false };
    book.numberForSubmit++;
    book.totalForRate += Number(body['rate']);
    // The count and the total must both include the new rating before the average is taken. With 4
    // ratings that add up to 14, a new rating of 5 gives 19 / 5 = 3.8, which is stored as 4.
    book.rating = Math.round(book.totalForRate / book.numberForSubmit);
    return { isSuccess: true };
  },
  // The set drops repeated years and keeps the order in which they first occur in the
  // publications, so the list is not sorted.
  getListForYears: ({ backOffice }) => [
    ...new Set(backOffice.publications.map(({ record }) => record.publicationYear)),
  ],
});

/**
 * The controllers of the public directories, such as mosques, fatwas and sermons. Visitors can use them without an
 * account.
 */
export const informativeControllers = [
  mosqueController,
  centersController,
  circlesController,
  fatwaController,
  sermonController,
  publicationController,
];
