import {
  computed,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  InjectionToken,
  linkedSignal,
  OnInit,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import {
  defer,
  distinctUntilChanged,
  filter,
  fromEvent,
  map,
  merge,
  Observable,
  of,
  repeat,
  share,
  skip,
  startWith,
  Subject,
  Subscription,
  switchMap,
  takeUntil,
  tap,
  throttleTime,
} from 'rxjs';
import { formatUaeDate } from '../../api/core/uae-time';
import { Page } from '../../api/shared';
import { PlatformService } from '../../device/platform.service';
import { getVisitStart, trackActivity, whenInactive } from '../auth/inactivity';
import { CommonService } from '../common.service';
import { LiveAnnouncer, SearchResult } from './live-announcer';

/** Ignores empty responses, so that the visible data stays. */
export const skipEmptyResponse = <T>() => filter((response: T | null): response is T => response !== null);

/** Loads data from the back office into a signal. A new call cancels the previous one. */
export class DataLoader<T, Args extends unknown[] = []> {
  /** The latest response. It stays available while the next call is running, and when that call fails. */
  readonly value = signal<T | undefined>(undefined);
  /** The arguments of the call that returned `value`. */
  readonly valueArgs = signal<Args | undefined>(undefined);
  readonly isLoading = signal(false);
  /** Whether the latest call has failed. */
  readonly hasFailed = signal(false);
  /** Whether at least one call has ended, successfully or not. */
  readonly hasSettled = signal(false);

  /**
   * The arguments of the latest call, such as page number and filter. List pages use them again when the user returns.
   */
  latestArgs?: Args;
  private subscription = Subscription.EMPTY;
  /** The arguments of the latest call while it is running, or if it has failed. Otherwise `undefined`. */
  private pendingArgs?: Args;
  /**
   * Whether the user has started the latest call, for example with a tap. In this case, a failed call shows an error
   * message.
   */
  isUserAction = false;
  private isPaused = false;

  constructor(
    private readonly call: (...args: Args) => Observable<T>,
    private readonly showError?: () => void,
    private readonly onError?: () => void,
  ) {}

  /** Marks the current value as valid for other arguments, so that they need no API call. */
  reuseValueForArgs(...args: Args) {
    const isValueOfLatestCall = this.latestArgs === this.valueArgs();
    if (isValueOfLatestCall) this.latestArgs = args;
    this.valueArgs.set(args);
  }

  /** Clears the latest arguments, so that a list page starts with its default filter when the user returns. */
  resetLatestArgs() {
    this.latestArgs = undefined;
  }

  load(...args: Args): this {
    return this.startCall(args);
  }

  /**
   * Cancels the running call and starts a new one. A background call shows neither a placeholder nor an error message.
   */
  private startCall(args: Args, isBackgroundCall = false): this {
    this.cancelCall();
    this.latestArgs = args;
    this.pendingArgs = args;
    if (this.isPaused) return this;

    const hasVisibleValue = this.value() !== undefined;
    const keepsValueVisible = isBackgroundCall && hasVisibleValue;
    this.isLoading.set(!keepsValueVisible);
    this.hasFailed.set(false);
    this.subscription = defer(() => this.call(...args)).subscribe({
      next: (value) => this.onResponse(value, args),
      complete: () => this.onCallComplete(),
      error: () => this.onCallFailure(isBackgroundCall),
    });
    return this;
  }

  private onResponse(response: T, args: Args) {
    this.valueArgs.set(args);
    this.value.set(response);
    this.markCallAsSettled();
  }

  private onCallComplete() {
    // onResponse() clears these arguments.
    const hasNoResponse = !!this.pendingArgs;
    if (hasNoResponse) this.showErrorAfterUserAction();
    this.markCallAsSettled();
  }

  private onCallFailure(isBackgroundCall: boolean) {
    this.markCallAsSettled();
    // Keeps the arguments of the failed call, so that refresh() and resume() can repeat it.
    this.pendingArgs = this.latestArgs;
    this.hasFailed.set(true);
    if (!isBackgroundCall) this.onError?.();
    this.showErrorAfterUserAction();
  }

  /**
   * Repeats a failed call, or reloads the visible value if `includesLoadedData` is true. The visible value stays
   * meanwhile, and no error message appears. Does nothing while a call is running.
   */
  refreshValue(includesLoadedData = true) {
    if (this.pendingArgs) {
      const isRunning = !this.subscription.closed;
      if (!isRunning) this.startCall(this.pendingArgs, true);
      return;
    }
    const hasVisibleValue = this.value() !== undefined;
    const visibleArgs = hasVisibleValue ? this.valueArgs() : undefined;
    if (includesLoadedData && visibleArgs) this.startCall(visibleArgs, true);
  }

  /**
   * Reloads the visible value after the user has changed data. Cancels a running background call first, because its
   * response may be older than the change.
   */
  reloadAfterDataChange() {
    if (!this.isLoading()) this.cancelCall();
    this.refreshValue();
  }

  /**
   * Shows an error message if the running call fails. Call this after a user action: the old value stays visible, and
   * the user would take it for the new one.
   */
  showErrorOnFailure() {
    this.isUserAction = this.isLoading();
  }

  /** Whether the latest call is still running or has failed. */
  get isLoadingOrFailed(): boolean {
    return !!this.pendingArgs;
  }

  /** Resolves when no call is running any more, even if the last one has failed. */
  async whenCallHasSettled(): Promise<void> {
    const { subscription } = this;
    await new Promise<void>((resolve) => subscription.add(resolve));
    const hasNewCall = this.subscription !== subscription;
    if (hasNewCall) await this.whenCallHasSettled();
  }

  /** Waits for the running call, and repeats it once if it has failed. */
  async waitForCallWithRetry(): Promise<void> {
    await this.whenCallHasSettled();
    if (!this.pendingArgs) return;
    this.startCall(this.pendingArgs, true);
    await this.whenCallHasSettled();
  }

  /** Cancels the running call. `resume` does not repeat it. */
  cancelCall() {
    this.subscription.unsubscribe();
    this.pendingArgs = undefined;
    this.isUserAction = false;
    this.isLoading.set(false);
  }

  /** Cancels the running call and makes no API calls until `resume`. */
  pauseLoading() {
    const { pendingArgs } = this;
    this.cancelCall();
    // resume() needs the arguments that cancel() has cleared.
    this.pendingArgs = pendingArgs;
    this.isPaused = true;
  }

  /** Allows API calls again. Makes the call that `pause` has cancelled or delayed, and repeats a failed one. */
  resumeLoading() {
    this.isPaused = false;
    if (this.pendingArgs && !this.isLoading()) this.load(...this.pendingArgs);
  }

  protected markCallAsSettled() {
    this.pendingArgs = undefined;
    this.hasSettled.set(true);
    this.isLoading.set(false);
  }

  private showErrorAfterUserAction() {
    const hasVisibleValue = this.value() !== undefined;
    if (this.isUserAction && hasVisibleValue) this.showError?.();
  }
}

/** Loads a list page by page. Its signals describe the visible page, even while another page is loading. */
export class PagedDataLoader<T, Args extends unknown[] = []> extends DataLoader<
  Page<T> | null,
  [page: number, ...Args]
> {
  /** The items of the visible page, or `undefined` before the first response. */
  readonly items = computed(() => {
    const page = this.value();
    if (page === undefined) return undefined;
    return page?.items ?? [];
  });
  readonly totalCount = computed(() => this.value()?.totalCountRecords ?? 0);
  /**
   * The latest response that was not `null`. It provides the page number and the page size when a later response is
   * `null`.
   */
  private readonly latestPage = linkedSignal<Page<T> | null | undefined, Page<T> | undefined>({
    source: this.value,
    computation: (page, previous) => page ?? previous?.value,
  });
  /** The number of the visible page, starting at 1. */
  readonly pageIndex = computed(() => this.latestPage()?.pageIndex || 1);
  readonly pageSize = computed(() => this.latestPage()?.pageSize || this.initialPageSize);
  readonly lastPage = computed(() => Math.max(1, Math.ceil(this.totalCount() / this.pageSize())));

  constructor(
    call: (page: number, ...args: Args) => Observable<Page<T> | null>,
    showError: () => void,
    private readonly initialPageSize: number,
  ) {
    super(call, showError);
  }

  /**
   * Resets the latest arguments to those of the visible page, so that refresh() does not request a page that could not
   * be loaded.
   */
  protected override markCallAsSettled() {
    super.markCallAsSettled();
    this.latestArgs = this.valueArgs() ?? this.latestArgs;
  }
}

/** Loads one page of a list, or the first page if the list has become shorter and the page is empty. */
const loadPageOrFirst = <T>(
  pageNumber: number,
  loadPage: (pageNumber: number) => Observable<Page<T> | null>,
): Observable<Page<T> | null> =>
  loadPage(pageNumber).pipe(
    switchMap((page) => {
      const isBehindLastPage = pageNumber > 1 && !page?.items?.length;
      if (isBehindLastPage) return loadPageOrFirst(1, loadPage);
      if (page) page.pageIndex ||= pageNumber;
      return of(page);
    }),
  );

type PageLoader = Pick<DataLoader<unknown>, 'pauseLoading' | 'refreshValue' | 'resumeLoading'>;

/** Minimum time between two refreshes when the user switches between apps, in milliseconds. */
const REFRESH_INTERVAL = 10_000;

/**
 * Emits at the first user activity after a long inactivity. Desktop browsers fire no resume event then if the app was
 * visible all the time.
 */
const whenActiveAgain = () =>
  trackActivity(document).pipe(startWith(undefined), map(getVisitStart), distinctUntilChanged(), skip(1));

/** Emits when the user taps the tab that is already selected. */
const whenActiveTabTapped = () =>
  fromEvent(document, 'click', { capture: true }).pipe(
    filter(({ target }) => !!(target as Element).closest?.('ion-segment-button.segment-button-checked')),
  );

/** Why a page refreshes its data: the user or the connection is back, or the user has opened the current URL again. */
type RefreshTrigger = 'return' | 'sameUrlNavigation';

/** Emits when the visible page should refresh its data. All pages share the event listeners. */
const REFRESH_EVENTS = new InjectionToken<Observable<RefreshTrigger>>('refreshEvents', {
  factory: () => {
    const router = inject(Router);
    const whenAppResumes = inject(PlatformService).resumeEvents.pipe(
      throttleTime(REFRESH_INTERVAL, undefined, { leading: true, trailing: true }),
    );
    const whenOnline = fromEvent(window, 'online');
    const whenUserReturns = merge(whenAppResumes, whenActiveAgain(), whenOnline, whenActiveTabTapped());
    const whenUrlOpenedAgain = router.events.pipe(
      filter((event) => event instanceof NavigationStart && event.url === router.url),
    );
    return merge(
      whenUserReturns.pipe(map((): RefreshTrigger => 'return')),
      whenUrlOpenedAgain.pipe(map((): RefreshTrigger => 'sameUrlNavigation')),
    ).pipe(share());
  },
});

const getToday = () => formatUaeDate(new Date());

/**
 * Base class of pages that show data of the back office. Such a page loads its data whenever the user enters it or
 * changes the language, and reloads it when the user comes back on another day. A hidden page makes no API calls.
 *
 *     export class MosquePage extends DataPage {
 *       readonly mosques = this.createLoader((region: string) => this.client.getMosques(region));
 *
 *       load() {
 *         this.mosques.load(this.region);
 *       }
 *     }
 *
 * The template shows `mosques.value()` in an element with `*appLoaded="mosques"`, which also renders the placeholder
 * and the error message.
 */
export abstract class DataPage {
  protected readonly translate = inject(TranslateService);
  private readonly common = inject(CommonService);
  protected readonly liveAnnouncer = inject(LiveAnnouncer);
  private readonly destroyRef = inject(DestroyRef);
  private readonly pageLeave = new Subject<void>();
  private readonly loaders: PageLoader[] = [];
  private languageChanges = Subscription.EMPTY;
  private runningActions?: Set<unknown>;
  protected isHidden = false;
  /** The date on which the visible data was loaded. */
  private loadedOn = getToday();

  constructor() {
    inject(REFRESH_EVENTS)
      .pipe(takeUntilDestroyed())
      .subscribe((trigger) => this.refreshIfVisible(trigger));
    this.destroyRef.onDestroy(() => {
      if (!this.isHidden) this.ionViewWillLeave();
    });
    this.pauseWhileParentPageIsHidden();
  }

  /** Loads all data of the page. */
  protected abstract loadPageData(): void;

  protected onLanguageChange() {
    this.loadPageData();
  }

  /**
   * Creates a loader for the data of an API call. While the page is hidden, the loader makes no calls. `onError` runs
   * when a call fails.
   */
  createLoader<T, Args extends unknown[]>(call: (...args: Args) => Observable<T>, onError?: () => void) {
    return this.addLoader(new DataLoader(call, () => this.common.showGenericError(), onError));
  }

  /** Creates a loader for search results. It announces the number of results to screen readers. */
  createSearchLoader<T extends SearchResult, Args extends unknown[]>(call: (...args: Args) => Observable<T>) {
    return this.createLoader(this.withAnnouncement(call));
  }

  /**
   * Creates a loader for a list with several pages. `initialPageSize` applies until the first response names the page
   * size of the back office.
   */
  createPagedLoader<T, Args extends unknown[]>(
    call: (page: number, size: number, ...args: Args) => Observable<Page<T> | null>,
    initialPageSize = 10,
  ) {
    const loadPage = (page: number, ...args: Args) =>
      loadPageOrFirst(page, (pageNumber) => call(pageNumber, loader.pageSize(), ...args));
    const loader: PagedDataLoader<T, Args> = new PagedDataLoader(
      this.withAnnouncement(loadPage),
      () => this.common.showGenericError(),
      initialPageSize,
    );
    return this.addLoader(loader);
  }

  private addLoader<L extends PageLoader>(loader: L): L {
    this.loaders.push(loader);
    return loader;
  }

  /** Makes an API call announce the number of its results to screen readers. */
  private withAnnouncement<T extends SearchResult, Args extends unknown[]>(call: (...args: Args) => Observable<T>) {
    return (...args: Args) => {
      this.liveAnnouncer.clearAnnouncement();
      return call(...args).pipe(tap((result) => this.liveAnnouncer.announceResultCount(result)));
    };
  }

  /** Unsubscribes from an Observable when the user leaves the page. */
  protected takeUntilLeave<T>(events: Observable<T>): Observable<T> {
    return events.pipe(takeUntil(this.pageLeave));
  }

  /**
   * Makes an API call and resolves with the response, or with `undefined` if the call fails. Never resolves after the
   * user has left the page. Code that must run in any case belongs into `finalize` of the Observable.
   */
  firstValueUntilLeave<T>(request: Observable<T>): Promise<T | undefined> {
    return new Promise((resolve) =>
      this.takeUntilLeave(request).subscribe({ next: resolve, error: () => resolve(undefined) }),
    );
  }

  /** Runs the callback after fifteen minutes without user activity, for example to clear a password field. */
  protected runAfterInactivity(callback: () => void) {
    whenInactive(document)
      .pipe(repeat({ delay: () => trackActivity(document) }), takeUntilDestroyed(this.destroyRef))
      .subscribe(callback);
  }

  /**
   * Runs an action unless another one is still running, so that a double tap has no effect. Actions with different
   * targets, such as two items of a list, may run at the same time.
   */
  protected async runUnlessActionIsRunning(action: () => unknown, target: unknown = this) {
    // ionViewWillLeave() discards this set, so that an unfinished action does not block the page when the user returns.
    const runningActions = (this.runningActions ??= new Set());
    const isBlocked = runningActions.has(target) || this.common.showLoader;
    if (isBlocked) return;
    runningActions.add(target);
    try {
      await action();
    } finally {
      runningActions.delete(target);
    }
  }

  ionViewWillEnter() {
    this.loadedOn = getToday();
    this.languageChanges.unsubscribe();
    this.languageChanges = this.translate.onLangChange.subscribe(() => this.onLanguageChange());
    try {
      this.loadPageData();
    } finally {
      // Must run even if load() throws, because otherwise all loaders would stay paused.
      this.resumeLoaders();
    }
  }

  /**
   * Refreshes the visible page. Reloads all data if it was loaded on another day, or if the user has opened the current
   * URL again. Otherwise repeats only the failed API calls.
   */
  private refreshIfVisible(trigger: RefreshTrigger) {
    if (this.isHidden) return;
    const isStale = this.loadedOn !== getToday();
    this.loadedOn = getToday();
    this.refreshPageData(isStale || trigger === 'sameUrlNavigation');
  }

  /** Repeats failed API calls, and reloads the visible data if `includesLoadedData` is true. */
  protected refreshPageData(includesLoadedData: boolean) {
    this.loaders.forEach((loader) => loader.refreshValue(includesLoadedData));
  }

  private resumeLoaders() {
    this.isHidden = false;
    this.loaders.forEach((loader) => loader.resumeLoading());
  }

  ionViewWillLeave() {
    this.isHidden = true;
    this.pageLeave.next();
    this.liveAnnouncer.clearAnnouncement();
    this.runningActions = undefined;
    this.languageChanges.unsubscribe();
    this.loaders.forEach((loader) => loader.pauseLoading());
  }

  /**
   * Pauses and resumes a component together with the page that contains it, because Ionic calls the lifecycle hooks
   * only on the page itself.
   */
  private pauseWhileParentPageIsHidden() {
    const host: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
    const whenParentPageEmits = (event: string) =>
      fromEvent(document, event, { capture: true }).pipe(
        filter(({ target }) => target !== host && target === host?.closest('.ion-page')),
        takeUntilDestroyed(),
      );
    whenParentPageEmits('ionViewWillLeave').subscribe(() => this.ionViewWillLeave());
    whenParentPageEmits('ionViewWillEnter').subscribe(() =>
      // Waits for a microtask, so that the ionViewWillEnter() of the parent page runs first. It may load data of this
      // component.
      queueMicrotask(() => {
        this.resumeLoaders();
        this.refreshIfVisible('return');
      }),
    );
  }
}

/**
 * Base class of components that exist only while they are visible, such as the content of a tab. They load their data
 * when Angular creates them.
 */
@Directive()
export abstract class DataTab extends DataPage implements OnInit {
  constructor() {
    super();
    // If the page is hidden, its loaders are paused. They make the API calls when the user returns.
    this.translate.onLangChange.pipe(takeUntilDestroyed()).subscribe(() => this.onLanguageChange());
  }

  ngOnInit() {
    this.loadPageData();
  }
}
