import { Injectable } from '@angular/core';
import { client, code, get, number, post, record, text } from './core';
import { option, pagedListProperties, pageQuery } from './shared';

/** One circle. */
export class TolvaneCentersForQuranMemorizationItem extends record({
  id: code(),
  centerName: text(),
  memorizationTime: option(),
  location: text(),
  region: option(),
  attendeesGender: option(),
}) {}

export class TolvaneCentersForQuranMemorizationPagedList extends record(
  pagedListProperties(() => TolvaneCentersForQuranMemorizationItem),
) {}

export class TolvaneCentersForQuranMemorizationFilter extends record({
  /** 1: male circles, 2: female circles. */
  gender: number(),
  memorizationTime: code(),
  wordsearch: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class TolvaneCentersForQuranMemorizationClient extends client({
  /** Lists the circles of one gender. */
  getRequest: get(
    '/tolvanecentersforquranmemorization/getcentersbygender',
    TolvaneCentersForQuranMemorizationPagedList,
    { query: ['gender'], optionalQuery: pageQuery },
  ),
  filterCenters: post(
    '/tolvanecentersforquranmemorization/filtertolvanecentersforquranmemorization',
    TolvaneCentersForQuranMemorizationPagedList,
    { optionalQuery: pageQuery },
  ),
}) {}
