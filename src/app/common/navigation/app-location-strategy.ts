import { HashLocationStrategy } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom, Subject, timer } from 'rxjs';
import { PlatformService } from '../../device/platform.service';

/**
 * An entry of the browser history. The app renders a separate page for each entry, even if two entries have the same
 * URL.
 */
export interface HistoryEntry {
  /** Position of the entry in the browser history. The first page of the app has the depth 0. */
  readonly depth: number;
  readonly url: string;
}

/** How the user has navigated in the browser: with the back button, with the forward button, or by typing a URL. */
export type BrowserNavigation = 'back' | 'forward' | 'typedUrl';

/** Properties that the app adds to `history.state`. */
interface EntryState {
  depth?: number;
  /**
   * The first page of the app has two history entries: true for the newer one, false for the older one. Undefined for
   * all other pages.
   */
  isAbove?: boolean;
}

/** Milliseconds without a `popstate` event after which a browser navigation counts as finished. */
const SETTLE_TIME = 100;
/** Maximum number of attempts to navigate in the browser history, because browsers sometimes ignore an attempt. */
const MAX_ATTEMPTS = 10;
/** Matches punctuation marks and invisible text direction marks at the end of an encoded URL. */
const TRAILING_PUNCTUATION = new RegExp(
  `(${[...'.,;:!«»…،؛؟۔\u200e\u200f'].map((mark) => encodeURI(mark).replace('.', '\\.')).join('|')})+$`,
);

/**
 * Location strategy for hash URLs. Numbers the entries of the browser history, so that the app can distinguish back
 * from forward navigations.
 */
@Injectable({ providedIn: 'root' })
export class AppLocationStrategy extends HashLocationStrategy {
  private readonly platform = inject(PlatformService);

  /** Emits after a back or forward navigation in the browser history, and after the user has typed a URL. */
  readonly browserNavigations = new Subject<BrowserNavigation>();
  /** Emits when `replaceHistoryEntries()` has replaced all history entries. Maps each old entry to its new entry. */
  readonly entriesReplaced = new Subject<Map<HistoryEntry, HistoryEntry>>();
  /** Emits when the app should navigate back but has no previous page. */
  readonly historyStartReached = new Subject<void>();

  /** Position of the current URL in the browser history. */
  private depth: number = history.state?.depth ?? 0;
  /** All history entries of the app by their position. */
  private readonly entries = new Map<number, HistoryEntry>();
  /**
   * History entry of the visible page. During a browser navigation, the browser already shows the URL of the next page.
   */
  visibleEntry = this.currentBrowserEntry;
  private navigationId?: number;
  /** Value of `history.length` when the visible page was opened. */
  private historyLength = history.length;

  /** Whether the app has started a back navigation that is not finished. */
  isGoingBack = false;
  /** Whether the app has cancelled a browser navigation and is restoring the URL of the visible page. */
  private isRestoringUrl = false;
  private retryTimer?: ReturnType<typeof setTimeout>;

  get currentBrowserEntry(): HistoryEntry {
    return this.entries.get(this.depth) ?? this.createHistoryEntry(this.path());
  }

  /** URL of the page that the back button opens, if known. */
  get previousUrl(): string | undefined {
    return this.entries.get(this.depth - 1)?.url;
  }

  /**
   * Returns the latest URL in the browser history that matches a condition. Starts with the URL of the visible page.
   */
  findLatestUrlInHistory(matches: (url: string) => boolean): string | undefined {
    let entry: HistoryEntry | undefined = this.visibleEntry;
    while (entry) {
      if (matches(entry.url)) return entry.url;
      entry = this.entries.get(entry.depth - 1);
    }
    return undefined;
  }

  /** Whether the browser already shows the URL of another page, for example during a browser navigation. */
  get isBrowserUrlOfOtherPage(): boolean {
    return this.depth !== this.visibleEntry.depth;
  }

  /**
   * Waits until the browser shows the URL of the visible page again. Returns false if another page has opened
   * meanwhile.
   */
  async waitForReturnToVisiblePage(): Promise<boolean> {
    const { visibleEntry } = this;
    await firstValueFrom(timer(0, SETTLE_TIME).pipe(filter(() => !this.isBrowserUrlOfOtherPage)));
    return visibleEntry === this.visibleEntry;
  }

  isEntryInHistory(entry: HistoryEntry): boolean {
    return this.entries.get(entry.depth) === entry;
  }

