import { Component } from '@angular/core';
import { FieldType } from '@ngx-formly/core';

/** Removes the brackets at the end of a heading, which say how many rows the user must still add. */
export const withoutBrackets = (title: string) => title.replace(/ *\(.*/, '');

/** Heading of a section, or a hint between two form fields. */
@Component({
  selector: 'app-caption-field',
  template: `
    @if (props['heading'] === 'h2') {
      <h2 class="section-title" [id]="id + '-heading'">
        {{ props.label }}
      </h2>
    } @else if (props['heading']) {
      <h3 class="part-title" [id]="id + '-heading'">{{ props.label }}</h3>
    } @else {
      <p class="hint">{{ props.label }}</p>
    }
  `,
})
export class HeadingFieldComponent extends FieldType {}
