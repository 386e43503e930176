import { HashLocationStrategy } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom, Subject, timer } from 'rxjs';
import { PlatformService } from '../../device/platform.service';

/**
 * An entry of the browser history. Each entry has its own page, so two entries with the same URL can show different
 * forms.
 */
export interface HistoryEntry {
  /** Position in the history. The first page of the app has the depth 0. */
  readonly depth: number;
  readonly url: string;
}

/** How the user has navigated with the browser: with its back or forward button, or by typing a URL. */
export type BrowserNavigation = 'back' | 'forward' | 'typedUrl';

/** Data that the app adds to `history.state`. */
interface EntryState {
  depth?: number;
  /**
   * Marks the two history entries of the first page: true for the spare entry, false for the original entry below it.
   */
  isAbove?: boolean;
}

/** Milliseconds without a `popstate` event after which the browser has finished navigating. */
const SETTLE_TIME = 100;
/** How often the app repeats a history navigation that the browser ignores. */
const MAX_ATTEMPTS = 10;
/** Matches punctuation marks and text direction marks at the end of a URL, in the encoding of the browser. */
const TRAILING_PUNCTUATION = new RegExp(
  `(${[...'.,;:!«»…،؛؟۔\u200e\u200f'].map((mark) => encodeURI(mark).replace('.', '\\.')).join('|')})+$`,
);

/**
 * Location strategy for hash URLs. It numbers the entries of the browser history, so that the app can tell back from
 * forward navigations, and the back button can close a dialog instead of leaving the page.
 */
@Injectable({ providedIn: 'root' })
export class AppLocationStrategy extends HashLocationStrategy {
  private readonly platform = inject(PlatformService);

  /** Emits when the user has navigated with the browser, and the app has to open the page of the new URL. */
  readonly browserNavigations = new Subject<BrowserNavigation>();
  /** Emits when `replaceEntries()` has replaced all entries. Maps each old entry to its copy. */
  readonly entriesReplaced = new Subject<Map<HistoryEntry, HistoryEntry>>();
  /** Emits when the app should go back but has reached the start of its history. */
  readonly historyStartReached = new Subject<void>();

  /** Depth of the browser's current entry. It is also stored in `history.state`, so that it survives a reload. */
  private depth: number = history.state?.depth ?? 0;
  /** All known history entries by depth. */
  private readonly entries = new Map<number, HistoryEntry>();
  /** Entry of the visible page. The browser may already be at another entry while the next page opens. */
  visibleEntry = this.browserEntry;
  private navigationId?: number;
  /** Value of `history.length` when the visible page was opened. */
  private historyLength = history.length;

  /** Whether a back navigation that the app has started is still running. */
  isGoingBack = false;
  /** Whether the browser is returning to the visible page, because the app has cancelled a back navigation. */
  private isRestoring = false;
  private retryTimer?: ReturnType<typeof setTimeout>;

  get browserEntry(): HistoryEntry {
    return this.entries.get(this.depth) ?? this.createEntry(this.path());
  }

  /** URL that the back button opens, if it is known. */
  get previousUrl(): string | undefined {
    return this.entries.get(this.depth - 1)?.url;
  }

  /** Returns the first URL that matches, searching from the visible page back through the history. */
  findLatestUrl(matches: (url: string) => boolean): string | undefined {
    let entry: HistoryEntry | undefined = this.visibleEntry;
    while (entry) {
      if (matches(entry.url)) return entry.url;
      entry = this.entries.get(entry.depth - 1);
    }
    return undefined;
  }

  /** Whether the browser is at another history entry than the visible page. */
  get isOutOfSync(): boolean {
    return this.depth !== this.visibleEntry.depth;
  }

  /**
   * Waits until the browser is at the entry of the visible page. Returns false if another page has opened meanwhile.
   */
  async waitForSync(): Promise<boolean> {
    const { visibleEntry } = this;
    await firstValueFrom(timer(0, SETTLE_TIME).pipe(filter(() => !this.isOutOfSync)));
    return visibleEntry === this.visibleEntry;
  }

  hasEntry(entry: HistoryEntry): boolean {
    return this.entries.get(entry.depth) === entry;
  }

  /** Replaces all entries by copies with the same URLs, so that the back button no longer opens their cached pages. */
  replaceEntries() {
    const copies = new Map<HistoryEntry, HistoryEntry>();
    for (const [depth, entry] of this.entries) {
      const copy = { ...entry };
      copies.set(entry, copy);
      this.entries.set(depth, copy);
    }
    this.entriesReplaced.next(copies);
  }

