import { randomUUID } from 'node:crypto';
import type { ClientClass, Operation, RecordClass } from '../../src/app/api/core';
import { CreateResult, UpdateResult } from '../../src/app/api/shared';
import { controller, type Call, type Controller } from '../call';
import { sampleOf } from '../data/sample';
import { detail, isOf, type Service, type StoredRequest } from '../requests';

export const accepted = ({ id, number, service }: StoredRequest) => ({
  guid: id,
  isSuccess: true,
  requestNumber: number,
  workingDays: service.workingDays,
});

/**
 * What was sent, under the names of the record that reads it back, whichever letters are capitals there. Rows that the form
 * added carry its own counter: they get identifiers, by which they are removed later.
 */
function recordOf(body: Record<string, unknown>, type?: RecordClass) {
  const members = Object.entries(type?.members ?? {});
  const entries = Object.entries(body).map(([sent, value]) => {
    const [name, member] = members.find(([name]) => name.toLowerCase() === sent.toLowerCase()) ?? [sent];
    const hasIdentifiers = member?.kind === 'records' && 'id' in (member.record?.().members ?? {});
    if (!hasIdentifiers || !Array.isArray(value)) return [name, value];
    return [name, value.map((row) => ({ ...row, id: typeof row.id === 'string' ? row.id : randomUUID() }))];
  });
  return Object.fromEntries(entries);
}

/** What an operation of a request controller does can be told from its line in the client's table. */
function handlerOf(operation: Operation, service: Service, type?: RecordClass) {
  const { method, path, result } = operation;
  if (path.endsWith('/{number}/{type}'))
    return ({ office, values, account }: Call) => {
      const request = office.requests.find(service, values['number'], values['type']);
      // a permit can be shown to anybody
      const isOpen = request && (values['type'] === 'permit' || !request.owner || isOf(request, account));
      return isOpen ? detail(request) : { isFound: false };
    };
  if (path.endsWith('/getiscancelapproved/{id}'))
    return ({ office, values }: Call) => {
      const cancellation = office.requests.cancellation(values['id']);
      return { isFound: cancellation !== undefined, isCancelApproved: cancellation?.state === 'approved' };
    };
  if (method === 'GET' && path.endsWith('/{id}') && result.record === type)
    return ({ office, values }: Call) => {
      const request = office.requests.latest(values['id']);
      return request ? detail(request) : { isFound: false };
    };
  if (method === 'DELETE') return ({ office, values }: Call) => office.requests.removeRow(values['id']);
  if (method === 'POST' && result.record === CreateResult)
    return ({ office, body, account }: Call) =>
      accepted(office.requests.create(service, recordOf(body, type), account));
  if (method === 'POST' && result.record === UpdateResult && path.endsWith('}'))
    return ({ office, body, values }: Call) => {
      const request = office.requests.byNumber(Object.values(values)[0]);
      if (!request) return { isSuccess: false };
      office.requests.review(request, recordOf(body, type));
      return accepted(request);
    };
  return undefined;
}

/**
 * The controller of a kind of request: it keeps what is sent and reads it back as the client's own detail record.
 * `more` serves what only this controller does, and `sample` what its known requests should say.
 */
export function requestController<O extends Record<string, Operation>>(
  client: ClientClass<O>,
  service: Service,
  more: Parameters<typeof controller<O>>[1] = {},
  sample: Record<string, unknown> = {},
): Controller {
  const rows = Object.entries(client.operations);
  const type = rows.find(([, { path }]) => path.endsWith('/{number}/{type}'))?.[1].result.record;
  const handlers = Object.fromEntries(rows.map(([name, operation]) => [name, handlerOf(operation, service, type)]));
  return {
    ...controller(client, { ...handlers, ...more } as typeof more & object),
    entity: service.entity,
    service,
    sample: { ...(type && sampleOf(type, service.entity)), ...sample },
  };
}
