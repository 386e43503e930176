import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom, mergeAll, Subject } from 'rxjs';
import { AppLocation } from './app-location';

/** Marks a navigation in which the app leads somebody to a page that he may know. It takes along what lives there. */
export const RETURN = 'return';
/** Mark a navigation that follows the browser, which has gone to another address: by a step, or as it was typed. */
export const STEP = 'step';
const TYPED = 'typed';
/** The pages on the way into an account. */
export const DOORS = /^\/(sign-in|sign-in-uaepass|authstate|register|forget-password)(?![\w-])/;

/** The ways through the app. */
@Injectable({ providedIn: 'root' })
export class HistoryService {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly location = inject(AppLocation);

  /** Whether a step back leads past an address. */
  passes = (_address: string): boolean => false;
  private readonly arrivals = new Subject<Promise<boolean>>();
  /** The addresses of pages that are closed to the person. */
  private readonly closed = new Set<string>();
  /** The next step back is to lead to a certain page. */
  private isReturning = false;
  /** The last step was to lead away from a page, and to no certain one. */
  private isLeaving = false;

  constructor() {
    this.location.steps.subscribe((isBack) => this.follow(isBack));
    this.location.ends.subscribe(() => this.arrivals.next(this.navigation.navigateBack('/home', { replaceUrl: true })));
  }

  /** How many steps back lead from the page on show to the first one. */
  get depth(): number {
    return this.location.shown.depth;
  }

  /** Whether the navigation under way began in the app: not with its start, a step, or an address that was typed. */
  get isFromInside(): boolean {
    const info = this.router.getCurrentNavigation()?.extras.info;
    return this.router.navigated && info !== STEP && info !== TYPED;
  }

  /** One step back; from the first page the way leads home. Ends when the page before this one is open. */
  back(): Promise<boolean> {
    const isOpen = firstValueFrom(this.arrivals.pipe(mergeAll()));
    this.location.back();
    return isOpen;
  }

  /** One step back from the page on show, however often it is asked for. */
  leavePage() {
    if (!this.location.isStepping) this.back();
  }

  /** Lets the phone pass to somebody else: nothing that was opened so far is found again, but by whoever has begun it. */
  restart() {
    this.closed.clear();
    this.location.restart();
  }

  /** Steps back lead past a page that is closed to the person. Answers whether he is taking one, and need not be told. */
  close(address: string): boolean {
    this.closed.add(address);
    return this.isLeaving && this.router.getCurrentNavigation()?.extras.info === STEP;
  }

  /** Opens a page in the place of one that has done its work: no step back leads to that one. */
  async replace(address: string, info?: unknown): Promise<boolean> {
    // a step that has only closed a message may still be on its way back; whoever has gone on stays there
    if (this.location.isElsewhere && !(await this.location.whenBack())) return false;
    return this.navigation.navigateForward(address, { replaceUrl: true, info } as object);
  }

  /** Leaves a page that has done its work for one that the person may know already. */
  async returnTo(address: string): Promise<boolean> {
    if (this.location.isElsewhere && !(await this.location.whenBack())) return false;
    const isPrevious = this.location.previous === this.router.parseUrl(address).toString();
    this.isReturning = isPrevious;
    return isPrevious ? this.back() : this.replace(address, RETURN);
  }

  private follow(isBack?: boolean) {
    const address = this.router.parseUrl(this.location.path()).toString();
    if (isBack && (this.closed.has(address) || this.passes(address))) return this.location.back();
    const isLeaving = (this.isLeaving = !!isBack && !this.isReturning);
    const info = this.isReturning ? RETURN : isBack === undefined ? TYPED : STEP;
    this.isReturning = false;
    this.navigation.setDirection(isBack ? 'back' : 'forward');
    const arrival = this.router.navigateByUrl(address, { info, replaceUrl: true });
    const isClosed = () => isLeaving && this.closed.has(address);
    this.arrivals.next(arrival.then((isOpen) => isOpen || (isClosed() && this.back())));
  }
}
