/** So long a browser may take to follow a link, or an address that the app has given it. */
const PATIENCE = 1000;

let wanted = -PATIENCE;

/** Whatever takes the app's place in its window now, the person has asked for it. */
const wantEnd = () => (wanted = performance.now());

/** Some browsers take it for the end of a page when a link calls another app, as a telephone number does. */
const hearCall = (event: Event) => {
  const isCall = (part: EventTarget) => part instanceof HTMLAnchorElement && !part.protocol.startsWith('http');
  if (event.composedPath().some(isCall)) wantEnd();
};

export type MayEnd = () => boolean | Promise<boolean>;
let mayEnd: MayEnd = () => true;

/** Opens a page in the place of the app, if that may end. Answers whether it does. */
export async function giveWay(url: string, ask = mayEnd): Promise<boolean> {
  if (!(await ask())) return false;
  wantEnd();
  location.assign(url);
  return true;
}

/**
 * Asks before the app ends while something would be lost: where the app itself gives way in its own words, else in those of
 * the browser. An iPhone has none.
 */
export function askBeforeEnd(wouldLose: () => boolean, ask: MayEnd) {
  mayEnd = ask;
  addEventListener('click', hearCall);
  addEventListener('beforeunload', (event) => {
    if (!wouldLose() || performance.now() - wanted < PATIENCE) return;
    event.preventDefault();
    // for older browsers
    event.returnValue = true;
  });
}

/** WebKit empties what says "off" when it wakes a page that it has kept, and what was typed there would be sent unseen. */
export function keepEntries() {
  let silent: Element[] = [];
  const turn = (autocomplete: string) => silent.forEach((one) => one.setAttribute('autocomplete', autocomplete));
  addEventListener('pagehide', () => {
    silent = [...document.querySelectorAll('[autocomplete=off]')];
    turn('on');
  });
  addEventListener('pageshow', () => turn('off'));
}
