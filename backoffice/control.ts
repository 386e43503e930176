import { parseDateTime } from '../src/app/api/core/uae-time';
import { MockApi, operationNames, requestControllers, sampleValues, type SimulatedFault } from './api';
import { addDemoRequests } from './data/demo-requests';
import { accountStatus, demoPassword, type AccountName } from './data/accounts';
import { BackOffice } from './back-office';
import type { RequestState } from './requests';

/**
 * The commands with which tests and developers change the data of the mock back office. Each public method is a
 * command.
 */
export class Control {
  backOffice!: BackOffice;
  mockApi!: MockApi;

  constructor(private readonly log: (message: string) => void) {
    this.reset();
  }

  /** Deletes all data of the back office and restores the demo data. */
  reset() {
    this.backOffice = new BackOffice(this.log);
    addDemoRequests(this.backOffice, sampleValues);
    this.mockApi = new MockApi(this.backOffice);
  }

  /**
   * Simulates a fault of an API operation, for example of "CasesClient.createNewCase": an error, a delay or another
   * response.
   */
  fault(simulatedFault: SimulatedFault) {
    if (!operationNames.has(simulatedFault.operation))
      throw new Error(`There is no operation ${simulatedFault.operation}.`);
    this.mockApi.simulateFault(simulatedFault);
  }

  /** Sends the responses of an operation that a simulated fault has delayed. Later responses are no longer delayed. */
  release({ operation }: { operation: string }) {
    this.mockApi.sendDelayedResponses(operation);
  }

  /** Returns the API calls of an operation, the oldest first. Without `operation`, it returns all API calls. */
  calls({ operation }: { operation?: string }) {
    return this.mockApi.calls.filter((call) => !operation || call.operation === operation);
  }

  /** Returns the latest one-time code that was sent to an e-mail address or phone number. */
  code({ address }: { address: string }) {
    return this.backOffice.oneTimeCodes.getLatestCode(address)?.code ?? null;
  }

  expireCode({ address }: { address: string }) {
    this.backOffice.oneTimeCodes.expireLatestCode(address);
  }

  /** Returns the e-mail addresses of all accounts, and the password of the demo accounts. */
  accounts() {
    return { password: demoPassword, emails: this.backOffice.accounts.map(({ email }) => email) };
  }

  /** Creates an access token for a demo account. `lifetime` is the lifetime of the token in seconds. */
  signIn({ account, lifetime }: { account: AccountName; lifetime?: number }) {
    const session = this.backOffice.sessions.createSession(this.backOffice.demoAccounts[account], lifetime);
    return { accessToken: session.access_Token, tokenType: session.token_Type, lifetime: session.expires_In };
  }

  /** Sets the lifetime of new access tokens. */
  tokenLifetime({ seconds }: { seconds: number }) {
    this.backOffice.sessions.lifetime = Number(seconds);
  }

  /** Submits a request for a demo account without the app, and returns the request number. */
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
    state?: RequestState;
    comment?: string;
  }) {
    const controller = requestControllers.find(({ name }) => name === client);
    if (!controller) throw new Error(`${client} has no requests.`);
    const { service, sampleValues } = controller;
    const { requestStore, demoAccounts } = this.backOffice;
    const owner = account && demoAccounts[account];
    // The new request shares the documents of the service's demo request.
    const demoRequestOfService = requestStore.findByRequestNumber(`${service.code}-NEW`);
    const documents = [...(demoRequestOfService?.documents ?? [])];
    const request = requestStore.createRequest(service, { ...sampleValues, ...values }, owner, { documents });
    if (state) requestStore.changeRequestState(request, state, comment);
    return request.number;
  }

  /** Changes the state of a request, for example to "approved". The app shows the comment to the applicant. */
  move({ number, state, comment }: { number: string; state: RequestState; comment?: string }) {
    const request = this.backOffice.requestStore.findByRequestNumber(number);
    if (!request) throw new Error(`There is no request ${number}.`);
    this.backOffice.requestStore.changeRequestState(request, state, comment || undefined);
  }

  /** Shows or hides the Ramadan section of the app. */
  ramadan({ publish }: { publish: boolean | string }) {
    this.backOffice.isRamadanPublished = publish === true || publish === 'true';
  }

  /**
   * Sets the current time of the back office, for example "2025-03-07T23:50", to test prayer times and the Hijri
   * calendar.
   */
  clock({ time }: { time: string }) {
    this.backOffice.fixedTime = parseDateTime(time);
  }

  /** Sets how many attempts to get an access token fail after a registration with the national digital identity. */
  identityPolls({ count }: { count: number }) {
    this.backOffice.identityProvider.pendingPolls = Number(count);
  }

  /** Sets a new password. `token` comes from the password reset e-mail. */
  resetPassword({ email, token, password }: Record<'email' | 'token' | 'password', string>) {
    const account = this.backOffice.findAccountByEmail(email);
    const isTokenValid = this.backOffice.oneTimeCodes.checkCode(email, token) === 'right';
    if (!account || !isTokenValid) throw new Error('The link has expired.');
    account.password = password;
    this.backOffice.oneTimeCodes.expireLatestCode(email);
  }

  /** Activates an account that the department must approve. */
  approve({ email }: { email: string }) {
    const account = this.backOffice.findAccountByEmail(email);
    if (!account) throw new Error(`There is no account ${email}.`);
    account.status = accountStatus.active;
  }
}

export type Command = Exclude<keyof Control, 'backOffice' | 'mockApi'>;

const commands = new Set(Object.getOwnPropertyNames(Control.prototype).filter((name) => name !== 'constructor'));

export const isCommand = (name: string): name is Command => commands.has(name);
