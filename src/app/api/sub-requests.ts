import { Injectable } from '@angular/core';
import { client, code, get, id, list, number, post, record, text } from './core';

/** Service in the catalogue with its description. The texts contain HTML. */
export class SubRequestsRecord extends record({
  itemId: number(),
  id: id(),
  name: text(),
  /** Name of the route that opens the form. */
  itemUrl: text(),
  purposeOfTheRequest: text(),
  proceduresToObtainTheRequest: text(),
  partnersInProvidingTheRequest: text(),
  languageAvailableToProvideTheRequest: text(),
  groupsBenefitingFromTheRequest: text(),
  formsAndDocumentsNeeded: text(),
  feesOfTheRequest: text(),
  executingParty: text(),
  channelsToObtainTheRequest: text(),
  timeNeededToObtainTheService: text(),
  /** Number of the service group. */
  parentId: number(),
}) {}

export class SubRequestsFilter extends record({
  /** Number of the audience. */
  itemId: code(),
  wordSearch: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class SubRequestsClient extends client({
  /** Loads the services of a service group. */
  getRequests: get('/subrequests/{itemId}', list(SubRequestsRecord)),
  filterSubRequests: post('/subrequests/filtersubrequests', list(SubRequestsRecord), { body: SubRequestsFilter }),
  getSubRequestsByItemId: get('/subrequests/getsubrequestsbyitemid/{itemId}', SubRequestsRecord),
}) {}
