import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

@Component({
  selector: 'app-input-field',
  imports: [ReactiveFormsModule, FieldInputDirective, TextBoxComponent],
  template: `
    <app-text-box>
      @if (props.type === 'number') {
        <input type="number" dir="ltr" [formControl]="formControl" [appFieldInput]="field" />
      } @else {
        <input [type]="props.type || 'text'" [formControl]="formControl" [appFieldInput]="field" />
      }
    </app-text-box>
  `,
})
export class InputFieldComponent extends FieldType<FieldTypeConfig> {}
