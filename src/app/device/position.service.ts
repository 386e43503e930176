import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

export interface DevicePosition {
  latitude: number;
  longitude: number;
}

/** The position at two co-ordinates; nothing when one of them is missing or no number. */
export function positionAt(latitude: unknown, longitude: unknown): DevicePosition | undefined {
  const position = { latitude: Number(latitude), longitude: Number(longitude) };
  return position.latitude && position.longitude ? position : undefined;
}

@Injectable({ providedIn: 'root' })
export class PositionService {
  /** A new fix; fails when the service is off, when the user refuses it, and after ten seconds of silence. */
  async current(): Promise<DevicePosition> {
    const options = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 3_600 };
    const { coords } = await (Capacitor.isNativePlatform() ? askPhone(options) : askBrowser(options));
    return { latitude: coords.latitude, longitude: coords.longitude };
  }
}

const askPhone = async (options: PositionOptions) =>
  (await import('@capacitor/geolocation')).Geolocation.getCurrentPosition(options);

const askBrowser = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((found, failed) => navigator.geolocation.getCurrentPosition(found, failed, options));
