/** So long a browser may take to follow a link, or an address that the app has given it. */
const UNLOAD_TIMEOUT = 1000;

let unloadRequestedAt = -UNLOAD_TIMEOUT;

/** Whatever takes the app's place in its window now, the person has asked for it. */
function allowUnload() {
  unloadRequestedAt = performance.now();
}

/** Some browsers take it for the end of a page when a link calls another app, as a telephone number does. */
function onAppLinkClick(event: Event) {
  const isAppLink = (target: EventTarget) => target instanceof HTMLAnchorElement && !target.protocol.startsWith('http');
  if (event.composedPath().some(isAppLink)) allowUnload();
}

export type ConfirmLeaveApp = () => boolean | Promise<boolean>;
let confirmLeaveApp: ConfirmLeaveApp = () => true;

/** Opens a page in the place of the app, if that may end. Answers whether it does. */
export async function leaveApp(url: string, confirm = confirmLeaveApp): Promise<boolean> {
  if (!(await confirm())) return false;
  allowUnload();
  location.assign(url);
  return true;
}

/**
 * Asks before the app ends while something would be lost: where the app itself gives way in its own words, else in those of
 * the browser. An iPhone has none.
 */
export function confirmBeforeUnload(hasUnsavedChanges: () => boolean, confirm: ConfirmLeaveApp) {
  confirmLeaveApp = confirm;
  addEventListener('click', onAppLinkClick);
  addEventListener('beforeunload', (event) => {
    if (!hasUnsavedChanges()) return;
    const isRequestedByUser = performance.now() - unloadRequestedAt < UNLOAD_TIMEOUT;
    if (isRequestedByUser) return;
    event.preventDefault();
    // for older browsers
    event.returnValue = true;
  });
}

/** WebKit empties what says "off" when it wakes a page that it has kept, and what was typed there would be sent unseen. */
export function keepInputsInBfcache() {
  let inputs: Element[] = [];
  const setAutocomplete = (autocomplete: string) =>
    inputs.forEach((one) => one.setAttribute('autocomplete', autocomplete));
  addEventListener('pagehide', () => {
    inputs = [...document.querySelectorAll('[autocomplete=off]')];
    setAutocomplete('on');
  });
  addEventListener('pageshow', () => setAutocomplete('off'));
}
