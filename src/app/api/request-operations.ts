import { get, noResult, post, RecordClass, remove } from './core';
import { CancelApproval, CreateResult, UpdateResult } from './shared';

/**
 * Returns the operations that most request controllers share. `body` is the record class that serializes a new request;
 * `true` sends all its properties.
 */
export const requestOperations = <C extends RecordClass>(path: string, detail: C, body: RecordClass | true = true) => ({
  createOrModifyOrRenewRequest: post(path, CreateResult, { body }),
  /** Loads a request. `type` tells whether `number` is a request number ("request") or a permit number ("permit"). */
  getRequest: get(`${path}/{number}/{type}`, detail),
});

/** Returns the operation that submits the correction of a returned request. */
export const correctionOperation = (path: string, body: RecordClass | true = true) => ({
  reviewRequest: post(`${path}/review/{requestNumber}`, UpdateResult, { body }),
});

/** Returns the operation that loads a request or permit for the cancellation form. */
export const cancelFormOperation = <C extends RecordClass>(path: string, detail: C) => ({
  getRequestByRequestOrPermitNumberfoCancelForm: get(
    `${path}/getrequestbyrequestorpermitnumberfocancelform/{number}/{type}`,
    detail,
  ),
});

/** Returns the operation that checks whether a request has a cancellation, and whether it is approved. */
export const cancellationStatusOperation = (path: string) => ({
  getIsCancelApproved: get(`${path}/getiscancelapproved/{id}`, CancelApproval),
});

/** Returns the operation that deletes a list item of a returned request, for example a board member. */
export const deleteRowOperation = (path: string) => remove(`${path}/delete`, noResult, { query: ['id'] });
