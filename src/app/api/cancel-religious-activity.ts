import { Injectable } from '@angular/core';
import { client, get, post, record } from './core';
import { cancellation, CreateResult, storedCancellation } from './shared';

export class CancelReligiousActivityRequest extends record(cancellation()) {}

export class CancelReligiousActivityRequestDetail extends record(storedCancellation()) {}

@Injectable({ providedIn: 'root' })
export class CancelReligiousActivityClient extends client({
  getRequest: get('/cancelreligiousactivity/{number}/{type}', CancelReligiousActivityRequestDetail),
  cancelRequest: post('/cancelreligiousactivity', CreateResult, { body: CancelReligiousActivityRequest }),
}) {}
