import { Injectable } from '@angular/core';
import { client, code, get, number, post, record, text } from './core';
import { option, pagedListProperties, pageQuery } from './shared';

/** A group of people who meet to memorize the Quran. */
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
  /** The gender of the members: 1 is male, 2 is female. */
  gender: number(),
  memorizationTime: code(),
  wordsearch: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class TolvaneCentersForQuranMemorizationClient extends client({
  /** Loads the groups that memorize the Quran, for men or for women. */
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
