import { get, noResult, post, RecordClass, remove } from './core';
import { CancelApproval, CreateResult, UpdateResult } from './shared';

/**
 * Returns the API operations that most government services need. `body` is the class that serializes the request form,
 * or `true` to send the form values unchanged.
 */
export const requestOperations = <C extends RecordClass>(path: string, detail: C, body: RecordClass | true = true) => ({
  createOrModifyOrRenewRequest: post(path, CreateResult, { body }),
  /** Loads a request by its request number or permit number. `type` is "request" or "permit". */
  getRequest: get(`${path}/{number}/{type}`, detail),
});

/** Returns the API operation that submits a request again after the department has returned it for correction. */
export const correctionOperation = (path: string, body: RecordClass | true = true) => ({
  reviewRequest: post(`${path}/review/{requestNumber}`, UpdateResult, { body }),
});

/** Returns the API operation that loads a permit for the cancellation form. */
export const cancelFormOperation = <C extends RecordClass>(path: string, detail: C) => ({
  getRequestByRequestOrPermitNumberfoCancelForm: get(
    `${path}/getrequestbyrequestorpermitnumberfocancelform/{number}/{type}`,
    detail,
  ),
});

/**
 * Returns the API operation that checks whether the user has cancelled a permit, and whether the department has
 * approved the cancellation.
 */
export const cancellationStatusOperation = (path: string) => ({
  getIsCancelApproved: get(`${path}/getiscancelapproved/{id}`, CancelApproval),
});

/** Returns the API operation that deletes a list item of a request, for example a board member. */
export const deleteRowOperation = (path: string) => remove(`${path}/delete`, noResult, { query: ['id'] });
