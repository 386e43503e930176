import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { OptionItem } from '../../api/shared';
import { hasChoices } from '../choice-lists.service';
import { FieldButtonDirective } from './field-control.directives';
import { SheetField } from './sheet-field';

/** One choice on a wheel; the model holds its value. */
@Component({
  selector: 'app-picker-field',
  imports: [FieldButtonDirective, IonIcon],
  template: `
    <button [appFieldButton]="field" [choice]="text" (click)="openPicker()">
      <span [class.velmo-placeholder]="!text">{{ text || props.placeholder }}</span>
      <ion-icon name="chevron-down" aria-hidden="true" />
    </button>
  `,
})
export class PickerFieldComponent extends SheetField {
  constructor() {
    super();
    addIcons({ chevronDown });
  }

  async openPicker() {
    if (!(await this.sheets.whileHere(hasChoices(this.props)))) return;
    const former = this.formControl.value;
    const value = await this.sheets.chooseOption(this.props.label!, this.props.options as OptionItem[], former);
    if (value !== undefined && String(value) !== String(former)) {
      this.formControl.setValue(value);
      this.props['onChange']?.({ value });
    }
    this.formControl.markAsTouched();
  }
}
