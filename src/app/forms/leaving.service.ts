import { DOCUMENT, inject, Injectable } from '@angular/core';

/**
 * Tells a field that it was left once the press is over that left it. What a field then shows or hides moves the page,
 * and a press that ends on something else than it began on hits neither.
 */
@Injectable({ providedIn: 'root' })
export class LeavingService {
  /** What was left since the press began; nothing is kept while nobody presses. */
  private left?: EventTarget[];

  constructor() {
    const document = inject(DOCUMENT);
    const end = () => this.endPress();
    document.addEventListener('pointerdown', () => (this.left ??= []), true);
    document.addEventListener('blur', (event) => this.hold(event), true);
    // a press that opens a menu, or another window, may have no end of its own
    for (const name of ['pointerup', 'pointercancel', 'contextmenu']) document.addEventListener(name, end, true);
    document.defaultView!.addEventListener('blur', end);
  }

  private hold(event: Event) {
    if (!this.left) return;
    event.stopImmediatePropagation();
    this.left.push(event.composedPath()[0]);
  }

  private endPress() {
    const { left = [] } = this;
    this.left = undefined;
    for (const element of left) element.dispatchEvent(new FocusEvent('blur'));
  }
}
