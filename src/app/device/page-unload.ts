/** Milliseconds after a click in which the browser can open another app. */
const APP_OPENING_TIME = 1000;

const isLinkToOtherApp = (target: EventTarget) =>
  target instanceof HTMLAnchorElement && !target.protocol.startsWith('http');

/** Makes the browser ask for confirmation before the user closes or reloads the tab with unsaved changes. */
export function confirmBeforeUnload(hasUnsavedChanges: () => boolean) {
  let otherAppOpenedAt = -Infinity;
  const rememberLinkToOtherApp = (event: Event) => {
    if (event.composedPath().some(isLinkToOtherApp)) otherAppOpenedAt = performance.now();
  };
  // Listens in the capture phase, because links in texts of the back office stop the event.
  addEventListener('click', rememberLinkToOtherApp, { capture: true });
  addEventListener('beforeunload', (event) => {
    // Some browsers also fire this event for links to other apps, such as phone numbers.
    const isOpeningOtherApp = performance.now() - otherAppOpenedAt < APP_OPENING_TIME;
    if (isOpeningOtherApp || !hasUnsavedChanges()) return;
    event.preventDefault();
    // Older browsers need this instead of `preventDefault()`.
    event.returnValue = true;
  });
}
