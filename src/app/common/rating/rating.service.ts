import { inject, Injectable } from '@angular/core';
import { RamadanRatingClient, RatingRequest } from '../../api/ramadan-rating';
import { CommonService } from '../common.service';

@Injectable({ providedIn: 'root' })
export class RatingService {
  private readonly client = inject(RamadanRatingClient);
  private readonly commonService = inject(CommonService);

  /** Submits a rating for a record, or for the Ramadan mode if no record is given. Errors are ignored. */
  rate(rating: number, entityName = '', entityId = ''): Promise<unknown> {
    const request = new RatingRequest({ entityName, entityId, rating });
    return this.commonService.send(this.client.createOrModifyOrRenewRequest(request));
  }
}
