import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { PlatformService } from '../../device/platform.service';
import { confirmBeforeUnload, keepInputsInBfcache } from '../../device/page-unload';
import { getVisitStart } from '../auth/inactivity';
import { DialogData } from '../dialog/dialog-data';
import { DialogService } from '../dialog/dialog.service';
import { AppLocationStrategy } from './app-location-strategy';
import { HistoryService, SIGN_IN_PAGES } from './history.service';
import { ScrollPositions } from './scroll-positions';

export { dispatchInputEvent } from './drafts';

/**
 * Priority of the back button handler. Must be lower than the priority of dialogs and menus, so that these close first.
 */
const BACK_BUTTON_PRIORITY = 1;

/**
 * The current or a previous user of the app: a signed-in user with an account ID, or a visitor with the start time of
 * their visit.
 */
interface AppUser {
  accountId?: string;
  visitStart?: number;
}

interface UnsavedForm {
  formElement: Element;
  /** URL of the page that contains the form. */
  url: string;
  /** The user who has last changed or tapped the form. */
  owner: AppUser;
  /** Whether the form still has unsaved changes. False after a submit. */
  isUnsaved(): boolean;
  /** Whether a visitor must confirm that they want to continue with the form. */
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
 * - Visitors cannot be identified, so only the back button leads to the unsaved form of an earlier visitor. A visitor
 * who opens an unsaved form in another way must confirm that they want to continue with it.
 */
@Injectable({ providedIn: 'root' })
export class UnsavedForms {
  private readonly dialogs = inject(DialogService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocationStrategy);
  private readonly scrollPositions = inject(ScrollPositions);

  private lastUser: AppUser = { visitStart: getVisitStart() };
  /** Unsaved forms by their element. The latest one comes last. */
  private readonly forms = new Map<Element, UnsavedForm>();
  /** Element of the unsaved form that a visitor had open when they signed in. */
  private formOpenAtSignIn?: Element;

  constructor() {
    inject(PlatformService).registerBackButtonHandler(BACK_BUTTON_PRIORITY, (next) => {
      // Does not return the promise, because Ionic would then ignore the back button until the dialog closes.
      if (this.unsavedFormOnVisiblePage) void this.confirmAndLeavePage();
      else next();
    });
    confirmBeforeUnload(
      () => this.hasUnsavedForms,
      () => this.confirmLeaveApp('pageEndsForm'),
    );
    keepInputsInBfcache();
  }

  /** The current user. After 15 minutes without activity, a visitor counts as a new visitor. */
  private get currentUser(): AppUser {
    const visitStart = getVisitStart();
    const isVisitor = this.lastUser.visitStart !== undefined;
    const isNewVisitor = isVisitor && this.lastUser.visitStart !== visitStart;
    if (isNewVisitor) this.lastUser = { visitStart };
    return this.lastUser;
  }

  /** Makes the signed-in user the current user, who owns all forms that they change from now on. */
  switchCurrentUserToAccount() {
    const { accountId, visitStart } = this.currentUser;
    const wasVisitor = visitStart !== undefined;
    this.formOpenAtSignIn = wasVisitor ? this.unsavedFormBeforeSignIn?.formElement : undefined;
    this.lastUser = { accountId };
  }

  setCurrentAccountId(accountId?: string) {
    this.lastUser.accountId = accountId;
  }

  switchCurrentUserToVisitor() {
    this.lastUser = { visitStart: getVisitStart() };
  }

  private get unsavedForms(): UnsavedForm[] {
    return [...this.forms.values()].filter((form) => form.isUnsaved());
  }

  private get unsavedFormsOfCurrentUser(): UnsavedForm[] {
    return this.unsavedForms.filter(({ owner }) => this.isCurrentUser(owner));
  }

  private isCurrentUser(owner: AppUser): boolean {
    const hasSameAccount = !!owner.accountId && owner.accountId === this.currentUser.accountId;
    return hasSameAccount || owner === this.currentUser;
  }

