import { Injectable } from '@angular/core';
import { client, date, flag, get, id, list, number, plain, record, text, values } from './core';

/** A group of services of one audience. */
export class RequestsItem extends record({
  itemId: number(),
  itemUrl: text(),
  id: id(),
  name: text(),
  imageTitle: text(),
  /** A path below the API. */
  imageUrl: text(),
  isPublished: flag(),
  previousServiceId: plain(),
  createOn: date(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestsClient extends client({
  getRequests: get('/requests/{target}', list(RequestsItem)),
  getTermsAndConditions: get('/requests/termsandconditions/{target}/{itemId}', values<string>(), {
    query: ['serviceCard'],
    isCacheable: true,
  }),
}) {}
