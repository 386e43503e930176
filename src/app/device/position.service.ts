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
  /** Loads the current position. Rejects if the location service is off or if the user denies the permission. */
  async getCurrentPosition(): Promise<DevicePosition> {
    const { coords } = await (Capacitor.isNativePlatform() ? getNativePosition() : getBrowserPosition());
    return { latitude: coords.latitude, longitude: coords.longitude };
  }
}

async function getNativePosition() {
  const { Geolocation } = await import('@capacitor/geolocation');
  const permissions = await Geolocation.checkPermissions();
  // If the user has allowed only an approximate position, Android asks for permission at every call with high accuracy.
  const isExactPositionAllowed = permissions.location === permissions.coarseLocation;
  return Geolocation.getCurrentPosition({ enableHighAccuracy: isExactPositionAllowed });
}

const getBrowserPosition = () =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, { enableHighAccuracy: true }),
  );
