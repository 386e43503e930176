import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { isOnScreen, newest } from '../../device/keyboard.service';
import { Announcer } from '../page/announcer';

/** How long the focus may take from one place to the next, as when a dialog gives it back. */
const MOVING = 100;
/** So long a button has to have the focus again before it takes a key that may have been meant for the message above it. */
const SEEN = 500;

/**
 * Lets a new page speak: its heading gets the focus and names the document. Whoever returns to a page finds the focus
 * where he left it; when what held it has gone, what stood around it takes the focus.
 */
@Injectable({ providedIn: 'root' })
export class PageAnnouncer {
  private readonly document = inject(DOCUMENT);
  private readonly translate = inject(TranslateService);
  private readonly announcer = inject(Announcer);

  /** By page, what had the focus last, and all that stands around it there. */
  private readonly lastFocus = new WeakMap<Element, HTMLElement[]>();
  /** A page has opened below a dialog or the menu. */
  private isWaiting = false;
  private page?: Element;
  private heading?: HTMLElement | null;
  /** What had the focus when the person left the page to which he has returned, until he goes on from there. */
  private left?: HTMLElement;
  /** Headings change with the language and with what the page has loaded, which may also take the focus away with it. */
  private readonly changes = new MutationObserver(() => {
    this.nameDocument();
    this.recover();
  });

  start() {
    this.document.addEventListener('focusin', ({ target }) => {
      if (target !== this.heading && target !== this.left) this.left = undefined;
      const page = (target as Element).closest('.ion-page');
      if (page) this.lastFocus.set(page, wayUp(target as HTMLElement, page));
    });
    this.document.addEventListener('click', holdButton, { capture: true });
    this.document.addEventListener('keydown', endHeldEnter, { capture: true });
    guardReturns(this.document);
    // Safari shows the focus wherever the app puts it, also to those who tap
    const { classList } = this.document.documentElement;
    this.document.addEventListener('pointerdown', () => classList.add('tapped'), { capture: true });
    this.document.addEventListener('keydown', () => classList.remove('tapped'), { capture: true });
    const recoverSoon = () => setTimeout(() => this.recover(), MOVING);
    // what is hidden loses the focus, too
    this.document.addEventListener('focusout', recoverSoon);
    this.document.addEventListener('ionModalDidDismiss', recoverSoon);
    // the kit's events do not bubble
    const enter = ({ target }: Event) => this.enter(target as Element);
    this.document.addEventListener('ionViewDidEnter', enter, { capture: true });
    // the side menu leaves the focus nowhere
    this.document.addEventListener('ionDidClose', () => this.takeFocus());
    // another language brings no other page
    this.translate.onLangChange.subscribe(() => this.announcer.say('ariaLabels.languageChanged'));
  }

  /** Tells where the person is. */
  speak(heading = this.heading) {
    if (heading && heading.tabIndex < 0) heading.tabIndex = -1;
    heading?.focus({ preventScroll: true, focusVisible: false });
  }

  /** Whoever types on is back where he was as soon as a dialog begins to close: nothing that he types goes into it. */
  async returnFrom(modal: HTMLIonModalElement, opener = this.document.activeElement) {
    await modal.onWillDismiss();
    if (isOnScreen()) return;
    // the key that has closed it presses nothing there
    setTimeout(() => {
      modal.classList.add('ion-disable-focus-trap');
      const { activeElement, body } = this.document;
      // the page has led him on already
      if (activeElement !== body && !modal.contains(activeElement)) return;
      const place = newest(opener);
      if (place?.matches(':not(body)') && isThere(place)) focus(place);
      else this.speak();
    });
  }

  /** Whoever comes to a page next begins at its heading. */
  forget(page: Element) {
    this.lastFocus.delete(page);
  }

