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

/** Lets an answer without content bring nothing: what is shown stays. */
export const skipEmptyResponse = <T>() => filter((response: T | null): response is T => response !== null);

/** One thing that a page asks the back office for. A new question drops the one before. */
export class DataLoader<T, Args extends unknown[] = []> {
  /** The newest answer; it stays while the next one is awaited, and when the next question fails. */
  readonly value = signal<T | undefined>(undefined);
  /** What it answers: the newest question may still be open, or have failed. */
  readonly valueArgs = signal<Args | undefined>(undefined);
  readonly isLoading = signal(false);
  /** The newest question has failed. */
  readonly hasFailed = signal(false);
  /** A question has come to its end, with an answer or without. */
  readonly hasSettled = signal(false);

  /** What was asked last. Whoever returns to a list goes on with it. */
  latestArgs?: Args;
  private subscription = Subscription.EMPTY;
  /** The question that has found no answer yet. */
  private pendingArgs?: Args;
  /** Somebody has pressed for the newest question. */
  isUserAction = false;
  private isPaused = false;

  constructor(
    private readonly call: (...args: Args) => Observable<T>,
    private readonly showError?: () => void,
    private readonly onError?: () => void,
  ) {}

  /** The answer on show serves another question as well. */
  reuseValueFor(...args: Args) {
    if (this.latestArgs === this.valueArgs()) this.latestArgs = args;
    this.valueArgs.set(args);
  }

  /** Lets whoever returns begin anew. */
  resetArgs() {
    this.latestArgs = undefined;
  }

  load(...args: Args): this {
    return this.start(args);
  }

  private start(args: Args, isBackground = false): this {
    this.cancel();
    this.latestArgs = this.pendingArgs = args;
    if (this.isPaused) return this;
    this.isLoading.set(!isBackground || this.value() === undefined);
    this.hasFailed.set(false);
    this.subscription = defer(() => this.call(...args)).subscribe({
      next: (value) => {
        this.valueArgs.set(args);
        this.value.set(value);
        this.settle();
      },
      complete: () => {
        // an answer that has brought nothing new
        if (this.pendingArgs) this.showErrorIfUserInitiated();
        this.settle();
      },
      error: () => {
        this.settle();
        this.pendingArgs = this.latestArgs;
        this.hasFailed.set(true);
        if (!isBackground) this.onError?.();
        this.showErrorIfUserInitiated();
      },
    });
    return this;
  }

  /**
   * Asks again for what is on show, or only for what could not be read. What is on show stays there meanwhile, and nobody
   * hears of another failure.
   */
  refresh(all = true) {
    const visibleArgs = this.value() === undefined ? undefined : this.valueArgs();
    const args = this.pendingArgs ? this.subscription.closed && this.pendingArgs : all && visibleArgs;
    if (args) this.start(args, true);
  }

  /** Reads again what a press has changed: an answer that is on its way to what is on show may not know of it yet. */
  refreshAfterChange() {
    if (!this.isLoading()) this.cancel();
    this.refresh();
  }

  /** Somebody has pressed for what is being asked. He hears when it fails: what stays on show would look like the answer. */
  showErrorOnFailure() {
    this.isUserAction = this.isLoading();
  }

  /** The newest question still waits for its answer, or has failed. */
  get isPending(): boolean {
    return !!this.pendingArgs;
  }

  /** Ends with the newest question, whatever becomes of it. */
  async whenSettled(): Promise<void> {
    const { subscription } = this;
    await new Promise<void>((resolve) => subscription.add(resolve));
    if (this.subscription !== subscription) await this.whenSettled();
  }

  /** Ends with the newest question. Where it fails, or has failed, it is asked once more. */
  async settleWithRetry(): Promise<void> {
    await this.whenSettled();
    if (!this.pendingArgs) return;
    this.start(this.pendingArgs, true);
    await this.whenSettled();
  }

  /** Drops the question that is on its way, for good. */
  cancel() {
    this.subscription.unsubscribe();
    this.pendingArgs = undefined;
    this.isUserAction = false;
    this.isLoading.set(false);
  }

  /** Asks nothing until `resume`. */
  pause() {
    const { pendingArgs } = this;
    this.cancel();
    this.pendingArgs = pendingArgs;
    this.isPaused = true;
  }

  /** Asks what has found no answer. */
  resume() {
    this.isPaused = false;
    if (this.pendingArgs && !this.isLoading()) this.load(...this.pendingArgs);
  }

