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
import { dateText } from '../../api/core/clock';
import { Page } from '../../api/shared';
import { PlatformService } from '../../device/platform.service';
import { activity, inactivity, presentSince } from '../auth/inactivity';
import { CommonService } from '../common.service';
import { Announcer, Found } from './announcer';

/** Lets an answer without content bring nothing: what is shown stays. */
export const answered = <T>() => filter((answer: T | null): answer is T => answer !== null);

/** One thing that a page asks the back office for. A new question drops the one before. */
export class Load<T, Args extends unknown[] = []> {
  /** The newest answer; it stays while the next one is awaited, and when the next question fails. */
  readonly answer = signal<T | undefined>(undefined);
  /** What it answers: the newest question may still be open, or have failed. */
  readonly question = signal<Args | undefined>(undefined);
  readonly loading = signal(false);
  /** The newest question has failed. */
  readonly failed = signal(false);
  /** A question has come to its end, with an answer or without. */
  readonly settled = signal(false);

  /** What was asked last. Whoever returns to a list goes on with it. */
  newest?: Args;
  private running = Subscription.EMPTY;
  /** The question that has found no answer yet. */
  private open?: Args;
  /** Somebody has pressed for the newest question. */
  isPressed = false;
  private isPaused = false;

  constructor(
    private readonly call: (...args: Args) => Observable<T>,
    private readonly tellFailure?: () => void,
    private readonly whenFailed?: () => void,
  ) {}

  /** The answer on show serves another question as well. */
  serve(...args: Args) {
    if (this.newest === this.question()) this.newest = args;
    this.question.set(args);
  }

  /** Lets whoever returns begin anew. */
  forget() {
    this.newest = undefined;
  }

  ask(...args: Args): this {
    return this.put(args);
  }

  private put(args: Args, isQuiet = false): this {
    this.stop();
    this.newest = this.open = args;
    if (this.isPaused) return this;
    this.loading.set(!isQuiet || this.answer() === undefined);
    this.failed.set(false);
    this.running = defer(() => this.call(...args)).subscribe({
      next: (answer) => {
        this.question.set(args);
        this.answer.set(answer);
        this.end();
      },
      complete: () => {
        // an answer that has brought nothing new
        if (this.open) this.tell();
        this.end();
      },
      error: () => {
        this.end();
        this.open = this.newest;
        this.failed.set(true);
        if (!isQuiet) this.whenFailed?.();
        this.tell();
      },
    });
    return this;
  }

  /**
   * Asks again for what is on show, or only for what could not be read. What is on show stays there meanwhile, and nobody
   * hears of another failure.
   */
  refresh(all = true) {
    const shown = this.answer() === undefined ? undefined : this.question();
    const wanted = this.open ? this.running.closed && this.open : all && shown;
    if (wanted) this.put(wanted, true);
  }

  /** Reads again what a press has changed: an answer that is on its way to what is on show may not know of it yet. */
  renew() {
    if (!this.loading()) this.stop();
    this.refresh();
  }

  /** Somebody has pressed for what is being asked. He hears when it fails: what stays on show would look like the answer. */
  tellIfFailed() {
    this.isPressed = this.loading();
  }

  /** The newest question still waits for its answer, or has failed. */
  get isOpen(): boolean {
    return !!this.open;
  }

  /** Ends with the newest question, whatever becomes of it. */
  async ended(): Promise<void> {
    const { running } = this;
    await new Promise<void>((end) => running.add(end));
    if (this.running !== running) await this.ended();
  }

  /** Ends with the newest question. Where it fails, or has failed, it is asked once more. */
  async complete(): Promise<void> {
    await this.ended();
    if (!this.open) return;
    this.put(this.open, true);
    await this.ended();
  }

  /** Drops the question that is on its way, for good. */
  stop() {
    this.running.unsubscribe();
    this.open = undefined;
    this.isPressed = false;
    this.loading.set(false);
  }

  /** Asks nothing until `resume`. */
  pause() {
    const { open } = this;
    this.stop();
    this.open = open;
    this.isPaused = true;
  }

  /** Asks what has found no answer. */
  resume() {
    this.isPaused = false;
    if (this.open && !this.loading()) this.ask(...this.open);
  }

  protected end() {
    this.open = undefined;
    this.settled.set(true);
    this.loading.set(false);
  }

