import { Component } from '@angular/core';
import { compareHijri, getDaysInHijriMonth, getHijriToday, HIJRI_YEARS, HijriDate } from '../../common/hijri';
import { hasOnScreenKeyboard } from '../../device/keyboard.service';
import { getBoundsError, parseDayMonthYear } from '../dates';
import { DateTimeInputComponent } from './date-time-input.component';
import { DateTimeField } from './sheet-field';

/** Form field for a date in the Hijri calendar. */
@Component({
  selector: 'app-hijri-calendar-field',
  imports: [DateTimeInputComponent],
  template: `
    <app-moment-box
      [field]="field"
      [text]="formattedValue"
      format="hijri"
      (pickerOpened)="openHijriSheet()"
      (committed)="setValueFromTypedText($event)"
    />
  `,
})
export class HijriCalendarFieldComponent extends DateTimeField {
  /** The selected date as text: "1/9/1448" if the user can type the date, otherwise with the name of the month. */
  protected override get formattedValue() {
    const { value } = this.formControl;
    const canBeTyped = !hasOnScreenKeyboard() && !this.props.disabled;
    return value?.day && canBeTyped ? `${value.day}/${value.month}/${value.year}` : super.formattedValue;
  }

  private getDateBounds() {
    return [this.props['minDate'] || undefined, this.props['maxDate'] || undefined] as const;
  }

  protected async openHijriSheet() {
    const [min, max] = this.getDateBounds();
    const isDate = !!this.formControl.value?.day;
    const date = await this.sheets.openHijriSheet({
      title: this.props.label!,
      value: isDate ? this.formControl.value : undefined,
      min,
      max,
      clearable: this.canClearValue,
    });
    const isCancelled = date === undefined;
    if (!isCancelled) this.setFieldValue(date);
    this.formControl.markAsTouched();
  }

  protected parseTypedText(text: string) {
    return parseDayMonthYear(text, 'hijri', getHijriToday().year, createHijriDate, (date) =>
      getBoundsError(date, ...this.getDateBounds(), compareHijri),
    );
  }
}

/** Creates a Hijri date. Returns undefined if the date does not exist. */
function createHijriDate(day: number, month: number, year: number): HijriDate | undefined {
  const isYearSupported = year >= HIJRI_YEARS.first && year <= HIJRI_YEARS.last;
  const isMonthValid = month >= 1 && month <= 12;
  if (!isYearSupported || !isMonthValid) return undefined;
  const isDayValid = day >= 1 && day <= getDaysInHijriMonth(year, month);
  return isDayValid ? { day, month, year } : undefined;
}
