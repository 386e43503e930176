import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, from, timeout } from 'rxjs';
import { MosqueRecord } from '../api/mosque';
import { CommonService } from '../common/common.service';
import { DevicePosition, PositionService, toPosition } from '../device/position.service';

/** Longest time to wait for the position of the device, in milliseconds. */
const POSITION_TIMEOUT = 10_000;
const KILOMETRES = 'K';

/** Provides the position of the device and the distance to mosques. */
@Injectable({ providedIn: 'root' })
export class LocationDataService {
  private readonly positionService = inject(PositionService);
  private readonly commonService = inject(CommonService);

  /** The last known position of the device. */
  readonly position = signal<DevicePosition | undefined>(undefined);
  /** Whether the list of mosques has shown its error about a missing position. Later visits do not repeat it. */
  hasShownError = false;

  /**
   * Requests the position of the device. Resolves with the last known position if the device does not return a new one
   * in time.
   */
  async getCurrentCoordinates(): Promise<DevicePosition | undefined> {
    const request = this.updatePosition();
    await firstValueFrom(from(request).pipe(timeout(POSITION_TIMEOUT))).catch(() => undefined);
    return this.position();
  }

  private async updatePosition() {
    this.position.set(await this.positionService.getCurrentPosition());
  }

  /** Returns the distance to a mosque, such as "2.5 km", or `undefined` if one of the two positions is unknown. */
  getDistanceText(mosque: MosqueRecord): string | undefined {
    const userPosition = this.position();
    if (!userPosition || !getMosquePosition(mosque)) return undefined;
    return `${this.getDistanceInKilometres(mosque, userPosition).toFixed(1)}\u00a0km`;
  }

  /**
   * Returns the nearest mosque, or undefined if no mosque has a position. If several mosques are equally near, returns
   * the last of them.
   */
  findNearestMosque(mosques: MosqueRecord[], userPosition: DevicePosition): MosqueRecord | undefined {
    const mosquesOnMap = mosques.filter(getMosquePosition);
    const distances = mosquesOnMap.map((mosque) => this.getDistanceInKilometres(mosque, userPosition));
    const shortestDistance = Math.min(...distances);
    return mosquesOnMap[distances.lastIndexOf(shortestDistance)];
  }

  private getDistanceInKilometres(mosque: MosqueRecord, userPosition: DevicePosition): number {
    const { latitude, longitude } = getMosquePosition(mosque)!;
    return this.commonService.distance(latitude, longitude, userPosition.latitude, userPosition.longitude, KILOMETRES);
  }
}

export const getMosquePosition = ({ rowcoordinates, lengthcoordinates }: MosqueRecord) =>
  toPosition(rowcoordinates, lengthcoordinates);
