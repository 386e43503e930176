import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defer, filter, merge, Observable, of, startWith, switchMap, timeout } from 'rxjs';
import { MosqueRecord } from '../api/mosque';
import { CommonService } from '../common/common.service';
import { PlatformService } from '../device/platform.service';
import { DevicePosition, positionAt, PositionService } from '../device/position.service';

const PATIENCE = 10_000;

/** Where the device is, and how far the mosques are from it. */
@Injectable({ providedIn: 'root' })
export class LocationDataService {
  private readonly platform = inject(PlatformService);
  private readonly position = inject(PositionService);
  private readonly commonService = inject(CommonService);
  private readonly translate = inject(TranslateService);

  private known?: DevicePosition;
  /** The person has heard that there is no position. */
  private isTold = false;
  /** So many fixes are on their way. What the phone asks the person for one takes the app away from him, and back. */
  private awaited = 0;
  /** A new position. Where there is none, the person hears so once, and the known one serves. */
  private readonly fix = defer(() => this.renew()).pipe(
    timeout(PATIENCE),
    catchError(() => {
      if (!this.isTold)
        this.commonService.showMessageBar(this.translate.instant('forms.notifications.submit.enableLocation'));
      this.isTold = true;
      return of(this.known);
    }),
  );

  /** The same, unless the phone had to ask the person for it first. */
  private readonly quietFix = defer(() => this.position.isAllowed()).pipe(
    filter(Boolean),
    switchMap(() => this.fix),
  );

  /**
   * The known position at first, then the new one, and another whenever the person comes back. Whoever has pressed a button
   * for it waits for the new one, and hears again when there is none. Nobody else is asked for it twice.
   */
  getCurrentCoordinates({ pressed = false } = {}): Observable<DevicePosition | undefined> {
    return defer(() => {
      if (pressed) {
        this.isTold = false;
        return this.fix;
      }
      const returns = this.platform.resume.pipe(filter(() => !this.awaited));
      const fixes = merge(this.isTold ? this.quietFix : this.fix, returns.pipe(switchMap(() => this.quietFix)));
      return this.known || this.isTold ? fixes.pipe(startWith(this.known)) : fixes;
    });
  }

  /** How far a mosque is from a position; nothing when one of the two is not known. */
  distanceText(mosque: MosqueRecord, from?: DevicePosition): string | undefined {
    return from && placeOf(mosque) && `${this.distance(mosque, from).toFixed(1)}\u00a0km`;
  }

  /** Of several mosques equally near the last one. */
  nearest(mosques: MosqueRecord[], from: DevicePosition): MosqueRecord | undefined {
    const nearer = (one: MosqueRecord, other: MosqueRecord) => this.distance(one, from) < this.distance(other, from);
    const located = mosques.filter(placeOf);
    return located.reduce((nearest, next) => (nearer(nearest, next) ? nearest : next), located[0]);
  }

  private distance(mosque: MosqueRecord, from: DevicePosition): number {
    const to = placeOf(mosque)!;
    return this.commonService.distance(to.latitude, to.longitude, from.latitude, from.longitude, 'K');
  }

  private async renew() {
    this.awaited++;
    try {
      this.known = await this.position.current();
      this.isTold = false;
      return this.known;
    } finally {
      this.awaited--;
    }
  }
}

export const placeOf = ({ rowcoordinates, lengthcoordinates }: MosqueRecord) =>
  positionAt(rowcoordinates, lengthcoordinates);
