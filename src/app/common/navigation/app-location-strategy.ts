import { HashLocationStrategy } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom, Subject, timer } from 'rxjs';
import { PlatformService } from '../../device/platform.service';

/**
 * An entry of the browser history. The app renders a separate page for each entry, even if two entries have the same
 * URL.
 */
export interface HistoryEntry {
  /** Position in the history of the app. The first page has the depth 0, the next page has the depth 1. */
  readonly depth: number;
  readonly url: string;
}

/** How the user has navigated in the browser: with the back button, with the forward button, or by typing a URL. */
export type BrowserNavigation = 'back' | 'forward' | 'typedUrl';

/** Properties that the app adds to `history.state`. */
interface EntryState {
  depth?: number;
  /**
   * Distinguishes the two history entries of the first page: true for the upper entry, false for the lower one.
   * Undefined for all other pages.
   */
  isAbove?: boolean;
}

/** Milliseconds without a `popstate` event after which a browser navigation counts as finished. */
const SETTLE_TIME = 100;
/** Maximum number of attempts if the browser ignores a history navigation. */
const MAX_ATTEMPTS = 10;
/** Matches punctuation marks and invisible text direction marks at the end of an encoded URL. */
const TRAILING_PUNCTUATION = new RegExp(
  `(${[...'.,;:!«»…،؛؟۔\u200e\u200f'].map((mark) => encodeURI(mark).replace('.', '\\.')).join('|')})+$`,
);

/**
 * Location strategy for hash URLs. Numbers the entries of the browser history, so that the app can distinguish back
 * from forward navigations. Lets the back button close a dialog instead of leaving the page.
 */
@Injectable({ providedIn: 'root' })
export class AppLocationStrategy extends HashLocationStrategy {
  private readonly platform = inject(PlatformService);

  /** Emits when the user has navigated in the browser, so that the app opens the page of the new URL. */
  readonly browserNavigations = new Subject<BrowserNavigation>();
  /**
   * Emits when `replaceHistoryEntries()` has replaced all entries. The map contains the new entry for each old entry.
   */
  readonly entriesReplaced = new Subject<Map<HistoryEntry, HistoryEntry>>();
  /** Emits when the app should navigate back but has reached the start of its history. */
  readonly historyStartReached = new Subject<void>();

  /** Depth of the history entry at which the browser is. Also stored in `history.state`, which survives a reload. */
  private depth: number = history.state?.depth ?? 0;
  /** All known history entries by depth. */
  private readonly entries = new Map<number, HistoryEntry>();
  /**
   * History entry of the visible page. After a browser navigation, the browser is already at another entry until the
   * next page has opened.
   */
  visibleEntry = this.currentBrowserEntry;
  private navigationId?: number;
  /** Value of `history.length` when the visible page has opened. */
  private historyLength = history.length;

  /** Whether the app has started a back navigation that is not finished. */
  isGoingBack = false;
  /**
   * Whether the app has cancelled a browser navigation, and the browser is on its way back to the entry of the visible
   * page.
   */
  private isReturningToVisiblePage = false;
  private retryTimer?: ReturnType<typeof setTimeout>;

  get currentBrowserEntry(): HistoryEntry {
    return this.entries.get(this.depth) ?? this.createHistoryEntry(this.path());
  }

  /** URL of the page that the back button opens. Undefined if the app does not know it. */
  get previousUrl(): string | undefined {
    return this.entries.get(this.depth - 1)?.url;
  }

  /** Returns the first matching URL. Starts with the visible page and continues with the pages before it. */
  findLatestUrlInHistory(matches: (url: string) => boolean): string | undefined {
    let entry: HistoryEntry | undefined = this.visibleEntry;
    while (entry) {
      if (matches(entry.url)) return entry.url;
      entry = this.entries.get(entry.depth - 1);
    }
    return undefined;
  }

  /** Whether the browser is at another history entry than that of the visible page. */
  get isBrowserAtOtherEntry(): boolean {
    return this.depth !== this.visibleEntry.depth;
  }

  /**
   * Waits until the browser is back at the history entry of the visible page. Returns false if another page has opened
   * meanwhile.
   */
  async waitForReturnToVisiblePage(): Promise<boolean> {
    const { visibleEntry } = this;
    await firstValueFrom(timer(0, SETTLE_TIME).pipe(filter(() => !this.isBrowserAtOtherEntry)));
    return visibleEntry === this.visibleEntry;
  }

  isEntryInHistory(entry: HistoryEntry): boolean {
    return this.entries.get(entry.depth) === entry;
  }

  /**
   * Replaces all history entries by copies. The cached pages belong to the old entries, so the back button no longer
   * opens them.
   */
  replaceHistoryEntries() {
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
    this.removeEntriesFromDepth(this.depth);
    super.pushState({ ...state, depth: this.depth }, title, path, query);
    this.updateVisibleEntry(state, path);
  }

