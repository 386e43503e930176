/** So long a browser may take to follow a link, or an address that the app has given it. */
const PATIENCE = 1000;

let wanted = -PATIENCE;

/** Whatever takes the app's place in its window now, the person has asked for it. */
export const wantEnd = () => (wanted = performance.now());

/** Some browsers take it for the end of a page when a link calls another app, as a telephone number does. */
const hearCall = (event: Event) => {
  const isCall = (part: EventTarget) => part instanceof HTMLAnchorElement && !part.protocol.startsWith('http');
  if (event.composedPath().some(isCall)) wantEnd();
};

/** Lets the browser ask, in its own words, before the app ends while something would be lost. */
export function askBeforeEnd(wouldLose: () => boolean) {
  addEventListener('click', hearCall);
  addEventListener('beforeunload', (event) => {
    if (!wouldLose() || performance.now() - wanted < PATIENCE) return;
    event.preventDefault();
    // for older browsers
    event.returnValue = true;
  });
}
