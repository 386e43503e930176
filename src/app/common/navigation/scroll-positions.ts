import { DOCUMENT, inject, Injectable } from '@angular/core';

/** Milliseconds without a change of the page height after which a page counts as loaded. */
const SETTLE_TIME = 1000;
/** Milliseconds after which the app stops restoring a scroll position, even if the page is still loading. */
const RESTORE_TIMEOUT = 60_000;

/**
 * Restores the scroll position when the user navigates back to a page, as soon as the page has loaded enough content.
 */
@Injectable({ providedIn: 'root' })
export class ScrollPositions {
  private readonly document = inject(DOCUMENT);

  /** Scroll position in pixels of each page that the user has left. */
  private readonly positions = new WeakMap<Element, number>();
  /** Abort controllers that stop the app from restoring the scroll position of a page. */
  private readonly restores = new WeakMap<Element, AbortController>();

  startTrackingScrollPositions() {
    // Listens in the capture phase, because the view events of Ionic do not bubble.
    const listen = (event: string, handler: (page: Element) => void) =>
      this.document.addEventListener(event, ({ target }) => handler(target as Element), { capture: true });
    listen('ionViewWillEnter', (page) => this.restoreScrollPosition(page));
    listen('ionViewWillLeave', (page) => this.saveScrollPosition(page));
  }

  /** Scrolls a page to the top and deletes its stored scroll position, because its content has changed. */
  resetScrollPosition(page: Element) {
    this.restores.get(page)?.abort();
    this.positions.delete(page);
    const scrollContainer = getScrollContainer(page);
    if (scrollContainer) this.scrollWhilePageLoads(page, scrollContainer, 0);
  }

  private saveScrollPosition(page: Element) {
    this.restores.get(page)?.abort();
    const scrollContainer = getScrollContainer(page);
    if (scrollContainer && !this.positions.has(page)) this.positions.set(page, scrollContainer.scrollTop);
  }

  private restoreScrollPosition(page: Element) {
    const position = this.positions.get(page);
    const scrollContainer = getScrollContainer(page);
    if (position && scrollContainer) this.scrollWhilePageLoads(page, scrollContainer, position);
    else this.positions.delete(page);
  }

  /** Keeps a scroll position while the page loads its content, until the user taps, scrolls or presses a key. */
  private scrollWhilePageLoads(page: Element, scrollContainer: Element, position: number) {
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
 * Restores a scroll position whenever the height of the content changes. Calls `onEnd` when the page is loaded or after
 * a timeout.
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
    // Safari sometimes scrolls back to the initial position.
    const isReset = scrollContainer.scrollTop === initialPosition;
    if (!isHeightStable && isReset) scrollContainer.scrollTop = position;
    const isRestored = isHeightStable && Math.abs(scrollContainer.scrollTop - position) <= 1;
    const isTimedOut = now - start > RESTORE_TIMEOUT;
    if (isRestored || isTimedOut) onEnd();
    else requestAnimationFrame(onFrame);
  };
  onFrame();
}

/**
 * Returns the element that scrolls the content of a page. Undefined for layouts, because only the pages inside them
 * scroll.
 */
function getScrollContainer(page: Element) {
  const isLayout = !!page.querySelector('ion-router-outlet');
  if (isLayout) return undefined;
  return page.querySelector('ion-content')?.shadowRoot?.querySelector('.inner-scroll');
}