  /**
   * Replaces all history entries by copies, so that the back button no longer opens the cached pages of the old
   * entries.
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
    this.removeHistoryEntriesFrom(this.depth);
    super.pushState({ ...state, depth: this.depth }, title, path, query);
    this.updateVisibleEntry(state, path);
  }

  override replaceState(state: object | null, title: string, path: string, query: string) {
    // If the router has cancelled a browser navigation, it would now overwrite the history entry of another page.
    const isCancelledNavigation = this.isBrowserUrlOfOtherPage && getNavigationId(state) === this.navigationId;
    if (isCancelledNavigation) {
      this.cancelBrowserNavigation();
      return;
    }
    super.replaceState({ ...state, depth: this.depth, isAbove: history.state?.isAbove }, title, path, query);
    this.updateVisibleEntry(state, path);
  }

  override back() {
    this.isGoingBack = true;
    if (!this.isRestoringUrl) this.tryGoBack();
  }

  /**
   * Navigates back by one history entry. Tries again if no page opens, because an iframe may have added history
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

  /** Repeats a navigation in the browser history if the browser fires no `popstate` event. */
  private scheduleNavigationRetry(retryNavigation: () => void) {
    // Uses two timers, because on a slow phone the first timer can fire before a pending `popstate` event.
    clearTimeout(this.retryTimer);
    this.retryTimer = setTimeout(() => {
      this.retryTimer = setTimeout(retryNavigation, SETTLE_TIME);
    }, 2 * SETTLE_TIME);
  }

  /**
   * Handles browser navigations instead of the router, because the router reacts too late if the user navigates several
   * times in a row.
   */
  override onPopState() {
    this.storePositionInHistoryState();
    super.onPopState(({ type, state }) => {
      if (type === 'popstate') this.onBrowserNavigation(state as EntryState | null);
    });
    for (const event of ['ionModalWillPresent', 'ionWillOpen', 'input'])
      document.addEventListener(event, () => this.addSecondHistoryEntryForFirstPage());
  }

  /**
   * Adds a second history entry for the first page of the app, so that the back button can close a dialog instead of
   * leaving the app.
   */
  private addSecondHistoryEntryForFirstPage() {
    const isFirstPage = this.depth <= 0;
    const isAtSecondEntry = !!history.state?.isAbove;
    if (!isFirstPage || isAtSecondEntry || this.isRestoringUrl) return;
    history.replaceState({ ...history.state, isAbove: false }, '');
    history.pushState({ ...history.state, isAbove: true }, '');
    this.historyLength = history.length;
  }

