import { randomUUID } from 'node:crypto';
import { applicant } from '../src/app/api/shared';
import { contactOf, type Account, type AccountName } from './data/people';
import { permit } from './data/files';
import { certificate, type Documents } from './documents';
import { coded, identifier, t, type Text } from './text';

/** A kind of request, as the dashboard shows it and its controller keeps it. */
export interface Service {
  /** Begins the numbers of its known requests. */
  code: string;
  /** The entity whose option sets and attachments its form uses. */
  entity: string;
  name: Text;
  /** The route of its form below the dashboard. */
  itemUrl: string;
  workingDays: number;
  /** The demo accounts that have such requests on their dashboards. */
  applicants: AccountName[];
  /** Its identifier, where the app compares it. */
  id?: string;
  /** The service whose permits it cancels, by its name in `data/services.ts`. */
  ends?: string;
  /** What its requests call a state, where the forms compare it with a code of their own. */
  statusReasons?: Partial<Record<State, string>>;
  /** Its corrections bring only new files. */
  keepsFiles?: true;
  /** The kinds of document that the department adds in some states, besides the permit of an approved request. */
  issues?: Partial<Record<State, string>>;
}

/** The states that the department moves a request through, and the status that the applicant sees. */
export const states = {
  new: '1',
  returned: '266990000',
  reports: '266990010',
  residency: '266990011',
  progress: '266990004',
  execution: '266990005',
  approved: '2',
  rejected: '266990003',
} as const;

/** The values 1 and 2 mean the same for every request. */
export const requestStatus = coded({
  '1': t('جديد', 'New'),
  '266990000': t('بإنتظار رد المتعامل', 'Awaiting Customer Updates'),
  '266990010': t('بانتظار ارفاق التقارير', 'Uploading Reports'),
  '266990011': t('بانتظار استكمال الإقامة', 'Pending Residency'),
  '266990004': t('قيد المعالجة', 'In Progress'),
  '266990005': t('قيد تنفيذ الطلب', 'Under Execution'),
  '2': t('تمت الموافقة', 'Completed - Approved'),
  '266990003': t('تم الرفض', 'Rejected'),
});

/** The last three are what becomes of an approved request whose permit ended; one that has expired can be renewed. */
export type State = keyof typeof states | 'cancelled' | 'renewed' | 'expired';

export interface StoredRequest {
  id: string;
  number: string;
  service: Service;
  /** What was sent, choices as bare values. */
  values: Record<string, unknown>;
  documents: string[];
  owner?: Account;
  state: keyof typeof states;
  comment?: string | Text;
  submitted: Date;
  completed?: Date;
  permitNumber?: string;
  /** The request whose permit this one renews, changes or cancels. */
  main?: StoredRequest;
  isCanceled: boolean;
  isRenewed: boolean;
  isExpired: boolean;
}

const actions = { cancel: '3', modify: '4' };
const isCancellation = ({ values }: StoredRequest) => String(values['actionNeeded']) === actions.cancel;
/** The service that issued the permit which a request renews, changes or cancels, or the request's own. */
const issuer = ({ service, main }: StoredRequest): Service => (main ? issuer(main) : service);
const list = (value: unknown) => (Array.isArray(value) ? value.map(String) : []);

/** Every request that the department holds, whatever its service. */
export class Requests {
  readonly all: StoredRequest[] = [];
  private count = 100000;

  constructor(private readonly documents: Documents) {}

  create(service: Service, body: Record<string, unknown>, owner?: Account, more: Partial<StoredRequest> = {}) {
    const request: StoredRequest = {
      id: randomUUID(),
      number: `V-${++this.count}`,
      service,
      values: structuredClone(body),
      documents: [...list(body['previousDocuments']), ...list(body['documents'])],
      owner,
      state: 'new',
      submitted: new Date(),
      main: this.all.find(({ id }) => id === body['mainRequestId']),
      isCanceled: false,
      isRenewed: false,
      isExpired: false,
      ...more,
    };
    // some cancellations are sent anew when they are corrected
    const former = request.main && isCancellation(request) && this.cancellation(request.main.id);
    if (former && former.state === 'returned') this.all.splice(this.all.indexOf(former), 1);
    this.all.unshift(request);
    return request;
  }

