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
      [text]="formattedValue"
      [format]="pickerPresentation"
      (pickerOpened)="openDateSheet()"
      (committed)="setValueFromTypedText($event)"
    />
  `,
})
export class CalendarFieldComponent extends DateTimeField {
  /** Whether the user selects a time, a full date or only a month with its year. */
  protected get pickerPresentation(): 'time' | 'date' | 'month-year' {
    const { timeOnly, pickerFormat } = this.props;
    if (timeOnly) return 'time';
    const hasDay = !pickerFormat || pickerFormat.includes('DD');
    return hasDay ? 'date' : 'month-year';
  }

  private getDateBounds(): [min: Date, max: Date] {
    return [getMinDate(this.field), getDateBound(this.field, 'maxDate') ?? addYearsToNow(50)];
  }

  protected async openDateSheet() {
    const { pickerPresentation } = this;
    const date = await this.sheets.openDateSheet({
      title: this.props.label!,
      value: this.getInitialPickerDate(),
      presentation: pickerPresentation,
      clearable: this.canClearValue,
      ...(pickerPresentation === 'time' ? {} : this.getDateSheetBounds()),
    });
    const isCancelled = date === undefined;
    const isCleared = date === null;
    if (!isCancelled) this.setFieldValue(isCleared ? null : date.toISOString());
    this.formControl.markAsTouched();
  }

  private getDateSheetBounds() {
    const [min, max] = this.getDateBounds();
    return { min, max, storedDate: parseDateTime(this.props.storedDate) };
  }

  protected parseTypedText(text: string): ParseResult<string> {
    const { value, errorKey } = this.parseDateOrTime(text);
    // The date in the submitted request stays valid, even if it is before the minimum or after the maximum by now.
    const isAlwaysValid = isStoredDate(this.field, value);
    return { value: value?.toISOString(), errorKey: isAlwaysValid ? undefined : errorKey };
  }

  private parseDateOrTime(text: string): ParseResult<Date> {
    switch (this.pickerPresentation) {
      case 'time':
        return parseTime(text, this.getInitialPickerDate());
      case 'month-year':
        return parseMonth(text, ...this.getDateBounds());
      case 'date':
        return parseDate(text, ...this.getDateBounds());
    }
  }

  /** Returns the date or time that the picker shows when it opens. */
  private getInitialPickerDate(): Date {
    const currentDate = parseDateTime(this.formControl.value);
    if (currentDate) return currentDate;
    return this.props['timeOnly'] ? this.getDefaultPickerTime() : this.getDefaultPickerDate();
  }

  /** Returns the time that the picker of an empty field shows: the start of the period, or the last full hour. */
  private getDefaultPickerTime(): Date {
    return this.getStartFieldValue() ?? new Date(new Date().setUTCMinutes(0, 0, 0));
  }

  /** Returns the date that the picker of an empty field shows: a valid date that is not before the start of the period. */
  private getDefaultPickerDate(): Date {
    const [min, max] = this.getDateBounds();
    const defaultDate = addYearsToNow(-(this.props['yearsBack'] ?? 0));
    const startDate = this.getStartFieldValue();
    const isDefaultBeforeStart = !!startDate && defaultDate < startDate;
    const preferredDate = isDefaultBeforeStart ? startDate : defaultDate;
    const dateUntilMax = preferredDate > max ? max : preferredDate;
    return dateUntilMax < min ? min : dateUntilMax;
  }

  /** Returns the value of the start field if this field contains the end of a period, for example of an event. */
  private getStartFieldValue(): Date | undefined {
    return parseDateTime(this.form.get(getStartFieldKey(this.key))?.value);
  }
}
