import { storage } from './storage';

describe('the storage', () => {
  afterEach(() => vi.restoreAllMocks());

  it('remembers what a full browser cannot store, and leaves nothing outdated there', () => {
    localStorage.setItem('lang', 'ar');
    const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('No room.', 'QuotaExceededError');
    });
    storage.set('lang', 'en');
    expect([storage.get('lang'), localStorage.getItem('lang')]).toEqual(['en', null]);

    full.mockRestore();
    // another window finds room, and then removes the value
    localStorage.setItem('lang', 'ar');
    expect(storage.get('lang')).toBe('ar');
    localStorage.removeItem('lang');
    expect(storage.get('lang')).toBeNull();
  });
});
