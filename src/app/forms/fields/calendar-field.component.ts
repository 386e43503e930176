import { Component } from '@angular/core';
import { parseDateTime } from '../../api/core/uae-time';
import { addYearsToNow, getDateBound, getMinDate, parseDate, parseMonth, parseTime } from '../dates';
import { getStartFieldKey, isStoredDate } from '../validators';
import { DateTimeInputComponent } from './date-time-input.component';
import { DateTimeField } from './sheet-field';

/** A date or a time of day; the model holds the moment as ISO 8601 text. */
@Component({
  selector: 'app-calendar-field',
  imports: [DateTimeInputComponent],
  template: `
    <app-moment-box
      [field]="field"
      [text]="valueText"
      [format]="presentation"
      (pickerOpened)="openSheet()"
      (committed)="commitText($event)"
    />
  `,
})
export class CalendarFieldComponent extends DateTimeField {
  /** What is chosen: a time, a day, or a month alone. */
  protected get presentation() {
    const { timeOnly, pickerFormat } = this.props;
    if (timeOnly) return 'time';
    return pickerFormat && !pickerFormat.includes('DD') ? 'month-year' : 'date';
  }

  private get bounds(): [min: Date, max: Date] {
    return [getMinDate(this.field), getDateBound(this.field, 'maxDate') ?? addYearsToNow(50)];
  }

  protected async openSheet() {
    const [min, max] = this.bounds;
    const { presentation, clearable } = this;
    const bounds = presentation === 'time' ? {} : { min, max, storedDate: parseDateTime(this.props.storedDate) };
    const date = await this.sheets.openDateSheet({
      title: this.props.label!,
      value: this.initialDate,
      presentation,
      clearable,
      ...bounds,
    });
    if (date !== undefined) this.setValue(date && date.toISOString());
    this.formControl.markAsTouched();
  }

  protected parse(text: string) {
    const { presentation, bounds } = this;
    const { value, errorKey } =
      presentation === 'time'
        ? parseTime(text, this.initialDate)
        : (presentation === 'date' ? parseDate : parseMonth)(text, ...bounds);
    return { value: value?.toISOString(), errorKey: isStoredDate(this.field, value) ? undefined : errorKey };
  }

  /** Where the wheels stand; in an empty field at a day that it takes, an end at its beginning, a time at the full hour. */
  private get initialDate(): Date {
    const currentDate = parseDateTime(this.formControl.value);
    if (currentDate) return currentDate;
    const startDate = parseDateTime(this.form.get(getStartFieldKey(this.key))?.value);
    if (this.props['timeOnly']) return startDate ?? new Date(new Date().setUTCMinutes(0, 0, 0));
    const [min, max] = this.bounds;
    const preferredTime = Math.max(+addYearsToNow(-(this.props['yearsBack'] ?? 0)), +(startDate ?? 0));
    return new Date(Math.max(+min, Math.min(+max, preferredTime)));
  }
}
