import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/**
 * Lets a new page speak: its heading gets the focus and names the document. Whoever returns to a page finds the focus
 * where he left it.
 */
@Injectable({ providedIn: 'root' })
export class PageAnnouncer {
  private readonly document = inject(DOCUMENT);
  private readonly translate = inject(TranslateService);

  private readonly lastFocus = new WeakMap<Element, HTMLElement>();
  private heading?: HTMLElement | null;
  /** Headings change with the language, and some with what the page has loaded. */
  private readonly changes = new MutationObserver(() => this.nameDocument());

  start() {
    // the kit's events do not bubble
    const listen = (event: string, handler: (page: Element) => void) =>
      this.document.addEventListener(event, ({ target }) => handler(target as Element), { capture: true });
    listen('ionViewWillLeave', (page) => this.leave(page));
    listen('ionViewDidEnter', (page) => this.enter(page));
  }

  private leave(page: Element) {
    const focused = this.document.activeElement;
    if (focused && page.contains(focused)) this.lastFocus.set(page, focused as HTMLElement);
  }

  private enter(entered: Element) {
    if (entered.closest('ion-modal')) return;
    const page = entered.querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)') ?? entered;
    // a form has a title of its own below the bar that all forms share
    this.heading = page.querySelector<HTMLElement>('.velmo-form-title') ?? page.querySelector('h1');
    this.changes.disconnect();
    if (this.heading) this.changes.observe(this.heading, { characterData: true, childList: true, subtree: true });
    this.nameDocument();

    const { activeElement } = this.document;
    if (page.contains(activeElement) || this.document.querySelector('ion-modal.show-modal')) return;
    const last = this.lastFocus.get(page);
    // a box for text would open the keyboard
    if (last?.isConnected && !last.matches('input, textarea')) return focus(last);
    this.heading?.setAttribute('tabindex', '-1');
    focus(this.heading);
  }

  private nameDocument() {
    const names = [this.heading?.textContent?.trim(), this.translate.instant('header.velmoApp.title')];
    this.document.title = names.filter(Boolean).join(' – ');
  }
}

/** The kit's buttons hold the element that takes the focus in their shadow. */
const focus = (element?: HTMLElement | null) =>
  (element?.shadowRoot?.querySelector<HTMLElement>('a, button') ?? element)?.focus({ preventScroll: true });
