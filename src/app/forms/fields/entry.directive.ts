import { Directive, ElementRef, inject, input } from '@angular/core';
import { DefaultValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { clean } from '../../common/entries';

/**
 * Hands on what is typed as it was meant, so that rules and requests see nothing else. The box itself is left alone
 * while somebody types in it, and shows the same once he is done.
 */
@Directive({
  selector: '[appEntry]',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: EntryDirective, multi: true }],
  host: { '(blur)': 'show()', '(change)': 'show()' },
})
export class EntryDirective extends DefaultValueAccessor {
  private readonly box: HTMLInputElement | HTMLTextAreaElement = inject(ElementRef).nativeElement;

  /** What a text means. */
  readonly meaning = input<(text: string) => unknown>(clean);

  override registerOnChange(enter: (value: unknown) => object) {
    super.registerOnChange((text: string) => enter(this.meaning()(text)));
  }

  /** A value that only comes back, as from a page that fills in something else, changes nothing under the cursor. */
  override writeValue(value: unknown) {
    if (value !== this.meaning()(this.box.value)) super.writeValue(value);
  }

  /** Also a value that the page has filled in is taken as it was meant, once somebody was there. */
  protected show() {
    const { value } = this.box;
    super.writeValue(this.meaning()(value));
    if (this.box.value !== value) this.onChange(this.box.value);
  }
}