  private tell() {
    if (this.isPressed && this.answer() !== undefined) this.tellFailure?.();
  }
}

/** A list that comes page by page. What it tells is of the page on show, whichever was asked for since. */
export class PagedLoad<T, Args extends unknown[] = []> extends Load<Page<T> | null, [page: number, ...Args]> {
  /** Nothing before the first answer. */
  readonly items = computed(() => {
    const answer = this.answer();
    return answer === undefined ? undefined : (answer?.items ?? []);
  });
  readonly totalCount = computed(() => this.answer()?.totalCountRecords ?? 0);
  /** An answer without content leaves it as it was. */
  private readonly told = linkedSignal<Page<T> | null | undefined, Page<T> | undefined>({
    source: this.answer,
    computation: (answer, held) => answer ?? held?.value,
  });
  /** Counts from 1. */
  readonly pageIndex = computed(() => this.told()?.pageIndex || 1);
  readonly pageSize = computed(() => this.told()?.pageSize || this.firstSize);
  readonly lastPage = computed(() => Math.max(1, Math.ceil(this.totalCount() / this.pageSize())));

  constructor(
    call: (page: number, ...args: Args) => Observable<Page<T> | null>,
    tellFailure: () => void,
    private readonly firstSize: number,
  ) {
    super(call, tellFailure);
  }

  /** Where another page was asked for in vain, whoever returns goes on with the one on show. */
  protected override end() {
    super.end();
    this.newest = this.question() ?? this.newest;
  }
}

/** One page of a list; the first one where there are fewer pages than there were. */
const pageOf = <T>(page: number, ask: (page: number) => Observable<Page<T> | null>): Observable<Page<T> | null> =>
  ask(page).pipe(
    switchMap((found) => {
      if (page > 1 && !found?.items?.length) return pageOf(1, ask);
      return of(found && Object.assign(found, { pageIndex: found.pageIndex || page }));
    }),
  );

type Part = Pick<Load<unknown>, 'pause' | 'refresh' | 'resume'>;

/** Whoever goes back and forth between two apps needs no news more often. */
const NEWS = 10_000;

/** Somebody touches the app after a long while: on a desk it stays in sight, and is never told that he comes back. */
const touchesAfterAbsence = () =>
  activity(document).pipe(startWith(undefined), map(presentSince), distinctUntilChanged(), skip(1));

/** Somebody presses the tab of a page that is chosen already. */
const pressesChosenTab = () =>
  fromEvent(document, 'click', { capture: true }).pipe(
    filter(({ target }) => !!(target as Element).closest?.('ion-segment-button.segment-button-checked')),
  );

/**
 * The person comes back to the app, or the line does, or he presses for what is missing; true where he chooses the page on
 * which he is, in the menu or by its tab.
 */
const COMEBACKS = new InjectionToken('comebacks', {
  factory: () => {
    const router = inject(Router);
    return merge(
      merge(
        inject(PlatformService).resume.pipe(throttleTime(NEWS, undefined, { leading: true, trailing: true })),
        touchesAfterAbsence(),
        fromEvent(window, 'online'),
        pressesChosenTab(),
      ).pipe(map(() => false)),
      router.events.pipe(
        filter((event) => event instanceof NavigationStart && event.url === router.url),
        map(() => true),
      ),
    ).pipe(share());
  },
});

