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
  filter,
  fromEvent,
  map,
  merge,
  Observable,
  of,
  repeat,
  share,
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
import { trackActivity, whenInactive } from '../auth/inactivity';
import { CommonService } from '../common.service';
import { LiveAnnouncer, SearchResult } from './live-announcer';

/** Ignores `null` responses, so that the page keeps the data that it displays. */
export const skipEmptyResponse = <T>() => filter((response: T | null): response is T => response !== null);

/** Loads data from the back office into a signal. A new API call cancels the previous one. */
export class DataLoader<T, Args extends unknown[] = []> {
  /** The latest successful response. Stays available while the data is loading again. */
  readonly value = signal<T | undefined>(undefined);
  /** The arguments of the API call that returned `value`. */
  readonly valueArgs = signal<Args | undefined>(undefined);
  readonly isLoading = signal(false);
  /** Whether the latest API call has failed. */
  readonly hasFailed = signal(false);
  /** Whether at least one API call has ended, successfully or not. */
  readonly hasSettled = signal(false);

  /** The arguments of the latest API call, such as page number and filter. */
  latestArgs?: Args;
  private subscription = Subscription.EMPTY;
  /** The arguments of the latest API call if the call is running or has failed. Otherwise `undefined`. */
  private pendingArgs?: Args;
  /**
   * Whether the latest API call was started by the user, for example with a tap. If such a call fails, an error message
   * appears.
   */
  isUserAction = false;
  private isPaused = false;

  constructor(
    private readonly call: (...args: Args) => Observable<T>,
    private readonly showError?: () => void,
    private readonly onError?: () => void,
  ) {}

  /** Marks the loaded value as valid for other arguments, too, so that these arguments need no API call. */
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
    return this.startApiCall(args);
  }

  /**
   * Cancels the running API call and starts a new one. A background call shows neither a placeholder nor an error
   * message.
   */
  private startApiCall(args: Args, isBackgroundCall = false): this {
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
    // If the API call has returned a response, onResponse() has cleared these arguments.
    const hasNoResponse = !!this.pendingArgs;
    if (hasNoResponse) this.showErrorAfterUserAction();
    this.markCallAsSettled();
  }

  private onCallFailure(isBackgroundCall: boolean) {
    this.markCallAsSettled();
    // Keeps the arguments of the failed API call, so that refreshValue() and resumeLoading() can repeat the call.
    this.pendingArgs = this.latestArgs;
    this.hasFailed.set(true);
    if (!isBackgroundCall) this.onError?.();
    this.showErrorAfterUserAction();
  }

  /**
   * Repeats a failed API call in the background. Also reloads a value that is already loaded if `includesLoadedData` is
   * true.
   */
  refreshValue(includesLoadedData = true) {
    if (this.pendingArgs) {
      const isRunning = !this.subscription.closed;
      if (!isRunning) this.startApiCall(this.pendingArgs, true);
      return;
    }
    const hasVisibleValue = this.value() !== undefined;
    const visibleArgs = hasVisibleValue ? this.valueArgs() : undefined;
    if (includesLoadedData && visibleArgs) this.startApiCall(visibleArgs, true);
  }

  /**
   * Reloads the value after the user has changed data in the back office. Cancels a running background call, because
   * its response may be stale.
   */
  reloadAfterDataChange() {
    if (!this.isLoading()) this.cancelCall();
    this.refreshValue();
  }

  /** Shows an error message if the running API call fails. Call this method after a user action. */
  showErrorOnFailure() {
    this.isUserAction = this.isLoading();
  }

  /** Whether the latest API call is still running or has failed. */
  get isLoadingOrFailed(): boolean {
    return !!this.pendingArgs;
  }

  /** Resolves when no API call is running any more, even if the last call has failed. */
  async whenCallHasSettled(): Promise<void> {
    const { subscription } = this;
    await new Promise<void>((resolve) => subscription.add(resolve));
    const hasNewCall = this.subscription !== subscription;
    if (hasNewCall) await this.whenCallHasSettled();
  }

  /** Waits for the running API call, and repeats the call once if it fails. */
  async waitForCallWithRetry(): Promise<void> {
    await this.whenCallHasSettled();
    if (!this.pendingArgs) return;
    this.startApiCall(this.pendingArgs, true);
    await this.whenCallHasSettled();
  }

  /** Cancels the running API call. `resumeLoading` does not repeat it. */
  cancelCall() {
    this.subscription.unsubscribe();
    this.pendingArgs = undefined;
    this.isUserAction = false;
    this.isLoading.set(false);
  }

  /** Cancels the running API call. The loader makes no API calls until `resumeLoading`. */
  pauseLoading() {
    const { pendingArgs } = this;
    this.cancelCall();
    // Restores the arguments that cancelCall() has cleared, because resumeLoading() needs them.
    this.pendingArgs = pendingArgs;
    this.isPaused = true;
  }

  /** Allows API calls again after `pauseLoading`, and repeats a cancelled or failed API call. */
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

