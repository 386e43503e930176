import { storage } from './storage';

describe('storage', () => {
  afterEach(() => vi.restoreAllMocks());

  it('keeps a value in memory when the browser storage is full, and deletes its old value from localStorage', () => {
    localStorage.setItem('lang', 'ar');
    const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('No room.', 'QuotaExceededError');
    });
    storage.set('lang', 'en');
    expect([storage.get('lang'), localStorage.getItem('lang')]).toEqual(['en', null]);

    full.mockRestore();
    // Another browser tab stores a value and removes it again.
    localStorage.setItem('lang', 'ar');
    expect(storage.get('lang')).toBe('ar');
    localStorage.removeItem('lang');
    expect(storage.get('lang')).toBeNull();
  });

  it('reads a value from sessionStorage when localStorage is not available', () => {
    vi.spyOn(window, 'localStorage', 'get').mockReturnValue(null as never);
    storage.set('guest', 'Hassan', { isTabOnly: true });
    expect(storage.get('guest')).toBe('Hassan');
    storage.remove('guest');
    expect(storage.get('guest')).toBeNull();
  });
});
