/** A file that is dropped where nobody takes it does nothing: the browser would open it in the place of the app. */
export function blockFileDrops(page: Document) {
  const blockDrop = (event: DragEvent) => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'none';
  };
  for (const type of ['dragover', 'drop'] as const) page.addEventListener(type, blockDrop);
}
