import { Injectable } from '@angular/core';
import { client, get, id, number, plain, post, record, text } from './core';
import { documentMap, pagedListProperties, pageQuery } from './shared';

export class MemorizationCentersAndIslamicInstitutionsRecord extends record({
  id: id(),
  organizationName: text(),
  phone: text(),
  region: text(),
  email: text(),
  address: text(),
  descriptions: text(),
  donationurl: text(),
  services: plain(),
  /** The key "attachapicture" contains the picture. */
  documents: documentMap(),
  facebookUrl: text(),
  youTubeUrl: text(),
  twitterUrl: text(),
  activityType: text(),
  envoyNumber: text(),
  onlineURL: text(),
  charityType: text(),
  linkOfSpatialMap: text(),
  contactId: id(),
}) {}

export class MemorizationCentersAndIslamicInstitutionsPagedList extends record(
  pagedListProperties(() => MemorizationCentersAndIslamicInstitutionsRecord),
) {}

export class MemorizationCentersAndIslamicInstitutionsFilter extends record({
  organizationName: text(),
  /** 266990000 is a charity, 266990001 is an Islamic centre, 266990002 is a Quran memorization centre. */
  organizationType: number(),
}) {}

@Injectable({ providedIn: 'root' })
export class MemorizationCentersAndIslamicInstitutionsClient extends client({
  /** Loads all organisations of one type. */
  getRequest: get(
    '/memorizationcentersandislamicinstitutions/getcentersbyorganizationtype',
    MemorizationCentersAndIslamicInstitutionsPagedList,
    { query: ['organizationType'], optionalQuery: pageQuery },
  ),
  filterCenters: post(
    '/memorizationcentersandislamicinstitutions/filtercenters',
    MemorizationCentersAndIslamicInstitutionsPagedList,
    { optionalQuery: pageQuery },
  ),
  getCentersById: get(
    '/memorizationcentersandislamicinstitutions/getcentersbyid',
    MemorizationCentersAndIslamicInstitutionsRecord,
    { query: ['id'] },
  ),
}) {}
