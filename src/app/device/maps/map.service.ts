import { Injectable } from '@angular/core';
import { DevicePosition } from '../position.service';
import { GoogleMapService } from './google-map.service';
import { usesMapService } from './google-maps';
import { LocalMapService } from './local-map.service';

export interface Suggestion {
  address: string;
  /** Where the place is; nothing for a place without a position. */
  locate(): Promise<DevicePosition | undefined>;
}

/** Finds places by their names, and names by their places. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (usesMapService() ? new GoogleMapService() : new LocalMapService()),
})
export abstract class MapService {
  abstract suggest(text: string): Promise<Suggestion[]>;
  abstract addressAt(position: DevicePosition): Promise<string | undefined>;
}
