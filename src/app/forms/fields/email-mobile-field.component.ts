import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';

@Component({
  selector: 'app-email-mobile-field',
  imports: [ReactiveFormsModule, FieldInputDirective],
  template: `
    <div class="velmo-box">
      <input
        type="text"
        inputmode="email"
        autocapitalize="off"
        dir="ltr"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
    </div>
  `,
})
export class EmailMobileFieldComponent extends FieldType<FieldTypeConfig> {}
