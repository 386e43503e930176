import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { emailAddress } from '../../common/entries';
import { EntryDirective } from './entry.directive';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

@Component({
  selector: 'app-email-mobile-field',
  imports: [ReactiveFormsModule, EntryDirective, FieldInputDirective, TextBoxComponent],
  template: `
    <app-text-box>
      <input
        type="text"
        inputmode="email"
        autocapitalize="off"
        autocorrect="off"
        dir="ltr"
        appEntry
        [meaning]="emailAddress"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
    </app-text-box>
  `,
})
export class EmailMobileFieldComponent extends FieldType<FieldTypeConfig> {
  protected readonly emailAddress = emailAddress;
}