  override replaceState(state: object | null, title: string, path: string, query: string) {
    // The router has cancelled a browser navigation. It would now overwrite the wrong history entry, because the
    // browser is not at the entry of the visible page.
    const isCancelledNavigation = this.isBrowserAtOtherEntry && getNavigationId(state) === this.navigationId;
    if (isCancelledNavigation) {
      this.cancelBrowserNavigation();
      return;
    }
    super.replaceState({ ...state, depth: this.depth, isAbove: history.state?.isAbove }, title, path, query);
    this.updateVisibleEntry(state, path);
  }

  override back() {
    this.isGoingBack = true;
    if (!this.isReturningToVisiblePage) this.tryGoBack();
  }

  /**
   * Goes back by one history entry. Repeats this if no page has opened, because an iframe may have added history
   * entries.
   */
  private tryGoBack(remainingAttempts = MAX_ATTEMPTS) {
    if (remainingAttempts === 0 || this.depth <= 0) {
      this.historyStartReached.next();
      return;
    }
    super.back();
    this.scheduleNavigationRetry(() => this.tryGoBack(remainingAttempts - 1));
  }

  /**
   * Repeats a history navigation if no `popstate` event follows. Uses two timers, because on a slow phone the first
   * timer can fire before an event that has already occurred.
   */
  private scheduleNavigationRetry(retryNavigation: () => void) {
    clearTimeout(this.retryTimer);
    this.retryTimer = setTimeout(() => {
      this.retryTimer = setTimeout(retryNavigation, SETTLE_TIME);
    }, 2 * SETTLE_TIME);
  }

  /**
   * Handles the browser navigations itself, because the router reacts too late if the user navigates several times in a
   * row.
   */
  override onPopState() {
    this.storeDepthInHistoryState();
    super.onPopState(({ type, state }) => {
      if (type === 'popstate') this.onBrowserNavigation(state as EntryState | null);
    });
    for (const event of ['ionModalWillPresent', 'ionWillOpen', 'input'])
      document.addEventListener(event, () => this.addSecondEntryForFirstPage());
  }

  /**
   * Adds a second history entry for the first page of the app. Without it, the back button would leave the app instead
   * of closing a dialog or asking about unsaved changes.
   */
  private addSecondEntryForFirstPage() {
    const isFirstPage = this.depth <= 0;
    const isAtSecondEntry = !!history.state?.isAbove;
    if (!isFirstPage || isAtSecondEntry || this.isReturningToVisiblePage) return;
    history.replaceState({ ...history.state, isAbove: false }, '');
    history.pushState({ ...history.state, isAbove: true }, '');
    this.historyLength = history.length;
  }

  /**
   * Handles the back and forward buttons of the browser. If the back button closes a dialog, the visible page stays
   * open.
   */
  private onBrowserNavigation(historyState: EntryState | null) {
    const isWithinFirstPage = historyState?.depth === this.depth && historyState.isAbove !== undefined;
    if (isWithinFirstPage && !this.isReturningToVisiblePage) {
      this.onNavigationWithinFirstPage(historyState);
      return;
    }

    const isTypedUrl = historyState?.depth === undefined && this.isEntryOfTypedUrl();
    this.updateHistoryDepth(historyState?.depth, isTypedUrl);
    clearTimeout(this.retryTimer);
    if (this.isReturningToVisiblePage) {
      this.checkReturnToVisiblePage();
      return;
    }
    const isBack = this.depth < this.visibleEntry.depth;
    const isUserAction = !this.isGoingBack;
    // The back button closes an open dialog or menu first, as in the installed app.
    const hasClosedDialog = isBack && isUserAction && this.platform.runBackButtonHandlers();
    if (hasClosedDialog) {
      this.cancelBrowserNavigation();
      return;
    }
    if (isTypedUrl) this.browserNavigations.next('typedUrl');
    else if (isBack) this.browserNavigations.next('back');
    else this.browserNavigations.next('forward');
  }

  /** Updates the depth after a browser navigation. Entries that the app has not created have no stored depth. */
  private updateHistoryDepth(storedDepth: number | undefined, isTypedUrl: boolean) {
    if (storedDepth !== undefined) {
      this.depth = storedDepth;
      return;
    }
    if (isTypedUrl) {
      this.depth++;
      // The browser drops all later entries when the user types a URL.
      this.removeEntriesFromDepth(this.depth);
    } else {
      // This entry existed before the app started, so the user has navigated back.
      this.depth--;
    }
    this.storeDepthInHistoryState();
  }

