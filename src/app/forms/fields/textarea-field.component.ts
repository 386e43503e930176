import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { EntryDirective } from './entry.directive';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

@Component({
  selector: 'app-textarea-field',
  imports: [ReactiveFormsModule, EntryDirective, FieldInputDirective, TextBoxComponent],
  template: `
    <app-text-box>
      <textarea rows="4" appEntry [formControl]="formControl" [appFieldInput]="field"></textarea>
    </app-text-box>
  `,
})
export class TextareaFieldComponent extends FieldType<FieldTypeConfig> {}
