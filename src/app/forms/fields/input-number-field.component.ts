import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

@Component({
  selector: 'app-input-number-field',
  imports: [ReactiveFormsModule, FieldInputDirective, TextBoxComponent],
  template: `
    <app-text-box>
      <input type="tel" dir="ltr" [formControl]="formControl" [appFieldInput]="field" />
    </app-text-box>
  `,
})
export class InputNumberFieldComponent extends FieldType<FieldTypeConfig> {}
