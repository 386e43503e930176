import { Injectable } from '@angular/core';
import { client, date, flag, get, id, list, number, plain, record, text, values } from './core';

/** Group of services for one audience in the service catalogue. */
export class RequestsItem extends record({
  itemId: number(),
  itemUrl: text(),
  id: id(),
  name: text(),
  imageTitle: text(),
  /** Path of the image, relative to the API root. */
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
