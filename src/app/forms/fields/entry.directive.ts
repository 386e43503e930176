import { Directive, ElementRef, inject, input } from '@angular/core';
import { DefaultValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { clean } from '../../common/entries';

/**
 * Hands on what is typed as it was meant, so that rules and requests see nothing else. The box itself is left alone
 * while somebody is in it, and shows the same once he has left it.
 */
@Directive({
  selector: '[appEntry]',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: EntryDirective, multi: true }],
  host: { '(blur)': 'show()', '(change)': 'show()', '(beforeinput)': 'guardUndo($event)' },
})
export class EntryDirective extends DefaultValueAccessor {
  private readonly box: HTMLInputElement | HTMLTextAreaElement = inject(ElementRef).nativeElement;

  /** What a text means. */
  readonly meaning = input<(text: string) => unknown>(clean);

  /** The text that took the place of what was typed. */
  private tidied?: string;
  /** Nothing has been typed since, or all of it is undone. */
  private isUndone = false;

  override registerOnChange(enter: (value: unknown) => object) {
    super.registerOnChange((text: string) => enter(this.meaning()(text)));
  }

  /** A value that only comes back, as from a page that fills in something else, changes nothing under the cursor. */
  override writeValue(value: unknown) {
    if (value !== this.meaning()(this.box.value)) super.writeValue(value);
  }

  /** Also a value that the page has filled in is taken as it was meant, once somebody was there. */
  protected show() {
    const { box } = this;
    const { value } = box;
    // he has pressed Enter, or looks into another window
    if (box === document.activeElement) return;
    super.writeValue(this.meaning()(value));
    if (box.value === value) return;
    this.onChange(box.value);
    this.tidied = box.value;
    this.isUndone = true;
  }

  /** A browser that undoes what was typed before the text was tidied writes it a second time. */
  protected guardUndo(event: InputEvent) {
    const isUndo = event.inputType === 'historyUndo';
    if (isUndo && this.isUndone && this.box.value === this.tidied) event.preventDefault();
    this.isUndone = isUndo;
  }
}
