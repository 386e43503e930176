import { MosqueClient } from '../../src/app/api/mosque';
import { controller } from '../call';
import { mosques, regions } from '../data/mosques';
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

export const mosqueController = controller(MosqueClient, {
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
