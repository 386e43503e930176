import { storage } from '../common/storage';

const KEY = 'uaepassState';

/**
 * Random text that identifies the latest sign-in at the identity provider. Without it, a link with the authorization
 * code of another person could sign the user in. The state is stored, because the phone may restart the app meanwhile.
 */
export const oauthState = {
  create(): string {
    const state = crypto.randomUUID();
    storage.set(KEY, state);
    return state;
  },
  /** Whether a sign-in is in progress. */
  get exists(): boolean {
    return storage.get(KEY) !== null;
  },
  /** Makes the app ignore the response to a sign-in that is still in progress. */
  remove() {
    storage.remove(KEY);
  },
  /** Whether a response of the identity provider belongs to the latest sign-in. Each state is valid only once. */
  verify(state?: string): boolean {
    const isExpected = this.exists && storage.get(KEY) === state;
    if (isExpected) this.remove();
    return isExpected;
  },
};
