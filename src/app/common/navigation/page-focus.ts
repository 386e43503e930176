import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { findRerenderedInput, hasOnScreenKeyboard } from '../../device/keyboard.service';
import { LiveAnnouncer } from '../page/live-announcer';

/** Milliseconds that the browser may need to move the focus to another element, for example when a dialog closes. */
const FOCUS_CHANGE_TIME = 100;
/** Milliseconds for which a button ignores Enter and Space after it has regained the focus from a modal. */
const MIN_FOCUS_TIME = 500;

/**
 * Focuses the heading of each new page, so that screen readers announce the page. Restores the focus when the user
 * navigates back to a page.
 */
@Injectable({ providedIn: 'root' })
export class PageFocus {
  private readonly document = inject(DOCUMENT);
  private readonly translate = inject(TranslateService);
  private readonly liveAnnouncer = inject(LiveAnnouncer);

  /** The last focused element of each page, followed by its ancestors. */
  private readonly focusPaths = new WeakMap<Element, HTMLElement[]>();
  /** Whether a dialog or menu covers the page, so that the page cannot get the focus yet. */
  private isBehindOverlay = false;
  private page?: Element;
  private heading?: HTMLElement | null;
  /**
   * The element that had the focus when the user left the page. Undefined after they have returned and focused another
   * element.
   */
  private lastFocused?: HTMLElement;
  /**
   * Updates the document title when the heading changes, and restores the focus when the focused element is removed.
   */
  private readonly contentObserver = new MutationObserver(() => {
    this.updateDocumentTitle();
    this.restoreFocusIfLost();
  });

  startManagingFocus() {
    this.document.addEventListener('focusin', ({ target }) => this.rememberFocusedElement(target as HTMLElement));
    this.document.addEventListener('click', focusTappedButton, { capture: true });
    this.document.addEventListener('keydown', ignoreRepeatedEnter, { capture: true });
    ignoreKeysAfterModal(this.document);
    hideFocusRingAfterTap(this.document);
    const recoverFocusLater = () => setTimeout(() => this.restoreFocusIfLost(), FOCUS_CHANGE_TIME);
    this.document.addEventListener('focusout', recoverFocusLater);
    this.document.addEventListener('ionModalDidDismiss', recoverFocusLater);
    // Listens in the capture phase, because the view events of Ionic do not bubble.
    const onViewDidEnter = ({ target }: Event) => this.focusOpenedPageOrModal(target as Element);
    this.document.addEventListener('ionViewDidEnter', onViewDidEnter, { capture: true });
    // The side menu does not restore the focus when it closes.
    this.document.addEventListener('ionDidClose', () => this.restoreFocusInPage());
    this.translate.onLangChange.subscribe(() => this.liveAnnouncer.announceMessage('ariaLabels.languageChanged'));
  }

  /** Stores which element of a page has the focus, so that the app can restore it later. */
  private rememberFocusedElement(element: HTMLElement) {
    const hasUserMovedOn = element !== this.heading && element !== this.lastFocused;
    if (hasUserMovedOn) this.lastFocused = undefined;
    const page = element.closest('.ion-page');
    if (page) this.focusPaths.set(page, getElementWithAncestors(element, page));
  }

  /** Focuses the heading of the page, so that screen readers announce the page. */
  focusHeading(heading = this.heading) {
    if (heading && heading.tabIndex < 0) heading.tabIndex = -1;
    heading?.focus({ preventScroll: true, focusVisible: false });
  }

  /** Focuses the element that has opened a modal as soon as the modal starts to close. */
  async restoreFocusAfterModal(modal: HTMLIonModalElement, opener = this.document.activeElement) {
    await modal.onWillDismiss();
    if (hasOnScreenKeyboard()) return;
    // Waits until the browser has handled the key that closes the modal. Otherwise, this key would also click the
    // focused button.
    setTimeout(() => this.focusModalOpener(modal, opener));
  }

