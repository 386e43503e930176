import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { clean, plainAmount } from '../../common/entries';
import { FieldProps } from '../definition';
import { telephoneFor } from '../validators';
import { EntryDirective } from './entry.directive';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

@Component({
  selector: 'app-input-number-field',
  imports: [ReactiveFormsModule, EntryDirective, FieldInputDirective, TextBoxComponent],
  template: `
    <app-text-box>
      <input
        type="tel"
        [attr.inputmode]="isAmount ? 'decimal' : null"
        dir="ltr"
        appEntry
        [meaning]="props.telephone ? telephone : isAmount ? amount : clean"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
    </app-text-box>
  `,
})
export class InputNumberFieldComponent extends FieldType<FieldTypeConfig<FieldProps>> {
  protected readonly clean = clean;
  /** What the field holds already is not read again: a record may have three decimals. */
  protected readonly amount = (text: string) => {
    const { value } = this.formControl;
    return text === String(value) ? value : plainAmount(text);
  };
  protected readonly telephone = (text: string) => telephoneFor(this.field, text);

  protected get isAmount() {
    return this.props.type === 'number';
  }
}
