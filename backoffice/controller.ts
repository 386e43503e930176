import type { ClientClass, Operation } from '../src/app/api/core';
import type { Account } from './data/accounts';
import type { ResultData } from './result-data';
import type { BackOffice } from './back-office';
import type { Service } from './requests';
import type { Language } from './text';

/** The data of an API call that a handler receives. */
export interface ApiCall<Names extends string = string> {
  backOffice: BackOffice;
  /** The decoded path and query parameters. A missing query parameter is undefined. */
  params: Record<Names, string>;
  body: Record<string, unknown>;
  language: Language;
  /** The account of the signed-in user. It is undefined if the user is a visitor. */
  account?: Account;
  /**
   * The account of the signed-in user. If the user is a visitor, reading this property ends the API call with status
   * 401.
   */
  readonly signedInAccount: Account;
  /** The origin of the back office server, for example "http://localhost:4300". */
  origin: string;
}

/** An error that a handler throws to end an API call with an HTTP status, for example 404. */
export class HttpError extends Error {
  constructor(readonly status: number) {
    super(`status ${status}`);
  }
}

type Handler<O> =
  O extends Operation<infer _, infer T, infer Names>
    ? (apiCall: ApiCall<Names>) => ResultData<T> | null | undefined | void
    : never;

export interface Controller {
  readonly name: string;
  readonly operations: Readonly<Record<string, Operation>>;
  readonly handlers: Readonly<Record<string, ((apiCall: ApiCall) => unknown) | undefined>>;
  /** The back office table that defines the labels of the returned options. */
  readonly entity?: string;
  /** The service whose requests this controller stores, if any. */
  readonly service?: Service;
  readonly sampleValues?: Record<string, unknown>;
}

/** Creates a controller, which handles the API calls of one API client of the app. */
export const createController = <O extends Record<string, Operation>>(
  client: ClientClass<O>,
  handlers: { [K in keyof O]?: Handler<O[K]> },
): Controller => ({
  name: (client as unknown as { name: string }).name,
  operations: client.operations,
  handlers: handlers as Controller['handlers'],
});
