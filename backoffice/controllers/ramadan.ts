/*
 * Answers calls for Ramadan events, media and Quran reciters. Events and recitals are requested
 * again for each call with the back office's `currentTime`, while media and mosques are imported
 * lists. Event handlers filter on fields beside the `record`, such as group and date, and
 * `paginateEvents` then sends only the records.
 */
import { toUaeNoon } from '../../src/app/api/core/uae-time';
import { MediaClient } from '../../src/app/api/media';
import { RamadanEventsClient } from '../../src/app/api/ramadan-events';
import { RamadanKarsaReadersClient } from '../../src/app/api/ramadan-karsa-readers';
import { createController, type ApiCall } from '../controller';
import {
  eventCategories,
  getEventGroup,
  getEvents,
  getRecitals,
  media,
  mosqueCategories,
  reciterMosques,
  type RamadanEvent,
} from '../data/ramadan';
import { paginateAsOnlyPage } from '../requests';

/**
 * The page index and size come from the request body here, not from the path.
 */
const paginateItems = <T>(found: T[], { pageIndex, pageSize }: ApiCall['body']) =>
  paginateAsOnlyPage(found, pageIndex, pageSize);
const paginateEvents = (found: RamadanEvent[], body: ApiCall['body']) =>
  paginateItems(
    found.map(({ record }) => record),
    body,
  );

const eventsController = createController(RamadanEventsClient, {
  getEventCategory: () => eventCategories,
  getSubEventCategoryDetailsByCategoryDetailsId: ({ params }) => getEventGroup(params.categoryDetailsId),
  getEventBySubDetailsCategoryAndDetailsCategory({ backOffice, body }) {
    const { categoryDetailsId: selectedGroup, subCategoryDetailsId: selectedSubCategory } = body;
    const eventsOfGroup = getEvents(backOffice.currentTime).filter(({ group }) => group === selectedGroup);
    // Only undefined and null mean that no subcategory is selected. A value such as 0 still
    // filters, which a plain truthiness check would break.
    const isFiltered = selectedSubCategory !== undefined && selectedSubCategory !== null;
    if (!isFiltered) return paginateEvents(eventsOfGroup, body);
    const eventsOfSubCategory = eventsOfGroup.filter(({ subCategory }) => subCategory === selectedSubCategory);
    return paginateEvents(eventsOfSubCategory, body);
  },
  getEventByCategoryAndDate({ backOffice, body }) {
    const selectedDate = toUaeNoon(String(body['eventDate']));
    // Dates are compared to the millisecond, so an event is found only if its date is exactly the
    // value that `toUaeNoon` gives for the selected day. An event without a date never matches.
    const events = getEvents(backOffice.currentTime).filter(({ date }) => date?.getTime() === selectedDate.getTime());
    return paginateEvents(events, body);
  },
  getEventById: ({ backOffice, params }) =>
    getEvents(backOffice.currentTime).find(({ record }) => record.id === params.number)?.record,
});

const mediaController = createController(MediaClient, {
  // Both types are converted to text, so a number in the data matches the same number sent as
  // text.
  getMediaByType: ({ body }) =>
    paginateItems(
      media.filter(({ type }) => String((type as { value: unknown }).value) === String(body['type'])),
      body,
    ),
  // The path parameter is called `number` but is compared with the ID.
  getMediaById: ({ params }) => media.find(({ id }) => id === params.number),
});

const readersController = createController(RamadanKarsaReadersClient, {
  getMosquesCategory: () => mosqueCategories,
  // Only the stored category is converted to text. The body must therefore send "3" and not the
  // number 3, which would match nothing.
  getMosques: ({ body }) =>
    paginateItems(
      reciterMosques.filter(({ category }) => String(category) === body['category']).map(({ record }) => record),
      body,
    ),
  getKarsaReadersByMosqueOrReaders: ({ backOffice, body }) =>
    paginateItems(getRecitals(String(body['mosque']), backOffice.currentTime), body),
});

/** The controllers of the Ramadan section: events, media and Quran reciters. */
export const ramadanControllers = [eventsController, mediaController, readersController];
