import type { ClientClass, Operation } from '../src/app/api/core';
import type { Account } from './data/accounts';
import type { ResultData } from './result-data';
import type { BackOffice } from './back-office';
import type { Service } from './requests';
import type { Language } from './text';

/** What a call brings to its controller. */
export interface ApiCall<Names extends string = string> {
  backOffice: BackOffice;
  /** The path and query values, decoded; a query value that was not sent is undefined. */
  params: Record<Names, string>;
  body: Record<string, unknown>;
  language: Language;
  /** The account whose token the call carries, if any. */
  account?: Account;
  /** The same account; without a valid token the call ends here with status 401. */
  readonly signedInAccount: Account;
  /** The address of this server. */
  origin: string;
}

/** Ends a call with a status other than 200. */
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
  /** The entity whose option sets name the choices of its answers. */
  readonly entity?: string;
  /** The kind of request that it keeps, and what its known requests say. */
  readonly service?: Service;
  readonly sampleValues?: Record<string, unknown>;
}

/** A controller: the client's own table, and what the office does for each of its operations. */
export const createController = <O extends Record<string, Operation>>(
  client: ClientClass<O>,
  handlers: { [K in keyof O]?: Handler<O[K]> },
): Controller => ({
  name: (client as unknown as { name: string }).name,
  operations: client.operations,
  handlers: handlers as Controller['handlers'],
});
