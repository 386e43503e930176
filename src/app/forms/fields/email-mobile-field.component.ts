import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { normalizeEmail } from '../../common/input-normalization';
import { NormalizeInputDirective } from './normalize-input.directive';
import { FieldInputDirective } from './field-control.directives';
import { InputContainerComponent } from './input-container.component';

@Component({
  selector: 'app-email-mobile-field',
  imports: [ReactiveFormsModule, NormalizeInputDirective, FieldInputDirective, InputContainerComponent],
  template: `
    <app-text-box>
      <input
        type="text"
        inputmode="email"
        autocapitalize="off"
        autocorrect="off"
        dir="ltr"
        appEntry
        [normalize]="normalizeEmail"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
    </app-text-box>
  `,
})
export class EmailMobileFieldComponent extends FieldType<FieldTypeConfig> {
  protected readonly normalizeEmail = normalizeEmail;
}
