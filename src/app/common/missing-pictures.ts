/** Marks pictures that could not be fetched: a browser would draw a torn one in their place. */
export function followPictures(page: Document) {
  const mark = ({ type, target }: Event) =>
    target instanceof HTMLImageElement && target.classList.toggle('is-missing', type === 'error');
  for (const type of ['error', 'load']) page.addEventListener(type, mark, { capture: true });
}
