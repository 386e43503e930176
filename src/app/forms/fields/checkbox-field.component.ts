/*
 * Form field for a checkbox whose label and required marker are part of the clickable area. When
 * the box changes, an optional `onChange` callback from the props receives the control's value.
 */
import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective, getRequiredMarker } from './field-control.directives';

@Component({
  selector: 'app-checkbox-field',
  imports: [FieldInputDirective, ReactiveFormsModule],
  template: `
    <label class="velmo-choice">
      <input
        type="checkbox"
        [formControl]="formControl"
        [appFieldInput]="field"
        (change)="props['onChange']?.({ value: formControl.value })"
      />
      <span
        >{{ props.label }}<span class="velmo-star" aria-hidden="true">{{ getRequiredMarker(field) }}</span></span
      >
    </label>
  `,
})
export class CheckboxFieldComponent extends FieldType<FieldTypeConfig> {
  /**
   * Exposed for the template, which cannot call imported functions directly.
   */
  protected readonly getRequiredMarker = getRequiredMarker;
}
