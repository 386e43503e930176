import { Component } from '@angular/core';
import { FieldType } from '@ngx-formly/core';

/** A section title or a hint between the fields. */
@Component({
  selector: 'app-caption-field',
  template: `
    @if (props['heading'] === 'h2') {
      <h2 class="section-title" [id]="id + '-heading'">{{ props.label }}</h2>
    } @else if (props['heading']) {
      <h3 class="part-title" [id]="id + '-heading'">{{ props.label }}</h3>
    } @else {
      <p class="hint">{{ props.label }}</p>
    }
  `,
})
export class CaptionFieldComponent extends FieldType {}