  protected settle() {
    this.pendingArgs = undefined;
    this.hasSettled.set(true);
    this.isLoading.set(false);
  }

  private showErrorIfUserInitiated() {
    if (this.isUserAction && this.value() !== undefined) this.showError?.();
  }
}

/** A list that comes page by page. What it tells is of the page on show, whichever was asked for since. */
export class PagedDataLoader<T, Args extends unknown[] = []> extends DataLoader<
  Page<T> | null,
  [page: number, ...Args]
> {
  /** Nothing before the first answer. */
  readonly items = computed(() => {
    const page = this.value();
    return page === undefined ? undefined : (page?.items ?? []);
  });
  readonly totalCount = computed(() => this.value()?.totalCountRecords ?? 0);
  /** An answer without content leaves it as it was. */
  private readonly latestPage = linkedSignal<Page<T> | null | undefined, Page<T> | undefined>({
    source: this.value,
    computation: (page, previous) => page ?? previous?.value,
  });
  /** Counts from 1. */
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

  /** Where another page was asked for in vain, whoever returns goes on with the one on show. */
  protected override settle() {
    super.settle();
    this.latestArgs = this.valueArgs() ?? this.latestArgs;
  }
}

/** One page of a list; the first one where there are fewer pages than there were. */
const loadPageOrFirst = <T>(
  page: number,
  loadPage: (page: number) => Observable<Page<T> | null>,
): Observable<Page<T> | null> =>
  loadPage(page).pipe(
    switchMap((result) => {
      if (page > 1 && !result?.items?.length) return loadPageOrFirst(1, loadPage);
      return of(result && Object.assign(result, { pageIndex: result.pageIndex || page }));
    }),
  );

type PageLoader = Pick<DataLoader<unknown>, 'pause' | 'refresh' | 'resume'>;

/** Whoever goes back and forth between two apps needs no news more often. */
const REFRESH_INTERVAL = 10_000;

/** Somebody touches the app after a long while: on a desk it stays in sight, and is never told that he comes back. */
const whenActiveAgain = () =>
  trackActivity(document).pipe(startWith(undefined), map(getVisitStart), distinctUntilChanged(), skip(1));

/** Somebody presses the tab of a page that is chosen already. */
const whenActiveTabTapped = () =>
  fromEvent(document, 'click', { capture: true }).pipe(
    filter(({ target }) => !!(target as Element).closest?.('ion-segment-button.segment-button-checked')),
  );

/**
 * The person comes back to the app, or the line does, or he presses for what is missing; true where he chooses the page on
 * which he is, in the menu or by its tab.
 */
const REFRESH_EVENTS = new InjectionToken('comebacks', {
  factory: () => {
    const router = inject(Router);
    return merge(
      merge(
        inject(PlatformService).resume.pipe(
          throttleTime(REFRESH_INTERVAL, undefined, { leading: true, trailing: true }),
        ),
        whenActiveAgain(),
        fromEvent(window, 'online'),
        whenActiveTabTapped(),
      ).pipe(map(() => false)),
      router.events.pipe(
        filter((event) => event instanceof NavigationStart && event.url === router.url),
        map(() => true),
      ),
    ).pipe(share());
  },
});

const getToday = () => formatUaeDate(new Date());

