import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import { FieldWords } from '../field-words.service';
import { SheetsService } from '../sheets/sheets.service';
import { FieldButtonDirective } from './field-control.directives';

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
export class HijriCalendarFieldComponent extends FieldType<FieldTypeConfig> {
  private readonly words = inject(FieldWords);
  private readonly sheets = inject(SheetsService);

  constructor() {
    super();
    addIcons({ calendarOutline });
  }

  protected get text() {
    return this.words.of(this.field, this.formControl.value);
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
