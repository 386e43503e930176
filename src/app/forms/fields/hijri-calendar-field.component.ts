import { Component } from '@angular/core';
import { compareHijri, daysInHijriMonth, HIJRI_YEARS, hijriToday } from '../../common/hijri';
import { isOnScreen } from '../../device/keyboard.service';
import { meantDay, outside } from '../dates';
import { MomentBoxComponent } from './moment-box.component';
import { MomentField } from './sheet-field';

/** A day of the Hijri calendar. */
@Component({
  selector: 'app-hijri-calendar-field',
  imports: [MomentBoxComponent],
  template: ` <app-moment-box [field]="field" [text]="text" form="hijri" (opened)="open()" (typed)="enter($event)" /> `,
})
export class HijriCalendarFieldComponent extends MomentField {
  /** Where it is typed, it stands as it was typed. */
  protected override get text() {
    const { value } = this.formControl;
    const isTyped = value?.day && !isOnScreen() && !this.props.disabled;
    return isTyped ? `${value.day}/${value.month}/${value.year}` : super.text;
  }

  private get bounds() {
    return [this.props['minDate'] || undefined, this.props['maxDate'] || undefined] as const;
  }

  protected async open() {
    const [min, max] = this.bounds;
    const { clear } = this;
    const value = this.formControl.value?.day && this.formControl.value;
    const date = await this.sheets.chooseHijriDate({ title: this.props.label!, value, min, max, clear });
    if (date !== undefined) this.take(date);
    this.formControl.markAsTouched();
  }

  protected read(text: string) {
    const exists = (day: number, month: number, year: number) =>
      year >= HIJRI_YEARS.first &&
      year <= HIJRI_YEARS.last &&
      month > 0 &&
      month < 13 &&
      day > 0 &&
      day <= daysInHijriMonth(year, month);
    return meantDay(
      text,
      'hijri',
      hijriToday().year,
      (day, month, year) => (exists(day, month, year) ? { day, month, year } : undefined),
      (day) => outside(day, ...this.bounds, compareHijri),
    );
  }
}
