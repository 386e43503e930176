import { DevicePosition } from '../position.service';
import { mapLibrary } from './google-maps';
import type { MapService, Suggestion } from './map.service';

export class GoogleMapService implements MapService {
  async suggest(input: string): Promise<Suggestion[]> {
    const { AutocompleteSuggestion } = await mapLibrary('places');
    const { suggestions } = await AutocompleteSuggestion.fetchAutocompleteSuggestions({
      input,
      includedRegionCodes: ['ae'],
    });
    return suggestions.flatMap(({ placePrediction }) =>
      placePrediction
        ? {
            address: placePrediction.text.text,
            locate: async () => {
              const { place } = await placePrediction.toPlace().fetchFields({ fields: ['location'] });
              return place.location ? { latitude: place.location.lat(), longitude: place.location.lng() } : undefined;
            },
          }
        : [],
    );
  }

  async addressAt({ latitude, longitude }: DevicePosition): Promise<string | undefined> {
    const { Geocoder } = await mapLibrary('geocoding');
    const { results } = await new Geocoder().geocode({ location: { lat: latitude, lng: longitude } });
    return results[0]?.formatted_address;
  }
}
