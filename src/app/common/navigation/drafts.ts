import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { fromEvent } from 'rxjs';

/** Input of an unsaved form whose page no longer exists. */
interface Draft {
  url: string;
  /** ID of the account that has changed the form. Undefined for visitors. */
  accountId?: string;
  input: unknown;
}

/** Keeps the input of unsaved forms in memory, so that the same account can continue with it. */
@Injectable({ providedIn: 'root' })
export class Drafts {
  /** ID of the signed-in account. Undefined for visitors. */
  accountId?: string;
  /** Unsaved forms of existing pages. The form that the user has changed last comes last. */
  readonly unsavedForms = new Set<TrackedForm<unknown>>();
  private drafts: Draft[] = [];

  /** Whether input would be lost if the browser tab were closed. */
  get hasInput(): boolean {
    return this.unsavedForms.size > 0 || this.drafts.length > 0;
  }

  get hasInputOfCurrentUser(): boolean {
    return this.unsavedForms.size > 0 || !!this.latestDraftUrl;
  }

  /** URL of the latest draft of the current account. */
  get latestDraftUrl(): string | undefined {
    return this.drafts.filter(({ accountId }) => accountId === this.accountId).at(-1)?.url;
  }

  findUnsavedForm(url: string): TrackedForm<unknown> | undefined {
    return [...this.unsavedForms].find((form) => form.url === url);
  }

  /** Returns the draft of the current account for a URL, and removes it from the drafts. */
  takeDraft(url: string): unknown {
    const draft = this.drafts.find((other) => other.url === url && other.accountId === this.accountId);
    this.drafts = this.drafts.filter((other) => other !== draft);
    return draft?.input;
  }

  /** Stores the input of the current account. Replaces its earlier draft for the same URL. */
  storeDraft(url: string, input: unknown) {
    this.takeDraft(url);
    this.drafts.push({ url, accountId: this.accountId, input });
  }

  /** Deletes the drafts and unsaved changes of the current account. */
  deleteInputOfCurrentUser() {
    this.unsavedForms.clear();
    this.deleteDrafts();
  }

  /** Deletes the drafts of the current account, or those of all visitors if nobody is signed in. */
  deleteDrafts() {
    this.drafts = this.drafts.filter(({ accountId }) => accountId !== this.accountId);
  }

  /**
   * Call this after a sign-in. The account gets the draft of the form that has required the sign-in. All other drafts of
   * visitors may belong to another person, so they are deleted.
   */
  adoptVisitorDraft(returnUrl: string) {
    const visitorDraft = this.drafts.find(({ url, accountId }) => url === returnUrl && !accountId);
    this.drafts = this.drafts.filter(({ accountId }) => accountId);
    if (visitorDraft) this.storeDraft(returnUrl, visitorDraft.input);
  }
}

/** The form of a page. Knows whether the user has unsaved changes. */
export class TrackedForm<Input> {
  constructor(
    private readonly drafts: Drafts,
    readonly url: string,
    /** Returns what the page needs to show the form again. Undefined if the form must not be stored as a draft. */
    private readonly createDraft?: () => Input,
  ) {}

  get isUnsaved(): boolean {
    return this.drafts.unsavedForms.has(this);
  }

  /** Whether the input stays available as a draft when the page is destroyed. */
  get canBecomeDraft(): boolean {
    return !!this.createDraft;
  }

  markAsUnsaved() {
    // Removes the form first, so that the latest form comes last.
    this.markAsSaved();
    this.drafts.unsavedForms.add(this);
  }

  /** Call this after a submit, and when the user discards the form. */
  markAsSaved() {
    this.drafts.unsavedForms.delete(this);
  }

  /** Returns the draft for this page, if there is one. The form then counts as unsaved again. */
  takeDraft(): Input | undefined {
    const input = this.drafts.takeDraft(this.url) as Input | undefined;
    if (input) this.markAsUnsaved();
    return input;
  }

  /** Stores the input as a draft when the page is destroyed. */
  onPageDestroyed() {
    if (!this.isUnsaved) return;
    this.markAsSaved();
    if (this.createDraft) this.drafts.storeDraft(this.url, this.createDraft());
  }
}

/** Tracks the form of a page. Call it in a field initializer. The form counts as unsaved after an `input` event. */
export function trackForm<Input>(createDraft?: () => Input): TrackedForm<Input> {
  const form = new TrackedForm(inject(Drafts), inject(Router).url, createDraft);
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  if (page) {
    fromEvent(page, 'input')
      .pipe(takeUntilDestroyed())
      .subscribe(() => form.markAsUnsaved());
  }
  inject(DestroyRef).onDestroy(() => form.onPageDestroyed());
  return form;
}

/** Dispatches an `input` event, so that the app detects a change that fires no event, such as a removed row. */
export const dispatchInputEvent = (formElement?: Element | null) =>
  formElement?.dispatchEvent(new Event('input', { bubbles: true }));
