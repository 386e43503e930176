import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { OptionItem } from '../../api/shared';
import { hasChoices, isMade } from '../choice-lists.service';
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
    const { label, options, required, starred, onChange, repeat } = this.props;
    const former = this.formControl.value;
    // what need not be chosen can be taken back
    const clear = isMade(former) && (!required || !!starred);
    const value = await this.sheets.chooseOption(label!, options as OptionItem[], former, clear);
    if (value !== undefined && String(value) !== String(former)) {
      this.formControl.setValue(value);
      onChange?.({ value });
    } else if (value !== undefined) repeat?.();
    this.formControl.markAsTouched();
  }
}
