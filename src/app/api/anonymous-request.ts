import { Injectable } from '@angular/core';
import { client, code, get, list, post, record, text } from './core';
import { CreateResult, SubmittedRequestsPage } from './shared';

/** Service whose requests can be looked up without signing in. */
export class AnonymousRequestItem extends record({
  value: code(),
  label: text(),
  requestEntityName: text(),
}) {}

/** Loads the requests of a mobile number for visitors, who confirm the number with a one-time code. */
@Injectable({ providedIn: 'root' })
export class AnonymousRequestClient extends client({
  getSubRequestsOption: get('/anonymousrequest/getsubrequestsoption', list(AnonymousRequestItem)),
  getSubmittedServices: post('/anonymousrequest/getsubmittedservices', SubmittedRequestsPage),
  createOTP: post('/anonymousrequest/createotp', CreateResult),
}) {}
