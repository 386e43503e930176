import { Injectable } from '@angular/core';
import { DevicePosition } from '../position.service';
import { GoogleMapService } from './google-map.service';
import { usesGoogleMaps } from './google-maps';
import { LocalMapService } from './local-map.service';

export interface PlaceSuggestion {
  address: string;
  /** Loads the position of the place. Resolves to undefined if the place has none. */
  loadPosition(): Promise<DevicePosition | undefined>;
}

/** Finds places for a search text, and the address of a position. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (usesGoogleMaps() ? new GoogleMapService() : new LocalMapService()),
})
export abstract class MapService {
  abstract loadPlaceSuggestions(text: string): Promise<PlaceSuggestion[]>;
  abstract loadAddress(position: DevicePosition): Promise<string | undefined>;
}
