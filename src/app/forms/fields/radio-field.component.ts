/*
 * Renders each option as a native radio button whose change event writes the value of the option
 * straight to the form control. The checked state is read back from that control, so the class
 * stores no selection of its own. The field id is the name of all the inputs, which makes the
 * browser treat them as one group.
 */
import { Component } from '@angular/core';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { OptionItem } from '../../api/shared';
import { PlainTextDirective } from '../../common/page/plain-text.directive';
import { FieldProps } from '../form-definition';
import { getErrorId, isRequired } from './field-control.directives';

/** Form field that shows all its options as radio buttons. Its value is the value of the selected option. */
@Component({
  selector: 'app-radio-field',
  imports: [PlainTextDirective],
  template: `
    <div
      class="velmo-choices"
      role="radiogroup"
      [id]="id"
      [attr.aria-labelledby]="id + '-caption'"
      [attr.aria-required]="isRequired(field)"
      [attr.aria-invalid]="!!getErrorId(field)"
      [attr.aria-describedby]="getErrorId(field)"
    >
      @for (option of reversedOptions; track option.value) {
        <label class="velmo-choice" [class.velmo-unseen]="props.disabled && !isSelected(option)">
          <input
            type="radio"
            [name]="id"
            [disabled]="props.disabled"
            [checked]="isSelected(option)"
            [attr.aria-label]="option.label + ' radio button'"
            (change)="formControl.setValue(option.value)"
            (blur)="formControl.markAsTouched()"
          />
          <span>
            <bdi [appPlainText]="option.label"></bdi>
          </span>
        </label>
      }
    </div>
  `,
})
export class RadioFieldComponent extends FieldType<FieldTypeConfig<FieldProps>> {
  protected readonly isRequired = isRequired;
  protected readonly getErrorId = getErrorId;

  /** The options in reverse order, because the back office returns them from last to first. */
  protected get reversedOptions() {
    // Copies the list first, because `reverse` works in place. Without the copy, each read of this
    // getter would flip `props.options` again.
    return [...(this.props.options as OptionItem[])].reverse();
  }

  protected isSelected({ value }: OptionItem) {
    // Compares as text, so a stored "2" selects the option with the value 2.
    return String(value) === String(this.formControl.value);
  }
}