/** Loads a list page by page. All signals describe the visible page of the list, even while another page is loading. */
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
  /** The latest response that was not `null`. */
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
   * Resets the latest arguments to those of the visible page, so that refreshValue() does not request a page that could
   * not be loaded.
   */
  protected override markCallAsSettled() {
    super.markCallAsSettled();
    this.latestArgs = this.valueArgs() ?? this.latestArgs;
  }
}

/** Loads one page of a list. Loads the first page instead if the requested page is empty. */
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

/** Emits when the user taps the tab that is already selected. */
const whenActiveTabTapped = () =>
  fromEvent(document, 'click', { capture: true }).pipe(
    filter(({ target }) => !!(target as Element).closest?.('ion-segment-button.segment-button-checked')),
  );

/**
 * Why a page refreshes its data: the user has returned to the app or is online again, or they have opened the current
 * URL again.
 */
type RefreshTrigger = 'return' | 'sameUrlNavigation';

/** Emits when the visible page should refresh its data. */
const REFRESH_EVENTS = new InjectionToken<Observable<RefreshTrigger>>('refreshEvents', {
  factory: () => {
    const router = inject(Router);
    const whenAppResumes = inject(PlatformService).resumeEvents.pipe(
      throttleTime(REFRESH_INTERVAL, undefined, { leading: true, trailing: true }),
    );
    const whenOnline = fromEvent(window, 'online');
    const whenUserReturns = merge(whenAppResumes, whenOnline, whenActiveTabTapped());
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
    this.pauseLoadersWhileParentPageIsHidden();
  }

  /** Loads all data of the page. */
  protected abstract loadPageData(): void;

  protected onLanguageChange() {
    this.loadPageData();
  }

  /**
   * Creates a loader for an API call. The loader makes no API calls while the page is hidden. `onError` runs when an
   * API call fails.
   */
  createLoader<T, Args extends unknown[]>(call: (...args: Args) => Observable<T>, onError?: () => void) {
    return this.addLoader(new DataLoader(call, () => this.common.showGenericError(), onError));
  }

  /** Creates a loader for search results, which also announces the number of results to screen readers. */
  createSearchLoader<T extends SearchResult, Args extends unknown[]>(call: (...args: Args) => Observable<T>) {
    return this.createLoader(this.withAnnouncement(call));
  }

  /** Creates a loader for a list with several pages. `initialPageSize` is the page size of the first API call. */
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

  /** Wraps an API call, so that screen readers announce the number of results. */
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
   * user has left the page.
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
   * Runs an action unless another action with the same `target` is still running, so that a double tap has no effect.
   */
  protected async runUnlessActionIsRunning(action: () => unknown, target: unknown = this) {
    // ionViewWillLeave() discards this set, so that an action that is still running does not block the page when the
    // user returns.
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
      // Must run even after an error, because otherwise all loaders would stay paused.
      this.resumeLoaders();
    }
  }

  /**
   * Reloads all data if it is from another day, or if the user has opened the current URL again. Otherwise repeats only
   * the failed API calls.
   */
  private refreshIfVisible(trigger: RefreshTrigger) {
    if (this.isHidden) return;
    const isStale = this.loadedOn !== getToday();
    this.loadedOn = getToday();
    this.refreshPageData(isStale || trigger === 'sameUrlNavigation');
  }

  /** Repeats failed API calls. Also reloads the data that is already loaded if `includesLoadedData` is true. */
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
   * Pauses the loaders of a component while the page that contains it is hidden, because Ionic calls its lifecycle
   * hooks only on pages.
   */
  private pauseLoadersWhileParentPageIsHidden() {
    const host: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
    const whenParentPageEmits = (event: string) =>
      fromEvent(document, event, { capture: true }).pipe(
        filter(({ target }) => target !== host && target === host?.closest('.ion-page')),
        takeUntilDestroyed(),
      );
    whenParentPageEmits('ionViewWillLeave').subscribe(() => this.ionViewWillLeave());
    whenParentPageEmits('ionViewWillEnter').subscribe(() =>
      // Waits until ionViewWillEnter() of the parent page has run, because that method may load data of this component.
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
    // On a hidden page, the loaders wait with these API calls until the user returns.
    this.translate.onLangChange.pipe(takeUntilDestroyed()).subscribe(() => this.onLanguageChange());
  }

  ngOnInit() {
    this.loadPageData();
  }
}
