import { inject, Injectable } from '@angular/core';
import { finalize } from 'rxjs';
import { RamadanRatingClient, RatingRequest } from '../../api/ramadan-rating';
import { CommonService } from '../common.service';

@Injectable({ providedIn: 'root' })
export class RatingService {
  private readonly client = inject(RamadanRatingClient);
  private readonly commonService = inject(CommonService);

  /** Sends stars for a record or, without one, for the Ramadan companion. What becomes of them is not told. */
  rate(rating: number, entityName = '', entityId = ''): Promise<void> {
    this.commonService.showLoader = true;
    return new Promise((resolve) => {
      const end = finalize(() => {
        this.commonService.showLoader = false;
        resolve();
      });
      this.client
        .createOrModifyOrRenewRequest(new RatingRequest({ entityName, entityId, rating }))
        .pipe(end)
        .subscribe({ error: () => undefined });
    });
  }
}
