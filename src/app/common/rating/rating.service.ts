import { inject, Injectable } from '@angular/core';
import { RamadanRatingClient, RatingRequest } from '../../api/ramadan-rating';
import { CommonService } from '../common.service';

@Injectable({ providedIn: 'root' })
export class RatingService {
  private readonly client = inject(RamadanRatingClient);
  private readonly commonService = inject(CommonService);

  /**
   * Submits the user's rating of an event or other Ramadan content. Without `entityName` and `entityId`, the rating is
   * for the whole Ramadan mode.
   */
  submitRating(rating: number, entityName = '', entityId = ''): Promise<unknown> {
    const request = new RatingRequest({ entityName, entityId, rating });
    return this.commonService.send(this.client.createOrModifyOrRenewRequest(request));
  }
}