  override pushState(state: object | null, title: string, path: string, query: string) {
    this.depth++;
    this.removeEntriesFrom(this.depth);
    super.pushState({ ...state, depth: this.depth }, title, path, query);
    this.setVisibleEntry(state, path);
  }

  override replaceState(state: object | null, title: string, path: string, query: string) {
    // The router has cancelled a browser navigation, and would write the URL of the visible page into the wrong entry.
    const isCancelledNavigation = this.isOutOfSync && getNavigationId(state) === this.navigationId;
    if (isCancelledNavigation) {
      this.restoreVisibleEntry();
      return;
    }
    super.replaceState({ ...state, depth: this.depth, isAbove: history.state?.isAbove }, title, path, query);
    this.setVisibleEntry(state, path);
  }

  override back() {
    this.isGoingBack = true;
    if (!this.isRestoring) this.tryGoBack();
  }

  /**
   * Goes back by one history entry. Tries again if no page opens, because an iframe may have added entries of its own.
   */
  private tryGoBack(remainingAttempts = MAX_ATTEMPTS) {
    if (remainingAttempts === 0 || this.depth <= 0) {
      this.historyStartReached.next();
      return;
    }
    super.back();
    this.scheduleRetry(() => this.tryGoBack(remainingAttempts - 1));
  }

  /**
   * Repeats a history navigation if the browser has ignored it. Uses two timers in a row, because on a busy phone the
   * first one may fire before a `popstate` event that is already due.
   */
  private scheduleRetry(retry: () => void) {
    clearTimeout(this.retryTimer);
    this.retryTimer = setTimeout(() => {
      this.retryTimer = setTimeout(retry, SETTLE_TIME);
    }, 2 * SETTLE_TIME);
  }

  /** Handles browser navigations instead of the router, which would react too late for several navigations in a row. */
  override onPopState() {
    this.storeDepth();
    super.onPopState(({ type, state }) => {
      if (type === 'popstate') this.onHistoryNavigation(state as EntryState | null);
    });
    for (const event of ['ionModalWillPresent', 'ionWillOpen', 'input'])
      document.addEventListener(event, () => this.addSpareEntry());
  }

  /**
   * Adds a second history entry for the first page. Without it, the back button would leave the app instead of closing
   * a dialog or asking about unsaved changes.
   */
  private addSpareEntry() {
    const isFirstPage = this.depth <= 0;
    const isAtSpareEntry = !!history.state?.isAbove;
    if (!isFirstPage || isAtSpareEntry || this.isRestoring) return;
    history.replaceState({ ...history.state, isAbove: false }, '');
    history.pushState({ ...history.state, isAbove: true }, '');
    this.historyLength = history.length;
  }

  /** Handles a browser navigation: cancels it if the back button has closed a dialog, or else reports it to the app. */
  private onHistoryNavigation(state: EntryState | null) {
    const isWithinFirstPage = state?.depth === this.depth && state.isAbove !== undefined;
    if (isWithinFirstPage && !this.isRestoring) {
      this.onFirstPageNavigation(state);
      return;
    }

    const isTypedUrl = state?.depth === undefined && this.isAtLatestEntry();
    this.updateDepth(state?.depth, isTypedUrl);
    clearTimeout(this.retryTimer);
    if (this.isRestoring) {
      this.continueRestore();
      return;
    }
    const isBack = this.depth < this.visibleEntry.depth;
    const isUserBack = isBack && !this.isGoingBack;
    // As on a phone, the back button first closes a dialog or menu above the page.
    if (isUserBack && this.platform.runBackButtonHandlers()) {
      this.restoreVisibleEntry();
      return;
    }
    if (isTypedUrl) this.browserNavigations.next('typedUrl');
    else this.browserNavigations.next(isBack ? 'back' : 'forward');
  }

  /** Updates the depth after a browser navigation. Numbers the new entry if `history.state` contains no depth. */
  private updateDepth(storedDepth: number | undefined, isTypedUrl: boolean) {
    if (storedDepth !== undefined) {
      this.depth = storedDepth;
      return;
    }
    if (isTypedUrl) {
      this.depth++;
      // The browser has dropped the later entries.
      this.removeEntriesFrom(this.depth);
    } else {
      // The browser has gone back to an entry from before the start of the app.
      this.depth--;
    }
    this.storeDepth();
  }

