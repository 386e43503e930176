import { HashLocationStrategy, LocationChangeListener } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { PlatformService } from '../device/platform.service';

/** The browser's history; addresses stand after "#". */
@Injectable({ providedIn: 'root' })
export class AppLocation extends HashLocationStrategy {
  private readonly platform = inject(PlatformService);

  /** How many steps back lead to the first page. The browser keeps it with each page, so that it outlives a reload. */
  depth: number = history.state?.depth ?? 0;
  private stepsBack = false;

  override pushState(state: object | null, title: string, path: string, query: string) {
    super.pushState({ ...state, depth: ++this.depth }, title, path, query);
  }

  override replaceState(state: object | null, title: string, path: string, query: string) {
    super.replaceState({ ...state, depth: this.depth }, title, path, query);
  }

  override back() {
    this.stepsBack = true;
    super.back();
  }

  override onPopState(listener: LocationChangeListener) {
    super.onPopState((event) => event.type === 'popstate' && this.follows(event.state) && listener(event));
  }

  /** A step back that the person takes in the browser first ends what lies above the page, as on a phone. */
  private follows(state: { depth?: number } | null): boolean {
    // an address typed by hand is a step like any other
    const depth = state?.depth ?? this.depth + 1;
    const back = this.depth - depth;
    const isHeld = back > 0 && !this.stepsBack && this.platform.pressBackAbovePage();
    this.stepsBack = false;
    if (isHeld) this.historyGo(back);
    if (isHeld || !back) return false;
    this.depth = depth;
    history.replaceState({ ...state, depth }, '');
    return true;
  }
}
