import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

@Component({
  selector: 'app-email-mobile-field',
  imports: [ReactiveFormsModule, FieldInputDirective, TextBoxComponent],
  template: `
    <app-text-box>
      <input
        type="text"
        inputmode="email"
        autocapitalize="off"
        autocorrect="off"
        dir="ltr"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
    </app-text-box>
  `,
})
export class EmailMobileFieldComponent extends FieldType<FieldTypeConfig> {}
