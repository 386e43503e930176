import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';

@Component({
  selector: 'app-input-number-field',
  imports: [ReactiveFormsModule, FieldInputDirective],
  template: `
    <div class="velmo-box">
      <input type="tel" dir="ltr" [formControl]="formControl" [appFieldInput]="field" />
    </div>
  `,
})
export class InputNumberFieldComponent extends FieldType<FieldTypeConfig> {}
