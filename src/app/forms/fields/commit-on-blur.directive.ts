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
 * Shows in a box what its field holds. What somebody enters there counts once he leaves it: a day that is half typed, or a
 * choice that the arrows only pass, changes nothing else. What depends on it is open before Tab moves on.
 */
@Directive({
  selector: '[appHeld]',
  exportAs: 'appHeld',
  host: {
    '(input)': 'isPending = element.value !== value()',
    '(blur)': 'commit()',
    '(keydown)': 'onKeydown($event)',
  },
})
export class CommitOnBlurDirective implements AfterContentChecked {
  private readonly app = inject(ApplicationRef);
  protected readonly element: HTMLInputElement | HTMLSelectElement = inject(ElementRef).nativeElement;

  readonly value = input.required<string>({ alias: 'appHeld' });
  readonly committed = output<string>();
  /** Something has been entered that does not count yet. */
  isPending = false;

  constructor() {
    // who presses a button by his voice, or by a tool, leaves no box
    const onDocumentClick = ({ target }: Event) => target !== this.element && this.commit();
    document.addEventListener('click', onDocumentClick, true);
    inject(DestroyRef).onDestroy(() => document.removeEventListener('click', onDocumentClick, true));
  }

  ngAfterContentChecked() {
    if (!this.isPending && this.element.value !== this.value()) this.element.value = this.value();
  }

  protected onKeydown({ key }: KeyboardEvent) {
    if (!this.isPending || !(key === 'Tab' || key === 'Enter')) return;
    this.commit();
    this.app.tick();
  }

  commit() {
    if (!this.isPending) return;
    this.isPending = false;
    this.committed.emit(this.element.value);
  }
}
