import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonRadio, IonRadioGroup } from '@ionic/angular';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { OptionItem } from '../../api/shared';

/** A few choices, all in sight. */
@Component({
  selector: 'app-radio-field',
  imports: [IonRadio, IonRadioGroup, ReactiveFormsModule],
  template: `
    <ion-radio-group
      class="velmo-choices"
      [attr.aria-labelledby]="id + '-caption'"
      [compareWith]="sameText"
      [formControl]="formControl"
    >
      @for (option of choices; track option.value) {
        <ion-radio labelPlacement="end" justify="start" [value]="option.value">{{ option.label }}</ion-radio>
      }
    </ion-radio-group>
  `,
})
export class RadioFieldComponent extends FieldType<FieldTypeConfig> {
  /** The back office lists them from the bottom to the top. */
  protected get choices(): OptionItem[] {
    return [...(this.props.options as OptionItem[])].reverse();
  }

  protected readonly sameText = (one: unknown, other: unknown) => String(one) === String(other);
}
