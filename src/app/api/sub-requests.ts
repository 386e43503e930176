import { Injectable } from '@angular/core';
import { client, code, get, id, list, number, post, record, text } from './core';

/** The description of a service in the catalogue. Its texts contain HTML. */
export class SubRequestsRecord extends record({
  itemId: number(),
  id: id(),
  name: text(),
  /** The name of the Angular route that opens the request form. */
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
  /** The ID of the group to which the service belongs. */
  parentId: number(),
}) {}

export class SubRequestsFilter extends record({
  /** The ID of the target group in whose services the user searches. */
  itemId: code(),
  wordSearch: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class SubRequestsClient extends client({
  /** Loads the services of a group in the catalogue. */
  getRequests: get('/subrequests/{itemId}', list(SubRequestsRecord)),
  filterSubRequests: post('/subrequests/filtersubrequests', list(SubRequestsRecord), { body: SubRequestsFilter }),
  getSubRequestsByItemId: get('/subrequests/getsubrequestsbyitemid/{itemId}', SubRequestsRecord),
}) {}
