import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarOutline, timeOutline } from 'ionicons/icons';
import { readMoment } from '../../api/core/clock';
import { boundOf, firstDay, inYears } from '../dates';
import { beginningOf } from '../validators';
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
    const { label, timeOnly, pickerFormat } = this.props;
    const [min, max] = [firstDay(this.field), boundOf(this.field, 'maxDate') ?? inYears(50)];
    const date = await this.sheets.chooseDate({
      title: label!,
      value: readMoment(this.formControl.value) ?? this.start(min, max),
      ...(timeOnly
        ? { wheels: 'time' }
        : { wheels: pickerFormat && !pickerFormat.includes('DD') ? 'month-year' : 'date', min, max }),
    });
    if (date) {
      const value = date.toISOString();
      this.formControl.setValue(value);
      this.props['onChange']?.({ value });
    }
    this.formControl.markAsTouched();
  }

  /** Where the wheels of an empty field stand: at a day that it takes, an end at its beginning, a time at the full hour. */
  private start(min: Date, max: Date): Date {
    const now = new Date();
    const beginning = readMoment(this.form.get(beginningOf(this.key))?.value);
    if (this.props['timeOnly']) return beginning ?? new Date(now.setUTCMinutes(0, 0, 0));
    const day = Math.max(+now, +(beginning ?? now));
    return new Date(Math.max(+min, Math.min(+max, day)));
  }
}
