import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { PlatformService } from '../../device/platform.service';
import { confirmBeforeUnload, keepInputsInBfcache } from '../../device/page-unload';
import { getVisitStart } from '../auth/inactivity';
import { DialogData } from '../dialog/dialog-data';
import { DialogService } from '../dialog/dialog.service';
import { AppLocationStrategy } from './app-location-strategy';
import { HistoryService, SIGN_IN_PAGES } from './history.service';
import { ScrollPositions } from './scroll-positions';

/** Lower than the priority of dialogs and menus, so that the back button closes these first. */
const BACK_BUTTON_PRIORITY = 1;

/** The person who uses the app: either an account, or a visitor, who is identified by the start of their visit. */
interface AppUser {
  accountId?: string;
  visitStart?: number;
}

interface UnsavedForm {
  /** The element of the page that contains the form. */
  element: Element;
  /** URL of the page that contains the form. */
  url: string;
  /** The user who has last changed or tapped the form. */
  owner: AppUser;
  /** Whether the changes are still unsaved. False after a submit, or if another form has replaced this one. */
  isUnsaved(): boolean;
  /** Whether to ask visitors before they continue with the form, because they have not navigated back to it. */
  needsConfirmation?: boolean;
}

/**
 * Stores which forms have unsaved changes, and which user owns them.
 *
 * The owner of a form is the user who has last changed or tapped it. After a sign-in, a sign-out or 15 minutes without
 * activity, the app assumes another user.
 *
 * - Users can open their own unsaved forms again by URL.
 * - Only the same account can open the unsaved form of an account.
 * - Visitors cannot be identified, so only the back button leads to the unsaved form of an earlier visitor. A visitor who
 *   opens an unsaved form in another way must confirm that they want to continue with it.
 */
@Injectable({ providedIn: 'root' })
export class UnsavedForms {
  private readonly dialogs = inject(DialogService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocationStrategy);
  private readonly scrollPositions = inject(ScrollPositions);

  private lastUser: AppUser = { visitStart: getVisitStart() };
  /** Unsaved forms by the element that contains them. The latest one comes last. */
  private readonly forms = new Map<Element, UnsavedForm>();
  /** Element of the unsaved form that a visitor had open when they signed in. */
  private formOpenAtSignIn?: Element;

  constructor() {
    inject(PlatformService).registerBackButtonHandler(BACK_BUTTON_PRIORITY, (next) => {
      // Returns no promise, because Ionic would then ignore the back button until the dialog closes.
      if (this.formOnVisiblePage) void this.leavePage();
      else next();
    });
    confirmBeforeUnload(
      () => this.hasUnsavedForms,
      () => this.confirmLeaveApp('pageEndsForm'),
    );
    keepInputsInBfcache();
  }

  /** The current user. After 15 minutes without activity, a visitor counts as a new one. */
  private get currentUser(): AppUser {
    const visitStart = getVisitStart();
    const isVisitor = this.lastUser.visitStart !== undefined;
    const isNewVisitor = isVisitor && this.lastUser.visitStart !== visitStart;
    if (isNewVisitor) this.lastUser = { visitStart };
    return this.lastUser;
  }

  /** Assumes that the same account signs in again, until `setAccountId()` sets another one. */
  onSignIn() {
    const { accountId, visitStart } = this.currentUser;
    const wasVisitor = visitStart !== undefined;
    this.formOpenAtSignIn = wasVisitor ? this.formBeforeSignIn?.element : undefined;
    this.lastUser = { accountId };
  }

  setAccountId(accountId?: string) {
    this.lastUser.accountId = accountId;
  }

  onSignOut() {
    this.lastUser = { visitStart: getVisitStart() };
  }

  private get unsavedForms(): UnsavedForm[] {
    return [...this.forms.values()].filter((form) => form.isUnsaved());
  }

  private get formsOfCurrentUser(): UnsavedForm[] {
    return this.unsavedForms.filter(({ owner }) => this.isCurrentUser(owner));
  }

  private isCurrentUser(owner: AppUser): boolean {
    const hasSameAccount = !!owner.accountId && owner.accountId === this.currentUser.accountId;
    return hasSameAccount || owner === this.currentUser;
  }

