import { randomUUID } from 'node:crypto';
import { applicantProperties } from '../src/app/api/shared';
import { getContactRecord, type Account, type AccountName, type Person } from './data/accounts';
import { permitDocumentType } from './data/document-types';
import { createPdf, type DocumentStore } from './documents';
import { createOptionsByValue, createStableId, t, type LocalizedText } from './text';

/** A service of the department, for example a licence or a fatwa. Users submit requests for it. */
export interface Service {
  /** The prefix of the demo request numbers of this service, for example "FATWA" in "FATWA-NEW". */
  code: string;
  /** The back office table that stores the requests of this service, for example "qz_donatetomasjid". */
  entity: string;
  name: LocalizedText;
  /** The URL path of the form in the app, without "/dashboard". */
  itemUrl: string;
  workingDays: number;
  /** The demo accounts that have a request for this service. */
  applicants: AccountName[];
  /** The ID of the service, if the app contains a fixed ID. Other services get a generated ID. */
  id?: string;
  /** The key of the service whose permits users can cancel with this service. */
  cancelsPermitsOf?: string;
  /** The flags that the API never sets for this service. They are always false. */
  unsetFlags?: ('isFound' | 'isSuccess')[];
  /** The status codes that this service uses instead of the default codes in `statusCodes`. */
  statusReasons?: Partial<Record<RequestState, string>>;
  /**
   * Whether a request keeps its documents when the user corrects it. Other services replace them with the documents of
   * the correction.
   */
  keepsDocuments?: true;
  /**
   * The document type that the department issues for each request state. The default is a permit for approved requests.
   */
  documentsByState?: Partial<Record<RequestState, string>>;
}

/** The status code that the API returns for each state of a request in a list. */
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

/** The status code without a label in the record of a request. In a list, the same code has another meaning. */
const statusCodesInRecords: Record<keyof typeof statusCodes, string> = {
  new: '266990004',
  returned: '1',
  reports: '266990005',
  residency: '266990000',
  progress: '266990010',
  execution: '266990011',
  approved: '266990003',
  rejected: '2',
};

/** The label for each status code. */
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

/** The state of a request, or of its permit if the request is approved. */
export type RequestState = keyof typeof statusCodes | 'cancelled' | 'renewed' | 'expired';

export interface StoredRequest {
  id: string;
  number: string;
  service: Service;
  /** The submitted form values. A selected option is stored as its value, without the label. */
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

/** The codes that the form submits when the user requests, cancels or modifies a permit. */
const actionCodes = { new: '1', cancel: '3', modify: '4' };
const isCancellation = ({ values }: StoredRequest) => String(values['actionNeeded']) === actionCodes.cancel;
const isModification = ({ values }: StoredRequest) => String(values['actionNeeded']) === actionCodes.modify;

/** Returns the permit number for an approved request. A modified permit keeps its number. */
function getNewPermitNumber(request: StoredRequest): string {
  const modifiedPermit = isModification(request) ? request.mainRequest?.permitNumber : undefined;
  return modifiedPermit || request.number.replace('V', 'P');
}

/** Returns the service that first issued a permit, even if the permit was renewed or modified with another service. */
const getPermitIssuer = ({ service, mainRequest }: StoredRequest): Service =>
  mainRequest ? getPermitIssuer(mainRequest) : service;

/** Returns the type of the document that the department issues for the current state of a request, if any. */
function getDocumentTypeOfState(request: StoredRequest): string | undefined {
  const { service, state } = request;
  if (state !== 'approved') return service.documentsByState?.[state];
  if (isCancellation(request)) return undefined;
  return service.documentsByState?.approved ?? permitDocumentType;
}

const toStringList = (value: unknown) => (Array.isArray(value) ? value.map(String) : []);

/** Returns the document IDs of a request after a correction. Most forms submit the IDs of all documents again. */
function getCorrectedDocuments({ service, documents }: StoredRequest, correctedValues: Record<string, unknown>) {
  const { documents: newDocuments, previousDocuments } = correctedValues;
  if (!Array.isArray(newDocuments)) return documents;
  const keptDocuments = service.keepsDocuments ? documents : toStringList(previousDocuments);
  return [...keptDocuments, ...toStringList(newDocuments)];
}

/** Stores the requests that users have submitted for all services. */
export class RequestStore {
  readonly all: StoredRequest[] = [];
  private count = 100000;

