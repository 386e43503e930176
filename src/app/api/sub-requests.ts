import { Injectable } from '@angular/core';
import { client, code, get, id, list, number, post, record, text } from './core';

/** A service with its card, whose sections are rich text. */
export class SubRequestsRecord extends record({
  itemId: number(),
  id: id(),
  name: text(),
  /** The route name of the form. */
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
  /** The number of the service group. */
  parentId: number(),
}) {}

export class SubRequestsFilter extends record({
  /** The audience's number. */
  itemId: code(),
  wordSearch: text(),
}) {}

@Injectable({ providedIn: 'root' })
export class SubRequestsClient extends client({
  /** The services of a group. */
  getRequests: get('/subrequests/{itemId}', list(SubRequestsRecord)),
  filterSubRequests: post('/subrequests/filtersubrequests', list(SubRequestsRecord), { body: SubRequestsFilter }),
  getSubRequestsByItemId: get('/subrequests/getsubrequestsbyitemid/{itemId}', SubRequestsRecord),
}) {}
