import {
  AfterContentChecked,
  ApplicationRef,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  input,
  output,
} from '@angular/core';

/**
 * Emits the value of an input or select only when the user leaves it, so that an incomplete value does not affect other
 * fields.
 */
@Directive({
  selector: '[appHeld]',
  exportAs: 'appHeld',
  host: {
    '(input)': 'hasUnsentChange = element.value !== value()',
    '(blur)': 'emitChangedValue()',
    '(keydown)': 'emitValueOnTabOrEnter($event)',
  },
})
export class CommitOnBlurDirective implements AfterContentChecked {
  private readonly app = inject(ApplicationRef);
  protected readonly element: HTMLInputElement | HTMLSelectElement = inject(ElementRef).nativeElement;

  readonly value = input.required<string>({ alias: 'appHeld' });
  readonly committed = output<string>();
  /** Whether the user has changed the value, but the new value is not emitted yet. */
  hasUnsentChange = false;

  constructor() {
    // Voice control and other assistive tools can click another element without a `blur` event on this control.
    const onDocumentClick = ({ target }: Event) => {
      if (target !== this.element) this.emitChangedValue();
    };
    document.addEventListener('click', onDocumentClick, true);
    inject(DestroyRef).onDestroy(() => document.removeEventListener('click', onDocumentClick, true));
  }

  ngAfterContentChecked() {
    const isOutdated = !this.hasUnsentChange && this.element.value !== this.value();
    if (isOutdated) this.element.value = this.value();
  }

  /** Emits the value before the Tab key moves the focus, so that Tab can reach a field that this value enables. */
  protected emitValueOnTabOrEnter({ key }: KeyboardEvent) {
    const leavesControl = key === 'Tab' || key === 'Enter';
    if (!this.hasUnsentChange || !leavesControl) return;
    this.emitChangedValue();
    this.app.tick();
  }

  /** Emits the value of the input or select if the user has changed it. */
  emitChangedValue() {
    if (!this.hasUnsentChange) return;
    this.hasUnsentChange = false;
    this.committed.emit(this.element.value);
  }
}
