import { DestroyRef, Directive, inject, Injectable } from '@angular/core';
import { ActivatedRoute, ActivatedRouteSnapshot, Params, Router } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { HistoryService } from './history.service';

/** The query belongs to the page itself, not to the area around it. */
const queryOf = (route: ActivatedRoute | ActivatedRouteSnapshot): Params =>
  route.firstChild ? {} : 'snapshot' in route ? route.snapshot.queryParams : route.queryParams;

/** Opens a page anew when its address asks for something else, be it only in the query. */
@Injectable()
export class PageReuseStrategy extends IonicRouteStrategy {
  override shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot) {
    const [next, shown] = [future, current].map((route) => JSON.stringify(queryOf(route)));
    return super.shouldReuseRoute(future, current) && next === shown;
  }
}

/** A page as the kit keeps it. */
interface View {
  ref: { changeDetectorRef: { reattach(): void } };
}

/** The part of the kit that decides which pages live on behind the one on show. */
interface Stacks {
  views: View[];
  activeView?: View;
  createView(ref: unknown, route: ActivatedRoute): View;
  getExistingView(route: ActivatedRoute): View | undefined;
  insertView(view: View): View[];
}

/**
 * Keeps a page for as long as a step back can lead to it. The kit would drop it as soon as another page opens whose
 * address begins alike, and would take two addresses that differ in their query for one page.
 */
// eslint-disable-next-line @angular-eslint/directive-selector -- it belongs to every outlet
@Directive({ selector: 'ion-router-outlet' })
export class KeptPagesDirective {
  constructor() {
    const router = inject(Router);
    const history = inject(HistoryService);
    const { stackCtrl } = inject(IonRouterOutlet) as unknown as { stackCtrl: Stacks };
    const createView = stackCtrl.createView.bind(stackCtrl);
    const addresses = new WeakMap<View, string>();
    /** The page at each step from the first one to the one on show; they end with their outlet. */
    const trail: View[] = [];
    inject(DestroyRef).onDestroy(() => (trail.length = 0));

    const addressOf = (route: ActivatedRoute) =>
      router.createUrlTree(['.'], { relativeTo: route, queryParams: queryOf(route) }).toString();
    stackCtrl.createView = (ref, route) => {
      const view = createView(ref, route);
      addresses.set(view, addressOf(route));
      return view;
    };
    stackCtrl.getExistingView = (route) => {
      const view = stackCtrl.views.find((kept) => addresses.get(kept) === addressOf(route));
      view?.ref.changeDetectorRef.reattach();
      return view;
    };
    stackCtrl.insertView = (view) => {
      trail.length = history.depth;
      trail.push(view);
      stackCtrl.activeView = view;
      stackCtrl.views = [...new Set(trail.filter(Boolean))];
      // the kit may still change its own list
      return [...stackCtrl.views];
    };
  }
}
