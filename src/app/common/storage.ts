/** What the browser refuses to store, because it stores nothing or has no room left. It lasts as long as the page. */
const memoryStorage = new Map<string, string>();

const tryOrUndefined = <T>(action: () => T): T | undefined => {
  try {
    return action();
  } catch {
    return undefined;
  }
};

/** Local key-value storage. It holds text. */
export const storage = {
  get(key: string): string | null {
    const stored =
      tryOrUndefined(() => localStorage.getItem(key)) ?? tryOrUndefined(() => sessionStorage.getItem(key)) ?? null;
    if (stored === null) return memoryStorage.get(key) ?? null;
    // another window has stored a newer value
    memoryStorage.delete(key);
    return stored;
  },
  /** What ends with the window is found in no other one. */
  set(key: string, value: unknown, { isTabOnly = false } = {}) {
    const text = String(value);
    if (isTabOnly) storage.remove(key);
    memoryStorage.delete(key);
    if (tryOrUndefined(() => ((isTabOnly ? sessionStorage : localStorage).setItem(key, text), true))) return;
    // the former value would be found at the next start
    storage.remove(key);
    memoryStorage.set(key, text);
  },
  /** Whether a new start finds nothing of what is stored now. */
  get isUnavailable() {
    return memoryStorage.size > 0;
  },
  remove(key: string) {
    memoryStorage.delete(key);
    tryOrUndefined(() => localStorage.removeItem(key));
    tryOrUndefined(() => sessionStorage.removeItem(key));
  },
};
