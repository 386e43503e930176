import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { NormalizeInputDirective } from './normalize-input.directive';
import { FieldInputDirective } from './field-control.directives';
import { InputContainerComponent } from './input-container.component';

@Component({
  selector: 'app-input-field',
  imports: [ReactiveFormsModule, NormalizeInputDirective, FieldInputDirective, InputContainerComponent],
  template: `
    <app-text-box>
      @if (props.type) {
        <input [type]="props.type" [formControl]="formControl" [appFieldInput]="field" />
      } @else {
        <input type="text" appEntry [formControl]="formControl" [appFieldInput]="field" />
      }
    </app-text-box>
  `,
})
export class InputFieldComponent extends FieldType<FieldTypeConfig> {}
