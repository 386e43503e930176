import { Component } from '@angular/core';
import { FieldWrapper } from '@ngx-formly/core';

/** Fields below a heading, which tells them from others with the same captions. */
@Component({
  selector: 'app-group',
  template: '<ng-container #fieldComponent />',
  styles: ':host { display: block; }',
  host: { role: 'group', '[attr.aria-labelledby]': "field.fieldGroup?.[0]?.id + '-heading'" },
})
export class GroupWrapper extends FieldWrapper {}