  /** Returns who owns the unsaved form of a page, or undefined if the page has none. */
  getFormOwner(page: Element): 'currentUser' | 'otherAccount' | 'otherVisitor' | undefined {
    const forms = this.unsavedForms.filter(({ element }) => page.contains(element));
    if (!forms.length) return undefined;
    if (forms.some(({ owner }) => this.isCurrentUser(owner))) return 'currentUser';
    return forms.some(({ owner }) => owner.accountId) ? 'otherAccount' : 'otherVisitor';
  }

  /** Whether any user has an unsaved form, which would be lost if the app closes. */
  get hasUnsavedForms(): boolean {
    return this.unsavedForms.length > 0;
  }

  private get formsOnVisiblePage(): Element[] {
    return this.unsavedForms.map(({ element }) => element).filter(isOnVisiblePage);
  }

  /** Element of the visible page that contains an unsaved form. */
  get formOnVisiblePage(): Element | undefined {
    return this.formsOnVisiblePage[0];
  }

  /** Whether the user can see an unsaved form. A page may hide the part with its form. */
  get isFormVisible(): boolean {
    return this.formsOnVisiblePage.some((formElement) => !formElement.closest('[hidden]'));
  }

  /** URL of the latest unsaved form of the current user. */
  get latestFormUrl(): string | undefined {
    return this.formsOfCurrentUser.at(-1)?.url;
  }

  /** Whether the back button leads to an unsaved form. */
  get isUnsavedFormInHistory(): boolean {
    const reachableForms = this.unsavedForms.filter(({ element }) => this.getFormOwner(element) !== 'otherAccount');
    const reachableUrls = reachableForms.map(({ url }) => url);
    return !!this.location.findLatestUrl((url) => reachableUrls.includes(url));
  }

  /** Whether another user has an unsaved form with this URL. */
  hasFormOfOtherUser(url?: string): boolean {
    return this.unsavedForms.some((form) => form.url === url && !this.isCurrentUser(form.owner));
  }

  /**
   * Stores the unsaved changes of a form when the user edits it. Ignores changes on hidden pages, such as a file that
   * finishes loading, because the user has not made them.
   */
  addForm(element: Element, getForm: () => object | undefined) {
    const changedForm = getForm();
    if (!isOnVisiblePage(element)) return;
    this.removeForm(element);
    if (!changedForm) return;
    this.forms.set(element, {
      element,
      url: this.location.visibleEntry.url,
      owner: this.currentUser,
      isUnsaved: () => getForm() === changedForm,
    });
  }

  /** Requires a confirmation for the unsaved forms of an opened page, unless the user has navigated back to it. */
  onPageOpened(page: Element, isBackNavigation: boolean) {
    for (const form of this.unsavedForms) {
      if (page.contains(form.element)) form.needsConfirmation = !isBackNavigation;
    }
  }

  /**
   * Asks a visitor whether to continue with an unsaved form, if it needs a confirmation. Discards the form after "No".
   */
  async confirmResume(formElement: Element): Promise<boolean> {
    const form = this.forms.get(formElement);
    const isVisitor = this.currentUser.visitStart !== undefined;
    if (!form?.needsConfirmation || !isVisitor) return true;
    form.needsConfirmation = false;
    const isConfirmed = await this.showConfirmDialog('goOnWithForm', {
      requiresButton: true,
      closesOnNavigation: true,
    });
    if (!isConfirmed) this.removeForm(formElement);
    return isConfirmed;
  }

  assignFormToCurrentUser(formElement: Element) {
    const form = this.forms.get(formElement);
    if (form) form.owner = this.currentUser;
  }

  removeForm(formElement: Element) {
    this.forms.delete(formElement);
  }

  /** The unsaved form of the page from which the user has opened the sign-in page. */
  private get formBeforeSignIn(): UnsavedForm | undefined {
    const previousUrl = this.location.findLatestUrl((url) => !SIGN_IN_PAGES.test(url));
    return this.formsOfCurrentUser.find(({ url }) => url === previousUrl);
  }

