import { Component } from '@angular/core';
import { map } from 'rxjs';
import { HijriDate } from '../../common/hijri';
import { hijriDateField } from '../../forms/form-definition';
import { DATE_LABEL, getOfficialHijriToday } from '../hijri-today';
import { ConversionComponent } from './conversion.component';
import { DateConverter } from './date-converter';

@Component({
  selector: 'app-from-hijri-to-gregorian',
  imports: [ConversionComponent],
  template: `<app-conversion [tab]="this" />`,
})
export class FromHijriToGregorianComponent extends DateConverter<HijriDate> {
  protected createDateField() {
    return hijriDateField('date', DATE_LABEL, { hideRequiredMarker: true });
  }

  protected getToday() {
    return getOfficialHijriToday();
  }

  /** Converts a Hijri date to the Gregorian calendar, for example 1445/9/1 to 2024/3/11. */
  protected requestConversion({ year, month, day }: HijriDate) {
    const hijri = `${year}/${month}/${day}`;
    return this.client.converterHijriToGregorianDatesFromLink(hijri).pipe(
      map((response) => {
        if (!response?.gregorianDate) throw new Error('The back office has not converted the date.');
        return { hijri, gregorian: response.gregorianDate };
      }),
    );
  }
}
