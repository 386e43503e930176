import { HttpClient } from '@angular/common/http';
import { Observable, switchMap } from 'rxjs';
import { settings } from '../../../settings';

/**
 * Captcha challenge: the browser must find the salt, a number below `range`, with which PBKDF2 derives `key` from the
 * password `name`.
 */
interface CaptchaChallenge {
  name: string;
  range: number;
  rounds: number;
  key: string;
}

const encodeText = (text: string) => new TextEncoder().encode(text);

/**
 * Solves a captcha challenge, which is a proof of work: tries all salts until the password gives the expected key. Returns
 * the password and the salt, separated by a space, as the API expects them.
 */
async function solveChallenge({ name: password, range, rounds, key }: CaptchaChallenge): Promise<string> {
  const passwordKey = await crypto.subtle.importKey('raw', encodeText(password), 'PBKDF2', false, ['deriveBits']);
  for (let salt = 0; salt < range; salt++) {
    const algorithm = { name: 'PBKDF2', hash: 'SHA-256', salt: encodeText(String(salt)), iterations: rounds };
    const derivedBits = await crypto.subtle.deriveBits(algorithm, passwordKey, 256);
    const derivedKey = btoa(String.fromCharCode(...new Uint8Array(derivedBits)));
    if (derivedKey === key) return `${password} ${salt}`;
  }
  throw new Error('The captcha challenge has no solution.');
}

/**
 * Loads a captcha and emits its solution. The browser solves it without the user. This takes about a second, which is too
 * slow for bots that send many requests.
 */
export const solveCaptcha = (http: HttpClient): Observable<string> =>
  http.get<CaptchaChallenge>(settings.captchaUrl).pipe(switchMap(solveChallenge));
