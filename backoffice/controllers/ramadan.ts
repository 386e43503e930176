import { noonOf } from '../../src/app/api/core/clock';
import { MediaClient } from '../../src/app/api/media';
import { RamadanEventsClient } from '../../src/app/api/ramadan-events';
import { RamadanKarsaReadersClient } from '../../src/app/api/ramadan-karsa-readers';
import { controller, type Call } from '../call';
import {
  eventCategories,
  eventGroup,
  events,
  media,
  mosqueCategories,
  reciterMosques,
  sessions,
  type RamadanEvent,
} from '../data/ramadan';
import { page } from '../requests';

const listed = <T>(found: T[], { pageIndex, pageSize }: Call['body']) => page(found, pageIndex, pageSize);
const entries = (found: RamadanEvent[], body: Call['body']) =>
  listed(
    found.map(({ entry }) => entry),
    body,
  );

const eventsController = controller(RamadanEventsClient, {
  getEventCategory: () => eventCategories,
  getSubEventCategoryDetailsByCategoryDetailsId: ({ values }) => eventGroup(values.categoryDetailsId),
  getEventBySubDetailsCategoryAndDetailsCategory: ({ office, body }) =>
    entries(
      events(office.now).filter(
        ({ group, subCategory }) =>
          group === body['categoryDetailsId'] &&
          [null, undefined, subCategory].includes(body['subCategoryDetailsId'] as string),
      ),
      body,
    ),
  getEventByCategoryAndDate: ({ office, body }) => {
    const day = noonOf(String(body['eventDate']));
    return entries(
      events(office.now).filter(({ date }) => +date === +day),
      body,
    );
  },
  getEventById: ({ office, values }) => events(office.now).find(({ entry }) => entry.id === values.number)?.entry,
});

const mediaController = controller(MediaClient, {
  getMediaByType: ({ body }) =>
    listed(
      media.filter(({ type }) => String((type as { value: unknown }).value) === String(body['type'])),
      body,
    ),
  getMediaById: ({ values }) => media.find(({ id }) => id === values.number),
});

const readersController = controller(RamadanKarsaReadersClient, {
  getMosquesCategory: () => mosqueCategories,
  getMosques: ({ body }) =>
    listed(
      reciterMosques.filter(({ category }) => String(category) === body['category']).map(({ entry }) => entry),
      body,
    ),
  getKarsaReadersByMosqueOrReaders: ({ office, body }) => listed(sessions(String(body['mosque']), office.now), body),
});

/** The programme of the Ramadan companion. */
export const ramadanControllers = [eventsController, mediaController, readersController];
