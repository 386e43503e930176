import { Injectable } from '@angular/core';
import { client, get, post, record } from './core';
import { cancellationProperties, CreateResult, storedCancellationProperties } from './shared';

export class CancelIslamicInstitutionEventRequest extends record(cancellationProperties()) {}

export class CancelIslamicInstitutionEventRequestDetail extends record(storedCancellationProperties()) {}

@Injectable({ providedIn: 'root' })
export class CancelIslamicInstitutionEventClient extends client({
  getRequest: get('/cancelislamicinstitutionevent/{number}/{type}', CancelIslamicInstitutionEventRequestDetail),
  cancelRequest: post('/cancelislamicinstitutionevent', CreateResult, { body: CancelIslamicInstitutionEventRequest }),
}) {}
