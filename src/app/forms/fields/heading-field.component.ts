import { Component } from '@angular/core';
import { FieldType } from '@ngx-formly/core';

/** A title without its brackets, which tell how many rows to fill in. */
export const withoutBrackets = (title: string) => title.replace(/ *\(.*/, '');

/** A section title or a hint between the fields. */
@Component({
  selector: 'app-caption-field',
  template: `
    @if (props['heading'] === 'h2') {
      <h2 class="section-title" [id]="id + '-heading'">
        {{ props['isAnswered'] ? withoutBrackets(props.label!) : props.label }}
      </h2>
    } @else if (props['heading']) {
      <h3 class="part-title" [id]="id + '-heading'">{{ props.label }}</h3>
    } @else {
      <p class="hint">{{ props.label }}</p>
    }
  `,
})
export class HeadingFieldComponent extends FieldType {
  protected readonly withoutBrackets = withoutBrackets;
}
