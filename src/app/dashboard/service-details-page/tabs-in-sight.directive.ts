import { Directive, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, fromEvent, map, merge, startWith, switchMap, take } from 'rxjs';

/** So long a row stands still before it counts as at rest. */
const REST = 150;
/** What nobody misses of a name, in pixels. */
const TRACE = 2;

/**
 * Keeps the chosen tab of a long row in sight: something beside the row goes by it. Whoever pushes the row on until
 * another name stands there has chosen that one.
 */
@Directive({ selector: 'ion-segment[appTabsInSight]' })
export class TabsInSightDirective {
  private readonly row: HTMLIonSegmentElement = inject(ElementRef).nativeElement;

  constructor() {
    const rest = fromEvent(this.row, 'scroll').pipe(startWith(undefined), debounceTime(REST), take(1));
    // a finger that only taps cancels nothing
    const swipes = fromEvent(this.row, 'pointercancel').pipe(
      switchMap(() => fromEvent(this.row, 'touchend').pipe(take(1))),
    );
    const pushes = merge(swipes, fromEvent(this.row, 'wheel'));
    merge(pushes.pipe(map(() => true)), fromEvent(window, 'resize').pipe(map(() => false)))
      .pipe(
        switchMap((isPushed) => rest.pipe(map(() => isPushed))),
        takeUntilDestroyed(),
      )
      .subscribe((isPushed) => this.show(isPushed));
  }

  private show(isPushed: boolean) {
    const tabs = [...this.row.querySelectorAll('ion-segment-button')];
    const chosen = tabs.find(({ value }) => value === this.row.value);
    if (!chosen) return;
    const moreSeen = (one: Element, other: Element) => this.shareOf(other) > this.shareOf(one);
    const tab = isPushed ? tabs.reduce((one, other) => (moreSeen(one, other) ? other : one), chosen) : chosen;
    // a tap brings it into sight as a whole
    if (tab !== chosen || this.shareOf(tab) < 1) tab.click();
  }

  /** How much of a tab is in sight. */
  private shareOf(tab: Element): number {
    const [row, { left, right, width }] = [this.row, tab].map((element) => element.getBoundingClientRect());
    return Math.min(1, (Math.min(right, row.right) - Math.max(left, row.left) + TRACE) / width);
  }
}
