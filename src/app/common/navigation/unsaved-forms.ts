import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { PlatformService } from '../../device/platform.service';
import { confirmBeforeUnload, keepInputsInBfcache } from '../../device/page-unload';
import { getVisitStart } from '../auth/inactivity';
import { DialogData } from '../dialog/dialog-data';
import { DialogService } from '../dialog/dialog.service';
import { AppLocationStrategy } from './app-location-strategy';
import { HistoryService, SIGN_IN_PAGES } from './history.service';
import { ScrollPositions } from './scroll-positions';

/** Below all that may lie above a page. */
const BACK_BUTTON_PRIORITY = 1;

/** Somebody at the screen: whoever is signed in, by his name as soon as it is known, or a visitor, by when he has come. */
interface AppUser {
  accountId?: string;
  visitStart?: number;
}

interface UnsavedForm {
  /** The element of the page that contains the form. */
  element: Element;
  /** Where its page is found. */
  url: string;
  /** Whoever has touched it last. */
  owner: AppUser;
  /** False once it has been sent, or has given way to another one. */
  isUnsaved(): boolean;
  /** Somebody has come upon it, and not on his way back. */
  needsConfirmation?: boolean;
}

/**
 * Who is at the screen, and whose each form is in which somebody has entered something.
 *
 * One person is there at a time. Another one comes with a sign-in, with a sign-out, and when nobody has touched the app for
 * fifteen minutes. A form belongs to whoever has touched it last while it was on show:
 *
 * - What is his own he finds under its address, whichever way he walks there.
 * - What an account has begun waits for that account, and nobody else finds it.
 * - A visitor who has gone cannot be told from others: steps alone lead to what he has left. Nor can one who has just gone: who
 *   comes upon his form some other way is asked whether he wants to go on with it.
 */
@Injectable({ providedIn: 'root' })
export class UnsavedForms {
  private readonly dialogs = inject(DialogService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocationStrategy);
  private readonly scrollPositions = inject(ScrollPositions);

  private lastUser: AppUser = { visitStart: getVisitStart() };
  /** By the part of the page that shows it, the newest one last. */
  private readonly forms = new Map<Element, UnsavedForm>();
  /** What a visitor had open when somebody signed in. */
  private formOpenAtSignIn?: Element;

  constructor() {
    inject(PlatformService).onBackButton(BACK_BUTTON_PRIORITY, (next) => {
      // the kit would wait for a promise before it takes the next press
      if (this.activeForm) void this.leavePage();
      else next();
    });
    confirmBeforeUnload(
      () => this.hasForms,
      () => this.confirmLeaveApp('pageEndsForm'),
    );
    keepInputsInBfcache();
  }

  // --- who is there

  private get currentUser(): AppUser {
    const visitStart = getVisitStart();
    const isVisitor = this.lastUser.visitStart !== undefined;
    const isNewVisitor = isVisitor && this.lastUser.visitStart !== visitStart;
    if (isNewVisitor) this.lastUser = { visitStart };
    return this.lastUser;
  }

  /** Until the account tells another name, whoever signs in again is the same person. */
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

  // --- whose the forms are

  private get unsavedForms(): UnsavedForm[] {
    return [...this.forms.values()].filter((form) => form.isUnsaved());
  }

  private get ownForms(): UnsavedForm[] {
    return this.unsavedForms.filter(({ owner }) => this.isCurrentUser(owner));
  }

  private isCurrentUser(owner: AppUser): boolean {
    const hasSameAccount = !!owner.accountId && owner.accountId === this.currentUser.accountId;
    return hasSameAccount || owner === this.currentUser;
  }

  /** Whose it is what has been begun in a page, if anything has. */
  getFormOwner(page: Element): 'currentUser' | 'otherAccount' | 'otherVisitor' | undefined {
    const forms = this.unsavedForms.filter(({ element }) => page.contains(element));
    if (!forms.length) return undefined;
    if (forms.some(({ owner }) => this.isCurrentUser(owner))) return 'currentUser';
    return forms.some(({ owner }) => owner.accountId) ? 'otherAccount' : 'otherVisitor';
  }

  /** Whether something would be lost with the app, whoever it waits for. */
  get hasForms(): boolean {
    return this.unsavedForms.length > 0;
  }

