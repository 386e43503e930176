import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { findCurrentInput, hasOnScreenKeyboard } from '../../device/keyboard.service';
import { LiveAnnouncer } from '../page/live-announcer';

/** How long the focus may take from one place to the next, as when a dialog gives it back. */
const FOCUS_CHANGE_TIME = 100;
/** So long a button has to have the focus again before it takes a key that may have been meant for the message above it. */
const MIN_FOCUS_TIME = 500;

/**
 * Lets a new page speak: its heading gets the focus and names the document. Whoever returns to a page finds the focus
 * where he left it; when what held it has gone, what stood around it takes the focus.
 */
@Injectable({ providedIn: 'root' })
export class PageFocus {
  private readonly document = inject(DOCUMENT);
  private readonly translate = inject(TranslateService);
  private readonly liveAnnouncer = inject(LiveAnnouncer);

  /** By page, what had the focus last, and all that stands around it there. */
  private readonly focusPaths = new WeakMap<Element, HTMLElement[]>();
  /** A page has opened below a dialog or the menu. */
  private isBehindOverlay = false;
  private page?: Element;
  private heading?: HTMLElement | null;
  /** What had the focus when the person left the page to which he has returned, until he goes on from there. */
  private lastFocused?: HTMLElement;
  /** Headings change with the language and with what the page has loaded, which may also take the focus away with it. */
  private readonly contentObserver = new MutationObserver(() => {
    this.updateDocumentTitle();
    this.recoverFocus();
  });

  start() {
    this.document.addEventListener('focusin', ({ target }) => {
      if (target !== this.heading && target !== this.lastFocused) this.lastFocused = undefined;
      const page = (target as Element).closest('.ion-page');
      if (page) this.focusPaths.set(page, getElementWithAncestors(target as HTMLElement, page));
    });
    this.document.addEventListener('click', focusTappedButton, { capture: true });
    this.document.addEventListener('keydown', ignoreRepeatedEnter, { capture: true });
    ignoreKeysAfterModal(this.document);
    // Safari shows the focus wherever the app puts it, also to those who tap
    const { classList } = this.document.documentElement;
    this.document.addEventListener('pointerdown', () => classList.add('tapped'), { capture: true });
    this.document.addEventListener('keydown', () => classList.remove('tapped'), { capture: true });
    const recoverSoon = () => setTimeout(() => this.recoverFocus(), FOCUS_CHANGE_TIME);
    // what is hidden loses the focus, too
    this.document.addEventListener('focusout', recoverSoon);
    this.document.addEventListener('ionModalDidDismiss', recoverSoon);
    // the kit's events do not bubble
    const enter = ({ target }: Event) => this.onViewEntered(target as Element);
    this.document.addEventListener('ionViewDidEnter', enter, { capture: true });
    // the side menu leaves the focus nowhere
    this.document.addEventListener('ionDidClose', () => this.focusPage());
    // another language brings no other page
    this.translate.onLangChange.subscribe(() => this.liveAnnouncer.announce('ariaLabels.languageChanged'));
  }

  /** Tells where the person is. */
  focusHeading(heading = this.heading) {
    if (heading && heading.tabIndex < 0) heading.tabIndex = -1;
    heading?.focus({ preventScroll: true, focusVisible: false });
  }

  /** Whoever types on is back where he was as soon as a dialog begins to close: nothing that he types goes into it. */
  async restoreFocusAfter(modal: HTMLIonModalElement, opener = this.document.activeElement) {
    await modal.onWillDismiss();
    if (hasOnScreenKeyboard()) return;
    // the key that has closed it presses nothing there
    setTimeout(() => {
      modal.classList.add('ion-disable-focus-trap');
      const { activeElement, body } = this.document;
      // the page has led him on already
      if (activeElement !== body && !modal.contains(activeElement)) return;
      const focusTarget = findCurrentInput(opener);
      if (focusTarget?.matches(':not(body)') && isFocusable(focusTarget)) focusControl(focusTarget);
      else this.focusHeading();
    });
  }

  /** Whoever comes to a page next begins at its heading. */
  clearLastFocus(page: Element) {
    this.focusPaths.delete(page);
  }

