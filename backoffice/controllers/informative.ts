import { MemorizationCentersAndIslamicInstitutionsClient } from '../../src/app/api/memorization-centers-and-islamic-institutions';
import { MosqueClient } from '../../src/app/api/mosque';
import { controller } from '../call';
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

/** What anybody may read: directories and publications. */
export const informativeControllers = [mosqueController, centersController];