  /** Handles the back button, the forward button and typed URLs of the browser. */
  private onBrowserNavigation(historyState: EntryState | null) {
    const isWithinFirstPage = historyState?.depth === this.depth && historyState.isAbove !== undefined;
    if (isWithinFirstPage && !this.isRestoringUrl) {
      this.onNavigationWithinFirstPage(historyState);
      return;
    }

    const isTypedUrl = historyState?.depth === undefined && this.hasUserTypedUrl();
    this.updateHistoryPosition(historyState?.depth, isTypedUrl);
    clearTimeout(this.retryTimer);
    if (this.isRestoringUrl) {
      this.checkIfUrlIsRestored();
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

  /** Updates the stored position in the browser history after a browser navigation. */
  private updateHistoryPosition(storedPosition: number | undefined, isTypedUrl: boolean) {
    if (storedPosition !== undefined) {
      this.depth = storedPosition;
      return;
    }
    if (isTypedUrl) {
      this.depth++;
      // The browser removes all later history entries when the user types a URL.
      this.removeHistoryEntriesFrom(this.depth);
    } else {
      // This history entry existed before the app started, so the user has navigated back.
      this.depth--;
    }
    this.storePositionInHistoryState();
  }

  /** Handles a browser navigation between the two history entries of the first page. */
  private onNavigationWithinFirstPage(historyState: EntryState) {
    // Updates the URL of the history entry, because another page may have replaced the first page.
    history.replaceState(historyState, '', this.prepareExternalUrl(this.visibleEntry.url));
    const isForward = historyState.isAbove;
    if (isForward) return;
    if (this.platform.runBackButtonHandlers()) {
      // Navigates forward again instead of adding a history entry, because browsers skip entries that an app adds
      // without a user action.
      this.cancelBrowserNavigation();
    } else {
      // No dialog or menu was open, so the user wants to leave the app.
      super.back();
    }
  }

  /** Whether the user has opened the current history entry by typing a URL. */
  private hasUserTypedUrl(): boolean {
    const { navigation } = window;
    // A typed URL always creates the newest history entry.
    if (navigation) return !navigation.canGoForward;
    // If the user was not on the first page, the history entry cannot be older than the start of the app.
    const wasOnFirstPage = this.depth <= 0;
    const hasNewEntry = history.length !== this.historyLength;
    return !wasOnFirstPage || hasNewEntry;
  }

  /** Stores the position of the current history entry in `history.state`, so that the position survives a reload. */
  private storePositionInHistoryState() {
    const isOpenedByRouter = !!history.state?.navigationId;
    // A link in a text, such as an e-mail, may include the punctuation mark at the end of the sentence.
    const url = isOpenedByRouter ? location.href : location.href.replace(TRAILING_PUNCTUATION, '');
    history.replaceState({ ...history.state, depth: this.depth }, '', url);
  }

  /** Cancels a browser navigation and restores the URL of the visible page. */
  private cancelBrowserNavigation() {
    this.isRestoringUrl = true;
    this.isGoingBack = false;
    this.restoreUrlOfVisiblePage();
  }

  /** Navigates in the browser history until the browser shows the URL of the visible page again. */
  private restoreUrlOfVisiblePage(remainingAttempts = MAX_ATTEMPTS) {
    const { depth } = this.visibleEntry;
    const canReturn = remainingAttempts > 0 && this.entries.has(depth);
    if (!canReturn) {
      this.isRestoringUrl = false;
      // Opens the page of the current browser URL instead.
      this.browserNavigations.next(this.depth < depth ? 'back' : 'forward');
      return;
    }
    // If the depth is the same, the browser is at the older of the two history entries of the first page.
    const isAtLowerEntry = this.depth === depth;
    const distance = isAtLowerEntry ? 1 : depth - this.depth;
    this.historyGo(distance);
    // Tries again, because browsers ignore this navigation if the user navigates at the same time.
    this.scheduleNavigationRetry(() => this.restoreUrlOfVisiblePage(remainingAttempts - 1));
  }

  /** Checks whether the browser shows the URL of the visible page again. If not, tries again to restore the URL. */
  private checkIfUrlIsRestored() {
    const isRestored = !this.isBrowserUrlOfOtherPage && this.entries.has(this.depth);
    if (!isRestored) {
      this.retryTimer = setTimeout(() => this.restoreUrlOfVisiblePage(), SETTLE_TIME);
      return;
    }
    this.isRestoringUrl = false;
    if (this.isGoingBack) this.tryGoBack();
  }

  /** Updates `visibleEntry` after the router has opened a page. */
  private updateVisibleEntry(routerState: object | null, url: string) {
    // After a back navigation, removes the later history entries, because the app has no forward button.
    if (this.isGoingBack) this.removeHistoryEntriesFrom(this.depth + 1);
    this.isGoingBack = false;
    this.isRestoringUrl = false;
    clearTimeout(this.retryTimer);
    this.navigationId = getNavigationId(routerState);
    this.historyLength = history.length;
    this.removeHistoryEntriesDroppedByBrowser();
    const isKnownEntry = this.currentBrowserEntry.url === url;
    this.visibleEntry = isKnownEntry ? this.currentBrowserEntry : this.createHistoryEntry(url);
  }

  private createHistoryEntry(url: string): HistoryEntry {
    const entry = { depth: this.depth, url };
    this.entries.set(this.depth, entry);
    return entry;
  }

  /** Removes old history entries that the browser no longer stores. Most browsers store 50 entries. */
  private removeHistoryEntriesDroppedByBrowser() {
    const latestExpiredDepth = this.depth - history.length;
    for (const depth of this.entries.keys()) {
      if (depth <= latestExpiredDepth) this.entries.delete(depth);
    }
  }

  /** Removes the history entry at a position and all later entries. */
  private removeHistoryEntriesFrom(firstPosition: number) {
    for (const depth of this.entries.keys()) {
      if (depth >= firstPosition) this.entries.delete(depth);
    }
  }
}

const getNavigationId = (state: object | null) => (state as { navigationId?: number } | null)?.navigationId;
