import { HashLocationStrategy } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom, Subject, timer } from 'rxjs';
import { PlatformService } from '../../device/platform.service';

/** A place on the person's way through the app. The page that opened there belongs to it. */
export interface HistoryEntry {
  /** How many steps back lead to the first place. */
  readonly depth: number;
  readonly url: string;
}

/**
 * How the user has navigated with the browser: with its back or forward button, or by typing a URL or opening a link outside
 * the app.
 */
export type BrowserNavigation = 'back' | 'forward' | 'typedUrl';

/** What the app stores in `history.state` for each history entry. */
interface EntryState {
  depth?: number;
  /** Set on the two history entries of the first page: true on the spare entry, false on the one below it. */
  isAbove?: boolean;
}

/** After so long without a step the browser has come to rest. */
const SETTLE_TIME = 100;
/** How often a step is asked for that does not come. */
const MAX_ATTEMPTS = 10;
/** Marks of a sentence, and of its direction, at the end of an address, as a browser writes them. */
const TRAILING_PUNCTUATION = new RegExp(
  `(${[...'.,;:!«»…،؛؟۔\u200e\u200f'].map((mark) => encodeURI(mark).replace('.', '\\.')).join('|')})+$`,
);

/** The browser's history as a way of places; addresses stand after "#". */
@Injectable({ providedIn: 'root' })
export class AppLocationStrategy extends HashLocationStrategy {
  private readonly platform = inject(PlatformService);

  /** Emits when the user has navigated with the browser, and the app has to open the page of the new URL. */
  readonly browserNavigations = new Subject<BrowserNavigation>();
  /** The pages of all places have been given up. Tells by which places these have been replaced. */
  readonly entriesReplaced = new Subject<Map<HistoryEntry, HistoryEntry>>();
  /** A step back was asked for where none leads further back. */
  readonly historyStartReached = new Subject<void>();

  /** Where the browser is. It keeps the number with each place, so that it outlives a reload. */
  private depth: number = history.state?.depth ?? 0;
  /** Where a step can lead, by depth. */
  private readonly entries = new Map<number, HistoryEntry>();
  /** The place of the page on show. The browser may be a step ahead of it. */
  visibleEntry = this.browserEntry;
  private navigationId?: number;
  /** How many places the browser knew when the page on show opened. */
  private historyLength = history.length;

  /** The app itself has asked for a step back that has not ended yet. */
  isGoingBack = false;
  /** The browser is on its way back to the page on show, which a step was not to leave. */
  private isRestoring = false;
  private retryTimer?: ReturnType<typeof setTimeout>;

  get browserEntry(): HistoryEntry {
    return this.entries.get(this.depth) ?? this.createEntry(this.path());
  }

  /** The address to which a step back leads. */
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

  /** The browser is at another place than the page on show, or still on its way back from there. */
  get isOutOfSync(): boolean {
    return this.depth !== this.visibleEntry.depth;
  }

  /** Ends when the browser is where the page on show is. Answers whether that is still the same one. */
  async waitForSync(): Promise<boolean> {
    const { visibleEntry } = this;
    await firstValueFrom(timer(0, SETTLE_TIME).pipe(filter(() => !this.isOutOfSync)));
    return visibleEntry === this.visibleEntry;
  }

  hasEntry(entry: HistoryEntry): boolean {
    return this.entries.get(entry.depth) === entry;
  }

  /** Gives up the pages of all places; a step leads to new ones under the same addresses. */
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

  /** A page that was open in a frame has left steps of its own behind, which lead nowhere. */
  private tryGoBack(remainingAttempts = MAX_ATTEMPTS) {
    if (remainingAttempts === 0 || this.depth <= 0) {
      this.historyStartReached.next();
      return;
    }
    super.back();
    this.scheduleRetry(() => this.tryGoBack(remainingAttempts - 1));
  }

  /**
   * Repeats a history navigation if the browser has ignored it. Uses two timers in a row, because on a busy phone the first
   * one may fire before a `popstate` event that is already due.
   */
  private scheduleRetry(retry: () => void) {
    clearTimeout(this.retryTimer);
    this.retryTimer = setTimeout(() => {
      this.retryTimer = setTimeout(retry, SETTLE_TIME);
    }, 2 * SETTLE_TIME);
  }

