import { DOCUMENT, inject, Injectable } from '@angular/core';

/** So long a page stands still before it counts as loaded. */
const SETTLE_TIME = 1000;
/** After so long nothing more is expected to come. */
const RESTORE_TIMEOUT = 60_000;

/** Whoever returns to a page finds the place where he was reading, as soon as the page has loaded that far anew. */
@Injectable({ providedIn: 'root' })
export class ScrollPositions {
  private readonly document = inject(DOCUMENT);

  /** By page, how far down the person was when he left it, until he goes on from there. */
  private readonly positions = new WeakMap<Element, number>();
  /** Ends the search for the place on a page. */
  private readonly restores = new WeakMap<Element, AbortController>();

  start() {
    // the kit's events do not bubble
    const listen = (event: string, handler: (page: Element) => void) =>
      this.document.addEventListener(event, ({ target }) => handler(target as Element), { capture: true });
    listen('ionViewWillEnter', (page) => this.restorePosition(page));
    listen('ionViewWillLeave', (page) => this.savePosition(page));
  }

  /** The page begins at its top: what was read there is not what it shows now. */
  reset(page: Element) {
    this.restores.get(page)?.abort();
    this.positions.delete(page);
    const scrollContainer = getScrollContainer(page);
    if (scrollContainer) this.scrollWhenLoaded(page, scrollContainer, 0);
  }

  private savePosition(page: Element) {
    this.restores.get(page)?.abort();
    const scrollContainer = getScrollContainer(page);
    if (scrollContainer && !this.positions.has(page)) this.positions.set(page, scrollContainer.scrollTop);
  }

  private restorePosition(page: Element) {
    const position = this.positions.get(page);
    const scrollContainer = getScrollContainer(page);
    if (position && scrollContainer) this.scrollWhenLoaded(page, scrollContainer, position);
    else this.positions.delete(page);
  }

  /** Scrolls to a position while the page loads, until the page is high enough or the user does something. */
  private scrollWhenLoaded(page: Element, scrollContainer: Element, position: number) {
    const restore = new AbortController();
    this.restores.set(page, restore);
    const stopRestore = () => {
      this.positions.delete(page);
      restore.abort();
    };
    for (const event of ['pointerdown', 'wheel', 'keydown'])
      page.addEventListener(event, stopRestore, { signal: restore.signal, passive: true });
    keepScrollPosition(scrollContainer, position, restore.signal, stopRestore);
  }
}

/**
 * Sets the scroll position again in each frame in which the height of the content has changed. Calls `onEnd` when the height
 * is stable and the position is reached, or after a timeout.
 */
function keepScrollPosition(scrollContainer: Element, position: number, signal: AbortSignal, onEnd: () => void) {
  const start = performance.now();
  const initialPosition = scrollContainer.scrollTop;
  let lastChange = start;
  let height: number;
  const onFrame = () => {
    if (signal.aborted) return;
    const now = performance.now();
    const hasNewHeight = scrollContainer.scrollHeight !== height;
    if (hasNewHeight) {
      height = scrollContainer.scrollHeight;
      scrollContainer.scrollTop = position;
      lastChange = now;
    }
    const isHeightStable = now - lastChange > SETTLE_TIME;
    // Safari may restore the initial position.
    const isReset = scrollContainer.scrollTop === initialPosition;
    if (!isHeightStable && isReset) scrollContainer.scrollTop = position;
    const isRestored = isHeightStable && Math.abs(scrollContainer.scrollTop - position) <= 1;
    const isTimedOut = now - start > RESTORE_TIMEOUT;
    if (isRestored || isTimedOut) onEnd();
    else requestAnimationFrame(onFrame);
  };
  onFrame();
}

/** The part of a page that scrolls. What stands around pages has none of its own. */
function getScrollContainer(page: Element) {
  const isLayout = !!page.querySelector('ion-router-outlet');
  if (isLayout) return undefined;
  return page.querySelector('ion-content')?.shadowRoot?.querySelector('.inner-scroll');
}
