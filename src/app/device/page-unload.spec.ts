/*
 * Checks that `pagehide` switches `autocomplete` from "off" to "on" and that `pageshow` restores
 * it.
 */
import { keepInputsInBfcache } from './page-unload';

it('inputs with autocomplete="off" keep their values when the browser restores the page from the bfcache', () => {
  document.body.innerHTML =
    '<form autocomplete="off"><input autocomplete="off" /><input autocomplete="email" /></form>';
  // Lists the values in document order: the form, its first input, then the email input, which
  // must stay unchanged.
  const getAutocompleteValues = () =>
    [...document.querySelectorAll('[autocomplete]')].map((one) => one.getAttribute('autocomplete'));
  const before = getAutocompleteValues();
  keepInputsInBfcache();
  dispatchEvent(new Event('pagehide'));
  expect(getAutocompleteValues()).toEqual(['on', 'on', 'email']);
  dispatchEvent(new Event('pageshow'));
  expect(getAutocompleteValues()).toEqual(before);
});
