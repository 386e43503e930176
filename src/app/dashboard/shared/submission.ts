import { inject } from '@angular/core';
import { OptionItem, RequestSummary } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { isReturned, RETURNED_FOR_CORRECTION } from '../../common/request-status';

/** A submitted service request or ticket in a list. */
export interface Submission {
  statusReason?: OptionItem;
  requestNumber?: string;
  submissionDate?: Date;
  serviceName?: string;
  itemUrl?: string;
}

/** Statuses in which the applicant has to correct the request, submit a report or add a residence permit. */
const USER_ACTION_STATUSES = [RETURNED_FOR_CORRECTION, '266990010', '266990011'];
/** Services whose applicants have to submit a report or a signed contract while the status is "under execution". */
const SERVICES_COMPLETED_BY_USER = [
  'request-to-hold-a-charitable-event',
  'masjid-worker-contracts-new-contract',
  'request-for-disbursement-of-zakat-and-charity-funds',
];
const UNDER_EXECUTION = '266990005';
/** ID of the service that has two forms: one for tents, and one for the distribution of meals. */
const TENT_AND_MEALS = '378c3b99-a18a-ec11-b811-00155d01957a';
const MEALS = '266990001';
const MEALS_FORM = 'meals-distribution';

/** Whether the department is waiting for the applicant, for example for a correction. */
export function needsUserAction({ statusReason, itemUrl = '' }: Submission): boolean {
  const status = String(statusReason?.value);
  const isUserCompletingService = status === UNDER_EXECUTION && SERVICES_COMPLETED_BY_USER.includes(itemUrl);
  return isUserCompletingService || USER_ACTION_STATUSES.includes(status);
}

/**
 * Returns the URL of a submitted form. The form is read-only, unless the department has sent it back for correction.
 */
function getFormUrl(serviceUrl: string, { requestNumber, statusReason }: Submission): string {
  return `${serviceUrl}/${encodeURIComponent(requestNumber!)}/${isReturned(statusReason) ? 'update' : 'preview'}`;
}

export const getRequestUrl = (request: RequestSummary) =>
  getFormUrl(`/auth/dashboard/${getFormName(request)}`, request);

function getFormName({ requestType, requestTypes, itemUrl }: RequestSummary): string | undefined {
  if (requestType?.value !== TENT_AND_MEALS) return itemUrl;
  return String(requestTypes) === MEALS ? MEALS_FORM : 'request-to-issue-a-tent-permit';
}

/**
 * Returns the URL of a request in the list of all requests. Unlike on the dashboard, a row with the URL of the form for
 * meals always opens this form.
 */
export const getListedRequestUrl = (request: RequestSummary) =>
  request.itemUrl === MEALS_FORM ? getFormUrl(`/auth/dashboard/${MEALS_FORM}`, request) : getRequestUrl(request);

export const getTicketUrl = (ticket: Submission) => getFormUrl(`/${ticket.itemUrl}`, ticket);

/** Returns a function that opens the page of a submitted request or ticket. `getUrl` returns the URL of this page. */
export function createOpenHandler<T>(getUrl: (submission: T) => string) {
  const commonService = inject(CommonService);
  return (submission: T) => void commonService.openNextPage(getUrl(submission));
}
