import { Directive, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { HistoryService } from './history.service';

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
    /** The page at each step from the first one to the one on show. */
    const trail: View[] = [];

    // the query belongs to the page itself, not to the area around it
    const addressOf = (route: ActivatedRoute) => {
      const queryParams = route.firstChild ? {} : route.snapshot.queryParams;
      return router.createUrlTree(['.'], { relativeTo: route, queryParams }).toString();
    };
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
      trail.length = history.nextDepth;
      trail.push(view);
      stackCtrl.activeView = view;
      stackCtrl.views = [...new Set(trail.filter(Boolean))];
      // the kit may still change its own list
      return [...stackCtrl.views];
    };
  }
}
