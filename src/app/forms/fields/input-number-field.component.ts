import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { cleanText, normalizeAmount } from '../../common/input-normalization';
import { FieldProps } from '../form-definition';
import { formatPhoneNumber } from '../validators';
import { NormalizeInputDirective } from './normalize-input.directive';
import { FieldInputDirective } from './field-control.directives';
import { InputContainerComponent } from './input-container.component';

@Component({
  selector: 'app-input-number-field',
  imports: [ReactiveFormsModule, NormalizeInputDirective, FieldInputDirective, InputContainerComponent],
  template: `
    <app-text-box>
      <input
        type="tel"
        [attr.inputmode]="isAmountField ? 'decimal' : null"
        dir="ltr"
        appEntry
        [normalize]="props.isPhoneNumber ? formatPhoneNumber : isAmountField ? normalizeAmount : cleanText"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
    </app-text-box>
  `,
})
export class InputNumberFieldComponent extends FieldType<FieldTypeConfig<FieldProps>> {
  protected readonly cleanText = cleanText;
  /**
   * Normalizes a typed amount. Leaves a value from the API unchanged, because "1.234" has three decimals there, but
   * means 1234 if the user types it.
   */
  protected readonly normalizeAmount = (text: string) => {
    const { value } = this.formControl;
    return text === String(value) ? value : normalizeAmount(text);
  };
  protected readonly formatPhoneNumber = (text: string) => formatPhoneNumber(this.field, text);

  protected get isAmountField() {
    return this.props.type === 'number';
  }
}