  /** Focuses the element that has opened a modal, unless the page has already focused another element. */
  private focusModalOpener(modal: HTMLIonModalElement, opener: Element | null) {
    modal.classList.add('ion-disable-focus-trap');
    const { activeElement, body } = this.document;
    const hasPageMovedFocus = activeElement !== body && !modal.contains(activeElement);
    if (hasPageMovedFocus) return;
    const focusTarget = findRerenderedInput(opener);
    const canFocus = focusTarget && focusTarget !== body && isFocusable(focusTarget);
    if (canFocus) focusControl(focusTarget);
    else this.focusHeading();
  }

  /** Forgets which element of a page had the focus, so that the heading gets the focus when the page opens again. */
  forgetLastFocusedElement(page: Element) {
    this.focusPaths.delete(page);
  }

  /** Moves the focus to a page or modal that has opened. */
  private focusOpenedPageOrModal(view: Element) {
    const modal = view.closest('ion-modal');
    // A message dialog needs no focused heading, because screen readers read all its texts when it opens.
    if (modal?.matches('.velmo-dialog')) return;
    this.clearTextSelection();
    if (modal) {
      this.focusHeading(view.querySelector<HTMLElement>('h1, h2'));
      return;
    }
    const visibleTab = view.querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
    this.setVisiblePage(visibleTab ?? view);
    this.updateDocumentTitle();
    this.restoreFocusInPage();
  }

  /** Clears the text selection, for example after a double click. */
  private clearTextSelection() {
    const isInInput = this.document.activeElement?.matches('input, textarea');
    if (!isInInput) this.document.getSelection()?.removeAllRanges();
  }

  private setVisiblePage(page: Element) {
    this.page = page;
    // All forms have the same h1, so the title of the form is the heading.
    this.heading = page.querySelector<HTMLElement>('.velmo-form-title') ?? page.querySelector('h1');
    this.lastFocused = this.getLastFocusedElement(page);
    this.contentObserver.disconnect();
    this.contentObserver.observe(page, { characterData: true, childList: true, subtree: true });
    // If the heading has no text yet, screen readers announce the text when it is loaded.
    const isHeadingEmpty = !this.heading?.textContent?.trim();
    if (isHeadingEmpty) this.heading?.setAttribute('aria-live', 'polite');
  }

  /** Restores the focus if the page has lost it, for example because the focused element was removed. */
  private restoreFocusIfLost() {
    const { activeElement, body } = this.document;
    // The heading has the focus until the page has loaded the last focused element again.
    const isWaitingOnHeading = !!this.lastFocused && activeElement === this.heading;
    const hasNoFocus = activeElement === body || isWaitingOnHeading;
    const shouldRecover = this.isBehindOverlay || (hasNoFocus && this.isLastFocusedElementGone());
    if (shouldRecover) this.restoreFocusInPage();
  }

  /** Focuses the element of the page that had the focus last, or else the heading. */
  private restoreFocusInPage() {
    if (!this.page) return;
    const { activeElement } = this.document;
    const isFocusInPage = activeElement !== this.heading && this.page.contains(activeElement);
    const hasOpenOverlay = !!this.document.querySelector('ion-modal.show-modal, ion-menu.show-menu');
    this.isBehindOverlay = hasOpenOverlay && !isFocusInPage;
    if (isFocusInPage || this.isBehindOverlay) return;

    const focusTarget = this.findElementToFocus(this.page);
    // Does not focus a text input, because this would open the on-screen keyboard.
    const isTextInput = focusTarget?.matches('input, textarea');
    if (!focusTarget || isTextInput) {
      this.focusHeading();
      return;
    }
    const isAncestorOfLostElement = this.isLastFocusedElementGone() && !this.lastFocused;
    if (isAncestorOfLostElement) makeFocusable(focusTarget);
    focusControl(focusTarget);
  }

