/** Makes pages inert while they are closing or hidden, so that a second tap or the keyboard cannot reach them. */
export function makeHiddenPagesInert(document: Document) {
  const setInert = (isInert: boolean) => (event: Event) => {
    (event.target as HTMLElement).inert = isInert;
  };
  // Listens in the capture phase, because the view events of Ionic do not bubble.
  document.addEventListener('ionViewWillLeave', setInert(true), { capture: true });
  document.addEventListener('ionViewWillEnter', setInert(false), { capture: true });
}
