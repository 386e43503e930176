import { pbkdf2Sync, randomInt, randomUUID } from 'node:crypto';

/** The solution is a number below this one. */
const range = 100;
/** The number of hash rounds for each number that the browser tries. */
const rounds = 10000;
/** In seconds. */
const LIFETIME = 600;

/**
 * Creates and verifies captchas that the browser solves itself. The calculation is slow for the browser and fast for
 * the server.
 */
export class Captchas {
  private readonly expiryTimes = new Map<string, number>();

  /** Creates a captcha. The browser must find the number that, hashed with `name`, results in `key`. */
  createChallenge() {
    const name = randomUUID();
    const solution = randomInt(range);
    const key = pbkdf2Sync(name, String(solution), rounds, 32, 'sha256').toString('base64');
    this.expiryTimes.set(`${name} ${solution}`, Date.now() + LIFETIME * 1000);
    return { name, range, rounds, key, lifetime: LIFETIME };
  }

  /** Returns whether the solution is correct and has not expired. Each solution is accepted only once. */
  verify(solution: unknown) {
    const expiryTime = this.expiryTimes.get(String(solution)) ?? 0;
    this.expiryTimes.delete(String(solution));
    return expiryTime > Date.now();
  }
}
