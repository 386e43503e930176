import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { PlatformService } from '../../device/platform.service';
import { askBeforeEnd, keepEntries } from '../../device/window-end';
import { presentSince } from '../auth/inactivity';
import { DialogData } from '../dialog/dialog-data';
import { DialogService } from '../dialog/dialog.service';
import { AppLocation } from './app-location';
import { DOORS, HistoryService } from './history.service';
import { ReadingPlaces } from './reading-places';

/** Below all that may lie above a page. */
const PRIORITY = 1;

/** Somebody at the screen: whoever is signed in, by his name as soon as it is known, or a visitor, by when he has come. */
interface Person {
  name?: string;
  since?: number;
}

interface BegunForm {
  /** Where its page is found. */
  address: string;
  /** Whoever has touched it last. */
  owner: Person;
  /** False once it has been sent, or has given way to another one. */
  isThere(): boolean;
  /** Somebody has come upon it, and not on his way back. */
  isFound?: boolean;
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
export class BegunForms {
  private readonly dialogs = inject(DialogService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocation);
  private readonly places = inject(ReadingPlaces);

  private person: Person = { since: presentSince() };
  /** By the part of the page that shows it, the newest one last. */
  private readonly forms = new Map<Element, BegunForm>();
  /** What a visitor had open when somebody signed in. */
  private leftOpen?: Element;

  constructor() {
    inject(PlatformService).onBackButton(PRIORITY, (next) => {
      // the kit would wait for a promise before it takes the next press
      if (this.onShow) void this.leave();
      else next();
    });
    askBeforeEnd(
      () => this.areThere,
      () => this.mayEnd('pageEndsForm'),
    );
    keepEntries();
  }

  // --- who is there

  private get present(): Person {
    const since = presentSince();
    if ((this.person.since ?? since) !== since) this.person = { since };
    return this.person;
  }

  /** Until the account tells another name, whoever signs in again is the same person. */
  signIn() {
    const { name, since } = this.present;
    this.leftOpen = since === undefined ? undefined : this.before?.[0];
    this.person = { name };
  }

  name(name?: string) {
    this.person.name = name;
  }

  signOut() {
    this.person = { since: presentSince() };
  }

  // --- whose the forms are

  private get there(): [Element, BegunForm][] {
    return [...this.forms].filter(([, form]) => form.isThere());
  }

  private get own(): [Element, BegunForm][] {
    return this.there.filter(([, { owner }]) => this.isPresent(owner));
  }

  private isPresent(owner: Person): boolean {
    return owner === this.present || (!!owner.name && owner.name === this.present.name);
  }

  /** Whose it is what has been begun in a page, if anything has. */
  whose(page: Element): 'own' | 'account' | 'visitor' | undefined {
    const owners = this.there.filter(([part]) => page.contains(part)).map(([, { owner }]) => owner);
    if (owners.some((owner) => this.isPresent(owner))) return 'own';
    return owners.some(({ name }) => name) ? 'account' : owners.length ? 'visitor' : undefined;
  }

  /** Whether something would be lost with the app, whoever it waits for. */
  get areThere(): boolean {
    return this.there.length > 0;
  }

  private get allOnShow(): Element[] {
    return this.there.map(([part]) => part).filter(isOnShow);
  }

  /** The part of the page on show in which somebody has begun one. */
  get onShow(): Element | undefined {
    return this.allOnShow[0];
  }

  /** Whether somebody has begun one that can be seen: a page may hide one of its parts. */
  get isInSight(): boolean {
    return this.allOnShow.some((part) => !part.closest('[hidden]'));
  }

  /** Where the newest one is found that the person has begun; nothing when there is none. */
  get newest(): string | undefined {
    return this.own.at(-1)?.[1].address;
  }

  /** Whether steps back lead to one. */
  get isBehind(): boolean {
    const open = this.there.filter(([part]) => this.whose(part) !== 'account').map(([, { address }]) => address);
    return !!this.location.newest((address) => open.includes(address));
  }

  /** Whether somebody else has begun one at an address. */
  isTaken(address?: string): boolean {
    return this.there.some(([, form]) => form.address === address && !this.isPresent(form.owner));
  }

  /** Somebody enters something. What reaches a page that is not on show, such as a file that was looked for, is nobody's touch. */
  begin(part: Element, form: () => object | undefined) {
    const begun = form();
    if (!isOnShow(part)) return;
    this.end(part);
    const { address } = this.location.shown;
    if (begun) this.forms.set(part, { address, owner: this.present, isThere: () => form() === begun });
  }