  private get activeForms(): Element[] {
    return this.unsavedForms.map(({ element }) => element).filter(isOnActivePage);
  }

  /** The part of the page on show in which somebody has begun one. */
  get activeForm(): Element | undefined {
    return this.activeForms[0];
  }

  /** Whether somebody has begun one that can be seen: a page may hide one of its parts. */
  get isFormVisible(): boolean {
    return this.activeForms.some((formElement) => !formElement.closest('[hidden]'));
  }

  /** Where the newest one is found that the person has begun; nothing when there is none. */
  get latestUrl(): string | undefined {
    return this.ownForms.at(-1)?.url;
  }

  /** Whether steps back lead to one. */
  get isFormInHistory(): boolean {
    const reachableForms = this.unsavedForms.filter(({ element }) => this.getFormOwner(element) !== 'otherAccount');
    const reachableUrls = reachableForms.map(({ url }) => url);
    return !!this.location.findLatestUrl((url) => reachableUrls.includes(url));
  }

  /** Whether somebody else has begun one at an address. */
  hasFormOfOtherUser(url?: string): boolean {
    return this.unsavedForms.some((form) => form.url === url && !this.isCurrentUser(form.owner));
  }

  /** Somebody enters something. What reaches a page that is not on show, such as a file that was looked for, is nobody's touch. */
  addForm(element: Element, getForm: () => object | undefined) {
    const changedForm = getForm();
    if (!isOnActivePage(element)) return;
    this.removeForm(element);
    if (!changedForm) return;
    this.forms.set(element, {
      element,
      url: this.location.visibleEntry.url,
      owner: this.currentUser,
      isUnsaved: () => getForm() === changedForm,
    });
  }

  /** Somebody comes to a page, on his way back or some other way. */
  onPageOpened(page: Element, isBackNavigation: boolean) {
    for (const form of this.unsavedForms) {
      if (page.contains(form.element)) form.needsConfirmation = !isBackNavigation;
    }
  }

  /** Whether whoever has come to a form wants to go on with it. Otherwise it ends. */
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

  // --- the way into an account and out of it

  /** What the person has begun where the way has led to the sign-in. */
  private get formBeforeSignIn(): UnsavedForm | undefined {
    const previousUrl = this.location.findLatestUrl((url) => !SIGN_IN_PAGES.test(url));
    return this.ownForms.find(({ url }) => url === previousUrl);
  }

  /** Where somebody goes on who has begun something there, and does not sign in after all. */
  get urlBeforeSignIn(): string | undefined {
    return this.formBeforeSignIn?.url;
  }

  /**
   * Whoever has just signed in goes on in the form that has sent him there. Any other that stood open may be somebody else's:
   * he is asked, and it ends if he does not want it. Answers where the form is with which he goes on.
   */
  async resumeAfterSignIn(returnUrl?: string | null): Promise<string | undefined> {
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
   * Asks the user whether to discard their unsaved forms. Returns true at once, without a promise, if there are none, because
   * browsers open a new tab only during the click itself.
   */
  confirmDiscard(formElements = this.ownForms.map(({ element }) => element)): boolean | Promise<boolean> {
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

  /** Gives up what is on show, once the person has said so. */
  confirmDiscardActive() {
    return this.confirmDiscard(this.activeForms);
  }

  /** An outside page may take the place of the app. Whoever has something to lose is asked. */
  confirmLeaveApp(messageKey: 'pageEndsForm' | 'identityEndsForm'): boolean | Promise<boolean> {
    return !this.hasForms || this.showConfirmDialog(messageKey);
  }

  private async leavePage() {
    if (await this.confirmDiscardActive()) this.history.leavePage();
  }
}

const isOnActivePage = (formElement: Element) => formElement.isConnected && !formElement.closest('[inert]');

/** Whoever removes or moves something in a form has entered something, too, though no box tells. */
export const dispatchInputEvent = (formElement?: Element | null) =>
  formElement?.dispatchEvent(new Event('input', { bubbles: true }));

/**
 * Keeps what somebody enters in the form of a page from being lost by accident. What the app fills in is no entry. Answers
 * how to learn whether somebody has begun.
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
