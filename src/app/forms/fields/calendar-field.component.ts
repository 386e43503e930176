import { Component } from '@angular/core';
import { readMoment } from '../../api/core/clock';
import { boundOf, firstDay, inYears, readDay, readMonth, readTime } from '../dates';
import { beginningOf, isInTime } from '../validators';
import { MomentBoxComponent } from './moment-box.component';
import { MomentField } from './sheet-field';

/** A date or a time of day; the model holds the moment as ISO 8601 text. */
@Component({
  selector: 'app-calendar-field',
  imports: [MomentBoxComponent],
  template: `
    <app-moment-box [field]="field" [text]="text" [form]="wheels" (opened)="open()" (typed)="enter($event)" />
  `,
})
export class CalendarFieldComponent extends MomentField {
  /** What is chosen: a time, a day, or a month alone. */
  protected get wheels() {
    const { timeOnly, pickerFormat } = this.props;
    if (timeOnly) return 'time';
    return pickerFormat && !pickerFormat.includes('DD') ? 'month-year' : 'date';
  }

  private get bounds(): [min: Date, max: Date] {
    return [firstDay(this.field), boundOf(this.field, 'maxDate') ?? inYears(50)];
  }

  protected async open() {
    const [min, max] = this.bounds;
    const { wheels, clear } = this;
    const bounds = wheels === 'time' ? {} : { min, max, inTime: readMoment(this.props.inTime) };
    const date = await this.sheets.chooseDate({
      title: this.props.label!,
      value: this.start,
      wheels,
      clear,
      ...bounds,
    });
    if (date !== undefined) this.take(date && date.toISOString());
    this.formControl.markAsTouched();
  }

  protected read(text: string) {
    const { wheels, bounds } = this;
    const { value, reason } =
      wheels === 'time' ? readTime(text, this.start) : (wheels === 'date' ? readDay : readMonth)(text, ...bounds);
    return { value: value?.toISOString(), reason: isInTime(this.field, value) ? undefined : reason };
  }

  /** Where the wheels stand; in an empty field at a day that it takes, an end at its beginning, a time at the full hour. */
  private get start(): Date {
    const held = readMoment(this.formControl.value);
    if (held) return held;
    const beginning = readMoment(this.form.get(beginningOf(this.key))?.value);
    if (this.props['timeOnly']) return beginning ?? new Date(new Date().setUTCMinutes(0, 0, 0));
    const [min, max] = this.bounds;
    const day = Math.max(+inYears(-(this.props['yearsBack'] ?? 0)), +(beginning ?? 0));
    return new Date(Math.max(+min, Math.min(+max, day)));
  }
}
