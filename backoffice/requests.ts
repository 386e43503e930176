import { randomUUID } from 'node:crypto';
import { applicantProperties } from '../src/app/api/shared';
import { getContactRecord, type Account, type AccountName, type Person } from './data/accounts';
import { permitDocumentType } from './data/document-types';
import { createPdf, type DocumentStore } from './documents';
import { createOptionsByValue, createStableId, t, type LocalizedText } from './text';

/** A service of the department for which people submit requests. */
export interface Service {
  /** The start of the numbers of the demo requests, for example "FATWA" in "FATWA-NEW". */
  code: string;
  /** The back office entity that has the option sets and document types of the form. */
  entity: string;
  name: LocalizedText;
  /** The route of the form below "/dashboard". */
  itemUrl: string;
  workingDays: number;
  /** The demo accounts that have submitted requests for this service. */
  applicants: AccountName[];
  /** The ID of the service. It is set only if the app needs a certain value. */
  id?: string;
  /** The service whose permits are cancelled by this one, as a key of `services`. */
  cancelsPermitsOf?: string;
  /** Status codes that replace the default ones, because some forms expect other codes. */
  statusReasons?: Partial<Record<State, string>>;
  /**
   * Whether a correction keeps the documents of the request. In other services a correction sends all documents again.
   */
  keepsDocuments?: true;
  /** The type of the document that the department issues in a state. Approved requests get a permit by default. */
  documentsByState?: Partial<Record<State, string>>;
}

/** The status codes of the API for each state of a request. */
export const statusCodes = {
  new: '1',
  returned: '266990000',
  reports: '266990010',
  residency: '266990011',
  progress: '266990004',
  execution: '266990005',
  approved: '2',
  rejected: '266990003',
} as const;

/** The labels of the status codes. */
export const statusOptions = createOptionsByValue({
  '1': t('جديد', 'New'),
  '266990000': t('بإنتظار رد المتعامل', 'Awaiting Customer Updates'),
  '266990010': t('بانتظار ارفاق التقارير', 'Uploading Reports'),
  '266990011': t('بانتظار استكمال الإقامة', 'Pending Residency'),
  '266990004': t('قيد المعالجة', 'In Progress'),
  '266990005': t('قيد تنفيذ الطلب', 'Under Execution'),
  '2': t('تمت الموافقة', 'Completed - Approved'),
  '266990003': t('تم الرفض', 'Rejected'),
});

/**
 * The state of a request. "cancelled", "renewed" and "expired" are approved requests whose permit is no longer valid.
 */
export type State = keyof typeof statusCodes | 'cancelled' | 'renewed' | 'expired';

export interface StoredRequest {
  id: string;
  number: string;
  service: Service;
  /** The submitted form values. Options are stored as their values, without labels. */
  values: Record<string, unknown>;
  documents: string[];
  owner?: Account;
  state: keyof typeof statusCodes;
  comment?: string | LocalizedText;
  submittedAt: Date;
  completedAt?: Date;
  permitNumber?: string;
  /** The request whose permit this request renews, modifies or cancels. */
  mainRequest?: StoredRequest;
  isCanceled: boolean;
  isRenewed: boolean;
  isExpired: boolean;
}

const actionCodes = { cancel: '3', modify: '4' };
const isCancellation = ({ values }: StoredRequest) => String(values['actionNeeded']) === actionCodes.cancel;
const isModification = ({ values }: StoredRequest) => String(values['actionNeeded']) === actionCodes.modify;

/** Returns the number of the modified permit, or a new number made from that of the request. */
function getNewPermitNumber(request: StoredRequest): string {
  const modifiedPermit = isModification(request) ? request.mainRequest?.permitNumber : undefined;
  return modifiedPermit || request.number.replace('V', 'P');
}

/**
 * Returns the service that issued the permit of a request. For a follow-up this is the service of the first request.
 */
const getIssuer = ({ service, mainRequest }: StoredRequest): Service =>
  mainRequest ? getIssuer(mainRequest) : service;
