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
    storage.set('lang', 'ar');
    expect([storage.get('lang'), localStorage.getItem('lang')]).toEqual(['ar', 'ar']);
  });

  it('keeps values in memory when the browser storage is disabled', () => {
    vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
      throw new DOMException('Denied.', 'SecurityError');
    });
    storage.set('lang', 'en');
    expect(storage.get('lang')).toBe('en');
    storage.remove('lang');
    expect(storage.get('lang')).toBeNull();
  });
});
