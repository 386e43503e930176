import { Injectable } from '@angular/core';
import { client, get, post, record } from './core';
import { cancellationProperties, CreateResult, storedCancellationProperties } from './shared';

export class CancelReligiousActivityRequest extends record(cancellationProperties()) {}

export class CancelReligiousActivityRequestDetail extends record(storedCancellationProperties()) {}

@Injectable({ providedIn: 'root' })
export class CancelReligiousActivityClient extends client({
  getRequest: get('/cancelreligiousactivity/{number}/{type}', CancelReligiousActivityRequestDetail),
  cancelRequest: post('/cancelreligiousactivity', CreateResult, { body: CancelReligiousActivityRequest }),
}) {}
