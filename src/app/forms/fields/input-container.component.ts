import { Component, contentChild } from '@angular/core';
import { PlainTextDirective } from '../../common/page/plain-text.directive';
import { FieldInputDirective } from './field-control.directives';

/** Container of an input. Displays the value of a read-only input as text, because an input cannot wrap long values. */
@Component({
  selector: 'app-text-box',
  imports: [PlainTextDirective],
  host: { class: 'velmo-box', '[attr.data-text]': 'input()?.editableText()' },
  template: `
    <ng-content />
    @if (input()?.readonlyText(); as text) {
      <bdi aria-hidden="true" [appPlainText]="text"></bdi>
    }
  `,
})
export class InputContainerComponent {
  protected readonly input = contentChild(FieldInputDirective);
}
