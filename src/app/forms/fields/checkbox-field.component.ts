import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonCheckbox } from '@ionic/angular';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';

@Component({
  selector: 'app-checkbox-field',
  imports: [IonCheckbox, ReactiveFormsModule],
  template: `
    <ion-checkbox labelPlacement="end" justify="start" [formControl]="formControl">
      {{ props.label }}
      @if (props.required) {
        <span class="velmo-star" aria-hidden="true">*</span>
      }
    </ion-checkbox>
  `,
})
export class CheckboxFieldComponent extends FieldType<FieldTypeConfig> {
  override defaultOptions = { props: { hideLabel: true } };
}
