/**
 * Values that the browser could not store, because its storage is disabled or full. They are lost when the page is
 * closed or reloaded.
 */
const memoryStorage = new Map<string, string>();

/** Stores strings in the browser, or in memory if the browser storage is disabled or full. */
export const storage = {
  get(key: string): string | null {
    return memoryStorage.get(key) ?? readLocalStorage(key);
  },
  /** Stores a value as text in the browser, or in memory if the browser storage is disabled or full. */
  set(key: string, value: unknown) {
    const text = String(value);
    try {
      localStorage.setItem(key, text);
      memoryStorage.delete(key);
    } catch {
      // Removes the old value from the browser, because the app would read that value at the next start.
      storage.remove(key);
      memoryStorage.set(key, text);
    }
  },
  remove(key: string) {
    memoryStorage.delete(key);
    try {
      localStorage.removeItem(key);
    } catch {
      // The browser storage is disabled, so it contains no value.
    }
  },
};

function readLocalStorage(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}
