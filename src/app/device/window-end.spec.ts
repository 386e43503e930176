/*
 * Plays the leaving and waking of a page with hand-made events: what says "off" must say "on" in
 * between, and "email" must stay as it is.
 */
import { keepEntries } from './window-end';

it('lets a browser that keeps the page keep what is typed there, too', () => {
  document.body.innerHTML =
    '<form autocomplete="off"><input autocomplete="off" /><input autocomplete="email" /></form>';
  // Reads the attributes afresh at each call, in document order: the form, then its two inputs.
  const told = () => [...document.querySelectorAll('[autocomplete]')].map((one) => one.getAttribute('autocomplete'));
  const before = told();
  keepEntries();
  dispatchEvent(new Event('pagehide'));
  expect(told()).toEqual(['on', 'on', 'email']);
  dispatchEvent(new Event('pageshow'));
  expect(told()).toEqual(before);
});
