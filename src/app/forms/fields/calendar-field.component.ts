import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarOutline, timeOutline } from 'ionicons/icons';
import { readMoment } from '../../api/core/clock';
import { firstDay, inYears } from '../dates';
import { FieldButtonDirective } from './field-control.directives';
import { SheetField } from './sheet-field';

/** A date or a time of day; the model holds the moment as ISO 8601 text. */
@Component({
  selector: 'app-calendar-field',
  imports: [FieldButtonDirective, IonIcon],
  template: `
    <button [appFieldButton]="field" [choice]="text" (click)="open()">
      <span>
        <bdi>{{ text }}</bdi>
      </span>
      <ion-icon [name]="props['timeOnly'] ? 'time-outline' : 'calendar-outline'" aria-hidden="true" />
    </button>
  `,
})
export class CalendarFieldComponent extends SheetField {
  constructor() {
    super();
    addIcons({ calendarOutline, timeOutline });
  }

  protected async open() {
    const { label, timeOnly, pickerFormat, minDate, maxDate } = this.props;
    const date = await this.sheets.chooseDate({
      title: label!,
      value: readMoment(this.formControl.value),
      ...(timeOnly
        ? { wheels: 'time' }
        : {
            wheels: pickerFormat && !pickerFormat.includes('DD') ? 'month-year' : 'date',
            min: firstDay(minDate),
            max: readMoment(maxDate) ?? inYears(50),
          }),
    });
    if (date) {
      const value = date.toISOString();
      this.formControl.setValue(value);
      this.props['onChange']?.({ value });
    }
    this.formControl.markAsTouched();
  }
}
