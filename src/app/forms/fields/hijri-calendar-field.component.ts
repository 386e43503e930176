import { Component } from '@angular/core';
import { compareHijri, getDaysInHijriMonth, getHijriToday, HIJRI_YEARS } from '../../common/hijri';
import { hasOnScreenKeyboard } from '../../device/keyboard.service';
import { getBoundsError, parseDayMonthYear } from '../dates';
import { DateTimeInputComponent } from './date-time-input.component';
import { DateTimeField } from './sheet-field';

/** A day of the Hijri calendar. */
@Component({
  selector: 'app-hijri-calendar-field',
  imports: [DateTimeInputComponent],
  template: `
    <app-moment-box
      [field]="field"
      [text]="valueText"
      format="hijri"
      (pickerOpened)="openSheet()"
      (committed)="commitText($event)"
    />
  `,
})
export class HijriCalendarFieldComponent extends DateTimeField {
  /** Where it is typed, it stands as it was typed. */
  protected override get valueText() {
    const { value } = this.formControl;
    const isTyped = value?.day && !hasOnScreenKeyboard() && !this.props.disabled;
    return isTyped ? `${value.day}/${value.month}/${value.year}` : super.valueText;
  }

  private get bounds() {
    return [this.props['minDate'] || undefined, this.props['maxDate'] || undefined] as const;
  }

  protected async openSheet() {
    const [min, max] = this.bounds;
    const { clearable } = this;
    const value = this.formControl.value?.day && this.formControl.value;
    const date = await this.sheets.openHijriSheet({ title: this.props.label!, value, min, max, clearable });
    if (date !== undefined) this.setValue(date);
    this.formControl.markAsTouched();
  }

  protected parse(text: string) {
    const exists = (day: number, month: number, year: number) =>
      year >= HIJRI_YEARS.first &&
      year <= HIJRI_YEARS.last &&
      month > 0 &&
      month < 13 &&
      day > 0 &&
      day <= getDaysInHijriMonth(year, month);
    return parseDayMonthYear(
      text,
      'hijri',
      getHijriToday().year,
      (day, month, year) => (exists(day, month, year) ? { day, month, year } : undefined),
      (day) => getBoundsError(day, ...this.bounds, compareHijri),
    );
  }
}
