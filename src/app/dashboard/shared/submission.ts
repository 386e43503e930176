import { inject } from '@angular/core';
import { OptionItem, RequestSummary } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { RETURNED_FOR_CORRECTION } from '../../common/request-status';

/** What the lists know of a submitted request or ticket. */
export interface Submission {
  statusReason?: OptionItem;
  requestNumber?: string;
  submissionDate?: Date;
  serviceName?: string;
  itemUrl?: string;
}

/** The person is to correct it, to report about it, or to add his residence permit. */
const USER_ACTION_STATUSES = [RETURNED_FOR_CORRECTION, '266990010', '266990011'];
/** While these are under execution, a report or a signed contract is due. All others are in the department's hands then. */
const SERVICES_COMPLETED_BY_USER = [
  'request-to-hold-a-charitable-event',
  'masjid-worker-contracts-new-contract',
  'request-for-disbursement-of-zakat-and-charity-funds',
];
const UNDER_EXECUTION = '266990005';
/** The back office keeps tents and distributed meals as one service, whose requests have a form for each kind. */
const TENT_AND_MEALS = '378c3b99-a18a-ec11-b811-00155d01957a';
const MEALS = '266990001';

/** Whether it waits for the person, not for the department. */
export function needsUserAction({ statusReason, itemUrl = '' }: Submission): boolean {
  const status = String(statusReason?.value);
  const isUserCompletingService = status === UNDER_EXECUTION && SERVICES_COMPLETED_BY_USER.includes(itemUrl);
  return isUserCompletingService || USER_ACTION_STATUSES.includes(status);
}

/** The address of a submitted form: to correct it when the department has sent it back, else only to read it. */
function getFormUrl(serviceUrl: string, { requestNumber, statusReason }: Submission): string {
  const isReturned = String(statusReason?.value) === RETURNED_FOR_CORRECTION;
  return `${serviceUrl}/${encodeURIComponent(requestNumber!)}/${isReturned ? 'update' : 'preview'}`;
}

export const getRequestUrl = (request: RequestSummary) =>
  getFormUrl(`/auth/dashboard/${getFormName(request)}`, request);

function getFormName({ requestType, requestTypes, itemUrl }: RequestSummary): string | undefined {
  if (requestType?.value !== TENT_AND_MEALS) return itemUrl;
  return String(requestTypes) === MEALS ? 'meals-distribution' : 'request-to-issue-a-tent-permit';
}

export const getTicketUrl = (ticket: Submission) => getFormUrl(`/${ticket.itemUrl}`, ticket);

/** What a tap on a submission does. */
export function createOpenHandler<T>(getUrl: (submission: T) => string) {
  const commonService = inject(CommonService);
  return (submission: T) => void commonService.openNextPage(getUrl(submission));
}
