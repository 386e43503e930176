import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { OptionItem } from '../../api/shared';
import { hasChoices } from '../choice-lists.service';
import { FieldWords } from '../field-words.service';
import { SheetsService } from '../sheets/sheets.service';
import { FieldButtonDirective } from './field-control.directives';

/** One choice on a wheel; the model holds its value. */
@Component({
  selector: 'app-picker-field',
  imports: [FieldButtonDirective, IonIcon],
  template: `
    <button [appFieldButton]="field" [choice]="label" (click)="openPicker()">
      <span [class.velmo-placeholder]="!label">{{ label || props.placeholder }}</span>
      <ion-icon name="chevron-down" aria-hidden="true" />
    </button>
  `,
})
export class PickerFieldComponent extends FieldType<FieldTypeConfig> {
  private readonly sheets = inject(SheetsService);
  private readonly words = inject(FieldWords);

  constructor() {
    super();
    addIcons({ chevronDown });
  }

  protected get label() {
    return this.words.of(this.field, this.formControl.value);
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
