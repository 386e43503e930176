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
  /** The documents of the organisation, by document type. Its picture has the type "attachapicture". */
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
  /**
   * The type of the organisation: 266990000 is a charity, 266990001 an Islamic centre, 266990002 a Quran memorization
   * centre.
   */
  organizationType: number(),
}) {}

@Injectable({ providedIn: 'root' })
export class MemorizationCentersAndIslamicInstitutionsClient extends client({
  /** Loads all organisations of one type, for example all charities. */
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
