import type { ClientClass, Operation } from '../src/app/api/core';
import type { Account } from './data/accounts';
import type { ResultData } from './result-data';
import type { BackOffice } from './back-office';
import type { Service } from './requests';
import type { Language } from './text';

/** The data of an API call that a handler receives. */
export interface ApiCall<Names extends string = string> {
  backOffice: BackOffice;
  /** The decoded path and query parameters. A query parameter that the app has not sent is undefined. */
  params: Record<Names, string>;
  body: Record<string, unknown>;
  language: Language;
  /** The account that the access token belongs to. It is undefined for visitors. */
  account?: Account;
  /** The account that the access token belongs to. Reading it without a valid token ends the call with status 401. */
  readonly signedInAccount: Account;
  /** The origin of this server, for example "http://localhost:4300". */
  origin: string;
}

/** Thrown by a handler to end an API call with an HTTP error status. */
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
  /** The back office entity whose option sets contain the labels of the options in the results. */
  readonly entity?: string;
  /** The service whose requests this controller stores. Other controllers have none. */
  readonly service?: Service;
  readonly sampleValues?: Record<string, unknown>;
}

/** Creates a controller that handles the operations of an API client of the app. */
export const createController = <O extends Record<string, Operation>>(
  client: ClientClass<O>,
  handlers: { [K in keyof O]?: Handler<O[K]> },
): Controller => ({
  name: (client as unknown as { name: string }).name,
  operations: client.operations,
  handlers: handlers as Controller['handlers'],
});
