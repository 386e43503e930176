import { randomUUID } from 'node:crypto';
import type { ClientClass, Operation, RecordClass } from '../../src/app/api/core';
import { CreateResult, UpdateResult } from '../../src/app/api/shared';
import { createController, type ApiCall, type Controller } from '../controller';
import { createSampleValues } from '../data/sample-values';
import { getRequestDetail, isOwnedBy, type Service, type StoredRequest } from '../requests';

export const getCreateResult = ({ id, number, service }: StoredRequest) => ({
  guid: id,
  isSuccess: true,
  requestNumber: number,
  workingDays: service.workingDays,
});

/**
 * Renames the properties of a submitted form to those of the detail record, because some differ in upper and lower
 * case. New rows also get IDs, so that the applicant can delete them later.
 */
function toStoredValues(body: Record<string, unknown>, type?: RecordClass) {
  const properties = Object.entries(type?.properties ?? {});
  const entries = Object.entries(body).map(([bodyName, value]) => {
    const property = properties.find(([name]) => name.toLowerCase() === bodyName.toLowerCase());
    if (!property) return [bodyName, value];
    const [name, { kind, record }] = property;
    const hasRowIds = kind === 'records' && 'id' in (record?.().properties ?? {});
    return [name, hasRowIds && Array.isArray(value) ? value.map(withId) : value];
  });
  return Object.fromEntries(entries);
}

/** Replaces the counter that the form gives a new row by an ID. */
const withId = (row: { id?: unknown }) => ({ ...row, id: typeof row.id === 'string' ? row.id : randomUUID() });

/** Creates the handler of an operation. The path, method and result of the operation tell what it does. */
function createHandler(operation: Operation, service: Service, type?: RecordClass) {
  const { method, path, result } = operation;
  const isCreate = method === 'POST' && result.record === CreateResult;
  const isCorrection = method === 'POST' && result.record === UpdateResult && path.endsWith('}');
  const isDetail = method === 'GET' && path.endsWith('/{id}') && result.record === type;

  if (path.endsWith('/{number}/{type}')) return (apiCall: ApiCall) => findRequestDetail(apiCall, service);
  if (path.endsWith('/getiscancelapproved/{id}')) return getCancellationStatus;
  if (isDetail) return getLatestRequestDetail;
  if (isCreate) return (apiCall: ApiCall) => createRequest(apiCall, service, type);
  if (isCorrection) return (apiCall: ApiCall) => correctRequest(apiCall, type);
  if (method === 'DELETE')
    return ({ backOffice, params }: ApiCall) => backOffice.requestStore.deleteListItem(params['id']);
  return undefined;
}

function createRequest({ backOffice, body, account }: ApiCall, service: Service, type?: RecordClass) {
  const request = backOffice.requestStore.createRequest(service, toStoredValues(body, type), account);
  return getCreateResult(request);
}

/**
 * Finds a request by its own number or by its permit number. Everybody can see a permit, but only the owner a request.
 */
function findRequestDetail({ backOffice, params, account }: ApiCall, service: Service) {
  const request = backOffice.requestStore.findLatestByNumber(service, params['number'], params['type']);
  if (!request) return { isFound: false };
  const isVisible = params['type'] === 'permit' || !request.owner || isOwnedBy(request, account);
  return isVisible ? getRequestDetail(request) : { isFound: false };
}

function getLatestRequestDetail({ backOffice, params }: ApiCall) {
  const request = backOffice.requestStore.findLatestRequestOfPermit(params['id']);
  return request ? getRequestDetail(request) : { isFound: false };
}

function getCancellationStatus({ backOffice, params }: ApiCall) {
  const cancellation = backOffice.requestStore.findCancellationOfPermit(params['id']);
  return { isFound: cancellation !== undefined, isCancelApproved: cancellation?.state === 'approved' };
}

function correctRequest({ backOffice, body, params }: ApiCall, type?: RecordClass) {
  const [requestNumber] = Object.values(params);
  const request = backOffice.requestStore.findByRequestNumber(requestNumber);
  if (!request) return { isSuccess: false };
  backOffice.requestStore.correctRequest(request, toStoredValues(body, type));
  return getCreateResult(request);
}

/**
 * Creates a controller that stores, finds, corrects and cancels the requests of a service. `customHandlers` replace the
 * default handlers, and `customSampleValues` replace the generated values of the demo requests.
 */
export function createRequestController<O extends Record<string, Operation>>(
  client: ClientClass<O>,
  service: Service,
  customHandlers: Parameters<typeof createController<O>>[1] = {},
  customSampleValues: Record<string, unknown> = {},
): Controller {
  const operations = Object.entries(client.operations);
  const findOperation = operations.find(([, { path }]) => path.endsWith('/{number}/{type}'))?.[1];
  const type = findOperation?.result.record;
  const handlers = Object.fromEntries(
    operations.map(([name, operation]) => [name, createHandler(operation, service, type)]),
  );
  const sampleValues = type ? createSampleValues(type, service.entity) : {};
  return {
    ...createController(client, { ...handlers, ...customHandlers } as typeof customHandlers & object),
    entity: service.entity,
    service,
    sampleValues: { ...sampleValues, ...customSampleValues },
  };
}
