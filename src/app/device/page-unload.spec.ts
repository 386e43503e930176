import { keepInputsInBfcache } from './page-unload';

it('lets a browser that keeps the page keep what is typed there, too', () => {
  document.body.innerHTML =
    '<form autocomplete="off"><input autocomplete="off" /><input autocomplete="email" /></form>';
  const getAutocompleteValues = () =>
    [...document.querySelectorAll('[autocomplete]')].map((one) => one.getAttribute('autocomplete'));
  const before = getAutocompleteValues();
  keepInputsInBfcache();
  dispatchEvent(new Event('pagehide'));
  expect(getAutocompleteValues()).toEqual(['on', 'on', 'email']);
  dispatchEvent(new Event('pageshow'));
  expect(getAutocompleteValues()).toEqual(before);
});
