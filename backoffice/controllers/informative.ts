import { FatwaArchiveClient } from '../../src/app/api/fatwa-archive';
import { MemorizationCentersAndIslamicInstitutionsClient } from '../../src/app/api/memorization-centers-and-islamic-institutions';
import { MosqueClient } from '../../src/app/api/mosque';
import { TolvaneCentersForQuranMemorizationClient } from '../../src/app/api/tolvane-centers-for-quran-memorization';
import { controller } from '../call';
import { circles } from '../data/circles';
import { fatwas } from '../data/fatwas';
import { mosques, regions } from '../data/mosques';
import { directory } from '../data/organisations';
import { page } from '../requests';
import type { Text } from '../text';

/** Whether a text holds a word in one of its languages; an empty word is no criterion. */
const holds = (word: unknown, ...texts: (Text | string | undefined)[]) =>
  !word ||
  texts.some((text) =>
    JSON.stringify(text ?? '')
      .toLowerCase()
      .includes(String(word).trim().toLowerCase()),
  );

const mosqueController = controller(MosqueClient, {
  filterMosque({ values, body }) {
    const { area, code, name, femalPrayer } = body;
    const found = mosques.filter(
      ({ entry, region }) =>
        holds(code, entry.code) &&
        holds(name, entry.name) &&
        (!area || region.value === area) &&
        (!femalPrayer || entry.femalPrayer === (femalPrayer === '0')),
    );
    const entries = found.map(({ entry }) => entry);
    return page(entries, values.pageIndex, values.pageSize === 'null' ? found.length : values.pageSize);
  },
  getFridayKhotbaById: ({ values }) => mosques.find(({ value }) => value === values.id)?.entry,
  listForAreaMosque: () => regions,
});

const ofType = (type: unknown, name?: unknown) =>
  directory.filter((one) => one.type === Number(type) && holds(name, one.name)).map(({ entry }) => entry);

const centersController = controller(MemorizationCentersAndIslamicInstitutionsClient, {
  getRequest: ({ values }) => page(ofType(values.organizationType), values.pageIndex, values.pageSize),
  filterCenters: ({ values, body }) =>
    page(ofType(body['organizationType'], body['organizationName']), values.pageIndex, values.pageSize),
  getCentersById: ({ values }) => directory.find(({ entry }) => entry.id === values.id)?.entry,
});

const circlesFor = (gender: unknown, word?: unknown, time?: unknown) =>
  circles
    .filter((one) => one.gender === Number(gender) && (!time || String(one.time.value) === String(time)))
    .map(({ entry }) => entry)
    .filter(({ centerName, location }) => holds(word, centerName, location));

const circlesController = controller(TolvaneCentersForQuranMemorizationClient, {
  getRequest: ({ values }) => page(circlesFor(values.gender), values.pageIndex, values.pageSize),
  filterCenters({ values, body }) {
    const found = circlesFor(body['gender'], body['wordsearch'], body['memorizationTime']);
    return page(found, values.pageIndex, values.pageSize);
  },
});

/** An empty list stands for a choice that was not made. */
const chosen = (choice: unknown, value: unknown) => !String(choice ?? '') || String(choice) === String(value);

const fatwaController = controller(FatwaArchiveClient, {
  getAllFatwaArchive: ({ values }) =>
    page(
      fatwas.map(({ entry }) => entry),
      values.pageIndex,
      values.pageSize,
    ),
  filterFridayKhotba({ values, body }) {
    const found = fatwas.filter(
      ({ category, subCategory, texts }) =>
        chosen(body['classification'], category.value) &&
        chosen(body['minorClassification'], subCategory.value) &&
        holds(body['wordSearch'], ...texts),
    );
    const entries = found.map(({ entry }) => entry);
    return page(entries, values.pageIndex, values.pageSize);
  },
  getElectronicPublicationById: ({ values }) => fatwas.find(({ entry }) => entry.id === values.id)?.entry,
});

/** What anybody may read: directories and publications. */
export const informativeControllers = [mosqueController, centersController, circlesController, fatwaController];
