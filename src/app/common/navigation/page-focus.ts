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
    this.document.addEventListener('focusin', ({ target }) => this.onFocus(target as HTMLElement));
    this.document.addEventListener('click', focusTappedButton, { capture: true });
    this.document.addEventListener('keydown', ignoreRepeatedEnter, { capture: true });
    ignoreKeysAfterModal(this.document);
    hideFocusRingAfterTap(this.document);
    const recoverFocusLater = () => setTimeout(() => this.recoverFocus(), FOCUS_CHANGE_TIME);
    this.document.addEventListener('focusout', recoverFocusLater);
    this.document.addEventListener('ionModalDidDismiss', recoverFocusLater);
    // Needs the capture phase, because the view events of Ionic do not bubble.
    const onViewDidEnter = ({ target }: Event) => this.onViewEntered(target as Element);
    this.document.addEventListener('ionViewDidEnter', onViewDidEnter, { capture: true });
    // The side menu does not restore the focus when it closes.
    this.document.addEventListener('ionDidClose', () => this.focusPage());
    this.translate.onLangChange.subscribe(() => this.liveAnnouncer.announce('ariaLabels.languageChanged'));
  }

  /** Remembers the focused element of each page. */
  private onFocus(element: HTMLElement) {
    const hasUserMovedOn = element !== this.heading && element !== this.lastFocused;
    if (hasUserMovedOn) this.lastFocused = undefined;
    const page = element.closest('.ion-page');
    if (page) this.focusPaths.set(page, getElementWithAncestors(element, page));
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
    // Waits until the key that has closed the modal is handled, because it would also activate the focused button.
    setTimeout(() => this.restoreFocus(modal, opener));
  }

  private restoreFocus(modal: HTMLIonModalElement, opener: Element | null) {
    modal.classList.add('ion-disable-focus-trap');
    const { activeElement, body } = this.document;
    const hasPageMovedFocus = activeElement !== body && !modal.contains(activeElement);
    if (hasPageMovedFocus) return;
    const focusTarget = findCurrentInput(opener);
    const canFocus = focusTarget && focusTarget !== body && isFocusable(focusTarget);
    if (canFocus) focusControl(focusTarget);
    else this.focusHeading();
  }

  /** Whoever comes to a page next begins at its heading. */
  clearLastFocus(page: Element) {
    this.focusPaths.delete(page);
  }

  /** Moves the focus into a page or modal that has opened. */
  private onViewEntered(view: Element) {
    const modal = view.closest('ion-modal');
    // The label of a message dialog contains its whole text, so a screen reader needs no focused heading.
    if (modal?.matches('.velmo-dialog')) return;
    this.clearTextSelection();
    if (modal) {
      this.focusHeading(view.querySelector<HTMLElement>('h1, h2'));
      return;
    }
    const visibleTab = view.querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
    this.setPage(visibleTab ?? view);
    this.updateDocumentTitle();
    this.focusPage();
  }

  /** Removes the selection that a double click on the previous page has left. In an input, it would move the cursor. */
  private clearTextSelection() {
    const isInInput = this.document.activeElement?.matches('input, textarea');
    if (!isInInput) this.document.getSelection()?.removeAllRanges();
  }

  private setPage(page: Element) {
    this.page = page;
    // All forms share the same h1, so a form is identified by its own title.
    this.heading = page.querySelector<HTMLElement>('.velmo-form-title') ?? page.querySelector('h1');
    this.lastFocused = this.focusPaths.get(page)?.[0];
    this.contentObserver.disconnect();
    this.contentObserver.observe(page, { characterData: true, childList: true, subtree: true });
    // Screen readers announce a heading that is loaded later.
    const isHeadingEmpty = !this.heading?.textContent?.trim();
    if (isHeadingEmpty) this.heading?.setAttribute('aria-live', 'polite');
  }

  /** Moves the focus back into the page if the focused element is gone, or if an overlay has covered the page until now. */
  private recoverFocus() {
    const { activeElement, body } = this.document;
    const isWaitingOnHeading = !!this.lastFocused && activeElement === this.heading;
    const hasNoFocus = activeElement === body || isWaitingOnHeading;
    const shouldRecover = this.isBehindOverlay || (hasNoFocus && this.isFocusLost());
    if (shouldRecover) this.focusPage();
  }

  /** Focuses the element of the page that had the focus last, or else the heading. */
  private focusPage() {
    if (!this.page) return;
    const { activeElement } = this.document;
    const isFocusInPage = activeElement !== this.heading && this.page.contains(activeElement);
    const hasOpenOverlay = !!this.document.querySelector('ion-modal.show-modal, ion-menu.show-menu');
    this.isBehindOverlay = hasOpenOverlay && !isFocusInPage;
    if (isFocusInPage || this.isBehindOverlay) return;

    const focusTarget = this.findFocusTarget(this.page);
    // A focused text input would open the on-screen keyboard.
    const isTextInput = focusTarget?.matches('input, textarea');
    if (!focusTarget || isTextInput) {
      this.focusHeading();
      return;
    }
    const isAncestorOfLostElement = this.isFocusLost() && !this.lastFocused;
    if (isAncestorOfLostElement) makeFocusable(focusTarget);
    focusControl(focusTarget);
  }

  /**
   * Returns the element that had the focus last. If it is gone, returns the same control in the reloaded page, or its closest
   * remaining ancestor if the user has not left the page since.
   */
  private findFocusTarget(page: Element): HTMLElement | undefined {
    if (this.lastFocused && this.isFocusLost()) return this.findReplacement(this.lastFocused);
    return this.focusPaths.get(page)?.find(isFocusable);
  }

  /** Whether the element that had the focus last is removed, hidden or disabled. */
  private isFocusLost(): boolean {
    const element = this.lastFocused ?? (this.page && this.focusPaths.get(this.page)?.[0]);
    return !!element && !isFocusable(element);
  }

  /** A page that is returned to loads anew: what was left there stands for the same thing as before. */
  private findReplacement(lostElement: HTMLElement): HTMLElement | undefined {
    const candidates = this.page!.querySelectorAll<HTMLElement>(lostElement.localName);
    return [...candidates].find(
      (element) => getLinkOrText(element) === getLinkOrText(lostElement) && isFocusable(element),
    );
  }

  private updateDocumentTitle() {
    const pageTitle = this.heading?.textContent?.trim();
    const appTitle: string = this.translate.instant('header.velmoApp.title');
    this.document.title = [pageTitle, appTitle].filter(Boolean).join(' – ');
  }
}

