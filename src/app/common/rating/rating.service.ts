import { inject, Injectable } from '@angular/core';
import { RamadanRatingClient, RatingRequest } from '../../api/ramadan-rating';
import { CommonService } from '../common.service';

@Injectable({ providedIn: 'root' })
export class RatingService {
  private readonly client = inject(RamadanRatingClient);
  private readonly commonService = inject(CommonService);

  /** Sends stars for a record or, without one, for the Ramadan companion. What becomes of them is not told. */
  rate(rating: number, entityName = '', entityId = ''): Promise<unknown> {
    const request = new RatingRequest({ entityName, entityId, rating });
    return this.commonService.send(this.client.createOrModifyOrRenewRequest(request));
  }
}
