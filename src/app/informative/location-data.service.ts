import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defer, filter, merge, Observable, of, startWith, switchMap, timeout } from 'rxjs';
import { MosqueRecord } from '../api/mosque';
import { CommonService } from '../common/common.service';
import { PlatformService } from '../device/platform.service';
import { DevicePosition, PositionService, toPosition } from '../device/position.service';

/** Longest time to wait for the position of the device, in milliseconds. */
const POSITION_TIMEOUT = 10_000;
const KILOMETRES = 'K';

/** Provides the position of the device and the distance to mosques. */
@Injectable({ providedIn: 'root' })
export class LocationDataService {
  private readonly platform = inject(PlatformService);
  private readonly position = inject(PositionService);
  private readonly commonService = inject(CommonService);
  private readonly translate = inject(TranslateService);

  private lastPosition?: DevicePosition;
  /** Whether the user has already seen the error message about a missing position. */
  private hasShownError = false;
  /** Number of position requests in progress. */
  private pendingCount = 0;
  /** Emits the current position of the device, or the last known position if the current one is unavailable. */
  private readonly newPosition = defer(() => this.requestDevicePosition()).pipe(
    timeout(POSITION_TIMEOUT),
    catchError(() => {
      if (!this.hasShownError) {
        this.hasShownError = true;
        this.commonService.showMessageBar(this.translate.instant('forms.notifications.submit.enableLocation'));
      }
      return of(this.lastPosition);
    }),
  );

  /** Emits the current position if the app already has the permission. Never opens the permission dialog. */
  private readonly newPositionIfAllowed = defer(() => this.position.hasLocationPermission()).pipe(
    filter(Boolean),
    switchMap(() => this.newPosition),
  );

  /**
   * Emits the position of the device, or `undefined` if it is unavailable. After a user action, emits only once;
   * otherwise, also emits later positions.
   */
  getCurrentCoordinates({ isUserAction = false } = {}): Observable<DevicePosition | undefined> {
    return defer(() => {
      if (isUserAction) {
        this.hasShownError = false;
        return this.newPosition;
      }
      return this.watchDevicePosition();
    });
  }

  /**
   * Emits the last known position, then the current one. Emits a new position each time the user returns to the app.
   */
  private watchDevicePosition(): Observable<DevicePosition | undefined> {
    // After an error, only a user action may open the permission dialog again.
    const positionNow = this.hasShownError ? this.newPositionIfAllowed : this.newPosition;
    // Ignores resume events during a position request, because the permission dialog triggers them, too.
    const positionsOnResume = this.platform.resumeEvents.pipe(
      filter(() => !this.pendingCount),
      switchMap(() => this.newPositionIfAllowed),
    );
    const newPositions = merge(positionNow, positionsOnResume);
    const hasPreviousResult = !!this.lastPosition || this.hasShownError;
    return hasPreviousResult ? newPositions.pipe(startWith(this.lastPosition)) : newPositions;
  }

  /**
   * Returns the distance to a mosque, such as "2.5 km", or `undefined` if the position of the user or the mosque is
   * unknown.
   */
  getDistanceText(mosque: MosqueRecord, userPosition?: DevicePosition): string | undefined {
    if (!userPosition || !getMosquePosition(mosque)) return undefined;
    return `${this.getDistanceInKilometres(mosque, userPosition).toFixed(1)}\u00a0km`;
  }

  /** Returns the nearest mosque. If several mosques are equally near, returns the last of them. */
  findNearestMosque(mosques: MosqueRecord[], userPosition: DevicePosition): MosqueRecord | undefined {
    let nearest: MosqueRecord | undefined;
    for (const mosque of mosques.filter(getMosquePosition)) {
      const isFarther =
        !!nearest &&
        this.getDistanceInKilometres(mosque, userPosition) > this.getDistanceInKilometres(nearest, userPosition);
      if (!isFarther) nearest = mosque;
    }
    return nearest;
  }

  private getDistanceInKilometres(mosque: MosqueRecord, userPosition: DevicePosition): number {
    const mosquePosition = getMosquePosition(mosque)!;
    return this.commonService.distance(
      mosquePosition.latitude,
      mosquePosition.longitude,
      userPosition.latitude,
      userPosition.longitude,
      KILOMETRES,
    );
  }

  /** Requests the position from the device and stores it as the last known position. */
  private async requestDevicePosition() {
    this.pendingCount++;
    try {
      this.lastPosition = await this.position.getCurrentPosition();
      this.hasShownError = false;
      return this.lastPosition;
    } finally {
      this.pendingCount--;
    }
  }
}

export const getMosquePosition = ({ rowcoordinates, lengthcoordinates }: MosqueRecord) =>
  toPosition(rowcoordinates, lengthcoordinates);
