import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { FieldProps } from '../definition';
import { hasChoices } from '../choice-lists.service';
import { errorId, FieldButtonDirective, isNeeded } from './field-control.directives';

/** A few choices, all in sight; the model holds the value. */
@Component({
  selector: 'app-radio-field',
  imports: [FieldButtonDirective, IonIcon, TranslatePipe],
  template: `
    @let held = choices.length === 1 ? choices[0].label : '';
    @if (props.again && (held ? !props.disabled : !choices.length)) {
      <!-- the choices, or all but the one that the request holds, could not be read, and are asked for again -->
      <button [appFieldButton]="field" [choice]="held" (click)="hasChoices(props)">
        <span [class.velmo-placeholder]="!held">{{ held || ('forms.placeholders.select' | translate) }}</span>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </button>
    } @else {
      <div
        class="velmo-choices"
        role="radiogroup"
        [id]="id"
        [attr.aria-labelledby]="id + '-caption'"
        [attr.aria-required]="isNeeded(field)"
        [attr.aria-invalid]="!!errorId(field)"
        [attr.aria-describedby]="errorId(field)"
      >
        @for (option of choices; track option.value) {
          <label class="velmo-choice" [class.velmo-unseen]="props.disabled && !isChosen(option)">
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
    }
  `,
})
export class RadioFieldComponent extends FieldType<FieldTypeConfig<FieldProps>> {
  protected readonly hasChoices = hasChoices;
  protected readonly isNeeded = isNeeded;
  protected readonly errorId = errorId;

  /** The back office lists them from the bottom to the top. */
  protected get choices() {
    return [...(this.props.options as OptionItem[])].reverse();
  }

  protected isChosen({ value }: OptionItem) {
    return String(value) === String(this.formControl.value);
  }
}
