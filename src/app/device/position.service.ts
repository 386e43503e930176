import { Injectable } from '@angular/core';

export interface DevicePosition {
  latitude: number;
  longitude: number;
}

@Injectable({ providedIn: 'root' })
export class PositionService {
  /** A new fix; fails when the service is off, when the user refuses it, and after ten seconds of silence. */
  async current(): Promise<DevicePosition> {
    const { Geolocation } = await import('@capacitor/geolocation');
    const options = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 3_600 };
    const { coords } = await Geolocation.getCurrentPosition(options);
    return { latitude: coords.latitude, longitude: coords.longitude };
  }
}