  constructor(private readonly documentStore: DocumentStore) {}

  /** Stores a new request. `properties` override the default properties, for example the request number. */
  createRequest(
    service: Service,
    formValues: Record<string, unknown>,
    owner?: Account,
    properties: Partial<StoredRequest> = {},
  ) {
    const request: StoredRequest = {
      id: randomUUID(),
      number: `V-${++this.count}`,
      service,
      values: structuredClone(formValues),
      documents: [...toStringList(formValues['previousDocuments']), ...toStringList(formValues['documents'])],
      owner,
      state: 'new',
      submittedAt: new Date(),
      mainRequest: this.findMainRequest(formValues),
      isCanceled: false,
      isRenewed: false,
      isExpired: false,
      ...properties,
    };
    this.deleteReturnedCancellation(request);
    this.all.unshift(request);
    return request;
  }

  /** Finds the request whose permit a submitted form renews, modifies or cancels. */
  private findMainRequest({ actionNeeded, mainRequestId }: Record<string, unknown>): StoredRequest | undefined {
    // The form for a new cooperation also contains this ID. It is that of the external charity, which stays registered.
    const isNewPermit = String(actionNeeded) === actionCodes.new;
    return isNewPermit ? undefined : this.all.find(({ id }) => id === mainRequestId);
  }

  /**
   * Deletes a cancellation that was returned for correction, if the user submits a new cancellation for the same
   * permit.
   */
  private deleteReturnedCancellation(newRequest: StoredRequest) {
    const { mainRequest } = newRequest;
    if (!mainRequest || !isCancellation(newRequest)) return;
    const previousCancellation = this.findCancellationOfPermit(mainRequest.id);
    if (previousCancellation?.state === 'returned') this.all.splice(this.all.indexOf(previousCancellation), 1);
  }

  /**
   * Finds the latest request by its request number or permit number. Also finds requests that renew or cancel a permit
   * of the service.
   */
  findLatestRequestByNumber(service: Service, requestOrPermitNumber: string, numberType: string) {
    const requestsOfService = this.all.filter(
      (request) => request.service === service || getPermitIssuer(request) === service,
    );
    if (numberType === 'permit')
      return requestsOfService.find(({ permitNumber }) => permitNumber === requestOrPermitNumber);
    // A request number finds only requests of this service and requests that cancel its permits.
    const loadableRequests = requestsOfService.filter(
      (request) => request.service === service || isCancellation(request),
    );
    return loadableRequests.find(({ number }) => number === requestOrPermitNumber);
  }

  /**
   * Finds the latest request for the same permit, for example a renewal. Returns the given request if it has no permit.
   */
  findLatestRequestForSamePermit(requestId: unknown) {
    const request = this.all.find(({ id }) => id === requestId);
    if (!request?.permitNumber) return request;
    return this.findLatestRequestByNumber(getPermitIssuer(request), request.permitNumber, 'permit');
  }

  findByRequestNumber(requestNumber: string) {
    return this.all.find(({ number }) => number === requestNumber);
  }

  /** Updates a returned request with the form values and documents that the applicant has corrected. */
  correctRequest(request: StoredRequest, correctedValues: Record<string, unknown>) {
    // `actionNeeded` stays the same, because a correction must not turn a renewal into a cancellation.
    const { actionNeeded, externalCharities: storedCharity } = request.values;
    request.values = { ...request.values, ...correctedValues, actionNeeded };
    if (storedCharity) {
      const correctedCharity = correctedValues['externalCharities'];
      request.values['externalCharities'] = this.mergeCharityData(storedCharity, correctedCharity);
    }
    request.documents = getCorrectedDocuments(request, correctedValues);
    request.comment = undefined;
    request.state = 'progress';
  }

