import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/**
 * Focuses the heading of each new page, so that screen readers announce the page. When the user returns to a page, it
 * focuses the link or button that they have clicked last there.
 */
@Injectable({ providedIn: 'root' })
export class PageFocus {
  private readonly document = inject(DOCUMENT);
  private readonly translate = inject(TranslateService);
  private readonly injector = inject(Injector);

  /** The link or button that the user has clicked last on each page. */
  private readonly clickedControls = new WeakMap<Element, HTMLElement>();
  private page?: Element;

  /** Moves the focus when a page or modal opens, and restores it when a modal or the menu closes. */
  startManagingFocus() {
    // When the focus is restored, it returns to this control. On iOS, a tapped button does not get the focus itself.
    this.document.addEventListener('click', (event) => this.rememberClickedControl(event), { capture: true });
    // Pages and modals fire this event. It does not bubble, so the document listens in the capture phase.
    const onViewDidEnter = ({ target }: Event) => this.onViewOpened(target as Element);
    this.document.addEventListener('ionViewDidEnter', onViewDidEnter, { capture: true });
    // Ionic restores the focus itself, but not on iOS.
    this.document.addEventListener('ionModalDidDismiss', () => this.restoreFocusIfLost());
    // The event of the menu.
    this.document.addEventListener('ionDidClose', () => this.restoreFocusIfLost());
    this.translate.onLangChange.subscribe(() => {
      afterNextRender(() => this.updateDocumentTitle(), { injector: this.injector });
    });
  }

  /** Remembers the link or button that the user has clicked on a page, to focus it when they return to the page. */
  private rememberClickedControl(event: Event) {
    // In Ionic buttons, the focusable element is in the shadow root.
    const isControl = (target: EventTarget) => target instanceof HTMLElement && target.matches('a, button');
    const control = event.composedPath().find(isControl) as HTMLElement | undefined;
    const page = (event.target as Element).closest('.ion-page');
    if (control && page) this.clickedControls.set(page, control);
  }

  /** Moves the focus into a page or modal that has opened, so that screen readers announce it. */
  private onViewOpened(view: Element) {
    const modal = view.closest('ion-modal');
    if (modal) focusModal(modal);
    else this.onPageOpened(view);
  }

  /**
   * Shows the title of a page in the browser tab, and moves the focus to the page, which may be new or opened again. If an
   * element of the page already has the focus, it keeps it.
   */
  private onPageOpened(page: Element) {
    // A page with tabs contains a page for each tab.
    const visibleTab = page.querySelector('ion-router-outlet > .ion-page:not(.ion-page-hidden)');
    this.page = visibleTab ?? page;
    this.updateDocumentTitle();
    // The user can focus a field before the page transition has ended. The on-screen keyboard is then open.
    const hasFocus = this.page.contains(this.document.activeElement);
    if (hasFocus) return;
    // A double click on a link opens a page, and also selects text on it.
    this.document.getSelection()?.removeAllRanges();
    this.focusClickedControlOrHeading();
  }

  private restoreFocusIfLost() {
    const { activeElement, body } = this.document;
    // The closed menu is hidden, but browsers remove the focus from its buttons a little later.
    const isInMenu = !!activeElement?.closest('ion-menu');
    const isFocusLost = !activeElement || activeElement === body || isInMenu;
    if (isFocusLost) this.focusClickedControlOrHeading();
  }

  /** Focuses the control that the user has clicked last on the visible page. On a new page, focuses the heading. */
  private focusClickedControlOrHeading() {
    const control = this.page && this.clickedControls.get(this.page);
    if (control?.isConnected) control.focus({ preventScroll: true });
    else this.focusHeading();
  }

  /** Focuses the heading of the visible page, so that screen readers announce it. */
  focusHeading() {
    focusHeading(this.heading);
  }

  /** All forms have the same `h1`, so the title of the form is their heading. */
  private get heading(): HTMLElement | null | undefined {
    return this.page?.querySelector<HTMLElement>('.velmo-form-title') ?? this.page?.querySelector('h1');
  }

  /**
   * Shows the heading of the visible page in the browser tab. Call this if the text of the heading loads after the page has
   * opened.
   */
  updateDocumentTitle() {
    const appTitle: string = this.translate.instant('header.velmoApp.title');
    this.document.title = [this.heading?.textContent?.trim(), appTitle].filter(Boolean).join(' – ');
  }
}

/** Focuses the heading of a modal, so that screen readers announce it. */
function focusModal(modal: Element) {
  // Ionic has focused the modal itself, so that screen readers read all texts of a message dialog.
  const isMessageDialog = modal.matches('.velmo-dialog');
  if (!isMessageDialog) focusHeading(modal.querySelector('h1, h2'));
}

function focusHeading(heading?: HTMLElement | null) {
  if (!heading) return;
  // Makes the heading focusable, but not with the Tab key.
  if (heading.tabIndex < 0) heading.tabIndex = -1;
  // Screen readers announce the text as soon as it has loaded.
  const isEmpty = !heading.textContent.trim();
  if (isEmpty) heading.ariaLive = 'polite';
  heading.focus({ preventScroll: true });
}
