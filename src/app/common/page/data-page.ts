import {
  computed,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  OnInit,
  Signal,
  signal,
  WritableSignal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import {
  defer,
  filter,
  finalize,
  fromEvent,
  merge,
  MonoTypeOperatorFunction,
  Observable,
  of,
  Subscription,
  switchMap,
  take,
  tap,
} from 'rxjs';
import { Page } from '../../api/shared';
import { PlatformService } from '../../device/platform.service';
import { UserActivity } from '../auth/user-activity';
import { LiveAnnouncer, SearchResult } from './live-announcer';

/** Ignores `null` responses, so that the page says that nothing was found. */
export const skipEmptyResponse = <T>() => filter((response: T | null): response is T => response !== null);

/**
 * Replaces the page number in a response with the requested one, and also the page size if it is given. Used for API
 * operations whose responses can contain wrong ones.
 */
export const withRequestedPage = <T extends Page<unknown> | null>(request: { pageIndex: number; pageSize?: number }) =>
  tap<T>((page) => {
    if (page) Object.assign(page, request);
  });

/**
 * Loads data from the back office into a signal.
 *
 *     readonly mosques = this.createLoader((region: string) => this.client.getMosques(region));
 *     …
 *     this.mosques.load('7');
 *
 * Other arguments clear the old value, so everything that the call depends on must be an argument, as plain data.
 */
export class DataLoader<T, Args extends unknown[] = []> {
  private readonly latestArgs = signal<Args | undefined>(undefined);
  private readonly latestState = signal<'idle' | 'loading' | 'loaded' | 'failed'>('idle');
  /** The latest response. Undefined until the first response for the current arguments. */
  readonly value: WritableSignal<T | undefined> = signal(undefined);
  /** The arguments of the latest call. */
  readonly args = this.latestArgs.asReadonly();
  readonly state = this.latestState.asReadonly();
  /** Whether there is neither a value nor an error yet. */
  readonly isPending = computed(() => this.value() === undefined && this.state() !== 'failed');

  private call = Subscription.EMPTY;
  /** The language and the arguments of the latest call, as JSON. */
  private latestCallKey?: string;

  constructor(
    private readonly createCall: (...args: Args) => Observable<T>,
    /** Returns the language of the data, because a new language clears the old value, too. */
    private readonly getLanguage: () => unknown = () => undefined,
  ) {}

  /**
   * Starts a call and cancels the previous one. The Promise resolves when the call has ended, also after an error. The
   * result is in `state` and `value`.
   */
  load(...args: Args): Promise<void> {
    this.call.unsubscribe();
    this.clearValueIfArgsChanged(args);
    this.latestArgs.set(args);
    this.latestState.set('loading');
    return new Promise((resolve) => {
      this.call = defer(() => this.createCall(...args))
        // `take(1)` ends the call with its first response. `finalize` also runs if a later call cancels this one.
        .pipe(take(1), finalize(resolve))
        .subscribe({
          next: (value) => this.value.set(value),
          complete: () => this.latestState.set('loaded'),
          error: () => this.latestState.set('failed'),
        });
    });
  }

  /** Clears the old value if it belongs to other arguments or to another language. */
  private clearValueIfArgsChanged(args: Args) {
    const callKey = JSON.stringify([this.getLanguage(), args]);
    if (callKey !== this.latestCallKey) this.value.set(undefined);
    this.latestCallKey = callKey;
  }

  /** Repeats the latest call. The old value stays until the new one is there, also if the call fails. */
  async reload(): Promise<void> {
    const args = this.args();
    if (args) await this.load(...args);
  }

  /** Cancels the call and removes the value and the arguments. */
  clear() {
    this.call.unsubscribe();
    this.latestArgs.set(undefined);
    this.value.set(undefined);
    this.latestState.set('idle');
  }
}

/** Loads a list page by page. Its first argument of `load()` is the page number, starting at 1. */
export class PagedDataLoader<T, Args extends unknown[] = []> extends DataLoader<
  Page<T> | null,
  [page: number, ...Args]
> {
  /** The items of the visible page. Undefined while no page is visible. */
  readonly items = computed(() => {
    const page = this.value();
    return page === undefined ? undefined : (page?.items ?? []);
  });
  readonly totalCount = computed(() => this.value()?.totalCountRecords ?? 0);
  /** The number of the visible page, starting at 1. */
  readonly pageIndex = computed(() => this.value()?.pageIndex || this.args()?.[0] || 1);
  readonly lastPage = computed(() => Math.max(1, Math.ceil(this.totalCount() / this.pageSize())));

  constructor(
    loadPage: (page: number, ...args: Args) => Observable<Page<T> | null>,
    getLanguage: () => unknown,
    private readonly pageSize: Signal<number>,
  ) {
    super((pageNumber, ...args) => loadPageOrFirst(pageNumber, (page) => loadPage(page, ...args)), getLanguage);
  }
}

/** Loads one page of a list. Loads the first page instead if the list has become shorter and the page is now empty. */
function loadPageOrFirst<T>(
  pageNumber: number,
  loadPage: (pageNumber: number) => Observable<Page<T> | null>,
): Observable<Page<T> | null> {
  return loadPage(pageNumber).pipe(
    switchMap((page) => {
      const isBehindLastPage = pageNumber > 1 && !page?.items?.length;
      if (isBehindLastPage) return loadPageOrFirst(1, loadPage);
      // Some responses do not contain the page number.
      if (page) page.pageIndex ||= pageNumber;
      return of(page);
    }),
  );
}

/** Emits when the user taps the tab that is already selected. */
const whenSelectedTabTapped = () =>
  fromEvent(document, 'click', { capture: true }).pipe(
    filter(({ target }) => !!(target as Element).closest?.('ion-segment-button.segment-button-checked')),
  );

/**
 * Base class of pages that show data of the back office.
 *
 *     export class MosquePage extends DataPage {
 *       readonly mosques = this.createLoader((region: string) => this.client.getMosques(region));
 *
 *       protected loadPageData() {
 *         this.mosques.load(this.region);
 *       }
 *     }
 *
 * The template shows the data in an element with `*appLoaded="mosques; let mosques"`, which also renders the
 * placeholder and the error message.
 */
export abstract class DataPage {
  protected readonly translate = inject(TranslateService);
  protected readonly liveAnnouncer = inject(LiveAnnouncer);
  protected readonly destroyRef = inject(DestroyRef);
  private readonly userActivity = inject(UserActivity);
  private readonly loaders: Pick<DataLoader<unknown>, 'clear' | 'reload' | 'state'>[] = [];
  private readonly targetsOfRunningActions = new Set<unknown>();
  protected isHidden = false;

  constructor() {
    this.refreshWhenNeeded();
    this.translate.onLangChange.pipe(takeUntilDestroyed()).subscribe(() => {
      if (!this.isHidden) this.onLanguageChange();
    });
    this.destroyRef.onDestroy(() => {
      if (!this.isHidden) this.ionViewWillLeave();
      for (const loader of this.loaders) loader.clear();
    });
    this.followParentPage();
  }

  /**
   * Refreshes the visible page when the app resumes or is online again, and when the user taps the selected tab or opens
   * the URL of the page once more.
   */
  private refreshWhenNeeded() {
    const router = inject(Router);
    const whenUrlOpenedAgain = router.events.pipe(
      filter((event) => event instanceof NavigationStart && event.url === router.url),
    );
    const whenAppResumed = inject(PlatformService).resumeEvents;
    const whenOnlineAgain = fromEvent(window, 'online');
    merge(whenAppResumed, whenOnlineAgain, whenSelectedTabTapped(), whenUrlOpenedAgain)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.isHidden) this.refreshPageData();
      });
  }

  /** Loads all data of the page. Runs when the user enters the page or changes the language. */
  protected abstract loadPageData(): void;

  protected onLanguageChange() {
    this.loadPageData();
  }

  /** Repeats all API calls of the page. */
  protected refreshPageData() {
    for (const loader of this.loaders) loader.reload();
  }

  /** Repeats only the failed calls. Forms use it, because other calls could overwrite the user's input. */
  protected reloadFailedData() {
    for (const loader of this.loaders) if (loader.state() === 'failed') loader.reload();
  }

  createLoader<T, Args extends unknown[]>(createCall: (...args: Args) => Observable<T>): DataLoader<T, Args> {
    return this.addLoader(new DataLoader(createCall, this.translate.currentLang));
  }

  /** Creates a loader for search results, which also announces the number of results to screen readers. */
  createSearchLoader<T extends SearchResult, Args extends unknown[]>(createCall: (...args: Args) => Observable<T>) {
    return this.createLoader((...args: Args) => createCall(...args).pipe(this.announceResultCount()));
  }

  /**
   * Creates a loader for a list with several pages. `initialPageSize` is the page size of the first call.
   *
   *     readonly events = this.createPagedLoader((page, size, date: Date) => this.client.getEvents(page, size, date));
   *     …
   *     this.events.load(1, date);
   */
  createPagedLoader<T, Args extends unknown[]>(
    createCall: (page: number, size: number, ...args: Args) => Observable<Page<T> | null>,
    initialPageSize = 10,
  ) {
    const pageSize = signal(initialPageSize);
    const loadPage = (pageNumber: number, ...args: Args) =>
      createCall(pageNumber, pageSize(), ...args).pipe(
        // The back office can return another page size than the requested one. The next call then uses it, too.
        tap((page) => pageSize.set(page?.pageSize || pageSize())),
        this.announceResultCount(),
      );
    // The loader clears its data when the language changes, because the data is in one language.
    const getLanguage = this.translate.currentLang;
    return this.addLoader(new PagedDataLoader(loadPage, getLanguage, pageSize));
  }

  /** Registers a loader, so that the page can reload its data and clear it at the end. */
  private addLoader<L extends Pick<DataLoader<unknown>, 'clear' | 'reload' | 'state'>>(loader: L): L {
    this.loaders.push(loader);
    return loader;
  }

  /** RxJS operator that announces the number of search results to screen readers, if the page is still visible. */
  private announceResultCount<T extends SearchResult>(): MonoTypeOperatorFunction<T> {
    return tap({
      subscribe: () => this.liveAnnouncer.clearAnnouncement(),
      next: (result) => {
        if (!this.isHidden) this.liveAnnouncer.announceResultCount(result);
      },
    });
  }

  /** Runs the callback after fifteen minutes without user activity, for example to clear a password field. */
  protected runAfterInactivity(callback: () => void) {
    this.userActivity.whenInactive.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(callback);
  }

  /**
   * Runs an action, such as a submit, but ignores a double tap. Actions can run at the same time if each has its own
   * `target`, such as the ID of the book to download.
   */
  protected async runUnlessActionIsRunning(action: () => unknown, target: unknown = this) {
    if (this.isActionRunning(target)) return;
    this.targetsOfRunningActions.add(target);
    try {
      await action();
    } finally {
      this.targetsOfRunningActions.delete(target);
    }
  }

  protected isActionRunning(target: unknown = this): boolean {
    return this.targetsOfRunningActions.has(target);
  }

  ionViewWillEnter() {
    this.isHidden = false;
    this.loadPageData();
  }

  ionViewWillLeave() {
    this.isHidden = true;
    this.liveAnnouncer.clearAnnouncement();
    // A button ignores taps while its action is running. It must work again when the user returns to the page.
    this.targetsOfRunningActions.clear();
  }

  /**
   * Updates the data of a component inside a page, such as a tab, when the user returns to the page. Ionic calls
   * `ionViewWillEnter()` and `ionViewWillLeave()` only on the page itself, so the component listens to its events.
   */
  private followParentPage() {
    let latestLanguage: string | null;
    this.getParentPageEvents('ionViewWillLeave').subscribe(() => {
      latestLanguage = this.translate.getCurrentLang();
      this.ionViewWillLeave();
    });
    this.getParentPageEvents('ionViewWillEnter').subscribe(() => {
      // When the page opens for the first time, the component loads its data itself.
      const isFirstVisit = !this.isHidden;
      if (isFirstVisit) return;
      this.isHidden = false;
      const hasLanguageChanged = this.translate.getCurrentLang() !== latestLanguage;
      if (hasLanguageChanged) this.onLanguageChange();
      else this.refreshPageData();
    });
  }

  /** Emits the Ionic events of the page that contains this component. Emits nothing if the component is a page itself. */
  private getParentPageEvents(eventName: 'ionViewWillEnter' | 'ionViewWillLeave'): Observable<Event> {
    const element: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
    const isEventOfParentPage = ({ target }: Event) => {
      const isPage = !!element?.classList.contains('ion-page');
      if (isPage) return false;
      return target === element?.closest('.ion-page');
    };
    // Listens in the capture phase, because these events do not bubble.
    return fromEvent(document, eventName, { capture: true }).pipe(filter(isEventOfParentPage), takeUntilDestroyed());
  }
}

/**
 * Base class of components that exist only while they are visible, such as the content of a tab. They load their data
 * when Angular creates them.
 */
@Directive()
export abstract class DataTab extends DataPage implements OnInit {
  ngOnInit() {
    this.loadPageData();
  }
}
