import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defer, filter, merge, Observable, of, startWith, switchMap, timeout } from 'rxjs';
import { MosqueRecord } from '../api/mosque';
import { CommonService } from '../common/common.service';
import { PlatformService } from '../device/platform.service';
import { DevicePosition, PositionService, toPosition } from '../device/position.service';

const POSITION_TIMEOUT = 10_000;

/** Where the device is, and how far the mosques are from it. */
@Injectable({ providedIn: 'root' })
export class LocationDataService {
  private readonly platform = inject(PlatformService);
  private readonly position = inject(PositionService);
  private readonly commonService = inject(CommonService);
  private readonly translate = inject(TranslateService);

  private lastPosition?: DevicePosition;
  /** The person has heard that there is no position. */
  private hasShownError = false;
  /** So many fixes are on their way. What the phone asks the person for one takes the app away from him, and back. */
  private pendingCount = 0;
  /** A new position. Where there is none, the person hears so once, and the known one serves. */
  private readonly newPosition = defer(() => this.updatePosition()).pipe(
    timeout(POSITION_TIMEOUT),
    catchError(() => {
      if (!this.hasShownError) {
        this.hasShownError = true;
        this.commonService.showMessageBar(this.translate.instant('forms.notifications.submit.enableLocation'));
      }
      return of(this.lastPosition);
    }),
  );

  /** The same, unless the phone had to ask the person for it first. */
  private readonly newPositionIfAllowed = defer(() => this.position.hasPermission()).pipe(
    filter(Boolean),
    switchMap(() => this.newPosition),
  );

  /**
   * The known position at first, then the new one, and another whenever the person comes back. Whoever has pressed a button
   * for it waits for the new one, and hears again when there is none. Nobody else is asked for it twice.
   */
  getCurrentCoordinates({ isUserAction = false } = {}): Observable<DevicePosition | undefined> {
    return defer(() => {
      if (isUserAction) {
        this.hasShownError = false;
        return this.newPosition;
      }
      return this.watchPosition();
    });
  }

  /** Emits the last known position first, then a new one now and whenever the user returns to the app. */
  private watchPosition(): Observable<DevicePosition | undefined> {
    const positionNow = this.hasShownError ? this.newPositionIfAllowed : this.newPosition;
    const positionsOnResume = this.platform.resume.pipe(
      filter(() => !this.pendingCount),
      switchMap(() => this.newPositionIfAllowed),
    );
    const newPositions = merge(positionNow, positionsOnResume);
    const hasPreviousResult = !!this.lastPosition || this.hasShownError;
    return hasPreviousResult ? newPositions.pipe(startWith(this.lastPosition)) : newPositions;
  }

  /** How far a mosque is from a position; nothing when one of the two is not known. */
  getDistanceText(mosque: MosqueRecord, from?: DevicePosition): string | undefined {
    if (!from || !getMosquePosition(mosque)) return undefined;
    return `${this.getDistance(mosque, from).toFixed(1)}\u00a0km`;
  }

  /** Of several mosques equally near the last one. */
  findNearest(mosques: MosqueRecord[], from: DevicePosition): MosqueRecord | undefined {
    let nearest: MosqueRecord | undefined;
    for (const mosque of mosques.filter(getMosquePosition)) {
      const isFarther = !!nearest && this.getDistance(mosque, from) > this.getDistance(nearest, from);
      if (!isFarther) nearest = mosque;
    }
    return nearest;
  }

  private getDistance(mosque: MosqueRecord, from: DevicePosition): number {
    const to = getMosquePosition(mosque)!;
    return this.commonService.distance(to.latitude, to.longitude, from.latitude, from.longitude, 'K');
  }

  private async updatePosition() {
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
