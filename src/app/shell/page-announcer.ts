import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** How long what a press or a dialog has changed takes to be drawn. */
const DRAWING = 100;

/**
 * Lets a new page speak: its heading gets the focus and names the document. Whoever returns to a page finds the focus
 * where he left it; when what held it has gone, what stood around it takes the focus.
 */
@Injectable({ providedIn: 'root' })
export class PageAnnouncer {
  private readonly document = inject(DOCUMENT);
  private readonly translate = inject(TranslateService);

  /** By page, what had the focus last, and all that stands around it there. */
  private readonly lastFocus = new WeakMap<Element, HTMLElement[]>();
  /** A page has opened below a dialog or the menu. */
  private isWaiting = false;
  private page?: Element;
  private heading?: HTMLElement | null;
  /** Headings change with the language, and some with what the page has loaded. */
  private readonly changes = new MutationObserver(() => this.nameDocument());

  start() {
    this.document.addEventListener('focusin', ({ target }) => {
      const page = (target as Element).closest('.ion-page');
      if (page) this.lastFocus.set(page, wayUp(target as HTMLElement, page));
    });
    const recover = () => setTimeout(() => (this.isWaiting || this.isFocusGone()) && this.takeFocus(), DRAWING);
    this.document.addEventListener('click', recover);
    this.document.addEventListener('ionModalDidDismiss', recover);
    // the kit's events do not bubble
    const enter = ({ target }: Event) => this.enter(target as Element);
    this.document.addEventListener('ionViewDidEnter', enter, { capture: true });
    // the side menu leaves the focus nowhere
    this.document.addEventListener('ionDidClose', () => this.takeFocus());
  }

  /** Tells where the person is. */
  speak() {
    this.heading?.setAttribute('tabindex', '-1');
    focus(this.heading);
  }

  private enter(entered: Element) {
    if (entered.closest('ion-modal')) return;
    const page = entered.querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)') ?? entered;
    this.page = page;
    // a form has a title of its own below the bar that all forms share
    this.heading = page.querySelector<HTMLElement>('.velmo-form-title') ?? page.querySelector('h1');
    this.changes.disconnect();
    if (this.heading) this.changes.observe(this.heading, { characterData: true, childList: true, subtree: true });
    // a name that comes with the page's data is said when it comes, wherever the person is by then
    if (!this.heading?.textContent?.trim()) this.heading?.setAttribute('aria-live', 'polite');
    this.nameDocument();
    this.takeFocus();
  }

  private takeFocus() {
    const { activeElement } = this.document;
    if (!this.page || this.page.contains(activeElement)) return;
    this.isWaiting = !!this.document.querySelector('ion-modal.show-modal, ion-menu.show-menu');
    if (this.isWaiting) return;
    const last = this.lastFocus.get(this.page)?.find((element) => element.isConnected);
    // a box for text would open the keyboard
    if (!last || last.matches('input, textarea')) return this.speak();
    if (this.isFocusGone()) Object.assign(last, { tabIndex: -1 }).style.outline = '0';
    focus(last);
  }

  private isFocusGone(): boolean {
    const [last] = (this.page && this.lastFocus.get(this.page)) ?? [];
    return !!last && !last.isConnected;
  }

  private nameDocument() {
    const names = [this.heading?.textContent?.trim(), this.translate.instant('header.velmoApp.title')];
    this.document.title = names.filter(Boolean).join(' – ');
  }
}

/** An element and all around it, up to its page. */
const wayUp = (element: HTMLElement | null, page: Element): HTMLElement[] =>
  element && element !== page ? [element, ...wayUp(element.parentElement, page)] : [];

/** The kit's buttons hold the element that takes the focus in their shadow. */
const focus = (element?: HTMLElement | null) =>
  (element?.shadowRoot?.querySelector<HTMLElement>('a, button') ?? element)?.focus({ preventScroll: true });
