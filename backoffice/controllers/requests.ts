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
 * What was sent, under the names of the record that reads it back, whichever letters are capitals there. Rows that the form
 * added carry its own counter: they get identifiers, by which they are removed later.
 */
function toStoredValues(body: Record<string, unknown>, type?: RecordClass) {
  const members = Object.entries(type?.properties ?? {});
  const entries = Object.entries(body).map(([bodyName, value]) => {
    const [name, member] = members.find(([name]) => name.toLowerCase() === bodyName.toLowerCase()) ?? [bodyName];
    const hasIdentifiers = member?.kind === 'records' && 'id' in (member.record?.().properties ?? {});
    if (!hasIdentifiers || !Array.isArray(value)) return [name, value];
    return [name, value.map((row) => ({ ...row, id: typeof row.id === 'string' ? row.id : randomUUID() }))];
  });
  return Object.fromEntries(entries);
}

/** What an operation of a request controller does can be told from its line in the client's table. */
function createHandler(operation: Operation, service: Service, type?: RecordClass) {
  const { method, path, result } = operation;
  if (path.endsWith('/{number}/{type}'))
    return ({ backOffice, params, account }: ApiCall) => {
      const request = backOffice.requestStore.find(service, params['number'], params['type']);
      // a permit can be shown to anybody
      const isVisible = request && (params['type'] === 'permit' || !request.owner || isOwnedBy(request, account));
      return isVisible ? getRequestDetail(request) : { isFound: false };
    };
  if (path.endsWith('/getiscancelapproved/{id}'))
    return ({ backOffice, params }: ApiCall) => {
      const cancellation = backOffice.requestStore.findCancellation(params['id']);
      return { isFound: cancellation !== undefined, isCancelApproved: cancellation?.state === 'approved' };
    };
  if (method === 'GET' && path.endsWith('/{id}') && result.record === type)
    return ({ backOffice, params }: ApiCall) => {
      const request = backOffice.requestStore.findLatest(params['id']);
      return request ? getRequestDetail(request) : { isFound: false };
    };
  if (method === 'DELETE') return ({ backOffice, params }: ApiCall) => backOffice.requestStore.deleteRow(params['id']);
  if (method === 'POST' && result.record === CreateResult)
    return ({ backOffice, body, account }: ApiCall) =>
      getCreateResult(backOffice.requestStore.create(service, toStoredValues(body, type), account));
  if (method === 'POST' && result.record === UpdateResult && path.endsWith('}'))
    return ({ backOffice, body, params }: ApiCall) => {
      const request = backOffice.requestStore.findByNumber(Object.values(params)[0]);
      if (!request) return { isSuccess: false };
      backOffice.requestStore.applyCorrection(request, toStoredValues(body, type));
      return getCreateResult(request);
    };
  return undefined;
}

/**
 * The controller of a kind of request: it keeps what is sent and reads it back as the client's own detail record.
 * `more` serves what only this controller does, and `sample` what its known requests should say.
 */
export function createRequestController<O extends Record<string, Operation>>(
  client: ClientClass<O>,
  service: Service,
  more: Parameters<typeof createController<O>>[1] = {},
  sample: Record<string, unknown> = {},
): Controller {
  const rows = Object.entries(client.operations);
  const type = rows.find(([, { path }]) => path.endsWith('/{number}/{type}'))?.[1].result.record;
  const handlers = Object.fromEntries(rows.map(([name, operation]) => [name, createHandler(operation, service, type)]));
  return {
    ...createController(client, { ...handlers, ...more } as typeof more & object),
    entity: service.entity,
    service,
    sampleValues: { ...(type && createSampleValues(type, service.entity)), ...sample },
  };
}