/** An element and all around it, up to its page. */
function getElementWithAncestors(element: HTMLElement, page: Element): HTMLElement[] {
  const path: HTMLElement[] = [];
  let current: HTMLElement | null = element;
  while (current && current !== page) {
    path.push(current);
    current = current.parentElement;
  }
  return path;
}

/** Whether an element can have the focus. Older phones cannot tell what is hidden. */
const isFocusable = (element: Element) =>
  (element.checkVisibility?.() ?? element.isConnected) && !element.matches(':disabled, [aria-disabled="true"]');

const getLinkOrText = (element: Element) => element.getAttribute('href') ?? element.textContent;

/** On an iPhone a tap gives no button the focus, which would have no place to return to. */
function focusTappedButton(event: Event) {
  const isButton = (target: EventTarget) => target instanceof Element && target.matches('a, button');
  const button = event.composedPath().find(isButton) as HTMLElement | undefined;
  if (!button || button.matches(':focus')) return;
  button.focus({ preventScroll: true, focusVisible: false });
}

/** Marks the document after a tap, because Safari shows the focus ring whenever the app moves the focus. */
function hideFocusRingAfterTap(document: Document) {
  const { classList } = document.documentElement;
  document.addEventListener('pointerdown', () => classList.add('tapped'), { capture: true });
  document.addEventListener('keydown', () => classList.remove('tapped'), { capture: true });
}

/** Enter presses once, however long it is held: by then something else has the focus. */
function ignoreRepeatedEnter(event: KeyboardEvent) {
  const isRepeatedEnter = event.repeat && event.key === 'Enter';
  if (!isRepeatedEnter || (event.target as Element).matches('textarea')) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** What gets the focus back from a message is pressed by nobody who has pressed once too often there. Boxes take every key. */
function ignoreKeysAfterModal(document: Document) {
  let currentModal: Element | null = null;
  let restoredElement: EventTarget | null = null;
  let restoredAt = 0;
  document.addEventListener('focusin', ({ target, timeStamp }) => {
    const modal = (target as Element).closest('ion-modal');
    const hasLeftModal = currentModal && currentModal !== modal;
    if (hasLeftModal) {
      restoredElement = target;
      restoredAt = timeStamp;
    }
    currentModal = modal;
  });
  const onKeydown = (event: KeyboardEvent) => {
    const isActivationKey = event.key === 'Enter' || event.key === ' ';
    const isJustRestored = event.target === restoredElement && event.timeStamp - restoredAt <= MIN_FOCUS_TIME;
    if (!isActivationKey || !isJustRestored) return;
    const isField = (event.target as Element).matches('input, select, textarea, .velmo-box');
    if (isField) return;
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
