/** Prevents the browser from opening a file that the user drops outside a file field. */
export function blockFileDrops(page: Document) {
  const blockDrop = (event: DragEvent) => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'none';
  };
  for (const type of ['dragover', 'drop'] as const) page.addEventListener(type, blockDrop);
}
