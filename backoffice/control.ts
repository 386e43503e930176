import { readMoment } from '../src/app/api/core/clock';
import { Api, operations, requestControllers, samples, type Fault } from './api';
import { fill } from './data/history';
import { password, type AccountName } from './data/people';
import { Office } from './office';
import type { State } from './requests';

/** What tests, and people who try things by hand, can do with the office behind the app's back. */
export class Control {
  office!: Office;
  api!: Api;

  constructor(private readonly say: (message: string) => void) {
    this.reset();
  }

  /** Forgets everything and starts again with the demo data. */
  reset() {
    this.office = new Office(this.say);
    fill(this.office, samples);
    this.api = new Api(this.office);
  }

  /** Lets the next call, or every call, of an operation like "CasesClient.createNewCase" go wrong. */
  fault(fault: Fault) {
    if (!operations.has(fault.operation)) throw new Error(`There is no operation ${fault.operation}.`);
    this.api.fault(fault);
  }

  /** Lets the answers go that are held back, and those of calls that are still to come. */
  release({ operation }: { operation: string }) {
    this.api.release(operation);
  }

  /** The calls that arrived, of one operation or all, the first one first. */
  calls({ operation }: { operation?: string }) {
    return this.api.calls.filter((call) => !operation || call.operation === operation);
  }

  /** The last one-time code of an e-mail address or telephone number. */
  code({ address }: { address: string }) {
    return this.office.codes.last(address)?.code ?? null;
  }

  expireCode({ address }: { address: string }) {
    this.office.codes.expire(address);
  }

  /** Who can sign in, and with which password. */
  accounts() {
    return { password, emails: this.office.accounts.map(({ email }) => email) };
  }

  /** A token for one of the demo accounts; `lifetime` is in seconds. */
  signIn({ account, lifetime }: { account: AccountName; lifetime?: number }) {
    const session = this.office.sessions.start(this.office.demo[account], lifetime);
    return { accessToken: session.access_Token, tokenType: session.token_Type, lifetime: session.expires_In };
  }

  /** How many seconds the tokens of the next sign-ins live. */
  tokenLifetime({ seconds }: { seconds: number }) {
    this.office.sessions.lifetime = Number(seconds);
  }

  /** Stores a request as if the account had sent it, with the files of the known ones, and answers its number. */
  request({
    client,
    account,
    values,
    ...moved
  }: {
    client: string;
    account?: AccountName;
    values?: object;
    state?: State;
    comment?: string;
  }) {
    const controller = requestControllers.find(({ name }) => name === client);
    if (!controller) throw new Error(`${client} keeps no requests.`);
    const owner = account && this.office.demo[account];
    const { requests } = this.office;
    const documents = [...(requests.byNumber(`${controller.service.code}-NEW`)?.documents ?? [])];
    const request = requests.create(controller.service, { ...controller.sample, ...values }, owner, { documents });
    if (moved.state) this.office.requests.move(request, moved.state, moved.comment);
    return request.number;
  }

  /** Moves a request to a state; `comment` is what the department tells the applicant. */
  move({ number, state, comment }: { number: string; state: State; comment?: string }) {
    const request = this.office.requests.byNumber(number);
    if (!request) throw new Error(`There is no request ${number}.`);
    this.office.requests.move(request, state, comment || undefined);
  }

  /** Publishes the Ramadan companion, or takes it back. */
  ramadan({ publish }: { publish: boolean | string }) {
    this.office.ramadan = publish === true || publish === 'true';
  }

  /** Stops the clock by which the next prayer and the current year are told, like "2025-03-07T23:50". */
  clock({ time }: { time: string }) {
    this.office.stoppedAt = readMoment(time);
  }

  /** How often an account that was registered with the national identity is asked for in vain. */
  identityPolls({ count }: { count: number }) {
    this.office.identities.polls = Number(count);
  }

  /** The end of the way that begins with a forgotten password: the link's page sends the new one. */
  resetPassword({ email, token, password }: Record<'email' | 'token' | 'password', string>) {
    const account = this.office.account(email);
    if (!account || this.office.codes.check(email, token) !== 'right')
      throw new Error('The link is not valid any more.');
    account.password = password;
    this.office.codes.expire(email);
  }

  /** Approves a new account. */
  approve({ email }: { email: string }) {
    const account = this.office.account(email);
    if (!account) throw new Error(`There is no account ${email}.`);
    account.status = 0;
  }
}

export type Command = Exclude<keyof Control, 'office' | 'api'>;

const commands = new Set(Object.getOwnPropertyNames(Control.prototype).filter((name) => name !== 'constructor'));

export const isCommand = (name: string): name is Command => commands.has(name);
