import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';

@Component({
  selector: 'app-input-field',
  imports: [ReactiveFormsModule, FieldInputDirective],
  template: `
    <div class="velmo-box">
      @if (props.type === 'number') {
        <input type="number" dir="ltr" [formControl]="formControl" [appFieldInput]="field" />
      } @else {
        <input [type]="props.type || 'text'" [formControl]="formControl" [appFieldInput]="field" />
      }
    </div>
  `,
})
export class InputFieldComponent extends FieldType<FieldTypeConfig> {}
