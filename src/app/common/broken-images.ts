/**
 * Adds the CSS class `is-missing` to images that could not be loaded, so that the browser shows no broken-image icon.
 */
export function markBrokenImages(page: Document) {
  const onLoadOrError = ({ type, target }: Event) =>
    target instanceof HTMLImageElement && target.classList.toggle('is-missing', type === 'error');
  for (const type of ['error', 'load']) page.addEventListener(type, onLoadOrError, { capture: true });
}
