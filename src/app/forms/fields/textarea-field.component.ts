import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';

@Component({
  selector: 'app-textarea-field',
  imports: [ReactiveFormsModule, FieldInputDirective],
  template: `
    <div class="velmo-box">
      <textarea rows="4" [formControl]="formControl" [appFieldInput]="field"></textarea>
    </div>
  `,
})
export class TextareaFieldComponent extends FieldType<FieldTypeConfig> {}
