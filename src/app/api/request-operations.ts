import { get, noResult, post, RecordClass, remove } from './core';
import { CancelApproval, CreateResult, UpdateResult } from './shared';

/**
 * The operations that nearly every controller of requests has, named and addressed alike. A body that is given a
 * record class is written as that record, any other with every key that it holds.
 */
export const requestOperations = <C extends RecordClass>(path: string, detail: C, body: RecordClass | true = true) => ({
  createOrModifyOrRenewRequest: post(path, CreateResult, { body }),
  /** Reads by the number of a request (type "request") or of an issued permit ("permit"). */
  getRequest: get(`${path}/{number}/{type}`, detail),
});

/** Sends the correction of a request that the back office has returned. */
export const correctionOperation = (path: string, body: RecordClass | true = true) => ({
  reviewRequest: post(`${path}/review/{requestNumber}`, UpdateResult, { body }),
});

/** Looks a request or permit up for a form that cancels it. */
export const cancelFormOperation = <C extends RecordClass>(path: string, detail: C) => ({
  getRequestByRequestOrPermitNumberfoCancelForm: get(
    `${path}/getrequestbyrequestorpermitnumberfocancelform/{number}/{type}`,
    detail,
  ),
});

/** Tells by the identifier of a request whether its cancellation is on file. */
export const cancellationStatusOperation = (path: string) => ({
  getIsCancelApproved: get(`${path}/getiscancelapproved/{id}`, CancelApproval),
});

/** Removes one row of a returned request. */
export const deleteRowOperation = (path: string) => remove(`${path}/delete`, noResult, { query: ['id'] });