  /**
   * The newest request with a number: its own ("request") or that of its permit ("permit"). Who issued a permit knows it
   * as it was renewed and changed since, and also the requests that cancel it.
   */
  find(service: Service, number: string, type: string) {
    const isPermit = type === 'permit';
    return this.all.find(
      (request) =>
        (request.service === service || ((isPermit || isCancellation(request)) && issuer(request) === service)) &&
        (isPermit ? request.permitNumber : request.number) === number,
    );
  }

  /** The newest request of the permit that a request has brought; while there is none, the request itself. */
  latest(id: unknown) {
    const request = this.all.find((one) => one.id === id);
    return request?.permitNumber ? this.find(issuer(request), request.permitNumber, 'permit') : request;
  }

  byNumber(number: string) {
    return this.all.find((request) => request.number === number);
  }

  /** Takes the applicant's correction of a returned request. What it asks for was settled when it was first sent. */
  review(request: StoredRequest, body: Record<string, unknown>) {
    const { actionNeeded, externalCharities } = request.values;
    request.values = { ...request.values, ...body, actionNeeded };
    if (externalCharities)
      request.values['externalCharities'] = this.laidOver(externalCharities, body['externalCharities']);
    if (Array.isArray(body['documents'])) {
      const kept = request.service.keepsFiles ? request.documents : list(body['previousDocuments']);
      request.documents = [...kept, ...list(body['documents'])];
    }
    request.comment = undefined;
    request.state = 'progress';
  }

  /** Moves a request to a state, with what that brings: a document, and the end of the permit that it follows up. */
  move(request: StoredRequest, state: State, comment?: string | Text) {
    const { main, service } = request;
    const ended = state === 'cancelled' || state === 'renewed' || state === 'expired';
    request.state = ended ? 'approved' : state;
    request.isCanceled = state === 'cancelled';
    request.isRenewed = state === 'renewed';
    request.isExpired = state === 'expired';
    request.comment = comment;
    request.completed = request.state === 'approved' || request.state === 'rejected' ? new Date() : undefined;

    const action = String(request.values['actionNeeded']);
    if (request.state === 'approved') {
      for (const former of this.all.filter(({ permitNumber }) => main && permitNumber === main.permitNumber)) {
        if (action === actions.cancel) {
          former.isCanceled = true;
          former.values = { ...former.values, ...reasonIn(request) };
        } else if (action !== actions.modify) former.isRenewed = true;
      }
      if (action === actions.cancel) return;
      this.updateCharity(request);
      request.permitNumber ??= (action === actions.modify && main?.permitNumber) || request.number.replace('V', 'P');
    }
    const kind = { approved: permit, ...service.issues }[request.state as string];
    if (kind) this.issue(request, kind);
  }

  /** What is told of a charity abroad, over what was known of it: its papers give way to newer ones of their kind. */
  private laidOver(known: unknown, told: unknown): Record<string, unknown> {
    const [former, newer] = [known, told].map((charity) => Object(charity) as Record<string, unknown>);
    const kindOf = (id: string) => this.documents.find(id)?.kind;
    const brought = list(newer['documents']);
    const kinds = brought.map(kindOf);
    const kept = list(former['documents']).filter((id) => !kinds.includes(kindOf(id)));
    return { ...former, ...newer, documents: [...kept, ...brought] };
  }

  /** An approved cooperation changes the registration of its charity abroad. */
  private updateCharity({ values }: StoredRequest) {
    const { externalCharities: told, nameOfAssociationCenterOrFoundation: id } = values;
    const charity = told ? this.latest(id) : undefined;
    if (!charity) return;
    const { documents } = this.laidOver({ documents: charity.documents }, told);
    const { managerName, boardOfDirectorsCooperating } = this.laidOver(charity.values, told);
    charity.documents = list(documents);
    charity.values = { ...charity.values, managerName, boardOfDirectorsCooperating };
  }

  private issue(request: StoredRequest, kind: string) {
    const number = request.permitNumber ?? request.number;
    const content = certificate('Velmo Department', request.service.name.en, number);
    request.documents = [...request.documents, this.documents.add({ fileName: `${number}.pdf`, content, kind }).id];
  }

  /** Removes one row of a stored request, for example an employee. */
  removeRow(id: string) {
    for (const { values } of this.all)
      for (const [name, rows] of Object.entries(values))
        if (Array.isArray(rows)) values[name] = rows.filter((row: { id?: unknown } | null) => row?.id !== id);
  }