  private enter(entered: Element) {
    const modal = entered.closest('ion-modal');
    // the name of a dialog says all that it holds; of a page over the page only the heading is read
    if (modal?.matches('.velmo-dialog')) return;
    // a double click has marked what it was on; in a box the selection is the cursor
    if (!this.document.activeElement?.matches('input, textarea')) this.document.getSelection()?.removeAllRanges();
    if (modal) return this.speak(entered.querySelector<HTMLElement>('h1, h2'));
    const page = entered.querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)') ?? entered;
    this.page = page;
    // a form has a title of its own below the bar that all forms share
    this.heading = page.querySelector<HTMLElement>('.velmo-form-title') ?? page.querySelector('h1');
    [this.left] = this.lastFocus.get(page) ?? [];
    this.changes.disconnect();
    this.changes.observe(page, { characterData: true, childList: true, subtree: true });
    // a name that comes with the page's data is said when it comes, wherever the person is by then
    if (!this.heading?.textContent?.trim()) this.heading?.setAttribute('aria-live', 'polite');
    this.nameDocument();
    this.takeFocus();
  }

  /** Does nothing while the person is somewhere else. */
  private recover() {
    const { activeElement, body } = this.document;
    const isNowhere = activeElement === body || (this.left && activeElement === this.heading);
    if (this.isWaiting || (isNowhere && this.isFocusGone())) this.takeFocus();
  }

  private takeFocus() {
    const { activeElement } = this.document;
    const isInUse = activeElement !== this.heading && this.page?.contains(activeElement);
    this.isWaiting = !isInUse && !!this.document.querySelector('ion-modal.show-modal, ion-menu.show-menu');
    if (!this.page || isInUse || this.isWaiting) return;
    const isGone = this.isFocusGone();
    const last = isGone && this.left ? this.drawnAnew(this.left) : this.lastFocus.get(this.page)?.find(isThere);
    // a box for text would open the keyboard
    if (!last || last.matches('input, textarea')) return this.speak();
    if (isGone && !this.left) makePlace(last);
    focus(last);
  }

  private isFocusGone(): boolean {
    const last = this.left ?? (this.page && this.lastFocus.get(this.page)?.[0]);
    return !!last && !isThere(last);
  }

  /** A page that is returned to loads anew: what was left there stands for the same thing as before. */
  private drawnAnew(left: HTMLElement): HTMLElement | undefined {
    const alike = this.page!.querySelectorAll<HTMLElement>(left.localName);
    return [...alike].find((element) => nameOf(element) === nameOf(left) && isThere(element));
  }

  private nameDocument() {
    const names = [this.heading?.textContent?.trim(), this.translate.instant('header.velmoApp.title')];
    this.document.title = names.filter(Boolean).join(' – ');
  }
}

/** An element and all around it, up to its page. */
const wayUp = (element: HTMLElement | null, page: Element): HTMLElement[] =>
  element && element !== page ? [element, ...wayUp(element.parentElement, page)] : [];

/** Whether an element can have the focus. Older phones cannot tell what is hidden. */
const isThere = (element: Element) =>
  (element.checkVisibility?.() ?? element.isConnected) && !element.matches(':disabled, [aria-disabled="true"]');

const nameOf = (element: Element) => element.getAttribute('href') ?? element.textContent;

/** On an iPhone a tap gives no button the focus, which would have no place to return to. */
function holdButton(event: Event) {
  const isButton = (target: EventTarget) => target instanceof Element && target.matches('a, button');
  const button = event.composedPath().find(isButton) as HTMLElement | undefined;
  if (!button?.matches(':focus')) button?.focus({ preventScroll: true, focusVisible: false });
}

/** Enter presses once, however long it is held: by then something else has the focus. */
function endHeldEnter(event: KeyboardEvent) {
  if (!event.repeat || event.key !== 'Enter' || (event.target as Element).matches('textarea')) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** What gets the focus back from a message is pressed by nobody who has pressed once too often there. Boxes take every key. */
function guardReturns(document: Document) {
  let modal: Element | null = null;
  let returned: { target?: EventTarget | null; since: number } = { since: 0 };
  document.addEventListener('focusin', ({ target, timeStamp }) => {
    const above = (target as Element).closest('ion-modal');
    if (modal && modal !== above) returned = { target, since: timeStamp };
    modal = above;
  });
  const guard = (event: KeyboardEvent) => {
    const { key, target, timeStamp } = event;
    if (!/^(Enter| )$/.test(key) || target !== returned.target || timeStamp - returned.since > SEEN) return;
    if ((target as Element).matches('input, select, textarea, .velmo-box')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  document.addEventListener('keydown', guard, { capture: true });
}

/** Lets something have the focus that only stood around what has gone: no ring, and not all that it holds is read out. */
function makePlace(element: HTMLElement) {
  element.tabIndex = -1;
  element.style.outline = '0';
  if (!element.matches('[role], ul, ol, li, dl')) element.setAttribute('role', 'group');
}

/** The kit's buttons hold the element that takes the focus in their shadow. */
const focus = (element?: HTMLElement | null) =>
  (element?.shadowRoot?.querySelector<HTMLElement>('a, button') ?? element)?.focus({ preventScroll: true });
