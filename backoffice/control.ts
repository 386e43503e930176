import { parseDateTime } from '../src/app/api/core/uae-time';
import { Api, operationNames, requestControllers, sampleValues, type Fault } from './api';
import { addDemoRequests } from './data/demo-requests';
import { demoPassword, type AccountName } from './data/accounts';
import { BackOffice } from './back-office';
import type { State } from './requests';

/** What tests, and people who try things by hand, can do with the office behind the app's back. */
export class Control {
  backOffice!: BackOffice;
  api!: Api;

  constructor(private readonly log: (message: string) => void) {
    this.reset();
  }

  /** Forgets everything and starts again with the demo data. */
  reset() {
    this.backOffice = new BackOffice(this.log);
    addDemoRequests(this.backOffice, sampleValues);
    this.api = new Api(this.backOffice);
  }

  /** Lets the next call, or every call, of an operation like "CasesClient.createNewCase" go wrong. */
  fault(fault: Fault) {
    if (!operationNames.has(fault.operation)) throw new Error(`There is no operation ${fault.operation}.`);
    this.api.addFault(fault);
  }

  /** Lets the answers go that are held back, and those of calls that are still to come. */
  release({ operation }: { operation: string }) {
    this.api.releaseResponse(operation);
  }

  /** The calls that arrived, of one operation or all, the first one first. */
  calls({ operation }: { operation?: string }) {
    return this.api.calls.filter((call) => !operation || call.operation === operation);
  }

  /** The last one-time code of an e-mail address or telephone number. */
  code({ address }: { address: string }) {
    return this.backOffice.oneTimeCodes.getLatest(address)?.code ?? null;
  }

  expireCode({ address }: { address: string }) {
    this.backOffice.oneTimeCodes.expire(address);
  }

  /** Who can sign in, and with which password. */
  accounts() {
    return { password: demoPassword, emails: this.backOffice.accounts.map(({ email }) => email) };
  }

  /** A token for one of the demo accounts; `lifetime` is in seconds. */
  signIn({ account, lifetime }: { account: AccountName; lifetime?: number }) {
    const session = this.backOffice.sessions.create(this.backOffice.demoAccounts[account], lifetime);
    return { accessToken: session.access_Token, tokenType: session.token_Type, lifetime: session.expires_In };
  }

  /** How many seconds the tokens of the next sign-ins live. */
  tokenLifetime({ seconds }: { seconds: number }) {
    this.backOffice.sessions.lifetime = Number(seconds);
  }

  /** Stores a request as if the account had sent it, with the files of the known ones, and answers its number. */
  request({
    client,
    account,
    values,
    state,
    comment,
  }: {
    client: string;
    account?: AccountName;
    values?: object;
    state?: State;
    comment?: string;
  }) {
    const controller = requestControllers.find(({ name }) => name === client);
    if (!controller) throw new Error(`${client} keeps no requests.`);
    const { service, sampleValues } = controller;
    const { requestStore, demoAccounts } = this.backOffice;
    const owner = account && demoAccounts[account];
    const demoRequest = requestStore.findByNumber(`${service.code}-NEW`);
    const documents = [...(demoRequest?.documents ?? [])];
    const request = requestStore.create(service, { ...sampleValues, ...values }, owner, { documents });
    if (state) requestStore.changeState(request, state, comment);
    return request.number;
  }

  /** Moves a request to a state; `comment` is what the department tells the applicant. */
  move({ number, state, comment }: { number: string; state: State; comment?: string }) {
    const request = this.backOffice.requestStore.findByNumber(number);
    if (!request) throw new Error(`There is no request ${number}.`);
    this.backOffice.requestStore.changeState(request, state, comment || undefined);
  }

  /** Publishes the Ramadan companion, or takes it back. */
  ramadan({ publish }: { publish: boolean | string }) {
    this.backOffice.isRamadanPublished = publish === true || publish === 'true';
  }

  /** Stops the clock by which the next prayer and the current year are told, like "2025-03-07T23:50". */
  clock({ time }: { time: string }) {
    this.backOffice.fixedTime = parseDateTime(time);
  }

  /** How often an account that was registered with the national identity is asked for in vain. */
  identityPolls({ count }: { count: number }) {
    this.backOffice.identityProvider.pendingPolls = Number(count);
  }

  /** The end of the way that begins with a forgotten password: the link's page sends the new one. */
  resetPassword({ email, token, password }: Record<'email' | 'token' | 'password', string>) {
    const account = this.backOffice.findAccount(email);
    if (!account || this.backOffice.oneTimeCodes.check(email, token) !== 'right')
      throw new Error('The link is not valid any more.');
    account.password = password;
    this.backOffice.oneTimeCodes.expire(email);
  }

  /** Approves a new account. */
  approve({ email }: { email: string }) {
    const account = this.backOffice.findAccount(email);
    if (!account) throw new Error(`There is no account ${email}.`);
    account.status = 0;
  }
}

export type Command = Exclude<keyof Control, 'backOffice' | 'api'>;

const commands = new Set(Object.getOwnPropertyNames(Control.prototype).filter((name) => name !== 'constructor'));

export const isCommand = (name: string): name is Command => commands.has(name);