  /** Handles the back and forward buttons of the browser between the two history entries of the first page. */
  private onNavigationWithinFirstPage(historyState: EntryState) {
    // Updates the URL of this entry, because another page may have replaced the first page since.
    history.replaceState(historyState, '', this.prepareExternalUrl(this.visibleEntry.url));
    const isForward = historyState.isAbove;
    if (isForward) return;
    if (this.platform.runBackButtonHandlers()) {
      // Goes forward to the existing second entry, because browsers skip an entry that is added without a user action.
      this.cancelBrowserNavigation();
    } else {
      // No dialog or menu was open, so the user wants to leave the app.
      super.back();
    }
  }

  /**
   * Whether a history entry without a stored depth belongs to a URL that the user has typed. Otherwise, the entry
   * existed before the app started.
   */
  private isEntryOfTypedUrl(): boolean {
    const { navigation } = window;
    // A typed URL always creates the newest history entry.
    if (navigation) return !navigation.canGoForward;
    // The user can only reach older entries from the first page.
    const wasOnFirstPage = this.depth <= 0;
    const hasNewEntry = history.length !== this.historyLength;
    return !wasOnFirstPage || hasNewEntry;
  }

  /** Stores the depth in `history.state`, which survives a reload. */
  private storeDepthInHistoryState() {
    const isOpenedByRouter = !!history.state?.navigationId;
    // If the user has opened a link in a text, the URL may end with the punctuation mark of the sentence.
    const url = isOpenedByRouter ? location.href : location.href.replace(TRAILING_PUNCTUATION, '');
    history.replaceState({ ...history.state, depth: this.depth }, '', url);
  }

  /** Cancels a browser navigation: sends the browser back to the history entry of the visible page. */
  private cancelBrowserNavigation() {
    this.isReturningToVisiblePage = true;
    this.isGoingBack = false;
    this.tryReturnToVisiblePage();
  }

  /**
   * Sends the browser back to the history entry of the visible page. If this entry no longer exists, opens the page of
   * the browser URL instead.
   */
  private tryReturnToVisiblePage(remainingAttempts = MAX_ATTEMPTS) {
    const { depth } = this.visibleEntry;
    const canReturn = remainingAttempts > 0 && this.entries.has(depth);
    if (!canReturn) {
      this.isReturningToVisiblePage = false;
      this.browserNavigations.next(this.depth < depth ? 'back' : 'forward');
      return;
    }
    // If the depth is the same, the browser is at the lower of the two entries of the first page.
    const isAtLowerEntry = this.depth === depth;
    const distance = isAtLowerEntry ? 1 : depth - this.depth;
    this.historyGo(distance);
    // Tries again, because browsers ignore this navigation if the user navigates at the same time.
    this.scheduleNavigationRetry(() => this.tryReturnToVisiblePage(remainingAttempts - 1));
  }

  /** Checks whether the browser is back at the history entry of the visible page. If not, tries again. */
  private checkReturnToVisiblePage() {
    const isRestored = !this.isBrowserAtOtherEntry && this.entries.has(this.depth);
    if (!isRestored) {
      this.retryTimer = setTimeout(() => this.tryReturnToVisiblePage(), SETTLE_TIME);
      return;
    }
    this.isReturningToVisiblePage = false;
    if (this.isGoingBack) this.tryGoBack();
  }

  /** Updates the entry of the visible page after the router has opened a page. */
  private updateVisibleEntry(routerState: object | null, url: string) {
    // Removes the later entries after a back navigation of the app, because the app has no forward button.
    if (this.isGoingBack) this.removeEntriesFromDepth(this.depth + 1);
    this.isGoingBack = false;
    this.isReturningToVisiblePage = false;
    clearTimeout(this.retryTimer);
    this.navigationId = getNavigationId(routerState);
    this.historyLength = history.length;
    this.removeEntriesDroppedByBrowser();
    const isKnownEntry = this.currentBrowserEntry.url === url;
    this.visibleEntry = isKnownEntry ? this.currentBrowserEntry : this.createHistoryEntry(url);
  }

  private createHistoryEntry(url: string): HistoryEntry {
    const entry = { depth: this.depth, url };
    this.entries.set(this.depth, entry);
    return entry;
  }

  /** Removes the entries that the browser no longer stores. Most browsers store 50 entries. */
  private removeEntriesDroppedByBrowser() {
    const latestExpiredDepth = this.depth - history.length;
    for (const depth of this.entries.keys()) {
      if (depth <= latestExpiredDepth) this.entries.delete(depth);
    }
  }

  /** Removes the history entry with the given depth and all later ones. */
  private removeEntriesFromDepth(firstDepth: number) {
    for (const depth of this.entries.keys()) {
      if (depth >= firstDepth) this.entries.delete(depth);
    }
  }
}

const getNavigationId = (state: object | null) => (state as { navigationId?: number } | null)?.navigationId;
