import { Component, contentChild } from '@angular/core';
import { directionOf } from '../../common/direction';
import { FieldInputDirective } from './field-control.directives';

/** The box around an input. An input cuts a long text, so one that can only be read stands over it and wraps. */
@Component({
  selector: 'app-text-box',
  host: { class: 'velmo-box', '[attr.data-text]': 'input()?.typedText()' },
  template: `
    <ng-content />
    @if (input()?.readText(); as text) {
      <bdi aria-hidden="true" [dir]="directionOf(text)">{{ text }}</bdi>
    }
  `,
})
export class TextBoxComponent {
  protected readonly directionOf = directionOf;
  protected readonly input = contentChild(FieldInputDirective);
}
