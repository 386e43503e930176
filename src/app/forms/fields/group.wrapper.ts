import { Component } from '@angular/core';
import { FieldWrapper } from '@ngx-formly/core';

/**
 * Wraps the fields of a section in a group that is labelled by its heading. Screen reader users can then distinguish
 * fields with the same label.
 */
@Component({
  selector: 'app-group',
  template: '<ng-container #fieldComponent />',
  styles: ':host { display: block; }',
  host: { role: 'group', '[attr.aria-labelledby]': "field.fieldGroup?.[0]?.id + '-heading'" },
})
export class GroupWrapper extends FieldWrapper {}