  /** Takes the steps over from the router, which would follow each a moment later, when the next one may be due. */
  override onPopState() {
    this.storeDepth();
    super.onPopState(({ type, state }) => {
      if (type === 'popstate') this.onHistoryNavigation(state as EntryState | null);
    });
    for (const event of ['ionModalWillPresent', 'ionWillOpen', 'input'])
      document.addEventListener(event, () => this.addSpareEntry());
  }

  /** Below the first page there is no place for the step back that ends what lies above it. */
  private addSpareEntry() {
    if (this.depth > 0 || this.isRestoring || history.state?.isAbove) return;
    history.replaceState({ ...history.state, isAbove: false }, '');
    history.pushState({ ...history.state, isAbove: true }, '');
    this.historyLength = history.length;
  }

  /** Updates the depth after a history navigation, and lets the app follow the browser or leads the browser back. */
  private onHistoryNavigation(state: EntryState | null) {
    const isWithinFirstPage = state?.depth === this.depth && state.isAbove !== undefined;
    if (isWithinFirstPage && !this.isRestoring) {
      this.onFirstPageNavigation(state);
      return;
    }

    const isNewUrl = state?.depth === undefined && this.isLatestBrowserEntry();
    if (isNewUrl) this.addTypedEntry();
    else if (state?.depth === undefined) this.addEarlierEntry();
    else this.depth = state.depth;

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
    if (isNewUrl) this.browserNavigations.next('typedUrl');
    else this.browserNavigations.next(isBack ? 'back' : 'forward');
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
  private isLatestBrowserEntry(): boolean {
    const { navigation } = window;
    if (navigation) return !navigation.canGoForward;
    return this.depth > 0 || history.length !== this.historyLength;
  }

  /** Numbers the history entry of a URL that the user has typed. The browser has dropped all later entries. */
  private addTypedEntry() {
    this.depth++;
    this.removeEntriesFrom(this.depth);
    this.storeDepth();
  }

  /** Numbers a history entry from before the start of the app, which has no depth yet. */
  private addEarlierEntry() {
    this.depth--;
    this.storeDepth();
  }

  /** Stores the depth in `history.state`, where it survives a reload. */
  private storeDepth() {
    const isOpenedByRouter = !!history.state?.navigationId;
    // A link in a text may end with the punctuation of the sentence.
    const url = isOpenedByRouter ? location.href : location.href.replace(TRAILING_PUNCTUATION, '');
    history.replaceState({ ...history.state, depth: this.depth }, '', url);
  }

  private restoreVisibleEntry() {
    this.isRestoring = true;
    this.isGoingBack = false;
    this.tryRestoreEntry();
  }

  /** Returns the browser to the entry of the visible page. If that entry no longer exists, the app follows the browser. */
  private tryRestoreEntry(remainingAttempts = MAX_ATTEMPTS) {
    const { depth } = this.visibleEntry;
    if (remainingAttempts === 0 || !this.entries.has(depth)) {
      this.isRestoring = false;
      this.browserNavigations.next(this.depth < depth ? 'back' : 'forward');
      return;
    }
    // The first page and its spare entry above have the same depth.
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

  /** The router opens a page here. */
  private setVisibleEntry(state: object | null, url: string) {
    // The app has no forward button, so nothing in it leads to the later entries again.
    if (this.isGoingBack) this.removeEntriesFrom(this.depth + 1);
    this.isGoingBack = false;
    this.isRestoring = false;
    clearTimeout(this.retryTimer);
    this.navigationId = getNavigationId(state);
    this.historyLength = history.length;
    this.removeExpiredEntries();
    this.visibleEntry = this.browserEntry.url === url ? this.browserEntry : this.createEntry(url);
  }

  private createEntry(url: string): HistoryEntry {
    const entry = { depth: this.depth, url };
    this.entries.set(this.depth, entry);
    return entry;
  }

  /** A browser remembers only so many steps, mostly fifty. */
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
