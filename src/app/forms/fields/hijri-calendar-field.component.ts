import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import { FieldButtonDirective } from './field-control.directives';
import { SheetField } from './sheet-field';

/** A day of the Hijri calendar. */
@Component({
  selector: 'app-hijri-calendar-field',
  imports: [FieldButtonDirective, IonIcon],
  template: `
    <button [appFieldButton]="field" [choice]="text" (click)="open()">
      <span>
        <bdi>{{ text }}</bdi>
      </span>
      <ion-icon name="calendar-outline" aria-hidden="true" />
    </button>
  `,
})
export class HijriCalendarFieldComponent extends SheetField {
  constructor() {
    super();
    addIcons({ calendarOutline });
  }

  protected async open() {
    const { label, minDate, maxDate } = this.props;
    const date = await this.sheets.chooseHijriDate({
      title: label!,
      value: this.formControl.value,
      min: minDate || undefined,
      max: maxDate || undefined,
    });
    if (date) this.formControl.setValue(date);
    this.formControl.markAsTouched();
  }
}
