import { randomInt, randomUUID } from 'node:crypto';
import type { Account } from './data/accounts';

/** The tokens that signed-in accounts carry. */
export class Sessions {
  private readonly sessionsByToken = new Map<string, { account: Account; expires: number }>();
  /** Seconds that a new token lives. */
  lifetime = 8 * 3600;

  create(account: Account, lifetime = this.lifetime) {
    const token = randomUUID();
    this.sessionsByToken.set(token, { account, expires: Date.now() + lifetime * 1000 });
    return { access_Token: token, token_Type: 'Bearer', expires_In: lifetime };
  }

  findAccount(authorization = '') {
    const session = this.sessionsByToken.get(authorization.split(' ').at(-1) ?? '');
    return session && session.expires > Date.now() ? session.account : undefined;
  }
}

/** What the app is told about a one-time code. */
export const codeCheckIds = { right: '200', expired: '4', wrong: '5' } as const;

/** The last one-time code of every e-mail address and telephone number. */
export class OneTimeCodes {
  private readonly codesByAddress = new Map<string, { code: string; expires: number; subject?: string }>();

  constructor(private readonly log: (message: string) => void) {}

  issue(address: string, subject?: string) {
    const code = String(randomInt(100000, 1000000));
    this.codesByAddress.set(address.toLowerCase(), { code, expires: Date.now() + 5 * 60000, subject });
    this.log(`One-time code for ${address}: ${code}`);
    return code;
  }

  check(address: unknown, code: unknown): keyof typeof codeCheckIds {
    const last = this.getLatest(address);
    if (!last || last.code !== code) return 'wrong';
    return last.expires > Date.now() ? 'right' : 'expired';
  }

  getLatest(address: unknown) {
    return this.codesByAddress.get(String(address).toLowerCase());
  }

  expire(address: string) {
    const last = this.getLatest(address);
    if (last) last.expires = 0;
  }
}
