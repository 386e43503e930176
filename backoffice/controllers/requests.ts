import { randomUUID } from 'node:crypto';
import type { ClientClass, Operation, RecordClass } from '../../src/app/api/core';
import { CreateResult, UpdateResult } from '../../src/app/api/shared';
import { createController, type ApiCall, type Controller } from '../controller';
import { createSampleValues } from '../data/sample-values';
import { getRequestDetail, isOwnedBy, type Service, type StoredRequest } from '../requests';

export const getCreateResult = ({ id, number, service }: StoredRequest) => ({
  guid: id,
  isSuccess: !service.unsetFlags?.includes('isSuccess'),
  requestNumber: number,
  workingDays: service.workingDays,
});

/**
 * Converts submitted form values to the property names that the app loads, which differ only in upper and lower case.
 * Gives new list items an ID.
 */
function toStoredValues(formValues: Record<string, unknown>, recordClass?: RecordClass) {
  const storedValues: Record<string, unknown> = {};
  const propertyNames = Object.keys(recordClass?.properties ?? {});
  for (const [submittedName, value] of Object.entries(formValues)) {
    const name = propertyNames.find((other) => other.toLowerCase() === submittedName.toLowerCase()) ?? submittedName;
    const property = recordClass?.properties[name];
    const itemsNeedIds = property?.kind === 'records' && 'id' in (property.record?.().properties ?? {});
    storedValues[name] = itemsNeedIds && Array.isArray(value) ? value.map(withId) : value;
  }
  return storedValues;
}

/** Replaces the temporary number of a new list item with an ID. */
const withId = (item: { id?: unknown }) => ({ ...item, id: typeof item.id === 'string' ? item.id : randomUUID() });

/** Creates the default handler of an API operation that creates, corrects or loads a request. */
function createHandler(operation: Operation, service: Service, detailClass?: RecordClass) {
  const { method, path, result } = operation;
  const createsRequest = method === 'POST' && result.record === CreateResult;
  const correctsRequest = method === 'POST' && result.record === UpdateResult && path.endsWith('}');
  const loadsRequestById = method === 'GET' && path.endsWith('/{id}') && result.record === detailClass;

  if (path.endsWith('/{number}/{type}')) return (apiCall: ApiCall) => findRequestDetail(apiCall, service);
  if (path.endsWith('/getiscancelapproved/{id}')) return getCancellationStatus;
  if (loadsRequestById) return getLatestRequestDetail;
  if (createsRequest) return (apiCall: ApiCall) => createRequest(apiCall, service, detailClass);
  if (correctsRequest) return (apiCall: ApiCall) => correctRequest(apiCall, detailClass);
  if (method === 'DELETE') return deleteListItem;
  return undefined;
}

const deleteListItem = ({ backOffice, params }: ApiCall) =>
  backOffice.requestStore.deleteListItemOfRequest(params['id']);

function createRequest({ backOffice, body, account }: ApiCall, service: Service, detailClass?: RecordClass) {
  const request = backOffice.requestStore.createRequest(service, toStoredValues(body, detailClass), account);
  return getCreateResult(request);
}

/**
 * Finds a request by its request number or permit number. Every user can load a permit, but only the owner can load a
 * request.
 */
function findRequestDetail({ backOffice, params, account }: ApiCall, service: Service) {
  const request = backOffice.requestStore.findLatestRequestByNumber(service, params['number'], params['type']);
  if (!request) return { isFound: false };
  const isPermit = params['type'] === 'permit';
  const isDemoRequest = !request.owner;
  const canLoadRequest = isPermit || isDemoRequest || isOwnedBy(request, account);
  return canLoadRequest ? getRequestDetail(request) : { isFound: false };
}

function getLatestRequestDetail({ backOffice, params }: ApiCall) {
  const request = backOffice.requestStore.findLatestRequestForSamePermit(params['id']);
  return request ? getRequestDetail(request) : { isFound: false };
}

function getCancellationStatus({ backOffice, params }: ApiCall) {
  const cancellation = backOffice.requestStore.findCancellationOfPermit(params['id']);
  return { isFound: cancellation !== undefined, isCancelApproved: cancellation?.state === 'approved' };
}

function correctRequest({ backOffice, body, params }: ApiCall, detailClass?: RecordClass) {
  // The request number is the only path parameter, but its name differs between the services.
  const [requestNumber] = Object.values(params);
  const request = backOffice.requestStore.findByRequestNumber(requestNumber);
  if (!request) return { isSuccess: false };
  backOffice.requestStore.correctRequest(request, toStoredValues(body, detailClass));
  return getCreateResult(request);
}

/**
 * Creates the mock API controller for the requests of one government service. `customHandlers` replace its default
 * handlers.
 */
export function createRequestController<O extends Record<string, Operation>>(
  client: ClientClass<O>,
  service: Service,
  customHandlers: Parameters<typeof createController<O>>[1] = {},
  customSampleValues: Record<string, unknown> = {},
): Controller {
  const operations = Object.entries(client.operations);
  const detailOperation = operations.find(([, { path }]) => path.endsWith('/{number}/{type}'))?.[1];
  const detailClass = detailOperation?.result.record;
  const defaultHandlers = Object.fromEntries(
    operations.map(([name, operation]) => [name, createHandler(operation, service, detailClass)]),
  );
  const sampleValues = detailClass ? createSampleValues(detailClass, service.entity) : {};
  return {
    ...createController(client, { ...defaultHandlers, ...customHandlers } as typeof customHandlers & object),
    entity: service.entity,
    service,
    sampleValues: { ...sampleValues, ...customSampleValues },
  };
}
