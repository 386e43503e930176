import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { FieldProps } from '../form-definition';
import { ensureOptions } from '../option-lists.service';
import { FieldButtonDirective, getErrorId, isRequired } from './field-control.directives';

/** A few choices, all in sight; the model holds the value. */
@Component({
  selector: 'app-radio-field',
  imports: [FieldButtonDirective, IonIcon, TranslatePipe],
  template: `
    @let held = orderedOptions.length === 1 ? orderedOptions[0].label : '';
    @if (props.reloadOptions && (held ? !props.disabled : !orderedOptions.length)) {
      <!-- the choices, or all but the one that the request holds, could not be read, and are asked for again -->
      <button [appFieldButton]="field" [valueText]="held" (click)="ensureOptions(props)">
        <span [class.velmo-placeholder]="!held">{{ held || ('forms.placeholders.select' | translate) }}</span>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </button>
    } @else {
      <div
        class="velmo-choices"
        role="radiogroup"
        [id]="id"
        [attr.aria-labelledby]="id + '-caption'"
        [attr.aria-required]="isRequired(field)"
        [attr.aria-invalid]="!!getErrorId(field)"
        [attr.aria-describedby]="getErrorId(field)"
      >
        @for (option of orderedOptions; track option.value) {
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
            <span>{{ option.label }}</span>
          </label>
        }
      </div>
    }
  `,
})
export class RadioFieldComponent extends FieldType<FieldTypeConfig<FieldProps>> {
  protected readonly ensureOptions = ensureOptions;
  protected readonly isRequired = isRequired;
  protected readonly getErrorId = getErrorId;

  /** The back office lists them from the bottom to the top. */
  protected get orderedOptions() {
    return [...(this.props.options as OptionItem[])].reverse();
  }

  protected isSelected({ value }: OptionItem) {
    return String(value) === String(this.formControl.value);
  }
}
