/** Local key-value storage. It holds text; a browser that refuses storage holds nothing. */
export const storage = {
  get(key: string): string | null {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  },
  set(key: string, value: unknown) {
    try {
      localStorage.setItem(key, String(value));
    } catch {
      // the app works without its memory
    }
  },
  remove(key: string) {
    try {
      localStorage.removeItem(key);
    } catch {
      // nothing was stored
    }
  },
};
