import { Component, contentChild } from '@angular/core';
import { keepNumbersLeftToRight } from '../../common/phone-numbers';
import { FieldInputDirective } from './field-control.directives';

/** Container of an input. Displays the value of a read-only input as text, because an input cannot wrap long values. */
@Component({
  selector: 'app-text-box',
  host: { class: 'velmo-box', '[attr.data-text]': 'input()?.editableText()' },
  template: `
    <ng-content />
    @if (input()?.readonlyText(); as text) {
      <bdi aria-hidden="true">{{ keepLaterNumbersLeftToRight(text) }}</bdi>
    }
  `,
})
export class InputContainerComponent {
  protected readonly input = contentChild(FieldInputDirective);

  /**
   * Keeps the numbers after the first letter of each line readable. Invisible characters before this letter would change
   * the direction of the line.
   */
  protected keepLaterNumbersLeftToRight(text: string): string {
    return text.replace(/\p{L}.*/gu, (lineFromFirstLetter) => keepNumbersLeftToRight(lineFromFirstLetter));
  }
}