const toStringList = (value: unknown) => (Array.isArray(value) ? value.map(String) : []);

/** Stores the requests of all services. */
export class RequestStore {
  readonly all: StoredRequest[] = [];
  private count = 100000;

  constructor(private readonly documentStore: DocumentStore) {}

  createRequest(
    service: Service,
    body: Record<string, unknown>,
    owner?: Account,
    properties: Partial<StoredRequest> = {},
  ) {
    const request: StoredRequest = {
      id: randomUUID(),
      number: `V-${++this.count}`,
      service,
      values: structuredClone(body),
      documents: [...toStringList(body['previousDocuments']), ...toStringList(body['documents'])],
      owner,
      state: 'new',
      submittedAt: new Date(),
      mainRequest: this.all.find(({ id }) => id === body['mainRequestId']),
      isCanceled: false,
      isRenewed: false,
      isExpired: false,
      ...properties,
    };
    this.removeReplacedCancellation(request);
    this.all.unshift(request);
    return request;
  }

  /** Removes the returned cancellation of a permit if a new one arrives, because some corrections are new requests. */
  private removeReplacedCancellation(newRequest: StoredRequest) {
    const { mainRequest } = newRequest;
    if (!mainRequest || !isCancellation(newRequest)) return;
    const previousCancellation = this.findCancellationOfPermit(mainRequest.id);
    if (previousCancellation?.state === 'returned') this.all.splice(this.all.indexOf(previousCancellation), 1);
  }

  /**
   * Finds the latest request with a request number (`type` "request") or permit number (`type` "permit"). The service
   * that issued a permit also finds the follow-ups of other services.
   */
  findLatestByNumber(service: Service, number: string, type: string) {
    return this.all.find((request) => {
      const isOwnRequest = request.service === service;
      const isFollowUp = getIssuer(request) === service;
      if (type === 'permit') return request.permitNumber === number && (isOwnRequest || isFollowUp);
      return request.number === number && (isOwnRequest || (isFollowUp && isCancellation(request)));
    });
  }

  /**
   * Returns the latest request for the same permit, because a permit can be renewed or modified. Without a permit it
   * returns the request itself.
   */
  findLatestRequestOfPermit(id: unknown) {
    const request = this.all.find((one) => one.id === id);
    if (!request?.permitNumber) return request;
    return this.findLatestByNumber(getIssuer(request), request.permitNumber, 'permit');
  }

  findByRequestNumber(number: string) {
    return this.all.find((request) => request.number === number);
  }

  /** Updates a returned request with the correction of the applicant. The requested action cannot be changed. */
  correctRequest(request: StoredRequest, body: Record<string, unknown>) {
    const { actionNeeded, externalCharities } = request.values;
    request.values = { ...request.values, ...body, actionNeeded };
    if (externalCharities)
      request.values['externalCharities'] = this.mergeCharityData(externalCharities, body['externalCharities']);
    if (Array.isArray(body['documents'])) {
      const keptDocuments = request.service.keepsDocuments
        ? request.documents
        : toStringList(body['previousDocuments']);
      request.documents = [...keptDocuments, ...toStringList(body['documents'])];
    }
    request.comment = undefined;
    request.state = 'progress';
  }

  /**
   * Changes the state of a request. An approval also issues a permit, and ends the previous permit if the request is a
   * follow-up.
   */
  changeState(request: StoredRequest, state: State, comment?: string | LocalizedText) {
    const { service } = request;
    const isPermitEnded = state === 'cancelled' || state === 'renewed' || state === 'expired';
    request.state = isPermitEnded ? 'approved' : state;
    request.isCanceled = state === 'cancelled';
    request.isRenewed = state === 'renewed';
    request.isExpired = state === 'expired';
    request.comment = comment;
    request.completedAt = request.state === 'approved' || request.state === 'rejected' ? new Date() : undefined;

    if (request.state === 'approved') {
      this.updatePermitAfterFollowUp(request);
      if (isCancellation(request)) return;
      this.updateExternalCharity(request);
      request.permitNumber ??= getNewPermitNumber(request);
    }
    const approvalDocumentType = request.state === 'approved' ? permitDocumentType : undefined;
    const documentType = service.documentsByState?.[request.state] ?? approvalDocumentType;
    if (documentType) this.issueDocument(request, documentType);
  }

