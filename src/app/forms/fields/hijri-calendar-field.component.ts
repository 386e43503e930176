import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { HijriDate } from '../../common/hijri';
import { HijriSheetComponent } from '../sheets/hijri-sheet.component';
import { FieldButtonDirective } from './field-control.directives';
import { SheetField } from './sheet-field';

/** Form field for a date in the Hijri calendar. Its value is a `HijriDate` or null. */
@Component({
  selector: 'app-hijri-calendar-field',
  imports: [FieldButtonDirective, IonIcon],
  template: `
    <button [appFieldButton]="field" [valueText]="formattedValue" (click)="selectDate()">
      <span translate="no">
        <bdi>{{ formattedValue }}</bdi>
      </span>
      <ion-icon name="calendar-outline" aria-hidden="true" />
    </button>
  `,
})
export class HijriCalendarFieldComponent extends SheetField {
  protected async selectDate() {
    const { minDate: min, maxDate: max } = this.props;
    const value = this.formControl.value ?? undefined;
    const date = await this.openSheet<HijriDate>(HijriSheetComponent, { value, min, max });
    const isCancelled = date === undefined;
    if (!isCancelled) this.setFieldValue(date);
  }
}
