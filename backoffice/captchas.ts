import { pbkdf2Sync, randomInt, randomUUID } from 'node:crypto';

const range = 100;
const rounds = 10000;
const LIFETIME = 10;

/**
 * Creates and verifies captchas that the browser solves itself. The calculation is slow for the browser and fast for
 * the server.
 */
export class Captchas {
  private readonly expiryTimes = new Map<string, number>();

  createChallenge() {
    const name = randomUUID();
    const solution = randomInt(range);
    const key = pbkdf2Sync(name, String(solution), rounds, 32, 'sha256').toString('base64');
    this.expiryTimes.set(`${name} ${solution}`, Date.now() + LIFETIME * 60000);
    return { name, range, rounds, key, lifetime: LIFETIME * 60 };
  }

  /** Returns whether the solution is correct and has not expired. Each solution is accepted only once. */
  verify(response: unknown) {
    const expires = this.expiryTimes.get(String(response)) ?? 0;
    this.expiryTimes.delete(String(response));
    return expires > Date.now();
  }
}