  /** Cancels or renews the permit that an approved request follows up. A modification leaves the permit valid. */
  private updatePermitAfterFollowUp(request: StoredRequest) {
    const { mainRequest } = request;
    if (!mainRequest) return;
    const requestsOfPermit = this.all.filter(({ permitNumber }) => permitNumber === mainRequest.permitNumber);
    for (const requestOfPermit of requestsOfPermit) {
      if (isCancellation(request)) {
        requestOfPermit.isCanceled = true;
        requestOfPermit.values = { ...requestOfPermit.values, ...getCancellationReasons(request) };
      } else if (!isModification(request)) {
        requestOfPermit.isRenewed = true;
      }
    }
  }

  /**
   * Merges new data of an external charity into the known data. A new document replaces the known ones of the same
   * type.
   */
  private mergeCharityData(knownData: unknown, newData: unknown): Record<string, unknown> {
    const knownCharity = Object(knownData) as Record<string, unknown>;
    const newCharity = Object(newData) as Record<string, unknown>;
    const getType = (documentId: string) => this.documentStore.find(documentId)?.type;
    const newDocuments = toStringList(newCharity['documents']);
    const newTypes = newDocuments.map(getType);
    const keptDocuments = toStringList(knownCharity['documents']).filter((id) => !newTypes.includes(getType(id)));
    return { ...knownCharity, ...newCharity, documents: [...keptDocuments, ...newDocuments] };
  }

  /** Updates the registration of an external charity with the data from an approved cooperation request. */
  private updateExternalCharity({ values }: StoredRequest) {
    const newData = values['externalCharities'];
    if (!newData) return;
    const charity = this.findLatestRequestOfPermit(values['nameOfAssociationCenterOrFoundation']);
    if (!charity) return;
    const { documents } = this.mergeCharityData({ documents: charity.documents }, newData);
    const { managerName, boardOfDirectorsCooperating } = this.mergeCharityData(charity.values, newData);
    charity.documents = toStringList(documents);
    charity.values = { ...charity.values, managerName, boardOfDirectorsCooperating };
  }

  private issueDocument(request: StoredRequest, type: string) {
    const number = request.permitNumber ?? request.number;
    const content = createPdf('Velmo Department', request.service.name.en, number);
    const document = this.documentStore.add({ fileName: `${number}.pdf`, content, type });
    request.documents = [...request.documents, document.id];
  }

  /** Deletes a row from the request that contains it, for example an employee. */
  deleteListItem(rowId: string) {
    const hasOtherId = (row: { id?: unknown } | null) => row?.id !== rowId;
    for (const { values } of this.all) {
      for (const [name, value] of Object.entries(values)) {
        if (Array.isArray(value)) values[name] = value.filter(hasOtherId);
      }
    }
  }

  /** Finds the cancellation of the permit that belongs to a request. Rejected cancellations are ignored. */
  findCancellationOfPermit(id: string) {
    const permitNumber = this.all.find((request) => request.id === id)?.permitNumber;
    if (!permitNumber) return undefined;
    return this.all.find(
      (request) =>
        isCancellation(request) && request.mainRequest?.permitNumber === permitNumber && request.state !== 'rejected',
    );
  }
}

/** The names of the property that contains the reason for a cancellation. They differ between the services. */
export const cancellationReasonNames = ['cancellationReason', 'licenseWithdrawReason', 'reasonForCancellation'];

const getCancellationReasons = ({ values }: StoredRequest) =>
  Object.fromEntries(cancellationReasonNames.map((name) => [name, values[name]]));

/** Whether a request belongs to an account or to its organisation. */
export function isOwnedBy({ owner }: StoredRequest, account?: Account): boolean {
  if (!owner) return false;
  const isSameOrganization = owner.organization !== undefined && owner.organization === account?.organization;
  return owner === account || isSameOrganization;
}

