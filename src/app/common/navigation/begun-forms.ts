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
  /** False once it has been sent, or has given way to another one. */
  isThere(): boolean;
}

/** The forms in which somebody has entered something, on whichever page they wait. Nobody loses them unasked. */
@Injectable({ providedIn: 'root' })
export class BegunForms {
  private readonly dialogs = inject(DialogService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocation);

  /** By the part of the page that shows it, the newest one last. */
  private readonly forms = new Map<Element, BegunForm>();

  constructor() {
    inject(PlatformService).onBackButton(PRIORITY, (next) => {
      const onShow = this.there.find((part) => !part.closest('[inert]'));
      // the kit would wait for a promise before it takes the next press
      if (onShow) void this.leave(onShow);
      else next();
    });
    askBeforeEnd(() => !!this.newest);
  }

  private get there(): Element[] {
    return [...this.forms.keys()].filter((part) => this.forms.get(part)!.isThere());
  }

  /** Where the newest one is found; nothing when there is none. */
  get newest(): string | undefined {
    const part = this.there.at(-1);
    return part && this.forms.get(part)!.address;
  }

  isIn(page: Element): boolean {
    return this.there.some((part) => page.contains(part));
  }

  begin(part: Element, form: () => object | undefined) {
    const begun = form();
    this.end(part);
    if (begun) this.forms.set(part, { address: this.location.shown.address, isThere: () => form() === begun });
  }

  end(part: Element) {
    this.forms.delete(part);
  }

  /** Asks whether they may end, where there are any. */
  mayEnd(): boolean | Promise<boolean> {
    return !this.newest || this.ask();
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
