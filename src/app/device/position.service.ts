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

  /** Whether the person has allowed it: otherwise a new fix asks him first. */
  async isAllowed(): Promise<boolean> {
    const answer = Capacitor.isNativePlatform()
      ? readPermissions().then(({ coarseLocation }) => coarseLocation)
      : navigator.permissions?.query({ name: 'geolocation' }).then(({ state }) => state);
    // while the service is off, a phone does not tell
    return (await answer?.catch(() => undefined)) === 'granted';
  }
}

const readPermissions = async () => (await import('@capacitor/geolocation')).Geolocation.checkPermissions();

async function askPhone(options: PositionOptions) {
  const { Geolocation } = await import('@capacitor/geolocation');
  const allowed = await readPermissions().catch(() => undefined);
  // whoever has allowed Android a rough position would be asked for the exact one each time
  const enableHighAccuracy = allowed?.location === allowed?.coarseLocation;
  return Geolocation.getCurrentPosition({ ...options, enableHighAccuracy });
}

const askBrowser = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((found, failed) => navigator.geolocation.getCurrentPosition(found, failed, options));
