import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

export interface DevicePosition {
  latitude: number;
  longitude: number;
}

/** The position at two co-ordinates; nothing when one of them is missing or no number. */
export function toPosition(latitude: unknown, longitude: unknown): DevicePosition | undefined {
  const position = { latitude: Number(latitude), longitude: Number(longitude) };
  return position.latitude && position.longitude ? position : undefined;
}

@Injectable({ providedIn: 'root' })
export class PositionService {
  /** A new fix; fails when the service is off, when the user refuses it, and after ten seconds of silence. */
  async getCurrentPosition(): Promise<DevicePosition> {
    const options = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 3_600 };
    const { coords } = await (Capacitor.isNativePlatform() ? getNativePosition(options) : getBrowserPosition(options));
    return { latitude: coords.latitude, longitude: coords.longitude };
  }

  /** Whether the person has allowed it: otherwise a new fix asks him first. */
  async hasPermission(): Promise<boolean> {
    // The check fails on a phone while its location service is off.
    const permission = await getLocationPermission().catch(() => undefined);
    return permission === 'granted';
  }
}

async function getLocationPermission(): Promise<string | undefined> {
  if (Capacitor.isNativePlatform()) return (await getNativePermissions()).coarseLocation;
  const status = await navigator.permissions?.query({ name: 'geolocation' });
  return status?.state;
}

async function getNativePermissions() {
  const { Geolocation } = await import('@capacitor/geolocation');
  return Geolocation.checkPermissions();
}

async function getNativePosition(options: PositionOptions) {
  const { Geolocation } = await import('@capacitor/geolocation');
  const permissions = await getNativePermissions().catch(() => undefined);
  // whoever has allowed Android a rough position would be asked for the exact one each time
  const enableHighAccuracy = permissions?.location === permissions?.coarseLocation;
  return Geolocation.getCurrentPosition({ ...options, enableHighAccuracy });
}

const getBrowserPosition = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  );
