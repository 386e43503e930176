/*
 * Checks that input left in a form comes back only to whoever may continue it. Each test stores
 * drafts through short-lived forms, changes the account ID on the shared store, then opens forms
 * again to see what they receive.
 */
import { Drafts, TrackedForm } from './drafts';

describe('Drafts', () => {
  let drafts: Drafts;

  /** Simulates a user who changes a form and leaves it. */
  const leaveForm = (url: string, input: string, tagName = 'app-form') => {
    const form = new TrackedForm(drafts, url, tagName, () => input);
    form.markAsUnsaved();
    // Stores nothing unless the form is marked as unsaved first.
    form.storeUnsavedInput();
  };
  const openForm = (url: string, tagName = 'app-form') => new TrackedForm<string>(drafts, url, tagName).takeDraft();

  beforeEach(() => (drafts = new Drafts()));

  it('returns the latest input of a form to the account that has entered it', () => {
    drafts.accountId = 'sara';
    leaveForm('/fatwa', 'first');
    leaveForm('/fatwa', 'second');
    drafts.accountId = 'omar';
    expect([openForm('/fatwa'), drafts.latestDraftUrl]).toEqual([undefined, undefined]);
    drafts.accountId = 'sara';
    expect(drafts.latestDraftUrl).toBe('/fatwa');
    // Taking a draft deletes it, so the second opening of the same form gets undefined.
    expect([openForm('/quran'), openForm('/fatwa'), openForm('/fatwa')]).toEqual([undefined, 'second', undefined]);
  });

  it('keeps the input of two forms on the same page apart, also after a sign-in', () => {
    leaveForm('/permit', 'tent', 'app-tent');
    leaveForm('/permit', 'meals', 'app-meals');
    drafts.accountId = 'sara';
    // Adoption matches the URL alone, so both forms move to the account and keep their tag names.
    drafts.adoptVisitorDraft('/permit');
    expect([openForm('/permit', 'app-meals'), openForm('/permit', 'app-tent')]).toEqual(['meals', 'tent']);
  });

  it('gives an account only the draft of the visitor who has signed in to submit it', () => {
    leaveForm('/fatwa', 'question');
    leaveForm('/quran', 'address');
    drafts.accountId = 'sara';
    drafts.adoptVisitorDraft('/fatwa');
    expect([openForm('/fatwa'), openForm('/quran')]).toEqual(['question', undefined]);
    drafts.accountId = undefined;
    // Sign-out brings nothing back: one draft was taken above, the other deleted during adoption.
    expect([openForm('/fatwa'), openForm('/quran')]).toEqual([undefined, undefined]);
  });
});
