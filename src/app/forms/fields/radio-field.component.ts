import { Component } from '@angular/core';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { OptionItem } from '../../api/shared';
import { FieldChoicesDirective } from './field-control.directives';

/** A few choices, all in sight; the model holds the value. */
@Component({
  selector: 'app-radio-field',
  imports: [FieldChoicesDirective],
  template: `
    <div [appFieldChoices]="field">
      @for (option of choices; track option.value) {
        <label class="velmo-choice">
          <input
            type="radio"
            [name]="id"
            [disabled]="props.disabled"
            [checked]="isChosen(option)"
            [attr.aria-label]="option.label + ' radio button'"
            (change)="formControl.setValue(option.value)"
            (blur)="formControl.markAsTouched()"
          />
          <span>{{ option.label }}</span>
        </label>
      }
    </div>
  `,
})
export class RadioFieldComponent extends FieldType<FieldTypeConfig> {
  /** The back office lists them from the bottom to the top. */
  protected get choices() {
    return [...(this.props.options as OptionItem[])].reverse();
  }

  protected isChosen({ value }: OptionItem) {
    return String(value) === String(this.formControl.value);
  }
}
