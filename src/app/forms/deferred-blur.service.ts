import { DOCUMENT, inject, Injectable } from '@angular/core';

/**
 * Tells a field that it was left, once that is true. Browsers tell it also when the person only looks into another
 * window or app: he is still in the field then, and goes on where he was.
 *
 * Whoever leaves it by a press is waited for until the press is over. What a field then shows or hides moves the page,
 * and a press that ends on something else than it began on hits neither.
 */
@Injectable({ providedIn: 'root' })
export class DeferredBlurService {
  private readonly document = inject(DOCUMENT);

  private isPointerDown = false;
  /** The fields that have not been told yet. */
  private readonly deferredTargets = new Set<EventTarget>();

  constructor() {
    const { document } = this;
    const listen = <K extends keyof DocumentEventMap>(name: K, handler: (event: DocumentEventMap[K]) => void) =>
      document.addEventListener(name, handler, true);
    listen('blur', (event) => this.deferBlur(event));
    // whoever was not told that somebody left need not hear that he is back
    listen(
      'focus',
      (event) => this.deferredTargets.delete(event.composedPath()[0]) && event.stopImmediatePropagation(),
    );
    listen('pointerdown', () => (this.isPointerDown = true));
    // a press that opens a menu, or another window, may have no end of its own
    for (const name of ['pointerup', 'pointercancel', 'contextmenu', 'keydown'] as const)
      listen(name, () => this.onPointerEnd());
    document.defaultView!.addEventListener('blur', () => this.onPointerEnd());
    // whoever comes back may be in another field at once
    document.defaultView!.addEventListener('focus', () => this.isPointerDown || this.dispatchBlurs());

    // some tools that fill in forms tell a field only that it has changed; browsers say that also of what the app wrote
    listen(
      'change',
      ({ isTrusted, target }) => isTrusted || target!.dispatchEvent(new Event('input', { bubbles: true })),
    );
  }

  private deferBlur(event: Event) {
    const [field] = event.composedPath();
    if (!this.isPointerDown && field !== this.document.activeElement) return void this.deferredTargets.delete(field);
    event.stopImmediatePropagation();
    this.deferredTargets.add(field);
  }

  private onPointerEnd() {
    this.isPointerDown = false;
    this.dispatchBlurs();
  }

  private dispatchBlurs() {
    for (const field of this.deferredTargets) {
      if (field === this.document.activeElement) continue;
      this.deferredTargets.delete(field);
      field.dispatchEvent(new FocusEvent('blur'));
    }
  }
}
