import { Injectable } from '@angular/core';
import { client, get, post, record } from './core';
import { cancellation, CreateResult, storedCancellation } from './shared';

export class CancelIslamicInstitutionEventRequest extends record(cancellation()) {}

export class CancelIslamicInstitutionEventRequestDetail extends record(storedCancellation()) {}

@Injectable({ providedIn: 'root' })
export class CancelIslamicInstitutionEventClient extends client({
  getRequest: get('/cancelislamicinstitutionevent/{number}/{type}', CancelIslamicInstitutionEventRequestDetail),
  cancelRequest: post('/cancelislamicinstitutionevent', CreateResult, { body: CancelIslamicInstitutionEventRequest }),
}) {}
