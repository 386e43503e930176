/*
 * Answers place searches and address lookups with Google's libraries, each loaded on demand
 * through `loadMapLibrary`. A search returns only texts at first; the position of a place is
 * requested when the caller runs its `loadPosition`. Errors of Google's calls reach the caller.
 */
import { DevicePosition } from '../position.service';
import { loadMapLibrary } from './google-maps';
import type { MapService, PlaceSuggestion } from './map.service';

export class GoogleMapService implements MapService {
  async loadPlaceSuggestions(searchText: string): Promise<PlaceSuggestion[]> {
    const { AutocompleteSuggestion } = await loadMapLibrary('places');
    const request = { input: searchText, includedRegionCodes: ['ae'] };
    const { suggestions } = await AutocompleteSuggestion.fetchAutocompleteSuggestions(request);
    const places = suggestions.map(({ placePrediction }) => placePrediction).filter((place) => !!place);
    return places.map((place) => ({ address: place.text.text, loadPosition: () => loadPlacePosition(place) }));
  }

  async loadAddress({ latitude, longitude }: DevicePosition): Promise<string | undefined> {
    const { Geocoder } = await loadMapLibrary('geocoding');
    const { results } = await new Geocoder().geocode({ location: { lat: latitude, lng: longitude } });
    // Without any result, the optional chaining gives `undefined` instead of an error.
    return results[0]?.formatted_address;
  }
}

async function loadPlacePosition(prediction: google.maps.places.PlacePrediction): Promise<DevicePosition | undefined> {
  // A prediction has no coordinates, so this second request fetches them, limited to the one field
  // that is used.
  const { place } = await prediction.toPlace().fetchFields({ fields: ['location'] });
  if (!place.location) return undefined;
  return { latitude: place.location.lat(), longitude: place.location.lng() };
}
