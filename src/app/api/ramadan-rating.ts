import { Injectable } from '@angular/core';
import { client, id, number, post, record, text } from './core';
import { CreateResult } from './shared';

/** Stars for the app (both texts empty), for an event ("qz_event") or for a reader's session ("qz_readersession"). */
export class RatingRequest extends record({ entityName: text(), entityId: id(), rating: number() }) {}

@Injectable({ providedIn: 'root' })
export class RamadanRatingClient extends client({
  createOrModifyOrRenewRequest: post('/ramadanrating/create', CreateResult, { body: RatingRequest }),
}) {}
