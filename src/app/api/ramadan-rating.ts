import { Injectable } from '@angular/core';
import { client, id, number, post, record, text } from './core';
import { CreateResult } from './shared';

/**
 * A rating with stars. `entityName` tells what the user has rated: "qz_event" an event, "qz_readersession" a recital,
 * and an empty text the app.
 */
export class RatingRequest extends record({ entityName: text(), entityId: id(), rating: number() }) {}

@Injectable({ providedIn: 'root' })
export class RamadanRatingClient extends client({
  createOrModifyOrRenewRequest: post('/ramadanrating/create', CreateResult, { body: RatingRequest }),
}) {}
