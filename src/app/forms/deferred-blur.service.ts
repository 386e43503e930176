import { DOCUMENT, inject, Injectable } from '@angular/core';

/**
 * Delays `blur` events until the user has really left a field.
 *
 * Browsers also send `blur` when the user switches to another browser tab or app. These events are dropped if the user
 * comes back to the same field.
 *
 * When a tap moves the focus, `blur` waits until the tap ends. Otherwise a validation error could appear during the tap
 * and move the tapped button away.
 */
@Injectable({ providedIn: 'root' })
export class DeferredBlurService {
  private readonly document = inject(DOCUMENT);

  private isPointerDown = false;
  /** The fields whose `blur` event is still delayed. */
  private readonly deferredTargets = new Set<EventTarget>();

  constructor() {
    const window = this.document.defaultView!;
    this.listen('blur', (event) => this.onBlur(event));
    this.listen('focus', (event) => this.onFocus(event));
    this.listen('pointerdown', () => (this.isPointerDown = true));
    // A tap can also end without `pointerup`, for example when it opens a context menu.
    for (const name of ['pointerup', 'pointercancel', 'contextmenu', 'keydown'] as const)
      this.listen(name, () => this.onPointerEnd());
    window.addEventListener('blur', () => this.onPointerEnd());
    window.addEventListener('focus', () => this.onWindowFocus());
    this.listen('change', (event) => this.onChange(event));
  }

  /** Listens in the capture phase, so that this service can stop an event before the field receives it. */
  private listen<K extends keyof DocumentEventMap>(name: K, handler: (event: DocumentEventMap[K]) => void) {
    this.document.addEventListener(name, handler, true);
  }

  /** Stops a `blur` event that comes too early. dispatchDeferredBlurs() sends it again later. */
  private onBlur(event: Event) {
    const [field] = event.composedPath();
    // The field keeps the focus if the user has only switched to another browser tab or app.
    const hasFocus = field === this.document.activeElement;
    const shouldDefer = this.isPointerDown || hasFocus;
    if (shouldDefer) {
      event.stopImmediatePropagation();
      this.deferredTargets.add(field);
    } else {
      this.deferredTargets.delete(field);
    }
  }

  /**
   * Stops the `focus` event of a field whose `blur` event is still delayed, because the field does not know that it has
   * lost the focus.
   */
  private onFocus(event: Event) {
    const [field] = event.composedPath();
    const hadDeferredBlur = this.deferredTargets.delete(field);
    if (hadDeferredBlur) event.stopImmediatePropagation();
  }

  private onPointerEnd() {
    this.isPointerDown = false;
    this.dispatchDeferredBlurs();
  }

  /**
   * Dispatches the delayed `blur` events when the user returns to the browser window. If they return with a tap, the
   * events wait for the end of the tap.
   */
  private onWindowFocus() {
    if (!this.isPointerDown) this.dispatchDeferredBlurs();
  }

  /** Dispatches the `input` event that some autofill tools leave out. They only dispatch `change`. */
  private onChange({ isTrusted, target }: Event) {
    if (!isTrusted) target!.dispatchEvent(new Event('input', { bubbles: true }));
  }

  /** Sends the delayed `blur` events of all fields that no longer have the focus. */
  private dispatchDeferredBlurs() {
    for (const field of this.deferredTargets) {
      const hasFocus = field === this.document.activeElement;
      if (hasFocus) continue;
      this.deferredTargets.delete(field);
      field.dispatchEvent(new FocusEvent('blur'));
    }
  }
}
