import { ElectronicPublicationClient } from '../../src/app/api/electronic-publication';
import { FatwaArchiveClient } from '../../src/app/api/fatwa-archive';
import { FridayKhotbaClient } from '../../src/app/api/friday-khotba';
import { MemorizationCentersAndIslamicInstitutionsClient } from '../../src/app/api/memorization-centers-and-islamic-institutions';
import { MosqueClient } from '../../src/app/api/mosque';
import { TolvaneCentersForQuranMemorizationClient } from '../../src/app/api/tolvane-centers-for-quran-memorization';
import { controller } from '../call';
import { circles } from '../data/circles';
import { fatwas } from '../data/fatwas';
import { mosques, regions } from '../data/mosques';
import { directory } from '../data/organisations';
import { sermons } from '../data/sermons';
import { page } from '../requests';
import type { Text } from '../text';

/** One page of the entries that were found; a page without a size holds them all. */
const listed = <T>(found: { entry: T }[], { pageIndex, pageSize }: { pageIndex: string; pageSize: string }) =>
  page(
    found.map(({ entry }) => entry),
    pageIndex,
    pageSize === 'null' ? found.length : pageSize,
  );

const byId = <T extends { id?: unknown }>(all: { entry: T }[], id: string) =>
  all.find(({ entry }) => entry.id === id)?.entry;

/** Whether one of the texts has the word in either language; an empty word is no criterion. */
const holds = (word: unknown, ...texts: (Text | string | undefined)[]) =>
  !word ||
  texts.some((text) =>
    JSON.stringify(text ?? '')
      .toLowerCase()
      .includes(String(word).trim().toLowerCase()),
  );

/** Whether a choice fits; no choice, or an empty list of them, is no criterion. */
const fits = (choice: unknown, value: unknown) => !String(choice ?? '') || String(choice) === String(value);

const mosqueController = controller(MosqueClient, {
  filterMosque: ({ values, body }) =>
    listed(
      mosques.filter(
        ({ entry, region }) =>
          holds(body['code'], entry.code) &&
          holds(body['name'], entry.name) &&
          fits(body['area'], region.value) &&
          fits(body['femalPrayer'], entry.femalPrayer ? '0' : '1'),
      ),
      values,
    ),
  getFridayKhotbaById: ({ values }) => byId(mosques, values.id),
  listForAreaMosque: () => regions,
});

const centersController = controller(MemorizationCentersAndIslamicInstitutionsClient, {
  getRequest: ({ values }) =>
    listed(
      directory.filter(({ type }) => fits(values.organizationType, type)),
      values,
    ),
  filterCenters: ({ values, body }) =>
    listed(
      directory.filter(
        ({ type, name }) => fits(body['organizationType'], type) && holds(body['organizationName'], name),
      ),
      values,
    ),
  getCentersById: ({ values }) => byId(directory, values.id),
});

const circlesController = controller(TolvaneCentersForQuranMemorizationClient, {
  getRequest: ({ values }) =>
    listed(
      circles.filter(({ gender }) => fits(values.gender, gender)),
      values,
    ),
  filterCenters: ({ values, body }) =>
    listed(
      circles.filter(
        ({ gender, time, texts }) =>
          fits(body['gender'], gender) && fits(body['memorizationTime'], time) && holds(body['wordsearch'], ...texts),
      ),
      values,
    ),
});

const fatwaController = controller(FatwaArchiveClient, {
  getAllFatwaArchive: ({ values }) => listed(fatwas, values),
  filterFridayKhotba: ({ values, body }) =>
    listed(
      fatwas.filter(
        ({ category, subCategory, texts }) =>
          fits(body['classification'], category.value) &&
          fits(body['minorClassification'], subCategory.value) &&
          holds(body['wordSearch'], ...texts),
      ),
      values,
    ),
  getElectronicPublicationById: ({ values }) => byId(fatwas, values.id),
});

const sermonController = controller(FridayKhotbaClient, {
  getRequest: ({ values }) => listed(sermons, values),
  filterFridayKhotba: ({ values, body }) =>
    listed(
      sermons.filter(
        ({ entry, category, texts }) =>
          holds(body['wordsearch'], ...texts) &&
          fits(body['category'], category) &&
          fits(body['khotbaDate'], entry.khotbaDate.toISOString()),
      ),
      values,
    ),
  getFridayKhotbaById: ({ values }) => byId(sermons, values.id),
});

const publicationController = controller(ElectronicPublicationClient, {
  getAllElectronicPublication: ({ office, values }) => listed(office.publications, values),
  filterElectronicPublication: ({ office, values, body }) =>
    listed(
      office.publications.filter(({ name, author }) => holds(body['wordsearch'], name, author)),
      values,
    ),
  getElectronicPublicationById: ({ office, values }) => byId(office.publications, values.id),
  updateNumberOfRead({ office, body }) {
    const book = byId(office.publications, String(body['id']));
    if (book) book.numberOfReadingTimes++;
    return { isSuccess: !!book };
  },
  updateNumberOfDownload({ office, body }) {
    const book = byId(office.publications, String(body['id']));
    if (book) book.downloadTimes++;
    return { isSuccess: !!book };
  },
  updateRating({ office, body }) {
    const book = byId(office.publications, String(body['id']));
    if (book) {
      book.numberForSubmit++;
      book.totalForRate += Number(body['rate']);
      book.rating = Math.round(book.totalForRate / book.numberForSubmit);
    }
    return { isSuccess: !!book };
  },
  getListForYears: ({ office }) => [...new Set(office.publications.map(({ entry }) => entry.publicationYear))],
});

/** What anybody may read: the directories and what the department publishes. */
export const informativeControllers = [
  mosqueController,
  centersController,
  circlesController,
  fatwaController,
  sermonController,
  publicationController,
];