/**
 * A page that shows data of the back office. It asks anew whenever it is entered, also on return, after every change of
 * the language, and when the person comes back to it on another day; once it is left, no answer reaches it.
 *
 *     export class MosquePage extends DataPage {
 *       readonly mosques = this.loads((region: string) => this.client.getMosques(region));
 *
 *       load() {
 *         this.mosques.ask(this.region);
 *       }
 *     }
 *
 * Its template shows `mosques.answer()` in an element with `*appLoaded="mosques"`, which also stands in for it.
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
  /** The day on which the page was read. */
  private loadedOn = getToday();

  constructor() {
    inject(REFRESH_EVENTS)
      .pipe(takeUntilDestroyed())
      .subscribe((isPageReselected) => this.onReturn(isPageReselected));
    // a page that waits for a step back has been left already
    this.destroyRef.onDestroy(() => this.isHidden || this.ionViewWillLeave());
    this.followParentPage();
  }

  /** Asks for everything that the page shows. */
  protected abstract load(): void;

  protected onLanguageChange() {
    this.load();
  }

  /** Declares one thing to ask for; a failure keeps what is shown and then does `failed`. */
  createLoader<T, Args extends unknown[]>(call: (...args: Args) => Observable<T>, onError?: () => void) {
    return this.addLoader(new DataLoader(call, () => this.common.showGenericError(), onError));
  }

  /** The same for a list that a person searches or filters: those who listen hear how much was found. */
  createSearchLoader<T extends SearchResult, Args extends unknown[]>(call: (...args: Args) => Observable<T>) {
    return this.createLoader(this.withAnnouncement(call));
  }

  /** The same for a list that comes page by page: `size` entries at first, then as many as the back office has sent. */
  createPagedLoader<T, Args extends unknown[]>(
    call: (page: number, size: number, ...args: Args) => Observable<Page<T> | null>,
    size = 10,
  ) {
    const loader: PagedDataLoader<T, Args> = new PagedDataLoader(
      this.withAnnouncement((page: number, ...args: Args) =>
        loadPageOrFirst(page, (page) => call(page, loader.pageSize(), ...args)),
      ),
      () => this.common.showGenericError(),
      size,
    );
    return this.addLoader(loader);
  }

  private addLoader<L extends PageLoader>(loader: L): L {
    this.loaders.push(loader);
    return loader;
  }

  private withAnnouncement<T extends SearchResult, Args extends unknown[]>(call: (...args: Args) => Observable<T>) {
    return (...args: Args) => {
      this.liveAnnouncer.clear();
      return call(...args).pipe(tap((result) => this.liveAnnouncer.announceResults(result)));
    };
  }

  /** Hears of something until the page is left. */
  protected takeUntilLeave<T>(events: Observable<T>): Observable<T> {
    return events.pipe(takeUntil(this.pageLeave));
  }

  /**
   * Asks for one thing more. A failed call gives `undefined`, an empty answer null. Once the page is left, whoever waits
   * for the answer waits for ever, and a `finally` behind it never runs: what has to end belongs into the question.
   */
  firstValueUntilLeave<T>(request: Observable<T>): Promise<T | undefined> {
    return new Promise((resolve) =>
      this.takeUntilLeave(request).subscribe({ next: resolve, error: () => resolve(undefined) }),
    );
  }

  /** Whoever has brought something to the page, and has left it open, takes it along after a while. */
  protected onInactivity(callback: () => void) {
    whenInactive(document)
      .pipe(repeat({ delay: () => trackActivity(document) }), takeUntilDestroyed(this.destroyRef))
      .subscribe(callback);
  }

  /**
   * Does what a press asks for. Further presses, on a page of many things those for the same one, do nothing until that
   * has ended or the page has been left.
   */
  protected async runExclusive(action: () => unknown, target: unknown = this) {
    const runningActions = (this.runningActions ??= new Set());
    if (runningActions.has(target) || this.common.showLoader) return;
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
      this.load();
    } finally {
      this.resume();
    }
  }

  private onReturn(isPageReselected = false) {
    if (this.isHidden) return;
    const isStale = this.loadedOn !== getToday();
    this.loadedOn = getToday();
    this.refresh(isPageReselected || isStale);
  }

  /** Asks again for what could not be read, or for all that is on show: it is of another day, or the person wants news. */
  protected refresh(all: boolean) {
    this.loaders.forEach((loader) => loader.refresh(all));
  }

  private resume() {
    this.isHidden = false;
    this.loaders.forEach((loader) => loader.resume());
  }

  ionViewWillLeave() {
    this.isHidden = true;
    this.pageLeave.next();
    this.liveAnnouncer.clear();
    this.runningActions = undefined;
    this.languageChanges.unsubscribe();
    this.loaders.forEach((loader) => loader.pause());
  }

  /** The kit tells only the page itself that it is left and returned to, and none of its parts. */
  private followParentPage() {
    const host: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
    const whenPageEmits = (event: string) =>
      fromEvent(document, event, { capture: true }).pipe(
        filter(({ target }) => target !== host && target === host?.closest('.ion-page')),
        takeUntilDestroyed(),
      );
    whenPageEmits('ionViewWillLeave').subscribe(() => this.ionViewWillLeave());
    // the page itself may have something to ask first
    whenPageEmits('ionViewWillEnter').subscribe(() =>
      queueMicrotask(() => {
        this.resume();
        this.onReturn();
      }),
    );
  }
}

/** A part of a page that exists only while it is chosen, such as a tab: it asks from its creation to its end. */
@Directive()
export abstract class DataTab extends DataPage implements OnInit {
  constructor() {
    super();
    // what it asks while its page is left is sent on return
    this.translate.onLangChange.pipe(takeUntilDestroyed()).subscribe(() => this.onLanguageChange());
  }

  ngOnInit() {
    this.load();
  }
}
