/** What the browser refuses to store, because it stores nothing or has no room left. It lasts as long as the page. */
const kept = new Map<string, string>();

const attempt = <T>(action: () => T): T | undefined => {
  try {
    return action();
  } catch {
    return undefined;
  }
};

/** Local key-value storage. It holds text. */
export const storage = {
  get(key: string): string | null {
    const stored = attempt(() => localStorage.getItem(key)) ?? attempt(() => sessionStorage.getItem(key)) ?? null;
    if (stored === null) return kept.get(key) ?? null;
    // another window has stored a newer value
    kept.delete(key);
    return stored;
  },
  /** What ends with the window is found in no other one. */
  set(key: string, value: unknown, { endsWithWindow = false } = {}) {
    const text = String(value);
    if (endsWithWindow) storage.remove(key);
    kept.delete(key);
    if (attempt(() => ((endsWithWindow ? sessionStorage : localStorage).setItem(key, text), true))) return;
    // the former value would be found at the next start
    storage.remove(key);
    kept.set(key, text);
  },
  /** Whether a new start finds nothing of what is stored now. */
  get isRefused() {
    return kept.size > 0;
  },
  remove(key: string) {
    kept.delete(key);
    attempt(() => localStorage.removeItem(key));
    attempt(() => sessionStorage.removeItem(key));
  },
};
