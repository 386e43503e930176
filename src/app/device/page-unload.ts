/** Milliseconds that a browser may need to leave the page after the user has clicked a link. */
const UNLOAD_TIMEOUT = 1000;

let unloadRequestedAt = -UNLOAD_TIMEOUT;

/** Allows the browser to leave the page without a warning about unsaved changes, because the user has requested it. */
function allowUnload() {
  unloadRequestedAt = performance.now();
}

/**
 * Prevents the warning about unsaved changes when the user clicks a link to another app, for example a phone number.
 * Some browsers fire "beforeunload" for such links.
 */
function onAppLinkClick(event: Event) {
  const isAppLink = (target: EventTarget) => target instanceof HTMLAnchorElement && !target.protocol.startsWith('http');
  if (event.composedPath().some(isAppLink)) allowUnload();
}

export type ConfirmLeaveApp = () => boolean | Promise<boolean>;
let confirmLeaveApp: ConfirmLeaveApp = () => true;

/**
 * Asks the user for confirmation, then opens the URL in the browser tab of the app. Resolves to false if the user stays
 * in the app.
 */
export async function leaveApp(url: string, confirm = confirmLeaveApp): Promise<boolean> {
  if (!(await confirm())) return false;
  allowUnload();
  location.assign(url);
  return true;
}

/**
 * Asks the user for confirmation before they leave the app with unsaved changes. When they close or reload the tab, the
 * browser shows its own dialog instead of calling `confirm`.
 */
export function confirmBeforeUnload(hasUnsavedChanges: () => boolean, confirm: ConfirmLeaveApp) {
  confirmLeaveApp = confirm;
  addEventListener('click', onAppLinkClick);
  addEventListener('beforeunload', (event) => {
    if (!hasUnsavedChanges()) return;
    const isRequestedByUser = performance.now() - unloadRequestedAt < UNLOAD_TIMEOUT;
    if (isRequestedByUser) return;
    event.preventDefault();
    // Older browsers need this instead of `preventDefault()`.
    event.returnValue = true;
  });
}

/**
 * Keeps the user input when the browser restores the page from the bfcache. WebKit clears inputs with
 * autocomplete="off", so this function turns autocomplete on while the page is in the cache.
 */
export function keepInputsInBfcache() {
  let inputs: Element[] = [];
  const setAutocomplete = (value: 'on' | 'off') => {
    for (const input of inputs) input.setAttribute('autocomplete', value);
  };
  addEventListener('pagehide', () => {
    inputs = [...document.querySelectorAll('[autocomplete=off]')];
    setAutocomplete('on');
  });
  addEventListener('pageshow', () => setAutocomplete('off'));
}
