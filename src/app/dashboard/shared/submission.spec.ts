import { RequestSummary } from '../../api/shared';
import { getListedRequestUrl, getRequestUrl, needsUserAction } from './submission';

const TENT_AND_MEALS = { value: '378c3b99-a18a-ec11-b811-00155d01957a' };

it.each([
  [{ statusReason: { value: '266990000' } }, 'quran/copies/R-1/update'],
  [{ statusReason: { value: 266990000 } }, 'quran/copies/R-1/update'],
  [{ statusReason: { value: '1' } }, 'quran/copies/R-1/preview'],
  [{}, 'quran/copies/R-1/preview'],
  [{ requestType: TENT_AND_MEALS, requestTypes: 266990001 }, 'meals-distribution/R-1/preview'],
  [{ requestType: TENT_AND_MEALS }, 'request-to-issue-a-tent-permit/R-1/preview'],
  [{ requestNumber: '345/2012' }, 'quran/copies/345%2F2012/preview'],
])('getRequestUrl() for the request %j returns %s', (more, address) => {
  const request = new RequestSummary({ itemUrl: 'quran/copies', requestNumber: 'R-1', ...more });
  expect(getRequestUrl(request)).toBe(`/auth/dashboard/${address}`);
});

it.each([
  ['meals-distribution', 'meals-distribution'],
  ['other', 'request-to-issue-a-tent-permit'],
])('getListedRequestUrl() for a tent request with the URL %s returns the URL of %s', (itemUrl, form) => {
  const request = new RequestSummary({ itemUrl, requestNumber: 'R-1', requestType: TENT_AND_MEALS });
  expect(getListedRequestUrl(request)).toBe(`/auth/dashboard/${form}/R-1/preview`);
});

it.each([
  ['266990000', 'general-request', true],
  ['266990005', 'general-request', false],
  ['266990005', 'request-to-hold-a-charitable-event', true],
  ['266990004', 'request-to-hold-a-charitable-event', false],
])('needsUserAction() with the status %s and the service %s returns %s', (value, itemUrl, expected) => {
  expect(needsUserAction(new RequestSummary({ itemUrl, statusReason: { value } }))).toBe(expected);
});
