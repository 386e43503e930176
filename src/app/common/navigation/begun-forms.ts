import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { PlatformService } from '../../device/platform.service';
import { askBeforeEnd } from '../../device/window-end';
import { DialogService } from '../dialog/dialog.service';
import { AppLocation } from './app-location';
import { HistoryService } from './history.service';

/** Below all that may lie above a page. */
const PRIORITY = 1;

interface BegunForm {
  /** Where its page is found. */
  address: string;
  /** Whoever was there when he entered something; null for a visitor, empty until the name is known. */
  person: string | null;
  /** False once it has been sent, or has given way to another one. */
  isThere(): boolean;
}

/**
 * The forms in which somebody has entered something, on whichever page they wait. Nobody loses them unasked, and nobody
 * finds those of another person. What a visitor has begun waits for steps back alone.
 */
@Injectable({ providedIn: 'root' })
export class BegunForms {
  private readonly dialogs = inject(DialogService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocation);

  /** Who is there now. */
  person = (): string | null => null;
  /** By the part of the page that shows it, the newest one last. */
  private readonly forms = new Map<Element, BegunForm>();

  constructor() {
    inject(PlatformService).onBackButton(PRIORITY, (next) => {
      const { onShow } = this;
      // the kit would wait for a promise before it takes the next press
      if (onShow) void this.leave(onShow);
      else next();
    });
    askBeforeEnd(() => !!this.newest);
  }

  private get there(): Element[] {
    return [...this.forms.keys()].filter((part) => this.forms.get(part)!.isThere());
  }

  private get own(): Element[] {
    return this.there.filter((part) => this.forms.get(part)!.person === this.person());
  }

  /** The part of the page on show in which somebody has begun one. */
  get onShow(): Element | undefined {
    return this.there.find((part) => !part.closest('[inert]'));
  }

  /** Where the newest one is found that the person has begun; nothing when there is none. */
  get newest(): string | undefined {
    const part = this.own.at(-1);
    return part && this.forms.get(part)!.address;
  }

  /** Who has begun something in a page; nothing where nobody has. */
  ownerIn(page: Element): string | null | undefined {
    const owners = this.there.filter((part) => page.contains(part)).map((part) => this.forms.get(part)!.person);
    return owners.find(Boolean) ?? owners[0];
  }

  begin(part: Element, form: () => object | undefined) {
    const begun = form();
    this.end(part);
    const { address } = this.location.shown;
    if (begun) this.forms.set(part, { address, person: this.person(), isThere: () => form() === begun });
  }

  /** Whoever has signed in goes on with what he finds as with his own. */
  claim(page: Element) {
    for (const [part, form] of this.forms) if (page.contains(part)) form.person ||= this.person();
  }

  /** His name may come later than that. */
  name() {
    for (const form of this.forms.values()) if (form.person === '') form.person = this.person();
  }

  end(part: Element) {
    this.forms.delete(part);
  }

  /** Gives up what the person has begun, once he has said so. Answers whether he has, or there was nothing to ask about. */
  giveUp(): boolean | Promise<boolean> {
    const { own } = this;
    return !own.length || this.ask().then((mayEnd) => (mayEnd && own.forEach((part) => this.end(part)), mayEnd));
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

/** Keeps what somebody enters in the form of a page from being lost by accident. What the app fills in is no entry. */
export function askBeforeLeaving(form: () => object | undefined) {
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  const forms = inject(BegunForms);
  page?.addEventListener('input', () => forms.begin(page, form));
  page?.addEventListener('reset', () => forms.end(page));
  inject(DestroyRef).onDestroy(() => page && forms.end(page));
}
