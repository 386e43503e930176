import { storage } from '../common/storage';

const KEY = 'uaepassState';

/**
 * OAuth state of the latest sign-in. It is stored, because the response may arrive in another browser tab or after a
 * restart of the app.
 */
export const oauthState = {
  /** Creates and stores a random OAuth state. */
  create(): string {
    const characters = 'abcdefghijkmnpqrstuvwxyz23456789';
    const randomBytes = crypto.getRandomValues(new Uint8Array(15));
    const state = Array.from(randomBytes, (byte) => characters[byte % characters.length]).join('');
    storage.set(KEY, state);
    return state;
  },
  /** Returns the stored OAuth state and removes it from the storage. */
  take(): string | null {
    const state = storage.get(KEY);
    storage.remove(KEY);
    return state;
  },
  /** Whether `state` is the stored OAuth state. A matching state is removed, because it is valid only once. */
  verify(state?: string): boolean {
    const isExpected = !!state && state === storage.get(KEY);
    if (isExpected) storage.remove(KEY);
    return isExpected;
  },
};