  /** Handles the back and forward buttons between the first page and its spare entry. */
  private onFirstPageNavigation(state: EntryState) {
    // Another page may have replaced the first one after the spare entry was added, so this entry may have an old URL.
    history.replaceState(state, '', this.prepareExternalUrl(this.visibleEntry.url));
    const isForward = state.isAbove;
    if (isForward) return;
    if (this.platform.runBackButtonHandlers()) {
      // Returns to the existing spare entry, because browsers skip an entry that is added without a user action.
      this.restoreVisibleEntry();
    } else {
      // There was nothing to close above the page, so the user wants to leave the app.
      super.back();
    }
  }

  /** Whether the browser is at its latest history entry. Only then can an entry without a depth be a typed URL. */
  private isAtLatestEntry(): boolean {
    const { navigation } = window;
    if (navigation) return !navigation.canGoForward;
    return this.depth > 0 || history.length !== this.historyLength;
  }

  /** Stores the depth in `history.state`, where it survives a reload. */
  private storeDepth() {
    const isOpenedByRouter = !!history.state?.navigationId;
    // A link in a text may end with the punctuation of the sentence.
    const url = isOpenedByRouter ? location.href : location.href.replace(TRAILING_PUNCTUATION, '');
    history.replaceState({ ...history.state, depth: this.depth }, '', url);
  }

  /** Cancels a browser navigation: leads the browser back to the history entry of the visible page. */
  private restoreVisibleEntry() {
    this.isRestoring = true;
    this.isGoingBack = false;
    this.tryRestoreEntry();
  }

  /**
   * Returns the browser to the entry of the visible page. If that entry no longer exists, the app follows the browser.
   */
  private tryRestoreEntry(remainingAttempts = MAX_ATTEMPTS) {
    const { depth } = this.visibleEntry;
    if (remainingAttempts === 0 || !this.entries.has(depth)) {
      this.isRestoring = false;
      this.browserNavigations.next(this.depth < depth ? 'back' : 'forward');
      return;
    }
    // With the same depth, the browser is at the first page, below its spare entry.
    const isBelowSpareEntry = this.depth === depth;
    this.historyGo(isBelowSpareEntry ? 1 : depth - this.depth);
    // Browsers ignore this navigation if the user navigates at the same time.
    this.scheduleRetry(() => this.tryRestoreEntry(remainingAttempts - 1));
  }

  /** Ends the restore when the browser is back at the visible page. Tries again if the user has navigated meanwhile. */
  private continueRestore() {
    const isRestored = !this.isOutOfSync && this.entries.has(this.depth);
    if (!isRestored) {
      this.retryTimer = setTimeout(() => this.tryRestoreEntry(), SETTLE_TIME);
      return;
    }
    this.isRestoring = false;
    if (this.isGoingBack) this.tryGoBack();
  }

  /** Updates the visible entry when the router opens a page. */
  private setVisibleEntry(state: object | null, url: string) {
    // After going back, the user cannot return to the later pages, because the app has no forward button.
    if (this.isGoingBack) this.removeEntriesFrom(this.depth + 1);
    this.isGoingBack = false;
    this.isRestoring = false;
    clearTimeout(this.retryTimer);
    this.navigationId = getNavigationId(state);
    this.historyLength = history.length;
    this.removeExpiredEntries();
    const isKnownEntry = this.browserEntry.url === url;
    this.visibleEntry = isKnownEntry ? this.browserEntry : this.createEntry(url);
  }

  private createEntry(url: string): HistoryEntry {
    const entry = { depth: this.depth, url };
    this.entries.set(this.depth, entry);
    return entry;
  }

  /** Removes the entries that the browser no longer stores. Most browsers store 50. */
  private removeExpiredEntries() {
    const latestExpiredDepth = this.depth - history.length;
    for (const depth of this.entries.keys()) {
      if (depth <= latestExpiredDepth) this.entries.delete(depth);
    }
  }

  /** Removes the entry of the given depth and all later ones. */
  private removeEntriesFrom(firstDepth: number) {
    for (const depth of this.entries.keys()) {
      if (depth >= firstDepth) this.entries.delete(depth);
    }
  }
}

const getNavigationId = (state: object | null) => (state as { navigationId?: number } | null)?.navigationId;