/** Whether the permit of a request is valid: approved, and neither cancelled, renewed nor expired. */
export const hasValidPermit = ({ state, isCanceled, isRenewed, isExpired }: StoredRequest) =>
  state === 'approved' && !isCanceled && !isRenewed && !isExpired;

/** Returns the status of a request as an option. Some services have their own status codes. */
function getStatusOption({ service, state }: StoredRequest) {
  const option = statusOptions.find(({ value }) => value === statusCodes[state]);
  return option && { ...option, value: service.statusReasons?.[state] ?? option.value };
}

/**
 * Returns all properties that the detail of a request can have. The API sends only those that the record of the service
 * declares. A cancellation has the details of the permit that it cancels.
 */
export function getRequestDetail(request: StoredRequest): Record<string, unknown> {
  const { mainRequest, owner } = request;
  if (mainRequest && isCancellation(request))
    return {
      ...getRequestDetail(mainRequest),
      ...getCancellationReasons(request),
      reviewComment: request.comment,
    };
  const applicant = owner?.contact ?? owner?.loggedInUser;
  const statusOption = getStatusOption(request);
  return {
    ...(applicant ? getApplicantDetail(applicant) : {}),
    ...request.values,
    id: request.id,
    requestNumber: request.number,
    permitNumber: request.permitNumber ?? mainRequest?.permitNumber,
    mainRequestId: mainRequest?.id,
    requesterId: applicant?.id,
    customerId: owner?.organization?.id ?? owner?.contact?.id,
    isFound: true,
    isApproved: request.state === 'approved',
    isCanceled: request.isCanceled,
    isRenewed: request.isRenewed,
    isExpired: request.isExpired,
    canRenew: request.isExpired,
    canUpdate: hasValidPermit(request) || request.state === 'returned',
    reviewComment: request.comment,
    statusCode: statusOption?.value,
    statusReason: statusOption,
    status: statusOption,
    createdOn: request.submittedAt,
    documents: request.documents,
  };
}

function getApplicantDetail(applicant: Person): Record<string, unknown> {
  const contact: Record<string, unknown> = getContactRecord(applicant);
  const names = Object.keys(applicantProperties());
  return {
    ...Object.fromEntries(names.map((name) => [name, contact[name]])),
    // The permits to distribute meals have other names for these properties.
    requerster: contact['fullName'],
    mobile: contact['mobileNumber'],
  };
}

/** Returns the properties of a request that the request lists show. */
export const getRequestSummary = (request: StoredRequest) => ({
  statusReason: statusCodes[request.state],
  requestNumber: request.number,
  submissionDate: request.submittedAt,
  completeionDate: request.completedAt,
  contactId: request.owner?.contact?.id ?? request.owner?.loggedInUser?.id,
  permitNumber: request.permitNumber,
  itemUrl: request.service.itemUrl,
  requestType: { value: getServiceId(request.service), label: request.service.name },
  serviceName: request.service.name,
  requestTypes: request.values['requestTypes'] as string | undefined,
});

export const getServiceId = (service: Service) => service.id ?? createStableId('qz_velmoservice', service.itemUrl);

const countInStates = (requests: StoredRequest[], ...wanted: StoredRequest['state'][]) =>
  requests.filter(({ state }) => wanted.includes(state)).length;

export const countByStatus = (requests: StoredRequest[]) => ({
  newStatusCount: countInStates(requests, 'new'),
  awaitingCustomerUpdatesStatusCount: countInStates(requests, 'returned', 'reports', 'residency'),
  inProgressStatusCount: countInStates(requests, 'progress'),
  underExecutionStatusCount: countInStates(requests, 'execution'),
  completedStatusCount: countInStates(requests, 'approved'),
  rejectedStatusCount: countInStates(requests, 'rejected'),
});

/** Returns one page of a list. The first page has the index 1, and the default size is 10. */
export function paginate<T>(items: T[], index: unknown, size: unknown) {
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
