import { pbkdf2Sync, randomInt, randomUUID } from 'node:crypto';

/** The solution of a captcha is a random number from 0 to 99. */
const range = 100;
/** The number of PBKDF2 iterations for each hash. */
const rounds = 10000;
/** The time in seconds in which the browser must solve a captcha. */
const LIFETIME = 600;

/**
 * Creates captchas that the browser solves without the user: the browser tries numbers until one has the right hash.
 */
export class Captchas {
  private readonly expiryTimes = new Map<string, number>();

  /**
   * Creates a captcha. The browser must find the number whose PBKDF2 hash, with `name` as the password, equals `key`.
   */
  createCaptcha() {
    const name = randomUUID();
    const solution = randomInt(range);
    const key = pbkdf2Sync(name, String(solution), rounds, 32, 'sha256').toString('base64');
    this.expiryTimes.set(`${name} ${solution}`, Date.now() + LIFETIME * 1000);
    return { name, range, rounds, key, lifetime: LIFETIME };
  }

  /** Whether a captcha solution is correct and has not expired. Each solution is accepted only once. */
  isSolutionValid(solution: unknown) {
    const expiryTime = this.expiryTimes.get(String(solution)) ?? 0;
    this.expiryTimes.delete(String(solution));
    return expiryTime > Date.now();
  }
}
