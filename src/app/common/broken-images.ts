/** Marks pictures that could not be fetched: a browser would draw a torn one in their place. */
export function markBrokenImages(page: Document) {
  const onLoadOrError = ({ type, target }: Event) =>
    target instanceof HTMLImageElement && target.classList.toggle('is-missing', type === 'error');
  for (const type of ['error', 'load']) page.addEventListener(type, onLoadOrError, { capture: true });
}
