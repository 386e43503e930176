import { DestroyRef, Directive, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, fromEvent, Observable, of, Subject, Subscription, switchMap, takeUntil, tap } from 'rxjs';
import { Page } from '../../api/shared';
import { CommonService } from '../common.service';
import { Announcer, Found } from './announcer';

/** Lets an answer without content pass for a failed call: what is shown stays. */
export const answered = <T>() => filter((answer: T | null): answer is T => answer !== null);

/** One page of a list; the first one where the filter leaves fewer pages than there were. */
export const pageOf = <T extends Page<unknown> | null>(page: number, ask: (page: number) => Observable<T>) =>
  ask(page).pipe(
    switchMap((found) => (page > 1 && found?.totalCountRecords && !found.items?.length ? ask(1) : of(found))),
  );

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
  private isPaused = false;

  constructor(
    private readonly call: (...args: Args) => Observable<T>,
    private readonly whenFailed?: () => void,
  ) {}

  ask(...args: Args) {
    this.stop();
    this.newest = this.open = args;
    if (this.isPaused) return;
    this.loading.set(true);
    this.failed.set(false);
    this.running = defer(() => this.call(...args)).subscribe({
      next: (answer) => {
        this.question.set(args);
        this.answer.set(answer);
        this.end();
      },
      // an answer that brings nothing new
      complete: () => this.end(),
      error: () => {
        this.end();
        this.open = args;
        this.failed.set(true);
        this.whenFailed?.();
      },
    });
  }

  /** Drops the question that is on its way, for good. */
  stop() {
    this.running.unsubscribe();
    this.open = undefined;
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

  private end() {
    this.open = undefined;
    this.settled.set(true);
    this.loading.set(false);
  }
}

/**
 * A page that shows data of the back office. It asks anew whenever it is entered, also on return, and after every
 * change of the language; once it is left, no answer reaches it.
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
  private readonly leaving = new Subject<void>();
  private readonly allLoads: Pick<Load<unknown>, 'pause' | 'resume'>[] = [];
  private languageChanges = Subscription.EMPTY;
  private pressed?: Set<unknown>;
  private isLeft = false;

  constructor() {
    // a page that waits for a step back has been left already
    inject(DestroyRef).onDestroy(() => this.isLeft || this.ionViewWillLeave());
    this.followPage();
  }

  /** Asks for everything that the page shows. */
  protected abstract load(): void;

  protected changeLanguage() {
    this.load();
  }

  /** Declares one thing to ask for; a failure keeps what is shown and then does `failed`. */
  loads<T, Args extends unknown[]>(call: (...args: Args) => Observable<T>, failed?: () => void) {
    const load = new Load(call, failed);
    this.allLoads.push(load);
    return load;
  }

  /**
   * The same for a list that a person searches, filters or turns over: those who listen hear how much was found. `take`
   * learns which page is shown, also when another one could not be read.
   */
  searches<T extends Found, Args extends unknown[]>(
    call: (...args: Args) => Observable<T>,
    take: (found: T) => void = () => undefined,
  ) {
    const load: Load<T, Args> = this.loads(
      (...args: Args) => {
        this.announcer.forget();
        return call(...args).pipe(
          tap((found) => {
            take(found);
            this.announcer.tell(found);
          }),
        );
      },
      () => {
        const shown = load.answer();
        if (shown !== undefined) take(shown);
      },
    );
    return load;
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
    this.languageChanges.unsubscribe();
    this.languageChanges = this.translate.onLangChange.subscribe(() => this.changeLanguage());
    try {
      this.load();
    } finally {
      this.resume();
    }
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
    ofPage('ionViewWillEnter').subscribe(() => queueMicrotask(() => this.resume()));
  }
}

/** A part of a page that lives only while it is shown, such as a tab: it asks from its creation to its end. */
@Directive()
export abstract class DataTab extends DataPage implements OnInit {
  ngOnInit() {
    this.ionViewWillEnter();
  }
}