  /**
   * Returns the last focused element of the page. If this element no longer exists, returns its replacement or its
   * closest ancestor.
   */
  private findElementToFocus(page: Element): HTMLElement | undefined {
    if (this.lastFocused && this.isLastFocusedElementGone()) return this.findReloadedElement(this.lastFocused);
    return this.focusPaths.get(page)?.find(isFocusable);
  }

  private getLastFocusedElement(page?: Element): HTMLElement | undefined {
    const [lastFocusedElement] = (page && this.focusPaths.get(page)) ?? [];
    return lastFocusedElement;
  }

  /** Whether the element that had the focus last is removed, hidden or disabled. */
  private isLastFocusedElementGone(): boolean {
    const element = this.lastFocused ?? this.getLastFocusedElement(this.page);
    return !!element && !isFocusable(element);
  }

  /** Returns an element with the same link or text as an element that the page has removed during a reload. */
  private findReloadedElement(removedElement: HTMLElement): HTMLElement | undefined {
    const candidates = this.page!.querySelectorAll<HTMLElement>(removedElement.localName);
    return [...candidates].find(
      (element) => getLinkOrText(element) === getLinkOrText(removedElement) && isFocusable(element),
    );
  }

  private updateDocumentTitle() {
    const pageTitle = this.heading?.textContent?.trim();
    const appTitle: string = this.translate.instant('header.velmoApp.title');
    this.document.title = [pageTitle, appTitle].filter(Boolean).join(' – ');
  }
}

/** Returns an element and its ancestors inside the page. Starts with the element. */
function getElementWithAncestors(element: HTMLElement, page: Element): HTMLElement[] {
  const path: HTMLElement[] = [];
  let current: HTMLElement | null = element;
  while (current && current !== page) {
    path.push(current);
    current = current.parentElement;
  }
  return path;
}

/** Whether an element is visible and enabled. Older browsers do not support `checkVisibility()`. */
const isFocusable = (element: Element) =>
  (element.checkVisibility?.() ?? element.isConnected) && !element.matches(':disabled, [aria-disabled="true"]');

const getLinkOrText = (element: Element) => element.getAttribute('href') ?? element.textContent;

/** Focuses a button when the user taps it, because iOS does not focus tapped buttons. */
function focusTappedButton(event: Event) {
  const isButton = (target: EventTarget) => target instanceof Element && target.matches('a, button');
  const button = event.composedPath().find(isButton) as HTMLElement | undefined;
  if (!button || button.matches(':focus')) return;
  button.focus({ preventScroll: true, focusVisible: false });
}

/** Hides the focus ring after a tap, because Safari would show it whenever the app moves the focus. */
function hideFocusRingAfterTap(document: Document) {
  const { classList } = document.documentElement;
  document.addEventListener('pointerdown', () => classList.add('tapped'), { capture: true });
  document.addEventListener('keydown', () => classList.remove('tapped'), { capture: true });
}

/**
 * Ignores repeated `keydown` events while the user holds the Enter key, because they would click the next focused
 * button.
 */
function ignoreRepeatedEnter(event: KeyboardEvent) {
  const isRepeatedEnter = event.repeat && event.key === 'Enter';
  if (!isRepeatedEnter || (event.target as Element).matches('textarea')) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/**
 * Ignores Enter and Space for a moment after a modal has closed, because the user pressed the key to close the modal.
 */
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

/** Makes a container focusable. Adds a role, so that screen readers do not read the whole content. */
function makeFocusable(element: HTMLElement) {
  element.tabIndex = -1;
  element.style.outline = '0';
  if (!element.matches('[role], ul, ol, li, dl')) element.setAttribute('role', 'group');
}

/** Focuses an element. In Ionic buttons, the focusable element is in the shadow root. */
const focusControl = (element?: HTMLElement | null) =>
  (element?.shadowRoot?.querySelector<HTMLElement>('a, button') ?? element)?.focus({ preventScroll: true });
