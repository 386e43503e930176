import { Injectable } from '@angular/core';
import { client, code, get, list, post, record, text } from './core';
import { CreateResult, SubmittedRequestsPage } from './shared';

/** A service whose requests visitors can find with their phone number, without signing in. */
export class AnonymousRequestItem extends record({
  value: code(),
  label: text(),
  requestEntityName: text(),
}) {}

/** API client with which visitors find their requests. They confirm their phone number with a one-time code. */
@Injectable({ providedIn: 'root' })
export class AnonymousRequestClient extends client({
  getSubRequestsOption: get('/anonymousrequest/getsubrequestsoption', list(AnonymousRequestItem)),
  getSubmittedServices: post('/anonymousrequest/getsubmittedservices', SubmittedRequestsPage),
  createOTP: post('/anonymousrequest/createotp', CreateResult),
}) {}
