import { DOCUMENT, inject, Injectable } from '@angular/core';

/** So long a page stands still before it counts as loaded. */
const QUIET = 1000;
/** After so long nothing more is expected to come. */
const PATIENCE = 60_000;

/** Whoever returns to a page finds the place where he was reading, as soon as the page has loaded that far anew. */
@Injectable({ providedIn: 'root' })
export class ReadingPlaces {
  private readonly document = inject(DOCUMENT);

  /** By page, how far down the person was when he left it, until he goes on from there. */
  private readonly places = new WeakMap<Element, number>();
  /** Ends the search for the place on a page. */
  private readonly searches = new WeakMap<Element, AbortController>();

  start() {
    // the kit's events do not bubble
    const listen = (event: string, hear: (page: Element) => void) =>
      this.document.addEventListener(event, ({ target }) => hear(target as Element), { capture: true });
    listen('ionViewWillEnter', (page) => this.enter(page));
    listen('ionViewWillLeave', (page) => this.leave(page));
  }

  /** The page begins at its top: what was read there is not what it shows now. */
  forget(page: Element) {
    this.searches.get(page)?.abort();
    this.places.delete(page);
    const area = areaOf(page);
    if (area) this.lead(page, area, 0);
  }

  private leave(page: Element) {
    this.searches.get(page)?.abort();
    const area = areaOf(page);
    if (area && !this.places.has(page)) this.places.set(page, area.scrollTop);
  }

  private enter(page: Element) {
    const place = this.places.get(page);
    const area = areaOf(page);
    if (place && area) this.lead(page, area, place);
    else this.places.delete(page);
  }

  private lead(page: Element, area: Element, place: number) {
    const search = new AbortController();
    this.searches.set(page, search);
    const goOn = () => {
      this.places.delete(page);
      search.abort();
    };
    for (const event of ['pointerdown', 'wheel', 'keydown'])
      page.addEventListener(event, goOn, { signal: search.signal, passive: true });

    // whatever changes the height of the page, its data, a picture or a part of the kit, is seen before it is drawn
    const start = performance.now();
    const before = area.scrollTop;
    let changed = start;
    let height: number;
    const find = () => {
      if (search.signal.aborted) return;
      const now = performance.now();
      if (area.scrollHeight !== height) {
        height = area.scrollHeight;
        area.scrollTop = place;
        changed = now;
      }
      const isQuiet = now - changed > QUIET;
      // Safari may go back to where the page stood before
      if (!isQuiet && area.scrollTop === before) area.scrollTop = place;
      const isFound = isQuiet && Math.abs(area.scrollTop - place) <= 1;
      if (isFound || now - start > PATIENCE) goOn();
      else requestAnimationFrame(find);
    };
    find();
  }
}

/** The part of a page that scrolls. What stands around pages has none of its own. */
const areaOf = (page: Element) =>
  page.querySelector('ion-router-outlet')
    ? undefined
    : page.querySelector('ion-content')?.shadowRoot?.querySelector('.inner-scroll');
