import { Injectable } from '@angular/core';
import { DevicePosition } from '../position.service';
import { GoogleMapService } from './google-map.service';
import { hasMapKey } from './google-maps';
import { KnownPlacesService } from './known-places.service';

export interface PlaceSuggestion {
  address: string;
  /** Loads the position of the place. Resolves to undefined if the place has none. */
  loadPosition(): Promise<DevicePosition | undefined>;
}

/** Finds places for a search text, and the address of a position. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (hasMapKey() ? new GoogleMapService() : new KnownPlacesService()),
})
export abstract class MapService {
  abstract loadPlaceSuggestions(text: string): Promise<PlaceSuggestion[]>;
  abstract loadAddress(position: DevicePosition): Promise<string | undefined>;
}
