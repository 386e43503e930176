import { HashLocationStrategy } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom, Subject, timer } from 'rxjs';
import { PlatformService } from '../../device/platform.service';

/** A place on the person's way through the app. The page that opened there belongs to it. */
export interface Place {
  /** How many steps back lead to the first place. */
  readonly depth: number;
  readonly address: string;
}

/** After so long without a step the browser has come to rest. */
const REST = 100;
/** How often a step is asked for that does not come. */
const TRIES = 10;
/** Marks of a sentence, and of its direction, at the end of an address, as a browser writes them. */
const MARKS = new RegExp(
  `(${[...'.,;:!«»…،؛؟۔\u200e\u200f'].map((mark) => encodeURI(mark).replace('.', '\\.')).join('|')})+$`,
);

/** The browser's history as a way of places; addresses stand after "#". */
@Injectable({ providedIn: 'root' })
export class AppLocation extends HashLocationStrategy {
  private readonly platform = inject(PlatformService);

  /** The person has stepped to another place: true for a step back, nothing for an address that was typed. */
  readonly steps = new Subject<boolean | undefined>();
  /** The pages of all places have been given up. Tells by which places these have been replaced. */
  readonly restarts = new Subject<Map<Place, Place>>();
  /** A step back was asked for where none leads further back. */
  readonly ends = new Subject<void>();

  /** Where the browser is. It keeps the number with each place, so that it outlives a reload. */
  private depth: number = history.state?.depth ?? 0;
  /** Where a step can lead, by depth. */
  private readonly places = new Map<number, Place>();
  /** The place of the page on show. The browser may be a step ahead of it. */
  shown = this.here;
  private navigationId?: number;
  /** How many places the browser knew when the page on show opened. */
  private length = history.length;

  /** The app itself has asked for a step back that has not ended yet. */
  isStepping = false;
  /** The browser is on its way back to the page on show, which a step was not to leave. */
  private isStaying = false;
  private rest?: ReturnType<typeof setTimeout>;

  get here(): Place {
    return this.places.get(this.depth) ?? this.settle(this.path());
  }

  /** The address to which a step back leads. */
  get previous(): string | undefined {
    return this.places.get(this.depth - 1)?.address;
  }

  /** The last address of a certain kind on the way to the page on show, which may have it itself. */
  newest(isMeant: (address: string) => boolean, place: Place = this.shown): string | undefined {
    if (isMeant(place.address)) return place.address;
    const before = this.places.get(place.depth - 1);
    return before && this.newest(isMeant, before);
  }

  /** The browser is at another place than the page on show, or still on its way back from there. */
  get isElsewhere(): boolean {
    return this.depth !== this.shown.depth;
  }

  /** Ends when the browser is where the page on show is. Answers whether that is still the same one. */
  async whenBack(): Promise<boolean> {
    const { shown } = this;
    await firstValueFrom(timer(0, REST).pipe(filter(() => !this.isElsewhere)));
    return shown === this.shown;
  }

  has(place: Place): boolean {
    return this.places.get(place.depth) === place;
  }

  /** Gives up the pages of all places; a step leads to new ones under the same addresses. */
  restart() {
    const renewed = new Map([...this.places.values()].map((place) => [place, { ...place }]));
    for (const place of renewed.values()) this.places.set(place.depth, place);
    this.restarts.next(renewed);
  }

  override pushState(state: object | null, title: string, path: string, query: string) {
    this.depth++;
    this.dropFrom(this.depth);
    super.pushState({ ...state, depth: this.depth }, title, path, query);
    this.arrive(state, path);
  }

  override replaceState(state: object | null, title: string, path: string, query: string) {
    // the router has refused a step, and would give its place the address of the page on show
    if (this.depth !== this.shown.depth && idOf(state) === this.navigationId) return this.stay();
    super.replaceState({ ...state, depth: this.depth, isAbove: history.state?.isAbove }, title, path, query);
    this.arrive(state, path);
  }

  override back() {
    this.isStepping = true;
    if (!this.isStaying) this.stepBack();
  }

  /** A page that was open in a frame has left steps of its own behind, which lead nowhere. */
  private stepBack(tries = TRIES) {
    if (!tries || this.depth <= 0) return this.ends.next();
    super.back();
    this.askAgain(() => this.stepBack(tries - 1));
  }

