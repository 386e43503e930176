import { randomInt, randomUUID } from 'node:crypto';
import type { Account } from './data/accounts';

/** Creates access tokens and finds the accounts to which they belong. */
export class Sessions {
  private readonly sessionsByToken = new Map<string, { account: Account; expires: number }>();
  /** The lifetime of new access tokens in seconds. */
  lifetime = 8 * 3600;

  createSession(account: Account, lifetime = this.lifetime) {
    const token = randomUUID();
    this.sessionsByToken.set(token, { account, expires: Date.now() + lifetime * 1000 });
    return { access_Token: token, token_Type: 'Bearer', expires_In: lifetime };
  }

  findAccountByToken(authorization = '') {
    const session = this.sessionsByToken.get(authorization.split(' ').at(-1) ?? '');
    return session && session.expires > Date.now() ? session.account : undefined;
  }
}

/** The message IDs that the API returns for a correct, an expired and a wrong one-time code. */
export const codeCheckIds = { right: '200', expired: '4', wrong: '5' } as const;

/** Creates and checks one-time codes. Only the latest code of an e-mail address or phone number is valid. */
export class OneTimeCodes {
  private readonly codesByAddress = new Map<string, { code: string; expires: number; subject?: string }>();

  constructor(private readonly log: (message: string) => void) {}

  issueCode(address: string, subject?: string) {
    const code = String(randomInt(100000, 1000000));
    this.codesByAddress.set(address.toLowerCase(), { code, expires: Date.now() + 5 * 60000, subject });
    this.log(`One-time code for ${address}: ${code}`);
    return code;
  }

  checkCode(address: unknown, code: unknown): keyof typeof codeCheckIds {
    const last = this.getLatestCode(address);
    if (!last || last.code !== code) return 'wrong';
    return last.expires > Date.now() ? 'right' : 'expired';
  }

  getLatestCode(address: unknown) {
    return this.codesByAddress.get(String(address).toLowerCase());
  }

  expireLatestCode(address: string) {
    const last = this.getLatestCode(address);
    if (last) last.expires = 0;
  }
}
