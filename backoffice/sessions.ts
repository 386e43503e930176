import { randomInt, randomUUID } from 'node:crypto';
import type { Account } from './data/accounts';

/** Creates access tokens, and finds the account that belongs to a token. */
export class Sessions {
  private readonly sessionsByToken = new Map<string, { account: Account; expires: number }>();
  /** The lifetime of new access tokens in seconds. */
  lifetime = 8 * 3600;

  createSession(account: Account, lifetimeInSeconds = this.lifetime) {
    const token = randomUUID();
    this.sessionsByToken.set(token, { account, expires: Date.now() + lifetimeInSeconds * 1000 });
    return { access_Token: token, token_Type: 'Bearer', expires_In: lifetimeInSeconds };
  }

  findSignedInAccount(authorizationHeader = '') {
    const token = authorizationHeader.split(' ').at(-1) ?? '';
    const session = this.sessionsByToken.get(token);
    return session && session.expires > Date.now() ? session.account : undefined;
  }
}

/** The IDs with which the API reports whether a one-time code is right, expired or wrong. */
export const codeCheckIds = { right: '200', expired: '4', wrong: '5' } as const;

/**
 * Creates and checks the one-time codes that users receive by e-mail or text message. Only the latest code is valid.
 */
export class OneTimeCodes {
  private readonly codesByAddress = new Map<string, { code: string; expires: number; serviceId?: string }>();

  constructor(private readonly log: (message: string) => void) {}

  createCode(emailOrPhoneNumber: string, serviceId?: string) {
    const code = String(randomInt(100000, 1000000));
    const fiveMinutes = 5 * 60_000;
    const expires = Date.now() + fiveMinutes;
    this.codesByAddress.set(emailOrPhoneNumber.toLowerCase(), { code, expires, serviceId });
    this.log(`One-time code for ${emailOrPhoneNumber}: ${code}`);
    return code;
  }

  checkCode(emailOrPhoneNumber: unknown, code: unknown): keyof typeof codeCheckIds {
    const latestCode = this.getLatestCode(emailOrPhoneNumber);
    if (!latestCode || latestCode.code !== code) return 'wrong';
    return latestCode.expires > Date.now() ? 'right' : 'expired';
  }

  getLatestCode(emailOrPhoneNumber: unknown) {
    return this.codesByAddress.get(String(emailOrPhoneNumber).toLowerCase());
  }

  expireLatestCode(emailOrPhoneNumber: string) {
    const latestCode = this.getLatestCode(emailOrPhoneNumber);
    if (latestCode) latestCode.expires = 0;
  }
}
