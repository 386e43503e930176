import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { PlatformService } from '../../device/platform.service';
import { askBeforeEnd } from '../../device/window-end';
import { DialogService } from '../dialog/dialog.service';
import { AppLocation } from './app-location';
import { DOORS, HistoryService } from './history.service';

/** Below all that may lie above a page. */
const PRIORITY = 1;

/** An account by its name, wherever it signs in; anybody else by a number that is his while he stays. */
export type Person = string | number;

interface BegunForm {
  /** Where its page is found. */
  address: string;
  /** Whoever was there when he entered something. */
  person: Person;
  /** False once it has been sent, or has given way to another one. */
  isThere(): boolean;
}

/**
 * The forms in which somebody has entered something, on whichever page they wait. Nobody loses them unasked, and nobody
 * finds those of another person, but where a step leads to what a visitor has left.
 */
@Injectable({ providedIn: 'root' })
export class BegunForms {
  private readonly dialogs = inject(DialogService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocation);

  /** Who is there now. */
  person = (): Person => 0;
  /** By the part of the page that shows it, the newest one last. */
  private readonly forms = new Map<Element, BegunForm>();

  constructor() {
    inject(PlatformService).onBackButton(PRIORITY, (next) => {
      const { onShow } = this;
      // the kit would wait for a promise before it takes the next press
      if (onShow) void this.leave(onShow);
      else next();
    });
    askBeforeEnd(() => !!(this.onShow ?? this.newest));
  }

  private get there(): [Element, BegunForm][] {
    return [...this.forms].filter(([, form]) => form.isThere());
  }

  private get own(): [Element, BegunForm][] {
    return this.there.filter(([, { person }]) => person === this.person());
  }

  /** The part of the page on show in which somebody has begun one. */
  get onShow(): Element | undefined {
    return this.there.find(([part]) => !part.closest('[inert]'))?.[0];
  }

  /** Where the newest one is found that the person has begun; nothing when there is none. */
  get newest(): string | undefined {
    return this.own.at(-1)?.[1].address;
  }

  /** Whoever has begun something in a page. */
  ownersIn(page: Element): Person[] {
    return this.there.filter(([part]) => page.contains(part)).map(([, { person }]) => person);
  }

  begin(part: Element, form: () => object | undefined) {
    const begun = form();
    this.end(part);
    const { address } = this.location.shown;
    if (begun) this.forms.set(part, { address, person: this.person(), isThere: () => form() === begun });
  }

  /** Gives whoever is there what belongs to no account yet. */
  claim(isHis: (form: BegunForm, part: Element) => boolean) {
    for (const [part, form] of this.forms)
      if (typeof form.person === 'number' && isHis(form, part)) form.person = this.person();
  }

  /** Whoever goes to the sign-in from a form comes back to it. Answers where it is. */
  takeAlong(): string | undefined {
    const { onShow } = this;
    const address = onShow && this.forms.get(onShow)!.address;
    return address && !DOORS.test(address) ? address : undefined;
  }

  /** Of what a visitor has begun, that goes on with him which stood open directly before he has signed in. */
  signIn(visitor: Person) {
    const { before } = this;
    this.claim(({ address, person }) => person === visitor && address === before);
  }

  /** From where the way has led to the sign-in. */
  private get before(): string | undefined {
    return this.location.newest((address) => !DOORS.test(address));
  }

  /** Where somebody goes on who has begun something there, and does not sign in after all. */
  get left(): string | undefined {
    const { before } = this;
    return this.own.some(([, { address }]) => address === before) ? before : undefined;
  }

  end(part: Element) {
    this.forms.delete(part);
  }

  /** Gives up what the person has begun, once he has said so. Answers whether he has, or there was nothing to ask about. */
  giveUp(): boolean | Promise<boolean> {
    const { own } = this;
    return !own.length || this.ask().then((mayEnd) => (mayEnd && own.forEach(([part]) => this.end(part)), mayEnd));
  }

  private async ask(): Promise<boolean> {
    const keys = ['get.noteMessageTitle', 'submit.leaveForm'].map((key) => `forms.notifications.${key}`);
    return (await this.dialogs.message(keys[0], keys[1], { confirm: 'yes', ofPage: true })) === 'onConfirm';
  }

  private async leave(part: Element) {
    if (!(await this.ask())) return;
    this.end(part);
    this.history.leavePage();
  }
}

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
  page?.addEventListener('reset', () => forms.end(page));
  inject(DestroyRef).onDestroy(() => page && forms.end(page));
  return () => !!page && forms.ownersIn(page).length > 0;
}
