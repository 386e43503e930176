import { DOCUMENT, inject, Injectable } from '@angular/core';

/**
 * Delays the `blur` event of a field until the user has really left the field. Browsers also send `blur` when the user
 * switches to another browser tab. During a tap, a new validation error could move the tapped button away.
 */
@Injectable({ providedIn: 'root' })
export class DeferredBlurService {
  private readonly document = inject(DOCUMENT);

  private isPointerDown = false;
  /** The fields whose `blur` event is still delayed. */
  private readonly fieldsWithDelayedBlur = new Set<EventTarget>();

  constructor() {
    const window = this.document.defaultView!;
    this.listen('blur', (event) => this.delayBlurEventIfNeeded(event));
    this.listen('focus', (event) => this.stopFocusEventOfFieldWithDelayedBlur(event));
    this.listen('pointerdown', () => (this.isPointerDown = true));
    // A tap can also end without `pointerup`, for example when it opens a context menu.
    for (const name of ['pointerup', 'pointercancel', 'contextmenu', 'keydown'] as const)
      this.listen(name, () => this.dispatchDelayedBlurEventsAfterTap());
    window.addEventListener('blur', () => this.dispatchDelayedBlurEventsAfterTap());
    window.addEventListener('focus', () => this.dispatchDelayedBlurEventsOnWindowFocus());
    this.listen('change', (event) => this.dispatchMissingInputEventAfterAutofill(event));
  }

  /** Listens in the capture phase, so that this service can stop an event before the field receives it. */
  private listen<K extends keyof DocumentEventMap>(name: K, handler: (event: DocumentEventMap[K]) => void) {
    this.document.addEventListener(name, handler, true);
  }

  /** Delays the `blur` event of a field until the user has really left the field. */
  private delayBlurEventIfNeeded(event: Event) {
    const [field] = event.composedPath();
    // The field keeps the focus if the user has only switched to another browser tab or app.
    const hasFocus = field === this.document.activeElement;
    const shouldDefer = this.isPointerDown || hasFocus;
    if (shouldDefer) {
      event.stopImmediatePropagation();
      this.fieldsWithDelayedBlur.add(field);
    } else {
      this.fieldsWithDelayedBlur.delete(field);
    }
  }

  /**
   * Stops the `focus` event of a field if its `blur` event is still delayed, because for the field the focus has not
   * changed.
   */
  private stopFocusEventOfFieldWithDelayedBlur(event: Event) {
    const [field] = event.composedPath();
    const hadDeferredBlur = this.fieldsWithDelayedBlur.delete(field);
    if (hadDeferredBlur) event.stopImmediatePropagation();
  }

  private dispatchDelayedBlurEventsAfterTap() {
    this.isPointerDown = false;
    this.dispatchDelayedBlurEvents();
  }

  /**
   * Dispatches the delayed `blur` events when the user returns to the browser window. If they return with a tap, the
   * events wait for the end of the tap.
   */
  private dispatchDelayedBlurEventsOnWindowFocus() {
    if (!this.isPointerDown) this.dispatchDelayedBlurEvents();
  }

  /** Dispatches an `input` event after autofill, because some autofill tools dispatch only `change`. */
  private dispatchMissingInputEventAfterAutofill({ isTrusted, target }: Event) {
    if (!isTrusted) target!.dispatchEvent(new Event('input', { bubbles: true }));
  }

  /** Dispatches the delayed `blur` events of all fields that no longer have the focus. */
  private dispatchDelayedBlurEvents() {
    for (const field of this.fieldsWithDelayedBlur) {
      const hasFocus = field === this.document.activeElement;
      if (hasFocus) continue;
      this.fieldsWithDelayedBlur.delete(field);
      field.dispatchEvent(new FocusEvent('blur'));
    }
  }
}
