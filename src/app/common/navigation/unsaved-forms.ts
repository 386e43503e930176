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
    if ((this.lastUser.visitStart ?? visitStart) !== visitStart) this.lastUser = { visitStart };
    return this.lastUser;
  }

  /** Until the account tells another name, whoever signs in again is the same person. */
  onSignIn() {
    const { accountId, visitStart } = this.currentUser;
    this.formOpenAtSignIn = visitStart === undefined ? undefined : this.formBeforeSignIn?.[0];
    this.lastUser = { accountId };
  }

  setAccountId(name?: string) {
    this.lastUser.accountId = name;
  }

  onSignOut() {
    this.lastUser = { visitStart: getVisitStart() };
  }

  // --- whose the forms are

  private get unsavedForms(): [Element, UnsavedForm][] {
    return [...this.forms].filter(([, form]) => form.isUnsaved());
  }

  private get ownForms(): [Element, UnsavedForm][] {
    return this.unsavedForms.filter(([, { owner }]) => this.isCurrentUser(owner));
  }

  private isCurrentUser(owner: AppUser): boolean {
    return owner === this.currentUser || (!!owner.accountId && owner.accountId === this.currentUser.accountId);
  }

  /** Whose it is what has been begun in a page, if anything has. */
  getOwner(page: Element): 'own' | 'account' | 'visitor' | undefined {
    const owners = this.unsavedForms
      .filter(([formElement]) => page.contains(formElement))
      .map(([, { owner }]) => owner);
    if (owners.some((owner) => this.isCurrentUser(owner))) return 'own';
    return owners.some(({ accountId }) => accountId) ? 'account' : owners.length ? 'visitor' : undefined;
  }

  /** Whether something would be lost with the app, whoever it waits for. */
  get hasForms(): boolean {
    return this.unsavedForms.length > 0;
  }

  private get activeForms(): Element[] {
    return this.unsavedForms.map(([formElement]) => formElement).filter(isOnActivePage);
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
    return this.ownForms.at(-1)?.[1].url;
  }

  /** Whether steps back lead to one. */
  get isFormInHistory(): boolean {
    const reachableUrls = this.unsavedForms
      .filter(([formElement]) => this.getOwner(formElement) !== 'account')
      .map(([, { url }]) => url);
    return !!this.location.findLatestUrl((url) => reachableUrls.includes(url));
  }

  /** Whether somebody else has begun one at an address. */
  hasFormOfOtherUser(url?: string): boolean {
    return this.unsavedForms.some(([, form]) => form.url === url && !this.isCurrentUser(form.owner));
  }

  /** Somebody enters something. What reaches a page that is not on show, such as a file that was looked for, is nobody's touch. */
  addForm(formElement: Element, getForm: () => object | undefined) {
    const unsavedForm = getForm();
    if (!isOnActivePage(formElement)) return;
    this.removeForm(formElement);
    const { url } = this.location.visibleEntry;
    if (unsavedForm)
      this.forms.set(formElement, { url, owner: this.currentUser, isUnsaved: () => getForm() === unsavedForm });
  }

  /** Somebody comes to a page, on his way back or some other way. */
  onPageOpened(page: Element, isBackNavigation: boolean) {
    for (const [formElement, form] of this.unsavedForms)
      if (page.contains(formElement)) form.needsConfirmation = !isBackNavigation;
  }

  /** Whether whoever has come to a form wants to go on with it. Otherwise it ends. */
  async confirmResume(formElement: Element): Promise<boolean> {
    const form = this.forms.get(formElement);
    if (!form?.needsConfirmation || this.currentUser.visitStart === undefined) return true;
    form.needsConfirmation = false;
    const isWanted = await this.confirm('goOnWithForm', { requiresButton: true, closesOnNavigation: true });
    if (!isWanted) this.removeForm(formElement);
    return isWanted;
  }

  claimForm(formElement: Element) {
    const form = this.forms.get(formElement);
    if (form) form.owner = this.currentUser;
  }

  removeForm(formElement: Element) {
    this.forms.delete(formElement);
  }

  // --- the way into an account and out of it

  /** What the person has begun where the way has led to the sign-in. */
  private get formBeforeSignIn(): [Element, UnsavedForm] | undefined {
    const before = this.location.findLatestUrl((url) => !SIGN_IN_PAGES.test(url));
    return this.ownForms.find(([, { url }]) => url === before);
  }

  /** Where somebody goes on who has begun something there, and does not sign in after all. */
  get urlBeforeSignIn(): string | undefined {
    return this.formBeforeSignIn?.[1].url;
  }

  /**
   * Whoever has just signed in goes on in the form that has sent him there. Any other that stood open may be somebody else's:
   * he is asked, and it ends if he does not want it. Answers where the form is with which he goes on.
   */
  async resumeAfterSignIn(returnUrl?: string | null): Promise<string | undefined> {
    const formElement = this.formOpenAtSignIn;
    const form = formElement && this.forms.get(formElement);
    this.formOpenAtSignIn = undefined;
    if (!form) return undefined;
    if (form.url !== returnUrl && !(await this.confirm('goOnWithForm', { requiresButton: true }))) {
      this.removeForm(formElement);
      // no step leads to it any more
      this.history.discardCachedPages();
      return undefined;
    }
    this.claimForm(formElement);
    // the applicant is another one now, and stands at the top
    this.scrollPositions.reset(formElement.closest('.ion-page')!);
    return form.url;
  }

  /** Gives up what the person has begun, once he has said so. Answers whether he has, or there was nothing to ask about. */
  confirmDiscard(forms = this.ownForms.map(([formElement]) => formElement)): boolean | Promise<boolean> {
    return (
      !forms.length ||
      this.confirm('leaveForm').then(
        (isConfirmed) => (isConfirmed && forms.forEach((formElement) => this.removeForm(formElement)), isConfirmed),
      )
    );
  }

  private async confirm(
    messageKey: string,
    more: Partial<DialogData> = { closesOnNavigation: true },
  ): Promise<boolean> {
    const keys = ['get.noteMessageTitle', `submit.${messageKey}`].map((key) => `forms.notifications.${key}`);
    return (await this.dialogs.showMessage(keys[0], keys[1], { confirm: 'yes', ...more })) === 'onConfirm';
  }

  /** Gives up what is on show, once the person has said so. */
  confirmDiscardActive() {
    return this.confirmDiscard(this.activeForms);
  }

  /** An outside page may take the place of the app. Whoever has something to lose is asked. */
  confirmLeaveApp(messageKey: 'pageEndsForm' | 'identityEndsForm'): boolean | Promise<boolean> {
    return !this.hasForms || this.confirm(messageKey);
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
  page?.addEventListener('input', () => forms.addForm(page, getForm));
  // whoever opens the menu above it has not touched the form
  const onUserAction = ({ target }: Event) => (target as Element).closest('ion-header') || forms.claimForm(page!);
  for (const event of ['click', 'keydown']) page?.addEventListener(event, onUserAction);
  page?.addEventListener('reset', () => forms.removeForm(page));
  inject(DestroyRef).onDestroy(() => page && forms.removeForm(page));
  return () => !!page && !!forms.getOwner(page);
}
