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

  /** Sends the delayed responses of an API operation, and ends the delay. */
  release({ operation: operationName }: { operation: string }) {
    this.mockApi.sendDelayedResponses(operationName);
  }

  /** Returns the API calls of an operation, the oldest first. Without `operation`, it returns all API calls. */
  calls({ operation: operationName }: { operation?: string }) {
    return this.mockApi.calls.filter(({ operation }) => !operationName || operation === operationName);
  }

  /** Returns the latest one-time code that was sent to an e-mail address or phone number. */
  code({ address: emailOrPhoneNumber }: { address: string }) {
    return this.backOffice.oneTimeCodes.getLatestCode(emailOrPhoneNumber)?.code ?? null;
  }

  expireCode({ address: emailOrPhoneNumber }: { address: string }) {
    this.backOffice.oneTimeCodes.expireLatestCode(emailOrPhoneNumber);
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
  tokenLifetime({ seconds: lifetimeInSeconds }: { seconds: number }) {
    this.backOffice.sessions.lifetime = Number(lifetimeInSeconds);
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
  move({ number: requestNumber, state: newState, comment }: { number: string; state: RequestState; comment?: string }) {
    const request = this.backOffice.requestStore.findByRequestNumber(requestNumber);
    if (!request) throw new Error(`There is no request ${requestNumber}.`);
    this.backOffice.requestStore.changeRequestState(request, newState, comment || undefined);
  }

  /** Shows or hides the Ramadan section of the app. */
  ramadan({ publish: isSectionVisible }: { publish: boolean | string }) {
    this.backOffice.isRamadanPublished = isSectionVisible === true || isSectionVisible === 'true';
  }

  /**
   * Sets the current time of the back office, for example "2025-03-07T23:50", to test prayer times and the Hijri
   * calendar.
   */
  clock({ time: simulatedTime }: { time: string }) {
    this.backOffice.fixedTime = parseDateTime(simulatedTime);
  }

  /** Sets how many requests for an access token fail after a user has registered with the national digital identity. */
  identityPolls({ count: failedTokenRequestCount }: { count: number }) {
    this.backOffice.identityProvider.failedTokenRequestCount = Number(failedTokenRequestCount);
  }

  /** Sets a new password. `token` comes from the password reset e-mail. */
  resetPassword({ email, token, password: newPassword }: Record<'email' | 'token' | 'password', string>) {
    const account = this.backOffice.findAccountByEmail(email);
    const isTokenValid = this.backOffice.oneTimeCodes.checkCode(email, token) === 'right';
    if (!account || !isTokenValid) throw new Error('The link has expired.');
    account.password = newPassword;
    this.backOffice.oneTimeCodes.expireLatestCode(email);
  }

  /** Activates an account that the department must approve. */
  approve({ email: accountEmail }: { email: string }) {
    const account = this.backOffice.findAccountByEmail(accountEmail);
    if (!account) throw new Error(`There is no account ${accountEmail}.`);
    account.status = accountStatus.active;
  }
}

export type Command = Exclude<keyof Control, 'backOffice' | 'mockApi'>;

const commands = new Set(Object.getOwnPropertyNames(Control.prototype).filter((name) => name !== 'constructor'));

export const isCommand = (name: string): name is Command => commands.has(name);
