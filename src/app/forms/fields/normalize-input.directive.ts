import { Directive, ElementRef, inject, input } from '@angular/core';
import { DefaultValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { cleanText } from '../../common/input-normalization';

/**
 * Hands on what is typed as it was meant, so that rules and requests see nothing else. The box itself is left alone
 * while somebody is in it, and shows the same once he has left it.
 */
@Directive({
  selector: '[appEntry]',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: NormalizeInputDirective, multi: true }],
  host: { '(blur)': 'showNormalized()', '(change)': 'showNormalized()', '(beforeinput)': 'onBeforeInput($event)' },
})
export class NormalizeInputDirective extends DefaultValueAccessor {
  private readonly element: HTMLInputElement | HTMLTextAreaElement = inject(ElementRef).nativeElement;

  /** What a text means. */
  readonly normalize = input<(text: string) => unknown>(cleanText);

  /** The text that took the place of what was typed. */
  private normalizedText?: string;
  /** Nothing has been typed since, or all of it is undone. */
  private isUndone = false;

  override registerOnChange(onChange: (value: unknown) => object) {
    super.registerOnChange((text: string) => onChange(this.normalize()(text)));
  }

  /** A value that only comes back, as from a page that fills in something else, changes nothing under the cursor. */
  override writeValue(value: unknown) {
    if (value !== this.normalize()(this.element.value)) super.writeValue(value);
  }

  /** Also a value that the page has filled in is taken as it was meant, once somebody was there. */
  protected showNormalized() {
    const { element } = this;
    const { value } = element;
    // he has pressed Enter, or looks into another window
    if (element === document.activeElement) return;
    super.writeValue(this.normalize()(value));
    if (element.value === value) return;
    this.onChange(element.value);
    this.normalizedText = element.value;
    this.isUndone = true;
  }

  /** A browser that undoes what was typed before the text was tidied writes it a second time. */
  protected onBeforeInput(event: InputEvent) {
    const isUndo = event.inputType === 'historyUndo';
    if (isUndo && this.isUndone && this.element.value === this.normalizedText) event.preventDefault();
    this.isUndone = isUndo;
  }
}
