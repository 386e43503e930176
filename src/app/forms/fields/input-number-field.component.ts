import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { cleanText, normalizeAccountNumber, normalizeAmount, normalizeNumber } from '../../common/input-normalization';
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
        [attr.inputmode]="inputMode"
        dir="ltr"
        appEntry
        [normalize]="normalize"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
    </app-text-box>
  `,
})
export class InputNumberFieldComponent extends FieldType<FieldTypeConfig<FieldProps>> {
  /** Converts the typed text to the field value. */
  protected readonly normalize = (text: string) => {
    if (this.props.isPhoneNumber) return formatPhoneNumber(this.field, text);
    if (this.props.isAccountNumber) return normalizeAccountNumber(text);
    if (this.props.canContainHyphen) return normalizeNumber(text);
    return this.isAmountField ? normalizeAmount(text) : cleanText(text);
  };

  /** Type of the on-screen keyboard. If it is null, phones show the keyboard for phone numbers. */
  protected get inputMode() {
    if (this.props.canContainHyphen) return 'text';
    return this.isAmountField ? 'decimal' : null;
  }

  protected get isAmountField() {
    return this.props.type === 'number';
  }
}
