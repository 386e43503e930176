import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MaskitoDirective } from '@maskito/angular';
import { MaskitoOptions } from '@maskito/core';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldInputDirective } from './field-control.directives';
import { InputContainerComponent } from './input-container.component';

/**
 * Matches Arabic and Persian digits, too. The mask must not remove them, because the validation error explains that
 * only English digits are valid.
 */
const DIGIT = /[\d\u0660-\u0669\u06F0-\u06F9]/;

/**
 * Allows 30 more digits than the 15 of a valid number. If the mask cut them off, a number that is too long would look
 * valid.
 */
const EXCESS_DIGITS = '9'.repeat(30);

/** Form field for the national identity number: 15 digits in the format 999-9999-9999999-9. */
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
