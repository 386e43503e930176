import { RequestTargetsClient } from '../../src/app/api/request-targets';
import { RequestsClient } from '../../src/app/api/requests';
import { SubRequestsClient } from '../../src/app/api/sub-requests';
import { controller } from '../call';
import { audiences, cards, cardsOf, groupsOf, search, terms } from '../data/catalogue';

export const requestTargetsController = controller(RequestTargetsClient, { getRequestTargets: () => audiences });

export const requestsController = controller(RequestsClient, {
  getRequests: ({ values }) => groupsOf(values.target),
  getTermsAndConditions: ({ values }) => terms(values.itemId),
});

export const subRequestsController = controller(SubRequestsClient, {
  getRequests: ({ values }) => cardsOf(values.itemId),
  filterSubRequests: ({ body }) => search(body['itemId'], String(body['wordSearch'] ?? '')),
  getSubRequestsByItemId: ({ values }) => cards.find(({ itemId }) => itemId === Number(values.itemId)) ?? {},
});
