const isLinkToOtherApp = (target: EventTarget) =>
  target instanceof HTMLAnchorElement && !target.protocol.startsWith('http');

/** Makes the browser ask for confirmation before the user closes or reloads the tab with unsaved changes. */
export function confirmBeforeUnload(hasUnsavedChanges: () => boolean) {
  let opensOtherApp = false;
  addEventListener('click', (event) => {
    opensOtherApp = event.composedPath().some(isLinkToOtherApp);
  });
  addEventListener('beforeunload', (event) => {
    // Some browsers also fire this event for links to other apps, such as phone numbers.
    if (opensOtherApp || !hasUnsavedChanges()) return;
    event.preventDefault();
    // Older browsers need this instead of `preventDefault()`.
    event.returnValue = true;
  });
}