  /** A phone that was busy meanwhile has time for the step before it is asked again. */
  private askAgain(step: () => void) {
    clearTimeout(this.rest);
    this.rest = setTimeout(() => (this.rest = setTimeout(step, REST)), 2 * REST);
  }

  /** Takes the steps over from the router, which would follow each a moment later, when the next one may be due. */
  override onPopState() {
    this.keepDepth();
    super.onPopState((event) => event.type === 'popstate' && this.follow(event.state));
    for (const event of ['ionModalWillPresent', 'ionWillOpen', 'input'])
      document.addEventListener(event, () => this.makeRoom());
  }

  /** Below the first page there is no place for the step back that ends what lies above it. */
  private makeRoom() {
    if (this.depth > 0 || this.isStaying || history.state?.isAbove) return;
    history.replaceState({ ...history.state, isAbove: false }, '');
    history.pushState({ ...history.state, isAbove: true }, '');
    this.length = history.length;
  }

  private follow(state: { depth?: number; isAbove?: boolean } | null) {
    if (state?.depth === this.depth && state.isAbove !== undefined && !this.isStaying) {
      // another page may have taken the place of the first one since it got room
      history.replaceState(state, '', this.prepareExternalUrl(this.shown.address));
      if (state.isAbove) return;
      // the browser would skip this place if it got room anew that nobody has touched
      if (this.platform.pressBackAbovePage()) this.stay();
      // whoever steps back where nothing lies above the page leaves the app
      else super.back();
      return;
    }
    // an address typed by hand is the last one; another without a number is older than the app
    const { navigation } = window;
    const isLast = navigation ? !navigation.canGoForward : this.depth > 0 || history.length !== this.length;
    const isTyped = state?.depth === undefined && isLast;
    if (state?.depth === undefined) {
      this.depth += isTyped ? 1 : -1;
      if (isTyped) this.dropFrom(this.depth);
      this.keepDepth();
    } else this.depth = state.depth;

    clearTimeout(this.rest);
    if (this.isStaying) return this.goOnStaying();
    const isBack = this.depth < this.shown.depth;
    // as on a phone, a step back first ends what lies above the page
    if (isBack && !this.isStepping && this.platform.pressBackAbovePage()) return this.stay();
    this.steps.next(isTyped ? undefined : isBack);
  }

  private keepDepth() {
    // a link that nobody has opened yet may hold the end of the sentence in which it stood
    const { href } = location;
    const address = history.state?.navigationId ? href : href.replace(MARKS, '');
    history.replaceState({ ...history.state, depth: this.depth }, '', address);
  }

  private stay() {
    this.isStaying = true;
    this.isStepping = false;
    this.lead();
  }

  /** Leads the browser back to the page on show; when its place has gone, the app follows the browser. */
  private lead(tries = TRIES) {
    const { depth } = this.shown;
    if (!tries || !this.places.has(depth)) {
      this.isStaying = false;
      return this.steps.next(this.depth < depth);
    }
    // the room above the first page has its number
    this.historyGo(depth - this.depth || 1);
    // the browser drops a step when another one comes between
    this.askAgain(() => this.lead(tries - 1));
  }

  /** Whoever steps on meanwhile is led back once he has come to rest. */
  private goOnStaying() {
    if (this.depth !== this.shown.depth || !this.places.has(this.depth)) {
      this.rest = setTimeout(() => this.lead(), REST);
      return;
    }
    this.isStaying = false;
    if (this.isStepping) this.stepBack();
  }

  /** The router opens a page here. */
  private arrive(state: object | null, address: string) {
    // no way within the app leads forwards again
    if (this.isStepping) this.dropFrom(this.depth + 1);
    this.isStepping = this.isStaying = false;
    clearTimeout(this.rest);
    this.navigationId = idOf(state);
    this.length = history.length;
    this.dropForgotten();
    this.shown = this.here.address === address ? this.here : this.settle(address);
  }

  private settle(address: string): Place {
    const place = { depth: this.depth, address };
    this.places.set(this.depth, place);
    return place;
  }

  /** A browser remembers only so many steps, mostly fifty. */
  private dropForgotten() {
    for (const depth of this.places.keys()) if (depth <= this.depth - history.length) this.places.delete(depth);
  }

  private dropFrom(depth: number) {
    for (const known of this.places.keys()) if (known >= depth) this.places.delete(known);
  }
}

const idOf = (state: object | null) => (state as { navigationId?: number } | null)?.navigationId;
