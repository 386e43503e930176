import { storage } from '../common/storage';

const KEY = 'uaepassState';

/**
 * The question to the national identity that was asked last. Its answer may come to another window, or to an app that has
 * started anew: there it counts only if it brings back what went with the question, and only once.
 */
export const oauthState = {
  /** Fifteen letters and digits, to go with the question. */
  create(): string {
    const characters = 'abcdefghijkmnpqrstuvwxyz23456789';
    const randomBytes = crypto.getRandomValues(new Uint8Array(15));
    const state = Array.from(randomBytes, (byte) => characters[byte % characters.length]).join('');
    storage.set(KEY, state);
    return state;
  },
  /** What went with it, for whoever follows its answer. */
  take(): string | null {
    const state = storage.get(KEY);
    storage.remove(KEY);
    return state;
  },
  verify(state?: string): boolean {
    const isExpected = !!state && state === storage.get(KEY);
    if (isExpected) storage.remove(KEY);
    return isExpected;
  },
};
