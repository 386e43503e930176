import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';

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

  /** Returns the draft of the current account for a URL, and removes it from the drafts. */
  takeDraft(url: string): unknown {
    const draft = this.drafts.find((other) => other.url === url && other.accountId === this.accountId);
    this.drafts = this.drafts.filter((other) => other !== draft);
    return draft?.input;
  }

  storeDraft(draft: Draft) {
    this.drafts = this.drafts.filter(({ url, accountId }) => url !== draft.url || accountId !== draft.accountId);
    this.drafts.push(draft);
  }
}

/** The form of a page. Knows whether the user has unsaved changes. */
export class TrackedForm<Input> {
  private accountId?: string;

  constructor(
    private readonly drafts: Drafts,
    readonly url: string,
    /** Returns what the page needs to show the form again. Undefined if the form must not be stored as a draft. */
    private readonly createDraft?: () => Input,
  ) {}

  get isUnsaved(): boolean {
    return this.drafts.unsavedForms.has(this);
  }

  markAsUnsaved() {
    this.accountId = this.drafts.accountId;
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
    if (this.createDraft)
      this.drafts.storeDraft({ url: this.url, accountId: this.accountId, input: this.createDraft() });
  }
}

/** Tracks the form of a page. Call it in a field initializer. The form counts as unsaved after an `input` event. */
export function trackForm<Input>(createDraft?: () => Input): TrackedForm<Input> {
  const form = new TrackedForm(inject(Drafts), inject(Router).url, createDraft);
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  page?.addEventListener('input', () => form.markAsUnsaved());
  inject(DestroyRef).onDestroy(() => form.onPageDestroyed());
  return form;
}
