import { Component } from '@angular/core';
import { FieldWrapper } from '@ngx-formly/core';

/**
 * Wraps the fields of a section in a group with the heading as its label, so that screen readers announce which section
 * a field belongs to.
 */
@Component({
  selector: 'app-group',
  template: '<ng-container #fieldComponent />',
  styles: ':host { display: block; }',
  host: { role: 'group', '[attr.aria-labelledby]': "field.fieldGroup?.[0]?.id + '-heading'" },
})
export class GroupWrapper extends FieldWrapper {}
