import { DevicePosition } from '../position.service';
import { loadMapLibrary } from './google-maps';
import type { MapService, PlaceSuggestion } from './map.service';

export class GoogleMapService implements MapService {
  async loadSuggestions(input: string): Promise<PlaceSuggestion[]> {
    const { AutocompleteSuggestion } = await loadMapLibrary('places');
    const { suggestions } = await AutocompleteSuggestion.fetchAutocompleteSuggestions({
      input,
      includedRegionCodes: ['ae'],
    });
    return suggestions.flatMap(({ placePrediction }) =>
      placePrediction
        ? {
            address: placePrediction.text.text,
            loadPosition: async () => {
              const { place } = await placePrediction.toPlace().fetchFields({ fields: ['location'] });
              return place.location ? { latitude: place.location.lat(), longitude: place.location.lng() } : undefined;
            },
          }
        : [],
    );
  }

  async loadAddress({ latitude, longitude }: DevicePosition): Promise<string | undefined> {
    const { Geocoder } = await loadMapLibrary('geocoding');
    const { results } = await new Geocoder().geocode({ location: { lat: latitude, lng: longitude } });
    return results[0]?.formatted_address;
  }
}