  /** The cancellation on file for the permit of a request. */
  cancellation(id: string) {
    const permitNumber = this.all.find((request) => request.id === id)?.permitNumber;
    return this.all.find(
      (request) =>
        permitNumber &&
        isCancellation(request) &&
        request.main?.permitNumber === permitNumber &&
        request.state !== 'rejected',
    );
  }
}

/** Where the services write why a permit is cancelled. */
export const reasons = ['cancellationReason', 'licenseWithdrawReason', 'reasonForCancellation'];

const reasonIn = ({ values }: StoredRequest) => Object.fromEntries(reasons.map((name) => [name, values[name]]));

/** Whether a request is the account's, or that of the organisation for which it acts. */
export const isOf = ({ owner }: StoredRequest, account?: Account) =>
  owner !== undefined &&
  (owner === account || (owner.organization !== undefined && owner.organization === account?.organization));

/** Whether the permit of a request serves today. */
export const isValid = ({ state, isCanceled, isRenewed, isExpired }: StoredRequest) =>
  state === 'approved' && !isCanceled && !isRenewed && !isExpired;

/** The state in words, and in the service's own code. */
function statusOf({ service, state }: StoredRequest) {
  const told = requestStatus.find(({ value }) => value === states[state]);
  return told && { ...told, value: service.statusReasons?.[state] ?? told.value };
}

/**
 * The members that a request's detail may have; each record takes those it declares. A cancellation shows the permit that
 * it ends, with its own reason and comment.
 */
export const detail = (request: StoredRequest): Record<string, unknown> => {
  const { main } = request;
  if (main && isCancellation(request))
    return {
      ...detail(main),
      ...reasonIn(request),
      reviewComment: request.comment,
    };
  const person = request.owner?.contact ?? request.owner?.loggedInUser;
  const sender = person && contactOf(person);
  return {
    ...(sender &&
      Object.fromEntries(Object.keys(applicant()).map((name) => [name, (sender as Record<string, unknown>)[name]]))),
    // what the permits to feed people call them
    requerster: sender?.fullName,
    mobile: sender?.mobileNumber,
    ...request.values,
    id: request.id,
    requestNumber: request.number,
    permitNumber: request.permitNumber ?? main?.permitNumber,
    mainRequestId: main?.id,
    requesterId: sender?.id,
    customerId: request.owner?.organization?.id ?? request.owner?.contact?.id,
    isFound: true,
    isApproved: request.state === 'approved',
    isCanceled: request.isCanceled,
    isRenewed: request.isRenewed,
    isExpired: request.isExpired,
    canRenew: request.isExpired,
    canUpdate: isValid(request) || request.state === 'returned',
    reviewComment: request.comment,
    statusCode: statusOf(request)?.value,
    statusReason: statusOf(request),
    status: statusOf(request),
    createdOn: request.submitted,
    documents: request.documents,
  };
};

/** The row that lists show of a request. */
export const summary = (request: StoredRequest) => ({
  statusReason: states[request.state],
  requestNumber: request.number,
  submissionDate: request.submitted,
  completeionDate: request.completed,
  contactId: request.owner?.contact?.id ?? request.owner?.loggedInUser?.id,
  permitNumber: request.permitNumber,
  itemUrl: request.service.itemUrl,
  requestType: { value: serviceId(request.service), label: request.service.name },
  serviceName: request.service.name,
  requestTypes: request.values['requestTypes'] as string | undefined,
});

export const serviceId = (service: Service) => service.id ?? identifier('qz_velmoservice', service.itemUrl);

const countOf = (requests: StoredRequest[], ...wanted: StoredRequest['state'][]) =>
  requests.filter(({ state }) => wanted.includes(state)).length;

export const statusCounts = (requests: StoredRequest[]) => ({
  newStatusCount: countOf(requests, 'new'),
  awaitingCustomerUpdatesStatusCount: countOf(requests, 'returned', 'reports', 'residency'),
  inProgressStatusCount: countOf(requests, 'progress'),
  underExecutionStatusCount: countOf(requests, 'execution'),
  completedStatusCount: countOf(requests, 'approved'),
  rejectedStatusCount: countOf(requests, 'rejected'),
});

/** One page of a longer list; pages count from 1, and a missing size or number has its default. */
export function page<T>(items: T[], index: unknown, size: unknown) {
  const pageSize = Number(size) || 10;
  const pageIndex = Number(index) || 1;
  return {
    items: items.slice((pageIndex - 1) * pageSize, pageIndex * pageSize),
    totalCountRecords: items.length,
    totalCount: items.length,
    pageSize,
    pageIndex,
  };
}
