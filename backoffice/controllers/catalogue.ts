/*
 * Connects three API clients to the catalogue data. The handlers take an ID, a target or a search
 * text from the call, pass it to the catalogue lookups and keep no state of their own.
 */
import { RequestTargetsClient } from '../../src/app/api/request-targets';
import { RequestsClient } from '../../src/app/api/requests';
import { SubRequestsClient } from '../../src/app/api/sub-requests';
import { createController } from '../controller';
import { audiences, cardsOf, getTerms, groupsOf, searchServices, serviceCards } from '../data/catalogue';

export const requestTargetsController = createController(RequestTargetsClient, { getRequestTargets: () => audiences });

export const requestsController = createController(RequestsClient, {
  getRequests: ({ params }) => groupsOf(params.target),
  getTermsAndConditions: ({ params }) => getTerms(params.itemId),
});

export const subRequestsController = createController(SubRequestsClient, {
  getRequests: ({ params }) => cardsOf(params.itemId),
  filterSubRequests: ({ body }) => searchServices(body['itemId'], String(body['wordSearch'] ?? '')),
  // The ID is converted because `===` would not match text with a number. An unknown ID gives an
  // empty object.
  getSubRequestsByItemId: ({ params }) => serviceCards.find(({ itemId }) => itemId === Number(params.itemId)) ?? {},
});
