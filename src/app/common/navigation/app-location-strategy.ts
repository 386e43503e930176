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

  /** The person has stepped to another place: true for a step back, nothing for an address that was typed. */
  readonly browserNavigations = new Subject<boolean | undefined>();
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

  /** The last address of a certain kind on the way to the page on show, which may have it itself. */
  findLatestUrl(matches: (url: string) => boolean, entry: HistoryEntry = this.visibleEntry): string | undefined {
    if (matches(entry.url)) return entry.url;
    const previousEntry = this.entries.get(entry.depth - 1);
    return previousEntry && this.findLatestUrl(matches, previousEntry);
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
    const copies = new Map([...this.entries.values()].map((entry) => [entry, { ...entry }]));
    for (const entry of copies.values()) this.entries.set(entry.depth, entry);
    this.entriesReplaced.next(copies);
  }

  override pushState(state: object | null, title: string, path: string, query: string) {
    this.depth++;
    this.removeEntriesFrom(this.depth);
    super.pushState({ ...state, depth: this.depth }, title, path, query);
    this.activateEntry(state, path);
  }

  override replaceState(state: object | null, title: string, path: string, query: string) {
    // the router has refused a step, and would give its place the address of the page on show
    if (this.depth !== this.visibleEntry.depth && getNavigationId(state) === this.navigationId)
      return this.restoreVisibleEntry();
    super.replaceState({ ...state, depth: this.depth, isAbove: history.state?.isAbove }, title, path, query);
    this.activateEntry(state, path);
  }

  override back() {
    this.isGoingBack = true;
    if (!this.isRestoring) this.tryBack();
  }

  /** A page that was open in a frame has left steps of its own behind, which lead nowhere. */
  private tryBack(attempts = MAX_ATTEMPTS) {
    if (!attempts || this.depth <= 0) return this.historyStartReached.next();
    super.back();
    this.scheduleRetry(() => this.tryBack(attempts - 1));
  }

  /** A phone that was busy meanwhile has time for the step before it is asked again. */
  private scheduleRetry(retry: () => void) {
    clearTimeout(this.retryTimer);
    this.retryTimer = setTimeout(() => (this.retryTimer = setTimeout(retry, SETTLE_TIME)), 2 * SETTLE_TIME);
  }

  /** Takes the steps over from the router, which would follow each a moment later, when the next one may be due. */
  override onPopState() {
    this.storeDepth();
    super.onPopState((event) => event.type === 'popstate' && this.handlePopState(event.state));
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

  private handlePopState(state: { depth?: number; isAbove?: boolean } | null) {
    if (state?.depth === this.depth && state.isAbove !== undefined && !this.isRestoring) {
      // another page may have taken the place of the first one since it got room
      history.replaceState(state, '', this.prepareExternalUrl(this.visibleEntry.url));
      if (state.isAbove) return;
      // the browser would skip this place if it got room anew that nobody has touched
      if (this.platform.runBackButtonHandlers()) this.restoreVisibleEntry();
      // whoever steps back where nothing lies above the page leaves the app
      else super.back();
      return;
    }
    // an address typed by hand is the last one; another without a number is older than the app
    const { navigation } = window;
    const isLatestEntry = navigation
      ? !navigation.canGoForward
      : this.depth > 0 || history.length !== this.historyLength;
    const isTyped = state?.depth === undefined && isLatestEntry;
    if (state?.depth === undefined) {
      this.depth += isTyped ? 1 : -1;
      if (isTyped) this.removeEntriesFrom(this.depth);
      this.storeDepth();
    } else this.depth = state.depth;

    clearTimeout(this.retryTimer);
    if (this.isRestoring) return this.continueRestore();
    const isBack = this.depth < this.visibleEntry.depth;
    // as on a phone, a step back first ends what lies above the page
    if (isBack && !this.isGoingBack && this.platform.runBackButtonHandlers()) return this.restoreVisibleEntry();
    this.browserNavigations.next(isTyped ? undefined : isBack);
  }

  private storeDepth() {
    // a link that nobody has opened yet may hold the end of the sentence in which it stood
    const { href } = location;
    const url = history.state?.navigationId ? href : href.replace(TRAILING_PUNCTUATION, '');
    history.replaceState({ ...history.state, depth: this.depth }, '', url);
  }

  private restoreVisibleEntry() {
    this.isRestoring = true;
    this.isGoingBack = false;
    this.tryRestore();
  }

  /** Leads the browser back to the page on show; when its place has gone, the app follows the browser. */
  private tryRestore(attempts = MAX_ATTEMPTS) {
    const { depth } = this.visibleEntry;
    if (!attempts || !this.entries.has(depth)) {
      this.isRestoring = false;
      return this.browserNavigations.next(this.depth < depth);
    }
    // the room above the first page has its number
    this.historyGo(depth - this.depth || 1);
    // the browser drops a step when another one comes between
    this.scheduleRetry(() => this.tryRestore(attempts - 1));
  }

  /** Whoever steps on meanwhile is led back once he has come to rest. */
  private continueRestore() {
    if (this.depth !== this.visibleEntry.depth || !this.entries.has(this.depth)) {
      this.retryTimer = setTimeout(() => this.tryRestore(), SETTLE_TIME);
      return;
    }
    this.isRestoring = false;
    if (this.isGoingBack) this.tryBack();
  }

  /** The router opens a page here. */
  private activateEntry(state: object | null, url: string) {
    // no way within the app leads forwards again
    if (this.isGoingBack) this.removeEntriesFrom(this.depth + 1);
    this.isGoingBack = this.isRestoring = false;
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
    for (const depth of this.entries.keys()) if (depth <= this.depth - history.length) this.entries.delete(depth);
  }

  private removeEntriesFrom(depth: number) {
    for (const entryDepth of this.entries.keys()) if (entryDepth >= depth) this.entries.delete(entryDepth);
  }
}

const getNavigationId = (state: object | null) => (state as { navigationId?: number } | null)?.navigationId;
