import { Injectable } from '@angular/core';
import { client, id, number, post, record, text } from './core';
import { CreateResult } from './shared';

/**
 * A star rating. `entityName` is "qz_event" for an event, "qz_readersession" for a Quran recital, and empty for the
 * app.
 */
export class RatingRequest extends record({ entityName: text(), entityId: id(), rating: number() }) {}

@Injectable({ providedIn: 'root' })
export class RamadanRatingClient extends client({
  createOrModifyOrRenewRequest: post('/ramadanrating/create', CreateResult, { body: RatingRequest }),
}) {}
