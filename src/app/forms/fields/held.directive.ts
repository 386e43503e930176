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
    '(input)': 'isOpen = box.value !== held()',
    '(blur)': 'end()',
    '(keydown)': 'press($event)',
  },
})
export class HeldDirective implements AfterContentChecked {
  private readonly app = inject(ApplicationRef);
  protected readonly box: HTMLInputElement | HTMLSelectElement = inject(ElementRef).nativeElement;

  readonly held = input.required<string>({ alias: 'appHeld' });
  readonly entered = output<string>();
  /** Something has been entered that does not count yet. */
  isOpen = false;

  constructor() {
    // who presses a button by his voice, or by a tool, leaves no box
    const leave = ({ target }: Event) => target !== this.box && this.end();
    document.addEventListener('click', leave, true);
    inject(DestroyRef).onDestroy(() => document.removeEventListener('click', leave, true));
  }

  ngAfterContentChecked() {
    if (!this.isOpen && this.box.value !== this.held()) this.box.value = this.held();
  }

  protected press({ key }: KeyboardEvent) {
    if (!this.isOpen || !(key === 'Tab' || key === 'Enter')) return;
    this.end();
    this.app.tick();
  }

  end() {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.entered.emit(this.box.value);
  }
}