  /** Somebody comes to a page, on his way back or some other way. */
  meet(page: Element, isOnWayBack: boolean) {
    for (const [part, form] of this.there) if (page.contains(part)) form.isFound = !isOnWayBack;
  }

  /** Whether whoever has come to a form wants to go on with it. Otherwise it ends. */
  async isWanted(part: Element): Promise<boolean> {
    const form = this.forms.get(part);
    if (!form?.isFound || this.present.since === undefined) return true;
    form.isFound = false;
    const isWanted = await this.ask('goOnWithForm', { byButton: true, ofPage: true });
    if (!isWanted) this.end(part);
    return isWanted;
  }

  touch(part: Element) {
    const form = this.forms.get(part);
    if (form) form.owner = this.present;
  }

  end(part: Element) {
    this.forms.delete(part);
  }

  // --- the way into an account and out of it

  /** What the person has begun where the way has led to the sign-in. */
  private get before(): [Element, BegunForm] | undefined {
    const before = this.location.newest((address) => !DOORS.test(address));
    return this.own.find(([, { address }]) => address === before);
  }

  /** Where somebody goes on who has begun something there, and does not sign in after all. */
  get left(): string | undefined {
    return this.before?.[1].address;
  }

  /**
   * Whoever has just signed in goes on in the form that has sent him there. Any other that stood open may be somebody else's:
   * he is asked, and it ends if he does not want it. Answers where the form is with which he goes on.
   */
  async goOn(wanted?: string | null): Promise<string | undefined> {
    const part = this.leftOpen;
    const form = part && this.forms.get(part);
    this.leftOpen = undefined;
    if (!form) return undefined;
    if (form.address !== wanted && !(await this.ask('goOnWithForm', { byButton: true }))) {
      this.end(part);
      // no step leads to it any more
      this.history.restart();
      return undefined;
    }
    this.touch(part);
    // the applicant is another one now, and stands at the top
    this.places.forget(part.closest('.ion-page')!);
    return form.address;
  }

  /** Gives up what the person has begun, once he has said so. Answers whether he has, or there was nothing to ask about. */
  giveUp(forms = this.own.map(([part]) => part)): boolean | Promise<boolean> {
    return (
      !forms.length ||
      this.ask('leaveForm').then((mayEnd) => (mayEnd && forms.forEach((part) => this.end(part)), mayEnd))
    );
  }

  private async ask(question: string, more: Partial<DialogData> = { ofPage: true }): Promise<boolean> {
    const keys = ['get.noteMessageTitle', `submit.${question}`].map((key) => `forms.notifications.${key}`);
    return (await this.dialogs.message(keys[0], keys[1], { confirm: 'yes', ...more })) === 'onConfirm';
  }

  /** Gives up what is on show, once the person has said so. */
  giveUpShown() {
    return this.giveUp(this.allOnShow);
  }

  /** An outside page may take the place of the app. Whoever has something to lose is asked. */
  mayEnd(question: 'pageEndsForm' | 'identityEndsForm'): boolean | Promise<boolean> {
    return !this.areThere || this.ask(question);
  }

  private async leave() {
    if (await this.giveUpShown()) this.history.leavePage();
  }
}

const isOnShow = (part: Element) => part.isConnected && !part.closest('[inert]');

/** Whoever removes or moves something in a form has entered something, too, though no box tells. */
export const tellEntry = (part?: Element | null) => part?.dispatchEvent(new Event('input', { bubbles: true }));

/**
 * Keeps what somebody enters in the form of a page from being lost by accident. What the app fills in is no entry. Answers
 * how to learn whether somebody has begun.
 */
export function askBeforeLeaving(form: () => object | undefined): () => boolean {
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  const forms = inject(BegunForms);
  page?.addEventListener('input', () => forms.begin(page, form));
  // whoever opens the menu above it has not touched the form
  const touch = ({ target }: Event) => (target as Element).closest('ion-header') || forms.touch(page!);
  for (const event of ['click', 'keydown']) page?.addEventListener(event, touch);
  page?.addEventListener('reset', () => forms.end(page));
  inject(DestroyRef).onDestroy(() => page && forms.end(page));
  return () => !!page && !!forms.whose(page);
}
