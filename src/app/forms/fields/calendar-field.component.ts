import { Component } from '@angular/core';
import { parseDateTime } from '../../api/core/uae-time';
import { addYearsToNow, getDateBound, getMinDate, parseDate, parseMonth, ParseResult, parseTime } from '../dates';
import { getStartFieldKey, isStoredDate } from '../validators';
import { DateTimeInputComponent } from './date-time-input.component';
import { DateTimeField } from './sheet-field';

/** Form field for a date or a time. Its value is a date and time in ISO 8601 format. */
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
  /** What the user selects: a time, a full date, or a month. */
  protected get presentation(): 'time' | 'date' | 'month-year' {
    const { timeOnly, pickerFormat } = this.props;
    if (timeOnly) return 'time';
    const hasDay = !pickerFormat || pickerFormat.includes('DD');
    return hasDay ? 'date' : 'month-year';
  }

  private get bounds(): [min: Date, max: Date] {
    return [getMinDate(this.field), getDateBound(this.field, 'maxDate') ?? addYearsToNow(50)];
  }

  protected async openSheet() {
    const { presentation } = this;
    const [min, max] = this.bounds;
    const dateBounds = { min, max, storedDate: parseDateTime(this.props.storedDate) };
    const date = await this.sheets.openDateSheet({
      title: this.props.label!,
      value: this.initialDate,
      presentation,
      clearable: this.isClearable,
      ...(presentation === 'time' ? {} : dateBounds),
    });
    const isCancelled = date === undefined;
    if (!isCancelled) this.setValue(date && date.toISOString());
    this.formControl.markAsTouched();
  }

  protected parse(text: string): ParseResult<string> {
    const { value, errorKey } = this.parseText(text);
    // The date of a stored request stays valid, although it may be outside the bounds today.
    const isUnchanged = isStoredDate(this.field, value);
    return { value: value?.toISOString(), errorKey: isUnchanged ? undefined : errorKey };
  }

  private parseText(text: string): ParseResult<Date> {
    switch (this.presentation) {
      case 'time':
        return parseTime(text, this.initialDate);
      case 'month-year':
        return parseMonth(text, ...this.bounds);
      case 'date':
        return parseDate(text, ...this.bounds);
    }
  }

  /** The date or time that the picker shows first. */
  private get initialDate(): Date {
    const currentDate = parseDateTime(this.formControl.value);
    if (currentDate) return currentDate;
    return this.props['timeOnly'] ? this.suggestedTime : this.suggestedDate;
  }

  /** The time that the picker of an empty field shows: the start time for an end time, otherwise the last full hour. */
  private get suggestedTime(): Date {
    return this.startDate ?? new Date(new Date().setUTCMinutes(0, 0, 0));
  }

  /** The date that the picker of an empty field shows. It is within the bounds, and not before the start date. */
  private get suggestedDate(): Date {
    const [min, max] = this.bounds;
    const defaultDate = addYearsToNow(-(this.props['yearsBack'] ?? 0));
    const earliestTime = Math.max(+defaultDate, +(this.startDate ?? 0));
    return new Date(Math.max(+min, Math.min(+max, earliestTime)));
  }

  /** The value of the start field, if this field is the end of a period. */
  private get startDate(): Date | undefined {
    return parseDateTime(this.form.get(getStartFieldKey(this.key))?.value);
  }
}
