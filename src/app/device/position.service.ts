import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

export interface DevicePosition {
  latitude: number;
  longitude: number;
}

/** Creates a position from two coordinates. Returns undefined if one of them is missing or not a number. */
export function toPosition(latitude: unknown, longitude: unknown): DevicePosition | undefined {
  const position = { latitude: Number(latitude), longitude: Number(longitude) };
  return position.latitude && position.longitude ? position : undefined;
}

@Injectable({ providedIn: 'root' })
export class PositionService {
  /**
   * Loads the current position. Rejects if the location service is off, if the user denies the permission, or after ten
   * seconds.
   */
  async getCurrentPosition(): Promise<DevicePosition> {
    const options = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 3_600 };
    const { coords } = await (Capacitor.isNativePlatform() ? getNativePosition(options) : getBrowserPosition(options));
    return { latitude: coords.latitude, longitude: coords.longitude };
  }

  /** Whether the user has already allowed the app to read the position. If not, `getCurrentPosition()` asks them. */
  async hasLocationPermission(): Promise<boolean> {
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
  // If the user has allowed only an approximate position, Android asks for permission at every call with high accuracy.
  const isExactPositionAllowed = permissions?.location === permissions?.coarseLocation;
  return Geolocation.getCurrentPosition({ ...options, enableHighAccuracy: isExactPositionAllowed });
}

const getBrowserPosition = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  );
