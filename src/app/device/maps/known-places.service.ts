import { containsWords, getSearchWords } from '../../common/input-normalization';
import { getAppLanguage } from '../../common/language.service';
import { DevicePosition } from '../position.service';
import type { MapService, PlaceSuggestion } from './map.service';
import type { KnownPlace } from './places';

const MAX_SUGGESTIONS = 5;

/** Finds places and addresses without Google Maps, in a list of a few dozen places. */
export class KnownPlacesService implements MapService {
  async loadPlaceSuggestions(searchText: string): Promise<PlaceSuggestion[]> {
    const { places } = await import('./places');
    const words = getSearchWords(searchText);
    return places
      .filter(({ en, ar }) => containsWords(en, words) || containsWords(ar, words))
      .slice(0, MAX_SUGGESTIONS)
      .map((place) => ({ address: getPlaceName(place), loadPosition: async () => place }));
  }

  /** Returns the name of the nearest known place. Distances in degrees are exact enough to find it. */
  async loadAddress(position: DevicePosition): Promise<string> {
    const { places } = await import('./places');
    const getDistance = (place: DevicePosition) =>
      Math.hypot(place.latitude - position.latitude, place.longitude - position.longitude);
    const [nearestPlace] = [...places].sort((one, other) => getDistance(one) - getDistance(other));
    return getPlaceName(nearestPlace);
  }
}

const getPlaceName = (place: KnownPlace) => place[getAppLanguage()];
