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

/** Loads the position of the phone: the exact one, unless the user has allowed only an approximate position. */
async function getNativePosition() {
  const { Geolocation } = await import('@capacitor/geolocation');
  const { location: exactPermission, coarseLocation: approximatePermission } = await Geolocation.checkPermissions();
  const isOnlyApproximateAllowed = approximatePermission === 'granted' && exactPermission !== 'granted';
  // With high accuracy, Android would ask such a user for the exact position again at every call.
  return Geolocation.getCurrentPosition({ enableHighAccuracy: !isOnlyApproximateAllowed });
}

const getBrowserPosition = () =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, { enableHighAccuracy: true }),
  );
