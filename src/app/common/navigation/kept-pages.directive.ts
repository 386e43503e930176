import { Directive, ElementRef, inject, Injectable, Type } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, ActivatedRouteSnapshot, Router } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { AppLocation, Place } from './app-location';
import { BegunForms } from './begun-forms';
import { RETURN, STEP } from './history.service';
import { ReadingPlaces } from './reading-places';

/** Opens a page anew in another place, and when its address asks for something else, be it only in the query. */
@Injectable()
export class PageReuseStrategy extends IonicRouteStrategy {
  private readonly location = inject(AppLocation);

  override shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot) {
    if (!super.shouldReuseRoute(future, current)) return false;
    // what stands around the page stays, whatever the page does
    if (future.firstChild || current.firstChild) return true;
    const [next, shown] = [future, current].map(({ queryParams }) => JSON.stringify(queryParams));
    return next === shown && this.location.here === this.location.shown;
  }
}

/** A page as the kit keeps it. */
interface View {
  ref: {
    destroy(): void;
    changeDetectorRef: { detach(): void; reattach(): void; detectChanges(): void };
  };
  element: HTMLElement;
  /** The tab to which it belongs. */
  stackId?: string;
  url: string;
  unlistenEvents(): void;
}

/** The part of the kit that keeps pages and lets one take the place of another. */
interface Stacks {
  views: View[];
  activeView?: View;
  createView(ref: unknown, route: ActivatedRoute): View;
  getExistingView(route: ActivatedRoute): View | undefined;
  setActive(view: View): Promise<unknown>;
  transition(entering: View, leaving: View | undefined, animation?: 'forward' | 'back'): Promise<unknown>;
}

/**
 * Keeps each page at its place on the person's way, for as long as a step can lead there. The kit goes by addresses:
 * it would take two forms of one kind for one page, and drop a page when another opens whose address begins alike.
 */
// eslint-disable-next-line @angular-eslint/directive-selector -- it belongs to every outlet
@Directive({ selector: 'ion-router-outlet' })
export class KeptPagesDirective {
  private readonly router = inject(Router);
  private readonly location = inject(AppLocation);
  private readonly navigation = inject(NavController);
  private readonly begunForms = inject(BegunForms);
  private readonly readingPlaces = inject(ReadingPlaces);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** The outlet of the area in which this one stands. */
  private readonly outer = inject(KeptPagesDirective, { optional: true, skipSelf: true });
  private readonly stacks = (inject(IonRouterOutlet) as unknown as { stackCtrl: Stacks }).stackCtrl;

  /** What stands around pages, such as the tab bar, belongs to no place. */
  private readonly pages = new Map<Place | Type<unknown>, View>();
  private opening!: Place | Type<unknown>;
  /** What the person sees; further steps may have been taken already. */
  private onShow?: View;
  private changing: Promise<unknown> = Promise.resolve();

  constructor() {
    const { stacks } = this;
    const createView = stacks.createView.bind(stacks);
    stacks.createView = (ref, route) => Object.assign(createView(ref, route), { url: this.location.shown.address });
    stacks.getExistingView = (route) => this.find(route);
    stacks.setActive = (view) => this.show(view);
    this.location.restarts.pipe(takeUntilDestroyed()).subscribe((renewed) => this.restart(renewed));
  }

  private whose({ element }: View) {
    return this.begunForms.whose(element);
  }

  /** No step leads to a former page any more, but to what a visitor has left. */
  private restart(renewed: Map<Place, Place>) {
    for (const [place, view] of [...this.pages]) {
      const whose = this.whose(view);
      if (!whose) this.pages.delete(place);
      if (!whose || typeof place === 'function') continue;
      // whatever becomes of the account now, what waits is to stay as it is
      if (view === this.onShow) view.element.dispatchEvent(new CustomEvent('ionViewWillLeave'));
      const now = renewed.get(place);
      if (whose !== 'visitor' || !now) continue;
      this.pages.delete(place);
      this.pages.set(now, view);
    }
    this.tidy();
  }

  private find(route: ActivatedRoute): View | undefined {
    for (const [place, view] of this.pages)
      if (typeof place !== 'function' && !this.location.has(place) && [undefined, 'visitor'].includes(this.whose(view)))
        this.pages.delete(place);
    const { shown } = this.location;
    this.opening = route.firstChild ? (route.component as Type<unknown>) : shown;
    const own = this.pages.get(this.opening);
    // a step leads to whatever has been begun at its place
    if (this.opening !== shown || (own && this.whose(own))) return own;
    const alike = [...this.pages.values()].reverse().filter(({ url }) => url === shown.address);
    const isReturn = this.router.getCurrentNavigation()?.extras.info === RETURN;
    const untouched = isReturn && alike.find((view) => !this.whose(view));
    return alike.find((view) => this.whose(view) === 'own') ?? own ?? (untouched || undefined);
  }

  private async show(view: View) {
    const { stacks } = this;
    const { direction, animation } = this.navigation.consumeTransition();
    const whose = this.whose(view);
    const { info } = { ...this.router.getCurrentNavigation()?.extras };
    this.begunForms.meet(view.element, info === STEP || info === RETURN);
    // whoever comes upon what somebody else has left sees first whose name it bears now
    if (whose === 'visitor') this.readingPlaces.forget(view.element);
    // what somebody has begun stands in one place only
    if (whose) for (const [place, known] of this.pages) if (known === view) this.pages.delete(place);
    this.pages.set(this.opening, view);
    stacks.activeView = view;
    view.ref.changeDetectorRef.reattach();
    if (!stacks.views.includes(view)) {
      stacks.views.push(view);
      view.element.classList.add('ion-page', 'ion-page-invisible');
      view.ref.changeDetectorRef.detectChanges();
    }
    // a second tap on the page that is leaving is no step of its own
    for (const { element } of stacks.views) element.inert = element !== view.element;

    // in an area that comes back with another page, the last one has been left already
    const isUnseen = !!this.outer && !this.outer.onShow?.element.contains(this.element);
    let tabSwitch = false;
    await (this.changing = this.changing.then(() => {
      const { onShow, stacks } = this;
      const { activeView } = stacks;
      if (!activeView || activeView === onShow) return undefined;
      this.onShow = activeView;
      tabSwitch = activeView.stackId !== onShow?.stackId;
      if (isUnseen) this.tidy();
      return stacks.transition(
        activeView,
        isUnseen ? undefined : onShow,
        tabSwitch || isUnseen ? undefined : animation,
      );
    }));
    await new Promise(requestAnimationFrame);
    this.tidy();
    return { enteringView: this.onShow, direction, animation, tabSwitch };
  }

  /** Hides the pages that are not on show, and ends those to which no step leads any more. */
  private tidy() {
    const { stacks, onShow } = this;
    const open = [onShow, stacks.activeView];
    const kept = new Set([...this.pages.values(), ...open]);
    for (const { ref, unlistenEvents } of stacks.views.filter((view) => !kept.has(view))) {
      ref.destroy();
      unlistenEvents();
    }
    stacks.views = stacks.views.filter((view) => kept.has(view));
    for (const { ref, element } of stacks.views.filter((view) => !open.includes(view))) {
      element.setAttribute('aria-hidden', 'true');
      element.classList.add('ion-page-hidden');
      ref.changeDetectorRef.detach();
    }
  }
}
