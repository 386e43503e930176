import { parseDateTime } from '../src/app/api/core/uae-time';
import { Api, operationNames, requestControllers, sampleValues, type Fault } from './api';
import { addDemoRequests } from './data/demo-requests';
import { accountStatus, demoPassword, type AccountName } from './data/accounts';
import { BackOffice } from './back-office';
import type { State } from './requests';

/** The commands with which tests and developers change the data of the back office. Each public method is a command. */
export class Control {
  backOffice!: BackOffice;
  api!: Api;

  constructor(private readonly log: (message: string) => void) {
    this.reset();
  }

  /** Deletes all data and restores the demo data. */
  reset() {
    this.backOffice = new BackOffice(this.log);
    addDemoRequests(this.backOffice, sampleValues);
    this.api = new Api(this.backOffice);
  }

  /**
   * Lets the next call of an API operation fail, for example of "CasesClient.createNewCase". With `every` all calls
   * fail.
   */
  fault(fault: Fault) {
    if (!operationNames.has(fault.operation)) throw new Error(`There is no operation ${fault.operation}.`);
    this.api.simulateFault(fault);
  }

  /** Sends the delayed responses of an operation, and no longer delays its later calls. */
  release({ operation }: { operation: string }) {
    this.api.sendDelayedResponses(operation);
  }

  /** Returns the recorded API calls, the oldest first. Without `operation` it returns the calls of all operations. */
  calls({ operation }: { operation?: string }) {
    return this.api.calls.filter((call) => !operation || call.operation === operation);
  }

  /** Returns the latest one-time code that was sent to an e-mail address or phone number. */
  code({ address }: { address: string }) {
    return this.backOffice.oneTimeCodes.getLatestCode(address)?.code ?? null;
  }

  expireCode({ address }: { address: string }) {
    this.backOffice.oneTimeCodes.expireLatestCode(address);
  }

  /** Returns the e-mail addresses of all accounts, and the password that the demo accounts share. */
  accounts() {
    return { password: demoPassword, emails: this.backOffice.accounts.map(({ email }) => email) };
  }

  /** Creates an access token for a demo account. `lifetime` is in seconds. */
  signIn({ account, lifetime }: { account: AccountName; lifetime?: number }) {
    const session = this.backOffice.sessions.createSession(this.backOffice.demoAccounts[account], lifetime);
    return { accessToken: session.access_Token, tokenType: session.token_Type, lifetime: session.expires_In };
  }

  /** Sets the lifetime of all access tokens that are created from now on. */
  tokenLifetime({ seconds }: { seconds: number }) {
    this.backOffice.sessions.lifetime = Number(seconds);
  }

  /** Stores a request of a demo account without using the app, and returns its number. */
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
    if (!controller) throw new Error(`${client} has no requests.`);
    const { service, sampleValues } = controller;
    const { requestStore, demoAccounts } = this.backOffice;
    const owner = account && demoAccounts[account];
    const demoRequestOfService = requestStore.findByRequestNumber(`${service.code}-NEW`);
    const documents = [...(demoRequestOfService?.documents ?? [])];
    const request = requestStore.createRequest(service, { ...sampleValues, ...values }, owner, { documents });
    if (state) requestStore.changeState(request, state, comment);
    return request.number;
  }

  /** Changes the state of a request. The applicant sees the comment. */
  move({ number, state, comment }: { number: string; state: State; comment?: string }) {
    const request = this.backOffice.requestStore.findByRequestNumber(number);
    if (!request) throw new Error(`There is no request ${number}.`);
    this.backOffice.requestStore.changeState(request, state, comment || undefined);
  }

  /** Publishes or hides the Ramadan section of the app. */
  ramadan({ publish }: { publish: boolean | string }) {
    this.backOffice.isRamadanPublished = publish === true || publish === 'true';
  }

  /**
   * Sets the current time of the back office, for example to "2025-03-07T23:50". Prayer times and the Hijri year depend
   * on it.
   */
  clock({ time }: { time: string }) {
    this.backOffice.fixedTime = parseDateTime(time);
  }

  /**
   * Sets how many requests for the access token fail before a new account of the national digital identity is ready.
   */
  identityPolls({ count }: { count: number }) {
    this.backOffice.identityProvider.pendingPolls = Number(count);
  }

  /** Sets a new password with the token from the password reset e-mail. */
  resetPassword({ email, token, password }: Record<'email' | 'token' | 'password', string>) {
    const account = this.backOffice.findAccountByEmail(email);
    const isTokenValid = this.backOffice.oneTimeCodes.checkCode(email, token) === 'right';
    if (!account || !isTokenValid) throw new Error('The link has expired.');
    account.password = password;
    this.backOffice.oneTimeCodes.expireLatestCode(email);
  }

  /** Activates a new account. */
  approve({ email }: { email: string }) {
    const account = this.backOffice.findAccountByEmail(email);
    if (!account) throw new Error(`There is no account ${email}.`);
    account.status = accountStatus.active;
  }
}

export type Command = Exclude<keyof Control, 'backOffice' | 'api'>;

const commands = new Set(Object.getOwnPropertyNames(Control.prototype).filter((name) => name !== 'constructor'));

export const isCommand = (name: string): name is Command => commands.has(name);