  /** Changes the state of a request, and issues the document for the new state, for example a permit. */
  changeRequestState(request: StoredRequest, state: RequestState, comment?: string | LocalizedText) {
    const isPermitEnded = state === 'cancelled' || state === 'renewed' || state === 'expired';
    request.state = isPermitEnded ? 'approved' : state;
    request.isCanceled = state === 'cancelled';
    request.isRenewed = state === 'renewed';
    request.isExpired = state === 'expired';
    request.comment = comment;
    const isCompleted = request.state === 'approved' || request.state === 'rejected';
    request.completedAt = isCompleted ? new Date() : undefined;

    if (request.state === 'approved') this.updatePermitsAfterApproval(request);
    const documentType = getDocumentTypeOfState(request);
    if (documentType) this.issueDocument(request, documentType);
  }

  /**
   * Gives an approved request its permit number, and updates the old permit that the request renews, modifies or
   * cancels.
   */
  private updatePermitsAfterApproval(approvedRequest: StoredRequest) {
    this.markPermitAsCancelledOrRenewed(approvedRequest);
    if (isCancellation(approvedRequest)) return;
    this.updateExternalCharity(approvedRequest);
    approvedRequest.permitNumber ??= getNewPermitNumber(approvedRequest);
  }

  /** Marks a permit as cancelled or renewed when the department approves its cancellation or renewal. */
  private markPermitAsCancelledOrRenewed(approvedRequest: StoredRequest) {
    const { mainRequest } = approvedRequest;
    if (!mainRequest || isModification(approvedRequest)) return;
    const requestsOfPermit = this.all.filter(({ permitNumber }) => permitNumber === mainRequest.permitNumber);
    for (const request of requestsOfPermit) {
      if (isCancellation(approvedRequest)) {
        request.isCanceled = true;
        request.values = { ...request.values, ...getCancellationReasons(approvedRequest) };
      } else {
        request.isRenewed = true;
      }
    }
  }

  /**
   * Merges new data of an external charity into the stored data. New documents replace stored documents of the same
   * type.
   */
  private mergeCharityData(storedData: unknown, newData: unknown): Record<string, unknown> {
    const storedCharity = Object(storedData) as Record<string, unknown>;
    const newCharity = Object(newData) as Record<string, unknown>;
    const getDocumentType = (documentId: string) => this.documentStore.findDocument(documentId)?.type;
    const newDocuments = toStringList(newCharity['documents']);
    const replacedTypes = newDocuments.map(getDocumentType);
    const keptDocuments = toStringList(storedCharity['documents']).filter(
      (documentId) => !replacedTypes.includes(getDocumentType(documentId)),
    );
    return { ...storedCharity, ...newCharity, documents: [...keptDocuments, ...newDocuments] };
  }

  /**
   * Copies the data of an external charity from an approved cooperation request to the registration of this charity.
   */
  private updateExternalCharity(cooperationRequest: StoredRequest) {
    const newData = cooperationRequest.values['externalCharities'];
    if (!newData) return;
    const charityId = cooperationRequest.values['nameOfAssociationCenterOrFoundation'];
    const charity = this.findLatestRequestForSamePermit(charityId);
    if (!charity) return;
    const storedData = { ...charity.values, documents: charity.documents };
    const { documents, managerName, boardOfDirectorsCooperating } = this.mergeCharityData(storedData, newData);
    charity.documents = toStringList(documents);
    charity.values = { ...charity.values, managerName, boardOfDirectorsCooperating };
  }

  private issueDocument(request: StoredRequest, documentType: string) {
    const number = request.permitNumber ?? request.number;
    const content = createPdf('Velmo Department', request.service.name.en, number);
    const document = this.documentStore.addDocument({ fileName: `${number}.pdf`, content, type: documentType });
    request.documents = [...request.documents, document.id];
  }