  private onViewEntered(entered: Element) {
    const modal = entered.closest('ion-modal');
    // the name of a dialog says all that it holds; of a page over the page only the heading is read
    if (modal?.matches('.velmo-dialog')) return;
    // a double click has marked what it was on; in a box the selection is the cursor
    if (!this.document.activeElement?.matches('input, textarea')) this.document.getSelection()?.removeAllRanges();
    if (modal) return this.focusHeading(entered.querySelector<HTMLElement>('h1, h2'));
    const page = entered.querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)') ?? entered;
    this.page = page;
    // a form has a title of its own below the bar that all forms share
    this.heading = page.querySelector<HTMLElement>('.velmo-form-title') ?? page.querySelector('h1');
    [this.lastFocused] = this.focusPaths.get(page) ?? [];
    this.contentObserver.disconnect();
    this.contentObserver.observe(page, { characterData: true, childList: true, subtree: true });
    // a name that comes with the page's data is said when it comes, wherever the person is by then
    if (!this.heading?.textContent?.trim()) this.heading?.setAttribute('aria-live', 'polite');
    this.updateDocumentTitle();
    this.focusPage();
  }

  /** Does nothing while the person is somewhere else. */
  private recoverFocus() {
    const { activeElement, body } = this.document;
    const hasNoFocus = activeElement === body || (this.lastFocused && activeElement === this.heading);
    if (this.isBehindOverlay || (hasNoFocus && this.isFocusLost())) this.focusPage();
  }

  private focusPage() {
    const { activeElement } = this.document;
    const isFocusInPage = activeElement !== this.heading && this.page?.contains(activeElement);
    this.isBehindOverlay = !isFocusInPage && !!this.document.querySelector('ion-modal.show-modal, ion-menu.show-menu');
    if (!this.page || isFocusInPage || this.isBehindOverlay) return;
    const isFocusLost = this.isFocusLost();
    const focusTarget =
      isFocusLost && this.lastFocused
        ? this.findReplacement(this.lastFocused)
        : this.focusPaths.get(this.page)?.find(isFocusable);
    // a box for text would open the keyboard
    if (!focusTarget || focusTarget.matches('input, textarea')) return this.focusHeading();
    if (isFocusLost && !this.lastFocused) makeFocusable(focusTarget);
    focusControl(focusTarget);
  }

  private isFocusLost(): boolean {
    const last = this.lastFocused ?? (this.page && this.focusPaths.get(this.page)?.[0]);
    return !!last && !isFocusable(last);
  }

  /** A page that is returned to loads anew: what was left there stands for the same thing as before. */
  private findReplacement(lostElement: HTMLElement): HTMLElement | undefined {
    const candidates = this.page!.querySelectorAll<HTMLElement>(lostElement.localName);
    return [...candidates].find(
      (element) => getLinkOrText(element) === getLinkOrText(lostElement) && isFocusable(element),
    );
  }

  private updateDocumentTitle() {
    const names = [this.heading?.textContent?.trim(), this.translate.instant('header.velmoApp.title')];
    this.document.title = names.filter(Boolean).join(' – ');
  }
}

/** An element and all around it, up to its page. */
const getElementWithAncestors = (element: HTMLElement | null, page: Element): HTMLElement[] =>
  element && element !== page ? [element, ...getElementWithAncestors(element.parentElement, page)] : [];

/** Whether an element can have the focus. Older phones cannot tell what is hidden. */
const isFocusable = (element: Element) =>
  (element.checkVisibility?.() ?? element.isConnected) && !element.matches(':disabled, [aria-disabled="true"]');

const getLinkOrText = (element: Element) => element.getAttribute('href') ?? element.textContent;

/** On an iPhone a tap gives no button the focus, which would have no place to return to. */
function focusTappedButton(event: Event) {
  const isButton = (target: EventTarget) => target instanceof Element && target.matches('a, button');
  const button = event.composedPath().find(isButton) as HTMLElement | undefined;
  if (!button?.matches(':focus')) button?.focus({ preventScroll: true, focusVisible: false });
}

/** Enter presses once, however long it is held: by then something else has the focus. */
function ignoreRepeatedEnter(event: KeyboardEvent) {
  if (!event.repeat || event.key !== 'Enter' || (event.target as Element).matches('textarea')) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** What gets the focus back from a message is pressed by nobody who has pressed once too often there. Boxes take every key. */
function ignoreKeysAfterModal(document: Document) {
  let modal: Element | null = null;
  let restoredFocus: { target?: EventTarget | null; since: number } = { since: 0 };
  document.addEventListener('focusin', ({ target, timeStamp }) => {
    const currentModal = (target as Element).closest('ion-modal');
    if (modal && modal !== currentModal) restoredFocus = { target, since: timeStamp };
    modal = currentModal;
  });
  const onKeydown = (event: KeyboardEvent) => {
    const { key, target, timeStamp } = event;
    if (!/^(Enter| )$/.test(key) || target !== restoredFocus.target || timeStamp - restoredFocus.since > MIN_FOCUS_TIME)
      return;
    if ((target as Element).matches('input, select, textarea, .velmo-box')) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  document.addEventListener('keydown', onKeydown, { capture: true });
}

/** Lets something have the focus that only stood around what has gone: no ring, and not all that it holds is read out. */
function makeFocusable(element: HTMLElement) {
  element.tabIndex = -1;
  element.style.outline = '0';
  if (!element.matches('[role], ul, ol, li, dl')) element.setAttribute('role', 'group');
}

/** The kit's buttons hold the element that takes the focus in their shadow. */
const focusControl = (element?: HTMLElement | null) =>
  (element?.shadowRoot?.querySelector<HTMLElement>('a, button') ?? element)?.focus({ preventScroll: true });
