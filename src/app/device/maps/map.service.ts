import { Injectable } from '@angular/core';
import { DevicePosition } from '../position.service';
import { GoogleMapService } from './google-map.service';
import { usesGoogleMaps } from './google-maps';
import { LocalMapService } from './local-map.service';

export interface PlaceSuggestion {
  address: string;
  /** Where the place is; nothing for a place without a position. */
  loadPosition(): Promise<DevicePosition | undefined>;
}

/** Finds places by their names, and names by their places. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (usesGoogleMaps() ? new GoogleMapService() : new LocalMapService()),
})
export abstract class MapService {
  abstract loadSuggestions(text: string): Promise<PlaceSuggestion[]>;
  abstract loadAddress(position: DevicePosition): Promise<string | undefined>;
}
