import { Injectable } from '@angular/core';
import { client, code, get, number, post, record, text } from './core';
import { option, pagedListProperties, pageQuery } from './shared';

/** Group that meets to memorize the Quran. */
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
  /** 1 for male groups, 2 for female groups. */
  gender: number(),
  memorizationTime: code(),
  wordsearch: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class TolvaneCentersForQuranMemorizationClient extends client({
  /** Loads the groups for one gender. */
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
