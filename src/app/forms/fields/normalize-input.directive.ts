import { Directive, ElementRef, inject, input } from '@angular/core';
import { DefaultValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { cleanText } from '../../common/input-normalization';

/**
 * Normalizes the text that the user types, for example its digits and spaces. The form control gets the normalized text
 * at once, but the input shows it only on blur.
 */
@Directive({
  selector: '[appEntry]',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: NormalizeInputDirective, multi: true }],
  host: {
    '(blur)': 'showNormalizedText()',
    '(change)': 'showNormalizedText()',
    '(beforeinput)': 'preventUndoAfterNormalization($event)',
  },
})
export class NormalizeInputDirective extends DefaultValueAccessor {
  private readonly element: HTMLInputElement | HTMLTextAreaElement = inject(ElementRef).nativeElement;

  /** Converts the typed text to the value of the form control. */
  readonly normalize = input<(text: string) => unknown>(cleanText);

  /** The normalized text that has replaced the typed text in the input. */
  private normalizedText?: string;
  /** Whether the user has typed nothing since the text was normalized. An undo does not count as typing. */
  private hasNoNewInput = false;

  override registerOnChange(onChange: (value: unknown) => object) {
    super.registerOnChange((text: string) => onChange(this.normalize()(text)));
  }

  /**
   * Writes only a new value into the input, because writing the same value would move the cursor while the user types.
   */
  override writeValue(value: unknown) {
    const isNewValue = value !== this.normalize()(this.element.value);
    if (isNewValue) super.writeValue(value);
  }

  /** Shows the normalized text when the user leaves the input. */
  protected showNormalizedText() {
    const { element } = this;
    // If the input still has the focus, the user has only pressed Enter or switched to another window, and can continue
    // to type.
    const hasFocus = element === document.activeElement;
    if (hasFocus) return;

    const typedText = element.value;
    super.writeValue(this.normalize()(typedText));
    const isUnchanged = element.value === typedText;
    if (isUnchanged) return;
    this.onChange(element.value);
    // preventUndoAfterNormalization() uses these properties to detect that the user undoes the normalization.
    this.normalizedText = element.value;
    this.hasNoNewInput = true;
  }

  /**
   * Prevents an undo directly after the text was normalized, because browsers would insert the typed text a second
   * time.
   */
  protected preventUndoAfterNormalization(event: InputEvent) {
    const isUndo = event.inputType === 'historyUndo';
    const wouldDuplicateText = isUndo && this.hasNoNewInput && this.element.value === this.normalizedText;
    if (wouldDuplicateText) event.preventDefault();
    this.hasNoNewInput = isUndo;
  }
}
