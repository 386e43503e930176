import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MaskitoDirective } from '@maskito/angular';
import { MaskitoOptions } from '@maskito/core';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';
import { InputContainerComponent } from './input-container.component';

/** The field says itself that it takes English digits only; an Arabic or Persian one must not vanish unseen. */
const DIGIT = /[\d\u0660-\u0669\u06F0-\u06F9]/;

/** Behind the 15 digits, so many more stay in sight: without them a wrong number would look complete. */
const EXCESS_DIGITS = '9'.repeat(30);

/** The national identity number: 15 digits, written 999-9999-9999999-9. */
@Component({
  selector: 'app-input-mask-field',
  imports: [ReactiveFormsModule, MaskitoDirective, FieldInputDirective, InputContainerComponent],
  template: `
    <app-text-box>
      <input
        type="text"
        inputmode="numeric"
        dir="ltr"
        [maskito]="mask"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
    </app-text-box>
  `,
})
export class InputMaskFieldComponent extends FieldType<FieldTypeConfig> {
  protected readonly mask: MaskitoOptions = {
    mask: [...`999-9999-9999999-9${EXCESS_DIGITS}`].map((character) => (character === '9' ? DIGIT : character)),
  };
}
