/*
 * Answers searches and address lookups from a bundled list of places, which is imported when a
 * method first needs it. Suggestions keep the order of that list, and their positions are already
 * known, so `locate` needs no request.
 */
import { holdsWords, wordsOf } from '../../common/entries';
import { ownLanguage } from '../../common/language.service';
import { DevicePosition } from '../position.service';
import type { MapService, Suggestion } from './map.service';
import type { KnownPlace } from './places';

const MOST = 5;

/** Knows some dozen places: enough to fill the map fields of the app where there is no map service. */
export class LocalMapService implements MapService {
  async suggest(text: string): Promise<Suggestion[]> {
    const { places } = await import('./places');
    const words = wordsOf(text);
    return places
      .filter(({ en, ar }) => holdsWords(en, words) || holdsWords(ar, words))
      .slice(0, MOST)
      .map((place) => ({ address: nameOf(place), locate: async () => place }));
  }

  async addressAt(position: DevicePosition): Promise<string> {
    const { places } = await import('./places');
    const distance = (place: DevicePosition) =>
      Math.hypot(place.latitude - position.latitude, place.longitude - position.longitude);
    // On a tie the earlier place stays, and an empty list would throw, as `reduce` has no initial
    // value. A place 0.03 degrees north and 0.04 east is 0.05 away.
    return nameOf(places.reduce((nearest, place) => (distance(place) < distance(nearest) ? place : nearest)));
  }
}

const nameOf = (place: KnownPlace) => place[ownLanguage()];
