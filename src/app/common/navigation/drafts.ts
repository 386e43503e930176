import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { fromEvent } from 'rxjs';

/** Identifies a form. The URL is not enough, because a page can contain several forms. */
interface FormId {
  url: string;
  /** Tag name of the component that contains the form. */
  tagName: string;
}

/** Input of an unsaved form whose page no longer exists. */
interface Draft extends FormId {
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

  /** Returns the unsaved forms of a page, which can contain several. */
  findUnsavedForms(url: string): TrackedForm<unknown>[] {
    return [...this.unsavedForms].filter((form) => form.url === url);
  }

  /** Returns the input that the current account has left in a form. Undefined if there is none. */
  getInput(form: FormId): unknown {
    return this.drafts.find((draft) => this.isDraftOf(form, draft))?.input;
  }

  /** Stores the input of the current account. Replaces its earlier draft of the same form. */
  storeDraft({ url, tagName }: FormId, input: unknown) {
    this.deleteDraft({ url, tagName });
    this.drafts.push({ url, tagName, accountId: this.accountId, input });
  }

  deleteDraft(form: FormId) {
    this.drafts = this.drafts.filter((draft) => !this.isDraftOf(form, draft));
  }

  private isDraftOf({ url, tagName }: FormId, draft: Draft): boolean {
    return draft.url === url && draft.tagName === tagName && draft.accountId === this.accountId;
  }

  /** Deletes the drafts and unsaved changes of the current account. */
  deleteInputOfCurrentUser() {
    this.unsavedForms.clear();
    this.drafts = this.drafts.filter(({ accountId }) => accountId !== this.accountId);
  }

  /** Deletes the drafts and unsaved changes of all users. */
  deleteAllInput() {
    this.unsavedForms.clear();
    this.drafts = [];
  }

  /**
   * Call this after 15 minutes without activity. Deletes the input of all visitors, except on the visible page, because
   * its visitor may only have paused.
   */
  deleteInputOfVisitors(visibleUrl: string) {
    this.drafts = this.drafts.filter(({ accountId }) => accountId);
    // A hidden page without unsaved changes loads an empty form when it opens again.
    for (const form of this.unsavedForms) if (form.url !== visibleUrl) form.markAsSaved();
  }

  /** Whether a visitor has left input in a form with this URL. */
  hasVisitorInput(formUrl: string): boolean {
    const hasDraft = this.drafts.some(({ url, accountId }) => url === formUrl && !accountId);
    // Without an account ID, the existing pages are those of a visitor.
    const hasUnsavedForm = !this.accountId && this.findUnsavedForms(formUrl).length > 0;
    return hasDraft || hasUnsavedForm;
  }

  /**
   * Call this after a sign-in. The account gets the input that a visitor has left in the form with this URL. All other
   * drafts of visitors may belong to another person, so they are deleted.
   */
  adoptVisitorDraft(formUrl?: string) {
    this.adoptDrafts(({ url, accountId }) => url === formUrl && !accountId);
    this.drafts = this.drafts.filter(({ accountId }) => accountId);
  }

  /** Gives the current account the drafts that were stored under another ID of this account. */
  adoptDraftsOfId(otherId: string) {
    this.adoptDrafts(({ accountId }) => accountId === otherId);
  }

  private adoptDrafts(isAdopted: (draft: Draft) => boolean) {
    const adoptedDrafts = this.drafts.filter(isAdopted);
    this.drafts = this.drafts.filter((draft) => !isAdopted(draft));
    for (const draft of adoptedDrafts) this.storeDraft(draft, draft.input);
  }
}

/** The form of a page. Knows whether the user has unsaved changes. */
export class TrackedForm<Input> {
  constructor(
    private readonly drafts: Drafts,
    public url: string,
    readonly tagName: string,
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

  /** Input that the user has left in this form, before its page was destroyed. Undefined if there is none. */
  get draft(): Input | undefined {
    return this.drafts.getInput(this) as Input | undefined;
  }

  /**
   * Returns the draft: the input that the user has left in this form, before its page was destroyed. The page then shows
   * this input again, so the draft is deleted, and the form has unsaved changes.
   */
  takeDraft(): Input | undefined {
    const input = this.draft;
    if (!input) return undefined;
    this.drafts.deleteDraft(this);
    this.markAsUnsaved();
    return input;
  }

  /** Stores unsaved input as a draft, because the page no longer shows this form. */
  storeUnsavedInput() {
    if (!this.isUnsaved) return;
    this.markAsSaved();
    if (this.createDraft) this.drafts.storeDraft(this, this.createDraft());
  }

  /**
   * Call this if the page now shows the form of another URL. The unsaved input of the previous form becomes a draft.
   */
  switchToUrl(url: string) {
    if (url === this.url) return;
    this.storeUnsavedInput();
    this.url = url;
  }
}

/**
 * Protects the input in the form of a page. The app asks the user before they lose unsaved input. If the app itself closes
 * the page, for example because the session has expired, the input becomes a draft: the user finds it in the form when
 * they open the page again. `createDraft` returns the input to keep; without it, the form has no drafts.
 *
 * Call this function in a field initializer of the page.
 */
export function trackForm<Input>(createDraft?: () => Input): TrackedForm<Input> {
  // Unit tests create pages without an element.
  const page: HTMLElement | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  // The URL and the tag name of the page identify the form, so that it finds its draft again.
  const url = inject(Router).url;
  const tagName = page?.localName ?? '';
  const form = new TrackedForm(inject(Drafts), url, tagName, createDraft);
  if (page) markAsUnsavedOnInput(form, page);
  // Does nothing after `markAsSaved()`, which runs after a submit and when the user has agreed to lose their input.
  inject(DestroyRef).onDestroy(() => form.storeUnsavedInput());
  return form;
}

/** Marks a form as unsaved when the user changes a field on its page. */
function markAsUnsavedOnInput(form: TrackedForm<unknown>, page: HTMLElement) {
  fromEvent(page, 'input')
    .pipe(takeUntilDestroyed())
    .subscribe(() => form.markAsUnsaved());
}

/** Dispatches an `input` event, so that the app detects a change that fires no event, such as a removed row. */
export const dispatchInputEvent = (formElement?: Element | null) =>
  formElement?.dispatchEvent(new Event('input', { bubbles: true }));