const today = () => dateText(new Date());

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
  protected readonly announcer = inject(Announcer);
  private readonly destroyed = inject(DestroyRef);
  private readonly leaving = new Subject<void>();
  private readonly allLoads: Part[] = [];
  private languageChanges = Subscription.EMPTY;
  private pressed?: Set<unknown>;
  protected isLeft = false;
  /** The day on which the page was read. */
  private readOn = today();

  constructor() {
    inject(COMEBACKS)
      .pipe(takeUntilDestroyed())
      .subscribe((isChosen) => this.comeBack(isChosen));
    // a page that waits for a step back has been left already
    this.destroyed.onDestroy(() => this.isLeft || this.ionViewWillLeave());
    this.followPage();
  }

  /** Asks for everything that the page shows. */
  protected abstract load(): void;

  protected changeLanguage() {
    this.load();
  }

  /** Declares one thing to ask for; a failure keeps what is shown and then does `failed`. */
  loads<T, Args extends unknown[]>(call: (...args: Args) => Observable<T>, failed?: () => void) {
    return this.hold(new Load(call, () => this.common.tellFailure(), failed));
  }

  /** The same for a list that a person searches or filters: those who listen hear how much was found. */
  searches<T extends Found, Args extends unknown[]>(call: (...args: Args) => Observable<T>) {
    return this.loads(this.announced(call));
  }

  /** The same for a list that comes page by page: `size` entries at first, then as many as the back office has sent. */
  loadsPages<T, Args extends unknown[]>(
    call: (page: number, size: number, ...args: Args) => Observable<Page<T> | null>,
    size = 10,
  ) {
    const load: PagedLoad<T, Args> = new PagedLoad(
      this.announced((page: number, ...args: Args) => pageOf(page, (page) => call(page, load.pageSize(), ...args))),
      () => this.common.tellFailure(),
      size,
    );
    return this.hold(load);
  }

  private hold<L extends Part>(load: L): L {
    this.allLoads.push(load);
    return load;
  }

  private announced<T extends Found, Args extends unknown[]>(call: (...args: Args) => Observable<T>) {
    return (...args: Args) => {
      this.announcer.forget();
      return call(...args).pipe(tap((found) => this.announcer.tell(found)));
    };
  }

  /** Hears of something until the page is left. */
  protected whileShown<T>(events: Observable<T>): Observable<T> {
    return events.pipe(takeUntil(this.leaving));
  }

  /**
   * Asks for one thing more. A failed call gives `undefined`, an empty answer null. Once the page is left, whoever waits
   * for the answer waits for ever, and a `finally` behind it never runs: what has to end belongs into the question.
   */
  ask<T>(question: Observable<T>): Promise<T | undefined> {
    return new Promise((resolve) =>
      this.whileShown(question).subscribe({ next: resolve, error: () => resolve(undefined) }),
    );
  }

  /** Whoever has brought something to the page, and has left it open, takes it along after a while. */
  protected whenAbandoned(forget: () => void) {
    inactivity(document)
      .pipe(repeat({ delay: () => activity(document) }), takeUntilDestroyed(this.destroyed))
      .subscribe(forget);
  }

  /**
   * Does what a press asks for. Further presses, on a page of many things those for the same one, do nothing until that
   * has ended or the page has been left.
   */
  protected async press(action: () => unknown, thing: unknown = this) {
    const pressed = (this.pressed ??= new Set());
    if (pressed.has(thing) || this.common.showLoader) return;
    pressed.add(thing);
    try {
      await action();
    } finally {
      pressed.delete(thing);
    }
  }

  ionViewWillEnter() {
    this.readOn = today();
    this.languageChanges.unsubscribe();
    this.languageChanges = this.translate.onLangChange.subscribe(() => this.changeLanguage());
    try {
      this.load();
    } finally {
      this.resume();
    }
  }

  private comeBack(isChosen = false) {
    if (this.isLeft) return;
    const isOld = this.readOn !== today();
    this.readOn = today();
    this.refresh(isChosen || isOld);
  }

  /** Asks again for what could not be read, or for all that is on show: it is of another day, or the person wants news. */
  protected refresh(all: boolean) {
    this.allLoads.forEach((load) => load.refresh(all));
  }

  private resume() {
    this.isLeft = false;
    this.allLoads.forEach((load) => load.resume());
  }

  ionViewWillLeave() {
    this.isLeft = true;
    this.leaving.next();
    this.announcer.forget();
    this.pressed = undefined;
    this.languageChanges.unsubscribe();
    this.allLoads.forEach((load) => load.pause());
  }

  /** The kit tells only the page itself that it is left and returned to, and none of its parts. */
  private followPage() {
    const host: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
    const ofPage = (event: string) =>
      fromEvent(document, event, { capture: true }).pipe(
        filter(({ target }) => target !== host && target === host?.closest('.ion-page')),
        takeUntilDestroyed(),
      );
    ofPage('ionViewWillLeave').subscribe(() => this.ionViewWillLeave());
    // the page itself may have something to ask first
    ofPage('ionViewWillEnter').subscribe(() =>
      queueMicrotask(() => {
        this.resume();
        this.comeBack();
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
    this.translate.onLangChange.pipe(takeUntilDestroyed()).subscribe(() => this.changeLanguage());
  }

  ngOnInit() {
    this.load();
  }
}
