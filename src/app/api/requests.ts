import { Injectable } from '@angular/core';
import { client, date, flag, get, id, list, number, plain, record, text, values } from './core';

/** A group of services in the catalogue, for one target group such as charities. */
export class RequestsItem extends record({
  itemId: number(),
  itemUrl: text(),
  id: id(),
  name: text(),
  imageTitle: text(),
  /** The path of the image. It is relative to the root URL of the API. */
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