  /** Returns which user has an unsaved form on the page. Undefined if the page has no unsaved form. */
  getOwnerOfUnsavedForm(page: Element): 'currentUser' | 'otherAccount' | 'otherVisitor' | undefined {
    const forms = this.unsavedForms.filter(({ formElement }) => page.contains(formElement));
    if (!forms.length) return undefined;
    if (forms.some(({ owner }) => this.isCurrentUser(owner))) return 'currentUser';
    return forms.some(({ owner }) => owner.accountId) ? 'otherAccount' : 'otherVisitor';
  }

  /** Whether any user has an unsaved form. */
  get hasUnsavedForms(): boolean {
    return this.unsavedForms.length > 0;
  }

  private get unsavedFormsOnVisiblePage(): Element[] {
    return this.unsavedForms.map(({ formElement }) => formElement).filter(isOnVisiblePage);
  }

  /** Element of the first unsaved form on the visible page, if any. */
  get unsavedFormOnVisiblePage(): Element | undefined {
    return this.unsavedFormsOnVisiblePage[0];
  }

  /** Whether the visible page shows an unsaved form. */
  get isUnsavedFormVisible(): boolean {
    return this.unsavedFormsOnVisiblePage.some((formElement) => !formElement.closest('[hidden]'));
  }

  /** URL of the latest unsaved form of the current user. */
  get latestUnsavedFormUrl(): string | undefined {
    return this.unsavedFormsOfCurrentUser.at(-1)?.url;
  }

  /** Whether the user can reach an unsaved form with the back button. */
  get isUnsavedFormInHistory(): boolean {
    const reachableForms = this.unsavedForms.filter(
      ({ formElement }) => this.getOwnerOfUnsavedForm(formElement) !== 'otherAccount',
    );
    const reachableUrls = reachableForms.map(({ url }) => url);
    return !!this.location.findLatestUrlInHistory((url) => reachableUrls.includes(url));
  }

  /** Whether another user has an unsaved form with this URL. */
  hasUnsavedFormOfOtherUser(url?: string): boolean {
    return this.unsavedForms.some((form) => form.url === url && !this.isCurrentUser(form.owner));
  }

  /** Stores that a form has unsaved changes. Ignores hidden pages, because the user cannot change a form there. */
  storeUnsavedForm(formElement: Element, getForm: () => object | undefined) {
    const changedForm = getForm();
    if (!isOnVisiblePage(formElement)) return;
    this.removeUnsavedForm(formElement);
    if (!changedForm) return;
    this.forms.set(formElement, {
      formElement,
      url: this.location.visibleEntry.url,
      owner: this.currentUser,
      // After a submit, `getForm()` returns undefined or a new form.
      isUnsaved: () => getForm() === changedForm,
    });
  }

  /** Sets whether a visitor must confirm that they want to continue with an unsaved form of the page. */
  updateResumeConfirmation(page: Element, isBackNavigation: boolean) {
    for (const form of this.unsavedForms) {
      if (page.contains(form.formElement)) form.needsConfirmation = !isBackNavigation;
    }
  }

  /** Asks a visitor whether they want to continue with an unsaved form, and discards the form if they select "No". */
  async confirmResumeForm(formElement: Element): Promise<boolean> {
    const form = this.forms.get(formElement);
    const isVisitor = this.currentUser.visitStart !== undefined;
    if (!form?.needsConfirmation || !isVisitor) return true;
    form.needsConfirmation = false;
    const isConfirmed = await this.showConfirmDialog('goOnWithForm', {
      requiresButton: true,
      closesOnNavigation: true,
    });
    if (!isConfirmed) this.removeUnsavedForm(formElement);
    return isConfirmed;
  }

  assignFormToCurrentUser(formElement: Element) {
    const form = this.forms.get(formElement);
    if (form) form.owner = this.currentUser;
  }

  removeUnsavedForm(formElement: Element) {
    this.forms.delete(formElement);
  }

  /** The unsaved form from which the user has opened the sign-in page. */
  private get unsavedFormBeforeSignIn(): UnsavedForm | undefined {
    const previousUrl = this.location.findLatestUrlInHistory((url) => !SIGN_IN_PAGES.test(url));
    return this.unsavedFormsOfCurrentUser.find(({ url }) => url === previousUrl);
  }

