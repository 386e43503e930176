import { Injectable } from '@angular/core';
import { client, get, id, list, number, record, text } from './core';

/** A target group of the service catalogue, for example individuals or charities. */
export class RequestTargetsItem extends record({
  id: id(),
  name: text(),
  itemId: number(),
  description: text(),
  itemUrl: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestTargetsClient extends client({
  getRequestTargets: get('/requesttargets/all', list(RequestTargetsItem)),
}) {}
