import { Injectable } from '@angular/core';
import { client, code, get, list, post, record, text } from './core';
import { CreateResult, SubmittedRequestsPage } from './shared';

/** A service whose requests a visitor can look up. */
export class AnonymousRequestItem extends record({
  value: code(),
  label: text(),
  requestEntityName: text(),
}) {}

/** Lets a visitor see the requests filed under a mobile number, after a one-time code. */
@Injectable({ providedIn: 'root' })
export class AnonymousRequestClient extends client({
  getSubRequestsOption: get('/anonymousrequest/getsubrequestsoption', list(AnonymousRequestItem)),
  getSubmittedServices: post('/anonymousrequest/getsubmittedservices', SubmittedRequestsPage),
  createOTP: post('/anonymousrequest/createotp', CreateResult),
}) {}