  /** URL of the unsaved form to which the user returns if they cancel the sign-in. */
  get urlBeforeSignIn(): string | undefined {
    return this.formBeforeSignIn?.url;
  }

  /**
   * Continues with the form that was open before the sign-in, and returns its URL. Asks the user first if the form has
   * not opened the sign-in page itself, because it may belong to another person.
   */
  async resumeFormAfterSignIn(returnUrl?: string | null): Promise<string | undefined> {
    const form = this.formOpenAtSignIn && this.forms.get(this.formOpenAtSignIn);
    this.formOpenAtSignIn = undefined;
    if (!form) return undefined;
    const hasOpenedSignIn = form.url === returnUrl;
    const shouldResume = hasOpenedSignIn || (await this.showConfirmDialog('goOnWithForm', { requiresButton: true }));
    if (!shouldResume) {
      this.removeForm(form.element);
      // The back button must not open the page of the removed form.
      this.history.discardCachedPages();
      return undefined;
    }
    this.assignFormToCurrentUser(form.element);
    // The applicant at the top of the form has changed.
    this.scrollPositions.reset(form.element.closest('.ion-page')!);
    return form.url;
  }

  /**
   * Asks the user whether to discard their unsaved forms. If there are none, returns true instead of a promise, because
   * the caller may open a browser tab, which must happen during the click.
   */
  confirmDiscardForms(
    formElements = this.formsOfCurrentUser.map(({ element }) => element),
  ): boolean | Promise<boolean> {
    return formElements.length ? this.discardIfConfirmed(formElements) : true;
  }

  private async discardIfConfirmed(formElements: Element[]): Promise<boolean> {
    const isConfirmed = await this.showConfirmDialog('leaveForm');
    if (!isConfirmed) return false;
    for (const formElement of formElements) this.removeForm(formElement);
    return true;
  }

  /** Shows a dialog with "Yes" and "No". Returns whether the user has selected "Yes". */
  private async showConfirmDialog(
    messageKey: string,
    options: Partial<DialogData> = { closesOnNavigation: true },
  ): Promise<boolean> {
    const title = 'forms.notifications.get.noteMessageTitle';
    const message = `forms.notifications.submit.${messageKey}`;
    const result = await this.dialogs.showMessage(title, message, { confirm: 'yes', ...options });
    return result === 'onConfirm';
  }

  /** Asks the user whether to discard the unsaved forms of the visible page. */
  confirmDiscardVisibleForms() {
    return this.confirmDiscardForms(this.formsOnVisiblePage);
  }

  /** Asks the user before an external website replaces the app in this browser tab, if there are unsaved forms. */
  confirmLeaveApp(messageKey: 'pageEndsForm' | 'identityEndsForm'): boolean | Promise<boolean> {
    return !this.hasUnsavedForms || this.showConfirmDialog(messageKey);
  }

  private async leavePage() {
    if (await this.confirmDiscardVisibleForms()) this.history.leavePage();
  }
}

const isOnVisiblePage = (formElement: Element) => formElement.isConnected && !formElement.closest('[inert]');

/**
 * Reports a change that causes no input event of its own, such as a removed row, so that the form counts as unsaved.
 */
export const dispatchInputEvent = (formElement?: Element | null) =>
  formElement?.dispatchEvent(new Event('input', { bubbles: true }));

/**
 * Tracks the changes that the user makes to the form of a page. Returns a function that checks whether there are
 * unsaved changes. Prefilled values do not count.
 */
export function trackUnsavedChanges(getForm: () => object | undefined): () => boolean {
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  const forms = inject(UnsavedForms);
  if (!page) return () => false;

  const onUserAction = ({ target }: Event) => {
    const isInHeader = (target as Element).closest('ion-header');
    if (!isInHeader) forms.assignFormToCurrentUser(page);
  };
  page.addEventListener('input', () => forms.addForm(page, getForm));
  page.addEventListener('click', onUserAction);
  page.addEventListener('keydown', onUserAction);
  page.addEventListener('reset', () => forms.removeForm(page));
  inject(DestroyRef).onDestroy(() => forms.removeForm(page));
  return () => !!forms.getFormOwner(page);
}
