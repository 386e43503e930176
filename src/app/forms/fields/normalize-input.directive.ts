import { Directive, ElementRef, inject, input } from '@angular/core';
import { DefaultValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { cleanText, toSingleLine } from '../../common/input-normalization';

/**
 * Cleans the text that the user types, for example its digits and spaces. The form control gets the clean text at once,
 * but the input shows it only when the user leaves it.
 */
@Directive({
  selector: '[appEntry]',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: NormalizeInputDirective, multi: true }],
  host: { '(change)': 'acceptChange()', '(blur)': 'showCleanText()' },
})
export class NormalizeInputDirective extends DefaultValueAccessor {
  private readonly element: HTMLInputElement | HTMLTextAreaElement = inject(ElementRef).nativeElement;

  /** Converts the typed text to the value of the form control. */
  readonly normalize = input<(text: string) => unknown>(cleanText);

  override registerOnChange(onChange: (value: unknown) => object) {
    super.registerOnChange((text: string) => onChange(this.normalize()(text)));
  }

  /** Writes only a new value into the input, because the text must not change while the user types. */
  override writeValue(value: unknown) {
    const isNewValue = value !== this.normalize()(this.element.value);
    if (isNewValue) super.writeValue(this.toVisibleText(value));
  }

  /** Replaces the line breaks of a stored text by spaces, because an `<input>` removes them: "Villa 12Street 7". */
  private toVisibleText(value: unknown) {
    const hasSingleLine = this.element.localName === 'input';
    return hasSingleLine && typeof value === 'string' ? toSingleLine(value) : value;
  }

  /** Some autofill tools dispatch only a `change` event, and no `input` event. */
  protected acceptChange() {
    this.onChange(this.element.value);
    this.showCleanText();
  }

  /** Shows the clean text in the input after the user has left it. */
  protected showCleanText() {
    // After the Enter key or a switch to another app, the user can continue to type.
    const canContinueTyping = this.element === document.activeElement;
    if (!canContinueTyping) super.writeValue(this.normalize()(this.element.value));
  }
}
