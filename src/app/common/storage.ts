/**
 * Values that the browser could not store, because its storage is disabled or full. They are lost when the page is
 * closed or reloaded.
 */
const memoryStorage = new Map<string, string>();

/**
 * Runs an action and returns its result, or `undefined` after an error. Browsers throw an error if their storage is
 * disabled or full.
 */
const tryOrUndefined = <T>(action: () => T): T | undefined => {
  try {
    return action();
  } catch {
    return undefined;
  }
};

/** Stores strings in the browser, or in memory if the browser storage is disabled or full. */
export const storage = {
  get(key: string): string | null {
    const stored =
      tryOrUndefined(() => localStorage.getItem(key)) ?? tryOrUndefined(() => sessionStorage.getItem(key)) ?? null;
    if (stored === null) return memoryStorage.get(key) ?? null;
    // The value in memory is stale, because another browser tab has stored a new one.
    memoryStorage.delete(key);
    return stored;
  },
  /** Stores a value. With `isTabOnly`, other browser tabs cannot read it, and it is deleted when the tab is closed. */
  set(key: string, value: unknown, { isTabOnly = false } = {}) {
    const text = String(value);
    // Removes the old value from localStorage, because `get` would return that value.
    if (isTabOnly) storage.remove(key);
    memoryStorage.delete(key);
    const isStored = tryOrUndefined(() => {
      const browserStorage = isTabOnly ? sessionStorage : localStorage;
      browserStorage.setItem(key, text);
      return true;
    });
    if (isStored) return;
    // Removes the old value, because the app would read that value at the next start.
    storage.remove(key);
    memoryStorage.set(key, text);
  },
  /** Whether some values are only in memory, so that they are lost when the page is closed or reloaded. */
  get isUnavailable() {
    return memoryStorage.size > 0;
  },
  remove(key: string) {
    memoryStorage.delete(key);
    tryOrUndefined(() => localStorage.removeItem(key));
    tryOrUndefined(() => sessionStorage.removeItem(key));
  },
};
