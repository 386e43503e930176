import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { parseDateTime } from '../../api/core/uae-time';
import { addYearsToNow, getMaxDate, getMinDate } from '../dates';
import { DatePresentation, DateSheetComponent } from '../sheets/date-sheet.component';
import { FieldButtonDirective } from './field-control.directives';
import { SheetField } from './sheet-field';

/** Form field for a date or a time. Its value is a date and time in ISO 8601 format, or null. */
@Component({
  selector: 'app-calendar-field',
  imports: [FieldButtonDirective, IonIcon],
  template: `
    <button [appFieldButton]="field" [valueText]="formattedValue" (click)="selectDate()">
      <span translate="no">
        <bdi>{{ formattedValue }}</bdi>
      </span>
      <ion-icon [name]="presentation === 'time' ? 'time-outline' : 'calendar-outline'" aria-hidden="true" />
    </button>
  `,
})
export class CalendarFieldComponent extends SheetField {
  /** Whether the user selects a time, a full date or only a month with its year. */
  protected get presentation(): DatePresentation {
    const { timeOnly, pickerFormat } = this.props;
    if (timeOnly) return 'time';
    const hasDay = !pickerFormat || pickerFormat.includes('DD');
    return hasDay ? 'date' : 'month-year';
  }

  protected async selectDate() {
    const inputs = this.presentation === 'time' ? this.getTimeSheetInputs() : this.getDateSheetInputs();
    const date = await this.openSheet<Date>(DateSheetComponent, { presentation: this.presentation, ...inputs });
    const isCancelled = date === undefined;
    if (!isCancelled) this.setFieldValue(date && date.toISOString());
  }

  /** The time picker of an empty field opens at the last full hour. */
  private getTimeSheetInputs() {
    const lastFullHour = new Date(new Date().setUTCMinutes(0, 0, 0));
    return { value: parseDateTime(this.formControl.value) ?? lastFullHour };
  }

  /** The date picker of an empty field opens at today or `yearsBack` years ago, moved into the valid range. */
  private getDateSheetInputs() {
    const { yearsBack = 0, storedValue } = this.props;
    const min = getMinDate(this.field);
    const max = getMaxDate(this.field);
    const defaultDate = moveIntoRange(addYearsToNow(-yearsBack), min, max);
    return {
      value: parseDateTime(this.formControl.value) ?? defaultDate,
      min,
      max,
      // The user can keep the date of a submitted request, even if it is outside of the valid range by now.
      storedDate: parseDateTime(storedValue),
    };
  }
}

function moveIntoRange(date: Date, min: Date, max: Date): Date {
  if (date < min) return min;
  return date > max ? max : date;
}