  /**
   * Deletes an item from a list in the form values of a returned request, for example an employee or a board member. A
   * permit with the same item keeps it.
   */
  deleteListItemOfRequest(itemId: string) {
    const isOtherItem = (item: { id?: unknown } | null) => item?.id !== itemId;
    const returnedRequests = this.all.filter(({ state }) => state === 'returned');
    for (const { values } of returnedRequests) {
      for (const [name, value] of Object.entries(values)) {
        if (Array.isArray(value)) values[name] = value.filter(isOtherItem);
      }
    }
  }

  /** Finds the request that cancels the permit of the given request. Rejected cancellations are ignored. */
  findCancellationOfPermit(requestId: string) {
    const permitNumber = this.all.find(({ id }) => id === requestId)?.permitNumber;
    if (!permitNumber) return undefined;
    const cancellations = this.all.filter(
      (request) => isCancellation(request) && request.mainRequest?.permitNumber === permitNumber,
    );
    return cancellations.find(({ state }) => state !== 'rejected');
  }
}

/** The form fields that contain the reason for a cancellation. Each cancellation form has one of them. */
export const cancellationReasonNames = ['cancellationReason', 'licenseWithdrawReason', 'reasonForCancellation'];

const getCancellationReasons = ({ values }: StoredRequest) =>
  Object.fromEntries(cancellationReasonNames.map((name) => [name, values[name]]));

/** Whether a request belongs to an account or to the organisation of the account. */
export function isOwnedBy({ owner }: StoredRequest, account?: Account): boolean {
  if (!owner) return false;
  const isSameOrganization = owner.organization !== undefined && owner.organization === account?.organization;
  return owner === account || isSameOrganization;
}

/** Whether a request is approved and its permit is still valid. */
export const hasValidPermit = ({ state, isCanceled, isRenewed, isExpired }: StoredRequest) =>
  state === 'approved' && !isCanceled && !isRenewed && !isExpired;

/** Returns the status of a request as an option with its label. Some services have their own status codes. */
function getStatusOption({ service, state }: StoredRequest) {
  const option = statusOptions.find(({ value }) => value === statusCodes[state]);
  return option && { ...option, value: service.statusReasons?.[state] ?? option.value };
}

/**
 * Returns a request with the properties of all services. `serialize()` removes the properties that the API does not
 * return for its service.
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
    isFound: !request.service.unsetFlags?.includes('isFound'),
    isApproved: request.state === 'approved',
    isCanceled: request.isCanceled,
    isRenewed: request.isRenewed,
    isExpired: request.isExpired,
    canRenew: request.isExpired,
    canUpdate: hasValidPermit(request) || request.state === 'returned',
    reviewComment: request.comment,
    statusCode: statusCodesInRecords[request.state],
    statusReason: statusOption,
    status: statusOption,
    createdOn: request.submittedAt,
    documents: request.documents,
  };
}

function getApplicantDetail(applicant: Person): Record<string, unknown> {
  const contact: Record<string, unknown> = getContactRecord(applicant);
  const applicantEntries = Object.keys(applicantProperties()).map((name) => [name, contact[name]]);
  return {
    ...Object.fromEntries(applicantEntries),
    // In permits for meals distribution, these are the properties for the applicant's name and mobile number.
    requerster: contact['fullName'],
    mobile: contact['mobileNumber'],
  };
}

/** Returns the properties of a request that the app shows in lists of requests. */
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

/**
 * Returns one page of a list. `index` is the page number, starting at 1. `size` is the number of items on a page, by
 * default 10.
 */
export function paginate<T>(items: T[], index: unknown, size: unknown) {
  const pageSize = Number(size) || 10;
  const pageIndex = Number(index) || 1;
  const start = (pageIndex - 1) * pageSize;
  return {
    items: items.slice(start, start + pageSize),
    totalCountRecords: items.length,
    totalCount: items.length,
    pageSize,
    pageIndex,
  };
}

/**
 * Returns one page of a list, but says that it is the only page. The app must use the requested page number and page size
 * instead of those in the response.
 */
export const paginateAsOnlyPage = <T>(items: T[], index: unknown, size: unknown) => ({
  ...paginate(items, index, size),
  pageSize: items.length,
  pageIndex: 1,
});
