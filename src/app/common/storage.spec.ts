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

  it('finds what ends with the window where the browser keeps nothing longer', () => {
    vi.spyOn(window, 'localStorage', 'get').mockReturnValue(null as never);
    storage.set('guest', 'Hassan', { isTabOnly: true });
    expect(storage.get('guest')).toBe('Hassan');
    storage.remove('guest');
    expect(storage.get('guest')).toBeNull();
  });
});
