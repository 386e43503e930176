import { Injectable } from '@angular/core';
import { client, id, number, post, record, text } from './core';
import { CreateResult } from './shared';

/**
 * Rating in stars. `entityName` is "qz_event" for an event, "qz_readersession" for a recital, and empty for the app
 * itself.
 */
export class RatingRequest extends record({ entityName: text(), entityId: id(), rating: number() }) {}

@Injectable({ providedIn: 'root' })
export class RamadanRatingClient extends client({
  createOrModifyOrRenewRequest: post('/ramadanrating/create', CreateResult, { body: RatingRequest }),
}) {}
