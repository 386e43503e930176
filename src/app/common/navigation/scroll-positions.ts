import { DOCUMENT, inject, Injectable } from '@angular/core';

/** Milliseconds without a change of its height after which a page counts as loaded. */
const SETTLE_TIME = 1000;
/** Milliseconds after which the app stops waiting for the content of a page. */
const RESTORE_TIMEOUT = 60_000;

/** Restores the scroll position when the user returns to a page, as soon as enough content is loaded. */
@Injectable({ providedIn: 'root' })
export class ScrollPositions {
  private readonly document = inject(DOCUMENT);

  /** Scroll position of each page that the user has left, in pixels. Deleted when the position is restored. */
  private readonly positions = new WeakMap<Element, number>();
  /** Aborts the restoring of a page's scroll position. */
  private readonly restores = new WeakMap<Element, AbortController>();

  start() {
    // Needs the capture phase, because the view events of Ionic do not bubble.
    const listen = (event: string, handler: (page: Element) => void) =>
      this.document.addEventListener(event, ({ target }) => handler(target as Element), { capture: true });
    listen('ionViewWillEnter', (page) => this.restorePosition(page));
    listen('ionViewWillLeave', (page) => this.savePosition(page));
  }

  /** Scrolls a page to the top and forgets its position, because its content has changed. */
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

  /** Scrolls to a position while the page loads. Stops when the user taps, scrolls or types. */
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
 * Scrolls to a position again whenever the height of the content changes. Calls `onEnd` when the height is stable and
 * the position is reached, or after a timeout.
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
    // Safari may scroll back to the initial position.
    const isReset = scrollContainer.scrollTop === initialPosition;
    if (!isHeightStable && isReset) scrollContainer.scrollTop = position;
    const isRestored = isHeightStable && Math.abs(scrollContainer.scrollTop - position) <= 1;
    const isTimedOut = now - start > RESTORE_TIMEOUT;
    if (isRestored || isTimedOut) onEnd();
    else requestAnimationFrame(onFrame);
  };
  onFrame();
}

/** Returns the element of a page that scrolls. Layouts with a router outlet have none. */
function getScrollContainer(page: Element) {
  const isLayout = !!page.querySelector('ion-router-outlet');
  if (isLayout) return undefined;
  return page.querySelector('ion-content')?.shadowRoot?.querySelector('.inner-scroll');
}