  /** URL of the unsaved form from which the user has opened the sign-in page. */
  get formUrlBeforeSignIn(): string | undefined {
    return this.unsavedFormBeforeSignIn?.url;
  }

  /**
   * Returns the URL of the unsaved form that a visitor had open when they signed in. Undefined if they do not want to
   * continue with the form.
   */
  async resumeFormAfterSignIn(returnUrl?: string | null): Promise<string | undefined> {
    const form = this.formOpenAtSignIn && this.forms.get(this.formOpenAtSignIn);
    this.formOpenAtSignIn = undefined;
    if (!form) return undefined;
    const hasOpenedSignIn = form.url === returnUrl;
    const shouldResume = hasOpenedSignIn || (await this.showConfirmDialog('goOnWithForm', { requiresButton: true }));
    if (!shouldResume) {
      this.removeUnsavedForm(form.formElement);
      // Removes the cached page with the discarded form, so that the back button does not open it.
      this.history.discardCachedPages();
      return undefined;
    }
    this.assignFormToCurrentUser(form.formElement);
    // Scrolls to the top, because the form shows the name of the new applicant there.
    this.scrollPositions.resetScrollPosition(form.formElement.closest('.ion-page')!);
    return form.url;
  }

  /**
   * Asks the user whether to discard their unsaved forms. Returns true without a promise if there are no unsaved forms.
   */
  confirmDiscardForms(
    formElements = this.unsavedFormsOfCurrentUser.map(({ formElement }) => formElement),
  ): boolean | Promise<boolean> {
    return formElements.length ? this.discardFormsIfConfirmed(formElements) : true;
  }

  private async discardFormsIfConfirmed(formElements: Element[]): Promise<boolean> {
    const isConfirmed = await this.showConfirmDialog('leaveForm');
    if (!isConfirmed) return false;
    for (const formElement of formElements) this.removeUnsavedForm(formElement);
    return true;
  }

  /** Shows a question with the buttons "Yes" and "No". Returns true after "Yes". */
  private async showConfirmDialog(
    messageKey: string,
    options: Partial<DialogData> = { closesOnNavigation: true },
  ): Promise<boolean> {
    const title = 'forms.notifications.get.noteMessageTitle';
    const message = `forms.notifications.submit.${messageKey}`;
    const result = await this.dialogs.showMessage(title, message, { confirm: 'yes', ...options });
    return result === 'onConfirm';
  }

  /** Asks the user whether to discard the unsaved forms on the visible page. */
  confirmDiscardVisibleForms() {
    return this.confirmDiscardForms(this.unsavedFormsOnVisiblePage);
  }

  /**
   * Asks for confirmation before an external website opens in the browser tab of the app, because unsaved forms would
   * be lost.
   */
  confirmLeaveApp(messageKey: 'pageEndsForm' | 'identityEndsForm'): boolean | Promise<boolean> {
    return !this.hasUnsavedForms || this.showConfirmDialog(messageKey);
  }

  private async confirmAndLeavePage() {
    if (await this.confirmDiscardVisibleForms()) this.history.leavePage();
  }
}

const isOnVisiblePage = (formElement: Element) => formElement.isConnected && !formElement.closest('[inert]');

/** Tracks whether the user has changed the form of a page. Returns a function that checks for unsaved changes. */
export function trackUnsavedChanges(getForm: () => object | undefined): () => boolean {
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  const forms = inject(UnsavedForms);
  if (!page) return () => false;

  const onUserAction = ({ target }: Event) => {
    const isInHeader = (target as Element).closest('ion-header');
    if (!isInHeader) forms.assignFormToCurrentUser(page);
  };
  page.addEventListener('input', () => forms.storeUnsavedForm(page, getForm));
  page.addEventListener('click', onUserAction);
  page.addEventListener('keydown', onUserAction);
  page.addEventListener('reset', () => forms.removeUnsavedForm(page));
  inject(DestroyRef).onDestroy(() => forms.removeUnsavedForm(page));
  return () => !!forms.getOwnerOfUnsavedForm(page);
}
